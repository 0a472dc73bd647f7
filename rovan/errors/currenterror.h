#pragma once

#include <misc/core/vxException.h>

namespace exceptions
{

/// The error that is being handled, as hosts are told of errors, whatever was thrown. Call it within a catch block.
[[nodiscard]] misc::vxException GetCurrentError();

} // namespace exceptions
