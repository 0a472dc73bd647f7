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
    const bool isEven = (corners[0] < corners[1]) ^ (corners[1] < corners[2]) ^ (corners[0] < corners[2]);
    return isEven ? hash : -hash;
}

/// What tells whether pieces are closed, without a list of edges.
struct Balance
{
    std::uint64_t edges = 0;     ///< 0 when each edge is passed as often one way as the other
    std::uint64_t triangles = 0; ///< 0 when each triangle has a twin that faces the other way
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

void Enclose(LoosePieces& pieces, const std::vector<std::uint32_t>& members, std::uint32_t number)
{
    pieces.isClosed[number] = true;
    for (const std::uint32_t member : members)
        pieces.enclosedBy[member] = number;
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

/// Encloses what it can of the piece.
/// @returns the rest
OpenSurface EnclosePiece(LoosePieces& pieces, const DoubtfulPiece& piece, std::uint32_t number,
                         std::span<const cadcam::vxTPoint3d<float>> points)
{
    const auto select = [&](const std::vector<std::uint32_t>& triangles)
    { return OpenSurface{triangles, piece.FindRims(triangles, points)}; };
    const std::vector<std::uint32_t>& members = piece.GetMembers();
    OpenSurface all = select(members);
    if (members.size() < FewestToEnclose)
        return all;
    const bool mayBePaired = std::ranges::none_of(all.rims, [](const Rim& rim) { return rim.passes % 2 != 0; });
    const std::vector<bool> turns = mayBePaired ? piece.FindTurns() : std::vector<bool>();
    for (std::size_t i = 0; i < turns.size(); ++i)
        if (turns[i])
            pieces.turned.push_back(members[i]);
    if (!turns.empty() || all.IsTight())
    {
        Enclose(pieces, members, number);
        return {};
    }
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
        balances[piece].triangles += HashTriangle(corners[i]);
    }
    for (const Balance& balance : balances)
        pieces.isClosed.push_back(balance.edges == 0 && balance.triangles != 0);
    if (std::ranges::find(pieces.isClosed, false) == pieces.isClosed.end())
        return pieces;

    Grouped<std::uint32_t> doubtful(balances.size(),
                                    [&](const auto& add)
                                    {
                                        for (std::uint32_t i = 0; i < triangles.size(); ++i)
                                            if (const std::uint32_t piece = pieces.enclosedBy[i];
                                                !pieces.isClosed[piece])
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
        const OpenSurface rest = EnclosePiece(pieces, DoubtfulPiece(corners, ranks, members), number, mesh.GetPoints());
        if (rest.triangles.empty())
            continue;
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
