/*
 * Turns the quads of one tile into triangles, with vertices shared where the surface is smooth,
 * and into lines where it bends sharply. Each quad passes the filter, notes its sides if edges are
 * wanted, and is then split along a diagonal. Edges come last, because whether a side is one can
 * change with every further quad that has it. The maps belong to the current tile, so a maker can
 * do just one tile at a time.
 */
#include <engines/verifier/display/PieceMaker.h>

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

namespace verifier
{
namespace
{

/// How much the surface may bend and still look round.
constexpr float LeastCosine = 0.9F;
// A cosine of 0.9 is about 26 degrees, and 0.975 about 13.
constexpr float LeastCosineOfHalf = 0.975F; // from there to the middle

// Clamping comes first, as 1.01 would give 33095, which doesn't fit into 16 bits.
std::array<std::int16_t, 4> Pack(const cadcam::vxTPoint3d<float>& normal)
{
    constexpr float one = 32767;
    const auto pack = [&](float value)
    { return static_cast<std::int16_t>(std::lround(one * std::clamp(value, -1.0F, 1.0F))); };
    return {pack(normal.x), pack(normal.y), pack(normal.z), 0};
}

} // namespace

template <class Surfaces>
std::size_t PieceMaker<Surfaces>::Hash::operator()(const Corner& corner) const noexcept
{
    // Multiplying carries differences into the upper bits only, so the shift brings those down to
    // where a hash table looks.
    constexpr std::uint64_t mixer = 0x9E3779B97F4A7C15U;
    const std::uint64_t place = std::uint64_t{corner.place.tile} << 32 | corner.place.point;
    return ((place * mixer) ^ corner.label) * mixer >> 16;
}

template <class Surfaces>
std::size_t PieceMaker<Surfaces>::Hash::operator()(const Side& side) const noexcept
{
    // Leaving out the second tile costs at most some collisions, since comparing sides still
    // includes it.
    return (*this)(Corner{side.from, side.to.point}); // those of other tiles are few
}

template <class Surfaces>
Piece PieceMaker<Surfaces>::Make(std::size_t tile)
{
    Piece piece;
    // Vertex numbers from the last piece would be wrong in this one.
    m_known.clear();
    m_bends.clear();
    m_tileColoring = m_coloring(tile);
    const auto add = [&](const TileSurfaces::Quad& quad)
    {
        if (!m_filter || m_filter(quad))
            AddQuad(piece, quad, m_surfaces.GetLook(tile, quad));
    };
    m_surfaces.ForEachQuad(tile, add);
    if (m_makesEdges)
        AddEdges(piece);
    return piece;
}

template <class Surfaces>
void PieceMaker<Surfaces>::AddQuad(Piece& piece, const TileSurfaces::Quad& quad, const EdgeLook& look)
{
    std::size_t sideCount = 0; // that are longer than 0: most quads lie within a joined piece, and have none
    for (std::size_t i = 0; i < quad.corners.size(); ++i)
        sideCount += quad.corners[i] == quad.corners[(i + 1) % quad.corners.size()] ? 0 : 1;
    // With fewer than three real sides there is no area: corners A, A, B, B have two, while A, A,
    // B, C have three and make one triangle.
    if (sideCount < 3)
        return;
    if (m_makesEdges)
        NoteSides(quad, look);
    std::array<Point, 4> places;
    std::ranges::transform(
        quad.corners, places.begin(), [&](const auto& corner) { return m_surfaces.GetPoint(corner); });
    const std::size_t first = ChooseDiagonal(places, quad.crossing);
    for (const std::size_t second : {first + 1, first + 2})
    {
        // If the diagonal starts at corner 1, the triangles are 1, 2, 3 and 1, 3, 0. Both keep the
        // direction of the quad.
        const std::array<std::size_t, 3> corners = {first, second % 4, (second + 1) % 4};
        const auto isSame = [&](std::size_t a, std::size_t b)
        { return quad.corners[corners[a]] == quad.corners[corners[b]]; };
        // Where two corners coincide, one half may have collapsed. In A, A, B, C split from corner
        // 0, only the second half is left.
        if (!isSame(0, 1) && !isSame(1, 2) && !isSame(2, 0))
            for (const std::size_t corner : corners)
                piece.indices.push_back(GetVertex(piece, corner, quad, look));
    }
}

/// A corner is lit by the point's own normal, so that the surface looks round; beside an edge by that of the quad.
template <class Surfaces>
std::uint32_t PieceMaker<Surfaces>::GetVertex(Piece& piece, std::size_t corner, const TileSurfaces::Quad& quad,
                                              const EdgeLook& look)
{
    const TileSurfaces::PointPlace& place = quad.corners[corner];
    const Point& normal = m_surfaces.GetNormal(place);
    const bool isSmooth = Dot(normal, look.normal) > LeastCosine;
    const auto next = static_cast<std::uint32_t>(piece.vertices.size());
    // The number is noted before its vertex exists, so the vertex must be added right below. Quads
    // with other labels get their own vertex at the same point, and a shared one keeps the colour
    // of the quad that came first. Vertices beside an edge aren't noted, as their normal suits
    // only this quad.
    if (isSmooth)
        if (const auto [known, isNew] = m_known.try_emplace({place, m_surfaces.GetLabel(look.cause)}, next); !isNew)
            return known->second;
    const Point& point = m_surfaces.GetPoint(place);
    piece.vertices.push_back({point, Pack(isSmooth ? normal : look.normal), m_tileColoring({point, look.cause, quad})});
    return next;
}

/// The quad beyond a side may be another tile's. Then it counts how far the surface bends up to the side.
template <class Surfaces>
void PieceMaker<Surfaces>::NoteSides(const TileSurfaces::Quad& quad, const EdgeLook& look)
{
    const auto isBent = [&](const TileSurfaces::PointPlace& corner)
    { return Dot(m_surfaces.GetNormal(corner), look.normal) < LeastCosineOfHalf; };
    for (std::size_t i = 0; i < quad.corners.size(); ++i)
    {
        Side side = {quad.corners[i], quad.corners[(i + 1) % quad.corners.size()]};
        if (side.from == side.to)
            continue;
        // Neighbouring quads may pass a side in opposite directions. Sorting its ends gives them
        // the same key.
        if (std::tie(side.to.tile, side.to.point) < std::tie(side.from.tile, side.from.point))
            std::swap(side.from, side.to);
        // A first guess, which stands if no other quad of this piece has the side. The normal of a
        // point lies between those of the quads around it, so half the angle is the measure, and
        // both ends must exceed it.
        const auto [known, isNew] = m_bends.try_emplace(side, Bend{look.normal, isBent(side.from) && isBent(side.to)});
        if (isNew)
            continue;
        Bend& bend = known->second;
        // The second quad replaces the guess by a real comparison: a guessed edge whose normals
        // have a cosine of 0.95 is none. From the third quad on, an edge stays one. All are
        // compared with the first quad.
        bend.isEdge = (bend.isShared && bend.isEdge) || Dot(bend.normal, look.normal) < LeastCosine;
        bend.isShared = true;
    }
}

template <class Surfaces>
void PieceMaker<Surfaces>::AddEdges(Piece& piece) const
{
    for (const auto& [side, bend] : m_bends)
        if (bend.isEdge)
            for (const TileSurfaces::PointPlace& end : {side.from, side.to})
            {
                // Ends get vertices of their own, with normal and colour all 0, and share none
                // with triangles or other edges.
                piece.edges.push_back(static_cast<std::uint32_t>(piece.vertices.size()));
                piece.vertices.push_back({m_surfaces.GetPoint(end), {}, {}});
            }
}

// The methods are defined here and not in the header, so other kinds of surfaces need a line here
// as well.
template class PieceMaker<const TileSurfaces&>;
template class PieceMaker<DistantSurface>;

}
