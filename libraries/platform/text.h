#pragma once

#include <algorithm>
#include <string>
#include <string_view>

/// Text between the component's UTF-16 and the bytes of files, paths and hosts.
namespace platform
{

/// Narrow text from outside: UTF-8 when it is well formed, else windows-1252. Never fails.
[[nodiscard]] std::u16string DecodeText(std::string_view bytes);

[[nodiscard]] bool IsWellFormedUtf8(std::string_view bytes) noexcept;

/// Cuts the first character off a text that isn't empty: one unit, or two surrogates. One without its partner becomes
/// U+FFFD.
char32_t TakeCharacter(std::u16string_view& text) noexcept;

/// A surrogate without its partner becomes U+FFFD.
[[nodiscard]] std::string EncodeUtf8(std::u16string_view text);

/// Every byte has a character: the five that the code page leaves open read as the control of the same number.
[[nodiscard]] std::u16string DecodeWindows1252(std::string_view bytes);

/// A character that the code page lacks becomes "?".
[[nodiscard]] std::string EncodeWindows1252(std::u16string_view text);

/// One unit for one unit, the same on every host and in every locale. Surrogates stay.
[[nodiscard]] char16_t ToLower(char16_t unit) noexcept;
[[nodiscard]] std::u16string ToLower(std::u16string_view text);

[[nodiscard]] bool EqualsIgnoringCase(std::u16string_view left, std::u16string_view right) noexcept;

/// Cuts the first line off the text and returns it without its line feed.
template <class Character>
[[nodiscard]] std::basic_string_view<Character> TakeLine(std::basic_string_view<Character>& text) noexcept
{
    const auto line = text.substr(0, text.find(Character{'\n'}));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    return line;
}

} // namespace platform
