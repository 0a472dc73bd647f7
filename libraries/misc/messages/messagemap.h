#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>
#include <string_view>
#include <vector>

namespace misc
{

/// Tells which string of a library is the text of a message.
struct MessageMapEntry
{
    std::uint32_t string = 0;
    vxstring section;
    std::uint32_t number = 0;
};

/// Reads the map that a library of messages holds: lines such as `#1200#ErrorMessages#5206#`, between which all else
/// is comment. It ends at the first zero byte.
/// @throws vxmiscException InvalidMessageMap for four "#" that enclose other than three fields, NoNumberInText for a
/// field that is no number
[[nodiscard]] std::vector<MessageMapEntry> ReadMessageMap(std::string_view bytes);

} // namespace misc
