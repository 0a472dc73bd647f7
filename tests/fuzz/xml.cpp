/*
 * Compares the extent computed for an XML text with the tree that TinyXML builds from it, then
 * parses and prints the same bytes. The extent is an upper bound: it may be larger than the tree,
 * but neither its depth nor its number of attributes may be smaller.
 */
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
    // The node itself counts 0 and each level of elements below it 1. A document with b inside a
    // gives 2: b has 0, a has 1.
    for (const TiXmlElement* child = node.FirstChildElement(); child != nullptr; child = child->NextSiblingElement())
        deepest = std::max(deepest, 1 + GetDepth(*child));
    return deepest;
}

std::size_t CountAttributes(const TiXmlNode& node)
{
    std::size_t most = 0;
    for (const TiXmlElement* child = node.FirstChildElement(); child != nullptr; child = child->NextSiblingElement())
    {
        std::size_t count = 0;
        for (const TiXmlAttribute* each = child->FirstAttribute(); each != nullptr; each = each->Next())
            ++count;
        // The most on any one element, not the sum: two elements with 2 and 3 attributes give 3.
        most = std::max({most, count, CountAttributes(*child)});
    }
    return most;
}

/// Also in a document that the parser gives up later on: it has been that deep.
void CheckExtent(const std::string& text)
{
    TiXmlDocument document;
    // Parse takes a C string and stops at a zero byte, while GetXmlExtent gets the whole text.
    document.Parse(text.c_str(), nullptr, TIXML_ENCODING_UTF8);
    const misc::XmlExtent extent = misc::GetXmlExtent(text);
    if (GetDepth(document) > extent.depth || CountAttributes(document) > extent.attributes)
        std::abort();
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const std::string bytes(reinterpret_cast<const char*>(data), size);
    try
    {
        CheckExtent(misc::PrepareXml(bytes));
        TiXmlPrinter printer;
        misc::ParseXml(bytes)->Accept(&printer);
    }
    catch (const misc::vxException&)
    {
    }
    return 0;
}
