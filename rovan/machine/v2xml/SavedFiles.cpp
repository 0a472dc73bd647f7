#include <rovan/machine/v2xml/SavedFiles.h>

#include <rovan/errors/vxRovanMachDefException.h>
#include <rovan/messages/errortext.h>
#include <rovan/messages/vxRovanResource.h>

#include <cadcam/stl/vxTSTLTranslator.h>

#include <misc/core/numbertext.h>
#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>

namespace rovan
{
namespace
{

using Translator = cadcam::vxTSTLTranslator;

/// Whether the file already gives back this mesh in these colours.
bool Holds(const misc::vxFileName& file, const cadcam::vxTMesh<float>& mesh,
           const std::optional<cadcam::vxSTLColorInfo>& colors)
{
    if (!misc::FileExists(file.GetFullPath()))
        return false;
    try
    {
        cadcam::vxTMesh<float> old(mesh.GetUnits());
        const cadcam::vxSTLColorInfo oldColors = Translator::ReadSTLFile(file, old, {});
        return old == mesh && (!colors || oldColors == *colors);
    }
    catch (const misc::vxException&) // then it is high time for a better one
    {
        return false;
    }
}

} // namespace

void ThrowNotWritable(const misc::vxstring& path, const misc::vxException* reason)
{
    throw vxRovanMachDefException({{codes::CantAccessFile, {}}, {0, path}, {codes::In, {}}, {codes::WriteMode, {}}},
                                  reason);
}

void SavedFiles::Reserve(const misc::vxstring& path)
{
    if (IsInPlace(path))
        m_reserved.insert(misc::ToLowerCopy(misc::vxFileName(path, false).GetFileName()));
}

misc::vxstring SavedFiles::AddCopy(const misc::vxstring& path)
{
    return Add(path, {.name = {}, .source = path, .mesh = {}, .colors = {}});
}

misc::vxstring SavedFiles::AddMesh(const mkdPolygonalGeometry& geometry)
{
    const misc::vxstring& path = geometry.GetGeometryFileName();
    return Add(path.empty() ? u"mesh.stl" : path,
               {.name = {}, .source = {}, .mesh = geometry.GetMesh(), .colors = geometry.GetSTLColors()});
}

misc::vxstring SavedFiles::Add(const misc::vxstring& path, File file)
{
    const misc::vxFileName wanted(path, false);
    const bool isInPlace = IsInPlace(path);
    for (unsigned count = 0;; ++count)
    {
        misc::vxFileName candidate = wanted;
        if (count > 0)
            candidate.AppendToName(u"-" + misc::ToString(count));
        file.name = candidate.GetFileName();
        const misc::vxstring key = misc::ToLowerCopy(file.name);
        if (m_reserved.contains(key) && !(isInPlace && count == 0))
            continue;
        const auto [entry, isNew] = m_files.try_emplace(key, file);
        if (isNew || AreSame(entry->second, file))
            return entry->second.name;
    }
}

bool SavedFiles::IsInPlace(const misc::vxstring& path) const
{
    const misc::vxFileName file(path, false);
    return !file.GetFolder().empty() && misc::IsSameFile(path, m_folder + file.GetFileName());
}

bool SavedFiles::AreSame(const File& left, const File& right)
{
    if (!left.mesh && !right.mesh)
        return misc::IsSameFile(left.source, right.source);
    if (!left.mesh)
        return Holds(misc::vxFileName(left.source, false), *right.mesh, right.colors);
    if (!right.mesh)
        return AreSame(right, left);
    return left.colors == right.colors && (left.mesh == right.mesh || *left.mesh == *right.mesh);
}

void SavedFiles::Write() const
{
    for (const auto& [key, file] : m_files)
        if (const misc::vxstring path = m_folder + file.name;
            file.mesh && misc::FileExists(path) && !misc::IsFileWritable(path))
            ThrowNotWritable(path);
    // Copies come first: a mesh may take the place of a file that is to be copied under another name.
    for (const auto& [key, file] : m_files)
        if (!file.mesh)
            Copy(file);
    for (const auto& [key, file] : m_files)
        if (file.mesh)
            WriteMesh(file);
}

void SavedFiles::WriteMesh(const File& file) const
{
    const misc::vxFileName target(m_folder + file.name, false);
    if (Holds(target, *file.mesh, file.colors))
        return;
    if (file.colors)
        Translator::WriteSTLFile(target, *file.mesh, *file.colors);
    else
        Translator::WriteSTLFile(target, *file.mesh, true, true);
}

void SavedFiles::Copy(const File& file) const
{
    const misc::vxstring target = m_folder + file.name;
    if (!misc::IsSameFile(file.source, target) && !misc::CopyFile(file.source, target, false))
        Messages::DisplayWarning(Messages::GetMsg(ErrorMessages, codes::CantAccessFile) + file.source);
}

} // namespace rovan
