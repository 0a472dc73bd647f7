/*
 * Turns the depths and causes kept for one tile of a lattice into a surface of crossed cells,
 * crossings on their first edges and points. Work reads the tile and the rims of the next ones
 * into Surroundings; AddCells then makes one Vertex for each loop of a crossed cell, and Join
 * gives flat groups of vertices a common point. Build skips all that where a single plane of the
 * uncut stock passes through. Work uses its lists again for the next tile, so a TileSurface places
 * the result in memory taken from stores. The free functions answer questions about a tile without
 * building its surface.
 */
#include <engines/verifier/core/TileSurface.h>

#include <engines/collision/core/lanes.h>
#include <engines/verifier/core/CrossingFinder.h>
#include <engines/verifier/core/cellloops.h>
#include <engines/verifier/core/depthfit.h>

#include <algorithm>
#include <bit>
#include <numeric>

namespace verifier
{
namespace
{

/// In cells: how far a surface may run from a plane and still be as good as plane.
constexpr double Flatness = 0.02;

constexpr int CellsAcross = Lattice::TileSize;
// A row of vertices is kept in one 64-bit mask, so this must not exceed 64.
constexpr int Side = CellsAcross + 1; ///< with the first vertices of the next tiles

// Counts x fastest, then y, then z. The number is a plain sum over the axes, so the number of a
// cell plus that of a corner's offset is the number of the corner; GetCorners and GetCrossing
// build on that.
constexpr std::size_t GetNumber(const Index& vertex) noexcept
{
    return static_cast<std::size_t>((vertex[2] * Side + vertex[1]) * Side + vertex[0]);
}

// Differs from GetNumber for the same index, as there is no extra row: {0, 1, 0} is CellsAcross
// here and Side there. IsOnLowerSide takes this number apart again.
constexpr std::size_t GetCellNumber(const Index& cell) noexcept
{
    return static_cast<std::size_t>((cell[2] * CellsAcross + cell[1]) * CellsAcross + cell[0]);
}

// Bit 0 of the corner steps along x, bit 1 along y and bit 2 along z: corner 5 of cell {2, 3, 4}
// is {3, 3, 5}. AddLine sets the bits of the material in the same order.
constexpr Index GetCorner(const Index& cell, std::size_t corner) noexcept
{
    return {cell[0] + static_cast<int>(corner & 1),
            cell[1] + static_cast<int>(corner >> 1 & 1),
            cell[2] + static_cast<int>(corner >> 2)};
}

/// The vertices at all corners of a tile's cells.
class Surroundings
{
public:
    // The number of the first vertex past the last layer is the count of all vertices, Side cubed.
    Surroundings() : m_depths(GetNumber({0, 0, Side})), m_causes(m_depths.size()) {}

    void Read(const Field& field, const Index& tile)
    {
        // The masks have to be emptied for each tile, because the parts only add bits and leave
        // out blocks without material.
        for (std::array<std::uint64_t, Side>& layer : m_lines)
            layer.fill(0);
        ForEachIndex({0, 0, 0}, {1, 1, 1}, [&](const Index& shift) { ReadPart(field, tile, shift); });
    }

    [[nodiscard]] float GetDepth(const Index& vertex) const noexcept { return m_depths[GetNumber(vertex)]; }
    [[nodiscard]] std::uint32_t GetCause(const Index& vertex) const noexcept { return m_causes[GetNumber(vertex)]; }

    /// At the corners of a cell, in their order.
    template <class T>
    using Corners = std::array<T, 8>;
    [[nodiscard]] Corners<float> GetDepths(const Index& cell) const noexcept { return GetCorners(m_depths, cell); }
    [[nodiscard]] Corners<std::uint32_t> GetCauses(const Index& cell) const noexcept
    {
        return GetCorners(m_causes, cell);
    }

    /// A bit for each vertex along x that lies in the material.
    [[nodiscard]] std::uint64_t GetLine(std::size_t y, std::size_t z) const noexcept { return m_lines[z][y]; }

private:
    template <class T>
    [[nodiscard]] static Corners<T> GetCorners(const std::vector<T>& all, const Index& cell) noexcept
    {
        // Steps to the next row and to the next layer, so that all eight corners are found from
        // one address. The cell must be one of the tile, or the far corners would be past the end.
        constexpr std::size_t y = GetNumber({0, 1, 0});
        constexpr std::size_t z = GetNumber({0, 0, 1});
        const T* const first = &all[GetNumber(cell)];
        return {first[0], first[1], first[y], first[y + 1], first[z], first[z + 1], first[z + y], first[z + y + 1]};
    }

    /// @param shift 1 along the axes in which the next tile begins there
    void ReadPart(const Field& field, const Index& tile, const Index& shift)
    {
        const Index from = {tile[0] + shift[0], tile[1] + shift[1], tile[2] + shift[2]};
        // The masks stay empty for such a part, so it counts as air.
        if (!field.GetLattice().HasTile(from))
            return; // nobody looks there: the surface keeps away from the sides of the lattice
        const Field::Reader reader(field, from);
        // The tile itself gives all its blocks. Of a next tile only the first block is wanted
        // along each axis with a shift, since one layer of its vertices is enough.
        const auto getLast = [&](std::size_t axis) { return shift[axis] == 0 ? Lattice::TileBlocks - 1 : 0; };
        const auto read = [&](const Index& place)
        {
            const Index corner = {place[0] * Block::Size + shift[0] * CellsAcross,
                                  place[1] * Block::Size + shift[1] * CellsAcross,
                                  place[2] * Block::Size + shift[2] * CellsAcross};
            const Region region = reader.GetRegion(place);
            // All places start as Surface, so whatever region comes first, its block is read in
            // full. Only later may a place be skipped because its region is the same.
            const Region before = std::exchange(m_regions[GetBlockNumber(corner)], region);
            // Where the region is the same and no surface passes, the old depths and causes still
            // stand. Just the masks, which Read has emptied, need their bits again, and only for
            // material.
            if (region == Region::Surface || region != before)
            {
                Block block;
                reader.Read(place, block);
                Copy(block, corner);
            }
            else if (region == Region::Material)
                MarkMaterial(corner);
        };
        ForEachIndex({0, 0, 0}, {getLast(0), getLast(1), getLast(2)}, read);
    }

    static constexpr int BlocksAcross = Lattice::TileBlocks + 1;

    [[nodiscard]] static constexpr std::size_t GetBlockNumber(const Index& corner) noexcept
    {
        return static_cast<std::size_t>((corner[2] / Block::Size * BlocksAcross + corner[1] / Block::Size) *
                                            BlocksAcross +
                                        corner[0] / Block::Size);
    }

    /// How many vertices of the block are wanted along the axis.
    [[nodiscard]] static int GetCount(const Index& corner, std::size_t axis) noexcept
    {
        // This is Block::Size inside the tile and 1 for the blocks that begin at CellsAcross.
        return std::min(Block::Size, Side - corner[axis]);
    }

    /// All of a block whose depths and causes are there.
    void MarkMaterial(const Index& corner)
    {
        // For a block of 4 at corner 8 this gives 0b1111 << 8. At CellsAcross, where one vertex is
        // wanted, it is a single bit.
        const std::uint64_t line = ((std::uint64_t{1} << GetCount(corner, 0)) - 1) << corner[0];
        for (int z = 0; z < GetCount(corner, 2); ++z)
            for (int y = 0; y < GetCount(corner, 1); ++y)
                m_lines[static_cast<std::size_t>(corner[2] + z)][static_cast<std::size_t>(corner[1] + y)] |= line;
    }

    void Copy(const Block& block, const Index& corner)
    {
        // One Load takes a whole row of the block, which works only while both are equally wide.
        static_assert(Block::Size == collision::LaneCount<collision::FourFloats>);
        const auto getCount = [&](std::size_t axis) { return GetCount(corner, axis); };
        for (int z = 0; z < getCount(2); ++z)
            for (int y = 0; y < getCount(1); ++y)
            {
                const float* const depths =
                    &block.depths[static_cast<std::size_t>((z * Block::Size + y) * Block::Size)];
                const std::uint32_t* const causes =
                    &block.causes[static_cast<std::size_t>((z * Block::Size + y) * Block::Size)];
                const std::size_t to = GetNumber({corner[0], corner[1] + y, corner[2] + z});
                // A depth above 0 is material, and 0 itself is air. AddSmoothCell and FindCrossing
                // must draw the line at the same place, or their crossings wouldn't fit the
                // material bits of the cell.
                std::uint64_t line = collision::GetBits(collision::Load<collision::FourFloats>(depths) > 0.0F);
                if (getCount(0) == Block::Size)
                {
                    std::copy_n(depths, Block::Size, &m_depths[to]);
                    std::copy_n(causes, Block::Size, &m_causes[to]);
                }
                else
                {
                    // Here the count is 1, for the first vertex of the tile next along x. The
                    // other bits of the row have to go, as they would stand for vertices beyond
                    // Side.
                    m_depths[to] = *depths;
                    m_causes[to] = *causes;
                    line &= 1;
                }
                m_lines[static_cast<std::size_t>(corner[2] + z)][static_cast<std::size_t>(corner[1] + y)] |=
                    line << corner[0];
            }
    }

    std::vector<float> m_depths;
    std::vector<std::uint32_t> m_causes;
    // Found by z, then y; bit x belongs to the vertex at x.
    std::array<std::array<std::uint64_t, Side>, Side> m_lines{};

    /// What was read last: most blocks hold the same as in the tile before, which needn't be written again.
    std::vector<Region> m_regions = std::vector(GetBlockNumber({0, 0, Side + Block::Size - 1}), Region::Surface);
};

/// What is known about edges of the lattice around a tile.
class KnownCrossings
{
public:
    // Three edges start at each vertex, one along each axis.
    KnownCrossings() : m_places(3 * GetNumber({0, 0, Side})) {}

    void Clear()
    {
        // Only the places in use are reset, which costs far less than wiping all of them for each
        // tile. The list of edges must therefore be cleared after this loop.
        for (const std::uint32_t edge : m_edges)
            m_places[edge] = 0;
        m_edges.clear();
        m_crossings.clear();
    }

    /// @param find makes a crossing that isn't known yet
    const Crossing& Get(std::size_t edge, const auto& find)
    {
        if (m_places[edge] == 0)
        {
            m_crossings.push_back(find());
            m_edges.push_back(static_cast<std::uint32_t>(edge));
            // The size is taken after the crossing was added, so the first one gets 1 and 0 stays
            // free.
            m_places[edge] = static_cast<std::uint32_t>(m_crossings.size());
        }
        // The reference holds until the next crossing is added, since the list may move then.
        // AddCell copies the crossing before it asks for another one.
        return m_crossings[m_places[edge] - 1];
    }

private:
    std::vector<std::uint32_t> m_places; ///< from 1 on; 0 for edges that nobody has asked for
    std::vector<std::uint32_t> m_edges;
    std::vector<Crossing> m_crossings;
};

// FindMiddle refuses this value even when all vertices have it, so nothing is joined where labels
// meet.
constexpr std::uint32_t MixedLabels = ~std::uint32_t{0};

// There is one for each loop of a cell, in the order of the cells, which TellCellsTheirPoints
// counts on. Where nobody sets the label, it is 0 for all and keeps no vertices apart.
struct Vertex
{
    FittedVertex fitted;
    std::uint32_t cause;
    Index cell;
    std::uint32_t label = 0; ///< of all that meets there, or MixedLabels
};

} // namespace

// Refers to the stock and its lattice, which must outlive it.
class TileSurfaceBuilder::Work
{
public:
    Work(const Stock& stock, const SurfaceStyle& style)
        : m_stock(stock),
          m_lattice(stock.GetField().GetLattice()),
          m_style(style),
          m_flatness(std::max(style.tolerance, Flatness * m_lattice.GetCell())),
          m_cellsPerUnit(static_cast<float>(1 / m_lattice.GetCell()))
    {
    }

    // Returns a reference to m_surface, which the next call of Build or FindPoints overwrites.
    const GrowingSurface& Build(const Index& tile)
    {
        m_tile = tile;
        // Must be known before BuildUncut, which makes one piece of the whole tile and so needs
        // leave for that size.
        m_largestPiece = m_style.getLargestPiece ? m_style.getLargestPiece(tile) : CellsAcross;
        if (std::optional<GrowingSurface> uncut = BuildUncut())
            return m_surface = std::move(*uncut);
        FindVertices();

        m_points.resize(m_vertices.size());
        for (std::vector<std::uint32_t>& order : m_orders)
            order.resize(m_vertices.size());
        // Join begins at depth 0 and reads the first list. The second one only needs its size, as
        // Join fills it before reading it.
        std::iota(m_orders[0].begin(), m_orders[0].end(), 0U);
        Join({0, m_vertices.size()}, {0, 0, 0}, CellsAcross, 0);
        if (m_surface.IsFlat())
            DropInside();
        else
            TellCellsTheirPoints();
        return m_surface;
    }

    // Gives one point for each vertex, before any are joined. It fills m_surface anew as well, so
    // what Build returned before is lost.
    std::vector<SurfacePoint> FindPoints(const Index& tile)
    {
        m_tile = tile;
        FindVertices();
        std::vector<SurfacePoint> points;
        points.reserve(m_vertices.size());
        for (const Vertex& vertex : m_vertices)
            points.push_back({vertex.fitted.place, vertex.cause});
        return points;
    }

private:
    void FindVertices()
    {
        // AddCells needs the finder, the surroundings and an empty store of crossings for this
        // very tile, so all of that comes before it. Crossings left from another tile would be
        // taken for those of this one, because edges are numbered within the tile.
        m_finder.emplace(m_stock, m_tile);
        m_surroundings.Read(m_stock.GetField(), m_tile);
        m_known.Clear();
        m_vertices.clear();
        m_surface.cells.clear();
        m_surface.crossings.clear();
        m_surface.lines.clear();
        m_surface.vertices.clear();
        m_surface.points.clear();
        m_surface.normals.clear();
        m_surface.looks.clear();
        AddCells();
    }

    // Walks cells and vertices side by side, which works because AddCell and AddSmoothCell add
    // both in the same order, with as many vertices as the cell has loops.
    void TellCellsTheirPoints()
    {
        std::size_t vertex = 0;
        for (SurfaceCell& cell : m_surface.cells)
        {
            const std::size_t count = GetCellLoops(cell.material).count;
            const auto points = std::span(m_points).subspan(vertex, count);
            vertex += count;
            // A cell with one loop holds the number of its point. One with more holds the place in
            // m_surface.vertices where its points begin, so this must be read before they are
            // added: with 6 entries there, a cell of two loops gets 6 and fills 6 and 7. Only the
            // remainder by MostVertices is kept.
            cell.vertex = (count == 1 ? points.front() : m_surface.vertices.size()) % SurfaceCell::MostVertices;
            if (count > 1)
                m_surface.vertices.insert(m_surface.vertices.end(), points.begin(), points.end());
        }
    }

    /// Of a flat surface.
    void DropInside()
    {
        std::size_t kept = 0; // crossings
        std::size_t crossing = 0;
        // Moves the kept crossings forward while it decides about the cells. The counters are
        // taken by reference, so copies of the predicate share them, and the cells must be visited
        // from first to last for the crossings to match.
        const auto isInside = [&](const SurfaceCell& cell)
        {
            const bool isKept = IsOnLowerSide(cell.number);
            for (std::size_t i = CountFirstCrossings(cell.material); i > 0; --i, ++crossing)
            {
                // The loop still runs for a dropped cell, so that its crossings are passed over.
                if (!isKept)
                    continue;
                m_surface.crossings[kept] = m_surface.crossings[crossing];
                if (IsForPicture())
                    m_surface.looks[kept] = m_surface.looks[crossing];
                ++kept;
            }
            return !isKept;
        };
        m_surface.cells.erase(std::remove_if(m_surface.cells.begin(), m_surface.cells.end(), isInside),
                              m_surface.cells.end());
        m_surface.crossings.resize(kept);
        m_surface.looks.resize(IsForPicture() ? kept : 0);
        // These are places in the list of cells, which have just changed.
        m_surface.lines.clear();
    }

    [[nodiscard]] bool IsForPicture() const noexcept { return m_style.labels != nullptr; }

    // Splits the number from GetCellNumber into x, y and z and looks for a 0 among them.
    static constexpr bool IsOnLowerSide(int cell) noexcept
    {
        return cell % CellsAcross == 0 || cell / CellsAcross % CellsAcross == 0 ||
               cell / CellsAcross / CellsAcross == 0;
    }

    /// Where a single plane of the uncut stock passes through the tile, there is no need to look at vertices.
    /// @returns nothing where that isn't so
    [[nodiscard]] std::optional<GrowingSurface> BuildUncut() const
    {
        const Field& field = m_stock.GetField();
        // A tile that was cut, or that may not be one piece, has to go the long way.
        if (m_largestPiece != CellsAcross || !IsUncut(field, m_tile))
            return {};

        // Without a facet nearby there is no surface here. An empty one is returned, unlike the
        // nothing that sends Build on to look at vertices.
        if (field.GetShape().GetNearFacets(m_tile).empty())
            return GrowingSurface();
        const std::optional<UncutPlane> plane = FindUncutPlane(field, m_tile);
        return plane ? std::optional(BuildPlane(*plane)) : std::nullopt;
    }

    // Makes one point for the whole tile and only the cells on its lower sides, the same ones that
    // DropInside leaves.
    [[nodiscard]] GrowingSurface BuildPlane(const UncutPlane& uncut) const
    {
        const Facet& plane = m_stock.GetField().GetShape().GetFacet(uncut.facet);
        const double cell = m_lattice.GetCell();
        GrowingSurface surface;
        surface.points.push_back(cadcam::vxTPoint3d<float>(uncut.point));
        if (IsForPicture())
            surface.normals.emplace_back(plane.GetNormal());
        const auto add = [&](const Index& index)
        {
            const double height = plane.GetHeight(GetPlace(index));
            // Below the plane is material, since the normal points into the air.
            SurfaceCell entry(GetCellNumber(index), height < 0);
            for (std::size_t axis = 0; axis < 3; ++axis)
            {
                // The height changes evenly along an axis, so the other end of the edge needs no
                // lookup of its own.
                const double next = height + cell * plane.GetNormal().*cadcam::Axes<Vector>[axis];
                // The neighbours along x, y and z are corners 1, 2 and 4, hence the shift by 1 <<
                // axis.
                entry.material |= static_cast<std::uint8_t>((next < 0) << (1U << axis));
                // The place on the edge is kept in steps of 1/255 from the first corner: heights
                // of -0.25 and 0.75 give 255 * 0.25 = 63.75, stored as 63. The signs differ, so
                // the divisor isn't 0.
                if ((next < 0) != (height < 0))
                    surface.crossings.push_back(static_cast<std::uint8_t>(255 * height / (height - next)));
            }
            // All four corners looked at are on one side: none in the material, or corners 0, 1, 2
            // and 4 together. No crossing was added then, so leaving out the cell keeps the lists
            // in step.
            if (entry.material == 0 || entry.material == 0b10111)
                return;
            surface.cells.push_back(entry); // whose first corner is unlike one of the others
            if (IsForPicture())
                surface.looks.insert(surface.looks.end(),
                                     CountFirstCrossings(entry.material),
                                     {cadcam::vxTPoint3d<float>(plane.GetNormal()), StockCause | uncut.facet});
        };
        const Vector& normal = plane.GetNormal();
        // The most by which the height can change within one cell, from corner to opposite corner,
        // with a little room for rounding.
        const double reach = (std::abs(normal.x) + std::abs(normal.y) + std::abs(normal.z)) * cell * (1 + 1e-6);
        for (int z = 0; z < CellsAcross; ++z)
            for (int y = 0; y < CellsAcross; ++y)
            {
                const int last = y == 0 || z == 0 ? CellsAcross - 1 : 0; // on the lower sides
                // Along the row the height changes by another last * |normal.x| * cell at most. A
                // row whose first corner is farther away than both together can't be crossed.
                if (std::abs(plane.GetHeight(GetPlace({0, y, z}))) <= reach + last * std::abs(normal.x) * cell)
                    ForEachIndex({0, y, z}, {last, y, z}, add);
            }
        return surface;
    }

    void AddCells()
    {
        m_surface.lines.reserve(GrowingSurface::LineCount + 1);
        for (std::size_t z = 0; z < CellsAcross; ++z)
            for (std::size_t y = 0; y < CellsAcross; ++y)
            {
                const std::size_t first = m_surface.cells.size();
                AddLine(static_cast<int>(y),
                        static_cast<int>(z),
                        {m_surroundings.GetLine(y, z),
                         m_surroundings.GetLine(y + 1, z),
                         m_surroundings.GetLine(y, z + 1),
                         m_surroundings.GetLine(y + 1, z + 1)});
                // Rows before the first crossed one get no entry. If five rows have 0, 2, 0, 3 and
                // 0 cells, the list becomes 0, 2, 2, 5 here and ends as 0, 2, 2, 5 after the loop
                // below has dropped the last 5 and the end was added.
                if (!m_surface.cells.empty())
                    m_surface.lines.push_back(static_cast<std::uint16_t>(first));
            }
        while (!m_surface.lines.empty() && m_surface.lines.back() == m_surface.cells.size())
            m_surface.lines.pop_back();
        // The end of the last row, so that each row runs from its entry to the next one. Without
        // any cells this 0 is the only entry.
        m_surface.lines.push_back(static_cast<std::uint16_t>(m_surface.cells.size()));
    }

    void AddLine(int y, int z, const std::array<std::uint64_t, 4>& lines)
    {
        // Leaves out the last vertex of the row, at which no cell of this tile begins.
        constexpr std::uint64_t cells = (std::uint64_t{1} << CellsAcross) - 1;
        std::uint64_t any = 0;
        std::uint64_t all = ~std::uint64_t{0};
        for (const std::uint64_t line : lines)
        {
            // Bit x stands for the cell between vertices x and x + 1. It is set in any if one of
            // its corners is material, and in all if every one is; the surface crosses the cells
            // that are in the first but not in the second.
            any |= line | line >> 1;
            all &= line & line >> 1;
        }
        // Takes the lowest bit each time, so the cells come in order of x.
        for (std::uint64_t crossed = any & ~all & cells; crossed != 0; crossed &= crossed - 1)
        {
            const int x = std::countr_zero(crossed);
            unsigned material = 0;
            // Each line gives two corners. If only the first line has material, at vertices 1 and
            // 2, then cells 0, 1 and 2 get 0b10, 0b11 and 0b01.
            for (std::size_t i = 0; i < lines.size(); ++i)
                material |= static_cast<unsigned>(lines[i] >> x & 3) << 2 * i;
            AddCell({x, y, z}, static_cast<std::uint8_t>(material));
        }
    }

    void AddCell(const Index& cell, std::uint8_t material)
    {
        // AddSmoothCell adds nothing before it is sure, so the cell can be begun afresh after a
        // refusal.
        if (m_style.isFromDepths && AddSmoothCell(cell, material))
            return;
        const CellLoops& loops = GetCellLoops(material);
        std::array<std::size_t, 4> counts{};
        for (unsigned left = loops.crossedEdges; left != 0; left &= left - 1)
        {
            const auto edge = static_cast<std::size_t>(std::countr_zero(left));
            const Crossing& crossing = GetCrossing(cell, edge);
            const std::size_t loop = loops.loopOfEdge[edge];
            m_crossings[loop][counts[loop]++] = crossing;
            // Edges 0, 4 and 8 are the first ones along x, y and z. Each cell stores just these,
            // in this order, as the other edges are first ones of its neighbours.
            if (edge % 4 == 0)
            {
                if (IsForPicture())
                    m_surface.looks.push_back({cadcam::vxTPoint3d<float>(crossing.normal), crossing.cause});
                const auto coordinate = cadcam::Axes<Vector>[edge / 4];
                const double part = (crossing.place - GetPlace(cell)).*coordinate / m_lattice.GetCell();
                // Clamped because the cast is only defined for what fits into the byte, and
                // rounding may carry a crossing past an end of the edge.
                m_surface.crossings.push_back(static_cast<std::uint8_t>(std::clamp(part * 255, 0.0, 255.0)));
            }
        }
        const double half = m_lattice.GetCell() / 2;
        const Vector middle = GetPlace(cell) + half * Vector{1, 1, 1};
        for (std::size_t loop = 0; loop < loops.count; ++loop)
        {
            const std::span<const Crossing> crossings = std::span(m_crossings[loop]).first(counts[loop]);
            m_vertices.push_back({FitVertex(crossings, middle, half), crossings.front().cause, cell});
            if (IsForPicture())
                SetLook(m_vertices.back(), crossings);
        }
        m_surface.cells.emplace_back(GetCellNumber(cell), material);
    }

    /// @returns false for one in which an edge passes, or in which labels meet
    bool AddSmoothCell(const Index& cell, std::uint8_t material)
    {
        if (GetCellLoops(material).count != 1)
            return false;
        Surroundings::Corners<float> depths = m_surroundings.GetDepths(cell);
        // Measured in cells, so that the fit works alike for all lattices.
        for (float& depth : depths)
            depth *= m_cellsPerUnit;
        const std::optional<DepthFit> fit = FitToDepths(depths, static_cast<float>(m_style.smoothCosine));
        if (!fit)
            return false;
        const Surroundings::Corners<std::uint32_t> causes = m_surroundings.GetCauses(cell);
        const std::optional<std::uint32_t> label = FindLabel(causes);
        // There is also no label when none of the corners has a cause, so past this point at least
        // one has.
        if (!label)
            return false;

        const auto getCause = [&](std::size_t first, std::size_t next)
        {
            // The cause at the end in the material goes first. If it has none, the one at the
            // other end is taken, whose number is what remains of the sum.
            const std::size_t inMaterial = depths[first] > 0 ? first : next;
            return causes[inMaterial] != NoCause ? causes[inMaterial] : causes[first + next - inMaterial];
        };
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            const std::size_t next = std::size_t{1} << axis;
            if ((depths[0] > 0) == (depths[next] > 0))
                continue;
            // With depths of 0.25 and -0.75 this is 255 * 0.25 = 63. One depth is above 0 and the
            // other isn't, so the divisor can't be 0.
            m_surface.crossings.push_back(static_cast<std::uint8_t>(255 * depths[0] / (depths[0] - depths[next])));
            m_surface.looks.push_back({fit->normal, getCause(0, next)});
        }
        const Vector place = GetPlace(cell) + m_lattice.GetCell() * Vector(fit->place);
        // Always finds one, because FindLabel has returned a label.
        const auto cause = std::ranges::find_if(causes, [](std::uint32_t one) { return one != NoCause; });
        m_vertices.push_back({{place, Vector(fit->normal), false, true}, *cause, cell, *label});
        m_surface.cells.emplace_back(GetCellNumber(cell), material);
        return true;
    }

    /// Of all causes.
    /// @returns nothing when they have different ones
    [[nodiscard]] std::optional<std::uint32_t> FindLabel(std::span<const std::uint32_t> causes) const
    {
        std::optional<std::uint32_t> label;
        std::uint32_t last = NoCause; // neighbours mostly have the same
        for (const std::uint32_t cause : causes)
        {
            if (cause == last || cause == NoCause)
                continue;
            const std::uint32_t next = m_style.GetLabel(cause);
            // The first label is compared with itself and passes; any later one has to equal it.
            if (label.value_or(next) != next)
                return {};
            label = next;
            last = cause;
        }
        return label;
    }

    void SetLook(Vertex& vertex, std::span<const Crossing> crossings) const
    {
        vertex.label = m_style.GetLabel(crossings.front().cause);
        for (const Crossing& crossing : crossings)
        {
            if (m_style.GetLabel(crossing.cause) != vertex.label)
                vertex.label = MixedLabels;
            // A single crossing whose normal turns too far from that of the vertex takes away the
            // smoothness, and below the flatness with it. FindMiddle then won't join the vertex.
            vertex.fitted.isSmooth &= Dot(crossing.normal, vertex.fitted.normal) >= m_style.smoothCosine;
        }
        vertex.fitted.isFlat &= vertex.fitted.isSmooth;
    }

    /// Each edge belongs to four cells, most of them in this tile.
    const Crossing& GetCrossing(const Index& cell, std::size_t edge)
    {
        // Three numbers for each vertex, one per axis. The y edge at vertex {1, 0, 0} is 3 * 1 + 1
        // = 4, whether cell {1, 0, 0} asks for it as its first one or cell {0, 0, 0} as one at
        // corner 1. So it is found once for both.
        constexpr auto places = []
        {
            std::array<std::size_t, CellEdges> edges{}; // seen from the first one of the cell
            for (std::size_t i = 0; i < CellEdges; ++i)
                edges[i] = 3 * GetNumber(GetCorner({0, 0, 0}, GetEdgeCorners(i).front())) + i / 4;
            return edges;
        }();
        return m_known.Get(3 * GetNumber(cell) + places[edge], [&] { return FindCrossing(cell, edge); });
    }

    Crossing FindCrossing(const Index& cell, std::size_t edge)
    {
        const std::size_t axis = edge / 4;
        const Index first = GetCorner(cell, GetEdgeCorners(edge).front());
        const Index last = GetCorner(cell, GetEdgeCorners(edge).back());
        const bool isFirstMaterial = m_surroundings.GetDepth(first) > 0;
        const Index& material = isFirstMaterial ? first : last;
        const Index& air = isFirstMaterial ? last : first;

        // A move that comes nearest to neither end may still be the first to cross the edge. Then it comes nearest to
        // one of the vertices beside it.
        std::array<std::uint32_t, 8> others{};
        // Two ends, two axes across and two steps make at most 8, which is the room in others.
        std::size_t count = 0;
        const std::uint32_t materialCause = m_surroundings.GetCause(material);
        const std::uint32_t airCause = m_surroundings.GetCause(air);
        for (const Index& end : {material, air})
            for (const std::size_t across : {(axis + 1) % 3, (axis + 2) % 3})
                for (const int step : {-1, 1})
                {
                    Index beside = end;
                    beside[across] += step;
                    // Nothing was read beyond these vertices.
                    if (beside[across] < 0 || beside[across] >= Side)
                        continue;
                    const std::uint32_t cause = m_surroundings.GetCause(beside);
                    if (cause == materialCause || cause == airCause)
                        continue;
                    const auto found = others.begin() + static_cast<std::ptrdiff_t>(count);
                    // Each cause is listed once, and those of the two ends are left out, as they
                    // are handed over with the ends.
                    if (std::find(others.begin(), found, cause) == found)
                        others[count++] = cause;
                }
        return m_finder->Find(GetEnd(material), GetEnd(air), std::span(others).first(count));
    }

    [[nodiscard]] CrossingFinder::End GetEnd(const Index& vertex) const
    {
        return {GetPlace(vertex), m_surroundings.GetDepth(vertex), m_surroundings.GetCause(vertex)};
    }

    [[nodiscard]] Vector GetPlace(const Index& vertex) const
    {
        return m_lattice.GetPlace({m_tile[0] * CellsAcross + vertex[0],
                                   m_tile[1] * CellsAcross + vertex[1],
                                   m_tile[2] * CellsAcross + vertex[2]});
    }

    /// A part of the vertices in m_orders.
    struct Range
    {
        std::size_t first;
        std::size_t count;
    };

    /// Gives the vertices one common point when the surface between them is flat; else looks at each eighth of the
    /// cube. The sides of a flat piece are straight, so that triangles around the point never fold over.
    /// @param depth how many cubes are around this one
    void Join(const Range& range, const Index& corner, int size, std::size_t depth)
    {
        if (range.count == 0)
            return;
        const std::span<const std::uint32_t> vertices(&m_orders[depth % 2][range.first], range.count);
        if (size == 1 || range.count == 1)
        {
            // Loops in one cell are apart from each other, so each keeps a point of its own even
            // at size 1.
            for (const std::uint32_t vertex : vertices)
                SetPoint(std::span(&vertex, 1), vertex, GetNormal(m_vertices[vertex].fitted));
            return;
        }
        // A cube above the largest allowed piece isn't even tried, but split at once.
        if (const auto middle = size <= m_largestPiece ? FindMiddle(vertices) : std::nullopt)
        {
            SetPoint(vertices, middle->vertex, middle->normal);
            return;
        }
        const auto getPart = [&](std::uint32_t vertex)
        {
            std::size_t part = 0;
            // In a cube of 8 at {0, 0, 0}, cell {5, 1, 4} is in the upper half along x and z,
            // which makes part 0b101. Halving down to single cells needs a size that is a power of
            // two.
            for (std::size_t axis = 0; axis < 3; ++axis)
                part |= std::size_t{m_vertices[vertex].cell[axis] >= corner[axis] + size / 2} << axis;
            return part;
        };
        // Sorts by part with counting. With 3 vertices in part 0 and 2 in part 5, starts becomes
        // 0, 3, 3, 3, 3, 3, 5, 5, 5; the ninth entry is the end of the last part.
        std::array<std::size_t, 9> starts{};
        for (const std::uint32_t vertex : vertices)
            ++starts[getPart(vertex) + 1];
        for (std::size_t part = 0; part < 8; ++part)
            starts[part + 1] += starts[part];
        std::array<std::size_t, 9> next = starts;
        // The sorted numbers go to the same range of the other list. The calls below write into
        // the range that vertices shows, so it must not be read after this loop.
        for (const std::uint32_t vertex : vertices)
            m_orders[(depth + 1) % 2][range.first + next[getPart(vertex)]++] = vertex;
        for (std::size_t part = 0; part < 8; ++part)
        {
            Index start = corner;
            for (std::size_t axis = 0; axis < 3; ++axis)
                start[axis] += static_cast<int>(part >> axis & 1) * size / 2;
            Join({range.first + starts[part], starts[part + 1] - starts[part]}, start, size / 2, depth + 1);
        }
    }

    struct Middle
    {
        std::uint32_t vertex;
        Vector normal; ///< of all that is joined
    };

    [[nodiscard]] std::optional<Middle> FindMiddle(std::span<const std::uint32_t> vertices) const
    {
        // Normals may turn by about 5.7 degrees from the first one, or by 8.1 without depths.
        const double leastCosine = m_style.isFromDepths ? 0.995 : 0.99; // light still shows the ridges of a mill
        const Vector first = m_vertices[vertices.front()].fitted.normal;
        const std::uint32_t label = m_vertices[vertices.front()].label;
        Vector centre;
        Vector normal;
        for (const std::uint32_t vertex : vertices)
        {
            const FittedVertex& fitted = m_vertices[vertex].fitted;
            if (!(fitted.isFlat || (m_style.tolerance > 0 && fitted.isSmooth)) ||
                Dot(fitted.normal, first) < leastCosine || m_vertices[vertex].label != label || label == MixedLabels)
                return {};
            centre = centre + fitted.place;
            normal = normal + fitted.normal;
        }
        centre = 1.0 / static_cast<double>(vertices.size()) * centre;
        // All normals are close to the first one, so their sum can't vanish.
        normal = 1 / GetLength(normal) * normal;

        std::uint32_t middle = vertices.front();
        double nearest = std::numeric_limits<double>::max();
        for (const std::uint32_t vertex : vertices)
        {
            const Vector fromCentre = m_vertices[vertex].fitted.place - centre;
            // Needs the final centre and normal, hence a second loop. One vertex too far from the
            // common plane is enough to refuse the whole piece.
            if (std::abs(Dot(fromCentre, normal)) > m_flatness)
                return {};
            // The vertex nearest to the centre becomes the common point, rather than the centre
            // itself, so the point is one that was found on the surface.
            if (GetSquaredLength(fromCentre) < nearest)
            {
                nearest = GetSquaredLength(fromCentre);
                middle = vertex;
            }
        }
        return Middle{middle, normal};
    }

    // Gives a zero vector where the surface has no single direction.
    [[nodiscard]] static Vector GetNormal(const FittedVertex& fitted) noexcept
    {
        return fitted.isSmooth ? fitted.normal : Vector();
    }

    // Gives all these vertices the number of the point that is added right after, so the size must
    // be read first. Normals stay in step with points when a picture is wanted.
    void SetPoint(std::span<const std::uint32_t> vertices, std::uint32_t from, const Vector& normal)
    {
        for (const std::uint32_t vertex : vertices)
            m_points[vertex] = static_cast<std::uint32_t>(m_surface.points.size());
        m_surface.points.push_back(cadcam::vxTPoint3d<float>(m_vertices[from].fitted.place));
        if (IsForPicture())
            m_surface.normals.emplace_back(normal);
    }

    const Stock& m_stock;
    const Lattice& m_lattice;
    SurfaceStyle m_style;
    // The farthest that FindMiddle lets a vertex lie from the common plane. With a cell of 0.5 and
    // no tolerance it is 0.01.
    double m_flatness;
    float m_cellsPerUnit;
    Index m_tile{};
    int m_largestPiece = CellsAcross;
    std::optional<CrossingFinder> m_finder; ///< for the tile
    Surroundings m_surroundings;
    KnownCrossings m_known;
    std::array<std::array<Crossing, CellEdges>, 4> m_crossings; ///< of a cell's loops
    std::vector<Vertex> m_vertices;
    std::vector<std::uint32_t> m_points;                ///< of each vertex
    std::array<std::vector<std::uint32_t>, 2> m_orders; ///< of the vertices; each level of Join writes the other one
    GrowingSurface m_surface;
};

TileSurface::TileSurface(const GrowingSurface& surface, ListStore& store, ListStore& pointStore)
{
    // The size of an element is taken without looking at one, so empty lists are fine.
    const auto getRoom = [](const auto&... lists)
    { return (ListStore::GetRoom(lists.size() * sizeof(lists.front())) + ...); };
    // The names follow the order of the members of GrowingSurface and hide those of this class,
    // hence the this-> below.
    const auto& [cells, crossings, lines, vertices, points, normals, looks] = surface;
    // Each list placed in this memory has to be counted here.
    m_memory = store.Take(getRoom(cells, crossings, lines, vertices, normals, looks));
    std::byte* room = m_memory.get();
    this->cells = ListStore::Place(cells, room);
    this->crossings = ListStore::Place(crossings, room);
    this->lines = ListStore::Place(lines, room);
    this->vertices = ListStore::Place(vertices, room);
    this->normals = ListStore::Place(normals, room);
    this->looks = ListStore::Place(looks, room);
    // The points have memory of their own, from the other store.
    m_pointMemory = pointStore.Take(getRoom(points));
    room = m_pointMemory.get();
    this->points = ListStore::Place(points, room);
}

// Looks at the next tiles too, because the far corners of the last cells belong to them.
bool MayHaveSurface(const Field& field, const Index& tile)
{
    bool mayHave = false;
    const auto look = [&](const Index& shift)
    {
        const Index next = {tile[0] + shift[0], tile[1] + shift[1], tile[2] + shift[2]};
        const Lattice& lattice = field.GetLattice();
        // HasTile has to come first, since a tile beyond the lattice has no region to ask for.
        mayHave |= lattice.HasTile(next) && field.GetRegion(lattice.GetNumber(next)) == Region::Surface;
    };
    ForEachIndex({0, 0, 0}, {1, 1, 1}, look);
    return mayHave;
}

/// The cells of a tile reach into the next ones.
std::uint32_t FindLastChange(const Field& field, const Index& tile)
{
    const Lattice& lattice = field.GetLattice();
    std::uint32_t last = 0;
    const auto look = [&](const Index& shift)
    {
        const Index next = {tile[0] + shift[0], tile[1] + shift[1], tile[2] + shift[2]};
        if (lattice.HasTile(next))
            last = std::max(last, field.GetLastChange(lattice.GetNumber(next)));
    };
    ForEachIndex({0, 0, 0}, {1, 1, 1}, look);
    return last;
}

// Asks only the shape of the stock and the lattice, not the regions or depths of the field.
std::optional<UncutPlane> FindFormerPlane(const Field& field, const Index& tile)
{
    const StockShape& shape = field.GetShape();
    const std::span<const std::uint32_t> facets = shape.GetNearFacets(tile);
    if (facets.empty())
        return {};
    const Facet& plane = shape.GetFacet(facets.front());
    const double cell = field.GetLattice().GetCell();
    const double rounding = 1e-5 * cell;
    const auto isOnPlane = [&](std::uint32_t number)
    {
        const Facet& facet = shape.GetFacet(number);
        // Facets in the same plane that face the other way are refused too, as they would have
        // material on the other side.
        return Dot(facet.GetNormal(), plane.GetNormal()) > 0 &&
               std::ranges::all_of(facet.GetCorners(),
                                   [&](const Vector& corner) { return std::abs(plane.GetHeight(corner)) < rounding; });
    };
    if (!std::ranges::all_of(facets, isOnPlane))
        return {};

    const Vector origin =
        field.GetLattice().GetPlace({tile[0] * CellsAcross, tile[1] * CellsAcross, tile[2] * CellsAcross});
    const Vector middle = origin + CellsAcross / 2.0 * cell * Vector{1, 1, 1};
    // The point of the plane nearest to the middle of the tile.
    const Vector point = middle - plane.GetHeight(middle) * plane.GetNormal();
    // With 8 cells across, the point may be up to 3 cells from the middle along each axis, which
    // leaves one cell to the side.
    for (const auto coordinate : cadcam::Axes<Vector>)
        if (std::abs(point.*coordinate - middle.*coordinate) > (CellsAcross / 2.0 - 1) * cell)
            return {}; // the plane may only touch the tile
    // Without a bend, the facets end nowhere in the tile: they cover all of the plane there or, beside it, nothing.
    const auto isOnFacet = [&](std::uint32_t number)
    { return shape.GetFacet(number).GetDistance(point) < 1e-3 * cell; };
    if (std::ranges::none_of(facets, isOnFacet))
        return {};
    // Where bodies overlap, there is material behind a face as well as in front of it.
    if (shape.IsInside(tile, point + cell * plane.GetNormal()) ||
        !shape.IsInside(tile, point - cell * plane.GetNormal()))
        return {};
    return UncutPlane{point, facets.front()};
}

TileSurfaceBuilder::TileSurfaceBuilder(const Stock& stock, const SurfaceStyle& style)
    : m_work(std::make_unique<Work>(stock, style))
{
}

// Defined here, where Work is complete, because the pointer to it needs that to delete it.
TileSurfaceBuilder::~TileSurfaceBuilder() = default;
// Leaves the other builder without its Work, so it must not be asked for a surface afterwards.
TileSurfaceBuilder::TileSurfaceBuilder(TileSurfaceBuilder&&) noexcept = default;

const GrowingSurface& TileSurfaceBuilder::Build(const Index& tile)
{
    return m_work->Build(tile);
}

std::vector<SurfacePoint> TileSurfaceBuilder::FindPoints(const Index& tile)
{
    return m_work->FindPoints(tile);
}

}
