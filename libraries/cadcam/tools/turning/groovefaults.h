#pragma once

#include <cadcam/tools/turning/grooveinsert.h>

#include <optional>
#include <string_view>

namespace cadcam
{

struct GrooveFault
{
    std::uint32_t errorCode; ///< for those who make a tool
    std::u16string_view message;
};

/// The first way in which the lengths of a groove insert don't fit each other.
[[nodiscard]] std::optional<GrooveFault> FindFault(const GrooveInsert& insert);

} // namespace cadcam
