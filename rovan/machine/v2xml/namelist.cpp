/*
 * Converts between a list of names and one text with commas. JoinNames encloses only names that
 * need it, and SplitNames undoes this in one pass that tracks whether it is inside quotes. Spaces
 * are kept: "a, b" gives "a" and " b".
 */
#include <rovan/machine/v2xml/namelist.h>

#include <utility>

namespace rovan
{
namespace
{

constexpr char16_t Separator = u',';
constexpr char16_t Quote = u'"';

misc::vxstring Enclose(const misc::vxstring& name)
{
    if (name.View().find_first_of(u",\"") == std::u16string_view::npos)
        return name;
    std::u16string text(1, Quote);
    for (const char16_t character : name.View())
        text.append(character == Quote ? 2 : 1, character);
    return text + Quote;
}

} // namespace

std::vector<misc::vxstring> SplitNames(std::u16string_view text)
{
    std::vector<misc::vxstring> names;
    misc::vxstring name;
    const auto finishName = [&]
    {
        // The exchange also clears the name for the next piece.
        if (!name.empty())
            names.push_back(std::exchange(name, {}));
    };
    bool isQuoted = false;
    for (std::size_t index = 0; index < text.size(); ++index)
    {
        // Must be tested before the single quote, or a doubled one would close and reopen the
        // quotes and be lost. One of the two is added, and the extra step of the index skips the
        // other. Outside quotes a pair adds nothing.
        const bool isDoubled = isQuoted && text.substr(index).starts_with(u"\"\"");
        if (isDoubled)
            name += text[index++];
        else if (text[index] == Quote)
            isQuoted = !isQuoted;
        else if (text[index] == Separator && !isQuoted)
            finishName();
        else
            name += text[index];
    }
    finishName();
    return names;
}

misc::vxstring JoinNames(const std::vector<misc::vxstring>& names)
{
    misc::vxstring text;
    for (const misc::vxstring& name : names)
        text += (text.empty() ? misc::vxstring() : u",") + Enclose(name);
    return text;
}

} // namespace rovan
