/*
 * Sorts the triangles of a mesh into pieces that enclose something and a rest that stays open.
 * FindPieces groups triangles by common points, parts solids that merely meet, and accepts pieces
 * whose edges balance; the others go through EnclosePiece, which may turn triangles or leave some
 * out. FindLoosePieces runs this once more with near points joined if open rims suggest it, then
 * tries all open triangles together. The steps share LoosePieces::enclosedBy, which is an index
 * until triangles are set to None, so their order matters.
 */
#include <engines/collision/core/pieces.h>

#include <engines/collision/core/DoubtfulPiece.h>
#include <engines/collision/core/Grouped.h>
#include <engines/collision/core/JoinedSets.h>
#include <engines/collision/core/Pose.h>
#include <engines/collision/core/drawnsolids.h>
#include <engines/collision/core/hashes.h>
#include <engines/collision/core/rims.h>

#include <algorithm>
#include <bit>
#include <iterator>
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
    // A power of two, so that a mask finds the slot, and more than twice the number of points, so
    // that free slots remain and each search ends. 5 points get bit_ceil(6) * 2 = 16 slots, no
    // points get 2.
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
        // This is the lowest index among equal points, as i rises and the first to come keeps the
        // slot.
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

bool HasThreeCorners(const Corners& triangle) noexcept
{
    const auto& [a, b, c] = triangle;
    return a != b && b != c && c != a;
}

/// What tells whether a piece is closed, without a list of edges.
struct Balance
{
    std::uint64_t edges = 0;     ///< 0 when each edge is passed as often one way as the other
    std::uint32_t triangles = 0; ///< with three corners
    // Stays 0 until GroupByPiece fills it in. When it equals triangles, each one has its opposite
    // in the same place, and balanced edges prove no inside. Pieces of mere points and lines have
    // 0 of both, so they aren't closed either.
    std::uint32_t twins = 0;     ///< of these

    void Add(const Corners& triangle) noexcept
    {
        const auto& [a, b, c] = triangle;
        // Opposite passes cancel in whatever order the triangles come, even when the unsigned sum
        // wraps around. A triangle with only two different corners passes its edge there and back.
        edges += HashEdge(a, b) + HashEdge(b, c) + HashEdge(c, a);
        triangles += HasThreeCorners(triangle) ? 1 : 0;
    }

    /// Solids that were drawn from both sides are closed by something else.
    [[nodiscard]] bool IsClosed() const noexcept { return edges == 0 && twins != triangles; }
};

// A tetrahedron is the least that has an inside. Two triangles back to back have balanced edges,
// too, but nothing between them.
constexpr std::size_t FewestToEnclose = 4; ///< triangles

/// Joins triangles that have an edge to themselves, but for others of the same piece.
/// @param areCounted for each piece
JoinedSets FindSheets(std::span<const Corners> corners, std::span<const std::uint32_t> pieceOf,
                      const std::vector<bool>& areCounted, std::size_t pointCount)
{
    struct EdgeUse
    {
        std::uint32_t high;
        std::uint32_t triangle;
    };
    // Each edge is filed under its lower point, so that both directions meet: 7 to 3 and 3 to 7
    // are both found at 3 with high 7.
    Grouped<EdgeUse> byLowPoint(pointCount,
                                [&](const auto& add)
                                {
                                    for (std::uint32_t i = 0; i < corners.size(); ++i)
                                        if (const auto& [a, b, c] = corners[i];
                                            HasThreeCorners(corners[i]) && areCounted[pieceOf[i]])
                                        {
                                            add(std::min(a, b), {std::max(a, b), i});
                                            add(std::min(b, c), {std::max(b, c), i});
                                            add(std::min(c, a), {std::max(c, a), i});
                                        }
                                });
    JoinedSets sheets(corners.size());
    const auto getPiece = [&](const EdgeUse& use) { return pieceOf[use.triangle]; };
    for (std::size_t point = 0; point < pointCount; ++point)
    {
        const std::span<EdgeUse> uses = byLowPoint[point];
        std::ranges::sort(uses, {}, &EdgeUse::high);
        for (auto first = uses.begin(); first != uses.end();)
        {
            const auto last =
                std::find_if(first, uses.end(), [&](const EdgeUse& use) { return use.high != first->high; });
            // Two uses need no sorting, as they are neighbours anyway. Three by the pieces 7, 3
            // and 7 become 3, 7, 7, and the last two can be joined.
            if (last - first > 2)
                std::ranges::sort(first, last, {}, getPiece);
            while (first != last)
            {
                const auto next = std::find_if(
                    first, last, [&, piece = getPiece(*first)](const EdgeUse& use) { return getPiece(use) != piece; });
                // Where two cubes touch along an edge, four triangles share it, and the edge
                // doesn't tell which belong together. None are joined by it then, though other
                // edges may still join them.
                if (next - first == 2)
                    sheets.Join(first[0].triangle, first[1].triangle);
                first = next;
            }
        }
    }
    return sheets;
}

/// Pieces that aren't one surface, but several which meet in corners, edges or triangles.
std::vector<bool> FindMixed(const LoosePieces& pieces, JoinedSets& sheets, std::span<const Corners> corners)
{
    std::vector<bool> haveSheet(pieces.points.size());
    std::vector<bool> areMixed(pieces.points.size());
    for (std::uint32_t i = 0; i < corners.size(); ++i)
        if (sheets.Find(i) == i && HasThreeCorners(corners[i]))
        {
            const std::uint32_t piece = pieces.enclosedBy[i];
            // The first sheet of a piece finds false here, each further one true. So a piece is
            // mixed from its second sheet on and stays so.
            areMixed[piece] = haveSheet[piece];
            haveSheet[piece] = true;
        }
    return areMixed;
}

/// Solids that were drawn one after the other become pieces of their own.
/// @param areMixed gets to know of these
/// @param corners of copies become a point
void PartByOrder(LoosePieces& pieces, std::vector<bool>& areMixed, std::span<Corners> corners,
                 std::span<const cadcam::vxTPoint3d<float>> points)
{
    Grouped<std::uint32_t> mixed(areMixed.size(),
                                 [&](const auto& add)
                                 {
                                     for (std::uint32_t i = 0; i < corners.size(); ++i)
                                         if (areMixed[pieces.enclosedBy[i]] && HasThreeCorners(corners[i]))
                                             add(pieces.enclosedBy[i], i);
                                 });
    // Taken before the loop, in which areMixed grows: the solids that are added there aren't
    // looked up in mixed.
    const auto pieceCount = static_cast<std::uint32_t>(areMixed.size());
    for (std::uint32_t piece = 0; piece < pieceCount; ++piece)
    {
        const std::span<const std::uint32_t> members = mixed[piece];
        if (members.empty())
            continue;
        const DrawnSolids drawn = FindDrawnSolids(members, corners, points);
        pieces.areUnclear = pieces.areUnclear || drawn.isUnclear;
        // New pieces are numbered from here on: after 3 pieces, the solids 0 and 1 become 3 and 4.
        // This needs areMixed and areTwoSided to be equally long, so both grow by the same number
        // below.
        const auto first = static_cast<std::uint32_t>(areMixed.size());
        for (std::size_t i = 0; i < members.size(); ++i)
        {
            // Triangles without a solid keep the number of the old piece.
            if (drawn.solidOf[i] != DrawnSolids::None)
                pieces.enclosedBy[members[i]] = first + drawn.solidOf[i];
            if (drawn.isCopy[i])
            {
                pieces.copies.push_back(members[i]);
                // FindSheets passes over triangles without three corners, so the copy no longer
                // adds uses to the edges of the original, which could keep these from joining.
                corners[members[i]].fill(corners[members[i]][0]);
            }
        }
        // The new pieces count as mixed, so that PartBySheets may divide them further.
        areMixed.resize(first + drawn.isTwoSided.size(), true);
        pieces.areTwoSided.insert(pieces.areTwoSided.end(), drawn.isTwoSided.begin(), drawn.isTwoSided.end());
    }
}

/// Solids that only have corners or edges in common become pieces of their own.
void PartBySheets(LoosePieces& pieces, JoinedSets sheets, const std::vector<bool>& areMixed,
                  std::span<const Corners> corners)
{
    std::vector<Balance> balances(corners.size()); // of the sheets, each by its first triangle
    for (std::uint32_t i = 0; i < corners.size(); ++i)
        balances[sheets.Find(i)].Add(corners[i]);
    // Only sheets whose edges balance without help from others may leave their piece. The least
    // number keeps out two triangles back to back.
    const auto isSolid = [&](std::uint32_t sheet)
    { return balances[sheet].edges == 0 && balances[sheet].triangles >= FewestToEnclose; };
    // One owner keeps the number of a piece. If something in it is no solid, that is the owner and
    // all solids get new numbers; otherwise the first solid keeps it.
    std::vector<bool> areTaken(pieces.areTwoSided.size()); // by what is no solid, or by the first one
    for (std::uint32_t i = 0; i < corners.size(); ++i)
        if (HasThreeCorners(corners[i]) && !isSolid(sheets.Find(i)))
            areTaken[pieces.enclosedBy[i]] = true;
    for (std::uint32_t i = 0; i < corners.size(); ++i)
    {
        const std::uint32_t sheet = sheets.Find(i);
        std::uint32_t& piece = pieces.enclosedBy[i];
        if (!isSolid(sheet) || !areMixed[piece])
            continue;
        // A sheet goes by its first triangle, which the loop has passed already, so its number is
        // final. The triangle at hand still has its old number, and only old ones may be looked up
        // in areMixed and areTaken: new ones lie beyond their ends.
        if (sheet != i)
            piece = pieces.enclosedBy[sheet];
        else if (areTaken[piece])
        {
            pieces.areTwoSided.push_back(pieces.areTwoSided[piece]);
            piece = static_cast<std::uint32_t>(pieces.areTwoSided.size() - 1);
        }
        else
            areTaken[piece] = true;
    }
}

/// Leaves out the numbers of pieces that have given all their triangles to others.
void NumberAgain(LoosePieces& pieces)
{
    // Numbers are given in the order of first use: 4, 2, 4, 5 becomes 0, 1, 0, 2. The points of
    // the pieces stay as they are, one for all that hangs together, so these numbers are no index
    // into them.
    std::vector<std::uint32_t> numbers(pieces.areTwoSided.size(), LoosePieces::None);
    std::vector<bool> areTwoSided;
    for (std::uint32_t& piece : pieces.enclosedBy)
    {
        if (numbers[piece] == LoosePieces::None)
        {
            numbers[piece] = static_cast<std::uint32_t>(areTwoSided.size());
            areTwoSided.push_back(pieces.areTwoSided[piece]);
        }
        piece = numbers[piece];
    }
    pieces.areTwoSided = std::move(areTwoSided);
}

/// Solids become pieces of their own where they have corners, edges or triangles in common: some may be inside out, or
/// cavities.
/// @param corners of triangles that were drawn again become a point
void PartSolids(LoosePieces& pieces, std::span<Corners> corners, std::span<const cadcam::vxTPoint3d<float>> points)
{
    const std::vector<bool> all(pieces.points.size(), true);
    pieces.areTwoSided.resize(all.size());
    JoinedSets sheets = FindSheets(corners, pieces.enclosedBy, all, points.size());
    std::vector<bool> areMixed = FindMixed(pieces, sheets, corners);
    if (std::ranges::find(areMixed, true) == areMixed.end())
        return;
    PartByOrder(pieces, areMixed, corners, points);
    // Sheets are sought again because PartByOrder has changed piece numbers and the corners of
    // copies. An edge that four triangles of one piece shared may now have two in each of two
    // pieces, which can be joined.
    PartBySheets(pieces, FindSheets(corners, pieces.enclosedBy, areMixed, points.size()), areMixed, corners);
    NumberAgain(pieces);
}

/// @param balances get to know of them
Grouped<Twins> GroupByPiece(std::span<const Twins> found, std::span<const std::uint32_t> pieceOf,
                            std::vector<Balance>& balances)
{
    // An entry stands for count pairs. A box of 12 triangles that was drawn from both sides gives
    // 12 entries of count 1, hence 24 twins among 24 triangles, and IsClosed says no. So the
    // balances mustn't be asked before this.
    for (const Twins& twins : found)
        balances[pieceOf[twins.triangles[0]]].twins += 2 * twins.count;
    return {balances.size(),
            [&](const auto& add)
            {
                for (const Twins& twins : found)
                    add(pieceOf[twins.triangles[0]], twins);
            }};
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

/// Gives the points of these triangles numbers from 0 on.
void RankPoints(std::span<const std::uint32_t> members, std::span<const Corners> corners,
                std::vector<std::uint32_t>& ranks)
{
    // The ranks have room for the whole mesh and still hold numbers of earlier pieces. Clearing
    // only the points of these triangles keeps the work in proportion to the piece; other entries
    // mean nothing afterwards.
    for (const std::uint32_t member : members)
        for (const std::uint32_t corner : corners[member])
            ranks[corner] = LoosePieces::None;
    std::uint32_t count = 0;
    for (const std::uint32_t member : members)
        for (const std::uint32_t corner : corners[member])
            if (ranks[corner] == LoosePieces::None)
                ranks[corner] = count++;
}

/// Triangles that enclose nothing by themselves.
struct OpenSurface
{
    std::vector<std::uint32_t> triangles;
    std::vector<Rim> rims;

    [[nodiscard]] bool IsTight() const { return triangles.size() >= FewestToEnclose && AreTight(rims); }
};

/// @returns nothing for a surface that is open, else those that face the wrong way
std::optional<std::vector<std::uint32_t>> FindTurned(const DoubtfulPiece& piece, const OpenSurface& surface,
                                                     std::span<const cadcam::vxTPoint3d<float>> points)
{
    const std::vector<std::uint32_t>& all = surface.triangles;
    if (all.size() < FewestToEnclose)
        return {};
    // Holes alone leave odd rims.
    const bool mayBeTurned =
        surface.rims.empty() || std::ranges::any_of(surface.rims, [](const Rim& rim) { return rim.passes % 2 == 0; });
    // Two neighbours that face different ways pass their edge twice in the same direction, an even
    // number, while a hole leaves 1. Turning only counts if the rims that remain after it are
    // tight.
    if (const auto areTurned = mayBeTurned ? piece.FindTurned(all) : std::nullopt;
        areTurned && AreTight(piece.FindRims(all, points, *areTurned)))
    {
        std::vector<std::uint32_t> turned;
        for (std::size_t i = 0; i < all.size(); ++i)
            if ((*areTurned)[i])
                turned.push_back(all[i]);
        return turned;
    }
    // An empty list means closed with nothing to turn, no list at all means open.
    return surface.IsTight() ? std::optional<std::vector<std::uint32_t>>(std::in_place) : std::nullopt;
}

/// Encloses what it can of these triangles of a piece.
/// @returns the rest
OpenSurface EncloseMembers(LoosePieces& pieces, const DoubtfulPiece& piece, std::uint32_t number,
                           const std::vector<std::uint32_t>& members, std::span<const cadcam::vxTPoint3d<float>> points)
{
    const auto select = [&](const std::vector<std::uint32_t>& triangles)
    { return OpenSurface{triangles, piece.FindRims(triangles, points)}; };
    OpenSurface all = select(members);
    if (const auto turned = FindTurned(piece, all, points))
    {
        // All members are enclosed, and the empty surface says so: EnclosePiece compares sizes to
        // learn whether anything was.
        Enclose(pieces, members, number, *turned);
        return {};
    }
    if (members.size() < FewestToEnclose)
        return all;
    // These must come in ascending order for the binary search below.
    const std::vector<std::uint32_t> strays = piece.FindStrays(members);
    if (strays.empty())
        return all;
    std::vector<std::uint32_t> others;
    std::ranges::copy_if(members,
                         std::back_inserter(others),
                         [&](std::uint32_t member) { return !std::ranges::binary_search(strays, member); });
    // Up to here nothing in pieces has changed, so giving up leaves no trace. The others have to
    // be tight the way they face, since turning isn't tried without the strays.
    if (!select(others).IsTight())
        return all;
    Enclose(pieces, others, number);
    // The strays get rims of their own, as those of all members were counted together with the
    // others.
    return select(strays);
}

/// Whether solids that were drawn from both sides may consist of them.
bool MayEnclose(const DoubtfulPiece& piece, std::span<const Twins> twins)
{
    // Pairs in the same place cancel two by two: a count of 1 or 3 leaves one, a count of 2 none.
    // One triangle of each entry is enough to stand for its place.
    std::vector<std::uint32_t> odd;
    for (const Twins& each : twins)
        if (each.count % 2 != 0)
            odd.push_back(each.triangles[0]);
    return odd.size() >= FewestToEnclose && piece.AreEven(odd);
}

struct Remainder
{
    OpenSurface open;
    bool hasTwins = false; ///< that were left out, as they have to be looked at by themselves
};

/// Solids that were drawn from both sides don't count at first, nor do walls between others: without them, the rest is
/// closed.
Remainder EnclosePiece(LoosePieces& pieces, const DoubtfulPiece& piece, std::uint32_t number,
                       std::span<const Twins> twins, std::span<const cadcam::vxTPoint3d<float>> points)
{
    const std::vector<std::uint32_t>& singles = piece.GetSingles();
    const std::vector<std::uint32_t>& all = piece.GetMembers();
    if (!twins.empty() && !singles.empty())
    {
        OpenSurface rest = EncloseMembers(pieces, piece, number, singles, points);
        // A rest of full size means that nothing was enclosed and pieces is unchanged. If the
        // twins can't enclose anything either, the attempt at the end takes them together with the
        // singles.
        if (rest.triangles.size() < singles.size() || MayEnclose(piece, twins))
            return {std::move(rest), true};
    }
    else if (!twins.empty() &&
             (MayEnclose(piece, twins) || FindTurned(piece, {all, piece.FindRims(all, points)}, points).has_value()))
        return {{}, true};
    // Twins that get here are treated like other triangles, so hasTwins is false to keep them out
    // of the lots.
    return {EncloseMembers(pieces, piece, number, all, points), false};
}

struct Findings
{
    LoosePieces pieces;
    OpenSurface open;
    // Those that gave triangles to open. The first one lends its number if all of these are closed
    // together.
    std::vector<std::uint32_t> openPieces;
};

// Entry i of corners and of triangles is the same triangle. The corners of copies are overwritten,
// so another run needs fresh ones.
Findings FindPieces(std::span<Corners> corners, std::span<const Triangle> triangles,
                    std::span<const cadcam::vxTPoint3d<float>> points)
{
    const std::size_t pointCount = points.size();
    JoinedSets sets(pointCount);
    for (const Corners& triangle : corners)
    {
        sets.Join(triangle[0], triangle[1]);
        sets.Join(triangle[1], triangle[2]);
    }

    Findings findings;
    auto& [pieces, open, openPieces] = findings;
    std::vector<std::uint32_t> pieceOfSet(pointCount, LoosePieces::None);
    for (std::size_t i = 0; i < triangles.size(); ++i)
    {
        // Any corner would do, as all three are in one set. Pieces are numbered in the order of
        // their first triangles.
        std::uint32_t& piece = pieceOfSet[sets.Find(corners[i][0])];
        if (piece == LoosePieces::None)
        {
            piece = static_cast<std::uint32_t>(pieces.points.size());
            pieces.points.push_back(triangles[i][0]);
        }
        pieces.enclosedBy.push_back(piece);
    }
    PartSolids(pieces, corners, points);
    std::vector<Balance> balances(pieces.areTwoSided.size());
    for (std::size_t i = 0; i < triangles.size(); ++i)
        balances[pieces.enclosedBy[i]].Add(corners[i]);
    // This grouping and the next one go by enclosedBy, so both have to be made before the loop
    // sets triangles to None.
    Grouped<Twins> twins = GroupByPiece(FindTwins(corners, pieces.enclosedBy, pointCount), pieces.enclosedBy, balances);
    for (const Balance& balance : balances)
        pieces.isClosed.push_back(balance.IsClosed());
    // Pieces that balance and have no twins need no closer look; open and both lots stay empty.
    if (std::ranges::none_of(balances,
                             [](const Balance& balance) { return balance.twins != 0 || !balance.IsClosed(); }))
        return findings;

    Grouped<std::uint32_t> doubtful(balances.size(),
                                    [&](const auto& add)
                                    {
                                        for (std::uint32_t i = 0; i < triangles.size(); ++i)
                                            if (!balances[pieces.enclosedBy[i]].IsClosed())
                                                add(pieces.enclosedBy[i], i);
                                    });
    std::vector<std::uint32_t> ranks(pointCount);
    std::array<std::vector<Twins>, 2> lots;
    for (std::uint32_t number = 0; number < balances.size(); ++number)
    {
        // These belong nowhere until EnclosePiece gives the number back to those it encloses. For
        // closed pieces the list is empty, and their triangles keep the number.
        for (const std::uint32_t member : doubtful[number])
            pieces.enclosedBy[member] = LoosePieces::None;
        if (!balances[number].IsClosed())
        {
            RankPoints(doubtful[number], corners, ranks);
            const auto [rest, hasTwins] =
                EnclosePiece(pieces, DoubtfulPiece(corners, ranks, doubtful[number]), number, twins[number], points);
            open.triangles.insert(open.triangles.end(), rest.triangles.begin(), rest.triangles.end());
            open.rims.insert(open.rims.end(), rest.rims.begin(), rest.rims.end());
            if (!rest.triangles.empty())
                openPieces.push_back(number);
            // The twins took part with the rest already and mustn't show up in the lots as well.
            // Those of closed pieces always get there.
            if (!hasTwins)
                continue;
        }
        // A count of 1 or 3 goes to the first lot, a count of 2 to the second.
        for (const Twins& each : twins[number])
            lots[each.count % 2 != 0 ? 0 : 1].push_back(each);
    }
    for (std::size_t lot = 0; lot < lots.size(); ++lot)
        pieces.twinSheets[lot] = FindTwinSheets(std::move(lots[lot]), corners, points);
    return findings;
}

} // namespace

LoosePieces FindLoosePieces(const cadcam::vxTMesh<float>& mesh, std::span<const Triangle> triangles)
{
    std::vector<Corners> corners = NumberCorners(mesh);
    Findings findings = FindPieces(corners, triangles, mesh.GetPoints());
    // Done only once. An empty list means that no two ends are near each other, and the first
    // findings stand.
    if (const auto joined = JoinNearEnds(mesh.GetPoints(), findings.open.rims); !joined.empty())
    {
        // Numbered afresh, as the first run may have shrunk copies to points.
        corners = NumberCorners(mesh);
        for (Corners& triangle : corners)
            for (std::uint32_t& corner : triangle)
                corner = joined[corner];
        findings = FindPieces(corners, triangles, mesh.GetPoints());
    }
    // A single open piece was tried by itself already, so only two or more can gain from being
    // tried together. All their triangles then get the number of the first.
    auto& [pieces, open, openPieces] = findings;
    // Faces that were divided into triangles one by one may be closed together.
    if (openPieces.size() > 1 && open.IsTight())
        Enclose(pieces, open.triangles, openPieces[0]);
    else
        pieces.open = std::move(open.triangles);
    // This comes last, because earlier steps use enclosedBy as an index, where None would be out
    // of range, and Enclose may have given copies a number again.
    for (const std::uint32_t copy : pieces.copies)
        pieces.enclosedBy[copy] = LoosePieces::None;
    // The name is bound to a part of findings, which would be copied without the move.
    return std::move(pieces);
}

void Turn(std::span<Triangle> triangles, const LoosePieces& pieces)
{
    // Swapping two corners reverses the way round: a, b, c becomes c, b, a. A second call with the
    // same pieces would undo the first.
    for (const std::uint32_t triangle : pieces.turned)
        std::swap(triangles[triangle][0], triangles[triangle][2]);
}

}
