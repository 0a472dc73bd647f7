#pragma once

#include <cstddef>
#include <string_view>

namespace misc
{

/// How deep TinyXML will go into the text, which it parses by recursion. It may stop earlier, at an error.
/// @param text well-formed UTF-8 without a zero, and with one behind its end
[[nodiscard]] std::size_t GetXmlDepth(std::string_view text);

} // namespace misc
