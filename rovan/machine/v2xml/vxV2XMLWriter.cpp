#include <rovan/machine/v2xml/vxV2XMLWriter.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/v2xml/MachineDocumentReader.h>
#include <rovan/machine/v2xml/ObjectElementWriter.h>
#include <rovan/machine/v2xml/attributes.h>
#include <rovan/machine/v2xml/matrixattribute.h>
#include <rovan/machine/v2xml/paths.h>
#include <rovan/messages/applicationlog.h>

#include <misc/core/numbertext.h>
#include <misc/files/filesystem.h>
#include <misc/xml/xmlfile.h>

#include <algorithm>
#include <tinyxml.h>

namespace rovan
{
namespace
{

TiXmlElement& AddElement(TiXmlNode& parent, const char* name)
{
    return *parent.InsertEndChild(TiXmlElement(name))->ToElement();
}

void WriteMachineData(TiXmlElement& root, const vxRovanMachDef& definition)
{
    const bool isInch = definition.GetUnits() == vxRovanMachDef::Units::Inch;
    TiXmlElement& data = AddElement(root, "machine_data");
    SetText(data, "name", definition.GetName());
    SetNumber(data, "version", std::max(definition.GetVersion(), vxRovanMachDef::GetCurrentVersion()), 1);
    SetText(data, "units", isInch ? u"inch" : u"metric");
    SetText(data, "controller", definition.GetControllerName());
    WriteMatrix(AddElement(data, "view_transform"), u"view_transform", definition.GetViewTransform());
}

void WritePreprocessors(TiXmlElement& root, const vxRovanMachDef& definition, SavedFiles& files)
{
    for (const vxPreprocessorRecord& record : definition.GetPreprocessorDefinitions())
    {
        TiXmlElement& element = AddElement(root, "preprocessor");
        SetText(element, "fileName", files.AddCopy(record.fileName));
        SetText(element, "instance", record.instance);
        if (record.type == vxPreprocessorRecord::Inserter)
            SetText(element, "type", u"inserter");
    }
}

/// A comma within a name needs quotes around it.
misc::vxstring Join(const vxCollisionGroup& side)
{
    misc::vxstring text;
    for (const misc::vxstring& name : side.GetNames())
    {
        const bool hasComma = name.find(u",") != misc::vxstring::npos;
        text += text.empty() ? u"" : u",";
        text += hasComma ? u"\"" + name + u"\"" : name;
    }
    return text;
}

void WriteCollisionGroups(TiXmlElement& root, const vxRovanMachDef& definition)
{
    for (const auto& [id, group] : definition.GetCollisionGroups())
    {
        TiXmlElement& element = AddElement(root, "collcheck");
        SetText(element, "id", id);
        SetText(element, "name", group.name.empty() ? id : group.name);
        SetText(element, "group1", Join(group.firstSide));
        SetText(element, "group2", Join(group.secondSide));
    }
}

void WriteMagazines(TiXmlElement& root, const vxRovanMachDef& definition, SavedFiles& files)
{
    const std::vector<misc::vxstring> names = definition.GetMagazineNames();
    if (names.empty())
        return;
    TiXmlElement& magazine = AddElement(root, "magazine");
    for (const misc::vxstring& name : names)
    {
        TiXmlElement& head = AddElement(magazine, "head");
        SetText(head, "name", name);
        ObjectElementWriter(head, files).Write(definition.GetTreeTopDown(name));
    }
}

void WritePostDefinitions(TiXmlElement& root, const vxRovanMachDef& definition)
{
    const PostDefinitionText& text = definition.GetPostDefinitionText();
    if (text.xml.empty())
        return;
    if (text.units != definition.GetUnits())
        throw misc::vxException(0,
                                u"The machine can't be saved in other units than those of its file: the lengths in "
                                u"its post definitions can't be converted.");
    const auto document = misc::ParseXml("<all>" + text.xml + "</all>");
    for (const TiXmlNode* node = document->RootElement()->FirstChild(); node != nullptr; node = node->NextSibling())
        root.InsertEndChild(*node);
}

/// The files that the machine uses now.
void ReserveFiles(const vxRovanMachDef& definition, SavedFiles& files)
{
    const auto reserve = [&](const vxRovanMachDef::Object& object)
    {
        if (const auto* const part = dynamic_cast<const mkdPolygonalGeometry*>(object.Get()))
            files.Reserve(part->GetGeometryFileName());
        if (const auto* const toolpath = dynamic_cast<const mkdToolpathGeometry*>(object.Get()))
            files.Reserve(toolpath->GetGeometryFileName());
        if (const auto* const geometry = dynamic_cast<const mkdGeometry*>(object.Get()))
            files.Reserve(geometry->GetInitialAppearance().GetReflection().GetBitmapFileName().GetFullPath());
    };
    definition.ForEachObjectOfAllTrees(reserve);
    for (const vxPreprocessorRecord& record : definition.GetPreprocessorDefinitions())
        files.Reserve(record.fileName);
}

/// Whether the file is a machine whose mount adapters may carry something. Later versions have no place for that.
bool IsOldMachine(const misc::vxstring& path)
{
    constexpr float LastOldVersion = 1.7F;
    try
    {
        const std::optional<float> version = ReadVersion(*misc::ReadXmlFile(path));
        return version && *version <= LastOldVersion;
    }
    catch (const misc::vxException&) // no machine at all
    {
        return false;
    }
}

/// Copies the file to a free name beside it.
misc::vxstring KeepCopy(const misc::vxFileName& file)
{
    misc::vxFileName copy = file;
    for (unsigned count = 1; misc::FileExists(copy.GetFullPath()); ++count)
        copy.SetName(file.GetName() + u"-" + misc::ToString(count));
    if (!misc::CopyFile(file.GetFullPath(), copy.GetFullPath(), true))
        ThrowNotWritable(copy.GetFullPath());
    return copy.GetFullPath();
}

void WriteDocument(const misc::vxFileName& file, const TiXmlDocument& document)
{
    const misc::vxstring path = file.GetFullPath();
    const misc::vxstring copy = IsOldMachine(path) ? KeepCopy(file) : misc::vxstring();
    try
    {
        misc::WriteXmlFile(path, document);
    }
    catch (const misc::vxException& error)
    {
        if (!copy.empty())
            misc::DeleteFile(copy);
        ThrowNotWritable(path, &error);
    }
    if (!copy.empty())
        WriteToLog(u"The machine was saved in a new format. As it was before, it is kept in " + copy);
}

} // namespace

void vxV2XMLWriter::Write() const
{
    const misc::vxFileName file(MakeAbsolute(m_stream.OpenDefinitionFile()->GetFileName()), false);
    SavedFiles files(file.GetFolder());
    ReserveFiles(m_definition, files);

    TiXmlDocument document;
    document.InsertEndChild(TiXmlDeclaration("1.0", "UTF-8", ""));
    TiXmlElement& root = AddElement(document, "machine_definition");
    WriteMachineData(root, m_definition);
    WritePreprocessors(root, m_definition, files);
    ObjectElementWriter(root, files).Write(m_definition.GetMainTreeTopDown());
    WriteCollisionGroups(root, m_definition);
    WriteMagazines(root, m_definition, files);
    WritePostDefinitions(root, m_definition);

    files.Write();
    WriteDocument(file, document);
}

} // namespace rovan
