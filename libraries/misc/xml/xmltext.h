#pragma once

#include <cstddef>
#include <string>
#include <string_view>

/// What stands between the bytes of a file and TinyXML, which trusts them.
namespace misc
{

/// The same document in UTF-8 with single line feeds and without a byte order mark. Each value that isn't well-formed
/// UTF-8 is taken for windows-1252, and a "&#" that starts no character reference for just these two characters.
/// @throws vxException for a zero byte, where the parser would stop
[[nodiscard]] std::string PrepareXml(std::string_view bytes);

/// What makes TinyXML overflow its stack or takes it minutes: it parses elements by recursion, and compares each
/// attribute with all before it.
struct XmlExtent
{
    std::size_t depth = 0;      ///< of the deepest element
    std::size_t attributes = 0; ///< of the element that has most of them
};

/// The extent is at least what the parser will find in a prepared text. It may stop earlier, at an error.
[[nodiscard]] XmlExtent GetXmlExtent(const std::string& text);

} // namespace misc
