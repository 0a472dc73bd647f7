#include <misc/xml/xmlfile.h>

#include <misc/core/vxException.h>
#include <misc/files/vxReplacingOutputStream.h>
#include <misc/xml/xmltext.h>
#include <platform/file.h>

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
