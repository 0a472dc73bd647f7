/*
 * Turns narrow bytes into UTF-16 and back, and compares text without regard to case. DecodeText
 * checks the whole input with IsWellFormedUtf8 and only then picks a decoder, so the UTF-8 decoder
 * can do without error handling of its own. In the other direction EncodeUtf8 takes characters off
 * with TakeCharacter, which joins surrogates, and appends their bytes one character at a time.
 * Lower case comes from a table with an entry for every UTF-16 unit, and both the folding of whole
 * texts and the comparison rest on it.
 */
#include <platform/text.h>

#include <platform/lasting.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>
#include <locale.h>
#include <wctype.h>

namespace platform
{
namespace
{

constexpr char32_t ReplacementCharacter = 0xFFFD;

/// The characters of windows-1252 at 0x80 to 0x9F; everywhere else byte and character have the same number.
constexpr std::array<char16_t, 32> Windows1252High = {0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                                      0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x008D, 0x017D, 0x008F,
                                                      0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                                      0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

constexpr bool IsHighSurrogate(char32_t unit) noexcept
{
    return unit >= 0xD800 && unit < 0xDC00;
}

constexpr bool IsLowSurrogate(char32_t unit) noexcept
{
    return unit >= 0xDC00 && unit < 0xE000;
}

/// How many bytes at the start are ASCII, looked at eight at a time: most text is nothing else.
std::size_t AsciiLength(std::string_view bytes) noexcept
{
    // A byte from 0x80 on has its highest bit set, so one test tells whether any of the eight
    // does.
    constexpr std::uint64_t HighestBits = 0x8080808080808080;
    std::size_t length = 0;
    for (std::uint64_t block = 0; length + sizeof block <= bytes.size(); length += sizeof block)
    {
        // The text may start at any address; a copy avoids reading a misaligned integer.
        std::memcpy(&block, bytes.data() + length, sizeof block);
        if ((block & HighestBits) != 0)
            break;
    }
    // Finds the exact end inside the block that stopped the loop above, and covers the last bytes
    // when fewer than eight are left.
    while (length < bytes.size() && static_cast<std::uint8_t>(bytes[length]) < 0x80)
        ++length;
    return length;
}

/// The bytes of the well-formed sequence at the start of the text, 0 when there is none.
std::size_t SequenceLength(std::string_view bytes) noexcept
{
    // Past the end it reads 0, which is no trail byte, so a sequence that is cut off is refused
    // without a check of the length. An empty text would count as one ASCII byte: callers test for
    // that first.
    const auto at = [bytes](std::size_t index)
    { return index < bytes.size() ? static_cast<std::uint8_t>(bytes[index]) : std::uint8_t{0}; };
    const auto isTrail = [&at](std::size_t index) { return (at(index) & 0xC0) == 0x80; };
    const std::uint8_t lead = at(0);
    if (lead < 0x80)
        return 1;
    // 0xC0 and 0xC1 could only start a longer spelling of a character below 0x80.
    if (lead >= 0xC2 && lead <= 0xDF)
        return isTrail(1) ? 2 : 0;
    if (lead >= 0xE0 && lead <= 0xEF)
    {
        // E0 needs A0 or more next, or the character would be below 0x800 and fit into two bytes.
        // ED with more than 9F would spell a surrogate, D800 to DFFF.
        const bool overlong = lead == 0xE0 && at(1) < 0xA0;
        const bool surrogate = lead == 0xED && at(1) > 0x9F;
        return isTrail(1) && isTrail(2) && !overlong && !surrogate ? 3 : 0;
    }
    if (lead >= 0xF0 && lead <= 0xF4)
    {
        // F0 90 starts at 0x10000, the first character that needs four bytes; F4 8F ends at
        // 0x10FFFF, the last one there is.
        const bool overlong = lead == 0xF0 && at(1) < 0x90;
        const bool beyond = lead == 0xF4 && at(1) > 0x8F;
        return isTrail(1) && isTrail(2) && isTrail(3) && !overlong && !beyond ? 4 : 0;
    }
    return 0;
}

// Needs text that IsWellFormedUtf8 has accepted: for a sequence of length 0 nothing would be cut
// off, and the loop would never end.
std::u16string DecodeWellFormedUtf8(std::string_view bytes)
{
    std::u16string text;
    // Enough for any input: one to three bytes become one unit, four become two.
    text.reserve(bytes.size());
    for (;;)
    {
        const std::size_t ascii = AsciiLength(bytes);
        text.resize(text.size() + ascii);
        std::copy_n(bytes.begin(), ascii, text.end() - static_cast<std::ptrdiff_t>(ascii));
        bytes.remove_prefix(ascii);
        if (bytes.empty())
            return text;
        const std::size_t length = SequenceLength(bytes);
        char32_t point = static_cast<std::uint8_t>(bytes[0]);
        // Leaves the lead byte's own bits: 0x1F for two bytes, 0x0F for three, 0x07 for four. E2
        // 82 AC gives 2, then 0x82, then 0x20AC.
        if (length > 1)
            point &= 0x7Fu >> length;
        for (std::size_t index = 1; index < length; ++index)
            point = (point << 6) | (static_cast<std::uint8_t>(bytes[index]) & 0x3Fu);
        if (point < 0x10000)
            text.push_back(static_cast<char16_t>(point));
        else
        {
            // 0x1F600 becomes D83D DE00. The lower half needs no subtraction, since 0x10000 has
            // nothing in its last ten bits.
            text.push_back(static_cast<char16_t>(0xD800 + ((point - 0x10000) >> 10)));
            text.push_back(static_cast<char16_t>(0xDC00 + (point & 0x3FF)));
        }
        bytes.remove_prefix(length);
    }
}

// Expects no surrogate and nothing above 0x10FFFF, as TakeCharacter returns it. The branches write
// the leading bytes and share the last one: 0x20AC becomes E2 82 AC.
void AppendUtf8(std::string& bytes, char32_t point)
{
    const auto append = [&bytes](char32_t value) { bytes.push_back(static_cast<char>(value)); };
    if (point < 0x80)
    {
        append(point);
        return;
    }
    if (point < 0x800)
        append(0xC0 | (point >> 6));
    else
    {
        if (point < 0x10000)
            append(0xE0 | (point >> 12));
        else
        {
            append(0xF0 | (point >> 18));
            append(0x80 | ((point >> 12) & 0x3F));
        }
        append(0x80 | ((point >> 6) & 0x3F));
    }
    append(0x80 | (point & 0x3F));
}

/// The byte of a character in windows-1252, or -1.
int Windows1252Byte(char16_t unit) noexcept
{
    if (unit < 0x80 || (unit >= 0xA0 && unit <= 0xFF))
        return unit;
    // Units 0x81, 0x8D, 0x8F, 0x90 and 0x9D stand in the table at their own place and so keep
    // their number; 0x80 itself isn't there and gives -1.
    const auto found = std::find(Windows1252High.begin(), Windows1252High.end(), unit);
    return found == Windows1252High.end() ? -1 : static_cast<int>(0x80 + (found - Windows1252High.begin()));
}

/// The lower case of every unit, taken once from the system's neutral Unicode tables, which no host can change.
struct LowerCaseTable
{
    std::array<char16_t, 0x10000> lower;

    LowerCaseTable()
    {
        // Null where the system lacks this locale. Then only A to Z get a lower case and all other
        // units stay as they are.
        const locale_t neutral = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        for (std::uint32_t unit = 0; unit < 0x10000; ++unit)
        {
            const bool ascii = unit >= u'A' && unit <= u'Z';
            std::uint32_t result = ascii ? unit + 32 : unit;
            if (neutral != nullptr && unit >= 0x80 && !IsHighSurrogate(unit) && !IsLowSurrogate(unit))
                result = static_cast<std::uint32_t>(towlower_l(static_cast<wint_t>(unit), neutral));
            // A lower case that doesn't fit into one unit is dropped for the unit itself, so that
            // texts keep their length.
            lower[unit] = static_cast<char16_t>(result < 0x10000 ? result : unit);
        }
        if (neutral != nullptr)
            freelocale(neutral);
    }
};

} // namespace

// The choice holds for the whole text: a single stray E9 makes a C3 A9 elsewhere in it read as two
// characters, too.
std::u16string DecodeText(std::string_view bytes)
{
    return IsWellFormedUtf8(bytes) ? DecodeWellFormedUtf8(bytes) : DecodeWindows1252(bytes);
}

bool IsWellFormedUtf8(std::string_view bytes) noexcept
{
    for (bytes.remove_prefix(AsciiLength(bytes)); !bytes.empty(); bytes.remove_prefix(AsciiLength(bytes)))
    {
        const std::size_t length = SequenceLength(bytes);
        if (length == 0)
            return false;
        bytes.remove_prefix(length);
    }
    return true;
}

// A high surrogate takes the next unit along only if that is a low one; any other unit stays for
// the next call. D83D DE00 gives 0x10000 + 0xF400 + 0x200 = 0x1F600.
char32_t TakeCharacter(std::u16string_view& text) noexcept
{
    const char32_t first = text.front();
    text.remove_prefix(1);
    if (IsHighSurrogate(first) && !text.empty() && IsLowSurrogate(text.front()))
    {
        const char32_t second = text.front();
        text.remove_prefix(1);
        return 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00);
    }
    return IsHighSurrogate(first) || IsLowSurrogate(first) ? ReplacementCharacter : first;
}

std::string EncodeUtf8(std::u16string_view text)
{
    std::string bytes;
    bytes.reserve(text.size());
    while (!text.empty())
        AppendUtf8(bytes, TakeCharacter(text));
    return bytes;
}

std::u16string DecodeWindows1252(std::string_view bytes)
{
    std::u16string text(bytes.size(), u'\0');
    std::transform(bytes.begin(),
                   bytes.end(),
                   text.begin(),
                   [](char character)
                   {
                       // Where char is signed, 0x80 would be -128 and miss the table.
                       const auto byte = static_cast<std::uint8_t>(character);
                       return byte >= 0x80 && byte < 0xA0 ? Windows1252High[byte - 0x80u] : static_cast<char16_t>(byte);
                   });
    return text;
}

std::string EncodeWindows1252(std::u16string_view text)
{
    std::string bytes(text.size(), '\0');
    std::transform(text.begin(),
                   text.end(),
                   bytes.begin(),
                   [](char16_t unit)
                   {
                       const int byte = Windows1252Byte(unit);
                       return byte < 0 ? '?' : static_cast<char>(byte);
                   });
    return bytes;
}

char16_t ToLower(char16_t unit) noexcept
{
    // ASCII is answered without touching the table.
    if (unit < 0x80)
        return unit >= u'A' && unit <= u'Z' ? static_cast<char16_t>(unit + 32) : unit;
    return GetLasting<LowerCaseTable>().lower[unit];
}

std::u16string ToLower(std::u16string_view text)
{
    std::u16string lower(text);
    std::transform(lower.begin(), lower.end(), lower.begin(), [](char16_t unit) { return ToLower(unit); });
    return lower;
}

bool EqualsIgnoringCase(std::u16string_view left, std::u16string_view right) noexcept
{
    // Given both ends, texts of different length are unequal; no character matches two others, as
    // "ß" would "ss".
    return std::equal(left.begin(),
                      left.end(),
                      right.begin(),
                      right.end(),
                      [](char16_t a, char16_t b) { return ToLower(a) == ToLower(b); });
}

} // namespace platform
