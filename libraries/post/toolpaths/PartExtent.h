#pragma once

#include <post/moves/PostedStep.h>

#include <cadcam/values/vxTPoint3d.h>

#include <vector>

namespace post
{

/// How far a toolpath reaches with its cuts. That is all that posting knows of the part.
class ROVAN_API PartExtent
{
public:
    using Point = cadcam::vxTPoint3d<double>;

    /// Goes through all steps once.
    explicit PartExtent(const PostedSteps& steps);

    /// Whether a tool has left the part on the side to which it points: its tip is beyond all cuts, either along the
    /// tool, or along an axis of the part or the way from its middle, if the tool leans from it by no more than 60
    /// degrees.
    /// @param direction from the tip into the spindle, of length 1
    /// @param room that is to lie between
    [[nodiscard]] bool IsOutside(const Point& tip, const Point& direction, double room) const noexcept;

private:
    /// Whether a point is further along a direction than all cuts.
    [[nodiscard]] bool IsBeyond(const Point& point, const Point& direction, double room) const noexcept;

    std::vector<Point> m_outermost; ///< of the points, the outermost ones in many directions
    Point m_middle;
};

} // namespace post
