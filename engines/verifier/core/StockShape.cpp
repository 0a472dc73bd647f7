#include <engines/verifier/core/StockShape.h>

#include <engines/collision/core/pieces.h>

#include <cadcam/errors/raising.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace verifier
{
namespace
{

using Triangle = StockShape::Triangle;

std::vector<Triangle> GetClosedTriangles(const cadcam::vxTMesh<float>& mesh)
{
    std::vector<collision::Triangle> triangles;
    triangles.reserve(mesh.GetNumberOfTriangles());
    const auto& points = mesh.GetPoints();
    for (const auto& triangle : mesh.GetTriangles())
        triangles.push_back({points[triangle.points[0]], points[triangle.points[1]], points[triangle.points[2]]});

    const collision::LoosePieces pieces = collision::FindLoosePieces(triangles);
    if (triangles.empty() || pieces.hasOpenSurface || std::ranges::count(pieces.isClosed, false) != 0)
        throw misc::vxException(0, u"The mesh of the stock must be closed");

    std::vector<Triangle> closed;
    for (std::size_t i = 0; i < triangles.size(); ++i)
        if (pieces.enclosedBy[i] != collision::LoosePieces::None)
            closed.push_back({Vector(triangles[i][0]), Vector(triangles[i][1]), Vector(triangles[i][2])});
    return closed;
}

cadcam::BoundingBox<Vector> GetBox(const Triangle& triangle, double margin)
{
    cadcam::BoundingBox<Vector> box;
    for (const Vector& corner : triangle)
        box.Extend(corner);
    box.Inflate(margin * Vector{1, 1, 1});
    return box;
}

/// On which side of an edge, seen from above, the place lies. Two triangles with the same edge never both have the
/// place, nor neither of them.
bool IsLeft(const Vector& a, const Vector& b, double x, double y)
{
    const auto isLeftOf = [&](const Vector& from, const Vector& to)
    { return (to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x) >= 0; };
    const bool isInOrder = a.x < b.x || (a.x == b.x && a.y < b.y);
    return isInOrder ? isLeftOf(a, b) : !isLeftOf(b, a);
}

struct Crossing
{
    double height;
    int change; ///< 1 where an upright line leaves the material upwards
};

std::optional<Crossing> Cross(const Triangle& triangle, double x, double y)
{
    const auto& [a, b, c] = triangle;
    const bool isLeft = IsLeft(a, b, x, y);
    if (IsLeft(b, c, x, y) != isLeft || IsLeft(c, a, x, y) != isLeft)
        return {};
    const Vector normal = Cross(b - a, c - a);
    if (normal.z == 0)
        return {};
    const double height = a.z - (normal.x * (x - a.x) + normal.y * (y - a.y)) / normal.z;
    return Crossing{height, isLeft ? 1 : -1};
}

} // namespace

double GetSquaredDistance(const Vector& place, const Triangle& triangle) noexcept
{
    const auto& [a, b, c] = triangle;
    const Vector normal = Cross(b - a, c - a);
    const auto isInside = [&](const Vector& from, const Vector& to)
    { return Dot(Cross(to - from, place - from), normal) >= 0; };
    const double area = GetSquaredLength(normal);
    if (area > 0 && isInside(a, b) && isInside(b, c) && isInside(c, a))
    {
        const double height = Dot(place - a, normal);
        return height * height / area;
    }
    const auto toEdge = [&](const Vector& from, const Vector& to)
    {
        const Vector way = to - from;
        const double length = GetSquaredLength(way);
        const double part = length > 0 ? std::clamp(Dot(place - from, way) / length, 0.0, 1.0) : 0;
        return GetSquaredLength(place - from - part * way);
    };
    return std::min({toEdge(a, b), toEdge(b, c), toEdge(c, a)});
}

StockShape::Lists::Lists(std::size_t placeCount, std::span<const Entry> entries)
    : m_starts(placeCount + 1), m_triangles(entries.size())
{
    for (const Entry& entry : entries)
        ++m_starts[entry.place + 1];
    for (std::size_t place = 0; place < placeCount; ++place)
        m_starts[place + 1] += m_starts[place];
    std::vector<std::size_t> next(m_starts.begin(), m_starts.end() - 1);
    for (const Entry& entry : entries)
        m_triangles[next[entry.place]++] = entry.triangle;
}

StockShape::StockShape(const cadcam::vxTMesh<float>& mesh, const Lattice& lattice)
    : m_lattice(lattice), m_triangles(GetClosedTriangles(mesh))
{
    SortTriangles();
    FindRegions();
}

void StockShape::SortTriangles()
{
    const double band = Band * m_lattice.GetCell();
    const double halfTile = (Lattice::TileSize - 1) / 2.0 * m_lattice.GetCell();
    std::vector<Lists::Entry> near;
    std::vector<Lists::Entry> columns;
    for (std::uint32_t i = 0; i < m_triangles.size(); ++i)
    {
        const Triangle& triangle = m_triangles[i];
        const Vector normal = Cross(triangle[1] - triangle[0], triangle[2] - triangle[0]);
        const double length = GetLength(normal);
        const double reach = halfTile * (std::abs(normal.x) + std::abs(normal.y) + std::abs(normal.z)) + band * length;
        const auto [first, last] = m_lattice.FindTiles(GetBox(triangle, band));
        ForEachIndex(first,
                     last,
                     [&](const Index& tile)
                     {
                         const Vector centre = m_lattice.GetTileCentre(tile);
                         if (std::abs(Dot(centre - triangle[0], normal)) <= reach)
                             near.push_back({static_cast<std::uint32_t>(m_lattice.GetNumber(tile)), i});
                     });
        ForEachIndex({first[0], first[1], 0},
                     {last[0], last[1], 0},
                     [&](const Index& tile) { columns.push_back({static_cast<std::uint32_t>(GetColumn(tile)), i}); });
    }
    m_near = Lists(m_lattice.GetTileCount(), near);
    m_columns = Lists(GetColumn(m_lattice.GetTileCounts()) + 1, columns);
}

void StockShape::FindRegions()
{
    m_regions.resize(m_lattice.GetTileCount());
    for (std::size_t number = 0; number < m_regions.size(); ++number)
    {
        const Index tile = m_lattice.GetTile(number);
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

int StockShape::CountAbove(const Index& tile, const Vector& place) const
{
    // A line that slips through a crack between triangles leaves the material more or less often than it enters it. One
    // beside it doesn't.
    constexpr int mostTries = 20;
    int above = 0;
    for (int i = 0; i < mostTries; ++i)
    {
        const double step = 1e-4 * i * m_lattice.GetCell();
        int sum = 0;
        above = 0;
        for (const std::uint32_t triangle : m_columns.Get(GetColumn(tile)))
            if (const auto crossing = Cross(m_triangles[triangle], place.x + step, place.y + step / 3))
            {
                sum += crossing->change;
                above += crossing->height > place.z ? crossing->change : 0;
            }
        if (sum == 0)
            break;
    }
    return above;
}

void StockShape::Fill(const Index& tile, const Index& first, const Index& last, std::span<float> depths,
                      std::span<std::uint32_t> causes) const
{
    const double cell = m_lattice.GetCell();
    const double band = Band * cell;
    const Index corner = {tile[0] * Lattice::TileSize + first[0],
                          tile[1] * Lattice::TileSize + first[1],
                          tile[2] * Lattice::TileSize + first[2]};
    const Index counts = {last[0] - first[0] + 1, last[1] - first[1] + 1, last[2] - first[2] + 1};
    const Vector origin = m_lattice.GetPlace(corner);
    const auto getNumber = [&](const Index& i)
    { return static_cast<std::size_t>((i[2] * counts[1] + i[1]) * counts[0] + i[0]); };
    const Index end = {counts[0] - 1, counts[1] - 1, counts[2] - 1};
    const auto getPlace = [&](const Index& i)
    { return origin + cell * Vector{double(i[0]), double(i[1]), double(i[2])}; };

    const float limit = static_cast<float>(band);
    std::ranges::fill(depths, limit * limit); // squared at first
    std::ranges::fill(causes, NoCause);
    for (const std::uint32_t number : m_near.Get(m_lattice.GetNumber(tile)))
    {
        const Triangle& triangle = m_triangles[number];
        const cadcam::BoundingBox<Vector> box = GetBox(triangle, band);
        const Vector normal = Cross(triangle[1] - triangle[0], triangle[2] - triangle[0]);
        const double reach = band * GetLength(normal);
        Index from{};
        Index to{};
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            const auto coordinate = cadcam::Axes<Vector>[axis];
            const double most = end[axis];
            const double low = std::ceil((box.min.*coordinate - origin.*coordinate) / cell);
            const double high = std::floor((box.max.*coordinate - origin.*coordinate) / cell);
            from[axis] = static_cast<int>(std::clamp(low, 0.0, most + 1));
            to[axis] = static_cast<int>(std::clamp(high, -1.0, most));
        }
        ForEachIndex(from,
                     to,
                     [&](const Index& i)
                     {
                         const Vector place = getPlace(i);
                         if (std::abs(Dot(place - triangle[0], normal)) > reach)
                             return;
                         const float squared = static_cast<float>(GetSquaredDistance(place, triangle));
                         if (squared >= depths[getNumber(i)])
                             return;
                         depths[getNumber(i)] = squared;
                         causes[getNumber(i)] = StockCause | number;
                     });
    }

    // Along each upright line, what was left last above a vertex tells whether it lies inside.
    std::vector<int> changes(static_cast<std::size_t>(counts[2]) + 1);
    ForEachIndex({0, 0, 0},
                 {end[0], end[1], 0},
                 [&](const Index& line)
                 {
                     std::ranges::fill(changes, 0);
                     const Vector foot = getPlace(line);
                     int sum = 0;
                     for (const std::uint32_t number : m_columns.Get(GetColumn(tile)))
                         if (const auto crossing = Cross(m_triangles[number], foot.x, foot.y))
                         {
                             sum += crossing->change;
                             const double below = std::ceil((crossing->height - foot.z) / cell);
                             changes[static_cast<std::size_t>(std::clamp(below, 0.0, double(counts[2])))] +=
                                 crossing->change;
                         }
                     int above = changes.back();
                     for (int z = end[2]; z >= 0; --z)
                     {
                         const Index vertex = {line[0], line[1], z};
                         const bool isInside = (sum == 0 ? above : CountAbove(tile, getPlace(vertex))) != 0;
                         const std::size_t number = getNumber(vertex);
                         const float distance = causes[number] == NoCause ? limit : std::sqrt(depths[number]);
                         depths[number] = isInside ? distance : -distance;
                         above += changes[static_cast<std::size_t>(z)];
                     }
                 });
}

}
