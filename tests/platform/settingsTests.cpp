/*
 * Checks settings as a tree of sections, as text and as a file shared by processes. ChangeSettings
 * hands the tree to a callback and stores the result, and ReadSettings loads it again. The tests
 * expect a change that fails, through the callback, a damaged file or a full disk, to leave the
 * file as it was. FormatSettings and ParseSettings are also tested directly, without a file.
 */
#include <platform/settings.h>

#include <platform/path.h>
#include <platform/settingstext.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <stdlib.h>

namespace
{

using namespace platform;

/// Settings of its own, in a folder that doesn't exist yet.
class settingsTest : public testing::Test
{
public:
    // The folder member is already built when this body runs. The variable has to be set before a
    // test asks for the settings path, or the user's own settings would be used.
    settingsTest() { setenv("XDG_CONFIG_HOME", (folder.Path() / "home/config").c_str(), 1); }
    ~settingsTest() override { unsetenv("XDG_CONFIG_HOME"); }

    [[nodiscard]] static std::filesystem::path GetFile() { return ToSystemPath(GetSettingsPath()); }

    const tests::TemporaryFolder folder;
};

// Gathers what is hard to write as text: an empty name, brackets and quotes in a section name, an
// empty byte list, the largest 32-bit number and a text of all 65536 units.
SettingsSection MakeExample()
{
    std::u16string everyUnit;
    // The units include zero, line breaks and surrogates without a partner, none of which may get
    // lost or end a line early. The same text serves as name and as value.
    for (std::uint32_t unit = 0; unit < 0x10000; ++unit)
        everyUnit += static_cast<char16_t>(unit);

    SettingsSection root;
    root.SetValue(u"", std::uint32_t{0});
    SettingsSection& view = root.OpenSection(u"Software\\VX\\Viewer [1] \"a/b\"");
    view.SetValue(u"Near", std::vector<std::uint8_t>{0, 0x80, 0xFF});
    view.SetValue(u"Empty", std::vector<std::uint8_t>{});
    view.SetValue(u"Zoom", std::uint32_t{4294967295});
    view.SetValue(everyUnit, everyUnit);
    // Differs in case from the section above, so Another should join it instead of starting a
    // second tree.
    root.OpenSection(u"software\\vx\\Another");
    return root;
}

TEST_F(settingsTest, KeepsEverythingAsText)
{
    const SettingsSection example = MakeExample();
    EXPECT_TRUE(ParseSettings(FormatSettings(example)) == example);

    SettingsSection small;
    small.OpenSection(u"Software\\VX").SetValue(u"File", u"C:\\50%.txt");
    small.OpenSection(u"Software\\VX").SetValue(u"Near", std::vector<std::uint8_t>{0, 0x80, 0x3F});
    small.OpenSection(u"Software\\VX\\Views").SetValue(u"Count", std::uint32_t{3});
    // Sections carry their full path and parents come before children, even those without values.
    // A percent sign starts an escape of four hexadecimal digits and so has to be escaped itself,
    // as %0025, while a backslash stays as it is.
    EXPECT_EQ(FormatSettings(small),
              "rovan settings 1\n"
              "\n[\"Software\"]\n"
              "\n[\"Software\\VX\"]\n"
              "\"File\" = \"C:\\50%0025.txt\"\n"
              "\"Near\" = hex 00803f\n"
              "\n[\"Software\\VX\\Views\"]\n"
              "\"Count\" = 3\n"
              "\nend\n");
}

TEST_F(settingsTest, FindsNamesInAnyCaseAndKeepsTheFirst)
{
    ChangeSettings(
        [](SettingsSection& root)
        {
            root.OpenSection(u"Software\\B\u00C4").SetValue(u"Size", std::uint32_t{1});
            // Doubled and trailing backslashes don't count, and case doesn't matter outside ASCII
            // either. So this line overwrites the 1 with 2, but both names keep their first
            // spelling.
            root.OpenSection(u"SOFTWARE\\\\b\u00E4\\").SetValue(u"SIZE", std::uint32_t{2});
            root.OpenSection(u"software\\a");
        });
    const auto root = ReadSettings();
    ASSERT_EQ(root->GetSections().size(), 1u);
    const SettingsSection& software = root->GetSections()[0];
    ASSERT_EQ(software.GetSections().size(), 2u);
    // Sections stay in the order they were opened in; sorted by name, a would come first.
    EXPECT_EQ(software.GetSections()[0].GetName(), u"B\u00C4");
    const std::vector<SettingsSection::Value> expected = {{u"Size", std::uint32_t{2}}};
    EXPECT_TRUE(software.GetSections()[0].GetValues() == expected);
    EXPECT_EQ(root->FindSection(u"software\\c"), nullptr);
}

TEST_F(settingsTest, DeletesOnlyWhatIsThereAndHoldsNoSections)
{
    ChangeSettings([](SettingsSection& root) { root.OpenSection(u"a\\b").SetValue(u"value", u"x"); });
    const auto change = [](auto what) { return tests::ErrorOf([&] { ChangeSettings(what); }); };
    // A still holds the section b, and has to be emptied before it can go.
    EXPECT_EQ(change([](SettingsSection& root) { root.DeleteSection(u"A"); }), ENOTEMPTY);
    EXPECT_EQ(change([](SettingsSection& root) { root.DeleteSection(u"a\\c"); }), ENOENT);
    EXPECT_EQ(change([](SettingsSection& root) { root.DeleteSection(u""); }), ENOENT);
    EXPECT_EQ(change([](SettingsSection& root) { root.OpenSection(u"new").DeleteValue(u"value"); }), ENOENT);
    // The failed callback had already opened the section, but its tree is dropped as a whole and
    // not stored.
    EXPECT_EQ(ReadSettings()->FindSection(u"new"), nullptr);
    EXPECT_EQ(change([](SettingsSection& root) { root.OpenSection(u"a\\b").DeleteValue(u"VALUE"); }), 0);
    EXPECT_EQ(change([](SettingsSection& root) { root.DeleteSection(u"A\\B"); }), 0);
    EXPECT_TRUE(ReadSettings()->FindSection(u"a")->GetSections().empty());
}

TEST_F(settingsTest, IsClosedToOthers)
{
    ChangeSettings([](SettingsSection& root) { root.OpenSection(u"a"); });
    constexpr auto Others = std::filesystem::perms::group_all | std::filesystem::perms::others_all;
    // The two folders above the file are created by the first change, so their permissions count
    // as well as those of the file.
    for (const auto& path : {GetFile(), GetFile().parent_path(), folder.Path() / "home"})
        EXPECT_EQ(std::filesystem::status(path).permissions() & Others, std::filesystem::perms::none) << path;
}

TEST_F(settingsTest, ReportsDamageAndTouchesNothing)
{
    struct Case
    {
        std::string file;
        int line;
    };
    const std::string start = "rovan settings 1\n";
    // The expected error is the number of the line where reading stops. A missing end is reported
    // at the last line there is. Among the values, 4294967296 is one more than 32 bits hold, a
    // single hexadecimal digit is only half a byte, and %00 lacks two of its four digits.
    const std::vector<Case> cases = {
        {"rovan settings 2\nend\n", 1},
        {start, 1},
        {start + "\"a\" = 1\n", 2},
        {start + "\"a\" = 4294967296\nend\n", 2},
        {start + "\"a\" = hex 0\nend\n", 2},
        {start + "\"a\" = hex -1\nend\n", 2},
        {start + "\"a\" = \"b\nend\n", 2},
        {start + "\"a\" = \"%00\"\nend\n", 2},
        {start + "\"a\" = \"\xFC\"\nend\n", 2},
        {start + "\n[\"a\"\nend\n", 3},
        {start + "a = 1\nend\n", 2},
        {std::string(100, '\0'), 1},
    };
    ChangeSettings([](SettingsSection& root) { root.OpenSection(u"a"); });
    for (const Case& one : cases)
    {
        tests::WriteBytes(GetFile(), one.file);
        EXPECT_EQ(tests::ErrorOf([] { (void)ReadSettings(); }), one.line) << one.file;
        // A change has to read the file first, so it fails with the same line and must not replace
        // the damaged file with a fresh one.
        EXPECT_EQ(tests::ErrorOf([] { ChangeSettings([](auto& root) { root.OpenSection(u"b"); }); }), one.line);
        EXPECT_EQ(tests::ReadBytes(GetFile()), one.file);
    }
    // Nothing can be lost of a file that holds nothing.
    tests::WriteBytes(GetFile(), "");
    EXPECT_TRUE(ReadSettings()->GetSections().empty());
}

TEST_F(settingsTest, StaysAsItWasWhenTheDiskIsFull)
{
    ChangeSettings([](SettingsSection& root) { root.SetValue(u"a", u"old"); });
    const std::string before = tests::ReadBytes(GetFile());
    {
        // EFBIG is what the system reports for a write beyond the allowed file size. The block
        // ends the limit before the file is compared.
        const tests::FullDisk full(10);
        const auto change = [](SettingsSection& root) { root.SetValue(u"a", u"new"); };
        EXPECT_EQ(tests::ErrorOf([&] { ChangeSettings(change); }), EFBIG);
    }
    EXPECT_EQ(tests::ReadBytes(GetFile()), before);
}

TEST_F(settingsTest, ProcessesLoseNothingOfEachOther)
{
    constexpr std::uint32_t Count = 100;
    const auto write = [](const std::u16string& section)
    {
        for (std::uint32_t number = 0; number < Count; ++number)
        {
            // Gives a different name of one unit for each number, none of which has upper or lower
            // case, so no two can fall together.
            const std::u16string name(1, static_cast<char16_t>(0x4E00 + number));
            ChangeSettings([&](SettingsSection& root) { root.OpenSection(section).SetValue(name, number); });
            EXPECT_NE(ReadSettings()->FindSection(section)->FindValue(name), nullptr);
        }
    };
    // The processes are all started before the first is waited for, so their changes overlap. If
    // one stored a tree read before another's change, that value would vanish and a section would
    // end with fewer than 100.
    std::vector<pid_t> processes;
    for (const char16_t* section : {u"a", u"b", u"c", u"d"})
        processes.push_back(tests::Fork([&] { write(section); }));
    for (const pid_t process : processes)
        EXPECT_EQ(tests::WaitFor(process), 0);
    for (const char16_t* section : {u"a", u"b", u"c", u"d"})
        EXPECT_EQ(ReadSettings()->FindSection(section)->GetValues().size(), Count);
}

} // namespace
