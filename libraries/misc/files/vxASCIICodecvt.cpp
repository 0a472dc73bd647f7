/*
 * Maps bytes to characters and back one for one; with text content it also folds CR LF into a line
 * feed and stops at the end mark. Decode replaces its target while Encode appends, and neither
 * keeps state, so the caller must offer unused bytes again.
 */
#include <misc/files/vxASCIICodecvt.h>

#include <algorithm>

namespace
{

constexpr char EndOfText = 26; // Ctrl-Z

char16_t* Widen(std::string_view bytes, char16_t* target)
{
    // Goes through unsigned char, since a signed byte 0xE9 would widen to 0xFFE9.
    return std::transform(bytes.begin(),
                          bytes.end(),
                          target,
                          [](char byte) { return static_cast<char16_t>(static_cast<unsigned char>(byte)); });
}

} // namespace

vxCodecvt::Progress vxASCIICodecvt::Decode(std::string_view bytes, bool isLast, std::u16string& text) const
{
    text.resize(bytes.size());
    if (m_content == Content::Bytes)
    {
        Widen(bytes, text.data());
        return {bytes.size()};
    }

    const std::size_t end = bytes.find(EndOfText);
    const bool ended = end != std::string_view::npos;
    bytes = bytes.substr(0, end);
    if (!isLast && !ended && bytes.ends_with('\r'))
        bytes.remove_suffix(1); // a line feed may follow
    // Taken before the loop, which eats up bytes. The end mark itself isn't counted.
    const Progress progress{bytes.size(), ended};

    char16_t* target = text.data();
    for (std::size_t run = bytes.find("\r\n"); run != std::string_view::npos; run = bytes.find("\r\n"))
    {
        target = Widen(bytes.substr(0, run), target);
        // Skips the CR only: "a\r\nb" leaves "\nb", whose line feed goes out with the next run.
        bytes.remove_prefix(run + 1);
    }
    target = Widen(bytes, target);
    text.resize(static_cast<std::size_t>(target - text.data()));
    return progress;
}

bool vxASCIICodecvt::Encode(std::u16string_view text, std::string& bytes) const
{
    const std::size_t before = bytes.size();
    // Room for the worst case, nothing but line feeds; the resize at the end cuts it back.
    bytes.resize(before + 2 * text.size());
    char* target = bytes.data() + before;
    auto character = text.begin();
    for (; character != text.end() && *character <= 0xFF; ++character)
    {
        if (*character == u'\n' && m_content == Content::Text)
            *target++ = '\r';
        *target++ = static_cast<char>(*character);
    }
    bytes.resize(static_cast<std::size_t>(target - bytes.data()));
    return character == text.end();
}
