/*
 * Brings paths into a form that can be kept: with the spelling on the disk, or independent of the
 * current folder.
 */
#include <rovan/machine/v2xml/paths.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>

#include <platform/file.h>
#include <platform/path.h>

namespace rovan
{

misc::vxstring GetExactName(const misc::vxstring& path)
{
    const misc::vxstring exact = platform::FromSystemPath(platform::ToSystemPath(path));
    return misc::FileExists(exact) ? exact : path;
}

misc::vxstring MakeAbsolute(const misc::vxstring& path, const misc::vxstring& folder)
{
    misc::vxFileName file(path, false);
    // The given folder may itself be relative or empty, hence the second check. In "/work",
    // "a.stl" with the folder "parts" becomes "parts/a.stl" and then "/work/parts/a.stl".
    if (!misc::IsAbsolutePath(file.GetFolder()))
        file.PrependFolder(folder);
    if (!misc::IsAbsolutePath(file.GetFolder()))
        file.PrependFolder(platform::GetCurrentFolder());
    return file.GetFullPath();
}

} // namespace rovan
