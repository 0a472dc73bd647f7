/*
 * Moves a profile by way of whole outlines. Arcs are first replaced by lines, the parts off the
 * axis are each closed by their mirror image, and the offset of these outlines is cut at the axis
 * again, which leaves one side. At the end the pieces are connected to a single polyline. A closed
 * profile without lines on the axis is offset as it is, without a mirror image.
 */
#include <cadcam/offset/offsetprofile.h>

#include <cadcam/contours/connectcontours.h>
#include <cadcam/contours/vx2dArcsEliminator.h>
#include <cadcam/contours/vx2dContourSplit.h>
#include <cadcam/contours/vxParallelSegmentsEliminator.h>
#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/making/polylinepoints.h>
#include <cadcam/offset/offsetcontours.h>
#include <cadcam/offset/vx2dPolygonOffseter.h>
#include <cadcam/polygons/chordtolerance.h>
#include <cadcam/profiles/vxRevolvedProfileValidation.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <ranges>

namespace cadcam
{
namespace
{

using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;
using PolyLine = vx2dPolyLine<double>;

constexpr double Precision = 1e-6;

bool IsAxisLine(const Line& line)
{
    return vxRevolvedProfileValidation::IsAxisLine(line, Precision);
}

/// The parts of a profile between its lines on the axis; none for a closed profile without such lines, which is whole
/// as it is.
std::vector<PolyLine> FindHalves(PolyLine profile)
{
    // Ends this close count as closed. The last point is then set exactly onto the first, and the
    // profile begins anew at a line on the axis, so that no half is split between the end of the
    // list and its start.
    if (GetLength(profile.GetStartPoint() - profile.GetEndPoint()) <= Precision)
    {
        profile.GetPoints().back() = profile.GetStartPoint();
        const auto lines = profile.GetLines();
        const auto axisLine = std::ranges::find_if(lines, IsAxisLine);
        if (axisLine == lines.end())
            return {};
        SetBegin(profile, static_cast<std::size_t>(std::ranges::distance(lines.begin(), axisLine)));
    }

    std::vector<PolyLine> halves;
    // True before the first line, so that a profile that starts off the axis opens a half at once.
    // Otherwise halves.back() would be called on an empty vector.
    bool isOnAxis = true;
    for (const Line& line : profile.GetLines())
    {
        const bool wasOnAxis = std::exchange(isOnAxis, IsAxisLine(line));
        if (isOnAxis)
            continue;
        // A half begins where the profile leaves the axis. Two lines off the axis, one on it and
        // another off it give two halves, with three and two points.
        if (wasOnAxis)
            halves.push_back(PolyLine({line.GetStartPoint()}));
        halves.back().GetPoints().push_back(line.GetEndPoint());
    }
    return halves;
}

/// Closed by its mirror image on the other side of the axis.
PolyLine Mirror(const PolyLine& half)
{
    // Setting x to 0 near the axis makes a point there equal to its own image. The half (0, 0),
    // (5, 0), (5, 8), (0, 8) becomes a rectangle from x = -5 to 5.
    std::vector<Point> points;
    for (const auto& [x, y] : half.GetPoints())
        AppendDistinct(points, {std::abs(x) <= Precision ? 0 : x, y});
    for (const Point& point : std::vector(points.rbegin(), points.rend()))
        AppendDistinct(points, {-point.x, point.y});
    PolyLine whole(std::move(points));
    whole.Close();
    return whole;
}

Contour Join(const std::vector<Contour>& contours)
{
    // Outlines that follow each other here need not touch, so the joined contour may have gaps.
    Contour joined;
    for (const Contour& contour : contours)
        for (const auto& element : contour.GetElements())
            joined.PushBack(element);
    return joined;
}

/// Whether the open profile of a ring is so thin that its mirror image, which is solid, vanished before it did.
bool IsThinRing(const PolyLine& profile, double inset)
{
    // The mirrored outline is twice box.max.x wide and as high as the profile, so nothing is left
    // of it once the inset exceeds half of either. With max.x = 10 and a height of 6, that is
    // above 3.
    const auto box = profile.GetBoundingBox();
    const auto isNearAxis = [](const Point& point) { return std::abs(point.x) <= ProfileGap; };
    return (inset > box.max.x || 2 * inset > box.GetSizeY()) && std::ranges::none_of(profile.GetPoints(), isNearAxis);
}

Contour MoveInwards(const PolyLine& profile, double inset)
{
    const std::vector<PolyLine> halves = FindHalves(profile);
    std::vector<PolyLine> outlines;
    std::ranges::transform(halves, std::back_inserter(outlines), Mirror);
    if (halves.empty())
    {
        outlines = {profile};
        outlines.front().Close();
    }
    for (PolyLine& outline : outlines)
        outline = vxParallelSegmentsEliminator::EliminateInPolyline(outline, Precision, ClosingJoint::Dissolved);

    // A positive inset leads inwards, while OffsetPolylines grows outlines by a positive distance,
    // hence the sign.
    Contour moved = Join(OffsetPolylines(outlines, -inset));
    if (moved.GetElements().empty() && !halves.empty() && IsThinRing(profile, inset))
    {
        using vx2dPolygonOffseter::Side;
        // Either choice is the side of smaller x, towards the axis: on the right of a profile that
        // runs down, on the left of one that runs up.
        const bool runsDown = profile.GetEndPoint().y < profile.GetStartPoint().y;
        moved = vx2dPolygonOffseter::GenerateOffset({profile}, inset, runsDown ? Side::Right : Side::Left);
    }
    return moved;
}

Contour CutAtAxis(const Contour& outline)
{
    // The cutting line must reach past the outline at both ends. For y from 0 to 8 it runs from
    // about -4 to 12.
    const auto box = outline.GetBoundingBox();
    const double reach = box.GetSizeY() + Rounding;
    const double middle = (box.min.y + box.max.y) / 2;
    return intersect::SplitByLine(
               outline, Line({0, middle - reach}, {0, middle + reach}), intersect::ImpossibleSplitOption::ToSecond)
        .second;
}

} // namespace

Contour OffsetProfileContour(const Contour& profile, const ProfileInset& inset)
{
    if (profile.GetElements().empty() || std::abs(inset.distance) <= Rounding)
        return profile;

    const double chordTolerance = LimitChordTolerance(inset.chordTolerance, profile.GetBoundingBox());
    Contour moved = MoveInwards(PolygonizeGeometry(profile, chordTolerance), inset.distance);
    if (!moved.GetElements().empty())
    {
        if (moved.GetBoundingBox().GetSizeY() == 0)
            return {};
        moved = CutAtAxis(moved);
    }
    if (inset.eliminateArcs)
        moved = vx2dArcsEliminator::Eliminate(
            moved, std::abs(2 * inset.distance), vx2dArcsEliminator::DistantCorner::ArcKept);
    // Thinning needs a contour without gaps. One that Join has put together from separate outlines
    // may skip it and go straight to the connecting step, which is given ProfileGap.
    if (moved.IsValid(0))
        moved = vxParallelSegmentsEliminator::Eliminate(moved, Precision, ClosingJoint::Dissolved);
    return ToContour(ConnectContoursToPolyLine(moved, inset.chordTolerance, ProfileGap));
}

} // namespace cadcam
