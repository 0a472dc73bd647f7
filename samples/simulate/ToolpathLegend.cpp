/*
 * Pairs each colour of a scheme, in the scheme's order, with a text: a fixed one for the modes
 * that GetMeanings knows, otherwise the colour's own value, shortened.
 */
#include "ToolpathLegend.h"

namespace
{

using Scheme = tpgraphic::vxToolpathColorScheme;

/// Where the values only number the colours.
std::vector<std::string> GetMeanings(Scheme::ToolpathDrawModes mode)
{
    // The texts must stand in the order of the scheme's colours, as GetLegend matches them by
    // position alone.
    switch (mode)
    {
    case Scheme::Feed:
        return {"feed", "rapid"};
    case Scheme::Height:
        return {"down", "slowly down", "level", "slowly up", "up"};
    case Scheme::ObjectInterference:
        return {"free", "collision", "near miss", "not checked"};
    case Scheme::OperationHighlight:
        return {"current operation", "others"};
    case Scheme::FirstRotaryAxisReversal:
    case Scheme::SecondRotaryAxisReversal:
        return {"forwards", "turns round", "backwards"};
    case Scheme::LiniarAxisReversal:
        return {"onwards", "turns round"};
    case Scheme::RemovedMaterial:
        return {"removes material"};
    default:
        return {};
    }
}

/// "2.500000" as "2.5".
std::string Shorten(std::string value)
{
    // Without the search for a point, "100" would shrink to "1". "2.000000" ends as "2", since the
    // loop stops once the point is gone.
    while (value.find('.') != std::string::npos && (value.back() == '0' || value.back() == '.'))
        value.pop_back();
    return value;
}

} // namespace

std::vector<ToolpathColour> GetLegend(vxRovanFacade& simulation, Scheme::ToolpathDrawModes mode)
{
    const std::vector<std::string> meanings = GetMeanings(mode);
    const auto scheme = simulation.GetToolpathColorScheme(mode);
    std::vector<ToolpathColour> legend;
    // The legend's size is the index of the next colour, so colours beyond the texts show their
    // value.
    for (const auto& [value, color] : scheme->GetColorList())
        legend.push_back({color, legend.size() < meanings.size() ? meanings[legend.size()] : Shorten(value.ToAscii())});
    return legend;
}
