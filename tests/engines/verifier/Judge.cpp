/*
 * Works out in double precision how far a point is from a revolved tool that stands in one pose or
 * moves between two. The constructor turns the tool's outline into a polyline of radius and
 * height; GetDistance measures against it in the half plane through the axis, and GetSweptDistance
 * looks for the least distance over the poses that Blend gives. Negative distances are inside the
 * tool. Two free functions make mill bodies and poses.
 */
#include "Judge.h"

#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>

#include <algorithm>
#include <cmath>

namespace
{

using Point = Judge::Point;

// This is the z axis turned by the quaternion. Dividing by the length makes up for float
// quaternions that aren't quite of length 1. A quarter turn about x gives (0, -1, 0).
Point GetAxis(const vxRigidFrame& pose)
{
    const double w = pose.qw;
    const double x = pose.qx;
    const double y = pose.qy;
    const double z = pose.qz;
    const Point axis = {2 * (x * z + w * y), 2 * (y * z - w * x), w * w - x * x - y * y + z * z};
    return 1 / GetLength(axis) * axis;
}

} // namespace

Judge::Judge(const cadcam::vxRevolvedTool& tool, cadcam::ToolParts::Part part)
{
    const cadcam::vxRevolvedToolApproximation outlines(tool);
    const auto bodies = outlines.GetBodies(part);
    const auto polyLine = cadcam::PolygonizeGeometry(bodies.at(0), 1e-4);
    for (const auto& point : polyLine.GetPoints())
        m_outline.push_back({point.x, point.y});
}

vxRigidFrame Judge::Blend(const vxRigidFrame& from, const vxRigidFrame& to, double time)
{
    // A quaternion and its negative mean the same turn, so with a negative cosine the second one
    // is flipped and the shorter way is taken. The clamp keeps rounding errors from leaving the
    // range of acos.
    const double cosine = std::clamp(double(from.qw) * to.qw + double(from.qx) * to.qx + double(from.qy) * to.qy +
                                         double(from.qz) * to.qz,
                                     -1.0,
                                     1.0);
    const double sign = cosine < 0 ? -1 : 1;
    const double angle = std::acos(std::abs(cosine));
    // Both sines go to 0 with the angle, so below 1e-6 linear weights take the place of the
    // division.
    const double first = angle < 1e-6 ? 1 - time : std::sin((1 - time) * angle) / std::sin(angle);
    const double second = sign * (angle < 1e-6 ? time : std::sin(time * angle) / std::sin(angle));
    const auto mix = [&](float vxRigidFrame::* member)
    { return static_cast<float>(first * from.*member + second * to.*member); };
    const auto move = [&](float vxRigidFrame::* member)
    { return static_cast<float>(from.*member + time * (double(to.*member) - from.*member)); };
    return {move(&vxRigidFrame::x),
            move(&vxRigidFrame::y),
            move(&vxRigidFrame::z),
            mix(&vxRigidFrame::qw),
            mix(&vxRigidFrame::qx),
            mix(&vxRigidFrame::qy),
            mix(&vxRigidFrame::qz)};
}

double Judge::GetDistance(const Point& place, const vxRigidFrame& pose) const
{
    const Point axis = GetAxis(pose);
    const Point fromTip = place - Point{pose.x, pose.y, pose.z};
    const double height = Dot(fromTip, axis);
    const double radius = GetLength(fromTip - height * axis);

    // The outline leads counter-clockwise from the axis to the axis.
    double squared = 1e30;
    bool isInside = false;
    for (std::size_t i = 0; i + 1 < m_outline.size(); ++i)
    {
        const HalfPoint& a = m_outline[i];
        const HalfPoint& b = m_outline[i + 1];
        const double wayR = b.radius - a.radius;
        const double wayH = b.height - a.height;
        const double length = wayR * wayR + wayH * wayH;
        // Two equal points in a row would lead to a division by zero.
        if (length == 0)
            continue;
        const double part = std::clamp(((radius - a.radius) * wayR + (height - a.height) * wayH) / length, 0.0, 1.0);
        squared = std::min(squared,
                           std::pow(radius - a.radius - part * wayR, 2) + std::pow(height - a.height - part * wayH, 2));
        // Counts the edges that a ray towards larger radii crosses; an odd count means inside.
        // Level edges fail the first test, so wayH isn't 0 in the division. The axis needs no
        // closing edge, since radius is never negative.
        if ((a.height > height) != (b.height > height) && radius < a.radius + (height - a.height) / wayH * wayR)
            isInside = !isInside;
    }
    return isInside ? -std::sqrt(squared) : std::sqrt(squared);
}

double Judge::GetSweptDistance(const Point& place, const vxRigidFrame& from, const vxRigidFrame& to) const
{
    const auto getDistance = [&](double time)
    {
        vxRigidFrame pose = Blend(from, to, time);
        pose.x = pose.y = pose.z = 0;
        // The tip in double, relative to the place: float would tell tips apart only by some nanometres.
        const Point tip = {from.x + time * (double(to.x) - from.x),
                           from.y + time * (double(to.y) - from.y),
                           from.z + time * (double(to.z) - from.z)};
        return GetDistance(place - tip, pose);
    };
    // The best of 61 poses gives a bracket of one step to both sides, at most 1/30 wide, which 25
    // cuts by a third narrow to about 1.3e-6. The search relies on the distance having one valley
    // within the bracket.
    constexpr int steps = 60;
    int best = 0;
    double least = 1e30;
    for (int i = 0; i <= steps; ++i)
        if (const double distance = getDistance(double(i) / steps); distance < least)
        {
            least = distance;
            best = i;
        }
    double low = std::max(0.0, (best - 1.0) / steps);
    double high = std::min(1.0, (best + 1.0) / steps);
    for (int i = 0; i < 25; ++i)
    {
        const double third = (high - low) / 3;
        if (getDistance(low + third) < getDistance(high - third))
            high -= third;
        else
            low += third;
    }
    // The least sample still counts, so the search can't make the result worse.
    return std::min(least, getDistance((low + high) / 2));
}

cadcam::MillBody MakeMillBody(double diameter, double fluteLength, double shoulderLength)
{
    constexpr auto units = measures::vxMeasurable::Units::Metric;
    return {.diameter = diameter,
            .fluteLength = fluteLength,
            .shoulderLength = shoulderLength,
            .holder = cadcam::vxHolderDefinition(30, 30, units),
            .arbor = cadcam::vxArborDefinition(units),
            .units = units};
}

// The angle is in radians and the axis lies in the xy plane. The axis needn't have length 1 but
// mustn't be zero, for its length is a divisor.
vxRigidFrame MakePose(double x, double y, double z, double angle, double axisX, double axisY)
{
    const double length = std::hypot(axisX, axisY);
    const double sine = std::sin(angle / 2) / length;
    return {static_cast<float>(x),
            static_cast<float>(y),
            static_cast<float>(z),
            static_cast<float>(std::cos(angle / 2)),
            static_cast<float>(sine * axisX),
            static_cast<float>(sine * axisY),
            0};
}
