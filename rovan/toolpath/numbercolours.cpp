/*
 * Fits the colours of a mode in the toolpath settings to the numbers in use. Schemes are read from
 * the settings as copies, changed there, and put back through SetScheme, so the settings stay as
 * they are until a new scheme is complete. For operations, the present colours are cut to length
 * if there are enough of them, and otherwise built anew.
 */
#include <rovan/toolpath/numbercolours.h>

#include <misc/core/numbertext.h>

namespace tpgraphic
{
namespace
{

using Scheme = vxToolpathColorScheme;

void Add(Scheme& scheme, misc::vxstring value, const misc::vxColor& color)
{
    scheme.AddRGB(value, color.GetRed(), color.GetGreen(), color.GetBlue());
}

// The copy is there for what a scheme holds besides its colours: SetScheme needs the mode to find
// the place in the table.
Scheme MakeEmptyCopy(const Scheme& scheme)
{
    Scheme copy = scheme;
    copy.Clear();
    return copy;
}

} // namespace

void SetNumbers(vxToolpathGraphicIniParams& settings, Scheme::ToolpathDrawModes mode,
                const std::set<std::uint32_t>& numbers)
{
    if (numbers.empty())
        return;
    const Scheme current = settings.GetColorSchemeTable().GetToolpathColorScheme(mode);
    const Scheme builtIn = settings.GetBaseColorScheme(mode);
    Scheme fitted = MakeEmptyCopy(current);
    for (const std::uint32_t number : numbers)
    {
        // Read before the colour is added, so it counts from 0. With numbers 3, 7 and 12 and two
        // present colours, 3 and 7 take those, and 12 has index 2 and falls back on the built-in
        // list, which starts over when it runs out.
        const std::size_t index = fitted.Size();
        Add(fitted,
            misc::ToString(number),
            index < current.Size() ? current.GetColorList()[index].second
                                   : builtIn.GetColorList()[index % builtIn.Size()].second);
    }
    SetScheme(settings, fitted);
}

bool KeepFirst(vxToolpathGraphicIniParams& settings, Scheme::ToolpathDrawModes mode, std::size_t count)
{
    const Scheme current = settings.GetColorSchemeTable().GetToolpathColorScheme(mode);
    if (current.Size() < count)
        return false;
    Scheme fitted = MakeEmptyCopy(current);
    for (const auto& [value, color] : std::span(current.GetColorList()).first(count))
        Add(fitted, value, color);
    fitted.Sort(true, false);
    SetScheme(settings, fitted);
    return true;
}

void FitToOperations(vxToolpathGraphicIniParams& settings, std::span<const std::uint32_t> numbers)
{
    // Numbers 1, 1 and 2 ask for two colours in legacy mode, and for three otherwise.
    constexpr auto Mode = Scheme::Operationnumber;
    // Else the colours count the operations, also those with the same number.
    const std::size_t count = settings.GetOperationNumberLegacyMode()
                                  ? std::set<std::uint32_t>(numbers.begin(), numbers.end()).size()
                                  : numbers.size();
    if (KeepFirst(settings, Mode, count))
        return;
    const Scheme builtIn = settings.GetBaseColorScheme(Mode);
    Scheme fitted = MakeEmptyCopy(settings.GetColorSchemeTable().GetToolpathColorScheme(Mode));
    for (std::size_t index = 0; index < count; ++index)
        Add(fitted, misc::ToString(index + 1), builtIn.GetColorList()[index % builtIn.Size()].second);
    SetScheme(settings, fitted);
}

void SetScheme(vxToolpathGraphicIniParams& settings, const Scheme& scheme)
{
    vxToolpathColorSchemeTable table = settings.GetColorSchemeTable();
    if (table.SetToolpathColorScheme(scheme))
        settings.SetColorSchemeTable(table);
}

} // namespace tpgraphic
