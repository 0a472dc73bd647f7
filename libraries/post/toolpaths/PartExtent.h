#pragma once

#include <post/builders/PoseSolver.h>

#include <cadcam/values/BoundingBox.h>

#include <vector>

namespace post
{

/// The hull of all that a toolpath cuts, and of what else the tool is to stay clear of. That is all that posting knows
/// of the part.
class ROVAN_API PartExtent
{
public:
    using Point = vxMachDef::Point;
    using Line = std::array<Point, 2>;

    /// Goes through all steps once.
    PartExtent(const PostedSteps& steps, const PoseSolver& solver);

    /// Whether a straight line stays that far away. What is hollow counts as full.
    [[nodiscard]] bool IsOutside(const Line& line, double distance) const noexcept;

    /// The same for a line without an end, which has left the part on the side to which it points: either along
    /// itself, or along an axis of the part or the way from its middle, if it leans from it by no more than 60 degrees.
    /// So it also keeps clear of what may lie behind the cuts. In front of the part, towards the spindle as it stands
    /// with all axes at 0, it may also lie across.
    /// @param starts of the line, which goes straight from one to the other
    /// @param direction of length 1
    [[nodiscard]] bool HasLeft(const Line& starts, const Point& direction, double distance) const noexcept;

private:
    using Box = cadcam::vx3dBoundingBox<double>;

    void AddWay(const PostedStep& previous, const PostedStep& step, const vxQDLParam& parameters);
    void AddCorners(const Box& box, const vxMachDef::Matrix& motion, const vxMachDef& machine);
    void BuildBoxes();

    /// The point that lies furthest in a direction.
    [[nodiscard]] Point FindOutermost(const Point& direction) const noexcept;

    std::vector<Point> m_points;
    std::vector<Box> m_boxes; ///< from 1 on: that of all points, those of both halves, those of their halves, ...
    Point m_front;            ///< where the spindle is with all axes at 0
    double m_slack;           ///< how far the tip may pass outside of them
};

/// What has to lie between the part and a tool that turns above it.
[[nodiscard]] double GetRoomAbovePart(const vxQDLParam& parameters) noexcept;

} // namespace post
