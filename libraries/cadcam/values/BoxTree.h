#pragma once

#include <cadcam/values/BoundingBox.h>

#include <algorithm>
#include <concepts>
#include <cstddef>
#include <span>
#include <vector>

namespace cadcam
{

/// Finds, among many boxes, those that meet another one.
///
/// The boxes are sorted so that neighbours in the plane stand together, whatever order they come in. Each group of
/// neighbours is enclosed by a box, each group of these boxes by another, and so on: what misses the outer box needn't
/// be compared with those inside.
class BoxTree
{
public:
    using Box = vx2dBoundingBox<double>;

    static constexpr std::size_t GroupSize = 8; ///< how many neighbours are enclosed together

    BoxTree() = default;
    explicit BoxTree(std::span<const Box> boxes) : BoxTree(boxes, false) {}

    /// For boxes of which neighbours stand together already, such as those of the pieces of a curve: it needn't sort.
    [[nodiscard]] static BoxTree FromCurve(std::span<const Box> boxes) { return BoxTree(boxes, true); }

    /// Where those boxes stood in the list for which Intersects says yes, in ascending order. Empty boxes are never
    /// found; a side that is not a number lies infinitely far out.
    [[nodiscard]] std::vector<std::size_t> Find(const Box& query) const;

    /// Whether the test says yes to the place in that list of any box that comes as near to the point as the distance.
    /// Asks in no particular order, and no further after the first yes.
    template <std::predicate<std::size_t> Test>
    [[nodiscard]] bool AnyNear(const vxTPoint2d<double>& point, double distance, Test&& test) const
    {
        return !m_levels.empty() && AnyNearInGroup(m_levels.size() - 1, 0, point, distance, test);
    }

private:
    BoxTree(std::span<const Box> boxes, bool isSorted);
    void SearchGroup(std::size_t level, std::size_t first, const Box& query, std::vector<std::size_t>& found) const;

    [[nodiscard]] static bool IsNear(const Box& box, const vxTPoint2d<double>& point, double distance) noexcept
    {
        const double x = std::max({box.min.x - point.x, point.x - box.max.x, 0.0});
        const double y = std::max({box.min.y - point.y, point.y - box.max.y, 0.0});
        return x * x + y * y <= distance * distance;
    }

    template <class Test>
    [[nodiscard]] bool AnyNearInGroup(std::size_t level, std::size_t first, const vxTPoint2d<double>& point,
                                      double distance, Test& test) const
    {
        const std::vector<Box>& boxes = m_levels[level];
        const std::size_t end = std::min(first + GroupSize, boxes.size());
        for (std::size_t index = first; index < end; ++index)
            if (IsNear(boxes[index], point, distance) &&
                (level == 0 ? test(m_order[index])
                            : AnyNearInGroup(level - 1, index * GroupSize, point, distance, test)))
                return true;
        return false;
    }

    std::vector<std::size_t> m_order;       ///< where the boxes of the first level stood
    std::vector<std::vector<Box>> m_levels; ///< the boxes themselves, then what encloses each group of the level before
};

} // namespace cadcam
