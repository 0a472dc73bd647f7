#pragma once

#include <mmedia/objects/MeshBuffers.h>

#include <algorithm>
#include <span>

namespace mmedia
{

/// The triangles of a mesh with their corners numbered by where they are, so that it is known what meets there. Points
/// of the mesh that are in the same place may have different numbers in the mesh.
class PlacedTriangles
{
public:
    using Point = MeshBuffers::Point;
    using Corners = std::array<std::uint32_t, 3>;

    /// A side of a triangle, seen from the end that has the lower number.
    struct Side
    {
        std::uint32_t end; ///< the place at the other end
        std::uint32_t triangle;
        std::uint32_t firstCorner;
        std::uint32_t lastCorner;

        [[nodiscard]] std::uint32_t GetOppositeCorner() const noexcept { return 3 - firstCorner - lastCorner; }
        /// Whether the triangle's corners follow each other from the lower place to the higher one.
        [[nodiscard]] bool RunsUpwards() const noexcept { return lastCorner == (firstCorner + 1) % 3; }
        /// The side's number, which is that of the corner where it begins.
        [[nodiscard]] std::uint32_t GetNumber() const noexcept { return RunsUpwards() ? firstCorner : lastCorner; }

        friend bool operator<(const Side& left, const Side& right) noexcept
        {
            return left.end != right.end ? left.end < right.end : left.triangle < right.triangle;
        }
    };

    /// Leaves out the triangles that have two corners in one place.
    /// @param precision points that round to the same multiples of it are in one place
    PlacedTriangles(const MeshBuffers::Mesh& mesh, float precision);

    [[nodiscard]] const std::vector<Point>& GetPlaces() const noexcept { return m_places; }
    [[nodiscard]] const std::vector<Corners>& GetTriangles() const noexcept { return m_triangles; }
    /// Where in the mesh a triangle comes from.
    [[nodiscard]] std::uint32_t GetSource(std::uint32_t triangle) const noexcept { return m_sources[triangle]; }

    /// The triangles around a place, in their order.
    [[nodiscard]] std::span<const std::uint32_t> GetTrianglesAt(std::uint32_t place) const noexcept
    {
        return std::span(m_meeting).subspan(m_firstMeeting[place], m_firstMeeting[place + 1] - m_firstMeeting[place]);
    }

    [[nodiscard]] std::uint32_t FindCorner(std::uint32_t triangle, std::uint32_t place) const noexcept
    {
        const Corners& corners = m_triangles[triangle];
        return corners[0] == place ? 0 : corners[1] == place ? 1 : 2;
    }

    /// Exchanges the first two corners.
    void TurnOver(std::uint32_t triangle) noexcept { std::swap(m_triangles[triangle][0], m_triangles[triangle][1]); }

    /// @param isRemoved one for each triangle
    void Remove(const std::vector<bool>& isRemoved);

    /// Whether the triangles are the boundary of solids, and are seen counter-clockwise from outside.
    [[nodiscard]] bool EncloseSolids() const;

    /// Calls with the lower end of each edge and the sides that lie there, in the order of their triangles.
    template <std::invocable<std::uint32_t, std::span<const Side>> Action>
    void ForEachEdge(Action action) const;

private:
    void GatherMeeting();

    std::vector<Point> m_places;
    std::vector<Corners> m_triangles;
    std::vector<std::uint32_t> m_sources;

    std::vector<std::uint32_t> m_meeting; ///< triangles, place after place
    std::vector<std::uint32_t> m_firstMeeting;
};

template <std::invocable<std::uint32_t, std::span<const PlacedTriangles::Side>> Action>
void PlacedTriangles::ForEachEdge(Action action) const
{
    // Edges are looked for at their lower end only. Sorting what begins there keeps the tips of revolved parts fast,
    // where thousands of triangles meet.
    std::vector<Side> sides;
    for (std::uint32_t place = 0; place < m_places.size(); ++place)
    {
        sides.clear();
        for (const std::uint32_t triangle : GetTrianglesAt(place))
        {
            const std::uint32_t corner = FindCorner(triangle, place);
            for (const std::uint32_t other : {(corner + 1) % 3, (corner + 2) % 3})
                if (const std::uint32_t end = m_triangles[triangle][other]; end > place)
                    sides.push_back({end, triangle, corner, other});
        }
        std::sort(sides.begin(), sides.end());

        for (auto first = sides.begin(); first != sides.end();)
        {
            const auto last =
                std::find_if(first, sides.end(), [&](const Side& side) { return side.end != first->end; });
            action(place, std::span<const Side>(first, last));
            first = last;
        }
    }
}

} // namespace mmedia
