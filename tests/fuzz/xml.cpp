#include <misc/core/vxException.h>
#include <misc/xml/xmlfile.h>
#include <misc/xml/xmltext.h>

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <string>
#include <tinyxml.h>

namespace
{

std::size_t GetDepth(const TiXmlNode& node)
{
    std::size_t deepest = 0;
    for (const TiXmlElement* child = node.FirstChildElement(); child != nullptr; child = child->NextSiblingElement())
        deepest = std::max(deepest, 1 + GetDepth(*child));
    return deepest;
}

/// Also in a document that the parser gives up later on: it has been that deep.
void CheckDepth(const std::string& text)
{
    TiXmlDocument document;
    document.Parse(text.c_str(), nullptr, TIXML_ENCODING_UTF8);
    if (GetDepth(document) > misc::GetXmlDepth(text))
        std::abort();
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::string bytes(reinterpret_cast<const char*>(data), size);
    try
    {
        CheckDepth(misc::PrepareXml(bytes));
        TiXmlPrinter printer;
        misc::ParseXml(bytes)->Accept(&printer);
    }
    catch (const misc::vxException&)
    {
    }
    return 0;
}
