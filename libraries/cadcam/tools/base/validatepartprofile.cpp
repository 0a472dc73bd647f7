/*
 * Polygonizes the profile of a revolved part and throws when it reaches across the axis or crosses
 * itself. The axis check runs first and raises its code directly. A crossing is decided on the
 * profile itself; the points then only serve to find a finer reason, which travels as the history
 * of the part's own code.
 */
#include <cadcam/tools/base/validatepartprofile.h>

#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/meeting/segments.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/polygons/chordtolerance.h>
#include <cadcam/profiles/vxRevolvedProfileValidation.h>
#include <cadcam/solids/visitsolid.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

using Point = vxTPoint2d<double>;

constexpr double Tolerance = 1e-12;

struct ProfileErrors
{
    std::uint32_t crossesAxis; ///< 0 when that is no fault
    std::uint32_t crossesItself;
};

// The default covers NonCuttingPart and also combined masks such as Shaft; its 0 switches the axis
// check off.
ProfileErrors GetErrors(ToolParts::Part part)
{
    switch (part)
    {
    case ToolParts::Holder:
        return {codes::NegativeXInHolder, codes::InvalidHolderProfile};
    case ToolParts::Arbor:
        return {codes::NegativeXInArbor, codes::InvalidArborProfile};
    case ToolParts::CuttingPart:
        return {codes::NegativeXInCuttingPart, codes::InvalidCuttingPart};
    default:
        return {0, codes::InvalidNonCuttingPart};
    }
}

bool IsSamePoint(const Point& a, const Point& b)
{
    return std::abs(a.x - b.x) <= Tolerance && std::abs(a.y - b.y) <= Tolerance;
}

std::vector<Point> GetDistinctPoints(const vx2dContour<double>& profile)
{
    constexpr double ChordTolerance = 0.01F;
    std::vector<Point> points =
        PolygonizeGeometry(profile, LimitChordTolerance(ChordTolerance, profile.GetBoundingBox())).GetPoints();
    // Neighbours within Tolerance are merged, so the number of points tells callers whether there
    // is a line at all.
    points.erase(std::ranges::unique(points, IsSamePoint).begin(), points.end());
    return points;
}

/// Closing an open profile draws a horizontal line from each of its ends to the axis, which may cross it.
/// @throws vxcadcamException LineFromFirstPointCrosses or LineFromLastPointCrosses when that is where the profile
/// crosses itself
void CheckLinesToAxis(std::span<const Point> points)
{
    // A profile that ends exactly where it starts needs no closing lines.
    if (points.size() < 4 || points.front() == points.back())
        return;
    const auto isOffAxis = [](const Point& point) { return std::abs(point.x) > Tolerance; };
    // The search leaves out the last point, so that when nothing is found, first still refers to a
    // real point and may be dereferenced.
    const auto first = std::ranges::find_if(points.first(points.size() - 1), isOffAxis);
    auto last = points.end() - 1;
    while (last != first && !isOffAxis(*last))
        --last;
    // Ends at the same height would be joined to the axis along one and the same horizontal, so
    // neither line can be blamed.
    if (!isOffAxis(*first) || IsSamePoint(*first, *last) || std::abs(first->y - last->y) <= Tolerance)
        return;

    // For (4,5), (4,0), (2,0), (2,10), the line from the first point runs at height 5 from x = 4
    // to 0 and meets the last segment at (2,5).
    const auto crossesLineFrom = [](const Point& end, auto begin, auto stop)
    {
        for (auto point = begin; point != stop && point + 1 != stop; ++point)
            if (!IsSamePoint(point[0], point[1]) &&
                vxIsIntersect::AreMeetingUnlessParallel(end, {0, end.y}, point[0], point[1]))
                return true;
        return false;
    };
    // Both calls leave out the segment that touches the end in question, since it would meet the
    // line there every time.
    if (crossesLineFrom(*first, first + 1, points.end()))
        throw vxcadcamException(codes::LineFromFirstPointCrosses);
    if (crossesLineFrom(*last, first, last))
        throw vxcadcamException(codes::LineFromLastPointCrosses);
}

void CheckSelfIntersection(const vx2dContour<double>& profile, std::span<const Point> points)
{
    if (!vxRevolvedProfileValidation::IsSelfIntersecting(profile))
        return;
    // Throws a more precise code when a closing line is to blame; otherwise the general one
    // follows.
    CheckLinesToAxis(points);
    throw vxcadcamException(codes::ProfileCrossesItself);
}

} // namespace

void ValidatePartProfile(const vx2dContour<double>& profile, ToolParts::Part part)
{
    const std::vector<Point> points = GetDistinctPoints(profile);
    if (points.size() < 2)
        return;

    constexpr double LargestReachAcrossAxis = 1e-6;
    const ProfileErrors errors = GetErrors(part);
    const auto x = [](const Point& point) { return point.x; };
    // An x of -5e-7 still passes as noise, while -2e-6 is refused.
    if (errors.crossesAxis != 0 && std::ranges::min(points, {}, x).x < -LargestReachAcrossAxis)
        throw vxcadcamException(errors.crossesAxis);

    // A single line can't cross itself.
    if (points.size() == 2)
        return;
    try
    {
        CheckSelfIntersection(profile, points);
    }
    catch (const vxcadcamException& crossing) // profiles that can't be judged raise others, which pass
    {
        throw vxcadcamException(errors.crossesItself, &crossing);
    }
}

void ValidatePartProfile(const vxToolPartDefinition& part)
{
    VisitSolid(
        part.GetSolid(),
        [&](const vxRevolvedSolidDefinition& revolved) { ValidatePartProfile(revolved.GetProfile(), part.GetPart()); },
        [](const vxSolidDefinition&) {});
}

} // namespace cadcam
