/*
 * Turns the crossed edges kept by CubeLines into quads, one tile at a time. Build gathers the
 * parts of the tile and its neighbours; AddEdge adds each crossing to the sums of the cubes around
 * it and makes a quad if the edge begins in the tile. Quads only name their corners, so GetPoint
 * and GetNormal are right only once Build has added all edges.
 */
#include <engines/verifier/core/DistantSurface.h>

#include <algorithm>

namespace verifier
{
namespace
{

/// PointPlace::tile of a cube. That of a part with a single point is its number.
constexpr std::uint32_t InCube = ~std::uint32_t{0};

/// @param vertex from the first one of the tile before on
constexpr int GetTileBeside(int vertex) noexcept
{
    // Adding a tile first keeps the division from rounding towards zero: -1 gives 31 / 32 - 1 =
    // -1.
    return (vertex + Lattice::TileSize) / Lattice::TileSize - 1;
}

// Counts in the order in which Build fills m_parts, x fastest: the tile itself is 13, the one
// before it along x is 12.
std::size_t GetPart(const Index& vertex) noexcept
{
    return static_cast<std::size_t>((GetTileBeside(vertex[2]) * 3 + GetTileBeside(vertex[1])) * 3 +
                                    GetTileBeside(vertex[0]) + 13);
}

} // namespace

// One past the last layer along z is the number of all cubes: with 8 cells each, m_cubeCount is 5
// and the index 5 * 5 * 5 = 125. This needs m_cubeCount to be set before m_cubes.
DistantSurface::DistantSurface(const CubeLines& lines)
    : m_lines(lines),
      m_lattice(lines.GetLattice()),
      m_cubeSize(lines.GetCubeSize()),
      m_cubeCount(Lattice::TileSize / m_cubeSize + 1),
      m_cubes(GetCube({-1, -1, m_cubeCount - 1}))
{
}

std::size_t DistantSurface::GetCube(const Index& cube) const noexcept
{
    return static_cast<std::size_t>(((cube[2] + 1) * m_cubeCount + cube[1] + 1) * m_cubeCount + cube[0] + 1);
}

void DistantSurface::Build(std::size_t tile)
{
    m_quads.clear();
    m_looks.clear();
    if (m_lines.Get(tile).edges.empty())
        return;
    m_tile = m_lattice.GetTile(tile);
    std::ranges::fill(m_cubes, Cube());
    std::size_t number = 0;
    const auto find = [&](const Index& shift)
    {
        const Index part = {m_tile[0] + shift[0], m_tile[1] + shift[1], m_tile[2] + shift[2]};
        m_parts[number++] = m_lattice.HasTile(part) ? &m_lines.Get(m_lattice.GetNumber(part)) : nullptr;
    };
    ForEachIndex({-1, -1, -1}, {1, 1, 1}, find);

    constexpr int size = Lattice::TileSize;
    number = 0;
    const auto add = [&](const Index& shift)
    {
        const CubeLines::Part* const part = m_parts[number++];
        if (part == nullptr)
            return;
        for (const CubeLines::Edge& edge : part->edges)
        {
            const Index first = {shift[0] * size + edge.vertex % size,
                                 shift[1] * size + edge.vertex / size % size,
                                 shift[2] * size + edge.vertex / size / size};
            // Takes in all edges of the cubes just before the tile, so that their points come out
            // as they do for the tiles they belong to. Otherwise the surface would tear there.
            if (std::ranges::all_of(first, [&](int index) { return index >= -m_cubeSize && index <= size; }))
                AddEdge(first, edge);
        }
    };
    ForEachIndex({-1, -1, -1}, {1, 1, 1}, add);
}

/// @param first where it begins, counted from the first vertex of the tile
void DistantSurface::AddEdge(const Index& first, const CubeLines::Edge& edge)
{
    const std::size_t axis = edge.axis;
    const std::size_t u = (axis + 1) % 3;
    const std::size_t v = (axis + 2) % 3;
    // Shifted by two tiles, as cells begin at -m_cubeSize - 1: with cubes of 8 cells, cell -9
    // gives 55 / 8 - 8 = -2, which is left out below.
    const auto getCube = [&](int cell) { return (cell + 2 * Lattice::TileSize) / m_cubeSize - 2 * (m_cubeCount - 1); };
    std::array<PointPlace, 4> corners{}; // counter-clockwise for who looks against the axis
    std::array<Cube*, 4> cubes{};
    bool hasCube = false;
    std::size_t i = 0;
    for (const auto& [besideU, besideV] : {std::pair(-1, -1), std::pair(0, -1), std::pair(0, 0), std::pair(-1, 0)})
    {
        Index cell = first;
        cell[u] += besideU;
        cell[v] += besideV;
        const Index cube = {getCube(cell[0]), getCube(cell[1]), getCube(cell[2])};
        if (std::ranges::all_of(cube, [&](int index) { return index >= -1 && index < m_cubeCount - 1; }))
        {
            const std::size_t part = GetPart(cell);
            const bool isWhole = m_parts[part] != nullptr && m_parts[part]->onlyPoint;
            const std::size_t number = GetCube(cube);
            // All cubes of a tile with a single point share one corner, so quads within it
            // collapse.
            corners[i] = isWhole ? PointPlace{static_cast<std::uint32_t>(part), 0}
                                 : PointPlace{InCube, static_cast<std::uint32_t>(number)};
            cubes[i] = isWhole ? nullptr : &m_cubes[number];
            hasCube |= !isWhole;
        }
        ++i;
    }
    const bool isInTile = std::ranges::all_of(first, [](int index) { return index >= 0 && index < Lattice::TileSize; });
    // Edges from other tiles only add to the sums; their quads are made with their own tile. Equal
    // opposite corners leave a quad without area.
    const bool hasQuad = isInTile && corners[0] != corners[2] && corners[1] != corners[3];
    if (!hasCube && !hasQuad)
        return;

    Vector place = m_lattice.GetPlace({m_tile[0] * Lattice::TileSize + first[0],
                                       m_tile[1] * Lattice::TileSize + first[1],
                                       m_tile[2] * Lattice::TileSize + first[2]});
    place.*cadcam::Axes<Vector>[axis] += edge.place * m_lattice.GetCell();
    for (Cube* const cube : cubes)
        if (cube != nullptr)
        {
            cube->places = cube->places + place;
            cube->normals = cube->normals + Vector(edge.look.normal);
            ++cube->count;
        }
    if (!hasQuad)
        return;
    // The corners are in order for air at the far end of the axis; with air at the beginning they
    // must turn round.
    if (!edge.isMaterial)
        std::ranges::reverse(corners);
    Quad quad = {corners, place, m_looks.size(), m_tile, first};
    quad.materialVertex[axis] += edge.isMaterial ? 0 : 1;
    // An edge from vertex 31 may end in the next tile, where its material vertex is 0.
    if (quad.materialVertex[axis] == Lattice::TileSize)
    {
        quad.materialVertex[axis] = 0;
        ++quad.materialTile[axis];
    }
    m_quads.push_back(quad);
    m_looks.push_back(edge.look);
}

DistantSurface::Point DistantSurface::GetPoint(const PointPlace& place) const
{
    if (place.tile != InCube)
        return m_parts[place.tile]->onlyPoint->place;
    const Cube& cube = m_cubes[place.point];
    // The count isn't zero, as the edge that made the quad was added to this cube, too.
    return Point(1.0 / cube.count * cube.places);
}

DistantSurface::Point DistantSurface::GetNormal(const PointPlace& place) const
{
    if (place.tile != InCube)
        return m_parts[place.tile]->onlyPoint->normal;
    const Vector& normals = m_cubes[place.point].normals;
    // Normals that cancel each other out give a vector near zero here, not one of length 1.
    return Point(1 / std::max(GetLength(normals), 1e-12) * normals);
}

}
