/*
 * Offers the displayed part of a toolpath as polylines, and leads a picked line back to the point
 * where it starts. Both walk the operations through ForEachPart, which cuts the points of each to
 * the range. The polylines carry no places with them, so the search compares coordinates, and
 * follows the points across the borders of operations.
 */
#include <rovan/toolpath/picktoolpath.h>

#include <rovan/toolpath/drawing/shownvertices.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>

namespace tpgraphic
{

namespace
{

using Graphic = rovan::vxToolPathGraphic<float>;
using PickPoint = PickedLine::Point;

// Beyond every finite tolerance, so a neighbour that doesn't exist can't match.
constexpr float Nowhere = std::numeric_limits<float>::infinity();

/// The largest difference of a coordinate.
float GetDifference(const PickPoint& left, const PickPoint& right)
{
    return std::max({std::abs(left.x - right.x), std::abs(left.y - right.y), std::abs(left.z - right.z)});
}

const std::vector<PickPoint>& GetPoints(const Graphic& graphic, std::size_t operation)
{
    return *graphic.GetOperationByIndex(operation).GetPointsPtr();
}

/// The points of one operation that lie in the range.
VertexRun GetPart(const Graphic& graphic, const ToolpathRange& range, std::size_t operation)
{
    const std::size_t count = GetPoints(graphic, operation).size();
    // The end is exclusive, and both limits are cut to the points there are: with 10 points, a
    // range that begins at 12 gives 10 to 10, which ForEachPart leaves out.
    const std::size_t end = operation == range.end.operation ? std::min(range.end.point, count) : count;
    return {operation == range.begin.operation ? std::min(range.begin.point, end) : 0, end};
}

template <class Visit>
void ForEachPart(const Graphic& graphic, const ToolpathRange& range, const Visit& visit)
{
    const std::size_t count = graphic.GetOperationsVectorPtr()->size();
    for (std::size_t operation = range.begin.operation; operation < count && operation <= range.end.operation;
         ++operation)
        if (const VertexRun part = GetPart(graphic, range, operation); part.begin < part.end)
            visit(operation, part);
}

} // namespace

std::vector<misc::vxAutoPointer<cadcam::vx3dPolyLine<float>>>
GetPickedLines(const Graphic& graphic, const ToolpathRange& range, const vxToolpathGraphicIniParams& settings)
{
    std::vector<misc::vxAutoPointer<cadcam::vx3dPolyLine<float>>> lines;
    const ShownMoves moves{.leads = settings.IsLeadEnabled(), .links = settings.IsLinkEnabled()};
    ForEachPart(graphic,
                range,
                [&](std::size_t operation, const VertexRun& part)
                {
                    for (const VertexRun& run : FindLines(graphic.GetOperationByIndex(operation), moves))
                    {
                        const std::size_t begin = std::max(run.begin, part.begin);
                        const std::size_t end = std::min(run.end, part.end);
                        // A line needs two points. Written as a sum, this also catches runs
                        // outside the part, where end lies before begin and the unsigned
                        // difference below would wrap.
                        if (begin + 1 >= end)
                            continue;
                        const auto points = std::span(GetPoints(graphic, operation)).subspan(begin, end - begin);
                        lines.push_back(misc::MakeAutoPointer<cadcam::vx3dPolyLine<float>>(
                            std::vector<PickPoint>(points.begin(), points.end())));
                    }
                });
    return lines;
}

std::optional<ToolpathPlace> FindPickedPoint(const Graphic& graphic, const ToolpathRange& range, const PickedLine& line)
{
    std::optional<ToolpathPlace> best;
    float leastDifference = Nowhere;
    const auto offer = [&](const ToolpathPlace& place, float atStart, float atEnd)
    {
        // Both ends have to be within the tolerance; then the smaller sum wins. An equal sum is
        // turned down, which keeps the earlier point.
        if (atStart > line.tolerance || atEnd > line.tolerance || atStart + atEnd >= leastDifference)
            return;
        best = place;
        leastDifference = atStart + atEnd;
    };

    // Each point is judged when the next one is known.
    struct Seen
    {
        ToolpathPlace place;
        float atStart = Nowhere;
        float atEnd = Nowhere;
    };
    const bool hasNoLength = line.start == line.end;
    std::optional<Seen> last;
    std::optional<Seen> first;
    // How far the point before the last one is from the end of the line.
    float before = Nowhere;
    const auto judgeLast = [&](float next)
    { offer(last->place, last->atStart, hasNoLength ? 0 : std::min(before, next)); };
    ForEachPart(graphic,
                range,
                [&](std::size_t operation, const VertexRun& part)
                {
                    for (std::size_t point = part.begin; point < part.end; ++point)
                    {
                        const PickPoint& place = GetPoints(graphic, operation)[point];
                        const Seen seen{
                            {operation, point}, GetDifference(place, line.start), GetDifference(place, line.end)};
                        if (last)
                        {
                            // Has to run before the two updates below. When C follows A and B, B
                            // is judged with the nearer of A and C; after that, B becomes the one
                            // before and C the last.
                            judgeLast(seen.atEnd);
                            before = last->atEnd;
                        }
                        else
                            first = seen;
                        last = seen;
                    }
                });
    if (!last)
        return {};
    // The final point has no next one, so only the point before it can serve as neighbour.
    judgeLast(Nowhere);
    // Only when no point had a fitting neighbour do the outermost two get by on their own place.
    // In a range of one point both are the same, and the second offer changes nothing.
    if (!best)
        for (const Seen& outermost : {*first, *last})
            offer(outermost.place, outermost.atStart, 0);
    return best;
}

} // namespace tpgraphic
