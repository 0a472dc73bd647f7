#include <misc/xml/vxTiXMLReadWriteHelper.h>

#include <misc/core/vxException.h>
#include <platform/text.h>

#include <tinyxml.h>
#include <utility>

namespace misc
{
namespace
{

constexpr std::u16string_view Utf8 = u"UTF-8";

}

vxTiXMLReadWriteHelper::vxTiXMLReadWriteHelper(vxstring version, vxstring encoding) : m_version(std::move(version))
{
    SetEncoding(std::move(encoding));
}

void vxTiXMLReadWriteHelper::SetEncoding(vxstring encoding)
{
    const bool isUtf8 = encoding.empty() || platform::EqualsIgnoringCase(encoding, Utf8) ||
                        platform::EqualsIgnoringCase(encoding, u"UTF8");
    m_encoding = isUtf8 ? vxstring(Utf8) : std::move(encoding);
}

void vxTiXMLReadWriteHelper::ReadDeclaration(const TiXmlDeclaration* declaration)
{
    if (declaration == nullptr)
        return;
    SetEncoding(FromDocumentText(declaration->Encoding()));
    m_version = FromDocumentText(declaration->Version());
}

vxstring vxTiXMLReadWriteHelper::GetAttribute(const TiXmlElement* element, const vxstring& name) const
{
    if (element == nullptr)
        throw vxException(0, u"Trying to get attribute value for NULL XML element");
    return FromDocumentText(element->Attribute(ToDocumentText(name).c_str()));
}

vxstring vxTiXMLReadWriteHelper::GetName(const TiXmlElement* element) const
{
    if (element == nullptr)
        throw vxException(0, u"Trying to get name for NULL XML element");
    return FromDocumentText(element->Value());
}

void vxTiXMLReadWriteHelper::SetAttribute(TiXmlElement& element, const vxstring& name, const vxstring& value)
{
    element.SetAttribute(platform::EncodeUtf8(name), platform::EncodeUtf8(value));
}

std::string vxTiXMLReadWriteHelper::ToDocumentText(const vxstring& text) const
{
    return m_encoding == vxstring(Utf8) ? platform::EncodeUtf8(text) : platform::EncodeWindows1252(text);
}

vxstring vxTiXMLReadWriteHelper::FromDocumentText(const char* text)
{
    return vxstring(text);
}

} // namespace misc
