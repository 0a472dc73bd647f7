/*
 * Builds resource modules in memory and looks resources up in them by type, name and language, or
 * strings by number. A lookup that finds nothing gives nullopt, while bytes that make no sound
 * module end in std::system_error, either when the module is made or when a lookup reaches the
 * damage. The last tests damage a sound module on purpose and rely on that split.
 */
#include <platform/ResourceModule.h>

#include <tests/support/Files.h>
#include <tests/support/ResourceModules.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <system_error>

namespace
{

using platform::ResourceModule;
using testing::Optional;

constexpr std::uint16_t German = 0x0407;
constexpr std::uint16_t French = 0x040C;

constexpr std::uint16_t Icon = 3;
constexpr std::uint16_t Number = 12;

TEST(ResourceModule, FindsByTypeAndName)
{
    const ResourceModule module(tests::MakeResourceModule({
        {u"TEXTS", Number, 0, "by text and number"},
        {u"TEXTS", u"GERÄT", 0, "by texts"},
        {Icon, Number, 0, "by numbers"},
    }));
    EXPECT_THAT(module.Find(u"TEXTS", Number), Optional(std::string_view("by text and number")));
    // Names are compared without regard to case, also beyond ASCII: ä finds Ä.
    EXPECT_THAT(module.Find(u"texts", u"Gerät"), Optional(std::string_view("by texts")));
    EXPECT_THAT(module.Find(Icon, Number), Optional(std::string_view("by numbers")));
    EXPECT_EQ(module.Find(Icon, u"GERÄT"), std::nullopt);
    EXPECT_EQ(module.Find(Number, Number), std::nullopt);
}

// The order shown here is the wanted language, another one with the same low ten bits, the neutral
// one, English, and then whatever there is. 0x0407 and 0x0807 both give 7, so German takes the
// Swiss text before the neutral one.
TEST(ResourceModule, ChoosesTheLanguage)
{
    const auto find = [](const std::vector<std::uint16_t>& available, std::uint16_t wanted)
    {
        std::vector<tests::Resource> resources;
        for (const std::uint16_t language : available)
            resources.push_back({Icon, Number, language, std::to_string(language)});
        return std::string(ResourceModule(tests::MakeResourceModule(resources)).Find(Icon, Number, wanted).value());
    };
    using namespace platform;
    constexpr std::uint16_t SwissGerman = 0x0807;
    constexpr std::uint16_t BritishEnglish = 0x0809;
    EXPECT_EQ(find({NeutralLanguage, German, AmericanEnglish, SwissGerman}, SwissGerman), std::to_string(SwissGerman));
    EXPECT_EQ(find({NeutralLanguage, AmericanEnglish, SwissGerman}, German), std::to_string(SwissGerman));
    EXPECT_EQ(find({German, BritishEnglish}, French), std::to_string(BritishEnglish));
    EXPECT_EQ(find({NeutralLanguage, German, AmericanEnglish}, French), std::to_string(NeutralLanguage));
    EXPECT_EQ(find({German, AmericanEnglish}, French), std::to_string(AmericanEnglish));
    EXPECT_EQ(find({German}, French), std::to_string(German));
}

// A block holds 16 strings, and its number is the string's number / 16 + 1. 1200 to 1215 share
// block 76, and 1216 starts block 77. 1201 lies in a block that exists and is therefore an empty
// string, while 1199 belongs to block 75, which isn't there.
TEST(ResourceModule, FindsStringsInTheirBlocks)
{
    const ResourceModule module(tests::MakeResourceModule(
        tests::MakeStringTables(0, {{0, u"first"}, {1200, u"index 0"}, {1215, u"index 15"}, {1216, u"next block"}})));
    EXPECT_THAT(module.FindString(0), Optional(std::u16string(u"first")));
    EXPECT_THAT(module.FindString(1200), Optional(std::u16string(u"index 0")));
    EXPECT_THAT(module.FindString(1215), Optional(std::u16string(u"index 15")));
    EXPECT_THAT(module.FindString(1216), Optional(std::u16string(u"next block")));
    EXPECT_THAT(module.FindString(1201), Optional(std::u16string()));
    EXPECT_EQ(module.FindString(1199), std::nullopt);
    // This number belongs to block 65612; cut to 16 bits, that would be 76 and give the text of
    // 1200.
    EXPECT_EQ(module.FindString(1200 + 0x100000), std::nullopt); // the number of its block has more than 16 bits
}

TEST(ResourceModule, LoadsOnlyModules)
{
    const tests::TemporaryFolder folder;
    const auto load = [&](std::string_view content)
    {
        tests::WriteBytes(folder.Path() / "file", content);
        return ResourceModule::Load((folder.Path() / "file").u16string());
    };
    EXPECT_THAT(load(tests::MakeResourceModule({{Icon, Number, 0, "data"}})).Find(Icon, Number),
                Optional(std::string_view("data")));
    for (const char* content : {"", "M", "MZ", "text"})
        EXPECT_THROW(load(content), std::system_error) << content;
    EXPECT_THROW(ResourceModule::Load(folder.Path().u16string() + u"/missing"), std::system_error);
    EXPECT_THROW(ResourceModule::Load(folder.Path().u16string()), std::system_error);
}

/// Whatever a damaged byte leads to, it ends in an answer or in the stated error. The sanitizers watch the reading.
TEST(ResourceModule, SurvivesEveryDamagedByte)
{
    const std::string sound = tests::MakeMessageLibrary("#1#Errors#2#", German, {{1, u"text"}});
    int refused = 0;
    const auto look = [&](const std::string& bytes)
    {
        try
        {
            const ResourceModule module(bytes);
            (void)module.Find(u"VXMSGMAP", Number);
            (void)module.FindString(1);
        }
        catch (const std::system_error&)
        {
            ++refused;
        }
    };
    for (std::size_t size = 0; size < sound.size(); ++size)
        look(sound.substr(0, size));
    EXPECT_EQ(refused, static_cast<int>(sound.size())); // the section must be there whole

    refused = 0;
    // Some of these changes do no harm or write the byte that was there already, so the count is
    // only asked to be above zero.
    for (std::size_t position = 0; position < sound.size(); ++position)
        for (const char value : {'\x00', '\x01', '\x7F', '\x80', '\xFF'})
        {
            std::string damaged = sound;
            damaged[position] = value;
            look(damaged);
        }
    EXPECT_GT(refused, 0);
}

TEST(ResourceModule, RefusesDirectoriesThatLeadBack)
{
    const std::string sound = tests::MakeResourceModule({{Icon, Number, 0, "data"}});
    // The root list starts with 16 bytes of header. In the entry after it, the second four bytes
    // say where it leads, and their top bit marks another list.
    constexpr std::size_t RootEntry = 0x200 + 16;
    std::string looping = sound;
    looping.replace(RootEntry + 4, 4, std::string("\0\0\0\x80", 4)); // the type leads to the list of types
    // With the root as its own child, type 3 leads to the root again, which has no name 12.
    // Looking for name 3 goes round once more and meets a list where the data should be.
    EXPECT_EQ(ResourceModule(looping).Find(Icon, Number), std::nullopt);
    EXPECT_THROW((void)ResourceModule(looping).Find(Icon, Icon), std::system_error);
}

} // namespace
