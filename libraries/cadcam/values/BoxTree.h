#pragma once

#include <cadcam/values/BoundingBox.h>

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

    BoxTree() = default;
    explicit BoxTree(std::span<const Box> boxes) : BoxTree(boxes, false) {}

    /// For boxes of which neighbours stand together already, such as those of the pieces of a curve: it needn't sort.
    [[nodiscard]] static BoxTree FromCurve(std::span<const Box> boxes) { return BoxTree(boxes, true); }

    /// Where those boxes stood in the list for which Intersects says yes, in ascending order. Empty boxes are never
    /// found; a side that is not a number lies infinitely far out.
    [[nodiscard]] std::vector<std::size_t> Find(const Box& query) const;

private:
    BoxTree(std::span<const Box> boxes, bool isSorted);
    void SearchGroup(std::size_t level, std::size_t first, const Box& query, std::vector<std::size_t>& found) const;

    std::vector<std::size_t> m_order;       ///< where the boxes of the first level stood
    std::vector<std::vector<Box>> m_levels; ///< the boxes themselves, then what encloses each group of the level before
};

} // namespace cadcam
