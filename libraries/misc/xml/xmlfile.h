#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <cstddef>
#include <string>
#include <string_view>

class TiXmlDocument;

/// XML files to TinyXML's documents and back. Use these instead of its own loading and saving: it would lose the text
/// behind a letter in the wrong encoding, overflow the stack on a damaged file and leave half a file on a full disk.
namespace misc
{

/// Elements may stand this deep in one another, in documents that are read and in those that are written.
constexpr std::size_t DeepestXmlElement = 500;

constexpr std::size_t MostXmlAttributes = 1000; ///< of one element

/// The document holds UTF-8 and says so, whatever the text was in: each value that isn't well-formed UTF-8 is read as
/// windows-1252. Line ends become single line feeds.
/// @throws vxException with code 0, the line and what is wrong there, as the parser puts it
[[nodiscard]] vxAutoPointer<TiXmlDocument> ParseXml(std::string_view bytes);

/// @throws vxException also when the file can't be read, with the system's reason
[[nodiscard]] vxAutoPointer<TiXmlDocument> ReadXmlFile(const vxstring& fileName);

/// The bytes of a file with that document.
/// @throws vxException with code 0 for elements too deep to be read again
[[nodiscard]] std::string PrintXml(const TiXmlDocument& document);

/// Replaces the file whole or leaves the old one.
/// @throws vxmiscException CantWrite, and as PrintXml
void WriteXmlFile(const vxstring& fileName, const TiXmlDocument& document);

} // namespace misc
