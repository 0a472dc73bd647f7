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

/// How deep TinyXML will go into a prepared text, which it parses by recursion. It may stop earlier, at an error.
[[nodiscard]] std::size_t GetXmlDepth(const std::string& text);

} // namespace misc
