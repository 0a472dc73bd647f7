/*
 * Finds out how a text is encoded, from its mark or else from its bytes, and converts it to UTF-16
 * and back. Encode writes the mark that Find has found, so a file keeps it. Utf16 is copied as it
 * lies in memory, which presumes a little-endian processor.
 */
#include <platform/TextFormat.h>

#include <platform/text.h>

#include <cstring>

namespace platform
{
namespace
{

constexpr TextFormat MarkedFormats[] = {
    MarkedUtf16,
    {"\xFE\xFF", TextFormat::Encoding::Utf16BigEndian},
    {"\xEF\xBB\xBF", TextFormat::Encoding::Utf8},
};

void SwapBytes(std::u16string& text)
{
    // 0x1234 becomes 0x123412, of which the cast keeps 0x3412.
    for (char16_t& unit : text)
        unit = static_cast<char16_t>(unit << 8 | unit >> 8);
}

} // namespace

TextFormat TextFormat::Find(std::string_view bytes)
{
    for (const TextFormat& format : MarkedFormats)
        if (bytes.starts_with(format.mark))
            return format;
    // An A is 41 00 in little-endian order and 00 41 in the other.
    if (bytes.size() >= 2 && (bytes[0] == 0) != (bytes[1] == 0))
        return {"", bytes[0] == 0 ? Encoding::Utf16BigEndian : Encoding::Utf16};
    return {"", IsWellFormedUtf8(bytes) ? Encoding::Utf8 : Encoding::Windows1252};
}

std::u16string TextFormat::Decode(std::string_view bytes) const
{
    // The bytes must still begin with the mark, as those given to Find do.
    bytes.remove_prefix(mark.size());
    if (encoding == Encoding::Utf8 || encoding == Encoding::Windows1252)
        return DecodeText(bytes);
    // Rounded up: 5 bytes need 3 units, and the missing byte stays zero.
    std::u16string text((bytes.size() + 1) / 2, u'\0');
    std::memcpy(text.data(), bytes.data(), bytes.size());
    if (encoding == Encoding::Utf16BigEndian)
        SwapBytes(text);
    return text;
}

std::string TextFormat::Encode(std::u16string_view text) const
{
    std::string bytes(mark);
    if (encoding == Encoding::Utf8)
        return bytes += EncodeUtf8(text);
    if (encoding == Encoding::Windows1252)
        return bytes += EncodeWindows1252(text);
    std::u16string units(text);
    if (encoding == Encoding::Utf16BigEndian)
        SwapBytes(units);
    return bytes.append(reinterpret_cast<const char*>(units.data()), 2 * units.size());
}

} // namespace platform
