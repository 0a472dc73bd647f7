#include <misc/xml/xmlfile.h>

#include <misc/core/vxException.h>
#include <misc/files/vxReplacingOutputStream.h>
#include <misc/xml/xmldepth.h>
#include <platform/file.h>
#include <platform/text.h>

#include <string>
#include <system_error>
#include <tinyxml.h>

namespace misc
{
namespace
{

/// Value by value: there are files that hold both encodings.
std::string ToUtf8(std::string_view bytes)
{
    if (platform::IsWellFormedUtf8(bytes))
        return std::string(bytes);
    std::string text;
    while (!bytes.empty())
    {
        const std::string_view part = bytes.substr(0, bytes.find('"', 1));
        text += platform::EncodeUtf8(platform::DecodeText(part));
        bytes.remove_prefix(part.size());
    }
    return text;
}

void NormalizeLineEnds(std::string& text)
{
    std::size_t size = 0;
    for (std::size_t index = 0; index < text.size(); ++index)
        if (text[index] != '\r')
            text[size++] = text[index];
        else if (index + 1 == text.size() || text[index + 1] != '\n')
            text[size++] = '\n';
    text.resize(size);
}

void DeclareUtf8(TiXmlDocument& document)
{
    for (TiXmlNode* node = document.FirstChild(); node != nullptr; node = node->NextSibling())
        if (const TiXmlDeclaration* const declaration = node->ToDeclaration())
        {
            document.ReplaceChild(node, TiXmlDeclaration(declaration->Version(), "UTF-8", declaration->Standalone()));
            return;
        }
}

std::string ReadBytes(const vxstring& fileName)
{
    try
    {
        platform::File file(fileName, platform::File::Access::Read);
        return platform::ReadRest(file, file.GetSize());
    }
    catch (const std::system_error& error)
    {
        throw vxException(0, platform::GetErrorText(error.code().value()));
    }
}

} // namespace

vxAutoPointer<TiXmlDocument> ParseXml(std::string_view bytes)
{
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (bytes.starts_with(byteOrderMark))
        bytes.remove_prefix(byteOrderMark.size());
    if (bytes.find('\0') != std::string_view::npos)
        throw vxException(0, u"The document holds a zero byte.");
    std::string text = ToUtf8(bytes);
    NormalizeLineEnds(text);
    if (GetXmlDepth(text) > DeepestXmlElement)
        throw vxException(0, u"The document's elements are nested too deeply.");

    auto document = MakeAutoPointer<TiXmlDocument>();
    document->Parse(text.c_str(), nullptr, TIXML_ENCODING_UTF8);
    if (document->Error())
        throw vxException(0, document->ErrorDesc());
    if (document->RootElement() == nullptr)
        throw vxException(0, u"The document has no element.");
    DeclareUtf8(*document);
    return document;
}

vxAutoPointer<TiXmlDocument> ReadXmlFile(const vxstring& fileName)
{
    return ParseXml(ReadBytes(fileName));
}

void WriteXmlFile(const vxstring& fileName, const TiXmlDocument& document)
{
    TiXmlPrinter printer;
    document.Accept(&printer);
    vxReplacingOutputStream file(fileName);
    file.Write(printer.CStr(), printer.Size());
    file.Commit();
}

} // namespace misc
