/*
 * Pairs a parse and a print function for each kind of ini value that needs more than a template in
 * the header. The forms differ in what odd text does: some fall back on the default passed to
 * parse, others raise an error.
 */
#include <rovan/settings/iniforms.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <array>

namespace iniforms
{
namespace
{

using Position = mmedia::vxScreenPosition::position;

/// By their numbers.
constexpr std::array<std::u16string_view, 6> Corners = {
    u"bottom_left",
    u"bottom_right",
    u"bottom_center",
    u"top_left",
    u"top_right",
    u"top_center",
};

Position ParseCorner(const misc::vxstring& text, const Position& defaultValue)
{
    // The index found is the enumerator's number, so the order of Corners must match it:
    // "top_left" stands at index 3 and becomes position 3.
    const auto found = std::find(Corners.begin(), Corners.end(), text.View());
    return found == Corners.end() ? defaultValue : static_cast<Position>(found - Corners.begin());
}

misc::vxstring PrintCorner(const Position& position)
{
    // A negative number would wrap to a huge index, so one comparison catches both ends.
    const auto index = static_cast<std::size_t>(position);
    if (index >= Corners.size())
        throw misc::vxException(0, u"Unknown position type.");
    return Corners[index];
}

} // namespace

constinit const Form<bool> NonZero{
    [](const misc::vxstring& text, const bool&) { return misc::ParseIniInt(text) != 0; },
    Flag.print,
};

constinit const Form<bool> StrictNonZero{
    [](const misc::vxstring& text, const bool&) { return misc::FromString<std::int32_t>(text) != 0; },
    Flag.print,
};

constinit const Form<int> Number = Whole<int>;
constinit const Form<int> StrictNumber = StrictWhole<int>;
constinit const Form<std::uint32_t> StrictCount = StrictWhole<std::uint32_t>;

constinit const Form<Position> Corner{ParseCorner, PrintCorner};

constinit const Form<int> ViewsLayout{
    [](const misc::vxstring& text, const int& defaultValue)
    {
        const int layout = Whole<int>.parse(text, defaultValue);
        return layout < 0 || layout > 4 ? defaultValue : layout;
    },
    Whole<int>.print,
};

// The default is also the lower bound: with a default of -1, "-5" gives -1 and "2" stays 2.
constinit const Form<int> Stream{
    [](const misc::vxstring& text, const int& all) { return std::max(Whole<int>.parse(text, all), all); },
    Whole<int>.print,
};

} // namespace iniforms
