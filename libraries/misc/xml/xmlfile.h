#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <cstddef>
#include <string_view>

class TiXmlDocument;

/// XML files to TinyXML's documents and back. Use these instead of its own loading and saving: it would lose the text
/// behind a letter in the wrong encoding, overflow the stack on a damaged file and leave half a file on a full disk.
namespace misc
{

/// Elements may stand this deep in one another.
constexpr std::size_t DeepestXmlElement = 500;

/// The document holds UTF-8 and says so, whatever the text was in: each value that isn't well-formed UTF-8 is read as
/// windows-1252. Line ends become single line feeds.
/// @throws vxException with code 0 and what is wrong, as the parser puts it
[[nodiscard]] vxAutoPointer<TiXmlDocument> ParseXml(std::string_view bytes);

/// @throws vxException also when the file can't be read, with the system's reason
[[nodiscard]] vxAutoPointer<TiXmlDocument> ReadXmlFile(const vxstring& fileName);

/// Replaces the file whole or leaves the old one.
/// @throws vxmiscException CantWrite
void WriteXmlFile(const vxstring& fileName, const TiXmlDocument& document);

} // namespace misc
