#pragma once

#include <misc/core/vxstring.h>

#include <string>

class TiXmlDeclaration;
class TiXmlElement;

namespace misc
{

/// Stands between our texts and the bytes of an XML document, whose encoding its declaration names.
///
/// Values are read as UTF-8 where they are well formed, else as windows-1252, whatever the declaration says: there are
/// documents about that say one and hold the other.
class vxTiXMLReadWriteHelper
{
public:
    /// Without an encoding the document is in UTF-8.
    vxTiXMLReadWriteHelper(vxstring version, vxstring encoding);

    [[nodiscard]] const vxstring& GetVersion() const noexcept { return m_version; }

    /// "UTF-8" in just this form, or what the document calls its encoding.
    [[nodiscard]] const vxstring& GetEncoding() const noexcept { return m_encoding; }

    /// Takes over version and encoding. Null changes nothing.
    void ReadDeclaration(const TiXmlDeclaration* declaration);

    /// Empty when the element has no such attribute.
    /// @throws vxException for null
    [[nodiscard]] vxstring GetAttribute(const TiXmlElement* element, const vxstring& name) const;

    /// @throws vxException for null
    [[nodiscard]] vxstring GetName(const TiXmlElement* element) const;

    /// Always in UTF-8, as all documents that we write.
    static void SetAttribute(TiXmlElement& element, const vxstring& name, const vxstring& value);

    /// What the document lacks a character for becomes "?".
    [[nodiscard]] std::string ToDocumentText(const vxstring& text) const;

    /// Null gives an empty text.
    [[nodiscard]] static vxstring FromDocumentText(const char* text);

private:
    void SetEncoding(vxstring encoding);

    vxstring m_version;
    vxstring m_encoding;
};

} // namespace misc
