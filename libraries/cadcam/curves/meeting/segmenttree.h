#pragma once

#include <cadcam/curves/vx2dLine.h>
#include <cadcam/values/BoxTree.h>

#include <algorithm>
#include <cstddef>
#include <vector>

namespace cadcam
{

/// Finds the segments from each of the points to the next: index i stands for the one that begins at points[i].
[[nodiscard]] inline BoxTree MakeSegmentTree(const std::vector<vxTPoint2d<double>>& points)
{
    std::vector<BoxTree::Box> boxes;
    boxes.reserve(points.size());
    for (std::size_t i = 1; i < points.size(); ++i)
        boxes.push_back(vx2dLine<double>(points[i - 1], points[i]).GetBoundingBox());
    return BoxTree::FromCurve(boxes);
}

/// Calls the function with the index of a segment of the points and that of one in the tree, for all whose boxes meet,
/// as long as it returns true. Returns whether it always did.
template <class Function>
bool VisitMeetingSegments(const std::vector<vxTPoint2d<double>>& points, const BoxTree& tree, Function function)
{
    constexpr std::size_t RunLength = 16; // of segments that are mostly all far from the others
    for (std::size_t start = 0; start + 1 < points.size(); start += RunLength)
    {
        const std::size_t end = std::min(start + RunLength, points.size() - 1);
        BoxTree::Box run;
        for (std::size_t i = start; i <= end; ++i)
            run.Extend(points[i]);
        if (tree.Find(run).empty())
            continue;
        for (std::size_t i = start; i < end; ++i)
            for (const std::size_t j : tree.Find(vx2dLine<double>(points[i], points[i + 1]).GetBoundingBox()))
                if (!function(i, j))
                    return false;
    }
    return true;
}

} // namespace cadcam
