/*
 * Checks how settings kept under older registry keys are copied to Software\VX. Each test starts
 * from the empty folder of a NewUser, fills old keys with Write and looks at the outcome through
 * ReadCurrent or by comparing whole sections. The last test never asks for the copying: it opens a
 * vxWinRegParamStorage in a fresh process, where the old value must already be visible.
 */
#include <misc/settings/legacykeys.h>

#include <misc/settings/vxWinRegParamStorage.h>

#include <platform/settings.h>

#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <cstdlib>

#include <stdlib.h>

namespace
{

using platform::SettingsSection;

/// A user without settings.
class NewUser
{
public:
    // As a member, the folder exists before the variable names it, and it is destroyed only after
    // the destructor has cleared the variable.
    NewUser() { setenv("XDG_CONFIG_HOME", m_folder.Path().c_str(), 1); }
    ~NewUser() { unsetenv("XDG_CONFIG_HOME"); }

    NewUser(const NewUser&) = delete;
    NewUser& operator=(const NewUser&) = delete;

private:
    const tests::TemporaryFolder m_folder;
};

void Write(std::u16string_view section, std::u16string_view name, const platform::SettingsValue& value)
{
    platform::ChangeSettings([&](SettingsSection& root) { root.OpenSection(section).SetValue(name, value); });
}

/// The text of a value below Software\VX.
std::u16string ReadCurrent(std::u16string_view section, std::u16string_view name)
{
    const auto root = platform::ReadSettings();
    // With an empty section the path ends in a backslash, so the checks of top-level values rely
    // on FindSection accepting that.
    const SettingsSection* const found = root->FindSection(u"Software\\VX\\" + std::u16string(section));
    const platform::SettingsValue* const value = found == nullptr ? nullptr : found->FindValue(name);
    return value == nullptr ? u"missing" : std::get<std::u16string>(*value);
}

TEST(MigrateLegacyRegistryKeys, CopiesWhatTheUserLacksAndNothingElse)
{
    const NewUser user;
    Write(u"Software\\Tamrel", u"first", u"of Tamrel");
    Write(u"Software\\Tamrel", u"both", u"of Tamrel");
    Write(u"Software\\Tamrel GmbH, Brimholt\\App\\View", u"number", std::uint32_t{7});
    Write(u"Software\\Tamrel GmbH, Brimholt\\App\\View", u"bytes", std::vector<std::uint8_t>{0, 1});
    Write(u"Software\\Pradel", u"both", u"of Pradel");
    Write(u"Software\\Pradel", u"changed", u"of Pradel");
    Write(u"Software\\VX", u"Changed", u"by the user");
    // A copy from before the migration, compared below to show that the old keys keep their
    // values.
    const SettingsSection before = *platform::ReadSettings();

    misc::MigrateLegacyRegistryKeys();
    EXPECT_EQ(ReadCurrent(u"", u"first"), u"of Tamrel");
    // Two old keys hold this name, and the later one in the migration wins. The user's own
    // "Changed" beats both, because names match regardless of case.
    EXPECT_EQ(ReadCurrent(u"", u"both"), u"of Pradel");
    EXPECT_EQ(ReadCurrent(u"", u"changed"), u"by the user");
    const auto after = platform::ReadSettings();
    const SettingsSection* const view = after->FindSection(u"Software\\VX\\App\\View");
    ASSERT_NE(view, nullptr);
    EXPECT_TRUE(*view == *before.FindSection(u"Software\\Tamrel GmbH, Brimholt\\App\\View"));
    EXPECT_TRUE(*after->FindSection(u"Software\\Pradel") == *before.FindSection(u"Software\\Pradel"));

    Write(u"Software\\VX", u"both", u"by the user");
    misc::MigrateLegacyRegistryKeys();
    EXPECT_EQ(ReadCurrent(u"", u"both"), u"by the user");
}

TEST(MigrateLegacyRegistryKeys, CanBeSwitchedOffOnceThereAreSettings)
{
    const NewUser user;
    // The variable does not stop the first run, since nothing lies below Software\VX yet. That run
    // stores "a" there, so the second run leaves "b" alone.
    setenv("VX_KEEP_OLD_VX_REGISTRY", "", 1);
    Write(u"Software\\Pradel", u"a", u"old");
    misc::MigrateLegacyRegistryKeys();
    EXPECT_EQ(ReadCurrent(u"", u"a"), u"old");
    Write(u"Software\\Pradel", u"b", u"old");
    misc::MigrateLegacyRegistryKeys();
    EXPECT_EQ(ReadCurrent(u"", u"b"), u"missing");
    unsetenv("VX_KEEP_OLD_VX_REGISTRY");
}

/// 0 when a new process finds what an older installation stored, and the user can delete it.
int UseAnOldSetting()
{
    const NewUser user;
    // The number 2 as four bytes, lowest first, which is the form that ReadInt expects.
    Write(u"Software\\Pradel\\App\\View", u"zoom", std::vector<std::uint8_t>{2, 0, 0, 0});
    misc::vxWinRegParamStorage storage(u"VX", u"App", u"View");
    if (storage.ReadInt(u"zoom", 0) != 2)
        return 1;
    storage.DeleteParameter(u"zoom");
    // A new storage must not bring the deleted value back: a repeated copy would return 2 here and
    // become the exit code.
    return misc::vxWinRegParamStorage(u"VX", u"App", u"View").ReadInt(u"zoom", 0);
}

TEST(MigrateLegacyRegistryKeys, HappensBeforeAProcessFirstReadsSettings)
{
    // The fast style would fork this process and inherit what earlier tests had already set off.
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // a process of its own from the start
    EXPECT_EXIT(std::exit(UseAnOldSetting()), testing::ExitedWithCode(0), "");
}

} // namespace
