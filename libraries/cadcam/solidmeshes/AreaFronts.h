#pragma once

#include <cadcam/values/vxTPoint2d.h>

#include <array>
#include <cstdint>
#include <limits>
#include <vector>

namespace cadcam
{

/// Fills areas with triangles from left to right.
///
///         ceiling  ____________ . . .
///                 /    |
///       filled   |   front
///                 \    |
///           floor  \___|_______ . . .
///
/// The front of an area is the chain of corners up to which it is filled, from the left end of its floor to the left
/// end of its ceiling. To the right it bends nowhere inwards: else a triangle would have been cut off. So a new corner
/// sees the part of the front that is next to it, and no more.
class AreaFronts
{
public:
    /// The place of a corner in a front. Where fronts have parted, a corner has one in each.
    using Link = std::uint32_t;
    static constexpr Link NoLink = std::numeric_limits<Link>::max();

    /// @param points the corners, which must outlive this object
    explicit AreaFronts(const std::vector<vxTPoint2d<double>>& points);

    /// Puts a corner right of all others between two neighbours, and fills the triangles that it sees. Without a
    /// neighbour it becomes an end of the front, with two it joins two fronts.
    Link Add(std::uint32_t corner, Link below, Link above);

    /// Fills all between a front and the last corner of its area.
    void Close(std::uint32_t corner, Link lowest);

    struct Halves
    {
        Link lowerEnd;   ///< of the new corner in the lower front
        Link upperStart; ///< and in the upper one
        Link copy;       ///< of the old link, which stays in the lower front, in the upper one
    };
    /// Parts a front where the new corner begins two edges.
    /// @param latest the rightmost corner of the front, which the new one always sees
    [[nodiscard]] Halves Split(std::uint32_t corner, Link latest);

    /// Counter-clockwise.
    [[nodiscard]] const std::vector<std::array<std::uint32_t, 3>>& GetTriangles() const noexcept { return m_triangles; }

private:
    using Triangle = std::array<std::uint32_t, 3>;
    enum Side : std::size_t
    {
        Below = 0,
        Above = 1
    };
    struct Entry
    {
        std::uint32_t corner;
        std::array<Link, 2> next; ///< by their side
    };

    void CutOff(Link link, Side side);

    const std::vector<vxTPoint2d<double>>& m_points;
    std::vector<Entry> m_links;
    std::vector<Triangle> m_triangles;
};

} // namespace cadcam
