#include <engines/collision/core/pieces.h>

#include <engines/collision/core/Pose.h>
#include <engines/collision/core/rims.h>

#include <algorithm>
#include <bit>
#include <map>
#include <numeric>
#include <unordered_map>
#include <utility>

namespace collision
{
namespace
{

using Corners = std::array<std::uint32_t, 3>; ///< by number

/// Spreads numbers that are close together over the whole range.
std::uint64_t Mix(std::uint64_t value) noexcept
{
    value = (value ^ (value >> 30)) * 0xbf58476d1ce4e5b9;
    value = (value ^ (value >> 27)) * 0x94d049bb133111eb;
    return value ^ (value >> 31);
}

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

/// A number for each way round the edge; those of opposite ways add up to 0.
std::uint64_t HashEdge(std::uint32_t from, std::uint32_t to) noexcept
{
    const std::uint64_t hash = Mix(std::uint64_t{std::min(from, to)} << 32 | std::max(from, to));
    return from == to ? 0 : from < to ? hash : -hash;
}

/// The same for triangles and the way they face.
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

/// One piece whose edges don't cancel out, or whose triangles do.
class DoubtfulPiece
{
public:
    /// Of triangles in the same place only the first is kept.
    DoubtfulPiece(const std::vector<Corners>& corners, const std::vector<std::uint32_t>& members)
    {
        std::vector<std::pair<Corners, std::uint32_t>> sorted;
        for (const std::uint32_t triangle : members)
        {
            sorted.emplace_back(corners[triangle], triangle);
            std::ranges::sort(sorted.back().first);
        }
        std::ranges::sort(sorted);
        for (std::size_t i = 0; i < sorted.size(); ++i)
        {
            const Corners& own = sorted[i].first;
            if (own[0] != own[1] && own[1] != own[2] && (i == 0 || own != sorted[i - 1].first))
            {
                m_members.push_back(sorted[i].second);
                m_corners.push_back(corners[sorted[i].second]);
            }
        }
    }

    [[nodiscard]] const std::vector<std::uint32_t>& GetMembers() const noexcept { return m_members; }

    /// For each member whether none of its edges has a match: it stands out from the others, or within them.
    [[nodiscard]] std::vector<bool> FindStrayMembers() const
    {
        std::unordered_map<std::uint64_t, int> passes; // of edges: how much more often one way than the other
        const auto forEachEdge = [&](const Corners& corners, const auto& look)
        {
            for (std::size_t edge = 0; edge < 3; ++edge)
            {
                const std::uint32_t from = corners[edge];
                const std::uint32_t to = corners[(edge + 1) % 3];
                look(passes[std::uint64_t{std::min(from, to)} << 32 | std::max(from, to)], from < to ? 1 : -1);
            }
        };
        for (const Corners& corners : m_corners)
            forEachEdge(corners, [](int& sum, int way) { sum += way; });
        std::vector<bool> strays;
        for (const Corners& corners : m_corners)
        {
            bool isStray = true;
            forEachEdge(corners, [&](int sum, int way) { isStray &= sum * way > 0; });
            strays.push_back(isStray);
        }
        return strays;
    }

    /// For each member whether it has to be turned to make the piece closed; empty when that can't be done.
    [[nodiscard]] std::vector<bool> FindTurns() const
    {
        std::vector<std::array<std::uint32_t, 3>> neighbours;
        if (m_members.empty() || !FindNeighbours(neighbours))
            return {};
        enum Side : char
        {
            Unknown,
            Kept,
            Turned
        };
        std::vector<Side> sides(m_members.size(), Unknown);
        std::vector<std::uint32_t> waiting;
        for (std::uint32_t start = 0; start < sides.size(); ++start)
        {
            if (sides[start] != Unknown)
                continue;
            sides[start] = Kept;
            waiting.push_back(start);
            while (!waiting.empty())
            {
                const std::uint32_t member = waiting.back();
                waiting.pop_back();
                for (std::size_t edge = 0; edge < 3; ++edge)
                {
                    const std::uint32_t neighbour = neighbours[member][edge];
                    const bool isSameWay =
                        !Passes(neighbour, m_corners[member][edge], m_corners[member][(edge + 1) % 3]);
                    const Side side = isSameWay == (sides[member] == Kept) ? Kept : Turned;
                    if (sides[neighbour] == Unknown)
                    {
                        sides[neighbour] = side;
                        waiting.push_back(neighbour);
                    }
                    else if (sides[neighbour] != side)
                        return {}; // a surface with one side only
                }
            }
        }
        std::vector<bool> turns;
        for (const Side side : sides)
            turns.push_back(side == Turned);
        return turns;
    }

private:
    /// False when an edge has not exactly two triangles.
    [[nodiscard]] bool FindNeighbours(std::vector<std::array<std::uint32_t, 3>>& neighbours) const
    {
        struct EdgeUse
        {
            std::uint64_t edge;
            std::uint32_t member;
            std::uint32_t place;
        };
        std::vector<EdgeUse> uses;
        uses.reserve(m_corners.size() * 3);
        for (std::uint32_t member = 0; member < m_corners.size(); ++member)
            for (std::uint32_t place = 0; place < 3; ++place)
            {
                const auto [low, high] = std::minmax(m_corners[member][place], m_corners[member][(place + 1) % 3]);
                uses.push_back({std::uint64_t{low} << 32 | high, member, place});
            }
        std::ranges::sort(uses, {}, &EdgeUse::edge);
        neighbours.resize(m_corners.size());
        for (std::size_t i = 0; i < uses.size(); i += 2)
        {
            const bool isPair = i + 1 < uses.size() && uses[i].edge == uses[i + 1].edge &&
                                (i + 2 == uses.size() || uses[i + 2].edge != uses[i].edge);
            if (!isPair)
                return false;
            neighbours[uses[i].member][uses[i].place] = uses[i + 1].member;
            neighbours[uses[i + 1].member][uses[i + 1].place] = uses[i].member;
        }
        return true;
    }

    [[nodiscard]] bool Passes(std::uint32_t member, std::uint32_t from, std::uint32_t to) const noexcept
    {
        const Corners& own = m_corners[member];
        for (std::size_t corner = 0; corner < 3; ++corner)
            if (own[corner] == from && own[(corner + 1) % 3] == to)
                return true;
        return false;
    }

    std::vector<std::uint32_t> m_members;
    std::vector<Corners> m_corners; ///< of the members
};

std::vector<Triangle> Select(std::span<const Triangle> triangles, const std::vector<std::uint32_t>& members)
{
    std::vector<Triangle> selected;
    selected.reserve(members.size());
    for (const std::uint32_t member : members)
        selected.push_back(triangles[member]);
    return selected;
}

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

/// Moves the triangles to the result that keep a piece from being closed.
std::vector<std::uint32_t> TakeStrays(const DoubtfulPiece& piece, std::vector<std::uint32_t>& members)
{
    const std::vector<bool> areStrays = piece.FindStrayMembers();
    std::vector<std::uint32_t> strays;
    std::vector<std::uint32_t> others;
    for (std::size_t i = 0; i < members.size(); ++i)
        (areStrays[i] ? strays : others).push_back(members[i]);
    members = std::move(others);
    return strays;
}

/// Beside closed pieces, one or two triangles with an area can't have been meant to enclose anything.
bool AreOnlyStrays(const LoosePieces& pieces, const std::vector<Triangle>& open)
{
    return std::ranges::find(pieces.isClosed, true) != pieces.isClosed.end() &&
           std::ranges::count_if(open, HasArea) <= 2;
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

    std::map<std::uint32_t, std::vector<std::uint32_t>> doubtful; // triangles by their pieces
    for (std::uint32_t i = 0; i < triangles.size(); ++i)
        if (const std::uint32_t piece = pieces.enclosedBy[i]; !pieces.isClosed[piece])
        {
            doubtful[piece].push_back(i);
            pieces.enclosedBy[i] = LoosePieces::None;
        }
    std::vector<std::uint32_t> open;
    std::vector<std::uint32_t> openPieces;
    for (const auto& [number, members] : doubtful)
    {
        const DoubtfulPiece piece(corners, members);
        std::vector<std::uint32_t> kept = piece.GetMembers();
        const std::vector<bool> turns = piece.FindTurns();
        for (std::size_t i = 0; i < turns.size(); ++i)
            if (turns[i])
                pieces.turned.push_back(kept[i]);
        if (kept.empty())
            continue;
        if (!turns.empty() || AreTight(Select(triangles, kept)))
        {
            Enclose(pieces, kept, number);
            continue;
        }
        const std::vector<std::uint32_t> strays = TakeStrays(piece, kept);
        if (!strays.empty() && AreTight(Select(triangles, kept)))
            Enclose(pieces, std::exchange(kept, {}), number);
        open.insert(open.end(), kept.begin(), kept.end());
        open.insert(open.end(), strays.begin(), strays.end());
        openPieces.push_back(number);
    }
    // Faces that were divided into triangles one by one may be closed together.
    if (openPieces.size() > 1 && AreTight(Select(triangles, open)))
        Enclose(pieces, open, openPieces[0]);
    else
        pieces.hasOpenSurface = !open.empty() && !AreOnlyStrays(pieces, Select(triangles, open));
    return pieces;
}

void Turn(std::span<Triangle> triangles, const LoosePieces& pieces)
{
    for (const std::uint32_t triangle : pieces.turned)
        std::swap(triangles[triangle][0], triangles[triangle][2]);
}

}
