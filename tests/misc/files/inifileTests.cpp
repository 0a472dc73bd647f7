#include <misc/files/inifile.h>

#include <misc/core/vxmiscException.h>

#include <platform/path.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace
{

using misc::vxstring;

/// An ini file with one value.
class inifileTest : public testing::Test
{
protected:
    const vxstring& Hold(const std::string& value)
    {
        tests::WriteBytes(folder.Path() / "x.ini", "[a]\nk=" + value);
        return path;
    }

    const tests::TemporaryFolder folder;
    const vxstring path = platform::FromSystemPath((folder.Path() / "x.ini").native());
};

TEST_F(inifileTest, ReadsNumbersAndFlags)
{
    struct Case
    {
        std::string value;
        unsigned int number;
        bool flag;
    };
    const std::vector<Case> cases = {
        {"1", 1, true},
        {"1 mm", 1, true},
        {"2", 2, false},
        {"yes", 0, false},
        {"", 0, false},
        {"-1", ~0u, false},
        {"4294967297", 1, true},
        {"+1", 0, false},
        {"1.9", 1, true},
        {"- 1", 0, false},
        {"99999", 99999u, false},
    };
    for (const Case& one : cases)
    {
        EXPECT_EQ(misc::ReadIniInt(u"a", u"k", 7, Hold(one.value)), one.number) << one.value;
        EXPECT_EQ(misc::ReadIniBool(u"a", u"k", true, path), one.flag) << one.value;
    }
    EXPECT_EQ(misc::ReadIniInt(u"a", u"missing", 7, path), 7u);
    EXPECT_TRUE(misc::ReadIniBool(u"a", u"missing", true, path));
    EXPECT_FALSE(misc::ReadIniBool(u"a", u"k", false, u"no such folder\\x.ini"));
}

TEST_F(inifileTest, CutsTextsToTheLength)
{
    Hold("abcdefgh");
    EXPECT_EQ(misc::ReadIniString(u"a", u"k", u"", path, 5), u"abcd");
    EXPECT_EQ(misc::ReadIniString(u"a", u"k", u"", path, 9), u"abcdefgh");
    EXPECT_EQ(misc::ReadIniString(u"a", u"k", u"", path, 0), u"");
    EXPECT_EQ(misc::ReadIniString(u"a", u"missing", u"default", path, 255), u"default");
    EXPECT_EQ(misc::ReadIniString(u"a", u"k", u"default", Hold(""), 255), u"");
}

TEST_F(inifileTest, ReadsDecimals)
{
    EXPECT_EQ(misc::ReadIniDouble(u"a", u"k", 7, Hold("2.5")), 2.5);
    EXPECT_EQ(misc::ReadIniFloat(u"a", u"k", 7, path), 2.5f);
    EXPECT_EQ(misc::ReadIniDouble(u"a", u"missing", 7, path), 7);
    EXPECT_EQ(misc::ReadIniDouble(u"a", u"k", 7, Hold("")), 7);
    EXPECT_THAT([&] { (void)misc::ReadIniFloat(u"a", u"k", 7, Hold("x")); },
                tests::Raises<vxmiscException>(misc::codes::NoNumberInText));
}

TEST_F(inifileTest, ReadsSetsOfFlags)
{
    struct Case
    {
        std::string value;
        unsigned int defaultMask, fullMask, flags;
    };
    const std::vector<Case> cases = {
        {"1,1;2,0;3,1", 0, 7, 5},
        {"1", 0, 7, 7},
        {"0", 3, 3, 0},
        {"", 5, 7, 5},
        {"2,1", 3, 3, 3},
        {"4,1", 3, 3, 3},
        {"1,0;2", 3, 3, 2},
        {"1,yes;2,1", 1, 3, 2},
        {"32,1", 0, ~0u, 0x80000000},
        {"0,1;33,1;65,1", 0, ~0u, 0}, // no such bits
    };
    for (const Case& one : cases)
        EXPECT_EQ(misc::ReadIniFlags(u"a", u"k", one.defaultMask, one.fullMask, Hold(one.value)), one.flags)
            << one.value;
    EXPECT_THAT([&] { (void)misc::ReadIniFlags(u"a", u"k", 0, 7, Hold("x,1")); },
                tests::Raises<vxmiscException>(misc::codes::NoNumberInText));
}

TEST_F(inifileTest, WritesWhatItReads)
{
    EXPECT_TRUE(misc::WriteIniString(u"a", u"text", u"\u4E2D", path));
    EXPECT_TRUE(tests::ReadBytes(folder.Path() / "x.ini").starts_with("\xFF\xFE"));
    EXPECT_TRUE(misc::WriteIniInt(u"a", u"int", ~0u, path));
    misc::WriteIniBool(u"a", u"bool", true, path);
    misc::WriteIniDouble(u"a", u"double", 1.0 / 3, path);
    misc::WriteIniFloat(u"a", u"float", 0.5f, path);
    const auto read = [&](const char16_t* key) { return misc::ReadIniString(u"a", key, u"missing", path, 255); };
    EXPECT_EQ(read(u"text"), u"\u4E2D");
    EXPECT_EQ(read(u"int"), u"-1");
    EXPECT_EQ(misc::ReadIniInt(u"a", u"int", 0, path), ~0u);
    EXPECT_EQ(read(u"bool"), u"1");
    EXPECT_EQ(read(u"double"), u"0.333333");
    EXPECT_EQ(read(u"float"), u"0.500000");
    misc::DeleteIniKey(u"a", u"text", path);
    EXPECT_EQ(read(u"text"), u"missing");

    EXPECT_FALSE(misc::WriteIniString(u"a", u"k", u"two\nlines", path));
    const vxstring impossible = path + u"\\x.ini";
    EXPECT_FALSE(misc::WriteIniString(u"a", u"k", u"v", impossible));
    EXPECT_FALSE(misc::WriteIniInt(u"a", u"k", 1, impossible));
    EXPECT_FALSE(misc::WriteIniBool(u"a", u"k", true, impossible));
    EXPECT_FALSE(misc::WriteIniDouble(u"a", u"k", 1, impossible));
    EXPECT_FALSE(misc::WriteIniFloat(u"a", u"k", 1, impossible));
    EXPECT_FALSE(misc::DeleteIniKey(u"a", u"k", impossible));
}

TEST_F(inifileTest, TakesBareNamesFromTheCurrentFolder)
{
    const std::filesystem::path before = std::filesystem::current_path();
    std::filesystem::current_path(folder.Path());
    EXPECT_EQ(misc::GetIniFilePath(u"x.ini"), path);
    misc::DeleteIniKey(u"a", u"k", u"x.ini");
    std::filesystem::current_path(before);
    EXPECT_EQ(tests::ReadBytes(folder.Path() / "x.ini"), "\xFF\xFE");
    for (const char16_t* complete : {u"sub\\x.ini", u"C:/x.ini"})
        EXPECT_EQ(misc::GetIniFilePath(complete), complete);
}

} // namespace
