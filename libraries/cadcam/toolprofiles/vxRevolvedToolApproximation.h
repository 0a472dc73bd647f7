#pragma once

#include <cadcam/toolprofiles/partprofiles.h>
#include <cadcam/tools/revolved/vxRevolvedTool.h>

#include <array>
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
    /// @throws misc::vxException when the inset leaves nothing of the tool, 2179 when parts of a shaft that is drawn
    /// part by part can't be joined
    explicit vxRevolvedToolApproximation(const vxRevolvedTool& tool, const OutlinePrecision& precision = {});

    /// The chosen parts as one outline; empty when they have none.
    /// @throws vxcadcamException 2179 when they can't be joined, such as a ring that is wider than what it stands on
    [[nodiscard]] vx2dContour<double> GetProfile(ToolParts::Mask parts) const;

    /// The same as one outline for each body: when the parts can't be joined, rings become bodies of their own.
    /// @throws vxcadcamException 2179 when the others can't be joined even then
    [[nodiscard]] std::vector<vx2dContour<double>> GetBodies(ToolParts::Mask parts) const;

    /// The outlines of the chosen parts one after the other, each moved down by the height of the part below it.
    [[nodiscard]] vx2dContour<double> GetSeparateProfiles(ToolParts::Mask parts) const;

private:
    using Profiles = std::vector<const vx2dContour<double>*>;

    /// Those that there are.
    [[nodiscard]] Profiles GetPartProfiles(ToolParts::Mask parts) const;

    static constexpr std::array AllParts = {ToolParts::CuttingPart, ToolParts::NonCuttingPart, ToolParts::Arbor,
                                            ToolParts::Holder};

    std::array<vx2dContour<double>, AllParts.size()> m_profiles; ///< in the order of the parts
};

} // namespace cadcam
