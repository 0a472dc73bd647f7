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

/// Some points before and after the tool. At the end of the programme, the last point isn't among them.
ToolpathRange GetWindow(Accessor accessor, const ToolpathPlace& place, const vxToolpathGraphicIniParams& settings)
{
    const std::size_t count = accessor.GetTotalTpPos();
    if (count == 0)
        return {};
    const std::size_t current = accessor.at(place.operation, place.point).GetGlobalPos();
    const bool isLast = current + 1 >= count;
    const std::size_t middle = isLast ? count - 1 : current;
    const std::size_t before = std::min<std::size_t>(middle, settings.GetSegmentsBeforeTool());
    const std::size_t after = isLast ? 0 : std::size_t{1} + settings.GetSegmentsAfterTool();
    const auto getPlace = [&](std::size_t index) { return GetPlace(accessor.at(index + 1)); };
    return {getPlace(middle - before), middle + after < count ? getPlace(middle + after) : GetPlace(accessor.end())};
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
        return {{}, current < end ? GetPlace(++accessor.at(current.operation, current.point)) : end};
    case ComplMode::Trace:
        return {current, end};
    case ComplMode::Segment:
        return GetWindow(accessor, current, situation.settings);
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
