/*
 * Puts post definitions into a machine's xml file in one of two ways, which WriteToFile chooses by
 * the file's version. A current document gets them added to its tree by Put and is written back,
 * so its other elements survive untouched. An older one goes through Upgrade, which reads the
 * whole machine and writes it anew, and a newer one is refused. In both ways writing is the last
 * step, so an error before it leaves the file as it was.
 */
#include <rovan/machine/v2xml/vxPostDefXMLWriter.h>

#include <rovan/machine/v2xml/MachineDocumentReader.h>
#include <rovan/machine/v2xml/attributes.h>
#include <rovan/machine/v2xml/postsettingselement.h>
#include <rovan/machine/v2xml/sections.h>
#include <rovan/machine/v2xml/vxV2XMLWriter.h>

#include <misc/core/numbertext.h>
#include <misc/files/filesystem.h>
#include <misc/xml/xmlfile.h>

#include <tinyxml.h>

using namespace rovan;

namespace
{

using Definitions = vxPostDefXMLWriter::Definitions;
using Units = vxRovanMachDef::Units;

constexpr char PostDefinition[] = "post_definition";

misc::vxAutoPointer<TiXmlDocument> LoadDocument(const misc::vxstring& path)
{
    try
    {
        return misc::ReadXmlFile(path);
    }
    catch (const misc::vxException& error)
    {
        throw misc::vxException(0, u"Corrupted Xml file.", &error);
    }
}

TiXmlElement& AddElement(TiXmlNode& parent, const char* name)
{
    // TinyXML inserts a copy, and the reference leads to that copy, which the parent owns.
    return *parent.InsertEndChild(TiXmlElement(name))->ToElement();
}

// Makes the document in memory only; a file already at the path stays until WriteToFile writes.
misc::vxAutoPointer<TiXmlDocument> Create(const misc::vxstring& path, Units units)
{
    auto document = misc::MakeAutoPointer<TiXmlDocument>();
    document->InsertEndChild(TiXmlDeclaration("1.0", "UTF-8", ""));
    TiXmlElement& root = AddElement(*document, "machine_definition");
    TiXmlElement& data = AddElement(root, "machine_data");
    SetText(data, "name", misc::vxFileName(path, false).GetFileName());
    SetNumber(data, "version", vxRovanMachDef::GetCurrentVersion(), 1);
    SetText(data, "units", units == Units::Metric ? u"metric" : u"inch");
    AddElement(root, PostDefinition);
    return document;
}

[[noreturn]] void ThrowTooNew(float version)
{
    throw misc::vxException(0,
                            u"Xml file version is newer than current version.\n(Current release verion = " +
                                misc::ToString(vxRovanMachDef::GetCurrentVersion(), 6) + u", XML verion = " +
                                misc::ToString(version, 6) + u" ).");
}

/// Those of the file, unless they are to go, and the new ones.
Definitions Join(const Definitions& old, const Definitions& added, bool clearExisting)
{
    // Ids aren't compared: one that occurs in both lists stays twice, with the file's own first,
    // where a search for the first match finds it.
    Definitions all = clearExisting ? Definitions() : old;
    all.insert(all.end(), added.begin(), added.end());
    return all;
}

/// The whole machine is written in one go, so that its file never holds only half of the change.
void Upgrade(const misc::vxstring& path, const Definitions& definitions, bool clearExisting)
{
    vxIMachineStream stream(path);
    // What is saved should match what was read, so no stock is made up and unknown collision names
    // stay. With clearExisting the old post definitions aren't even read, since Join would drop
    // them.
    const auto machine = vxV2XMLReader(stream).Read(
        {.keepUnknownCollisionNames = true, .createMissingStocks = false, .skipPostDefinitions = clearExisting});
    machine->SetVersion(vxRovanMachDef::GetCurrentVersion());
    machine->SetPostDefinitions(Join(machine->GetPostDefinitions(), definitions, clearExisting));
    vxV2XMLWriter(stream, *machine).Write();
}

/// Null when there is none.
TiXmlElement* FindPostDefinition(TiXmlDocument& document)
{
    TiXmlElement* found = nullptr;
    const auto find = [&found](TiXmlElement& section)
    {
        // The walk ends at the first section of that name, so no later section can reset the
        // pointer.
        found = IsNamed(section, PostDefinition) ? &section : nullptr;
        return found == nullptr;
    };
    ForEachSection(document, find);
    return found;
}

/// What holds the sections that count.
TiXmlNode& GetPlaceOfSections(TiXmlDocument& document)
{
    TiXmlNode* place = &document;
    // Goes down through nested machine_definition elements to the innermost; a document without
    // one is itself the place.
    while (TiXmlElement* const inner = place->FirstChildElement("machine_definition"))
        place = inner;
    return *place;
}

Units GetUnits(const TiXmlDocument& document)
{
    const TiXmlElement* const data = FindMachineData(document);
    return data != nullptr && GetText(*data, "units") == u"inch" ? Units::Inch : Units::Metric;
}

void Put(const Definitions& definitions, TiXmlDocument& document, bool clearExisting)
{
    TiXmlElement* element = FindPostDefinition(document);
    if (element == nullptr)
        element = &AddElement(GetPlaceOfSections(document), PostDefinition);
    if (clearExisting)
        element->Clear();
    // Taken by value, because each is converted to the units of the file while the caller's stay
    // as they are.
    for (vxGenericPostDef definition : definitions)
    {
        definition.SetUnits(GetUnits(document));
        WritePostSettings(*element, definition);
    }
}

} // namespace

void vxPostDefXMLWriter::WriteToFile(const misc::vxstring& path, const Definitions& definitions, bool clearExisting,
                                     bool createNew)
{
    // Comes first, as front() below needs an element. An empty list therefore clears nothing, even
    // with clearExisting.
    if (definitions.empty())
        return;
    const bool isNew = createNew || !misc::FileExists(path);
    const auto document = isNew ? Create(path, definitions.front().GetUnits()) : LoadDocument(path);
    // A file without a version counts as older and is upgraded, whereas vxPostDefXMLReader takes
    // it for current.
    constexpr float NoVersion = 0;
    const float version = ReadVersion(*document).value_or(NoVersion);
    if (version > vxRovanMachDef::GetCurrentVersion())
        ThrowTooNew(version);
    if (version < vxRovanMachDef::GetCurrentVersion())
        return Upgrade(path, definitions, clearExisting);
    Put(definitions, *document, clearExisting);
    misc::WriteXmlFile(path, *document);
}
