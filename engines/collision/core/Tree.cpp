#include <engines/collision/core/Tree.h>

#include <engines/collision/core/boxlayout.h>
#include <engines/collision/core/cavities.h>
#include <engines/collision/core/pieces.h>
#include <engines/collision/core/sidebyside.h>
#include <engines/collision/core/twosided.h>
#include <engines/collision/core/winding.h>

#include <cadcam/mesh/checkcoordinates.h>
#include <misc/core/vxRangeException.h>

#include <algorithm>
#include <bit>

namespace collision
{
namespace
{

/// The longest edge runs from the last corner to the first.
Triangle StartAtLongestEdge(const Triangle& triangle) noexcept
{
    std::array<double, 3> lengths{};
    for (std::size_t i = 0; i < 3; ++i)
        lengths[i] = GetSquaredLength(Vector(triangle[i]) - Vector(triangle[(i + 2) % 3]));
    const auto longest = static_cast<std::size_t>(std::ranges::max_element(lengths) - lengths.begin());
    return {triangle[longest], triangle[(longest + 1) % 3], triangle[(longest + 2) % 3]};
}

std::vector<Triangle> CollectTriangles(const cadcam::vxTMesh<float>& mesh)
{
    const auto& points = mesh.GetPoints();
    cadcam::CheckCoordinates(points);
    std::vector<Triangle> triangles;
    triangles.reserve(mesh.GetNumberOfTriangles());
    for (const auto& triangle : mesh.GetTriangles())
    {
        for (const std::uint32_t point : triangle.points)
        {
            if (point >= points.size())
                throw misc::vxIdxRangeException<std::uint64_t>(points.size(), point);
            const auto& [x, y, z] = points[point];
            if (std::max({std::abs(x), std::abs(y), std::abs(z)}) > GreatestCoordinate)
                cadcam::ThrowInfiniteCoordinates();
        }
        triangles.push_back(
            StartAtLongestEdge({points[triangle.points[0]], points[triangle.points[1]], points[triangle.points[2]]}));
    }
    return triangles;
}

} // namespace

Tree::Tree(const cadcam::vxTMesh<float>& mesh) : m_triangles(CollectTriangles(mesh))
{
    LoosePieces pieces;
    std::vector<std::uint32_t> order;
    const auto prepare = [&](std::size_t part)
    {
        if (part == 0)
            pieces = FindLoosePieces(mesh, m_triangles);
        else
            order = ArrangeTriangles(m_triangles);
    };
    DoEach(m_triangles.size(), 2, prepare);
    Turn(m_triangles, pieces);
    for (const auto& point : pieces.points)
        m_pointsOfSurfaces.emplace_back(point);
    m_hasInside = std::ranges::find(pieces.isClosed, true) != pieces.isClosed.end();
    m_isUnclear = pieces.areUnclear;

    std::vector<Triangle> arranged;
    std::vector<std::uint32_t> enclosedBy;
    arranged.reserve(order.size());
    enclosedBy.reserve(order.size());
    for (const std::uint32_t triangle : order)
    {
        arranged.push_back(m_triangles[triangle]);
        enclosedBy.push_back(pieces.enclosedBy[triangle]);
    }
    m_triangles = std::move(arranged);
    Measure();
    m_nodes = FitBoxes(m_triangles, m_ball.centre);
    if (m_hasInside)
        FindInnerSides(enclosedBy, pieces.areTwoSided);
    else
        m_innerSides.resize(m_triangles.size());
    if (!pieces.IsPlain())
        EncloseRest(std::move(pieces), order);
}

void Tree::EncloseRest(LoosePieces pieces, const std::vector<std::uint32_t>& order)
{
    std::vector<std::uint32_t> places(order.size()); // to which the triangles have come
    for (std::uint32_t place = 0; place < order.size(); ++place)
        places[order[place]] = place;
    for (std::uint32_t& triangle : pieces.open)
        triangle = places[triangle];
    for (std::vector<TwinSheet>& sheets : pieces.twinSheets)
    {
        for (TwinSheet& sheet : sheets)
            for (Twins& twins : sheet.twins)
                for (std::uint32_t& triangle : twins.triangles)
                    triangle = places[triangle];
        const auto [open, isUnclear] = EncloseTwoSided(*this, std::move(sheets), m_innerSides);
        pieces.open.insert(pieces.open.end(), open.begin(), open.end());
        m_isUnclear = m_isUnclear || isUnclear;
    }
    m_hasInside = std::ranges::any_of(m_innerSides, [](std::int8_t side) { return side != 0; });
    m_hasOpenPieces = !pieces.open.empty() && !AreOnlyStrays(pieces.open);
}

/// Beside closed pieces, one or two triangles with an area can't have been meant to enclose anything.
bool Tree::AreOnlyStrays(const std::vector<std::uint32_t>& open) const
{
    std::size_t withArea = 0;
    return m_hasInside && std::ranges::none_of(open,
                                               [&](std::uint32_t triangle)
                                               { return HasArea(m_triangles[triangle]) && ++withArea > 2; });
}

void Tree::Measure()
{
    if (m_triangles.empty())
        return;
    Vector low(m_triangles[0][0]);
    Vector high = low;
    for (const Triangle& triangle : m_triangles)
        for (const auto& corner : triangle)
        {
            low = {std::min<double>(low.x, corner.x),
                   std::min<double>(low.y, corner.y),
                   std::min<double>(low.z, corner.z)};
            high = {std::max<double>(high.x, corner.x),
                    std::max<double>(high.y, corner.y),
                    std::max<double>(high.z, corner.z)};
            for (const float coordinate : {corner.x, corner.y, corner.z})
                m_fingerprint = (m_fingerprint ^ std::bit_cast<std::uint32_t>(coordinate)) * 0x100000001b3;
        }
    m_ball.centre = 0.5 * (low + high);
    m_halfSize = 0.5 * (high - low);
    double squaredRadius = 0;
    for (const Triangle& triangle : m_triangles)
        for (const auto& corner : triangle)
            squaredRadius = std::max(squaredRadius, GetSquaredLength(Vector(corner) - m_ball.centre));
    m_ball.radius = std::sqrt(squaredRadius) * (1 + 1e-15);
}

/// The triangles of a solid face outwards or inwards, and those of its cavities the other way round.
void Tree::FindInnerSides(const std::vector<std::uint32_t>& enclosedBy, const std::vector<bool>& areTwoSided)
{
    std::vector<double> volumes(areTwoSided.size());
    for (std::size_t i = 0; i < m_triangles.size(); ++i)
        if (enclosedBy[i] != LoosePieces::None)
            volumes[enclosedBy[i]] +=
                Dot(Vector(m_triangles[i][0]) - m_ball.centre,
                    Cross(Vector(m_triangles[i][1]) - m_ball.centre, Vector(m_triangles[i][2]) - m_ball.centre));
    const auto isNegative = [](double volume) { return volume < 0; };
    const auto negative = std::ranges::count_if(volumes, isNegative);
    std::vector<bool> areCavities(volumes.size());
    if (negative != 0 && negative != std::ranges::ssize(volumes))
        areCavities = FindCavities(*this, enclosedBy, areTwoSided, volumes);
    std::vector<std::int8_t> sides;
    for (std::size_t piece = 0; piece < volumes.size(); ++piece)
        sides.push_back(isNegative(volumes[piece]) != areCavities[piece] ? -1 : 1);
    m_innerSides.reserve(m_triangles.size());
    for (const std::uint32_t piece : enclosedBy)
        m_innerSides.push_back(piece == LoosePieces::None ? std::int8_t{0} : sides[piece]);
}

} // namespace collision
