/*
 * Writes message files to a temporary folder and reads them back through vxResource, then checks
 * the texts built into the program. vxResource is used through static functions, so its file,
 * texts and version outlive a test, and the fixture resets them before each one. Setting a
 * resource file reads it at once, and lookups then go by number and section. The built-in texts
 * are run through MessageTextReader line by line, next to stricter checks of their form.
 */
#include <misc/messages/BuiltInTexts.h>
#include <misc/messages/MessageTexts.h>
#include <misc/messages/vxResource.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

namespace
{

using misc::vxException;
using misc::vxResource;
using misc::vxstring;
using tests::Raises;

struct vxResourceTest : testing::Test
{
    // Without this reset a test would start with the texts or the version that the one before it
    // left behind.
    vxResourceTest()
    {
        vxResource::Clear();
        vxResource::SetVersion(0);
    }
    // Writes over the same file each time, so a second load in a test reads the new content under
    // the old name.
    void Load(const std::string& content) const
    {
        tests::WriteBytes(folder.Path() / "texts", content);
        vxResource::SetResourceFile(name);
    }

    const tests::TemporaryFolder folder;
    // Must stay below the folder, because members are initialized in the order of their
    // declaration.
    const vxstring name = (folder.Path() / "texts").string();
};

TEST_F(vxResourceTest, ReadsMessages)
{
    // Message 1 stands before any section and is filed under " ". Quotes keep the dot and the last
    // blank of message 12, while the unquoted message 13 ends at its dot. For the repeated 15 the
    // later line wins. Message 16 is UTF-8 and 17 has one byte per letter, yet both give the same
    // word. The literal is split after \xDF because the following e would be taken for another hex
    // digit.
    Load("1 early\r\n"
         "( a comment\r\n"
         "\t \r\n"
         "[ Errors ] and more\r\n"
         "12 \"Value. Done \"  \r\n"
         "13 Value. Done\r\n"
         "14\r\n"
         "15 old\r\n"
         "15 new\r\n"
         "16 Größe\r\n"
         "17 Gr\xF6\xDF"
         "e\r\n"
         "[Menu]\r\n"
         "12.other");
    struct Case
    {
        std::uint32_t number;
        const char16_t* section;
        const char16_t* text;
    };
    const Case cases[] = {
        {1, u" ", u"early"},
        {12, u"Errors", u"Value. Done "},
        {13, u"Errors", u"Value"},
        {16, u"Errors", u"Größe"},
        {17, u"Errors", u"Größe"},
        {14, u"Errors", u""},
        {15, u"Errors", u"new"},
        {12, u"Menu", u"other"},
    };
    for (const Case& each : cases)
        EXPECT_EQ(vxResource::GetMsg(each.number, each.section), each.text) << each.number;

    // An unknown section and an unknown number in a known section are told apart. Message 1 exists
    // under " ", but Errors does not fall back to it.
    EXPECT_THAT([] { (void)vxResource::GetMsg(1, u"Other"); },
                Raises(0, u"The requested section (Other) doesn't exist!"));
    EXPECT_THAT([] { (void)vxResource::GetMsg(1, u"Errors"); },
                Raises(0, u"The requested message (No. 1) doesn't exist in the specified section (Errors)!"));
}

TEST_F(vxResourceTest, TakesUtf16AsItStands)
{
    // The mark FF FE announces UTF-16 with the low byte first, so the loop turns "[" into 5B 00.
    std::string content = "\xFF\xFE";
    for (const char16_t unit : std::u16string_view(u"[Errors]\r\n1 \"SUPPRIM\u00C9 !\"\r\n2 \u00C3\u00A9"))
        content += {static_cast<char>(unit & 0xFF), static_cast<char>(unit >> 8)};
    Load(content);
    EXPECT_EQ(vxResource::GetMsg(1, u"Errors"), u"SUPPRIM\u00C9 !");
    EXPECT_EQ(vxResource::GetMsg(2, u"Errors"), u"\u00C3\u00A9"); // also where it looks like the bytes of UTF-8
}

TEST_F(vxResourceTest, SkipsMenusFromVersionOneOn)
{
    const char* const content = "1 before\nmenu 4 {\n2 inside\nno message }\n3 after";
    EXPECT_THAT([&] { Load(content); }, Raises(0, u"Parse exception in file: " + name + u" at line 2 (menu 4 {)"));
    EXPECT_EQ(vxResource::GetMsg(1, u" "), u"before"); // what stands before the fault can be used

    // The version has to be set before the file is read. With version 1 the lines from "menu 4 {"
    // to the closing brace are passed over, so message 2 is not kept and message 3 is reached.
    vxResource::SetVersion(1);
    Load(content);
    EXPECT_EQ(vxResource::GetMsg(3, u" "), u"after");
    EXPECT_THAT([] { (void)vxResource::GetMsg(2, u" "); }, Raises(0));
    EXPECT_THAT([] { vxResource::SetVersion(2); }, Raises(0, u"Can't set version # higher than the known one."));
}

TEST_F(vxResourceTest, NamesTheLineThatCannotBeRead)
{
    for (const std::string line : {"text", "...", "[]", "[Errors"})
        EXPECT_THAT([&] { Load("( comment\n\n" + line + "  \n"); },
                    Raises(0, u"Parse exception in file: " + name + u" at line 3 (" + line.c_str() + u")"));
}

TEST_F(vxResourceTest, TriesAgainWhenTheFileWasMissing)
{
    EXPECT_THAT([] { (void)vxResource::GetMsg(1, u" "); }, Raises(0, u"The resource file was not setup."));
    // The name is kept although the call throws, so the next lookup reads the file once it exists,
    // without another call of SetResourceFile.
    EXPECT_THAT([&] { vxResource::SetResourceFile(name); },
                Raises(0, u"The requested resource file (" + name + u") doesn't exist!"));
    tests::WriteBytes(folder.Path() / "texts", "1 here");
    EXPECT_EQ(vxResource::GetMsg(1, u" "), u"here");
}

/// The form that the files of libraries/misc/messages/texts keep: the section's name first, then one message a line, in
/// ascending order.
TEST(BuiltInTexts, KeepTheirForm)
{
    // With an empty list the loop below would check nothing and the test would pass.
    EXPECT_FALSE(misc::GetBuiltInTextFiles().empty());
    for (const misc::BuiltInTextFile& file : misc::GetBuiltInTextFiles())
    {
        const std::string name = vxstring(file.name).ToAscii();
        misc::MessageTexts texts;
        misc::MessageTextReader reader(texts, file.name, misc::MessageTextReader::Menus::None);
        std::istringstream lines(vxstring(file.content).ToAscii());
        std::string line;
        std::getline(lines, line);
        EXPECT_EQ(line, "[" + name + "]");
        // The reader needs the heading as well, so that the messages land in its section and the
        // count of sections at the end is 1.
        reader.ReadLine(line);

        // Starting at 0 and comparing strictly rules out a message 0, repeated numbers and any
        // step back.
        unsigned long previous = 0;
        while (std::getline(lines, line))
        {
            ASSERT_NO_THROW(reader.ReadLine(line)) << name << ": " << line;
            // Empty lines and comments must be readable, but are exempt from the form of a
            // message.
            if (line.empty() || line[0] == '(')
                continue;
            EXPECT_THAT(line, testing::MatchesRegex("[0-9]+ \"[^\"]*\"")) << name;
            const unsigned long number = std::stoul(line);
            EXPECT_LT(previous, number) << name << ": " << line;
            previous = number;
        }
        EXPECT_EQ(texts.size(), 1u) << name << " has more than one section";
    }
}

TEST(BuiltInTexts, AreFoundWhateverTheCaseOfTheirSection)
{
    // Stops the test on failure, since two null pointers would pass the next comparison. That one
    // compares addresses: both spellings must lead to the same entry.
    ASSERT_NE(misc::FindBuiltInText(u"Toolpath", 15), nullptr);
    EXPECT_EQ(misc::FindBuiltInText(u"toolpath", 15), misc::FindBuiltInText(u"Toolpath", 15));
    EXPECT_EQ(misc::FindBuiltInText(u"Toolpath", 0), nullptr);
    EXPECT_EQ(misc::FindBuiltInText(u"Tool", 15), nullptr);
}

} // namespace
