/*
 * Checks that key bindings survive the way to a keymap file and back, and which lines the parser
 * takes. A sheet translates between the actions in memory and the keywords in the file, so a test
 * builds its parser with the pairs it needs. Reading gives no result for a missing file but an
 * empty map for one without bindings; a write that fails raises and leaves the old file as it was.
 */
#include <misc/core/codes.h>
#include <misc/input/vxKeyMappingParser.h>

#include <misc/core/numbertext.h>
#include <misc/input/keynames.h>

#include <platform/path.h>

#include <tests/misc/input/Sheet.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/FullDisk.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace
{

using namespace misc;
using tests::Raises;
using tests::Sheet;

class vxKeyMappingParserTest : public testing::Test
{
public:
    [[nodiscard]] vxKeyMappingParser MakeParser(const std::vector<std::pair<vxstring, vxstring>>& actions) const
    {
        return vxKeyMappingParser(platform::FromSystemPath(file.string()), MakeAutoPointer<Sheet>(actions));
    }

    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "current.keymap";
};

std::vector<vxVKey> GetAllKeys()
{
    std::vector<vxVKey> keys;
    // Tries each 16-bit code both plain and extended and keeps those that have a name.
    for (std::uint32_t code = 0; code < 0x10000; ++code)
        for (const bool extended : {false, true})
            if (!GetVKeyName({code, extended}).empty())
                keys.emplace_back(code, extended);
    return keys;
}

TEST_F(vxKeyMappingParserTest, KeepsEveryKeyWithAllModifiers)
{
    const std::vector<vxVKey> keys = GetAllKeys();
    EXPECT_EQ(keys.size(), 117u);
    std::vector<std::pair<vxstring, vxstring>> actions = {{u"Action_Unbound", u"UNBOUND"}};
    BindingMap bindings = {{u"Action_Unbound", {}}};
    // With 8 sets of modifiers, 117 keys make 936 bindings, each under its own action. The number
    // is the size of the list so far, so it starts at 1, behind Action_Unbound.
    for (const vxVKey& key : keys)
        for (std::uint16_t modifiers = 0; modifiers < 8; ++modifiers)
        {
            const vxstring number = misc::ToString(actions.size());
            actions.emplace_back(u"Action_" + number, u"KEY" + number);
            bindings.emplace(actions.back().first, vxActionKeyBinding(key, modifiers));
        }

    const vxKeyMappingParser parser = MakeParser(actions);
    parser.Write(bindings);
    const auto read = parser.Read();
    ASSERT_TRUE(read);
    EXPECT_EQ(read->size(), bindings.size());
    for (const auto& [action, binding] : bindings)
        EXPECT_TRUE(read->at(action) == binding) << binding.ToString().ToAscii();
}

TEST_F(vxKeyMappingParserTest, ReadsLines)
{
    const vxVKey up(38, true);
    struct Case
    {
        std::string line;
        std::optional<vxActionKeyBinding> binding; ///< of Action_Zoom_In
    };
    const vxActionKeyBinding unbound;
    // Key names ignore case, modifier letters do not: SC gives 1 + 2 = 3, sc adds nothing. The
    // first = ends the keyword, so == binds the key =. Of two lines for one keyword the later
    // wins. A line of 2047 characters is skipped as a comment, but behind one of 2048 nothing more
    // is taken.
    const std::vector<Case> cases = {
        {"ZOOMIN=UpArrw", vxActionKeyBinding(up)},
        {"ZOOMIN=uparrw,SC", vxActionKeyBinding(up, 3)},
        {"ZOOMIN=UpArrw,sc", vxActionKeyBinding(up)},
        {"ZOOMIN=UpArrw,C,X", vxActionKeyBinding(up, 2)},
        {"\"ZOOMIN\"=\"UpArrw,C\"", vxActionKeyBinding(up, 2)},
        {"ZOOMIN==,C", vxActionKeyBinding(vxVKey(187, false), 2)},
        {"ZOOMIN=+", vxActionKeyBinding(vxVKey(187, false))},
        {"ZOOMIN=,,C", vxActionKeyBinding(vxVKey(188, false), 2)},
        {"ZOOMIN=UpArrw\r\nZOOMIN=", unbound},
        {"ZOOMIN", unbound},
        {"ZOOMIN=Foo,C", unbound},
        {"ZOOMIN=,C", unbound}, // Control with a key that has no name
        {"ZOOMIN=,,", unbound},
        {"ZOOMIN=A=B", unbound},
        {"(ZOOMIN=UpArrw", std::nullopt},
        {"ZOOMIN = UpArrw", std::nullopt},
        {"\"ZOOMIN=UpArrw\"", std::nullopt},
        {"zoomin=UpArrw", std::nullopt},
        {"=UpArrw", std::nullopt},
        {std::string(2048, '(') + "\r\nZOOMIN=UpArrw", std::nullopt},
        {std::string(2047, '(') + "\r\nZOOMIN=UpArrw", vxActionKeyBinding(up)},
    };
    const vxKeyMappingParser parser = MakeParser({{u"Action_Zoom_In", u"ZOOMIN"}, {u"Action_Unknown", u"NOTHING"}});
    for (const Case& one : cases)
    {
        // NOTHING=A has a known keyword and a key, yet its action, Action_Unknown, is expected in
        // no result.
        tests::WriteBytes(file, "\r\nNOTHING=A\r\n" + one.line);
        const BindingMap expected = one.binding ? BindingMap{{u"Action_Zoom_In", *one.binding}} : BindingMap();
        EXPECT_TRUE(parser.Read() == expected) << one.line;
    }
}

TEST_F(vxKeyMappingParserTest, WritesLines)
{
    const vxKeyMappingParser parser = MakeParser({{u"a", u"A"}, {u"b", u"B"}, {u"c", u"C"}});
    parser.Write({});
    EXPECT_EQ(tests::ReadBytes(file), "\xFF\xFE");
    // Modifiers 6 = 2 + 4 are written as CA, and the key 999, which has no name, as NONE.
    parser.Write({{u"a", vxActionKeyBinding(vxVKey(187, false), 6)},
                  {u"b", vxActionKeyBinding()},
                  {u"c", vxActionKeyBinding(vxVKey(999, false))}});
    // The literal is split because the A would otherwise be read as a digit of the escape.
    const std::u16string text = u"\xFEFF"
                                u"A==,CA\r\nB=\r\nC=,NONE\r\n";
    // The units are compared as they lie in memory, which fits the file on a little-endian
    // machine.
    EXPECT_EQ(tests::ReadBytes(file),
              std::string(reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t)));
}

TEST_F(vxKeyMappingParserTest, LeavesTheFileWholeWhenItCannotWrite)
{
    const vxKeyMappingParser parser = MakeParser({{u"a", u"A"}});
    tests::WriteBytes(file, "A=UpArrw");
    // The action a can be written and b cannot; the file must not be left holding just the first.
    EXPECT_THAT([&] { parser.Write({{u"a", {}}, {u"b", {}}}); }, Raises(misc::codes::ActionWithoutKeyword));
    {
        const tests::FullDisk full(4);
        EXPECT_THAT([&] { parser.Write({{u"a", {}}}); }, Raises(misc::codes::CantWrite));
    }
    EXPECT_EQ(tests::ReadBytes(file), "A=UpArrw");
}

TEST_F(vxKeyMappingParserTest, TellsWhatItCannotRead)
{
    EXPECT_FALSE(MakeParser({}).Read());
    tests::WriteBytes(file, "(comment\r\nZOOMIN=UpArrw");
    const vxstring name = platform::FromSystemPath(file.string());
    EXPECT_THAT([&] { (void)vxKeyMappingParser(name, nullptr).Read(); },
                Raises(0, u"Parse exception in file: " + name + u" at line 2 (ZOOMIN=UpArrw)"));
}

} // namespace
