#pragma once

#include <memory>

namespace platform
{

/// The process's one object of this type, made at the first call. It never goes: the host's own static objects may
/// still save their settings when the process ends.
template <class T>
T& GetLasting()
{
    static T& object = *std::make_unique<T>().release();
    return object;
}

} // namespace platform
