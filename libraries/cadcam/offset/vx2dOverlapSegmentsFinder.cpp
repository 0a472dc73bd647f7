/*
 * Works out which parameter ranges of each curve run along no other curve.
 * GetNonOverlappingIntervals gives each curve the range from 0 to 1, finds candidate pairs through
 * a box tree and takes the shared stretch away from both. FindOverlap gets that stretch by
 * projecting the ends of each curve onto the other, where only hits within the tolerance count.
 */
#include <cadcam/offset/vx2dOverlapSegmentsFinder.h>

#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/values/BoxTree.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace cadcam::vx2dOverlapSegmentsFinder
{
namespace
{

using Curve = vx2dGeometry<double>;
using Point = vxTPoint2d<double>;
using intersect::ParameterInterval;
using intersect::ParameterIntervals;

/// The parameter of the nearest point of the curve, when it is near enough.
std::optional<double> Project(const Point& point, const Curve& curve, double tolerance)
{
    const auto nearest = vxMinSquaredDistance::Calculate(point, curve);
    // Rounding may push a squared distance just below 0. Its root would be NaN, which is not above
    // the tolerance and would count as near.
    if (std::sqrt(std::max(0.0, nearest.squaredDistance)) > tolerance)
        return std::nullopt;
    return nearest.parameter;
}

/// The same stretch on both curves.
struct Overlap
{
    ParameterInterval onFirst;
    ParameterInterval onSecond;
};

/// Two curves that overlap do so between two of their four ends.
std::optional<Overlap> FindOverlap(const Curve& first, const Curve& second, double tolerance)
{
    std::vector<double> onFirst;
    std::vector<double> onSecond;
    // Each hit adds one parameter to both lists. If the first line runs from x = 0 to 10 and the
    // second from 6 to 16, the hits give 0.6 and 1 on the first, 0 and 0.4 on the second.
    for (const double end : {0.0, 1.0})
    {
        const auto getEnd = [end](const Curve& curve)
        { return end == 0 ? curve.GetStartPoint() : curve.GetEndPoint(); };
        if (const auto parameter = Project(getEnd(second), first, tolerance))
        {
            onFirst.push_back(*parameter);
            onSecond.push_back(end);
        }
        if (const auto parameter = Project(getEnd(first), second, tolerance))
        {
            onFirst.push_back(end);
            onSecond.push_back(*parameter);
        }
    }
    // A single hit means that one curve merely touches the other with an end.
    if (onFirst.size() < 2)
        return std::nullopt;

    // Sorting is needed because the curves may run in opposite directions. Neighbours that share
    // just an end give an interval without length, such as 1 to 1.
    const auto getInterval = [](const std::vector<double>& parameters)
    {
        const auto [start, end] = std::ranges::minmax(parameters);
        return ParameterInterval{start, end};
    };
    const Overlap overlap{getInterval(onFirst), getInterval(onSecond)};
    // Two lines that are close at two places are close in between. Arcs can bow away, so their
    // middle is tested as well.
    if (vxGeometryUtils::IsLine(first) && vxGeometryUtils::IsLine(second))
        return overlap;
    const double middle = (overlap.onFirst.start + overlap.onFirst.end) / 2;
    if (!Project(vxGeometryEvaluator::GetPointFromParameter(first, middle), second, tolerance))
        return std::nullopt; // an arc and its chord
    return overlap;
}

} // namespace

std::vector<ParameterIntervals>
GetNonOverlappingIntervals(const std::vector<boost::shared_ptr<vx2dGeometry<double>>>& curves, double tolerance)
{
    if (curves.size() < 2)
        return {};

    std::vector<vx2dBoundingBox<double>> boxes;
    boxes.reserve(curves.size());
    for (const auto& curve : curves)
        boxes.push_back(curve->GetBoundingBox());
    const BoxTree tree(boxes);

    std::vector<ParameterIntervals> intervals(curves.size(), ParameterIntervals{{0, 1}});
    for (std::size_t i = 0; i < curves.size(); ++i)
        for (const std::size_t j : tree.Find(boxes[i]))
        {
            // The search also finds the curve itself and each pair from both sides. Taking only
            // larger indices handles a pair once.
            if (j <= i)
                continue;
            if (const auto overlap = FindOverlap(*curves[i], *curves[j], tolerance))
            {
                // Overlaps are measured on the full curves, not on what is left of them, so a
                // stretch shared by three curves disappears from all three.
                RemoveParameterInterval(intervals[i], overlap->onFirst);
                RemoveParameterInterval(intervals[j], overlap->onSecond);
            }
        }
    return intervals;
}

} // namespace cadcam::vx2dOverlapSegmentsFinder
