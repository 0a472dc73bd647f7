/*
 * Checks decoding of UTF-8, conversion of UTF-32 to UTF-16, and copying into character arrays.
 * Decoding stops at the first zero or malformed sequence and keeps what came before; Utf8ToWide
 * reports a fault through its result, while from_utf8 stays silent unless asked to raise. The
 * conversion from UTF-32 does not stop but puts a replacement in.
 */
#include <misc/core/utf8.h>

#include <misc/core/vxException.h>

#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

namespace
{

using namespace std::string_literals;
using misc::vxstring;

TEST(utf8, DecodesUpToTheFirstFault)
{
    const struct
    {
        const char* what;
        std::string bytes;
        std::u16string_view text;
        bool wellFormed;
    } cases[] = {
        {"empty", "", u"", true},
        {"one to four bytes", "A\xC3\xA4\xE2\x82\xAC\xF0\x9F\x98\x80", u"Aä€😀", true},
        {"zero ends the text", "A\0B"s, u"A", true},
        {"overlong zero", "A\xC0\x80", u"A", false},
        {"overlong in three bytes", "A\xE0\x80\x80", u"A", false},
        {"cut off", "A\xE2\x82", u"A", false},
        {"lone trailing byte",
         "A\x80"
         "B",
         u"A",
         false},
        {"surrogate", "A\xED\xA0\x80", u"A", false},
        {"beyond Unicode", "A\xF4\x90\x80\x80", u"A", false},
        {"five bytes", "A\xF8\x88\x80\x80\x80", u"A", false},
    };
    for (const auto& [what, bytes, expected, wellFormed] : cases)
    {
        // The old content shows that the text is replaced even when decoding fails.
        vxstring text = u"before";
        EXPECT_EQ(misc::Utf8ToWide(bytes, text), wellFormed) << what;
        EXPECT_EQ(text, expected) << what;
        EXPECT_EQ(misc::from_utf8(bytes), expected) << what;
    }
}

TEST(utf8, RaisesWhenAsked)
{
    EXPECT_EQ(misc::from_utf8("ok", true), u"ok");
    EXPECT_THAT([] { (void)misc::from_utf8("\xFF", true); },
                tests::Raises(0,
                              u"misc::from_utf8: UTF8 -> vxstring conversioned failed (most likely cause: invalid "
                              u"UTF8 sequence)"));
}

TEST(utf8, ReplacesWhatIsNoCharacter)
{
    std::u16string text;
    // A lone surrogate and a value above 0x10FFFF each become U+FFFD, and the call still succeeds.
    // The highest code point, 0x10FFFF, becomes the pair DBFF DFFF.
    EXPECT_TRUE(misc::Utf32ToUtf16({U'a', 0xD800, 0x110000, 0x10FFFF}, text));
    EXPECT_EQ(text, u"a\xFFFD\xFFFD\xDBFF\xDFFF");
}

TEST(utf8, CopiesUpToTheFirstZero)
{
    // The s suffix keeps the zero inside the string, so the copy really has something to cut off.
    EXPECT_STREQ(misc::CopyToCharArray("ab\0c"s).get(), "ab");
    EXPECT_STREQ(misc::CopyToCharArray("").get(), "");
}
} // namespace
