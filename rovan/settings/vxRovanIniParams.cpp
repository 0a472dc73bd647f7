/*
 * Moves settings between an ini file and a record by walking the list of settings, each of which
 * may bring its own functions for reading and writing. One choice for the whole process names the
 * section for both directions, so it has to be made before the reading, as the constructor does.
 * Writing can be limited to parts of the list. Static helpers read single values of any ini file
 * and turn file names into full paths.
 */
#include <rovan/settings/vxRovanIniParams.h>

#include <rovan/settings/IniSection.h>
#include <rovan/settings/verifierinifile.h>

#include <misc/core/numbertext.h>
#include <misc/files/filesystem.h>
#include <misc/files/inifile.h>

#include <platform/file.h>
#include <platform/path.h>
#include <platform/process.h>

#include <algorithm>
#include <atomic>
#include <system_error>

namespace
{

// Creating a record with another type also redirects what older records read and write from then
// on. The value is set before any dynamic initialisation, so even a static record elsewhere finds
// it ready.
constinit std::atomic<vxRovanIniParams::paramsSetType> setInUse = vxRovanIniParams::DefaultSet;

void Write(const vxRovanIniParams& params, std::initializer_list<IniPart> parts)
{
    IniFileUpdate::Run(params.GetIniFilePath(),
                       [&](IniFileUpdate& file)
                       {
                           IniSection section(file, vxRovanIniParams::GetSettingsKey());
                           // A setting goes out only if it has a function for writing and its part
                           // was asked for; the keys of the others are not touched here.
                           for (const rovan::ListedSetting* const setting : params.List().GetAll())
                               if (setting->file.write && std::ranges::find(parts, setting->part) != parts.end())
                                   setting->file.write(params, section);
                       });
}

// Only system errors become an empty folder; other exceptions pass through.
template <class Find>
misc::vxstring FindFolder(Find find)
{
    try
    {
        return find();
    }
    catch (const std::system_error&)
    {
        return {}; // relative names then stay so
    }
}

bool Exists(const misc::vxstring& path)
{
    return misc::FileExists(path) || misc::IsDirectory(path);
}

} // namespace

// The second path is copied from the first, so the members must stay declared in this order. As
// the path is made full here, a later change of the current folder does not move the file.
vxRovanIniParams::vxRovanIniParams(const misc::vxstring& iniFileName, const paramsSetType& type)
    : m_iniFilePath(GetFullPathRelativeToCurrentDirectory(iniFileName)), m_toolpathIniFile(m_iniFilePath)
{
    // Must come before the reading, which takes its section from this type.
    SetParamsType(type);
    ReadRovanIniParams();
}

void vxRovanIniParams::ReadRovanIniParams()
{
    const IniSection section(m_iniFilePath, GetSettingsKey());
    for (const rovan::ListedSetting* const setting : List().GetAll())
        if (setting->file.read)
            setting->file.read(*this, section);
    // Stands after the loop, so that a file name just read from the ini file is the one checked.
    ReportUnwritableVerifierIniFile(GetVerifierGUIIniFileName());
}

void vxRovanIniParams::WriteRovanIniParams(bool writesBackground) const
{
    // Without the background, its keys in the file keep what they have, even if the record
    // differs.
    if (writesBackground)
        Write(*this, {IniPart::Rest, IniPart::Background, IniPart::UserInterface});
    else
        Write(*this, {IniPart::Rest, IniPart::UserInterface});
}

void vxRovanIniParams::WriteUIState() const
{
    Write(*this, {IniPart::UserInterface});
}

void vxRovanIniParams::WriteBackgroundColor() const
{
    Write(*this, {IniPart::Background});
}

misc::vxstring vxRovanIniParams::GetSettingsKey()
{
    return IsParamSetCurrent() ? GetCurrentSettingsKey() : GetDefaultSettingsKey();
}

misc::vxstring vxRovanIniParams::GetCurrentSettingsKey()
{
    return u"startup";
}

misc::vxstring vxRovanIniParams::GetDefaultSettingsKey()
{
    return u"defaults";
}

misc::vxstring vxRovanIniParams::GetProgramSpecificParamsKey()
{
    return u"program_specific";
}

void vxRovanIniParams::SetParamsType(paramsSetType type) noexcept
{
    setInUse = type;
}

bool vxRovanIniParams::IsParamSetCurrent() noexcept
{
    return setInUse == CurrentSet;
}

bool vxRovanIniParams::GetIniBool(const misc::vxstring& section, const misc::vxstring& key, bool defaultValue,
                                  const misc::vxstring& iniFile)
{
    // Only the number 1 means true, so a 2 in the file reads as false. The default makes the same
    // trip as 1 or 0.
    return GetIniInt(section, key, defaultValue ? 1 : 0, iniFile) == 1;
}

int vxRovanIniParams::GetIniInt(const misc::vxstring& section, const misc::vxstring& key, int defaultValue,
                                const misc::vxstring& iniFile)
{
    // The default travels as text, so it is parsed like a value from the file: 7 goes in as "7"
    // and comes back as 7.
    return static_cast<int>(misc::ParseIniInt(GetIniString(section, key, misc::ToString(defaultValue), iniFile)));
}

misc::vxstring vxRovanIniParams::GetIniString(const misc::vxstring& section, const misc::vxstring& key,
                                              const misc::vxstring& defaultValue, const misc::vxstring& iniFile)
{
    return IniSection(iniFile, section).Read(key, defaultValue);
}

unsigned int vxRovanIniParams::GetIniSuboptionsAsFlags(const misc::vxstring& section, const misc::vxstring& key,
                                                       const unsigned int& defaultFlags, const unsigned int& allFlags,
                                                       const misc::vxstring& iniFile)
{
    // The flags are read twice: what "defaults" yields, starting from the given flags, is then the
    // default for the section itself.
    const unsigned int others = misc::ReadIniFlags(GetDefaultSettingsKey(), key, defaultFlags, allFlags, iniFile);
    return misc::ReadIniFlags(section, key, others, allFlags, iniFile);
}

misc::vxstring vxRovanIniParams::GetFullPathRelativeToCurrentDirectory(const misc::vxstring& name)
{
    return GetFullPathRelativeToGivenDirectory(name, GetWorkingDirectory());
}

misc::vxstring vxRovanIniParams::GetFullPathRelativeToExeLocation(const misc::vxstring& name)
{
    // An empty or absolute name comes back unchanged and needs no search in a second place.
    const misc::vxstring path = GetFullPathRelativeToGivenDirectory(name, GetExecutablesDirectory());
    if (path == name || Exists(path))
        return path;
    // A host may lie among the system's programs, far from what belongs to the component.
    const misc::vxstring other = GetFullPathRelativeToGivenDirectory(name, FindFolder(platform::GetLibraryFolder));
    // If the file is in neither folder, the path beside the program is the answer, so callers
    // can't take a result as proof that the file exists.
    return Exists(other) ? other : path;
}

misc::vxstring vxRovanIniParams::GetFullPathRelativeToGivenDirectory(const misc::vxstring& name,
                                                                     const misc::vxstring& directory)
{
    // The two texts are joined as they are: "C:\x\" and "a.ini" give "C:\x\a.ini", but "C:\x"
    // would give "C:\xa.ini".
    return name.empty() || misc::IsAbsolutePath(name) ? name : misc::vxstring(platform::FoldPath(directory + name));
}

misc::vxstring vxRovanIniParams::GetExecutablesDirectory()
{
    return FindFolder(platform::GetProgramFolder);
}

misc::vxstring vxRovanIniParams::GetWorkingDirectory()
{
    return FindFolder(platform::GetCurrentFolder);
}

misc::vxstring vxRovanIniParams::GetRelativeFilePath(const misc::vxstring& from, bool fromIsDirectory,
                                                     const misc::vxstring& to, bool /*toIsDirectory*/)
{
    // A target that begins with two backslashes is returned whole, even when the start lies on the
    // same share.
    const bool isOnNetwork = to.View().starts_with(u"\\\\");
    // A path is relative to a folder, so a file as the start counts as the folder it is in.
    const misc::vxstring folder = fromIsDirectory ? from : misc::GetParentFolder(from);
    const auto path = isOnNetwork ? std::nullopt : platform::GetRelativePath(folder, to);
    return path ? misc::vxstring(*path) : to;
}

misc::vxstring vxRovanIniParams::GetUsualResourceFileName()
{
    return GetFullPathRelativeToExeLocation(u"vxRovan_res.dll");
}

void vxRovanIniParams::SetDisplayUnitSystem(const misc::vxAutoPointer<measures::vxUnitsFactory::Units>& units)
{
    // The value is copied out of the pointer, so the record doesn't share the caller's object.
    SharedSettings::SetDisplayUnitSystem(units ? std::optional(*units) : std::nullopt);
}
