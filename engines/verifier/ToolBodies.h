#pragma once

#include <engines/verifier/core/Bodies.h>

#include <cadcam/tools/base/vxTool.h>

#include <map>

namespace verifier
{

/// How bodies of a tool meet the stock.
enum class Meeting
{
    Usual, ///< mills in a stock that stands still, or on its axis; inserts in one that turns
    Other  ///< the other way round: everything is a solid
};

/// The bodies of a tool's parts, where they stand in the tool. They are made when they are first asked for, and stay
/// where they are.
class ToolBodies
{
public:
    /// @param tool in the unit of the stock
    /// @param tolerance how far the bodies may run from the tool
    ToolBodies(misc::vxAutoPointer<cadcam::vxTool> tool, double tolerance);

    /// Empty for parts that the tool doesn't have.
    /// @throws misc::vxException for saws without a shape, what vxRevolvedToolApproximation and vxToolMeshCreator
    /// raise, and for a part that is to cut but whose mesh isn't closed
    [[nodiscard]] const std::shared_ptr<const Bodies>& Get(cadcam::ToolParts::Mask parts, Meeting meeting,
                                                           bool isCutting);

    /// Whether it is made for a stock that turns.
    [[nodiscard]] bool IsTurningTool() const;

    [[nodiscard]] const cadcam::vxTool& GetTool() const { return *m_tool; }

private:
    [[nodiscard]] Bodies Make(cadcam::ToolParts::Mask parts, Meeting meeting) const;

    misc::vxAutoPointer<cadcam::vxTool> m_tool;
    double m_tolerance;
    std::map<std::pair<cadcam::ToolParts::Mask, Meeting>, std::shared_ptr<const Bodies>> m_bodies;
};

}
