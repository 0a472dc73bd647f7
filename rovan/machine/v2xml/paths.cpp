#include <rovan/machine/v2xml/paths.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>

#include <platform/file.h>

#include <vector>

namespace rovan
{

bool AreDifferentFiles(const misc::vxstring& first, const misc::vxstring& second)
{
    return first != second && misc::FileExists(first) && misc::FileExists(second) && !misc::IsSameFile(first, second);
}

misc::vxstring MakeAbsolute(const misc::vxstring& path, const misc::vxstring& folder)
{
    misc::vxFileName file(path, false);
    if (!misc::IsAbsolutePath(file.GetFolder()))
        file.PrependFolder(folder);
    if (!misc::IsAbsolutePath(file.GetFolder()))
        file.PrependFolder(platform::GetCurrentFolder());

    std::vector<std::u16string_view> folders; // each with its backslash
    const misc::vxstring all = file.GetFolder();
    for (std::u16string_view rest = all; !rest.empty();)
    {
        const std::u16string_view part = rest.substr(0, rest.find(u'\\') + 1);
        rest.remove_prefix(part.size());
        if (part == u"..\\" && folders.size() > 1)
            folders.pop_back();
        else if (part != u".\\" && part != u"..\\")
            folders.push_back(part);
    }
    misc::vxstring result;
    for (const std::u16string_view part : folders)
        result += part;
    return result + file.GetFileName();
}

} // namespace rovan
