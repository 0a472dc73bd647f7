#pragma once

#include <rovan/settings/IniForm.h>

namespace rovan
{

/// A setting that names a file.
struct SettingFile
{
    misc::vxstring given;
    misc::vxstring full; ///< where it lies; see vxRovanIniParams::GetFullPathRelativeToExeLocation
};

[[nodiscard]] ROVAN_API SettingFile FindSettingFile(const misc::vxstring& name);

/// The name is written as given.
extern const iniforms::Form<SettingFile> FileForm;

/// With its full path, and only one that is there.
extern const iniforms::Form<misc::vxstring> FolderForm;

} // namespace rovan
