/*
 * Finds names in the document's folder for meshes and copied files, writes what the folder lacks
 * and later hands old names over to the new files. Add records what it decides in two maps:
 * m_files by names in small letters, and m_heirs from an old name to the key of the file that
 * inherits it. The later steps only read these maps, so AddMesh and AddCopy must be done before
 * them. When Write raises an exception, the NewFiles object it was given still knows which files
 * to delete.
 */
#include <rovan/machine/v2xml/SavedFiles.h>

#include <rovan/errors/vxRovanMachDefException.h>
#include <rovan/messages/errortext.h>
#include <rovan/messages/vxRovanResource.h>

#include <cadcam/stl/binarystl.h>
#include <cadcam/stl/vxTSTLTranslator.h>

#include <misc/core/numbertext.h>
#include <misc/files/filesystem.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/messages/codes.h>

#include <platform/FileReplacement.h>

#include <algorithm>

namespace rovan
{
namespace
{

using Translator = cadcam::vxTSTLTranslator<>;

/// Whether the file already gives back this mesh in these colours.
bool Holds(const misc::vxFileName& file, const cadcam::vxTMesh<float>& mesh,
           const std::optional<cadcam::vxSTLColorInfo>& colors)
{
    if (!misc::FileExists(file.GetFullPath()))
        return false;
    try
    {
        cadcam::vxTMesh<float> old(mesh.GetUnits());
        cadcam::vxSTLColorInfo oldColors;
        Translator::ReadSTLFile(file, old, oldColors, false, true);
        // A mesh without colours of its own accepts whatever colours the file carries, so only the
        // geometry decides then.
        return old == mesh && (!colors || oldColors == *colors);
    }
    catch (const misc::vxException&) // then it is high time for a better one
    {
        return false;
    }
}

// Opens the file for a moment, since a file may exist and still refuse to be read.
bool CanRead(const misc::vxstring& path)
{
    try
    {
        misc::vxStdInputStream stream(path);
        return true;
    }
    catch (const misc::vxException&)
    {
        return false;
    }
}

/// Of "arm" and of "arm-1" it is "arm-2", so that names do not grow from save to save.
misc::vxstring WithNumber(const misc::vxstring& name, unsigned number)
{
    const std::size_t end = name.View().find_last_not_of(u"0123456789");
    // A number counts only behind a hyphen that has something before it. "arm-1" has its hyphen at
    // 3 and loses "-1", while "arm7", "-5" and "2024" stay whole and become "arm7-1", "-5-1" and
    // "2024-1" for the number 1.
    const bool hasNumber =
        end != std::u16string_view::npos && end > 0 && end + 1 < name.size() && name.View()[end] == u'-';
    return (hasNumber ? name.Mid(0, end) : name) + u"-" + misc::ToString(number);
}

void WarnOfMissing(const misc::vxstring& path)
{
    Messages::DisplayWarning(Messages::GetMsg(ErrorMessages, codes::CantAccessFile) + misc::GetShownPath(path));
}

} // namespace

void ThrowNotWritable(const misc::vxstring& path, const misc::vxException* reason)
{
    throw vxRovanMachDefException(
        {{codes::CantAccessFile, {}}, {0, misc::GetShownPath(path)}, {codes::In, {}}, {codes::WriteMode, {}}}, reason);
}

// Also runs when an exception passes through, so a save that fails before Keep takes its new files
// with it.
NewFiles::~NewFiles()
{
    for (const misc::vxstring& path : m_paths)
        misc::DeleteFile(path);
}

SavedFiles::SavedFiles(const misc::vxFileName& document)
    : m_document(document), m_ownNames(GetFilesOfDocument(document.GetFullPath()))
{
}

misc::vxstring SavedFiles::AddCopy(const misc::vxstring& path)
{
    if (CanRead(path))
        return Add(path, {.name = {}, .source = path, .mesh = {}, .colors = {}});
    // Such a file gets no entry in m_files, so Write doesn't stumble over it, but the document
    // goes on naming it.
    WarnOfMissing(path);
    return misc::vxFileName(path, false).GetFileName();
}

misc::vxstring SavedFiles::AddMesh(const mkdPolygonalGeometry& geometry)
{
    const misc::vxstring& path = geometry.GetGeometryFileName();
    // Meshes without a file name all ask for the same one. Add tells different ones apart by
    // numbers and gives equal ones a single file.
    return Add(path.empty() ? u"mesh.stl" : path,
               {.name = {}, .source = {}, .mesh = geometry.GetMesh(), .colors = geometry.GetSTLColors()});
}

// Tries the plain name first and then numbers from 1 up, until a name is free or already stands
// for the same content. A name is passed over if it is the document's own, or if an entry or
// something on the disk has it with other content.
misc::vxstring SavedFiles::Add(const misc::vxstring& path, File file)
{
    const misc::vxFileName wanted(path, false);
    for (unsigned count = 0;; ++count)
    {
        misc::vxFileName candidate = wanted;
        if (count > 0)
            candidate.SetName(WithNumber(wanted.GetName(), count));
        file.name = candidate.GetFileName();
        const misc::vxstring key = misc::ToLowerCopy(file.name);
        if (key == misc::ToLowerCopy(m_document.GetFileName()))
            continue;
        if (const auto known = m_files.find(key); known != m_files.end())
        {
            if (AreSame(known->second, file))
                return known->second.name;
            continue;
        }

        const misc::vxstring target = GetPath(file.name);
        // A folder blocks a name just as a file does. Content from an earlier save is found again
        // under a number, too: if "arm-1" holds this mesh when its turn comes, no "arm-2" is made.
        const bool isTaken = misc::FileExists(target) || misc::IsDirectory(target);
        file.isThere = isTaken && AreSame({.name = {}, .source = target, .mesh = {}, .colors = {}}, file);
        const bool isOwn = isTaken && count == 0 && m_ownNames.contains(key);
        const bool isUsed = isOwn || (file.isThere && count == 0);
        // Raised here, before Write has made anything. It concerns a mesh whose plain name is in
        // use by the older document or already holds the same content; copies aren't checked.
        if (file.mesh && isUsed && !misc::IsFileWritable(target))
            ThrowNotWritable(target);
        if (isTaken && !file.isThere)
        {
            // Only a file that the older document names may give up its name later. The old name
            // is kept through the further rounds, while file.name changes with each.
            if (isOwn)
                file.oldName = file.name;
            continue;
        }
        m_files.emplace(key, file);
        if (!file.oldName.empty())
            AddHeir(misc::ToLowerCopy(file.oldName), key, IsInPlace(path));
        return file.name;
    }
}

// The first file that wants an old name gets it, unless a later one was loaded from that very
// file. If a changed "arm" from another folder comes first as "arm-1" and the changed one from
// this folder follows as "arm-2", the latter inherits "arm".
void SavedFiles::AddHeir(const misc::vxstring& oldKey, const misc::vxstring& key, bool isFirst)
{
    const auto [heir, isNew] = m_heirs.try_emplace(oldKey, key);
    if (isFirst)
        heir->second = key;
}

misc::vxstring SavedFiles::GetPath(const misc::vxstring& name) const
{
    return m_document.GetFolder() + name;
}

bool SavedFiles::IsInPlace(const misc::vxstring& path) const
{
    return misc::IsSameFile(path, GetPath(misc::vxFileName(path, false).GetFileName()));
}

// Two copies are compared as files, a mesh and a copy by reading the file, and two meshes by their
// colours and then their content, where a shared pointer spares the long comparison. The swapped
// call ends in the case above it.
bool SavedFiles::AreSame(const File& left, const File& right)
{
    if (!left.mesh && !right.mesh)
        return misc::IsSameFile(left.source, right.source) || misc::HaveSameBytes(left.source, right.source);
    if (!left.mesh)
        return Holds(misc::vxFileName(left.source, false), *right.mesh, right.colors);
    if (!right.mesh)
        return AreSame(right, left);
    return left.colors == right.colors && (left.mesh == right.mesh || *left.mesh == *right.mesh);
}

void SavedFiles::Write(NewFiles& created) const
{
    constexpr std::size_t MostOpenFiles = 100;
    std::vector<std::pair<misc::vxstring, std::unique_ptr<Stream>>> prepared;
    const auto giveNames = [&]
    {
        for (const auto& [target, stream] : prepared)
        {
            // Noted before the commit, so that the file is deleted again even if Commit raises
            // after giving it its name.
            created.Add(target);
            WritingTo(target, [&] { stream->Commit(Stream::Durability::Process); });
        }
        prepared.clear();
    };
    for (const auto& [key, file] : m_files)
    {
        if (file.isThere)
            continue;
        const misc::vxstring target = GetPath(file.name);
        if (file.mesh)
            prepared.emplace_back(target, WritingTo(target, [&] { return PrepareMesh(file); }));
        else if (misc::CopyFile(file.source, target, true))
            created.Add(target);
        else
            ThrowNotWritable(target);
        // Keeps the number of waiting streams bounded: 250 new meshes go in batches of 100, 100
        // and 50.
        if (prepared.size() == MostOpenFiles)
            giveNames();
    }
    giveNames();
}

std::unique_ptr<SavedFiles::Stream> SavedFiles::PrepareMesh(const File& file) const
{
    std::string header = cadcam::MakeSTLHeader(file.colors.value_or(cadcam::vxSTLColorInfo()));
    if (!file.colors && !file.oldName.empty()) // then what the old one says stays
    {
        // The old file must still have its old content here, which is why Write has to come before
        // TakeOldNames.
        std::size_t size = cadcam::STLHeaderSize;
        header.resize(size);
        misc::vxStdInputStream(GetPath(file.oldName)).Read(header.data(), size);
    }
    auto stream = std::make_unique<Stream>(GetPath(file.name));
    cadcam::WriteBinarySTL(*stream, *file.mesh, header);
    stream->Prepare();
    return stream;
}

SavedFiles::OldNames SavedFiles::FindOldNames() const
{
    std::map<misc::vxstring, misc::vxstring> heirs = m_heirs;
    // An old name that the new document uses itself isn't free, for something in it still needs
    // the old content.
    std::erase_if(heirs, [this](const auto& heir) { return m_files.contains(heir.first); });
    if (heirs.empty())
        return {};
    // If the names of the other documents can't be had, no old name is given away, and the new
    // files keep their numbers.
    const std::optional<FileNames> otherNames = GetFilesOfOtherDocuments(m_document);
    OldNames oldNames;
    for (const auto& [oldKey, key] : heirs)
        if (const File& file = m_files.at(key); otherNames && !otherNames->contains(oldKey))
            oldNames.emplace(file.name, file.oldName);
    return oldNames;
}

bool SavedFiles::TakeOldNames(const OldNames& oldNames) const
{
    const auto take = [this](const auto& names)
    {
        const misc::vxstring path = GetPath(names.first);
        const misc::vxstring oldPath = GetPath(names.second);
        return platform::ReplaceByLink(path, oldPath) || misc::CopyFile(path, oldPath, false);
    };
    // Stops at the first name that fails, so those before it may already lead to the new files
    // when this returns false. With no names at all it is true.
    return std::ranges::all_of(oldNames, take);
}

void SavedFiles::DeleteReplaced(const OldNames& oldNames) const
{
    for (const auto& [name, oldName] : oldNames)
        if (!m_files.at(misc::ToLowerCopy(name)).isThere)
            misc::DeleteFile(GetPath(name));
}

} // namespace rovan
