/*
 * Builds the XML document of a machine in memory and then puts it in place of the one on disk.
 * Write adds the elements in a fixed order, while one SavedFiles object goes through the helpers
 * and gathers the files that the machine refers to. Replace then prepares the output, writes those
 * files and commits the document. If files can take over old names, a second document that uses
 * those names is committed after the first.
 */
#include <rovan/machine/v2xml/vxV2XMLWriter.h>

#include <rovan/machine/v2xml/MachineDocumentReader.h>
#include <rovan/machine/v2xml/ObjectElementWriter.h>
#include <rovan/machine/v2xml/attributes.h>
#include <rovan/machine/v2xml/matrixattribute.h>
#include <rovan/machine/v2xml/namelist.h>
#include <rovan/machine/v2xml/paths.h>
#include <rovan/machine/v2xml/postsettingselement.h>
#include <rovan/machine/v2xml/transformelement.h>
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

// TinyXML inserts a clone of the temporary element, so the reference is to the clone. The parent
// owns it, and it lives no longer than the parent does.
TiXmlElement& AddElement(TiXmlNode& parent, const char* name)
{
    return *parent.InsertEndChild(TiXmlElement(name))->ToElement();
}

float GetVersion(const vxRovanMachDef& definition, vxV2XMLWriter::Format format)
{
    constexpr float FirstVersionWithToolColors = 1.2F;
    const bool isOwn = format == vxV2XMLWriter::Format::Own;
    // The definition's version is only ever raised. With Own, 1.0 becomes 1.2 and 1.5 stays 1.5;
    // with Newest, the current version is the lower limit instead.
    return std::max(definition.GetVersion(), isOwn ? FirstVersionWithToolColors : vxRovanMachDef::GetCurrentVersion());
}

void WriteMachineData(TiXmlElement& root, const vxRovanMachDef& definition, float version)
{
    const bool isInch = definition.GetUnits() == vxRovanMachDef::Units::Inch;
    TiXmlElement& data = AddElement(root, "machine_data");
    SetText(data, "name", definition.GetName());
    SetNumber(data, "version", version, 1);
    SetText(data, "units", isInch ? u"inch" : u"metric");
    SetText(data, "controller", definition.GetControllerName());
    WriteMatrix(AddElement(data, "view_transform"), u"view_transform", definition.GetViewTransform());
}

void WritePreprocessors(TiXmlElement& root, const vxRovanMachDef& definition, SavedFiles& files)
{
    for (const vxPreprocessorRecord& record : definition.GetPreprocessorDefinitions())
    {
        TiXmlElement& element = AddElement(root, "preprocessor");
        // The element gets the name that AddCopy returns, not the path in the record, so the
        // document refers to the saved copy.
        SetText(element, "fileName", files.AddCopy(record.fileName));
        SetText(element, "instance", record.instance);
        // The other types leave no type element, so a reader has to take its absence as "not an
        // inserter".
        if (record.type == vxPreprocessorRecord::Inserter)
            SetText(element, "type", u"inserter");
    }
}

void WriteCollisionGroups(TiXmlElement& root, const vxRovanMachDef& definition)
{
    for (const auto& [id, group] : definition.GetCollisionGroups())
    {
        TiXmlElement& element = AddElement(root, "collcheck");
        SetText(element, "id", id);
        // A group without a name is saved under its id: id "7" with an empty name gives the name
        // "7".
        SetText(element, "name", group.name.empty() ? id : group.name);
        SetText(element, "group1", JoinNames(group.firstSide.GetNames()));
        SetText(element, "group2", JoinNames(group.secondSide.GetNames()));
    }
}

void WriteMagazines(TiXmlElement& root, const vxRovanMachDef& definition, SavedFiles& files)
{
    const std::vector<misc::vxstring> names = definition.GetMagazineNames();
    // Leaving before AddElement keeps an empty magazine element out of the document.
    if (names.empty())
        return;
    TiXmlElement& magazine = AddElement(root, "magazine");
    for (const misc::vxstring& name : names)
    {
        TiXmlElement& head = AddElement(magazine, "head");
        SetText(head, "name", name);
        // Each head is the root of its own object tree, but the files go to the same collection as
        // those of the main tree.
        ObjectElementWriter(head, files).Write(definition.GetTreeTopDown(name));
    }
}

void WritePostDefinitions(TiXmlElement& root, const vxRovanMachDef& definition)
{
    if (definition.GetPostDefinitions().empty())
        return;
    TiXmlElement& element = AddElement(root, "post_definition");
    for (const vxGenericPostDef& postDefinition : definition.GetPostDefinitions())
        WritePostSettings(element, postDefinition);
}

/// Whether the file is a machine whose mount adapters may carry something. Later versions have no place for that.
bool IsOldMachine(const misc::vxstring& path)
{
    constexpr float LastOldVersion = 1.7F;
    try
    {
        const std::optional<float> version = ReadVersion(*misc::ReadXmlFile(path));
        // A document without a version doesn't count as old, so it is replaced without a copy. 1.7
        // itself still counts as old.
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
    // The first name tried is that of the file itself, which exists, so the loop takes at least
    // one step. Each name is made from the original one: "mill" leads to "mill-1" and then
    // "mill-2", not to "mill-1-2".
    for (unsigned count = 1; misc::FileExists(copy.GetFullPath()); ++count)
        copy.SetName(file.GetName() + u"-" + misc::ToString(count));
    if (!misc::CopyFile(file.GetFullPath(), copy.GetFullPath(), true))
        ThrowNotWritable(copy.GetFullPath());
    return copy.GetFullPath();
}

using Stream = misc::vxReplacingOutputStream;

/// All is on the disk, but has not taken the place of the old document yet.
std::unique_ptr<Stream> Prepare(const misc::vxstring& path, const TiXmlDocument& document)
{
    // The text is fixed here. Replace relies on that when it changes the document after the first
    // call and prepares it again.
    const std::string bytes = misc::PrintXml(document);
    const auto write = [&]
    {
        auto stream = std::make_unique<Stream>(path);
        stream->Write(bytes.data(), bytes.size());
        stream->Prepare();
        return stream;
    };
    return WritingTo(path, write);
}

/// Whatever can fail comes before the first document takes its place.
void Replace(const misc::vxFileName& file, TiXmlDocument& document, const SavedFiles& files)
{
    const misc::vxstring path = file.GetFullPath();
    // This must come before RenameFiles, as the first document to be committed has to hold the
    // names from before the renaming.
    const std::unique_ptr<Stream> stream = Prepare(path, document);
    NewFiles newFiles;
    // The copy has to be made before the commit below, after which the path leads to the new
    // document.
    const misc::vxstring copy = IsOldMachine(path) ? KeepCopy(file) : misc::vxstring();
    if (!copy.empty())
        newFiles.Add(copy);

    const SavedFiles::OldNames oldNames = files.FindOldNames();
    RenameFiles(document, oldNames);
    // The second document is prepared while the old one is still in place, so an error here leaves
    // the old one untouched. Without old names to take over, one document is enough.
    const std::unique_ptr<Stream> finalStream = oldNames.empty() ? nullptr : Prepare(path, document);
    // The files are written before the commit, so that the document doesn't take its place ahead
    // of the files it names.
    files.Write(newFiles);
    WritingTo(path, [&] { stream->Commit(); });
    // An exception from any step above skips this call, so the new files are kept only once a
    // document that names them is in place.
    newFiles.Keep();
    if (!copy.empty())
        WriteToLog(u"The machine was saved in a new format. As it was before, it is kept in " + copy);

    // If the old names can't be taken, the first document stays, and the names in it are still the
    // right ones.
    if (!finalStream || !files.TakeOldNames(oldNames))
        return;
    finalStream->Commit();
    // This comes last: until the second commit, the document on disk is the one with the first
    // names.
    files.DeleteReplaced(oldNames);
}

} // namespace

void vxV2XMLWriter::Write(Format format) const
{
    const float version = GetVersion(m_definition, format);
    // The version decides how deep the main tree goes. From EmptyAdaptersVersion on, mount
    // adapters are closed, and what they carry is left out; below it, no type is closed.
    const mkdObjectTypes closedTypes =
        version < EmptyAdaptersVersion ? mkdObjectTypes() : mkdObjectTypes(mkdObjectType::MountAdapter);
    const misc::vxFileName file(MakeAbsolute(m_stream.OpenDefinitionFile()->GetFileName()), false);
    // Created before the first element, since preprocessors, main tree and magazines all add to
    // it, and Replace needs the complete collection.
    SavedFiles files(file);

    TiXmlDocument document;
    document.InsertEndChild(TiXmlDeclaration("1.0", "UTF-8", ""));
    TiXmlElement& root = AddElement(document, "machine_definition");
    WriteMachineData(root, m_definition, version);
    WritePreprocessors(root, m_definition, files);
    ObjectElementWriter(root, files).Write(m_definition.GetMainTreeTopDown(closedTypes));
    WriteCollisionGroups(root, m_definition);
    WriteMagazines(root, m_definition, files);
    WritePostDefinitions(root, m_definition);

    Replace(file, document, files);
}

} // namespace rovan
