/*
 * Finds where the curves of a list meet and notes each place with both curves, as the parameter on
 * that curve and the point. A tree of bounding boxes picks the pairs to look at. For each pair the
 * intersections come first; then FindOverlap adds ends that lie on the other curve, or the middle
 * of what two lines share. The lists keep the order of finding, not that along the curve, and may
 * hold the same place twice.
 */
#include <cadcam/contours/meetingpoints.h>

#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/meeting/vxIsIntersect.h>
#include <cadcam/values/BoxTree.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace cadcam
{
namespace
{

using vxIsIntersect::IntersectionPoint;
using AnyCurve = vx2dGeometry<double>;
using Point = vxTPoint2d<double>;

/// The parameter of the point, when it lies on the curve or misses it by no more than this part of the coordinates.
std::optional<double> FindOnCurve(const Point& point, const AnyCurve& curve, double precision)
{
    // The permitted miss grows with the coordinates: at a scale of 1000, a precision of 1e-10
    // allows 1e-7.
    const double scale = std::max({std::abs(point.x), std::abs(point.y), GetScale(curve)});
    const auto nearest = vxMinSquaredDistance::Calculate(point, curve);
    if (std::sqrt(std::max(0.0, nearest.squaredDistance)) > scale * precision)
        return std::nullopt;
    return nearest.parameter;
}

/// The ends of each curve that lie between the ends of the other.
std::vector<IntersectionPoint> FindEndsWithin(const AnyCurve& a, const AnyCurve& b)
{
    constexpr double Precision = 1e-10;

    std::vector<IntersectionPoint> ends;
    const auto add = [&ends](const Point& point, double parameter, const AnyCurve& other, bool isOtherFirst)
    {
        const std::optional<double> onOther = FindOnCurve(point, other, Precision);
        // An end that falls on an end of the other curve, at parameter 0 or 1, is not within it
        // and is left out.
        if (!onOther || *onOther <= 0 || *onOther >= 1)
            return;
        // The first parameter has to belong to curve a, whichever curve the tested end comes from.
        if (isOtherFirst)
            ends.push_back({*onOther, parameter, point});
        else
            ends.push_back({parameter, *onOther, point});
    };
    add(a.GetStartPoint(), 0, b, false);
    add(a.GetEndPoint(), 1, b, false);
    add(b.GetStartPoint(), 0, a, true);
    add(b.GetEndPoint(), 1, a, true);
    return ends;
}

/// For lines, the ends of what they share are intersections already.
std::vector<IntersectionPoint> FindOverlap(const AnyCurve& a, const AnyCurve& b)
{
    constexpr double Precision = 1e-11;

    std::vector<IntersectionPoint> ends = FindEndsWithin(a, b);
    if (ends.size() < 2 || !vxGeometryUtils::IsLine(a) || !vxGeometryUtils::IsLine(b))
        return ends;

    const auto first = std::ranges::min_element(ends, {}, &IntersectionPoint::param1);
    const auto last = std::ranges::max_element(ends, {}, &IntersectionPoint::param1);
    // If a runs from x = 0 to 10 and b from 4 to 14, the ends found are at 0.4 and 1 on a, and at
    // 0 and 0.6 on b. The means 0.7 and 0.3 both stand for x = 7. This also works when the lines
    // run in opposite directions.
    const double onA = 0.5 * (last->param1 + first->param1);
    const double onB = 0.5 * (last->param2 + first->param2);
    const Point middle = vxGeometryEvaluator::GetPointFromParameter(a, onA);
    // Stricter than the test of the ends: lines that are merely close at two ends share no stretch
    // unless its middle lies on both.
    if (!FindOnCurve(middle, b, Precision))
        return {};
    return {{onA, onB, middle}};
}

} // namespace

std::vector<std::vector<MeetingPoint>> FindMeetingPoints(const std::vector<boost::shared_ptr<AnyCurve>>& curves,
                                                         double tolerance)
{
    std::vector<vx2dBoundingBox<double>> boxes;
    boxes.reserve(curves.size());
    for (const auto& curve : curves) // empty boxes are never found
        boxes.push_back(IsZeroLength(*curve) ? vx2dBoundingBox<double>() : curve->GetBoundingBox());
    const BoxTree tree(boxes);

    // Has one list for each curve at the same index; a curve of zero length keeps an empty one.
    std::vector<std::vector<MeetingPoint>> meetings(curves.size());
    for (std::size_t i = 0; i < curves.size(); ++i)
    {
        vx2dBoundingBox<double> query = boxes[i];
        if (!query.IsInitialized())
            continue;
        // Widening one box of a pair is enough to find curves whose boxes are up to the tolerance
        // apart.
        query.Inflate({tolerance, tolerance});
        for (const std::size_t j : tree.Find(query))
        {
            // The search also finds the curve itself, and each pair from both sides. Only the
            // lower index handles a pair, or its points would be entered twice.
            if (j <= i)
                continue;
            const auto add = [&](const std::vector<IntersectionPoint>& points)
            {
                for (const IntersectionPoint& found : points)
                {
                    meetings[i].push_back({found.param1, found.point});
                    meetings[j].push_back({found.param2, found.point});
                }
            };
            add(vxIsIntersect::GetIntersections(*curves[i], *curves[j]));
            add(FindOverlap(*curves[i], *curves[j]));
        }
    }
    return meetings;
}

} // namespace cadcam
