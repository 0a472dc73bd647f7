#pragma once

#include <cadcam/toolprofiles/OutlinePrecision.h>
#include <cadcam/tools/revolved/vxRevolvedTool.h>

#include <vector>

namespace cadcam
{

/// The half outlines of a revolved tool and of its parts: x is the radius, y the height above the tip. They no longer
/// need the tool.
///
/// Outlines of lines and arcs lead from the axis up to the axis, or are closed: those of rings. Arbors and holders that
/// aren't revolved have none.
class ROVAN_API vxRevolvedToolApproximation
{
public:
    /// @throws misc::vxException when the inset leaves nothing of the tool
    explicit vxRevolvedToolApproximation(const vxRevolvedTool& tool, const OutlinePrecision& precision = {});

    /// The chosen parts as one outline; empty when they have none.
    /// @throws misc::vxException CantConnectContours when they can't be joined, such as a ring that is wider than what
    /// it stands on. For parts of the shaft the text says which: "Could not connect passed contours (Shaft:
    /// NonCuttingPart: 2)"
    [[nodiscard]] vx2dContour<double> GetProfile(ToolParts::Mask parts) const;

    /// The same as one outline for each body. A part that one outline can't enclose together with those below it, no
    /// more and no less, becomes a body of its own: a ring around the shank, a holder that closes a hollow.
    /// @throws vxcadcamException CantConnectContours when a part has no sound outline even by itself
    [[nodiscard]] std::vector<vx2dContour<double>> GetBodies(ToolParts::Mask parts) const;

    /// The outlines of the chosen parts one after the other, each moved down by the height of the part below it.
    [[nodiscard]] vx2dContour<double> GetSeparateProfiles(ToolParts::Mask parts) const;

private:
    [[nodiscard]] vx2dContour<double> GetPartProfile(ToolParts::Part part) const;

    std::vector<PartProfile> m_profiles; ///< from the tip upwards; some may be empty
};

} // namespace cadcam
