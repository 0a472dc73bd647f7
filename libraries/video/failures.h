#pragma once

#include <source_location>

namespace vxVideo
{

/// Raises what is in flight as the error that callers are promised: a vxVideoException stays as it is.
[[noreturn]] void RaiseFailure(const std::source_location& place = std::source_location::current());

} // namespace vxVideo
