#include <engines/collision/core/pieces.h>

#include <engines/collision/core/DoubtfulPiece.h>
#include <engines/collision/core/Grouped.h>
#include <engines/collision/core/Pose.h>
#include <engines/collision/core/hashes.h>
#include <engines/collision/core/rims.h>

#include <algorithm>
#include <bit>
#include <iterator>
#include <numeric>
#include <optional>

namespace collision
{
namespace
{

std::uint64_t HashPoint(const cadcam::vxTPoint3d<float>& point) noexcept
{
    const auto bits = [](float value) { return std::uint64_t{std::bit_cast<std::uint32_t>(value + 0.0F)}; }; // -0 is 0
    return Mix(Mix(bits(point.x) << 32 | bits(point.y)) + bits(point.z));
}

/// For each point the first one that is equal.
std::vector<std::uint32_t> FindEqualPoints(std::span<const cadcam::vxTPoint3d<float>> points)
{
    constexpr std::uint32_t None = ~std::uint32_t{0};
    const std::size_t slots = std::bit_ceil(points.size() + 1) * 2;
    std::vector<std::uint32_t> table(slots, None);
    std::vector<std::uint32_t> firsts(points.size());
    for (std::uint32_t i = 0; i < points.size(); ++i)
    {
        std::size_t slot = HashPoint(points[i]) & (slots - 1);
        while (table[slot] != None && points[table[slot]] != points[i])
            slot = (slot + 1) & (slots - 1);
        if (table[slot] == None)
            table[slot] = i;
        firsts[i] = table[slot];
    }
    return firsts;
}

/// Gives equal points the same number.
std::vector<Corners> NumberCorners(const cadcam::vxTMesh<float>& mesh)
{
    const std::vector<std::uint32_t> firsts = FindEqualPoints(mesh.GetPoints());
    std::vector<Corners> numbers;
    numbers.reserve(mesh.GetNumberOfTriangles());
    for (const auto& triangle : mesh.GetTriangles())
        numbers.push_back({firsts[triangle.points[0]], firsts[triangle.points[1]], firsts[triangle.points[2]]});
    return numbers;
}

/// Groups of numbers that are joined two at a time.
class JoinedSets
{
public:
    explicit JoinedSets(std::size_t count) : m_parents(count)
    {
        std::iota(m_parents.begin(), m_parents.end(), std::uint32_t{0});
    }

    [[nodiscard]] std::uint32_t Find(std::uint32_t member) noexcept
    {
        while (m_parents[member] != member)
            member = m_parents[member] = m_parents[m_parents[member]];
        return member;
    }
    void Join(std::uint32_t a, std::uint32_t b) noexcept
    {
        a = Find(a);
        b = Find(b);
        m_parents[std::max(a, b)] = std::min(a, b);
    }

private:
    std::vector<std::uint32_t> m_parents;
};

/// A number for each triangle and the way it faces; those of opposite ways add up to 0.
std::uint64_t HashTriangle(const Corners& corners) noexcept
{
    Corners sorted = corners;
    std::ranges::sort(sorted);
    const std::uint64_t hash = Mix(Mix(std::uint64_t{sorted[0]} << 32 | sorted[1]) + sorted[2]);
    if (sorted[0] == sorted[1] || sorted[1] == sorted[2])
        return 0;
    return GetWayRound(corners) > 0 ? hash : -hash;
}

/// What tells whether pieces are closed, without a list of edges.
struct Balance
{
    std::uint64_t edges = 0;     ///< 0 when each edge is passed as often one way as the other
    std::uint64_t triangles = 0; ///< 0 when each triangle has a twin that faces the other way
};

/// Finds points at which each triangle has a twin that faces the other way. Those of a solid that was drawn from both
/// sides can't be told from the balance of a piece when it touches another one.
class TwinSearch
{
public:
    explicit TwinSearch(std::size_t pointCount) : m_sums(pointCount), m_areUsed(pointCount) {}

    /// @param lowest corner of the triangle
    void Add(std::uint32_t lowest, std::uint64_t hash) noexcept
    {
        m_sums[lowest] += hash;
        m_areUsed[lowest] |= hash != 0 ? 1 : 0;
    }
    void ForEachPoint(const auto& function) const
    {
        for (std::uint32_t point = 0; point < m_sums.size(); ++point)
            if (m_sums[point] == 0 && m_areUsed[point] != 0)
                function(point);
    }

private:
    std::vector<std::uint64_t> m_sums;
    std::vector<std::uint8_t> m_areUsed;
};

/// Whether it is more than a line, as nearly as files are rounded.
bool HasArea(const Triangle& triangle)
{
    constexpr double rounding = 2e-6;
    const Vector first = Vector(triangle[1]) - Vector(triangle[0]);
    const Vector second = Vector(triangle[2]) - Vector(triangle[0]);
    const double length = std::max({GetLength(first), GetLength(second), GetLength(second - first)});
    const double size = std::max(GetLength(Vector(triangle[0])), length);
    return GetLength(Cross(first, second)) > rounding * size * length;
}

/// @param turned those of them that face the wrong way
void Enclose(LoosePieces& pieces, const std::vector<std::uint32_t>& members, std::uint32_t number,
             const std::vector<std::uint32_t>& turned = {})
{
    pieces.isClosed[number] = true;
    for (const std::uint32_t member : members)
        pieces.enclosedBy[member] = number;
    pieces.turned.insert(pieces.turned.end(), turned.begin(), turned.end());
}

/// Beside closed pieces, one or two triangles with an area can't have been meant to enclose anything.
bool AreOnlyStrays(const LoosePieces& pieces, std::span<const Triangle> triangles,
                   const std::vector<std::uint32_t>& open)
{
    std::size_t withArea = 0;
    return std::ranges::find(pieces.isClosed, true) != pieces.isClosed.end() &&
           std::ranges::none_of(open,
                                [&](std::uint32_t triangle) { return HasArea(triangles[triangle]) && ++withArea > 2; });
}

/// For each point its number among those of its piece.
std::vector<std::uint32_t> RankPoints(JoinedSets& sets, const std::vector<std::uint32_t>& pieceOfSet,
                                      std::size_t pieceCount)
{
    std::vector<std::uint32_t> counts(pieceCount);
    std::vector<std::uint32_t> ranks(pieceOfSet.size());
    for (std::uint32_t point = 0; point < ranks.size(); ++point)
        if (const std::uint32_t piece = pieceOfSet[sets.Find(point)]; piece != LoosePieces::None)
            ranks[point] = counts[piece]++;
    return ranks;
}

constexpr std::size_t FewestToEnclose = 4; ///< triangles

/// Triangles that enclose nothing by themselves.
struct OpenSurface
{
    std::vector<std::uint32_t> triangles;
    std::vector<Rim> rims;

    [[nodiscard]] bool IsTight() const { return triangles.size() >= FewestToEnclose && AreTight(rims); }
};

/// @returns nothing for a surface that is open, else those that face the wrong way
std::optional<std::vector<std::uint32_t>> FindTurned(const DoubtfulPiece& piece, const OpenSurface& surface)
{
    if (surface.triangles.size() < FewestToEnclose)
        return {};
    const bool mayBePaired = std::ranges::none_of(surface.rims, [](const Rim& rim) { return rim.passes % 2 != 0; });
    auto turned = mayBePaired ? piece.FindTurned(surface.triangles) : std::nullopt;
    if (!turned && surface.IsTight())
        turned.emplace();
    return turned;
}

/// A wall between two solids is there twice. Without it, they are closed together. And a solid that was drawn from both
/// sides may touch another one: it is closed by itself.
/// @returns false, and encloses nothing, when the rest is open
bool EncloseWithoutTwins(LoosePieces& pieces, const DoubtfulPiece& piece, std::uint32_t number,
                         std::span<const Corners> corners, std::span<const cadcam::vxTPoint3d<float>> points)
{
    const auto find = [&](const std::vector<std::uint32_t>& triangles)
    { return FindTurned(piece, {triangles, piece.FindRims(triangles, points)}); };
    const std::vector<std::uint32_t>& twins = piece.GetTwins();
    const auto turned = twins.empty() ? std::nullopt : find(piece.GetSingles());
    if (!turned)
        return false;
    Enclose(pieces, piece.GetSingles(), number, *turned);
    if (const auto turnedTwins = find(twins))
    {
        pieces.points.push_back(points[corners[twins[0]][0]]);
        pieces.isClosed.push_back(true);
        Enclose(pieces, twins, static_cast<std::uint32_t>(pieces.isClosed.size() - 1), *turnedTwins);
    }
    return true;
}

/// Encloses what it can of the piece.
/// @returns the rest
OpenSurface EnclosePiece(LoosePieces& pieces, const DoubtfulPiece& piece, std::uint32_t number,
                         std::span<const Corners> corners, std::span<const cadcam::vxTPoint3d<float>> points)
{
    const auto select = [&](const std::vector<std::uint32_t>& triangles)
    { return OpenSurface{triangles, piece.FindRims(triangles, points)}; };
    const std::vector<std::uint32_t>& members = piece.GetMembers();
    OpenSurface all = select(members);
    if (const auto turned = FindTurned(piece, all))
    {
        Enclose(pieces, members, number, *turned);
        return {};
    }
    if (members.size() < FewestToEnclose)
        return all;
    if (EncloseWithoutTwins(pieces, piece, number, corners, points))
        return {};
    const std::vector<std::uint32_t> strays = piece.FindStrays();
    if (strays.empty())
        return all;
    std::vector<std::uint32_t> others;
    std::ranges::copy_if(members,
                         std::back_inserter(others),
                         [&](std::uint32_t member) { return !std::ranges::binary_search(strays, member); });
    if (!select(others).IsTight())
        return all;
    Enclose(pieces, others, number);
    return select(strays);
}

} // namespace

LoosePieces FindLoosePieces(const cadcam::vxTMesh<float>& mesh, std::span<const Triangle> triangles)
{
    const std::vector<Corners> corners = NumberCorners(mesh);
    const std::size_t pointCount = mesh.GetPoints().size();
    JoinedSets sets(pointCount);
    for (const Corners& triangle : corners)
    {
        sets.Join(triangle[0], triangle[1]);
        sets.Join(triangle[1], triangle[2]);
    }

    LoosePieces pieces;
    std::vector<std::uint32_t> pieceOfSet(pointCount, LoosePieces::None);
    std::vector<Balance> balances;
    TwinSearch twins(pointCount);
    for (std::size_t i = 0; i < triangles.size(); ++i)
    {
        std::uint32_t& piece = pieceOfSet[sets.Find(corners[i][0])];
        if (piece == LoosePieces::None)
        {
            piece = static_cast<std::uint32_t>(balances.size());
            balances.emplace_back();
            pieces.points.push_back(triangles[i][0]);
        }
        pieces.enclosedBy.push_back(piece);
        for (std::size_t corner = 0; corner < 3; ++corner)
            balances[piece].edges += HashEdge(corners[i][corner], corners[i][(corner + 1) % 3]);
        const std::uint64_t hash = HashTriangle(corners[i]);
        balances[piece].triangles += hash;
        twins.Add(std::ranges::min(corners[i]), hash);
    }
    for (const Balance& balance : balances)
        pieces.isClosed.push_back(balance.edges == 0 && balance.triangles != 0);
    std::vector<bool> isDoubtful = pieces.isClosed;
    isDoubtful.flip();
    twins.ForEachPoint([&](std::uint32_t point) { isDoubtful[pieceOfSet[sets.Find(point)]] = true; });
    if (std::ranges::find(isDoubtful, true) == isDoubtful.end())
        return pieces;

    Grouped<std::uint32_t> doubtful(balances.size(),
                                    [&](const auto& add)
                                    {
                                        for (std::uint32_t i = 0; i < triangles.size(); ++i)
                                            if (const std::uint32_t piece = pieces.enclosedBy[i]; isDoubtful[piece])
                                                add(piece, i);
                                    });
    const std::vector<std::uint32_t> ranks = RankPoints(sets, pieceOfSet, balances.size());
    OpenSurface open;
    std::vector<std::uint32_t> openPieces;
    for (std::uint32_t number = 0; number < balances.size(); ++number)
    {
        const std::span<const std::uint32_t> members = doubtful[number];
        if (members.empty())
            continue;
        for (const std::uint32_t member : members)
            pieces.enclosedBy[member] = LoosePieces::None;
        const bool wasClosed = pieces.isClosed[number];
        const OpenSurface rest =
            EnclosePiece(pieces, DoubtfulPiece(corners, ranks, members), number, corners, mesh.GetPoints());
        if (rest.triangles.empty())
            continue;
        if (wasClosed) // as a whole, whatever there is twice
        {
            for (const std::uint32_t member : members)
                pieces.enclosedBy[member] = number;
            continue;
        }
        open.triangles.insert(open.triangles.end(), rest.triangles.begin(), rest.triangles.end());
        open.rims.insert(open.rims.end(), rest.rims.begin(), rest.rims.end());
        openPieces.push_back(number);
    }
    // Faces that were divided into triangles one by one may be closed together.
    if (openPieces.size() > 1 && open.IsTight())
        Enclose(pieces, open.triangles, openPieces[0]);
    else
        pieces.hasOpenSurface = !open.triangles.empty() && !AreOnlyStrays(pieces, triangles, open.triangles);
    return pieces;
}

void Turn(std::span<Triangle> triangles, const LoosePieces& pieces)
{
    for (const std::uint32_t triangle : pieces.turned)
        std::swap(triangles[triangle][0], triangles[triangle][2]);
}

}
