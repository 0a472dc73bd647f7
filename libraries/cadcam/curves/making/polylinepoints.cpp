/*
 * Two independent changes to a list of points: one turns a closed polyline round in place, the
 * other builds a thinner copy.
 */
#include <cadcam/curves/making/polylinepoints.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/errors/raising.h>

#include <algorithm>
#include <vector>

namespace cadcam
{

void SetBegin(vx2dPolyLine<double>& polyLine, std::size_t index)
{
    constexpr std::u16string_view Operation = u"cadcam::vx2dPolyLine<double>::SetBegin";

    if (!polyLine.IsClosed())
        ThrowAt(Operation, u"Can't cycle begin point on open polyline.");
    auto& points = polyLine.GetPoints();
    if (index >= points.size())
        ThrowAt(Operation, u"Invalid input iterator");
    // The last index is the first point again. For A B C A, index 2 turns the first three into C A
    // B and ends with C.
    if (index == 0 || index == points.size() - 1)
        return;

    // The last point repeats the first one, and has to repeat the new first one afterwards.
    std::rotate(points.begin(), points.begin() + static_cast<std::ptrdiff_t>(index), points.end() - 1);
    points.back() = points.front();
}

vx2dPolyLine<double> ThinPolyline(const vx2dPolyLine<double>& polyLine, double distance)
{
    const auto& points = polyLine.GetPoints();
    if (points.size() <= 2)
        return polyLine;

    std::vector<vxTPoint2d<double>> kept = {points.front()};
    const auto isFar = [&](const auto& point) { return GetLength(point - kept.back()) >= distance; };
    for (auto next = points.begin() + 1; next != points.end(); ++next)
    {
        next = std::find_if(next, points.end(), isFar);
        if (next == points.end())
        {
            // No remaining point is far enough, so the last one replaces the point kept before,
            // unless that is the first. With distance 1, the positions 0, 1, 2, 2.5 become 0, 1,
            // 2.5.
            if (kept.size() > 1)
                kept.pop_back();
            --next;
        }
        AppendDistinct(kept, *next);
    }
    return vx2dPolyLine<double>(std::move(kept));
}

} // namespace cadcam
