#pragma once

#include <cadcam/toolprofiles/shaftprofiles.h>

#include <array>

namespace cadcam
{

/// How closely outlines follow a tool. As it is, they are exact.
struct OutlinePrecision
{
    double chordTolerance = 0; ///< how far lines may run from arcs that must be moved; others stay arcs
    double inset = 0;          ///< by which every outline lies inside the tool
};

/// The half outlines of a revolved tool and of its parts: x is the radius, y the height above the tip. They no longer
/// need the tool.
class ROVAN_API vxRevolvedToolApproximation
{
public:
    /// @throws misc::vxException when the inset leaves nothing of the tool; what OffsetProfileContour raises
    vxRevolvedToolApproximation(const vxRevolvedTool& tool, const OutlinePrecision& precision);

    /// Where the part stands in the tool. Arbors and holders that aren't revolved have none.
    [[nodiscard]] const vx2dContour<double>& GetPartProfile(ToolParts::Part part) const;

    /// The chosen parts as one outline.
    /// @throws vxcadcamException 2179 when they can't be joined, such as a holder drawn as a ring around nothing
    [[nodiscard]] vx2dContour<double> GetProfile(ToolParts::Mask parts) const;

    /// The chosen parts as few outlines: a ring that can't be joined to the parts below it stays a body of its own.
    /// @throws vxcadcamException 2179 when other parts can't be joined
    [[nodiscard]] std::vector<vx2dContour<double>> GetBodies(ToolParts::Mask parts) const;

    /// The chosen parts one after the other in one contour, each moved down by the height of the one below it.
    [[nodiscard]] vx2dContour<double> GetSeparateProfiles(ToolParts::Mask parts) const;

private:
    static constexpr std::array AllParts = {ToolParts::CuttingPart, ToolParts::NonCuttingPart, ToolParts::Arbor,
                                            ToolParts::Holder};

    std::array<vx2dContour<double>, AllParts.size()> m_profiles; ///< in the order of the parts
};

} // namespace cadcam
