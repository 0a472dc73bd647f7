#pragma once

#include <misc/core/vxException.h>

#include <source_location>

namespace shell
{

/// For what the simulation can't do yet.
[[noreturn]] inline void ThrowNotBuilt(const std::source_location& place = std::source_location::current())
{
    throw misc::vxException(0, misc::vxstring(u"Not built yet: ") + place.function_name());
}

} // namespace shell
