/*
 * Turns the names of a machine's definition, picture, bitmaps and meshes into paths on the disk.
 * Lookups go through Locate, which moves a name into the definition's folder and leaves it to
 * Resolve whether the name's own folder counts. The definition's name and folder are asked through
 * virtual methods, so an override of those redirects the lookups too.
 */
#include <rovan/machine/v2xml/vxIMachineStream.h>

#include <cadcam/stl/vxTSTLTranslator.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxStdInputStream.h>

#include <typeinfo>

namespace
{

constexpr char16_t FolderAbove[] = u"..\\";

bool LeadsUp(const misc::vxstring& folder)
{
    return folder.find(FolderAbove) != misc::vxstring::npos;
}

/// @param candidate the same file in the definition's folder
misc::vxFileName Resolve(const misc::vxFileName& request, misc::vxFileName candidate)
{
    const misc::vxstring folder = request.GetFolder();
    if (folder.empty() || LeadsUp(candidate.GetFolder()))
        return candidate;
    if (misc::IsAbsolutePath(folder))
    {
        // The definition's folder wins when both files exist and also when neither does.
        const bool isOnlyThere = !misc::FileExists(candidate.GetFullPath()) && misc::FileExists(request.GetFullPath());
        return isOnlyThere ? request : candidate;
    }
    if (LeadsUp(folder))
        candidate.AppendFolder(folder);
    return candidate;
}

} // namespace

vxIMachineStream::vxIMachineStream(const misc::vxstring& path) : m_path(path, false) {}

misc::vxFileName vxIMachineStream::Locate(const misc::vxFileName& request, const misc::vxstring& extension)
{
    misc::vxFileName candidate = request;
    candidate.SetFolder(GetFolder());
    candidate.SetExtension(extension);
    return Resolve(request, candidate);
}

bool vxIMachineStream::DefinitionFileExists()
{
    return misc::FileExists(OpenDefinitionFile()->GetFileName());
}

vxIMachineStream::NamedFile vxIMachineStream::OpenDefinitionFile()
{
    // Checked before Locate, which would otherwise put the extension on an empty name.
    if (GetFileName().empty())
        return misc::MakeAutoPointer<vxFileNameStream>(false, misc::vxstring());
    const misc::vxFileName file = Locate(misc::vxFileName(GetFileName(), false), u"xml");
    return misc::MakeAutoPointer<vxFileNameStream>(false, file.GetFullPath());
}

void vxIMachineStream::ResolveFileName(misc::vxFileName& name)
{
    name = Locate(name, name.GetExtension());
}

bool vxIMachineStream::FileExists(misc::vxstring path)
{
    return misc::FileExists(path);
}

bool vxIMachineStream::IsExistingFile(misc::vxstring path)
{
    return misc::FileExists(path);
}

bool vxIMachineStream::IsMissingOrEmpty(misc::vxstring path)
{
    return !FileExists(path) || misc::GetFileSize(path) == 0;
}

vxIMachineStream::NamedFile vxIMachineStream::OpenFile(const misc::vxFileName& name)
{
    return misc::MakeAutoPointer<vxFileNameStream>(false, name.GetFullPath());
}

bool vxIMachineStream::FindImageFile(misc::vxFileName& file)
{
    // Set even when the result is false: OpenImageFile ignores the result and opens whatever path
    // stands here.
    file = Locate(misc::vxFileName(GetFileName(), false), u"gif");
    return misc::FileExists(file.GetFullPath());
}

vxIMachineStream::NamedFile vxIMachineStream::OpenImageFile()
{
    misc::vxFileName file;
    static_cast<void>(FindImageFile(file));
    return OpenFile(file);
}

vxIMachineStream::NamedFile vxIMachineStream::OpenBitmapFile(misc::vxstring name)
{
    return OpenFile(Locate(misc::vxFileName(name, false), u"bmp"));
}

misc::vxAutoPointer<misc::vxBinInputStream> vxIMachineStream::OpenBinarySTL(misc::vxstring path)
{
    misc::vxFileName file(path, false);
    // A path that exists as given is taken as it is. Only otherwise is the definition's folder
    // tried, with stl for a missing extension.
    if (!misc::FileExists(path))
        file = Locate(file, file.GetExtension().empty() ? misc::vxstring(u"stl") : file.GetExtension());
    if (!cadcam::vxTSTLTranslator<>::IsBinarySTLFile(file, RequiresExactBinarySTLSize()))
        return {};
    return misc::MakeAutoPointer<misc::vxStdInputStream>(file.GetFullPath());
}

misc::vxAutoPointer<vxIMachineStream::Mesh> vxIMachineStream::GetMesh(misc::vxstring, Units)
{
    return {};
}

bool vxIMachineStream::AllowsParallelReading()
{
    // typeid gives the type of the actual object, so a derived class answers false until it
    // overrides this.
    return typeid(*this) == typeid(vxIMachineStream);
}
