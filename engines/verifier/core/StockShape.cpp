/*
 * Turns a closed triangle mesh into what cuts need to know of the uncut stock: which tiles and
 * blocks are air, material or surface, and signed depths at the vertices of a block. Construction
 * collects the facets, then lists them by tile and by column of tiles, then gives each tile its
 * region; all later queries read these lists. Distance and side are found separately: the nearest
 * facet gives the size of a depth, and the surfaces crossed by an upright line give its sign. So
 * the sign doesn't hang on which of several equally near facets was picked.
 */
#include <engines/verifier/core/StockShape.h>
#include <engines/verifier/core/VerifierException.h>

#include <engines/collision/core/Tree.h>
#include <engines/collision/core/shells.h>

#include <cadcam/errors/raising.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace verifier
{
namespace
{

/// More than the length of a cell's diagonal, in cells: so far a tile looks for facets.
constexpr double CellDiagonal = 1.8;
// SortTriangles lists facets up to CellDiagonal from a tile, and FindNearest and GetBlockRegions
// search those lists for facets up to Band away. With a shorter reach they would miss some.
static_assert(CellDiagonal > Band);

Facet MakeFacet(const collision::Triangle& triangle, bool isTurned = false)
{
    return Facet({Vector(triangle[0]), Vector(triangle[isTurned ? 2 : 1]), Vector(triangle[isTurned ? 1 : 2])});
}

/// Whether any of the shells is inside out or a cavity.
bool HasInwardShells(const std::vector<collision::Triangle>& triangles, const collision::Shells& shells)
{
    // Sums for each shell six times its signed volume, which is positive if its triangles face
    // outwards.
    std::vector<double> volumes(shells.count);
    for (std::size_t i = 0; i < triangles.size(); ++i)
    {
        // One reference point serves all triangles: the sum over a closed shell doesn't depend on
        // it, and a corner of the mesh keeps the products small for a mesh far from zero.
        const Vector origin(triangles[0][0]);
        const auto& [a, b, c] = triangles[i];
        volumes[shells.shellOf[i]] += Dot(Vector(a) - origin, Cross(Vector(b) - origin, Vector(c) - origin));
    }
    return std::ranges::any_of(volumes, [](double volume) { return volume < 0; });
}

/// Those that enclose something, facing outwards.
std::vector<Facet> GetClosedFacets(const cadcam::vxTMesh<float>& mesh)
{
    std::vector<collision::Triangle> triangles;
    triangles.reserve(mesh.GetNumberOfTriangles());
    const auto& points = mesh.GetPoints();
    for (const auto& triangle : mesh.GetTriangles())
        triangles.push_back({points[triangle.points[0]], points[triangle.points[1]], points[triangle.points[2]]});

    std::vector<Facet> closed;
    const collision::Shells shells = collision::FindShells(mesh);
    // The quick way: a mesh whose shells are sound and all face outwards is taken as it is, and
    // facets keep the numbers of its triangles.
    if (!triangles.empty() && shells.areAllSound && !HasInwardShells(triangles, shells))
    {
        for (const collision::Triangle& triangle : triangles)
            closed.push_back(MakeFacet(triangle));
        return closed;
    }
    const collision::Tree tree(mesh); // which mends and turns them, but takes its time
    if (tree.HasOpenPieces() || !tree.HasInside())
        throw VerifierException(codes::OpenStock);
    // Triangles with inner side 0 are left out, so facet numbers may differ from those in the
    // tree. A negative side swaps two corners, which turns the facet round.
    for (std::size_t i = 0; i < tree.GetTriangles().size(); ++i)
        if (const int side = tree.GetInnerSide(i); side != 0)
            closed.push_back(MakeFacet(tree.GetTriangles()[i], side < 0));
    return closed;
}

cadcam::BoundingBox<Vector> GetBox(const Facet& facet, double margin)
{
    cadcam::BoundingBox<Vector> box = facet.GetBox();
    box.Inflate(margin * Vector{1, 1, 1});
    return box;
}

/// The places of a grid within a box, from the first to the last along each axis.
std::array<Index, 2> FindRange(const cadcam::BoundingBox<Vector>& box, const Vector& origin, double step, int count)
{
    std::array<Index, 2> range{};
    for (std::size_t axis = 0; axis < 3; ++axis)
    {
        const auto coordinate = cadcam::Axes<Vector>[axis];
        const double low = std::ceil((box.min.*coordinate - origin.*coordinate) / step);
        const double high = std::floor((box.max.*coordinate - origin.*coordinate) / step);
        // Clamped before the cast, so that far boxes can't overflow an int. The differing limits
        // make a miss an empty range: with origin 0, step 1 and 4 places, a box from 1.2 to 2.9
        // gives 2 to 2, and one from 5 to 6 gives 4 to 3.
        range[0][axis] = static_cast<int>(std::clamp(low, 0.0, double(count)));
        range[1][axis] = static_cast<int>(std::clamp(high, -1.0, count - 1.0));
    }
    return range;
}

Vector GetPlace(const Vector& origin, double cell, const Index& i)
{
    return origin + cell * Vector{double(i[0]), double(i[1]), double(i[2])};
}

// x runs fastest, then y, then z. The depths, the causes and the bits of FindMaterial share this
// order, and Fill relies on it.
std::size_t GetVertexNumber(const Index& i)
{
    return static_cast<std::size_t>((i[2] * Block::Size + i[1]) * Block::Size + i[0]);
}

/// On which side of an edge, seen from above, the place lies. Two triangles with the same edge never both have the
/// place, nor neither of them.
bool IsLeft(const Vector& a, const Vector& b, double x, double y)
{
    const auto isLeftOf = [&](const Vector& from, const Vector& to)
    { return (to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x) >= 0; };
    // Both directions of an edge are worked out from the same ordered corners, so rounding is the
    // same and the answers are opposite. For (0,0) to (2,0) and the place (1,0), the product is 0:
    // left of this edge, but not of the reversed one.
    const bool isInOrder = a.x < b.x || (a.x == b.x && a.y < b.y);
    return isInOrder ? isLeftOf(a, b) : !isLeftOf(b, a);
}

struct HeightCrossing
{
    double height;
    int change; ///< 1 where an upright line leaves the material upwards
};

// The place is within the triangle if it lies on the same side of all three edges. Left of all
// means that the corners run anticlockwise seen from above, so the facet faces up and the line
// leaves the material there.
std::optional<HeightCrossing> Cross(const Facet& facet, double x, double y)
{
    const auto& [a, b, c] = facet.GetCorners();
    const bool isLeft = IsLeft(a, b, x, y);
    if (IsLeft(b, c, x, y) != isLeft || IsLeft(c, a, x, y) != isLeft)
        return {};
    const Vector& normal = facet.GetNormal();
    // An upright facet has no single height, and the division below would fail. The facets that
    // close the surface above and below it carry the crossings.
    if (normal.z == 0)
        return {};
    // The plane solved for z; the length and sign of the normal cancel out.
    const double height = a.z - (normal.x * (x - a.x) + normal.y * (y - a.y)) / normal.z;
    return HeightCrossing{height, isLeft ? 1 : -1};
}

} // namespace

// A counting sort into one array. For 3 places and entries at 0, 2 and 0, the starts become 0, 2,
// 2, 3, so place 1 has an empty list. Each entry's place must be below placeCount.
StockShape::Lists::Lists(std::size_t placeCount, std::span<const Entry> entries)
    : m_starts(placeCount + 1), m_triangles(entries.size())
{
    for (const Entry& entry : entries)
        ++m_starts[entry.place + 1];
    for (std::size_t place = 0; place < placeCount; ++place)
        m_starts[place + 1] += m_starts[place];
    // Filling in the order of the entries keeps the triangles of a place ascending, as
    // SortTriangles adds them.
    std::vector<std::size_t> next(m_starts.begin(), m_starts.end() - 1);
    for (const Entry& entry : entries)
        m_triangles[next[entry.place]++] = entry.triangle;
}

StockShape::StockShape(const cadcam::vxTMesh<float>& mesh, const Lattice& lattice)
    : m_lattice(lattice), m_facets(GetClosedFacets(mesh))
{
    // Must come before FindRegions, which reads both lists.
    SortTriangles();
    FindRegions();
}

// Takes the triangles as they come: they must already close and face outwards. Their order gives
// the facet numbers.
StockShape::StockShape(std::span<const Corners> triangles, const Lattice& lattice)
    : m_lattice(lattice), m_facets(triangles.begin(), triangles.end())
{
    SortTriangles();
    FindRegions();
}

void StockShape::SortTriangles()
{
    const double band = CellDiagonal * m_lattice.GetCell();
    const double halfTile = (Lattice::TileSize - 1) / 2.0 * m_lattice.GetCell();
    std::vector<Lists::Entry> near;
    std::vector<Lists::Entry> columns;
    for (std::uint32_t i = 0; i < m_facets.size(); ++i)
    {
        const Facet& facet = m_facets[i];
        const Vector& normal = facet.GetNormal();
        // The farthest that a plane with this normal can be from the tile's centre and still come
        // within the band of its vertices. It is half a tile plus the band for a level facet, and
        // about 1.73 halves plus the band for one that is equally steep along all axes.
        const double reach = halfTile * (std::abs(normal.x) + std::abs(normal.y) + std::abs(normal.z)) + band;
        const auto [first, last] = m_lattice.FindTiles(GetBox(facet, band));
        ForEachIndex(first,
                     last,
                     [&](const Index& tile)
                     {
                         const Vector centre = m_lattice.GetTileCentre(tile);
                         // The box of a large slanting facet covers many tiles that its plane
                         // misses; this drops them.
                         if (std::abs(facet.GetHeight(centre)) <= reach)
                             near.push_back({static_cast<std::uint32_t>(m_lattice.GetNumber(tile)), i});
                     });
        // With z held at 0, a facet is listed once for each column, however many tiles it spans
        // upwards. It needs no test against the plane, since upright lines may meet it at any
        // height.
        ForEachIndex({first[0], first[1], 0},
                     {last[0], last[1], 0},
                     [&](const Index& tile) { columns.push_back({static_cast<std::uint32_t>(GetColumn(tile)), i}); });
    }
    m_near = Lists(m_lattice.GetTileCount(), near);
    // The number made from the counts lies beyond that of the last column: 3 by 2 tiles have
    // columns 0 to 5, but get 10 places, of which the others stay empty.
    m_columns = Lists(GetColumn(m_lattice.GetTileCounts()) + 1, columns);
}

std::span<const std::uint32_t> StockShape::GetNearFacets(const Index& tile) const noexcept
{
    return m_near.Get(m_lattice.GetNumber(tile));
}

void StockShape::FindRegions()
{
    m_regions.resize(m_lattice.GetTileCount());
    for (std::size_t number = 0; number < m_regions.size(); ++number)
    {
        const Index tile = m_lattice.GetTile(number);
        // With no facet near, the whole tile is on one side, and its centre answers for all of it.
        if (!m_near.Get(number).empty())
            m_regions[number] = Region::Surface;
        else
            m_regions[number] = CountAbove(tile, m_lattice.GetTileCentre(tile)) != 0 ? Region::Material : Region::Air;
    }
}

std::size_t StockShape::GetColumn(const Index& tile) const noexcept
{
    return static_cast<std::size_t>(tile[1] * m_lattice.GetTileCounts()[0] + tile[0]);
}

// Counts how often a line going up from the place leaves the material, less how often it enters.
// For a box from z 0 to 10, a place at 4 has only the top above it and gets 1; one at -1 has both
// and gets 0. A surface at exactly the height of the place isn't above it.
int StockShape::CountAbove(const Index& tile, const Vector& place) const
{
    // A line that slips through a crack between triangles leaves the material more or less often than it enters it. One
    // beside it doesn't.
    constexpr int mostTries = 20;
    int above = 0;
    for (int i = 0; i < mostTries; ++i)
    {
        // The first try is at the place itself, the later ones move aside by 0.0001 of a cell at a
        // time. If none balances, the count of the last one stands.
        const double step = 1e-4 * i * m_lattice.GetCell();
        int sum = 0;
        above = 0;
        for (const std::uint32_t triangle : m_columns.Get(GetColumn(tile)))
            if (const auto crossing = Cross(m_facets[triangle], place.x + step, place.y + step / 3))
            {
                sum += crossing->change;
                above += crossing->height > place.z ? crossing->change : 0;
            }
        // A line through closed surfaces enters as often as it leaves, so another sum shows a
        // crack.
        if (sum == 0)
            break;
    }
    return above;
}

StockShape::BlockRegions StockShape::GetBlockRegions(const Index& tile) const
{
    BlockRegions regions;
    regions.fill(Region::Air);
    const double cell = m_lattice.GetCell();
    const double half = (Block::Size - 1) / 2.0 * cell;
    const double band = Band * cell;
    const Vector firstCentre =
        m_lattice.GetPlace({tile[0] * Lattice::TileSize, tile[1] * Lattice::TileSize, tile[2] * Lattice::TileSize}) +
        half * Vector{1, 1, 1};
    const auto getCentre = [&](const Index& block)
    { return firstCentre + Block::Size * cell * Vector{double(block[0]), double(block[1]), double(block[2])}; };

    for (const std::uint32_t number : m_near.Get(m_lattice.GetNumber(tile)))
    {
        const Facet& facet = m_facets[number];
        const Vector& normal = facet.GetNormal();
        const double reach = half * (std::abs(normal.x) + std::abs(normal.y) + std::abs(normal.z)) + band;
        // Widened by half a block as well, because the range is one of block centres, not of
        // vertices.
        const auto [from, to] =
            FindRange(GetBox(facet, band + half), firstCentre, Block::Size * cell, Lattice::TileBlocks);
        const auto mark = [&](const Index& block)
        {
            if (std::abs(facet.GetHeight(getCentre(block))) <= reach)
                regions[Lattice::GetBlockNumber(block)] = Region::Surface;
        };
        ForEachIndex(from, to, mark);
    }

    // No surface passes between two blocks that it doesn't come near to.
    const auto findSide = [&](const Index& block)
    {
        Region& region = regions[Lattice::GetBlockNumber(block)];
        if (region == Region::Surface)
            return;
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            if (block[axis] == 0)
                continue;
            Index before = block;
            --before[axis];
            // The block before must be settled when it is read, so blocks have to be visited with
            // ascending indexes: an unsettled one still holds the Air of the fill. Copying saves a
            // count along the column for most blocks away from the surface.
            if (regions[Lattice::GetBlockNumber(before)] != Region::Surface)
            {
                region = regions[Lattice::GetBlockNumber(before)];
                return;
            }
        }
        region = CountAbove(tile, getCentre(block)) != 0 ? Region::Material : Region::Air;
    };
    constexpr int last = Lattice::TileBlocks - 1;
    ForEachIndex({0, 0, 0}, {last, last, last}, findSide);
    return regions;
}

void StockShape::Fill(const Index& tile, const Index& block, Block& filled) const
{
    // Gives distances without a sign, at most the band. Those outside the material are then
    // negated, so depths are positive inside.
    FindNearest(tile, GetOrigin(tile, block), filled);
    const std::uint64_t material = FindMaterial(tile, block);
    for (std::size_t i = 0; i < Block::VertexCount; ++i)
        if ((material >> i & 1) == 0)
            filled.depths[i] *= -1;
}

/// The place of its first vertex.
Vector StockShape::GetOrigin(const Index& tile, const Index& block) const noexcept
{
    const auto getVertex = [&](std::size_t axis) { return tile[axis] * Lattice::TileSize + block[axis] * Block::Size; };
    return m_lattice.GetPlace({getVertex(0), getVertex(1), getVertex(2)});
}

void StockShape::FindNearest(const Index& tile, const Vector& origin, Block& block) const
{
    const double cell = m_lattice.GetCell();
    const double band = Band * cell;
    const float limit = static_cast<float>(band);
    block.depths.fill(limit);
    block.causes.fill(NoCause);
    for (const std::uint32_t number : m_near.Get(m_lattice.GetNumber(tile)))
    {
        const Facet& facet = m_facets[number];
        const auto [from, to] = FindRange(GetBox(facet, band), origin, cell, Block::Size);
        const auto compare = [&](const Index& i)
        {
            const Vector place = GetPlace(origin, cell, i);
            // A facet is never nearer than its plane, so this cheap test spares the full distance.
            if (std::abs(facet.GetHeight(place)) > band)
                return;
            const std::size_t vertex = GetVertexNumber(i);
            const auto distance = static_cast<float>(facet.GetDistance(place));
            // On a tie the facet with the lowest number stays. A vertex with none nearer than the
            // band keeps the limit and NoCause.
            if (distance >= block.depths[vertex])
                return;
            block.depths[vertex] = distance;
            // The flag marks the cause as a facet of the stock; GetFacet strips it again.
            block.causes[vertex] = StockCause | number;
        };
        ForEachIndex(from, to, compare);
    }
}

/// Along each upright line, the surfaces above a vertex tell whether it lies inside.
std::uint64_t StockShape::FindMaterial(const Index& tile, const Index& block) const
{
    const Vector origin = GetOrigin(tile, block);
    const double cell = m_lattice.GetCell();
    const double width = (Block::Size - 1) * cell;
    // One entry more than there are vertices on a line, since a crossing may have from none to all
    // of them below it.
    std::array<std::array<int, Block::Size + 1>, Block::Size * Block::Size>
        changes{}; ///< by how many vertices lie below
    std::array<int, Block::Size * Block::Size> sums{};
    for (const std::uint32_t number : m_columns.Get(GetColumn(tile)))
    {
        const Facet& facet = m_facets[number];
        const cadcam::BoundingBox<Vector>& box = facet.GetBox();
        if (box.max.x < origin.x || box.min.x > origin.x + width || box.max.y < origin.y ||
            box.min.y > origin.y + width)
            continue;
        for (std::size_t line = 0; line < sums.size(); ++line)
        {
            const Vector foot = GetPlace(origin, cell, {int(line) % Block::Size, int(line) / Block::Size, 0});
            const auto crossing = Cross(facet, foot.x, foot.y);
            if (!crossing)
                continue;
            // With cells of 1 and a foot at 0, a crossing at 2.5 gives 3: vertices 0, 1 and 2 lie
            // below. One under the block gives 0, which the loop below never reads, but it still
            // counts in the sum.
            const double below = std::clamp(std::ceil((crossing->height - foot.z) / cell), 0.0, double(Block::Size));
            changes[line][static_cast<std::size_t>(below)] += crossing->change;
            sums[line] += crossing->change;
        }
    }

    std::uint64_t material = 0;
    for (std::size_t line = 0; line < sums.size(); ++line)
    {
        int above = 0;
        for (int z = Block::Size - 1; z >= 0; --z)
        {
            const Index vertex = {int(line) % Block::Size, int(line) / Block::Size, z};
            // Going down, each vertex adds the crossings between it and the next one up, so a
            // single pass serves the whole line.
            above += changes[line][static_cast<std::size_t>(z + 1)];
            // A line that doesn't balance has met a crack, so its vertices are counted one by one
            // with lines moved aside.
            const int count = sums[line] == 0 ? above : CountAbove(tile, GetPlace(origin, cell, vertex));
            material |= std::uint64_t{count != 0} << GetVertexNumber(vertex);
        }
    }
    return material;
}

}
