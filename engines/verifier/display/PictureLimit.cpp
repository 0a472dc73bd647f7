/*
 * Cuts the triangles and edge lines of a piece at the six sides of a box and keeps the part inside
 * or around it. What lies wholly on one side of the limit keeps its indices; the rest is copied as
 * a convex polygon, cut by one side after the other, and appended as new vertices. Old vertices
 * stay where they are, since indices that are kept still refer to them.
 */
#include <engines/verifier/display/PictureLimit.h>

#include <algorithm>

namespace verifier
{
namespace
{

using Polygon = std::vector<PieceVertex>; ///< a convex one

/// One side of the box.
struct Side
{
    float cadcam::vxTPoint3d<float>::* axis;
    float place;
    float sign; ///< 1 where the box lies below

    // Above 0 is beyond the side, and 0 still belongs to the box. For a box from 1 to 5, the
    // places -1 and 7 both have height 2, each over its own side.
    [[nodiscard]] float GetHeight(const PieceVertex& vertex) const noexcept
    {
        return sign * (vertex.place.*axis - place);
    }
};

std::array<Side, 6> GetSides(const cadcam::BoundingBox<Vector>& box)
{
    std::array<Side, 6> sides{};
    for (std::size_t i = 0; i < 3; ++i)
    {
        const auto axis = cadcam::Axes<Vector>[i];
        const auto place = cadcam::Axes<cadcam::vxTPoint3d<float>>[i];
        sides[2 * i] = {place, static_cast<float>(box.min.*axis), -1};
        sides[2 * i + 1] = {place, static_cast<float>(box.max.*axis), 1};
    }
    return sides;
}

// Goes through float, and whole numbers lose their fraction: halfway between the colours 0 and 255
// lies 127.
template <class T, std::size_t Count>
std::array<T, Count> Mix(const std::array<T, Count>& from, const std::array<T, Count>& to, float part)
{
    std::array<T, Count> mixed;
    for (std::size_t i = 0; i < Count; ++i)
        mixed[i] = static_cast<T>((1 - part) * static_cast<float>(from[i]) + part * static_cast<float>(to[i]));
    return mixed;
}

/// Both triangles at an edge get the same point, as it doesn't depend on the direction in which they pass it.
PieceVertex Meet(const Side& side, const PieceVertex& inner, const PieceVertex& outer)
{
    // The inner height is at most 0 and the outer one above 0, so the divisor can't be 0. With
    // heights of -1 and 3 the part is 0.25.
    const float depth = -side.GetHeight(inner);
    const float part = depth / (depth + side.GetHeight(outer));
    PieceVertex vertex = {inner.place + part * (outer.place - inner.place),
                          Mix(inner.normal, outer.normal, part),
                          Mix(inner.color, outer.color, part)};
    // Rounding could leave the point slightly off the side. Set exactly, it has height 0 and
    // counts as inside.
    vertex.place.*side.axis = side.place;
    return vertex;
}

/// @returns what lies beyond the side; the polygon keeps the rest
Polygon CutOff(Polygon& polygon, const Side& side)
{
    // Corners are visited in order and each crossing goes to both polygons, so both stay convex
    // and keep their direction. A triangle with one corner beyond the side leaves four corners
    // inside and three outside. A line comes out with its crossing repeated at the end, which does
    // no harm as only its first two corners are used.
    Polygon inside;
    Polygon outside;
    for (std::size_t i = 0; i < polygon.size(); ++i)
    {
        const PieceVertex& vertex = polygon[i];
        const PieceVertex& next = polygon[(i + 1) % polygon.size()];
        const bool isInside = side.GetHeight(vertex) <= 0;
        (isInside ? inside : outside).push_back(vertex);
        if (isInside == (side.GetHeight(next) <= 0))
            continue;
        const PieceVertex between = isInside ? Meet(side, vertex, next) : Meet(side, next, vertex);
        inside.push_back(between);
        outside.push_back(between);
    }
    polygon = std::move(inside);
    return outside;
}

/// Triangles, or lines, of which the first two corners tell all.
std::vector<std::uint32_t> Clip(std::vector<PieceVertex>& vertices, std::span<const std::uint32_t> indices,
                                std::size_t cornerCount, const PictureLimit& limit)
{
    const std::array<Side, 6> sides = GetSides(limit.box);
    std::vector<std::uint32_t> left;
    const auto append = [&](const Polygon& polygon)
    {
        const auto first = static_cast<std::uint32_t>(vertices.size());
        vertices.insert(vertices.end(), polygon.begin(), polygon.end());
        if (cornerCount == 2 && polygon.size() > 1)
            left.insert(left.end(), {first, first + 1});
        // A fan around the first corner, which is enough for a convex polygon: four corners from
        // vertex 10 on give 10, 11, 12 and 10, 12, 13. Fewer than three give nothing.
        for (std::uint32_t i = 2; cornerCount > 2 && i < polygon.size(); ++i)
            left.insert(left.end(), {first, first + i - 1, first + i});
    };
    for (std::size_t i = 0; i < indices.size(); i += cornerCount)
    {
        const std::span corners = indices.subspan(i, cornerCount);
        const auto isBeyond = [&](const Side& side)
        { return [&](std::uint32_t corner) { return side.GetHeight(vertices[corner]) > 0; }; };
        // All corners must be beyond the same side. If they are beyond different ones, the
        // triangle may still cross the box, and only cutting tells.
        const bool isOutside =
            std::ranges::any_of(sides, [&](const Side& side) { return std::ranges::all_of(corners, isBeyond(side)); });
        const bool isInside =
            !isOutside &&
            std::ranges::none_of(sides, [&](const Side& side) { return std::ranges::any_of(corners, isBeyond(side)); });
        if (isOutside || isInside)
        {
            if (isInside == limit.isInside)
                left.insert(left.end(), corners.begin(), corners.end());
            continue;
        }
        // Holds copies, since append lets the vertices grow and may move them in memory.
        Polygon polygon;
        for (const std::uint32_t corner : corners)
            polygon.push_back(vertices[corner]);
        // What is beyond one side is split off before the next side cuts, so the outer parts don't
        // overlap. What remains after all six lies in the box.
        for (const Side& side : sides)
            if (const Polygon outside = CutOff(polygon, side); !limit.isInside)
                append(outside);
        if (limit.isInside)
            append(polygon);
    }
    return left;
}

} // namespace

void Clip(Piece& piece, const PictureLimit& limit)
{
    // Both calls only append vertices, so the triangles' indices stay valid while the edges are
    // cut.
    piece.indices = Clip(piece.vertices, piece.indices, 3, limit);
    piece.edges = Clip(piece.vertices, piece.edges, 2, limit);
    if (piece.indices.empty() && piece.edges.empty())
        piece.vertices.clear();
}

}
