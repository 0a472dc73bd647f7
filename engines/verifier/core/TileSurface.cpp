#include <engines/verifier/core/TileSurface.h>

#include <engines/verifier/core/CrossingFinder.h>
#include <engines/verifier/core/cellloops.h>

#include <algorithm>
#include <bit>

namespace verifier
{
namespace
{

constexpr int Size = Lattice::TileSize;
constexpr int Side = Size + 1; ///< with the first vertices of the next tiles

constexpr std::size_t GetNumber(const Index& vertex) noexcept
{
    return static_cast<std::size_t>((vertex[2] * Side + vertex[1]) * Side + vertex[0]);
}

/// The vertices at all corners of a tile's cells.
class Surroundings
{
public:
    Surroundings(const Field& field, const Index& tile) : m_depths(GetNumber({0, 0, Side})), m_causes(m_depths.size())
    {
        ForEachIndex({0, 0, 0}, {1, 1, 1}, [&](const Index& shift) { Read(field, tile, shift); });
    }

    [[nodiscard]] float GetDepth(const Index& vertex) const noexcept { return m_depths[GetNumber(vertex)]; }
    [[nodiscard]] std::uint32_t GetCause(const Index& vertex) const noexcept { return m_causes[GetNumber(vertex)]; }

    /// A bit for each vertex along x that lies in the material.
    [[nodiscard]] std::uint64_t GetLine(int y, int z) const noexcept
    {
        const float* const depths = &m_depths[GetNumber({0, y, z})];
        std::uint64_t line = 0;
        for (std::size_t x = 0; x < Side; ++x)
            line |= std::uint64_t{depths[x] > 0} << x;
        return line;
    }

private:
    void Read(const Field& field, const Index& tile, const Index& shift)
    {
        const Index from = {tile[0] + shift[0], tile[1] + shift[1], tile[2] + shift[2]};
        Index last{};
        for (std::size_t axis = 0; axis < 3; ++axis)
            last[axis] = shift[axis] == 0 ? Size - 1 : 0;
        const auto count = static_cast<std::size_t>((last[0] + 1) * (last[1] + 1) * (last[2] + 1));
        std::vector<float> depths(count, -field.GetBand());
        std::vector<std::uint32_t> causes(count, NoCause);
        if (field.GetLattice().HasTile(from))
            field.Read(from, {0, 0, 0}, last, depths, causes);
        std::size_t i = 0;
        for (int z = 0; z <= last[2]; ++z)
            for (int y = 0; y <= last[1]; ++y)
            {
                const std::size_t to = GetNumber({shift[0] * Size, shift[1] * Size + y, shift[2] * Size + z});
                const auto length = static_cast<std::size_t>(last[0] + 1);
                std::copy_n(&depths[i], length, &m_depths[to]);
                std::copy_n(&causes[i], length, &m_causes[to]);
                i += length;
            }
    }

    std::vector<float> m_depths;
    std::vector<std::uint32_t> m_causes;
};

struct Vertex
{
    FittedVertex fitted;
    Index cell;
};

class Builder
{
public:
    Builder(const Stock& stock, const Index& tile)
        : m_tile(tile),
          m_lattice(stock.GetField().GetLattice()),
          m_surroundings(stock.GetField(), tile),
          m_finder(stock, tile)
    {
    }

    void AddCells()
    {
        std::array<std::uint64_t, Side> lower{};
        for (int y = 0; y < Side; ++y)
            lower[static_cast<std::size_t>(y)] = m_surroundings.GetLine(y, 0);
        for (int z = 0; z < Size; ++z)
        {
            std::array<std::uint64_t, Side> upper{};
            for (int y = 0; y < Side; ++y)
                upper[static_cast<std::size_t>(y)] = m_surroundings.GetLine(y, z + 1);
            for (std::size_t y = 0; y < Size; ++y)
                AddLine(static_cast<int>(y), z, {lower[y], lower[y + 1], upper[y], upper[y + 1]});
            lower = upper;
        }
    }

    TileSurface Take(double flatness)
    {
        m_surface.vertices.resize(m_vertices.size());
        std::vector<std::uint32_t> all(m_vertices.size());
        for (std::uint32_t i = 0; i < all.size(); ++i)
            all[i] = i;
        Join(all, {0, 0, 0}, Size, flatness);
        return std::move(m_surface);
    }

private:
    void AddLine(int y, int z, const std::array<std::uint64_t, 4>& lines)
    {
        constexpr std::uint64_t cells = (std::uint64_t{1} << Size) - 1;
        std::uint64_t any = 0;
        std::uint64_t all = ~std::uint64_t{0};
        for (const std::uint64_t line : lines)
        {
            any |= line | line >> 1;
            all &= line & line >> 1;
        }
        for (std::uint64_t crossed = any & ~all & cells; crossed != 0; crossed &= crossed - 1)
        {
            const int x = std::countr_zero(crossed);
            unsigned material = 0;
            for (std::size_t i = 0; i < lines.size(); ++i)
                material |= static_cast<unsigned>(lines[i] >> x & 3) << 2 * i;
            AddCell({x, y, z}, static_cast<std::uint8_t>(material));
        }
    }

    void AddCell(const Index& cell, std::uint8_t material)
    {
        SurfaceCell entry = {static_cast<std::uint16_t>(cell[0] + Size * (cell[1] + Size * cell[2])),
                             material,
                             {},
                             static_cast<std::uint32_t>(m_vertices.size())};
        const CellLoops& loops = GetCellLoops(material);
        std::array<std::vector<Crossing>, 4>& crossings = m_crossings;
        for (std::vector<Crossing>& loop : crossings)
            loop.clear();
        for (std::size_t edge = 0; edge < CellEdges; ++edge)
        {
            if (loops.loopOfEdge[edge] == CellLoops::None)
                continue;
            const auto [first, last] = GetEdgeCorners(edge);
            const Crossing crossing = GetCrossing(GetCorner(cell, first), GetCorner(cell, last));
            crossings[loops.loopOfEdge[edge]].push_back(crossing);
            if (edge % 4 == 0)
            {
                const auto coordinate = cadcam::Axes<Vector>[edge / 4];
                const double part = (crossing.place - GetPlace(cell)).*coordinate / m_lattice.GetCell();
                entry.crossings[edge / 4] = static_cast<std::uint8_t>(std::clamp(part * 255, 0.0, 255.0));
            }
        }
        const double half = m_lattice.GetCell() / 2;
        const Vector middle = GetPlace(cell) + half * Vector{1, 1, 1};
        for (std::size_t loop = 0; loop < loops.count; ++loop)
            m_vertices.push_back({FitVertex(crossings[loop], middle, half), cell});
        m_surface.cells.push_back(entry);
    }

    /// Each edge belongs to four cells, most of them in this tile.
    const Crossing& GetCrossing(const Index& first, const Index& last)
    {
        const std::size_t axis = first[0] != last[0] ? 0 : first[1] != last[1] ? 1 : 2;
        const std::size_t number = 3 * GetNumber(first) + axis;
        const auto [entry, isNew] = m_known.try_emplace(static_cast<std::uint32_t>(number));
        if (isNew)
            entry->second = FindCrossing(first, last, axis);
        return entry->second;
    }

    Crossing FindCrossing(const Index& first, const Index& last, std::size_t axis)
    {
        const bool isFirstMaterial = m_surroundings.GetDepth(first) > 0;
        const Index& material = isFirstMaterial ? first : last;
        const Index& air = isFirstMaterial ? last : first;

        // A move that comes nearest to neither end may still be the first to cross the edge. Then it comes nearest to
        // one of the vertices beside it.
        std::array<std::uint32_t, 8> others{};
        std::size_t count = 0;
        for (const Index& end : {material, air})
            for (const std::size_t across : {(axis + 1) % 3, (axis + 2) % 3})
                for (const int step : {-1, 1})
                {
                    Index beside = end;
                    beside[across] += step;
                    if (beside[across] < 0 || beside[across] >= Side)
                        continue;
                    const std::uint32_t cause = m_surroundings.GetCause(beside);
                    const auto found = others.begin() + static_cast<std::ptrdiff_t>(count);
                    if (cause != m_surroundings.GetCause(material) && cause != m_surroundings.GetCause(air) &&
                        std::find(others.begin(), found, cause) == found)
                        others[count++] = cause;
                }
        return m_finder.Find(GetEnd(material), GetEnd(air), std::span(others).first(count));
    }

    [[nodiscard]] CrossingFinder::End GetEnd(const Index& vertex) const
    {
        return {GetPlace(vertex), m_surroundings.GetDepth(vertex), m_surroundings.GetCause(vertex)};
    }

    [[nodiscard]] Vector GetPlace(const Index& vertex) const
    {
        return m_lattice.GetPlace(
            {m_tile[0] * Size + vertex[0], m_tile[1] * Size + vertex[1], m_tile[2] * Size + vertex[2]});
    }

    static Index GetCorner(const Index& cell, std::size_t corner) noexcept
    {
        return {cell[0] + static_cast<int>(corner & 1),
                cell[1] + static_cast<int>(corner >> 1 & 1),
                cell[2] + static_cast<int>(corner >> 2)};
    }

    /// Gives the vertices one common point when the surface between them is flat; else looks at each eighth of the
    /// cube. The sides of a flat piece are straight, so that triangles around the point never fold over.
    void Join(const std::vector<std::uint32_t>& vertices, const Index& corner, int size, double flatness)
    {
        if (vertices.empty())
            return;
        if (size == 1 || vertices.size() == 1)
        {
            for (const std::uint32_t vertex : vertices)
                SetPoint(std::span(&vertex, 1), vertex);
            return;
        }
        if (const std::optional<std::uint32_t> middle = FindMiddle(vertices, flatness))
        {
            SetPoint(vertices, *middle);
            return;
        }
        std::array<std::vector<std::uint32_t>, 8> parts;
        for (const std::uint32_t vertex : vertices)
        {
            std::size_t part = 0;
            for (std::size_t axis = 0; axis < 3; ++axis)
                part |= std::size_t{m_vertices[vertex].cell[axis] >= corner[axis] + size / 2} << axis;
            parts[part].push_back(vertex);
        }
        for (std::size_t part = 0; part < parts.size(); ++part)
        {
            Index start = corner;
            for (std::size_t axis = 0; axis < 3; ++axis)
                start[axis] += static_cast<int>(part >> axis & 1) * size / 2;
            Join(parts[part], start, size / 2, flatness);
        }
    }

    [[nodiscard]] std::optional<std::uint32_t> FindMiddle(const std::vector<std::uint32_t>& vertices,
                                                          double flatness) const
    {
        constexpr double leastCosine = 0.99;
        const Vector first = m_vertices[vertices.front()].fitted.normal;
        Vector centre;
        Vector normal;
        for (const std::uint32_t vertex : vertices)
        {
            const FittedVertex& fitted = m_vertices[vertex].fitted;
            if (!fitted.isFlat || Dot(fitted.normal, first) < leastCosine)
                return {};
            centre = centre + fitted.place;
            normal = normal + fitted.normal;
        }
        centre = 1.0 / static_cast<double>(vertices.size()) * centre;
        normal = 1 / GetLength(normal) * normal;

        std::uint32_t middle = vertices.front();
        double nearest = std::numeric_limits<double>::max();
        for (const std::uint32_t vertex : vertices)
        {
            const Vector fromCentre = m_vertices[vertex].fitted.place - centre;
            if (std::abs(Dot(fromCentre, normal)) > flatness)
                return {};
            if (GetSquaredLength(fromCentre) < nearest)
            {
                nearest = GetSquaredLength(fromCentre);
                middle = vertex;
            }
        }
        return middle;
    }

    void SetPoint(std::span<const std::uint32_t> vertices, std::uint32_t from)
    {
        for (const std::uint32_t vertex : vertices)
            m_surface.vertices[vertex] = static_cast<std::uint32_t>(m_surface.points.size());
        m_surface.points.push_back(cadcam::vxTPoint3d<float>(m_vertices[from].fitted.place));
    }

    Index m_tile;
    const Lattice& m_lattice;
    Surroundings m_surroundings;
    CrossingFinder m_finder;
    std::unordered_map<std::uint32_t, Crossing> m_known;
    std::array<std::vector<Crossing>, 4> m_crossings;
    std::vector<Vertex> m_vertices;
    TileSurface m_surface;
};

} // namespace

bool MayHaveSurface(const Field& field, const Index& tile)
{
    bool mayHave = false;
    const auto look = [&](const Index& shift)
    {
        const Index next = {tile[0] + shift[0], tile[1] + shift[1], tile[2] + shift[2]};
        const Lattice& lattice = field.GetLattice();
        mayHave |= lattice.HasTile(next) && field.GetRegion(lattice.GetNumber(next)) == Region::Surface;
    };
    ForEachIndex({0, 0, 0}, {1, 1, 1}, look);
    return mayHave;
}

TileSurface MakeTileSurface(const Stock& stock, const Index& tile, double flatness)
{
    Builder builder(stock, tile);
    builder.AddCells();
    return builder.Take(flatness);
}

}
