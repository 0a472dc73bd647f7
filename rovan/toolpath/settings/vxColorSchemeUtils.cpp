/*
 * Fills a colour scheme from a text that a host supplies, and stretches a list of colours over a
 * larger number of places. Stretching a scheme takes its colours out, spreads them as a plain list
 * and gives them new values. Both forms of it work on a copy of the input, so input and result may
 * be the same object.
 */
#include <rovan/toolpath/settings/vxColorSchemeUtils.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxTokenizer.h>

#include <algorithm>

namespace tpgraphic
{
namespace
{

constexpr std::size_t FieldsPerColour = 4;

misc::vxstring TrimBlanks(const misc::vxstring& text)
{
    const std::u16string_view view = text;
    const std::size_t first = std::min(view.find_first_not_of(u' '), view.size());
    // Text of blanks only comes out empty: for two blanks, first is 2 and the length 0 - 2 wraps
    // round to a huge number, which substr cuts down to the nothing that is left.
    return view.substr(first, view.find_last_not_of(u' ') + 1 - first);
}

} // namespace

bool vxColorSchemeUtils::ConvertFromBuffer(const misc::vxstring& buffer, vxToolpathColorScheme& scheme)
{
    scheme.Clear();
    misc::vxTokenizer fields(u",", u"\"", true);
    fields.Tokenize(buffer);
    // Checked before anything is added, so a list with a wrong number of fields leaves no partial
    // scheme.
    if (fields.GetTokenCount() % FieldsPerColour != 0)
        return false;

    for (std::size_t field = 0; field < fields.GetTokenCount(); field += FieldsPerColour)
    {
        const auto getNumber = [&](std::size_t offset)
        { return misc::FromString<float>(fields.GetToken(field + offset)); };
        // Names are compared as they stand, so a blank after the comma would make a different
        // name. The three numbers are converted before AddRGB runs, hence a bad one adds nothing
        // of its entry.
        misc::vxstring value = TrimBlanks(fields.GetToken(field));
        scheme.AddRGB(value, getNumber(1), getNumber(2), getNumber(3));
    }
    scheme.Sort(true, false);
    return true;
}

bool vxColorSchemeUtils::Distribute(const std::vector<misc::vxColor>& input, std::vector<misc::vxColor>& result,
                                    std::uint64_t count)
{
    const std::vector<misc::vxColor> colors = input; // the result may be the same list
    result.clear();
    if (count < colors.size() || colors.size() < 2)
        return false;

    // A colour of the input comes when its share of the way is over, or when the rest just fits. In whole numbers,
    // since a rounding error would use the last colour too early.
    const std::uint64_t steps = colors.size() - 1;
    std::uint64_t placed = 0;
    result.reserve(count);
    result.push_back(colors.front());
    for (std::uint64_t place = 1; place < count; ++place)
    {
        // Stays within the list, because both conditions let the last colour come only at the last
        // place.
        const misc::vxColor& next = colors[placed + 1];
        // Three colours A, B, C over five places: at place 1, 2 * 2 is not more than 1 * 4, so a
        // mix comes; at place 2, 3 * 2 is, so B comes. The result is A, AB, B, BC, C.
        const bool isOver = (place + 1) * steps > (placed + 1) * (count - 1);
        // As many colours are left as places, so each place from here on takes one. With equal
        // counts this holds from the start and the list is copied.
        const bool isRestFull = steps - placed >= count - place;
        if (isOver || isRestFull)
            ++placed;
        // Mixes with the colour placed last, so a wide gap is not even: from 0 to 1 over four
        // places gives 0, 0.5, 0.75, 1.
        result.push_back(isOver || isRestFull ? next : InterpolateColor(result.back(), next));
    }
    return true;
}

bool vxColorSchemeUtils::Distribute(const vxToolpathColorScheme& input, vxToolpathColorScheme& result,
                                    std::uint64_t count)
{
    const vxToolpathColorScheme source = input;
    result.Clear();
    std::vector<misc::vxColor> colors;
    for (const auto& [value, color] : source.GetColorList())
        colors.push_back(color);
    std::vector<misc::vxColor> spread;
    if (!Distribute(colors, spread, count))
        return false;
    // A scheme that keeps its size also keeps its own values instead of being numbered.
    if (count == source.Size())
    {
        result = source;
        return true;
    }

    // Must come before AddRGB, which formats the values for this mode.
    result.SetDrawMode(source.GetDrawMode());
    for (const misc::vxColor& color : spread)
    {
        // Four colours get 4, 3, 2, 1, the first colour the highest.
        misc::vxstring value = misc::ToString(count--);
        result.AddRGB(value, color.GetRed(), color.GetGreen(), color.GetBlue());
    }
    return true;
}

misc::vxColor vxColorSchemeUtils::InterpolateColor(const misc::vxColor& left, const misc::vxColor& right) noexcept
{
    return {(left.GetRed() + right.GetRed()) * 0.5F,
            (left.GetGreen() + right.GetGreen()) * 0.5F,
            (left.GetBlue() + right.GetBlue()) * 0.5F};
}

} // namespace tpgraphic
