#pragma once

#include <engines/collision/vxRigidFrame.h>

#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/values/vxTPoint3d.h>

#include <vector>

/// Tells by mathematics of its own, slowly and in double, how far places are from what a tool sweeps.
class Judge
{
public:
    using Point = cadcam::vxTPoint3d<double>;

    /// @param part one that is round and in one piece
    explicit Judge(const cadcam::vxRevolvedTool& tool, cadcam::ToolParts::Part part = cadcam::ToolParts::CuttingPart);

    /// Where a tool is on its way from one pose to another: the tip moves straight, the quaternion turns evenly.
    /// @param time from 0 to 1
    [[nodiscard]] static vxRigidFrame Blend(const vxRigidFrame& from, const vxRigidFrame& to, double time);

    /// Below 0 inside the tool.
    [[nodiscard]] double GetDistance(const Point& place, const vxRigidFrame& pose) const;

    /// The least distance at any moment between two poses.
    [[nodiscard]] double GetSweptDistance(const Point& place, const vxRigidFrame& from, const vxRigidFrame& to) const;

private:
    struct HalfPoint
    {
        double radius;
        double height;
    };
    std::vector<HalfPoint> m_outline;
};

/// Dimensions in millimetres, without an arbor.
[[nodiscard]] cadcam::MillBody MakeMillBody(double diameter, double fluteLength, double shoulderLength);

/// The tip there, leaning by the angle about the direction (x, y) of the table.
[[nodiscard]] vxRigidFrame MakePose(double x, double y, double z, double angle = 0, double axisX = 1, double axisY = 0);
