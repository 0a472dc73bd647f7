#include <misc/settings/legacykeys.h>

#include <platform/settings.h>

#include <algorithm>
#include <cstdlib>
#include <mutex>
#include <ranges>
#include <system_error>

namespace misc
{
namespace
{

using platform::SettingsSection;

constexpr const char16_t* CurrentKey = u"Software\\VX";

/// From the earliest to the latest.
constexpr const char16_t* LegacyKeys[] = {
    u"Software\\Tamrel",
    u"Software\\Tamrel GmbH",
    u"Software\\Tamrel GmbH Brimholt",
    u"Software\\Tamrel GmbH, Brimholt",
    u"Software\\Pradel",
};

void CopyMissing(const SettingsSection& source, SettingsSection& target)
{
    for (const SettingsSection::Value& value : source.GetValues())
        if (target.FindValue(value.name) == nullptr)
            target.SetValue(value.name, value.content);
    for (const SettingsSection& section : source.GetSections())
        CopyMissing(section, target.OpenSection(section.GetName()));
}

void Migrate(SettingsSection& root)
{
    SettingsSection& current = root.OpenSection(CurrentKey);
    for (const char16_t* const key : std::views::reverse(LegacyKeys))
        if (const SettingsSection* const legacy = root.FindSection(key))
            CopyMissing(*legacy, current);
}

} // namespace

void MigrateLegacyRegistryKeys()
{
    try
    {
        const auto settings = platform::ReadSettings();
        const auto exists = [&settings](const char16_t* key) { return settings->FindSection(key) != nullptr; };
        if (exists(CurrentKey) && std::getenv("VX_KEEP_OLD_VX_REGISTRY") != nullptr)
            return;
        if (std::ranges::any_of(LegacyKeys, exists))
            platform::ChangeSettings(Migrate);
    }
    catch (const std::system_error&)
    {
        // The user then starts with the defaults, and whoever needs the settings is told what is wrong with them.
    }
}

void MigrateLegacyRegistryKeysOnce()
{
    static std::once_flag isMigrated;
    std::call_once(isMigrated, MigrateLegacyRegistryKeys);
}

} // namespace misc
