#pragma once

#include <platform/export.h>

#include <string_view>

namespace cadcam
{

/// Refuses a kind of curve or shape that an operation has no rule for.
/// @throws misc::vxException "Not implemented"
[[noreturn]] ROVAN_API void ThrowNotImplemented();

/// Raises errors that name the operation they come from.
/// @throws misc::vxException "operation: message"
[[noreturn]] void ThrowAt(std::u16string_view operation, std::u16string_view message);

} // namespace cadcam
