#pragma once

#include <algorithm>
#include <string_view>

namespace misc
{

/// Cuts the first line off the text and returns it without its line feed.
template <class Character>
std::basic_string_view<Character> TakeLine(std::basic_string_view<Character>& text)
{
    const auto line = text.substr(0, text.find(Character{'\n'}));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    return line;
}

} // namespace misc
