#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxAutoPointer.h>

#include <algorithm>
#include <cstddef>
#include <vector>

namespace rovan
{

/// A place through which a tool goes between two points of its toolpath: where its way bends, as it does when the part
/// turns under it.
struct PassedPoint
{
    std::size_t next = 0; ///< the point of the toolpath to which the way leads
    cadcam::vxTPoint3d<float> place;

    friend bool operator==(const PassedPoint&, const PassedPoint&) = default;
};

/// Of one operation, in the order of the way. Null where all is straight.
using PassedPoints = misc::vxAutoPointer<const std::vector<PassedPoint>>;

/// How many of them come before a point of the toolpath.
[[nodiscard]] inline std::size_t CountPassedBefore(const PassedPoints& passed, std::size_t point)
{
    if (!passed)
        return 0;
    return static_cast<std::size_t>(std::ranges::upper_bound(*passed, point, {}, &PassedPoint::next) - passed->begin());
}

/// All places in the order of the way.
[[nodiscard]] inline std::vector<cadcam::vxTPoint3d<float>>
InsertPassedPoints(const std::vector<cadcam::vxTPoint3d<float>>& points, const std::vector<PassedPoint>& passed)
{
    std::vector<cadcam::vxTPoint3d<float>> all;
    all.reserve(points.size() + passed.size());
    auto next = passed.begin();
    for (std::size_t point = 0; point < points.size(); ++point)
    {
        for (; next != passed.end() && next->next == point; ++next)
            all.push_back(next->place);
        all.push_back(points[point]);
    }
    return all;
}

} // namespace rovan
