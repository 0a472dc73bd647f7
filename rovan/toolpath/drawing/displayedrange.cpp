/*
 * Works out which points of a toolpath are to be drawn, as a range of places whose end is
 * exclusive. GetDisplayedRange takes the range for the rendering mode from GetComplRange and, for
 * a single operation, cuts it with Intersect. Only the window around the tool needs to count
 * points across operations: it turns the tool's place into an index over the whole path, moves
 * from there, and turns the results back into places.
 */
#include <rovan/toolpath/drawing/displayedrange.h>

#include <rovan/toolpath/data/vxToolpathGraphicAccessor.h>

#include <algorithm>

namespace tpgraphic
{
namespace
{

using Accessor = rovan::vxToolpathGraphicAccessor<float>;
using ComplMode = ToolpathSettings::ComplMode;

ToolpathPlace GetPlace(const Accessor& accessor)
{
    return {accessor.GetCurrOpPos(), accessor.GetCurrPtPos()};
}

/// How many points come before each operation, and in the end how many there are.
std::vector<std::size_t> CountPoints(const rovan::vxToolPathGraphic<float>& graphic, const DrawnSituation& situation)
{
    // Operations with 5, 0 and 3 points give 0, 5, 5, 8. An entry in situation.pointCounts goes
    // before the graphic's own count.
    std::vector<std::size_t> counts{0};
    for (const auto& operation : *graphic.GetOperationsVectorPtr())
    {
        const std::size_t index = counts.size() - 1;
        counts.push_back(counts.back() + (index < situation.pointCounts.size() ? situation.pointCounts[index]
                                                                               : operation.GetPointsPtr()->size()));
    }
    return counts;
}

std::size_t GetIndex(const std::vector<std::size_t>& counts, const ToolpathPlace& place)
{
    if (place.operation + 1 >= counts.size())
        return counts.back();
    const std::size_t first = counts[place.operation];
    // At least 1, so that count - 1 can't wrap round for an empty operation. With the counts 0, 5,
    // 5, 8, point 9 of operation 0 becomes index 4, and any point of operation 1 becomes 5.
    const std::size_t count = std::max<std::size_t>(counts[place.operation + 1] - first, 1);
    return first + std::min(place.point, count - 1);
}

ToolpathPlace GetPlace(const std::vector<std::size_t>& counts, std::size_t index)
{
    // The first count above the index belongs to the end of its operation, so empty operations are
    // passed over: with 0, 5, 5, 8, index 5 is point 0 of operation 2. Index 8 gives operation 3,
    // past the last one.
    const auto next = std::ranges::upper_bound(counts, index);
    return {static_cast<std::size_t>(next - counts.begin()) - 1, index - *std::prev(next)};
}

/// Some points before and after the tool, also of other tools' work. At the end of the programme, the last point isn't
/// among them.
ToolpathRange GetWindow(const rovan::vxToolPathGraphic<float>& graphic, const DrawnSituation& situation)
{
    const std::vector<std::size_t> counts = CountPoints(graphic, situation);
    const std::size_t count = counts.back();
    if (count == 0)
        return {};
    const std::size_t current = GetIndex(counts, situation.current);
    const bool isLast = current + 1 >= count;
    const std::size_t middle = isLast ? count - 1 : current;
    const std::size_t before = std::min<std::size_t>(middle, situation.settings.GetSegmentsBeforeTool());
    // The 1 is for the current point itself, as the end is exclusive. Of 10 points, with 3 before
    // and 2 after, point 5 shows 2 to 7, and point 9 shows 6 to 8.
    const std::size_t after = isLast ? 0 : std::size_t{1} + situation.settings.GetSegmentsAfterTool();
    return {GetPlace(counts, middle - before), GetPlace(counts, std::min(middle + after, count))};
}

/// The tool may stand where this toolpath has no points, since another tool works there.
ToolpathPlace GetCurrentPlace(const rovan::vxToolPathGraphic<float>& graphic, const ToolpathPlace& current)
{
    const auto& operations = *graphic.GetOperationsVectorPtr();
    if (current.operation >= operations.size())
        return {operations.size(), 0};
    const std::size_t pointCount = operations[current.operation].GetPointsPtr()->size();
    return {current.operation, std::min(current.point, std::max<std::size_t>(pointCount, 1) - 1)};
}

ToolpathRange GetComplRange(const misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>& graphic,
                            const DrawnSituation& situation)
{
    Accessor accessor(graphic);
    const ToolpathPlace end = GetPlace(accessor.end());
    const ToolpathPlace current = GetCurrentPlace(*graphic, situation.current);
    switch (situation.settings.GetComplRenderingMode())
    {
    case ComplMode::Plain:
        return {{}, end};
    case ComplMode::Follow:
        // One step on, so that the current point is still within the exclusive end.
        return {{}, current < end ? GetPlace(++accessor.at(current.operation, current.point)) : end};
    case ComplMode::Trace:
        return {current, end};
    case ComplMode::Segment:
        return GetWindow(*graphic, situation);
    }
    return {};
}

} // namespace

ToolpathRange GetDisplayedRange(const misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>& graphic,
                                const DrawnSituation& situation)
{
    const ToolpathRange range = GetComplRange(graphic, situation);
    const bool isSingle = situation.settings.GetRenderingMode() == ToolpathSettings::Mode::SingleOperation;
    return isSingle ? Intersect(range, GetCurrentOperation(situation)) : range;
}

ToolpathRange GetCurrentOperation(const DrawnSituation& situation)
{
    const std::size_t operation = situation.current.operation;
    return situation.currentOperation.value_or(ToolpathRange{{operation, 0}, {operation + 1, 0}});
}

ToolpathRange Intersect(const ToolpathRange& left, const ToolpathRange& right)
{
    const ToolpathPlace begin = std::max(left.begin, right.begin);
    const ToolpathPlace end = std::min(left.end, right.end);
    return begin < end ? ToolpathRange{begin, end} : ToolpathRange{right.begin, right.begin};
}

} // namespace tpgraphic
