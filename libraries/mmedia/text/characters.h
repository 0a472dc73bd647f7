#pragma once

#include <platform/text.h>

#include <vector>

namespace mmedia
{

/// The characters of a text, with surrogates put together.
[[nodiscard]] inline std::vector<char32_t> GetCharacters(std::u16string_view text)
{
    std::vector<char32_t> characters;
    while (!text.empty())
        characters.push_back(platform::TakeCharacter(text));
    return characters;
}

} // namespace mmedia
