#pragma once

#include <cadcam/errors/vxcadcamException.h>

namespace cadcam
{

/// Runs the checks of something that is being made. When one fails, the error that names the thing takes its place,
/// with the failed check in its history.
/// @throws vxcadcamException with the given code
template <class Checks>
void RaiseAs(std::uint32_t errorCode, Checks&& checks)
{
    try
    {
        checks();
    }
    catch (const misc::vxException& failed)
    {
        throw vxcadcamException(errorCode, &failed);
    }
}

} // namespace cadcam
