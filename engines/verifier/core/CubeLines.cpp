#include <engines/verifier/core/CubeLines.h>

#include <engines/verifier/core/parallel.h>

#include <algorithm>
#include <bit>
#include <cmath>

namespace verifier
{
namespace
{

constexpr std::size_t GetVertexInBlock(const Index& vertex) noexcept
{
    constexpr int last = Block::Size - 1;
    return static_cast<std::size_t>(((vertex[2] & last) * Block::Size + (vertex[1] & last)) * Block::Size +
                                    (vertex[0] & last));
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
constexpr std::uint64_t GetLine(std::uint64_t material, std::size_t axis) noexcept
{
    // A product moves each of the bits, which stand so far from each other, to the side of the next one.
    if (axis == 0)
        return material & 0b1111;
    if (axis == 1)
        return (material & 0x1111U) * 0x1248U >> 12 & 0b1111;
    return (material & 0x0001000100010001U) * 0x0001000200040008U >> 48 & 0b1111;
}
static_assert(GetLine(0x0000000000001010U, 1) == 0b1010 && GetLine(0x0001000000010000U, 2) == 0b1010);

} // namespace

/// Looks at one tile after the other. Edges lead to the first vertices of the next ones.
class CubeLines::Finder
{
public:
    Finder(const CubeLines& lines, const Field& field)
        : m_style(lines.m_style), m_field(field), m_lattice(m_field.GetLattice()), m_cubeSize(lines.m_cubeSize)
    {
        const auto add = [&](const Index& block)
        {
            const auto isOnLine = [&](int place) { return place % (m_cubeSize / Block::Size) == 0; };
            const auto onLines = std::ranges::count_if(block, isOnLine);
            const auto beyond = std::ranges::count(block, Lattice::TileBlocks);
            if (beyond == 0 ? onLines >= 2 : beyond == 1 && onLines == 3)
                m_blocks.push_back(block);
        };
        ForEachIndex({0, 0, 0}, {Lattice::TileBlocks, Lattice::TileBlocks, Lattice::TileBlocks}, add);
    }

    [[nodiscard]] Part Find(const Index& tile)
    {
        m_tile = tile;
        Part part;
        m_found = &part;
        for (std::size_t i = 0; i < m_parts.size(); ++i)
            BeginPart(i);
        const bool mayBeWhole = m_style.getLargestPiece(tile) == Lattice::TileSize && IsUncut(m_field, tile);
        if (const std::optional<UncutPlane>& plane = FindPlane(m_parts[0]); mayBeWhole && plane)
            part.onlyPoint = {cadcam::vxTPoint3d<float>(plane->point),
                              cadcam::vxTPoint3d<float>(m_field.GetShape().GetFacet(plane->facet).GetNormal())};
        if (!ReadMaterial())
            return part;
        const int last = Lattice::TileSize / m_cubeSize - 1;
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            Index lastLine = {last, last, last};
            lastLine[axis] = 0;
            const auto look = [&](const Index& line)
            { LookAlong(axis, {line[0] * m_cubeSize, line[1] * m_cubeSize, line[2] * m_cubeSize}); };
            ForEachIndex({0, 0, 0}, lastLine, look);
        }
        return part;
    }

private:
    static constexpr int BlocksAcross = Lattice::TileBlocks + 1; ///< with the first ones of the next tiles

    /// The tile, or the next one along an axis.
    struct Around
    {
        Index tile{};
        Region region{};
        const Tile* opened = nullptr;        ///< null for one that hasn't been cut
        std::optional<Field::Reader> reader; ///< when its blocks matter
        std::optional<UncutPlane> plane;     ///< that all of its surface was before
        bool isPlaneKnown = false;
    };

    void BeginPart(std::size_t number)
    {
        Around& part = m_parts[number];
        part.tile = m_tile;
        if (number > 0)
            ++part.tile[number - 1];
        const bool isThere = m_lattice.HasTile(part.tile); // the surface keeps away from the lattice's sides
        part.region = isThere ? m_field.GetRegion(m_lattice.GetNumber(part.tile)) : Region::Air;
        part.opened = isThere ? m_field.Find(m_lattice.GetNumber(part.tile)) : nullptr;
        part.reader.reset();
        part.isPlaneKnown = false;
    }

    /// @param place of a vertex or a block, of which so many are in a tile
    [[nodiscard]] static std::size_t GetPart(const Index& place, int count) noexcept
    {
        return place[0] == count ? 1 : place[1] == count ? 2 : place[2] == count ? 3 : 0;
    }

    [[nodiscard]] static std::size_t GetNumber(const Index& block) noexcept
    {
        return static_cast<std::size_t>((block[2] * BlocksAcross + block[1]) * BlocksAcross + block[0]);
    }

    [[nodiscard]] static Index GetBlock(const Index& vertex) noexcept
    {
        return {vertex[0] / Block::Size, vertex[1] / Block::Size, vertex[2] / Block::Size};
    }

    /// @returns false when the surface surely doesn't cross any edge, as in most tiles that lie beside one that was cut
    [[nodiscard]] bool ReadMaterial()
    {
        std::uint64_t any = 0;
        std::uint64_t all = ~std::uint64_t{0};
        for (const Index& block : m_blocks)
        {
            const std::uint64_t material = FindMaterial(block);
            m_material[GetNumber(block)] = material;
            any |= material;
            all &= material;
        }
        return any != 0 && all != ~std::uint64_t{0};
    }

    /// A bit for each vertex that lies in it.
    [[nodiscard]] std::uint64_t FindMaterial(const Index& block)
    {
        Around& part = m_parts[GetPart(block, Lattice::TileBlocks)];
        if (part.region != Region::Surface)
            return part.region == Region::Material ? ~std::uint64_t{0} : 0;
        const UncutPlane* const plane = FindPlaneIn(block);
        if (plane == nullptr)
            return GetReader(part).GetMaterial(GetPlaceInTile(block));

        const Facet& facet = m_field.GetShape().GetFacet(plane->facet);
        const double height =
            facet.GetHeight(GetPlace({block[0] * Block::Size, block[1] * Block::Size, block[2] * Block::Size}));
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
    void LookAlong(std::size_t axis, const Index& line)
    {
        std::uint64_t material = 0;
        Index block = GetBlock(line);
        for (block[axis] = 0; block[axis] < BlocksAcross; ++block[axis])
            material |= GetLine(m_material[GetNumber(block)], axis) << block[axis] * Block::Size;
        constexpr std::uint64_t edges = (std::uint64_t{1} << Lattice::TileSize) - 1;
        for (std::uint64_t crossed = (material ^ material >> 1) & edges; crossed != 0; crossed &= crossed - 1)
        {
            const int edge = std::countr_zero(crossed);
            Index vertex = line;
            vertex[axis] = edge;
            AddEdge(axis, vertex, (material >> edge & 1) != 0);
        }
    }

    /// Where and how it is crossed, as far as depths tell: nobody could see the difference.
    void AddEdge(std::size_t axis, const Index& first, bool isMaterial)
    {
        const auto coordinate = cadcam::Axes<Vector>[axis];
        const double cell = m_lattice.GetCell();
        Edge& edge = m_found->edges.emplace_back();
        edge.vertex =
            static_cast<std::uint16_t>((first[2] * Lattice::TileSize + first[1]) * Lattice::TileSize + first[0]);
        edge.axis = static_cast<std::uint8_t>(axis);
        edge.isMaterial = isMaterial;
        Index next = first;
        ++next[axis];
        if (const UncutPlane* const plane = FindPlaneIn(GetBlock(first));
            plane != nullptr && FindPlaneIn(GetBlock(next)) != nullptr)
        {
            const Facet& facet = m_field.GetShape().GetFacet(plane->facet);
            const double place = -facet.GetHeight(GetPlace(first)) / (cell * facet.GetNormal().*coordinate);
            edge.place = static_cast<float>(std::clamp(place, 0.0, 1.0));
            edge.look = {cadcam::vxTPoint3d<float>(facet.GetNormal()), StockCause | plane->facet};
            return;
        }

        std::array<Block, 2> blocks;
        const auto read = [&](const Index& vertex, Block& block)
        { GetReader(m_parts[GetPart(vertex, Lattice::TileSize)]).Read(GetPlaceInTile(GetBlock(vertex)), block); };
        read(first, blocks[0]);
        const bool isInNextBlock = next[axis] % Block::Size == 0;
        if (isInNextBlock)
            read(next, blocks[1]);
        const std::array<const Block*, 2> ends = {&blocks[0], &blocks[isInNextBlock ? 1 : 0]};
        const std::array<std::size_t, 2> vertices = {GetVertexInBlock(first), GetVertexInBlock(next)};
        const std::array<float, 2> depths = {ends[0]->depths[vertices[0]], ends[1]->depths[vertices[1]]};
        const std::size_t nearer = std::abs(depths[0]) < std::abs(depths[1]) ? 0 : 1;
        // Light shows what lies below the ridges that a mill leaves, as long as the surface faces nearly one way: the
        // mean of slopes in different directions is shorter than they are.
        constexpr double oneWay = 0.95;
        Vector slope = GetMeanSlope(ends[nearer]->depths, m_field.GetBand());
        if (GetLength(slope) < oneWay * cell)
        {
            slope.*coordinate = depths[1] - depths[0];
            for (const std::size_t across : {(axis + 1) % 3, (axis + 2) % 3}) // the next ones are in the block, too
                slope.*cadcam::Axes<Vector>[across] =
                    ends[nearer]->depths[vertices[nearer] + (std::size_t{1} << 2 * across)] - depths[nearer];
        }
        edge.place = depths[0] / (depths[0] - depths[1]);

        const std::size_t inMaterial = depths[0] > 0 ? 0 : 1;
        const auto getCause = [&](std::size_t end) { return ends[end]->causes[vertices[end]]; };
        edge.look = {cadcam::vxTPoint3d<float>(-1 / std::max(GetLength(slope), 1e-12) * slope),
                     getCause(inMaterial) != NoCause ? getCause(inMaterial) : getCause(1 - inMaterial)};
    }

    /// When the block is as it was before anything was cut, and all of the surface in its tile was a plane.
    [[nodiscard]] const UncutPlane* FindPlaneIn(const Index& block)
    {
        Around& part = m_parts[GetPart(block, Lattice::TileBlocks)];
        if (part.opened != nullptr && !part.opened->IsUncut(GetPlaceInTile(block)))
            return nullptr;
        const std::optional<UncutPlane>& plane = FindPlane(part);
        return plane ? &*plane : nullptr;
    }

    [[nodiscard]] const std::optional<UncutPlane>& FindPlane(Around& part)
    {
        if (!std::exchange(part.isPlaneKnown, true))
            part.plane = FindFormerPlane(m_field, part.tile);
        return part.plane;
    }

    [[nodiscard]] const Field::Reader& GetReader(Around& part) const
    {
        return part.reader ? *part.reader : part.reader.emplace(m_field, part.tile);
    }

    /// @param block counted from the first one of the tile
    [[nodiscard]] static Index GetPlaceInTile(const Index& block) noexcept
    {
        constexpr int last = Lattice::TileBlocks - 1;
        return {block[0] & last, block[1] & last, block[2] & last};
    }

    /// Of a vertex, counted from the first one of the tile.
    [[nodiscard]] Vector GetPlace(const Index& vertex) const noexcept
    {
        return m_lattice.GetPlace({m_tile[0] * Lattice::TileSize + vertex[0],
                                   m_tile[1] * Lattice::TileSize + vertex[1],
                                   m_tile[2] * Lattice::TileSize + vertex[2]});
    }

    const SurfaceStyle& m_style;
    const Field& m_field;
    const Lattice& m_lattice;
    int m_cubeSize;
    std::vector<Index> m_blocks; ///< on lines between cubes
    Index m_tile{};
    Part* m_found = nullptr;
    std::array<Around, 4> m_parts; ///< the tile first
    std::array<std::uint64_t, std::size_t{BlocksAcross} * BlocksAcross * BlocksAcross>
        m_material{}; ///< of these blocks
};

CubeLines::CubeLines(const Lattice& lattice, SurfaceStyle style, int cubeSize)
    : m_lattice(lattice), m_style(std::move(style)), m_cubeSize(cubeSize), m_entries(lattice.GetTileCount())
{
}

void CubeLines::Update(const Stock& stock, std::span<const std::size_t> tiles)
{
    const Field& field = stock.GetField();
    const auto makeWorker = [&]
    {
        return [&, finder = Finder(*this, field)](std::size_t i) mutable
        {
            const Index tile = m_lattice.GetTile(tiles[i]);
            Entry& entry = m_entries[tiles[i]];
            if (entry.isKnown && FindLastChange(field, tile) <= entry.change)
                return;
            entry.isKnown = false;
            entry.part.reset();
            if (MayHaveSurface(field, tile))
                if (Part part = finder.Find(tile); !part.edges.empty() || part.onlyPoint)
                    entry.part = std::make_unique<const Part>(std::move(part));
            entry.change = stock.GetChangeCount();
            entry.isKnown = true;
        };
    };
    ForEachInParallel(tiles.size(), stock.GetThreadCount(), makeWorker);
}

}
