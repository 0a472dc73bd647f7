#include <misc/core/vxstring.h>

#include <gmock/gmock.h>

#include <stdexcept>

namespace
{

using misc::vxstring;

TEST(vxstring, ReadsNarrowText)
{
    const struct
    {
        const char* what;
        vxstring text;
        std::u16string_view expected;
    } cases[] = {
        {"null", static_cast<const char*>(nullptr), u""},
        {"empty", "", u""},
        {"UTF-8", "Fr\xC3\xA4ser \xF0\x9F\x98\x80", u"Fräser 😀"},
        {"windows-1252", "Fr\xE4ser \x80", u"Fräser €"},
        {"zero byte", std::string("Achse\0B", 7), u"Achse"},
    };
    for (const auto& [what, text, expected] : cases)
        EXPECT_EQ(text, expected) << what;
}

TEST(vxstring, GivesUtf8)
{
    EXPECT_EQ(vxstring(u"Fräser € 😀").ToAscii(), "Fr\xC3\xA4ser \xE2\x82\xAC \xF0\x9F\x98\x80");
    EXPECT_EQ(vxstring(u"\xD83D!").ToAscii(), "\xEF\xBF\xBD!") << "a surrogate without its partner";
    EXPECT_EQ(vxstring().ToAscii(), "");
}

TEST(vxstring, OrdersByUnit)
{
    const vxstring ascending[] = {u"", u"A", u"AB", u"B", u"Z", u"a", u"ä", u"😀", u"\xFFFD"};
    for (std::size_t index = 1; index < std::size(ascending); ++index)
        EXPECT_LT(ascending[index - 1], ascending[index]);
}

TEST(vxstring, CutsOutTheMiddle)
{
    const vxstring text = u"Achse";
    EXPECT_EQ(text.Mid(1, 3), u"chs");
    EXPECT_EQ(text.Mid(3, 10), u"se");
    EXPECT_EQ(text.Mid(5, 1), u"");
    EXPECT_THROW((void)text.Mid(6, 1), std::out_of_range);
}

TEST(vxstring, MixesWithOtherTexts)
{
    const vxstring text = u"X";
    const std::u16string standard = u"X";
    EXPECT_EQ(u"[" + text + u"]" + text, u"[X]X");
    EXPECT_TRUE(text == standard && text == std::u16string_view(standard) && text == u"X" && text == "X");
    EXPECT_TRUE(text != u"x" && text != vxstring(u"X", 0));
}
} // namespace
