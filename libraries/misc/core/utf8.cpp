/*
 * Converts UTF-8 to UTF-16 in two steps: bytes become code points, and these become UTF-16 units.
 * The first step checks each sequence before decoding it and stops at a bad one. The second step
 * runs even then, so callers still get the part that came before.
 */
#include <misc/core/utf8.h>

#include <misc/core/vxException.h>

#include <platform/text.h>

#include <algorithm>
#include <cstdint>

namespace misc
{
namespace
{

/// The bytes that a sequence with this lead byte claims to have, well formed or not.
std::size_t ClaimedLength(std::uint8_t lead) noexcept
{
    // Counts the thresholds that the lead byte reaches: 0xE2 reaches 0xC0 and 0xE0, which gives 3.
    constexpr std::uint8_t FirstLeads[] = {0xC0, 0xE0, 0xF0, 0xF8, 0xFC};
    return 1 + static_cast<std::size_t>(std::count_if(
                   std::begin(FirstLeads), std::end(FirstLeads), [lead](std::uint8_t first) { return lead >= first; }));
}

// Needs a non-empty, well-formed sequence. For E2 82 AC the mask is 0x7F >> 3 = 0x0F, so the lead
// gives 2; each trail byte then adds six bits: 0x82, then 0x20AC.
char32_t DecodeSequence(std::string_view sequence) noexcept
{
    char32_t point = static_cast<std::uint8_t>(sequence[0]);
    if (sequence.size() > 1)
        point &= 0x7Fu >> sequence.size();
    for (const char trail : sequence.substr(1))
        point = (point << 6) | (static_cast<std::uint8_t>(trail) & 0x3Fu);
    return point;
}

} // namespace

vxstring from_utf8(const std::string& bytes, bool throwOnFailure)
{
    vxstring text;
    if (!Utf8ToWide(bytes, text) && throwOnFailure)
        throw vxException(0,
                          vxstring(u"misc::from_utf8") + u": " +
                              u"UTF8 -> vxstring conversioned failed (most likely cause: invalid UTF8 sequence)");
    return text;
}

bool Utf8ToWide(const std::string& bytes, vxstring& text)
{
    std::u32string points;
    std::u16string units;
    const bool decoded = Utf8ToUtf32(bytes, points);
    const bool encoded = Utf32ToUtf16(points, units);
    // The pointer makes the text end at the first zero, but the result still covers the bytes
    // behind it.
    text = units.c_str();
    return decoded && encoded;
}

bool Utf8ToUtf32(const std::string& bytes, std::u32string& points)
{
    points.clear();
    points.reserve(bytes.size());
    std::string_view rest(bytes);
    while (!rest.empty())
    {
        // At the end of the input substr gives less than claimed, so a cut-off sequence reaches
        // the check as it is.
        const std::string_view sequence = rest.substr(0, ClaimedLength(static_cast<std::uint8_t>(rest[0])));
        if (!platform::IsWellFormedUtf8(sequence))
            return false;
        points.push_back(DecodeSequence(sequence));
        rest.remove_prefix(sequence.size());
    }
    return true;
}

bool Utf32ToUtf16(const std::u32string& points, std::u16string& text)
{
    constexpr char16_t Replacement = 0xFFFD;
    text.clear();
    text.reserve(points.size());
    for (const char32_t point : points)
    {
        const bool surrogate = point >= 0xD800 && point < 0xE000;
        if (surrogate || point > 0x10FFFF)
            text.push_back(Replacement);
        else if (point < 0x10000)
            text.push_back(static_cast<char16_t>(point));
        else
        {
            // U+1F600 becomes 0xD83D 0xDE00. Subtracting 0x10000 leaves the low ten bits alone, so
            // the second unit does without it.
            text.push_back(static_cast<char16_t>(0xD800 + ((point - 0x10000) >> 10)));
            text.push_back(static_cast<char16_t>(0xDC00 + (point & 0x3FF)));
        }
    }
    return true;
}

std::unique_ptr<char[]> CopyToCharArray(const std::string& text)
{
    // Without a zero byte find gives npos, and min picks the size. make_unique zeroes the array,
    // so the extra element ends the copy.
    const std::size_t length = std::min(text.find('\0'), text.size());
    auto copy = std::make_unique<char[]>(length + 1);
    std::copy_n(text.data(), length, copy.get());
    return copy;
}

} // namespace misc
