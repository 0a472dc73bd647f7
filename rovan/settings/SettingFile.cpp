/*
 * Turns the names that settings give for files and folders into full paths, and keeps a file's
 * name as it was given beside its path.
 */
#include <rovan/settings/SettingFile.h>

#include <rovan/settings/iniforms.h>
#include <rovan/settings/vxRovanIniParams.h>

#include <misc/files/filesystem.h>

namespace rovan
{

SettingFile FindSettingFile(const misc::vxstring& name)
{
    return {name, vxRovanIniParams::GetFullPathRelativeToExeLocation(name)};
}

constinit const iniforms::Form<SettingFile> FileForm{
    [](const misc::vxstring& text, const SettingFile&) { return FindSettingFile(text); },
    [](const SettingFile& file) { return file.given; },
};

constinit const iniforms::Form<misc::vxstring> FolderForm{
    [](const misc::vxstring& name, const misc::vxstring& none)
    {
        const misc::vxstring folder = vxRovanIniParams::GetFullPathRelativeToExeLocation(name);
        // A path that isn't a folder gives way to the caller's fallback instead of being kept.
        return misc::IsDirectory(folder) ? folder : none;
    },
    iniforms::Text.print,
};

} // namespace rovan
