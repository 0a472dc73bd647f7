#pragma once

#include <cadcam/curves/vx2dLine.h>
#include <cadcam/values/BoxTree.h>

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
    return BoxTree(boxes);
}

} // namespace cadcam
