#include <engines/verifier/core/DistantSurface.h>

#include <algorithm>
#include <bit>
#include <cmath>

namespace verifier
{
namespace
{

/// PointPlace::tile of a cube. That of a part with a single point is its number.
constexpr std::uint32_t InCube = ~std::uint32_t{0};

/// @param vertex from the first one of the tile before on
constexpr int GetTileBeside(int vertex) noexcept
{
    return (vertex + Lattice::TileSize) / Lattice::TileSize - 1;
}

constexpr std::size_t GetVertexInBlock(const Index& vertex) noexcept
{
    constexpr int last = Block::Size - 1;
    return static_cast<std::size_t>(((vertex[2] & last) * Block::Size + (vertex[1] & last)) * Block::Size +
                                    (vertex[0] & last));
}

/// @param block counted from the first one of any tile
constexpr Index GetPlaceInTile(const Index& block) noexcept
{
    constexpr int last = Lattice::TileBlocks - 1;
    return {block[0] & last, block[1] & last, block[2] & last};
}

/// How fast depths grow along each axis, on the average of all that aren't cut off.
Vector GetMeanSlope(const Block::Depths& depths, float band) noexcept
{
    const float cutOff = 0.9999F * band;
    Vector slope;
    for (std::size_t axis = 0; axis < 3; ++axis)
    {
        const std::size_t step = std::size_t{1} << 2 * axis;
        float sum = 0;
        float count = 0;
        for (std::size_t i = 0; i + step < depths.size(); ++i)
        {
            const bool isWithin = (i / step) % Block::Size < Block::Size - 1 && std::abs(depths[i]) < cutOff &&
                                  std::abs(depths[i + step]) < cutOff;
            sum += isWithin ? depths[i + step] - depths[i] : 0;
            count += isWithin ? 1 : 0;
        }
        slope.*cadcam::Axes<Vector>[axis] = sum / std::max(count, 1.0F);
    }
    return slope;
}

/// Those of the first vertices along the axis, the first one lowest.
std::uint64_t GetLine(std::uint64_t material, std::size_t axis) noexcept
{
    if (axis == 0)
        return material & 0b1111;
    const int step = axis == 1 ? Block::Size : Block::Size * Block::Size;
    std::uint64_t line = 0;
    for (int i = 0; i < Block::Size; ++i)
        line |= (material >> i * step & 1) << i;
    return line;
}

} // namespace

DistantSurface::DistantSurface(const Stock& stock, const SurfaceStyle& style, int cubeSize)
    : m_stock(stock),
      m_lattice(stock.GetField().GetLattice()),
      m_style(style),
      m_cubeSize(cubeSize),
      m_cubeCount(Lattice::TileSize / cubeSize + 1),
      m_firstBlock(-cubeSize / Block::Size),
      m_blockCount(Lattice::TileBlocks - m_firstBlock + 1),
      m_material(GetBlock({m_firstBlock, m_firstBlock, m_firstBlock + m_blockCount})),
      m_cubes(GetCube({-1, -1, m_cubeCount - 1}))
{
}

std::size_t DistantSurface::GetBlock(const Index& block) const noexcept
{
    return static_cast<std::size_t>(
        ((block[2] - m_firstBlock) * m_blockCount + block[1] - m_firstBlock) * m_blockCount + block[0] - m_firstBlock);
}

std::size_t DistantSurface::GetCube(const Index& cube) const noexcept
{
    return static_cast<std::size_t>(((cube[2] + 1) * m_cubeCount + cube[1] + 1) * m_cubeCount + cube[0] + 1);
}

std::size_t DistantSurface::GetPart(const Index& vertex) const noexcept
{
    return static_cast<std::size_t>((GetTileBeside(vertex[2]) * 3 + GetTileBeside(vertex[1])) * 3 +
                                    GetTileBeside(vertex[0]) + 13);
}

void DistantSurface::Build(const Index& tile)
{
    m_tile = tile;
    std::size_t number = 0;
    const auto begin = [&](const Index& shift)
    {
        Part& part = m_parts[number++];
        part.tile = {tile[0] + shift[0], tile[1] + shift[1], tile[2] + shift[2]};
        part.region = m_lattice.HasTile(part.tile) ? m_stock.GetField().GetRegion(m_lattice.GetNumber(part.tile))
                                                   : Region::Air; // the surface keeps away from the lattice's sides
        part.reader.reset();
        part.isPlaneKnown = false;
    };
    ForEachIndex({-1, -1, -1}, {1, 1, 1}, begin);
    std::ranges::fill(m_cubes, Cube());
    m_quads.clear();
    m_looks.clear();

    if (!ReadMaterial())
        return;
    for (std::size_t axis = 0; axis < 3; ++axis)
    {
        Index last = {m_cubeCount - 1, m_cubeCount - 1, m_cubeCount - 1};
        last[axis] = -1;
        const auto look = [&](const Index& line)
        { LookAlong(axis, {line[0] * m_cubeSize, line[1] * m_cubeSize, line[2] * m_cubeSize}); };
        ForEachIndex({-1, -1, -1}, last, look);
    }
}

/// @returns false when the surface surely doesn't pass through the tile, as in most that lie beside one that was cut
bool DistantSurface::ReadMaterial()
{
    const int blocksInCube = m_cubeSize / Block::Size;
    const int last = m_firstBlock + m_blockCount - 1;
    std::uint64_t any = 0;
    std::uint64_t all = ~std::uint64_t{0};
    const auto read = [&](const Index& block)
    {
        const auto isBetween = [&](std::size_t axis) { return block[axis] % blocksInCube == 0; };
        if (isBetween(0) + isBetween(1) + isBetween(2) < 2)
            return;
        const std::uint64_t material = FindMaterial(block);
        m_material[GetBlock(block)] = material;
        any |= material;
        all &= material;
    };
    ForEachIndex({0, 0, 0}, {last, last, last}, read);
    if (any == 0 || all == ~std::uint64_t{0})
        return false;
    const auto readBefore = [&](const Index& block)
    {
        if (std::ranges::min(block) < 0)
            read(block);
    };
    ForEachIndex({m_firstBlock, m_firstBlock, m_firstBlock}, {last, last, last}, readBefore);
    return true;
}

/// A bit for each vertex that lies in it.
std::uint64_t DistantSurface::FindMaterial(const Index& block)
{
    const Index corner = {block[0] * Block::Size, block[1] * Block::Size, block[2] * Block::Size};
    const std::size_t number = GetPart(corner);
    Part& part = m_parts[number];
    if (part.region != Region::Surface)
        return part.region == Region::Material ? ~std::uint64_t{0} : 0;
    const std::optional<UncutPlane>& plane = FindPlane(number);
    if (!plane)
        return GetReader(part).GetMaterial(GetPlaceInTile(block));

    const Facet& facet = m_stock.GetField().GetShape().GetFacet(plane->facet);
    const double height = facet.GetHeight(GetPlace(corner));
    const Vector slope = m_lattice.GetCell() * facet.GetNormal();
    constexpr int last = Block::Size - 1;
    const double reach = last * (std::abs(slope.x) + std::abs(slope.y) + std::abs(slope.z));
    if (std::abs(height) > reach)
        return height < 0 ? ~std::uint64_t{0} : 0;
    std::uint64_t material = 0;
    int vertex = 0;
    const auto add = [&](const Index& at)
    {
        const bool isBelow = height + at[0] * slope.x + at[1] * slope.y + at[2] * slope.z < 0;
        material |= std::uint64_t{isBelow} << vertex++;
    };
    ForEachIndex({0, 0, 0}, {last, last, last}, add);
    return material;
}

/// @param line its first vertex
void DistantSurface::LookAlong(std::size_t axis, const Index& line)
{
    std::uint64_t material = 0;
    Index block = {line[0] >> 2, line[1] >> 2, line[2] >> 2};
    for (int i = 0; i < m_blockCount; ++i)
    {
        block[axis] = m_firstBlock + i;
        material |= GetLine(m_material[GetBlock(block)], axis) << i * Block::Size;
    }
    const int firstVertex = m_firstBlock * Block::Size;
    const std::uint64_t edges = ((std::uint64_t{1} << (m_cubeCount * m_cubeSize)) - 1) << (line[axis] - firstVertex);
    for (std::uint64_t crossed = (material ^ material >> 1) & edges; crossed != 0; crossed &= crossed - 1)
    {
        const int edge = std::countr_zero(crossed);
        Index vertex = line;
        vertex[axis] = firstVertex + edge;
        AddCrossing(axis, vertex, (material >> edge & 1) != 0);
    }
}

/// @param first of the edge's vertices
void DistantSurface::AddCrossing(std::size_t axis, const Index& first, bool isMaterial)
{
    const std::size_t u = (axis + 1) % 3;
    const std::size_t v = (axis + 2) % 3;
    const auto getCube = [&](int cell) { return (cell + 2 * m_cubeSize) / m_cubeSize - 2; };
    std::array<TileSurfaces::PointPlace, 4> corners{}; // counter-clockwise for who looks against the axis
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
            const bool isWhole = FindPlane(part).has_value();
            const std::size_t number = GetCube(cube);
            corners[i] = isWhole ? PointPlace{static_cast<std::uint32_t>(part), 0}
                                 : PointPlace{InCube, static_cast<std::uint32_t>(number)};
            cubes[i] = isWhole ? nullptr : &m_cubes[number];
            hasCube |= !isWhole;
        }
        ++i;
    }
    const bool isInTile = std::ranges::all_of(first, [](int index) { return index >= 0 && index < Lattice::TileSize; });
    const bool hasQuad = isInTile && corners[0] != corners[2] && corners[1] != corners[3];
    if (!hasCube && !hasQuad)
        return;

    const Crossing crossing = FindCrossing(axis, first);
    for (Cube* const cube : cubes)
        if (cube != nullptr)
        {
            cube->places = cube->places + crossing.place;
            cube->normals = cube->normals + crossing.normal;
            ++cube->count;
        }
    if (!hasQuad)
        return;
    if (!isMaterial)
        std::ranges::reverse(corners);
    Quad quad = {corners, crossing.place, m_looks.size(), m_tile, first};
    quad.materialVertex[axis] += isMaterial ? 0 : 1;
    if (quad.materialVertex[axis] == Lattice::TileSize)
    {
        quad.materialVertex[axis] = 0;
        ++quad.materialTile[axis];
    }
    m_quads.push_back(quad);
    m_looks.push_back({Point(crossing.normal), crossing.cause});
}

/// As far as depths tell: nobody could see the difference.
Crossing DistantSurface::FindCrossing(std::size_t axis, const Index& first)
{
    const double cell = m_lattice.GetCell();
    const Vector start = GetPlace(first);
    const auto coordinate = cadcam::Axes<Vector>[axis];
    Vector place = start;
    if (const std::optional<UncutPlane>& plane = FindPlane(GetPart(first)))
    {
        const Facet& facet = m_stock.GetField().GetShape().GetFacet(plane->facet);
        place.*coordinate -= std::clamp(facet.GetHeight(start) / facet.GetNormal().*coordinate, -cell, cell);
        return {place, facet.GetNormal(), StockCause | plane->facet};
    }

    Index next = first;
    ++next[axis];
    std::array<Block, 2> blocks;
    const auto read = [&](const Index& vertex, Block& block)
    {
        GetReader(m_parts[GetPart(vertex)])
            .Read(GetPlaceInTile({vertex[0] >> 2, vertex[1] >> 2, vertex[2] >> 2}), block);
    };
    read(first, blocks[0]);
    const bool isInNextBlock = next[axis] % Block::Size == 0;
    if (isInNextBlock)
        read(next, blocks[1]);
    const std::array<const Block*, 2> ends = {&blocks[0], &blocks[isInNextBlock ? 1 : 0]};
    const std::array<std::size_t, 2> vertices = {GetVertexInBlock(first), GetVertexInBlock(next)};
    const std::array<float, 2> depths = {ends[0]->depths[vertices[0]], ends[1]->depths[vertices[1]]};
    const std::size_t nearer = std::abs(depths[0]) < std::abs(depths[1]) ? 0 : 1;
    // Light shows what lies below the ridges that a mill leaves, as long as the surface faces nearly one way: the mean
    // of slopes in different directions is shorter than they are.
    constexpr double oneWay = 0.95;
    Vector slope = GetMeanSlope(ends[nearer]->depths, m_stock.GetField().GetBand());
    if (GetLength(slope) < oneWay * cell)
    {
        slope.*coordinate = depths[1] - depths[0];
        for (const std::size_t across : {(axis + 1) % 3, (axis + 2) % 3}) // the next ones are in the block, too
            slope.*cadcam::Axes<Vector>[across] =
                ends[nearer]->depths[vertices[nearer] + (std::size_t{1} << 2 * across)] - depths[nearer];
    }
    place.*coordinate += depths[0] / (depths[0] - depths[1]) * cell;

    const std::size_t inMaterial = depths[0] > 0 ? 0 : 1;
    const auto getCause = [&](std::size_t end) { return ends[end]->causes[vertices[end]]; };
    return {place,
            -1 / std::max(GetLength(slope), 1e-12) * slope,
            getCause(inMaterial) != NoCause ? getCause(inMaterial) : getCause(1 - inMaterial)};
}

const Field::Reader& DistantSurface::GetReader(Part& part) const
{
    return part.reader ? *part.reader : part.reader.emplace(m_stock.GetField(), part.tile);
}

/// Of a vertex, counted from the first one of the tile.
Vector DistantSurface::GetPlace(const Index& vertex) const noexcept
{
    return m_lattice.GetPlace({m_tile[0] * Lattice::TileSize + vertex[0],
                               m_tile[1] * Lattice::TileSize + vertex[1],
                               m_tile[2] * Lattice::TileSize + vertex[2]});
}

const std::optional<UncutPlane>& DistantSurface::FindPlane(std::size_t number)
{
    Part& part = m_parts[number];
    if (!std::exchange(part.isPlaneKnown, true))
    {
        const bool mayBeWhole = m_style.getLargestPiece(part.tile) == Lattice::TileSize;
        part.plane = mayBeWhole ? FindUncutPlane(m_stock.GetField(), part.tile) : std::nullopt;
    }
    return part.plane;
}

DistantSurface::Point DistantSurface::GetPoint(const PointPlace& place) const
{
    if (place.tile != InCube)
        return Point(m_parts[place.tile].plane->point);
    const Cube& cube = m_cubes[place.point];
    return Point(1.0 / cube.count * cube.places);
}

DistantSurface::Point DistantSurface::GetNormal(const PointPlace& place) const
{
    if (place.tile != InCube)
        return Point(m_stock.GetField().GetShape().GetFacet(m_parts[place.tile].plane->facet).GetNormal());
    const Vector& normals = m_cubes[place.point].normals;
    return Point(1 / std::max(GetLength(normals), 1e-12) * normals);
}

}
