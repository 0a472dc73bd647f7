#pragma once

#include <misc/core/vxException.h>

#include <system_error>

namespace misc
{

/// Does work with the platform for hosts, who are told to catch vxException: its std::system_error becomes one, with
/// the text of the system.
template <class Work>
decltype(auto) WithStatedErrors(const Work& work)
{
    try
    {
        return work();
    }
    catch (const std::system_error& error)
    {
        throw vxException(0, error.what());
    }
}

} // namespace misc
