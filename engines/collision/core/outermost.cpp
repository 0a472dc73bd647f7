/*
 * Finds for each piece the outermost piece that it belongs to, or the piece itself if there is
 * none. Search looks from places on the surface of a piece and keeps the larger pieces that
 * enclose or touch all of these places. The constructor does this for every piece; GetOutermost
 * then follows solids and cavities inwards from the largest, and at last sets apart cavities that
 * overlap. The sign of a volume tells solids and cavities apart.
 */
#include <engines/collision/core/outermost.h>

#include <engines/collision/core/Grouped.h>
#include <engines/collision/core/pieces.h>
#include <engines/collision/core/sidebyside.h>
#include <engines/collision/core/winding.h>

#include <algorithm>
#include <cmath>
#include <set>
#include <span>

namespace collision
{
namespace
{

/// The pieces around another one.
struct Surroundings
{
    std::vector<std::uint32_t> all;                ///< around the whole of it, the largest first
    std::set<std::vector<std::uint32_t>> ofPlaces; ///< around some place of its surface

    // Keeps in all only what encloses or touches this place too, so the list can shrink but never
    // grow, and its order by size stays. Pieces that merely touch aren't noted in ofPlaces.
    void Add(const PiecesAround& place)
    {
        ofPlaces.insert(place.enclosing);
        const auto isElsewhere = [&](std::uint32_t piece)
        {
            return std::ranges::find(place.enclosing, piece) == place.enclosing.end() &&
                   std::ranges::find(place.touching, piece) == place.touching.end();
        };
        std::erase_if(all, isElsewhere);
    }
    void Add(const Surroundings& other)
    {
        ofPlaces.insert(other.ofPlaces.begin(), other.ofPlaces.end());
        std::erase_if(all, [&](std::uint32_t piece) { return std::ranges::find(other.all, piece) == other.all.end(); });
    }
};

class Search
{
public:
    Search(const Tree& tree, const std::vector<std::uint32_t>& enclosedBy, const std::vector<bool>& areTwoSided,
           const std::vector<double>& volumes)
        : m_tree(tree),
          m_enclosedBy(enclosedBy),
          m_areTwoSided(areTwoSided),
          m_volumes(volumes),
          m_triangles(volumes.size(),
                      [&](const auto& add)
                      {
                          for (std::uint32_t i = 0; i < enclosedBy.size(); ++i)
                              if (enclosedBy[i] != LoosePieces::None)
                                  add(enclosedBy[i], i);
                      }),
          m_around(volumes.size())
    {
        // Each call writes its own entry of m_around and reads no other, so their order doesn't
        // matter. m_triangles has to be complete by now.
        DoEach(enclosedBy.size(),
               volumes.size(),
               [&](std::size_t piece) { m_around[piece] = LookAround(static_cast<std::uint32_t>(piece)); });
    }

    [[nodiscard]] std::vector<std::uint32_t> GetOutermost() const
    {
        std::vector<std::uint32_t> outermost;
        for (std::uint32_t piece = 0; piece < m_around.size(); ++piece)
            outermost.push_back(SelectOutermost(piece, m_around[piece].all));
        LeaveOutOverlapping(outermost);
        return outermost;
    }

private:
    [[nodiscard]] bool AreAlike(std::uint32_t first, std::uint32_t second) const noexcept
    {
        return (m_volumes[first] < 0) == (m_volumes[second] < 0);
    }

    /// What stands in a cavity is no part of what is around that.
    /// @param around the largest first
    [[nodiscard]] std::uint32_t SelectOutermost(std::uint32_t piece, const std::vector<std::uint32_t>& around) const
    {
        // Pieces of the same kind as the current outermost one lead deeper, others lead out again.
        // In solid A the depth is 1 and A is the result. In a cavity B of A it is back at 0, so
        // the piece stands for itself. With another solid C inside B, C is the result.
        std::uint32_t outermost = piece;
        int depth = 0;
        for (const std::uint32_t other : around)
        {
            if (depth == 0)
                outermost = other;
            depth += AreAlike(other, outermost) ? 1 : -1;
        }
        return depth == 0 ? piece : outermost;
    }

    /// All of a cavity has to be looked at, but of most others only one triangle.
    [[nodiscard]] Surroundings LookAround(std::uint32_t piece)
    {
        constexpr std::size_t few = 1000;
        const std::span<const std::uint32_t> triangles = m_triangles[piece];
        if (triangles.empty())
            return {};
        const PiecesAround first = LookFrom(triangles[0], piece);
        // What is around the whole piece is also around its first place, so this place gives all
        // candidates and the others only remove some.
        Surroundings around{SelectLarger(piece, first), {}};
        around.Add(first);
        const auto isDecided = [&]
        {
            // Nothing is left, or both the largest piece around and the selected one are of the
            // same kind as this piece. A cavity in a solid fails this as long as the solid
            // remains, so all its triangles get looked at.
            return around.all.empty() ||
                   (AreAlike(piece, around.all.front()) && AreAlike(piece, SelectOutermost(piece, around.all)));
        };
        std::size_t next = 1;
        for (; next < std::min(few, triangles.size()) && !isDecided(); ++next)
            around.Add(LookFrom(triangles[next], piece));
        if (isDecided())
            return around;
        const std::span<const std::uint32_t> others = triangles.subspan(next);
        // Each part starts from what is known and changes only its own copy. With 2500 others
        // there are three parts, the last with 500; with 2000 the third has nothing to do and
        // changes nothing when it is added.
        std::vector<Surroundings> parts(others.size() / few + 1, around);
        DoEach(others.size(),
               parts.size(),
               [&](std::size_t part)
               {
                   for (std::size_t i = part * few; i < std::min((part + 1) * few, others.size()); ++i)
                       parts[part].Add(LookFrom(others[i], piece));
               });
        for (const Surroundings& part : parts)
            around.Add(part);
        return around;
    }

    [[nodiscard]] PiecesAround LookFrom(std::uint32_t triangle, std::uint32_t piece) const
    {
        const Triangle& corners = m_tree.GetTriangles()[triangle];
        const Vector middle = GetMiddle(corners);
        // Lies inside the triangle, a thousandth of the way from the corner to the middle.
        const Vector place = middle + 0.999 * (Vector(corners[0]) - middle); // the corner may belong to others, too
        return FindPiecesAround(m_tree, m_enclosedBy, piece, place);
    }

    [[nodiscard]] std::vector<std::uint32_t> SelectLarger(std::uint32_t piece, const PiecesAround& place) const
    {
        constexpr double rounding = 1e-6; // by which those in the same place differ
        const auto getSize = [&](std::uint32_t each) { return std::abs(m_volumes[each]); };
        std::vector<std::uint32_t> larger;
        for (const std::vector<std::uint32_t>* const pieces : {&place.enclosing, &place.touching})
            std::ranges::copy_if(*pieces,
                                 std::back_inserter(larger),
                                 [&](std::uint32_t other)
                                 {
                                     // Copies of the same solid differ by rounding at most, and
                                     // neither may count as being around the other. Sizes go
                                     // without sign, because cavities have negative volumes.
                                     return getSize(other) > (1 + rounding) * getSize(piece) &&
                                            m_areTwoSided[other] == m_areTwoSided[piece];
                                 });
        std::ranges::stable_sort(larger, std::ranges::greater(), getSize);
        return larger;
    }

    /// Cavities don't reach into each other. Where some seem to, at least one is a solid that is inside out, and all of
    /// them count as such.
    void LeaveOutOverlapping(std::vector<std::uint32_t>& outermost) const
    {
        // All decisions rest on this copy, so that pieces set apart on the way don't change what
        // counts as a cavity for later ones.
        const std::vector<std::uint32_t> found = outermost;
        for (std::uint32_t piece = 0; piece < found.size(); ++piece)
        {
            const auto isCavity = [&](std::uint32_t other)
            { return found[other] == found[piece] && !AreAlike(other, found[other]); };
            if (!isCavity(piece))
                continue;
            const std::vector<std::uint32_t>& around = m_around[piece].all;
            // Asks for places where at least half of the enclosing pieces are cavities of the same
            // outermost piece. With that solid and one other cavity there, it is 1 of 2, which is
            // enough. If the other cavity isn't around the whole piece, the two overlap, and each
            // becomes its own outermost one.
            for (const std::vector<std::uint32_t>& enclosing : m_around[piece].ofPlaces)
                if (2 * std::ranges::count_if(enclosing, isCavity) >= std::ranges::ssize(enclosing))
                    for (const std::uint32_t other : enclosing)
                        if (isCavity(other) && std::ranges::find(around, other) == around.end())
                        {
                            outermost[piece] = piece;
                            outermost[other] = other;
                        }
        }
    }

    const Tree& m_tree;
    // The piece of each triangle, or LoosePieces::None. Like the other references, it has to
    // outlive the search.
    const std::vector<std::uint32_t>& m_enclosedBy;
    const std::vector<bool>& m_areTwoSided;
    const std::vector<double>& m_volumes;
    Grouped<std::uint32_t> m_triangles; ///< of each piece
    std::vector<Surroundings> m_around; ///< each piece
};

} // namespace

std::vector<std::uint32_t> FindOutermost(const Tree& tree, const std::vector<std::uint32_t>& enclosedBy,
                                         const std::vector<bool>& areTwoSided, const std::vector<double>& volumes)
{
    return Search(tree, enclosedBy, areTwoSided, volumes).GetOutermost();
}

} // namespace collision
