#pragma once

#include <cadcam/tools/base/ToolWithHolder.h>

namespace cadcam
{

/// A tool that is round about its axis: mills, drills and taps.
class ROVAN_API vxRevolvedTool : public ToolWithHolder
{
public:
    /// The diameter of the cutting part. Mills that get wider from the tip upwards give that of the tip.
    [[nodiscard]] virtual double GetDiameter() const = 0;

protected:
    /// @throws vxcadcamException CantMakeRevolvedTool when the profile of the holder or of the arbor isn't sound
    vxRevolvedTool(const vxHolderDefinition& holder, const vxArborDefinition& arbor, Units units);
};

} // namespace cadcam
