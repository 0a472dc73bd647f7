#pragma once

#include <string>
#include <string_view>

namespace platform
{

/// How a file of text stores its characters.
struct TextFormat
{
    enum class Encoding
    {
        Utf16,
        Utf16BigEndian,
        Utf8,
        Windows1252
    };

    std::string_view mark; ///< the bytes that announce the encoding, or none
    Encoding encoding;

    /// Without a mark: UTF-16 when one byte of the first character is zero, else UTF-8 when all is well formed, else
    /// windows-1252.
    static TextFormat Find(std::string_view bytes);

    /// Never fails: half a character at the end becomes a whole one.
    [[nodiscard]] std::u16string Decode(std::string_view bytes) const;

    /// What the encoding lacks is replaced; compare with what Decode gives where that would lose data.
    [[nodiscard]] std::string Encode(std::u16string_view text) const;
};

constexpr TextFormat MarkedUtf16{"\xFF\xFE", TextFormat::Encoding::Utf16};

} // namespace platform
