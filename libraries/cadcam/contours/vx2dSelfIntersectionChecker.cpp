#include <cadcam/contours/vx2dSelfIntersectionChecker.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/meeting/vxIsIntersect.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/errors/raising.h>
#include <cadcam/values/BoxTree.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <span>

// Only pieces whose boxes meet can do so themselves. A tree of the boxes finds these pairs, which are few in any
// reasonable outline.

namespace cadcam::vx2dSelfIntersectionChecker
{
namespace
{

using Box = vx2dBoundingBox<double>;
using Curve = vx2dGeometry<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;

/// In the order in which they are joined.
using Pieces = std::span<const Curve* const>;

void ValidateGeometriesLengths(Pieces pieces)
{
    constexpr double LargestRatio = 1e12;
    if (pieces.size() < 2)
        return;
    double shortest = 1e308;
    double longest = -1e308;
    for (const Curve* piece : pieces)
    {
        const double length = piece->GetLength();
        shortest = std::min(shortest, length);
        longest = std::max(longest, length);
    }
    if (shortest == 0 || longest / shortest > LargestRatio)
        ThrowAt(u"cadcam::ValidateGeometriesLengths",
                u"vx2dSelfIntersectionChecker: Unsupported contour or polyline. "
                u"There are too big and too small geometries together.");
}

void ValidateKinds(Pieces pieces)
{
    const auto isSupported = [](const Curve* piece)
    {
        return VisitGeometry(
            *piece,
            [](const vx2dArc<double>&) { return true; },
            [](const Line&) { return true; },
            [](const Curve&) { return false; });
    };
    if (!std::ranges::all_of(pieces, isSupported))
        throw misc::vxException(0,
                                u"vx2dSelfIntersectionChecker: Unsupported contour. "
                                u"Only Arc and Line geometries are supported.");
}

/// Lines that turn where they are joined can't meet again. This spares nearly all intersections of usual outlines.
bool AreLinesThatTurn(const Curve& a, const Curve& b)
{
    const auto isTurning = [](const Line& first, const Line& second)
    {
        const Point start = first.GetStartPoint();
        const Point end = first.GetEndPoint();
        const Point nextStart = second.GetStartPoint();
        const Point nextEnd = second.GetEndPoint();
        return (end == nextStart || nextEnd == start) && Cross(end - start, nextEnd - nextStart) != 0;
    };
    return VisitPair(a, b, isTurning, [](const Curve&, const Curve&) { return false; });
}

/// For pieces that share an end point: whether they also meet elsewhere.
bool AdjacentGeometriesIntersect(const Curve& a, const Curve& b)
{
    constexpr std::size_t EndsOfOverlap = 4;
    if (AreLinesThatTurn(a, b))
        return false;
    const auto found = vxIsIntersect::GetIntersections(a, b);
    if (found.size() >= EndsOfOverlap)
        return true;
    const double tolerance = RelativeRounding * std::max(GetScale(a), GetScale(b));
    const auto isBetweenEnds = [](double parameter, double endZone)
    { return parameter - endZone > 0 && 1 - endZone > parameter; };
    return std::ranges::any_of(found,
                               [&](const vxIsIntersect::IntersectionPoint& meeting)
                               {
                                   return isBetweenEnds(meeting.param1, tolerance / a.GetLength()) ||
                                          isBetweenEnds(meeting.param2, tolerance / b.GetLength());
                               });
}

/// Larger than the pieces by more than any tolerance with which they are intersected.
std::vector<Box> GetReaches(Pieces pieces)
{
    double scale = 1;
    for (const Curve* piece : pieces)
        scale = std::max(scale, GetScale(*piece));
    const double margin = 1e-11 * scale;
    std::vector<Box> reaches;
    reaches.reserve(pieces.size());
    for (const Curve* piece : pieces)
    {
        reaches.push_back(piece->GetBoundingBox());
        reaches.back().Inflate({margin, margin});
    }
    return reaches;
}

/// Calls the function with the indexes of all pairs of boxes that meet, the smaller one first, until it returns true.
/// Returns whether it did.
template <class Function>
bool IsAnyMeetingPair(const std::vector<Box>& boxes, Function function)
{
    constexpr std::size_t RunLength = 16; // of neighbours, which are mostly all far from the others
    std::vector<Box> runs((boxes.size() + RunLength - 1) / RunLength);
    for (std::size_t i = 0; i < boxes.size(); ++i)
        runs[i / RunLength].Extend(boxes[i]);

    const auto isAnyPairIn = [&](std::size_t run, std::size_t other)
    {
        const std::size_t end = std::min((run + 1) * RunLength, boxes.size());
        const std::size_t otherEnd = std::min((other + 1) * RunLength, boxes.size());
        for (std::size_t i = run * RunLength; i < end; ++i)
            if (boxes[i].Intersects(runs[other]))
                for (std::size_t j = std::max(i + 1, other * RunLength); j < otherEnd; ++j)
                    if (boxes[i].Intersects(boxes[j]) && function(i, j))
                        return true;
        return false;
    };
    const BoxTree tree = BoxTree::FromCurve(runs);
    for (std::size_t run = 0; run < runs.size(); ++run)
        for (const std::size_t other : tree.Find(runs[run]))
            if (other >= run && isAnyPairIn(run, other))
                return true;
    return false;
}

bool DoPiecesIntersect(Pieces pieces)
{
    if (pieces.size() < 2)
        return false;
    const std::size_t last = pieces.size() - 1;
    const bool isClosed = pieces.front()->GetStartPoint() == pieces.back()->GetEndPoint();
    return IsAnyMeetingPair(GetReaches(pieces),
                            [&](std::size_t i, std::size_t j)
                            {
                                const bool areJoined = j == i + 1 || (isClosed && i == 0 && j == last);
                                return areJoined ? AdjacentGeometriesIntersect(*pieces[i], *pieces[j])
                                                 : vxIsIntersect::IsIntersect(*pieces[i], *pieces[j]);
                            });
}

} // namespace

bool HasSelfIntersection(const vx2dContour<double>& contour)
{
    std::vector<const Curve*> pieces;
    pieces.reserve(contour.GetElements().size());
    for (const auto& element : contour.GetElements())
        pieces.push_back(&*element);
    ValidateGeometriesLengths(pieces);
    ValidateKinds(pieces);
    return DoPiecesIntersect(pieces);
}

bool HasSelfIntersection(const vx2dPolyLine<double>& polyLine)
{
    if (polyLine.GetPoints().size() < 3)
        return false;
    std::vector<Line> lines;
    lines.reserve(polyLine.GetPoints().size());
    for (const Line& line : polyLine.GetLines())
        lines.push_back(line);
    std::vector<const Curve*> pieces;
    pieces.reserve(lines.size());
    for (const Line& line : lines)
        pieces.push_back(&line);
    ValidateGeometriesLengths(pieces);
    return DoPiecesIntersect(pieces);
}

} // namespace cadcam::vx2dSelfIntersectionChecker
