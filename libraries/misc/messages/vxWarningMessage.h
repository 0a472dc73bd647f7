#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>

namespace misc
{

/// What a user should know although the work goes on.
struct ROVAN_API vxWarningMessage
{
    std::uint64_t kind = 0; ///< 0 for a text without a meaning of its own, such as a line of the log
    vxstring message;

    bool operator==(const vxWarningMessage&) const = default;
};

} // namespace misc
