#pragma once

#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

namespace tpgraphic
{

/// A colour of the toolpath, and what it says.
struct LegendEntry
{
    misc::vxColor color;
    misc::vxstring text; ///< short, and in the user's language
};

/// What the colours of the draw mode mean, to be shown beside the picture. A scheme alone doesn't tell: what lies
/// outside its values has colours of its own.
///
/// To be asked after the toolpath has been coloured, since the values may follow those of the programme.
/// @returns nothing in the draw mode None
/// @throws misc::vxRangeException<float> for a component outside 0 to 1, for which there are no colours either
[[nodiscard]] ROVAN_API std::vector<LegendEntry> GetLegend(const vxToolpathGraphicIniParams& settings);

} // namespace tpgraphic
