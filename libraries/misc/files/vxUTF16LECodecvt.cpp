/*
 * Turns UTF-16 bytes into text block by block, and text back into bytes with CR LF for each line
 * feed. Decode tells how many bytes it used; Encode appends to the bytes and returns false when it
 * stopped early.
 */
#include <misc/files/vxUTF16LECodecvt.h>

#include <bit>
#include <cstring>

static_assert(std::endian::native == std::endian::little, "units are copied as they lie in memory");

vxCodecvt::Progress vxUTF16LECodecvt::Decode(std::string_view bytes, bool isLast, std::u16string& text) const
{
    const std::size_t count = bytes.size() / sizeof(char16_t);
    text.resize(count);
    bytes.copy(reinterpret_cast<char*>(text.data()), count * sizeof(char16_t));

    std::size_t read = 0;
    std::size_t written = 0;
    for (; read < count; ++read)
    {
        const bool isReturn = text[read] == u'\r';
        if (isReturn && read + 1 == count)
            break; // the unit behind it is not here yet
        read += isReturn ? 1 : 0;
        text[written++] = text[read];
    }
    text.resize(written);
    // Of the 5 bytes 41 00 0D 00 0A, 2 count as used when more will come: the return and the odd
    // byte are still open. With isLast all 5 count, and both are dropped.
    return {isLast ? bytes.size() : read * sizeof(char16_t)};
}

bool vxUTF16LECodecvt::Encode(std::u16string_view text, std::string& bytes) const
{
    constexpr char16_t EndOfText = 26; // Ctrl-Z
    const std::size_t before = bytes.size();
    // Room for the worst case, in which each unit is a line feed and takes 4 bytes; what isn't
    // needed is cut off below.
    bytes.resize(before + 2 * sizeof(char16_t) * text.size());
    char* target = bytes.data() + before;
    const auto put = [&target](char16_t unit)
    {
        std::memcpy(target, &unit, sizeof unit);
        target += sizeof unit;
    };

    auto unit = text.begin();
    for (; unit != text.end() && *unit != EndOfText; ++unit)
    {
        if (*unit == u'\n')
            put(u'\r');
        put(*unit);
    }
    bytes.resize(static_cast<std::size_t>(target - bytes.data()));
    return unit == text.end();
}
