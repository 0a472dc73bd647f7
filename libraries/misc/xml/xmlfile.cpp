#include <misc/xml/xmlfile.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxException.h>
#include <misc/files/vxReplacingOutputStream.h>
#include <misc/xml/xmltext.h>
#include <platform/file.h>

#include <algorithm>
#include <string>
#include <system_error>
#include <tinyxml.h>

namespace misc
{
namespace
{

void DeclareUtf8(TiXmlDocument& document)
{
    for (TiXmlNode* node = document.FirstChild(); node != nullptr; node = node->NextSibling())
        if (const TiXmlDeclaration* const declaration = node->ToDeclaration())
        {
            document.ReplaceChild(node, TiXmlDeclaration(declaration->Version(), "UTF-8", declaration->Standalone()));
            return;
        }
}

[[noreturn]] void ThrowTooDeep()
{
    throw vxException(0, u"The document's elements are nested too deeply.");
}

vxstring DescribeError(const TiXmlDocument& document, const std::string& text)
{
    // The parser gives no line for what is missing at the end.
    const auto lastLine = static_cast<int>(std::ranges::count(text, '\n') + 1);
    const int line = document.ErrorRow() > 0 ? document.ErrorRow() : lastLine;
    return u"Line " + ToString(line) + u": " + document.ErrorDesc();
}

/// Goes around without recursion, since the document may be deeper than the stack.
void CheckDepth(const TiXmlDocument& document)
{
    std::size_t depth = 0;
    for (const TiXmlNode* node = &document; node != nullptr;)
    {
        if (depth > DeepestXmlElement && node->ToElement() != nullptr)
            ThrowTooDeep();
        if (!node->NoChildren())
        {
            node = node->FirstChild();
            ++depth;
            continue;
        }
        while (node != &document && node->NextSibling() == nullptr)
        {
            node = node->Parent();
            --depth;
        }
        node = node->NextSibling(); // the document itself has none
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
        throw vxException(0, error.code().message());
    }
}

} // namespace

vxAutoPointer<TiXmlDocument> ParseXml(std::string_view bytes)
{
    const std::string text = PrepareXml(bytes);
    const XmlExtent extent = GetXmlExtent(text);
    if (extent.depth > DeepestXmlElement)
        ThrowTooDeep();
    if (extent.attributes > MostXmlAttributes)
        throw vxException(0, u"An element of the document has too many attributes.");

    auto document = MakeAutoPointer<TiXmlDocument>();
    document->Parse(text.c_str(), nullptr, TIXML_ENCODING_UTF8);
    if (document->Error())
        throw vxException(0, DescribeError(*document, text));
    if (document->RootElement() == nullptr)
        throw vxException(0, u"The document has no element.");
    DeclareUtf8(*document);
    return document;
}

vxAutoPointer<TiXmlDocument> ReadXmlFile(const vxstring& fileName)
{
    return ParseXml(ReadBytes(fileName));
}

std::string PrintXml(const TiXmlDocument& document)
{
    CheckDepth(document);
    TiXmlPrinter printer;
    document.Accept(&printer);
    return printer.Str();
}

void WriteXmlFile(const vxstring& fileName, const TiXmlDocument& document)
{
    const std::string bytes = PrintXml(document);
    vxReplacingOutputStream file(fileName);
    file.Write(bytes.data(), bytes.size());
    file.Commit();
}

} // namespace misc
