/*
 * Walks the elements of machine documents to collect or replace the file names in their
 * attributes. The two collectors lean in opposite directions. GetFilesOfDocument takes only values
 * of attributes that NamesFile accepts and returns an empty set on failure, while
 * GetFilesOfOtherDocuments takes the values of all attributes and returns nullopt on failure, so a
 * caller can tell "none used" from "not known". RenameFiles changes only the document in memory.
 */
#include <rovan/machine/v2xml/documentfiles.h>

#include <misc/core/vxException.h>
#include <misc/files/filesystem.h>
#include <misc/xml/vxTiXMLReadWriteHelper.h>
#include <misc/xml/xmlfile.h>

#include <platform/file.h>
#include <platform/text.h>

#include <string_view>
#include <system_error>
#include <tinyxml.h>
#include <utility>

namespace rovan
{
namespace
{

using Helper = misc::vxTiXMLReadWriteHelper;

// Goes depth first, and the attributes of an element come before those of its children. The
// attributes of the starting node itself are not passed. A const node leads to const attributes,
// which is why the collectors use std::as_const.
template <class Node, class Function>
void ForEachAttribute(Node& node, Function function)
{
    for (auto* element = node.FirstChildElement(); element != nullptr; element = element->NextSiblingElement())
    {
        for (auto* attribute = element->FirstAttribute(); attribute != nullptr; attribute = attribute->Next())
            function(*attribute);
        ForEachAttribute(*element, function);
    }
}

bool NamesFile(const TiXmlAttribute& attribute)
{
    const std::string_view name = attribute.Name();
    return name == "geo" || name == "reflectivityBitmapFileName" || name == "fileName";
}

misc::vxFileName GetFileName(const TiXmlAttribute& attribute)
{
    return {Helper::FromDocumentText(attribute.Value()), true};
}

/// Also copies that somebody has put aside, such as "mill.xml.old".
bool IsDocument(const platform::FolderEntry& entry)
{
    return !entry.isFolder && misc::ToLowerCopy(entry.name).find(u".xml") != misc::vxstring::npos;
}

} // namespace

FileNames GetFilesOfDocument(const misc::vxstring& path)
{
    FileNames names;
    const auto add = [&names](const TiXmlAttribute& attribute)
    {
        // A value such as "a.stl" is taken, "parts/a.stl" is not, since it has a folder.
        if (const misc::vxFileName file = GetFileName(attribute); NamesFile(attribute) && file.GetFolder().empty())
            names.insert(file.GetFileName());
    };
    try
    {
        ForEachAttribute(std::as_const(*misc::ReadXmlFile(path)), add);
        return names;
    }
    catch (const misc::vxException&)
    {
        return {};
    }
}

std::optional<FileNames> GetFilesOfOtherDocuments(const misc::vxFileName& document)
{
    FileNames names;
    // NamesFile isn't asked here: a value counts whatever its attribute is called. The folder is
    // dropped, so "parts/a.stl" counts as "a.stl".
    const auto add = [&names](const TiXmlAttribute& attribute) { names.insert(GetFileName(attribute).GetFileName()); };
    try
    {
        // One document that can't be read ends the whole search, and the names found so far are
        // dropped.
        for (const platform::FolderEntry& entry : platform::ListFolder(document.GetFolder()))
            if (const misc::vxstring path = document.GetFolder() + entry.name;
                IsDocument(entry) && !misc::IsSameFile(path, document.GetFullPath()))
                ForEachAttribute(std::as_const(*misc::ReadXmlFile(path)), add);
        return names;
    }
    catch (const misc::vxException&)
    {
        return std::nullopt;
    }
    catch (const std::system_error&)
    {
        return std::nullopt;
    }
}

void RenameFiles(TiXmlDocument& document, const std::map<misc::vxstring, misc::vxstring>& newNames)
{
    const auto rename = [&newNames](TiXmlAttribute& attribute)
    {
        // The key is the whole decoded value, including a folder if there is one. Each attribute
        // is looked up once, so two names can be swapped without either being renamed twice.
        const auto found = newNames.find(Helper::FromDocumentText(attribute.Value()));
        if (NamesFile(attribute) && found != newNames.end())
            attribute.SetValue(platform::EncodeUtf8(found->second));
    };
    ForEachAttribute(document, rename);
}

} // namespace rovan
