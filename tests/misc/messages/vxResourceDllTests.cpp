/*
 * Builds small resource libraries as bytes, writes them to a temporary folder and loads them
 * through one vxResourceDll per test. Each map line "#string#section#number#" leads from a section
 * and message number to an entry of the string table, so a lookup can fail in the map or in the
 * table. Loads within a test add up, which is what the tests on precedence and on failed loads
 * rely on. The map reader is also tested alone.
 */
#include <misc/core/numbertext.h>
#include <misc/core/vxmiscException.h>
#include <misc/messages/messagemap.h>
#include <misc/messages/vxResourceDll.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/ResourceModules.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

namespace
{

using misc::vxException;
using misc::vxstring;
using tests::Raises;

// The library is the last member and so is destroyed first, before the folder object that its
// files were written to.
struct vxResourceDllTest : testing::Test
{
    /// A file of its own for each library.
    vxstring Write(const std::string& content)
    {
        // Counting up before use gives library1.dll, library2.dll and so on, so a second load in a
        // test does not write over a file that the library may still hold.
        const std::filesystem::path path = folder.Path() / ("library" + std::to_string(++count) + ".dll");
        tests::WriteBytes(path, content);
        return path.string();
    }
    void Load(const std::string& content) { library.LoadResourceFile(Write(content)); }

    const tests::TemporaryFolder folder;
    int count = 0;
    misc::vxResourceDll library;
};

TEST_F(vxResourceDllTest, FindsMessagesByNumberAndSection)
{
    Load(tests::MakeMessageLibrary("#1200#Errors#5206#\r\n#1216#Menu#5206#\r\n#1215#Menu#1#\r\n",
                                   0x0407,
                                   {{1200, u"Größe"}, {1215, u"only in the menu"}, {1216, u"menu"}}));
    EXPECT_TRUE(library.IsLoaded());
    EXPECT_EQ(library.GetMessage(5206, u"Errors"), u"Größe");
    EXPECT_EQ(library.GetMessage(5206, u"Menu"), u"menu");
    EXPECT_EQ(library.GetMessage(5206), u"Größe"); // the first entry names the default section

    // Message 1 stands in Menu alone. Neither a lookup in Errors nor one in the default section
    // falls back to it, and the two report different texts.
    EXPECT_THAT([&] { (void)library.GetMessage(1, u"Errors"); },
                Raises(0, u"The message ID 1 from section Errors was not found in the resource dll!"));
    EXPECT_THAT([&] { (void)library.GetMessage(1); }, Raises(0, u"The requested message (No. 1) doesn't exist!"));
}

TEST(messagemap, TakesLinesWithFourMarksForEntries)
{
    struct Case
    {
        const char* map;
        std::vector<vxstring> entries;
    };
    // The number of marks decides, not their place: "7#Errors#3##" has four and counts. Quotes
    // around a section are dropped, a carriage return ends the line so that a fifth mark behind it
    // does not matter, and the single byte FC is read as ü.
    const Case cases[] = {
        {"", {}},
        {"( a comment\n\n#7#Errors#3#", {u"7 Errors 3"}},
        {"#7#Errors#3#\r\n#8#Errors#4#\n", {u"7 Errors 3", u"8 Errors 4"}},
        {"7#Errors#3##", {u"7 Errors 3"}},
        {"#7#Errors#3\n##7#Errors#3#", {}}, // three and five
        {"#7#\"More errors\"#3#", {u"7 More errors 3"}},
        {"#7#Errors#3#\r# a rest of the line", {u"7 Errors 3"}},
        {"#7#Fehler f\xFCr#3#", {u"7 Fehler für 3"}},
    };
    for (const Case& each : cases)
    {
        std::vector<vxstring> entries;
        for (const misc::MessageMapEntry& entry : misc::ReadMessageMap(each.map))
            entries.push_back(misc::ToString(entry.string) + u" " + entry.section + u" " +
                              misc::ToString(entry.number));
        EXPECT_EQ(entries, each.entries) << each.map;
    }
    // The length is given because the literal holds a zero byte, at which a view made from the
    // literal alone would end. The entry behind that byte is not read.
    EXPECT_EQ(misc::ReadMessageMap(std::string_view("#1#A#1#\n\0#2#A#2#\n", 17)).size(), 1u);
    EXPECT_THAT([] { (void)misc::ReadMessageMap("  #7#Errors#3#"); },
                Raises(misc::codes::InvalidMessageMap)); // the blanks are a field, too
    EXPECT_THAT([] { (void)misc::ReadMessageMap("#seven#Errors#3#"); }, Raises(misc::codes::NoNumberInText));
}

TEST_F(vxResourceDllTest, PrefersTheFirstEntryOfAFileAndTheLastFile)
{
    Load(tests::MakeMessageLibrary("#1#Errors#10#\n#2#Errors#10#\n#2#Errors#11#", 0, {{1, u"old 10"}, {2, u"old 11"}}));
    EXPECT_EQ(library.GetMessage(10), u"old 10");

    // This map opens with Menu, yet message 10 is still found under Errors when no section is
    // given.
    Load(tests::MakeMessageLibrary("#2#Menu#1#\n#1#Errors#10#", 0, {{1, u"new 10"}, {2, u"new menu"}}));
    EXPECT_EQ(library.GetMessage(10), u"new 10");
    EXPECT_EQ(library.GetMessage(11), u"old 11"); // the new library has another text under the same string number
}

TEST_F(vxResourceDllTest, TellsWhatIsWrongWithALibrary)
{
    EXPECT_THAT([&] { (void)library.GetMessage(1); }, Raises(misc::codes::NoResourceLibrary));

    // String 99 is in the map but not in the table. Loading accepts this, and the lookup of
    // message 11 reports it.
    Load(tests::MakeMessageLibrary("#1#Errors#10#\n#99#Errors#11#", 0, {{1, u"text"}}));
    EXPECT_THAT([&] { (void)library.GetMessage(11); },
                Raises(0, u"The message ID 99 was not found in the resource dll!"));

    // A module without a map is refused, but the library loaded before stays in use.
    EXPECT_THAT([&] { Load(tests::MakeResourceModule({})); }, Raises(misc::codes::ResourceNotFound));
    EXPECT_TRUE(library.IsLoaded());
    EXPECT_EQ(library.GetMessage(10), u"text");

    // A file that is no library has a harsher effect: the earlier texts are gone, and the file
    // name is already the new one.
    const vxstring other = Write("no library");
    EXPECT_THAT([&] { library.LoadResourceFile(other); },
                Raises(misc::codes::CantLoadFile, u"The requested resource file (" + other + u") couldn't be loaded!"));
    EXPECT_FALSE(library.IsLoaded());
    EXPECT_EQ(library.GetFileName(), other);
    EXPECT_THAT([&] { (void)library.GetMessage(10); }, Raises(misc::codes::NoResourceLibrary));
}

TEST_F(vxResourceDllTest, ReportsADamagedStringTable)
{
    std::vector<tests::Resource> resources = tests::MakeStringTables(0, {{1, u"text"}});
    // Six bytes hold the length of the empty string 0, the length 4 of string 1 and the first of
    // its four letters, so the text runs past the end of the table.
    resources[0].content.resize(6);
    resources.push_back({u"VXMSGMAP", std::uint16_t{12}, 0, "#1#Errors#10#"});
    Load(tests::MakeResourceModule(resources));
    EXPECT_THAT([&] { (void)library.GetMessage(10); }, Raises(misc::codes::CantLoadResource));
}

} // namespace
