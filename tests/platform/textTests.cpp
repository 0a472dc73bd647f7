/*
 * Checks the conversions between UTF-16, UTF-8 and Windows-1252, and lower case. DecodeText takes
 * bytes as UTF-8 only if all of them are well formed, and otherwise reads the whole text as
 * Windows-1252. Two tests run through every character or byte, the others through edge cases.
 */
#include <platform/text.h>

#include <gtest/gtest.h>

namespace
{

using namespace platform;

TEST(text, EveryCharacterSurvivesUtf8)
{
    std::u16string text;
    for (char32_t point = 0; point < 0x110000; ++point)
    {
        if (point >= 0xD800 && point < 0xE000)
            continue;
        // Same as 0xD800 plus the upper ten bits of point - 0x10000, as 0x10000 >> 10 is 0x40. For
        // 0x1F600 this gives 0xD83D, and the line below 0xDE00.
        if (point >= 0x10000)
            text += static_cast<char16_t>(0xD7C0 + (point >> 10));
        text += static_cast<char16_t>(point < 0x10000 ? point : 0xDC00 + point % 0x400);
    }
    const std::string bytes = EncodeUtf8(text);
    // Counts the characters of one, two, three and four bytes; the 0x800 surrogates are left out
    // of the third group.
    EXPECT_EQ(bytes.size(), 0x80u + 2u * 0x780 + 3u * (0xF800 - 0x800) + 4u * 0x100000);
    EXPECT_EQ(DecodeText(bytes), text);
}

TEST(text, EncodesEachLengthOfUtf8)
{
    EXPECT_EQ(EncodeUtf8(u"a\u00E4\u20AC\U0001F600"), "a\xC3\xA4\xE2\x82\xAC\xF0\x9F\x98\x80");

    // Halves that don't meet can't be encoded, so each becomes the replacement character U+FFFD.
    const char16_t halfPairs[] = {0xD83D, u'a', 0xDE00};
    EXPECT_EQ(EncodeUtf8({halfPairs, 3}),
              "\xEF\xBF\xBD"
              "a"
              "\xEF\xBF\xBD");
}

TEST(text, ReadsWhatIsNoUtf8AsWindows1252)
{
    const struct
    {
        std::string_view bytes;
        std::u16string_view text;
    } cases[] = {
        {"M\xFCller", u"M\u00FCller"},
        {"M\xC3\xBCller \xFC", u"M\u00C3\u00BCller \u00FC"},
        {"\xC0\x80", u"\u00C0\u20AC"},                     // too long for its character
        {"\xE0\x9F\xBF", u"\u00E0\u0178\u00BF"},           // the same
        {"\xF0\x8F\xBF\xBF", u"\u00F0\u008F\u00BF\u00BF"}, // the same
        {"\xED\xA0\x80", u"\u00ED\u00A0\u20AC"},           // a surrogate
        {"\xF4\x90\x80\x80", u"\u00F4\u0090\u20AC\u20AC"}, // beyond the last character
        {"\xE2\x82", u"\u00E2\u201A"},                     // cut short
        {"\x80", u"\u20AC"},
    };
    for (const auto& each : cases)
    {
        EXPECT_FALSE(IsWellFormedUtf8(each.bytes)) << each.bytes;
        EXPECT_EQ(DecodeText(each.bytes), each.text) << each.bytes;
    }
}

TEST(text, EveryByteSurvivesWindows1252)
{
    std::string bytes;
    for (int byte = 0; byte < 256; ++byte)
        bytes += static_cast<char>(byte);
    const std::u16string text = DecodeWindows1252(bytes);

    // Five bytes, such as 0x81, have no character and become the control code of the same number,
    // so that they survive the way back.
    EXPECT_EQ(
        text.substr(0x80, 0x21),
        u"\u20AC\u0081\u201A\u0192\u201E\u2026\u2020\u2021\u02C6\u2030\u0160\u2039\u0152\u008D\u017D\u008F"
        u"\u0090\u2018\u2019\u201C\u201D\u2022\u2013\u2014\u02DC\u2122\u0161\u203A\u0153\u009D\u017E\u0178\u00A0");
    EXPECT_EQ(EncodeWindows1252(text), bytes);
    // Byte 0x80 stands for the euro sign, so U+0080 has no byte of its own.
    EXPECT_EQ(EncodeWindows1252(u"1\u0142\u0080"), "1??");
}

TEST(text, LowersLettersOfEveryScriptUnitByUnit)
{
    // The last letter has a lower case, but takes two units, and neither half changes alone. The
    // multiplication sign lies among the capitals without being a letter.
    EXPECT_EQ(ToLower(u"[AZ] \u00C4\u00D6\u00D7 \u0141 \u0394\u03A3 \u042F \u00DF \U00010400"),
              u"[az] \u00E4\u00F6\u00D7 \u0142 \u03B4\u03C3 \u044F \u00DF \U00010400");
    EXPECT_TRUE(EqualsIgnoringCase(u"M\u00DCLLER", u"m\u00FCller"));
    EXPECT_FALSE(EqualsIgnoringCase(u"Ma", u"Mab"));
}

} // namespace
