/*
 * Decides for sheets of twin triangles which side is inside a solid, and writes that to the
 * caller's inner sides. EncloseTwoSided hands the work to TwoSided::Enclose, which first drops
 * sheets between solids that are already known, then takes open sheets out of each group while
 * turning the rest outwards, and finally tells cavities from solids. Nearly all answers come from
 * rays that start on sampled triangles, by the walls they pass. The steps share m_sheetOf, whose
 * numbers mean sheets at first and solids later, and the inner sides may only be written once all
 * sheets have been tested against the old ones.
 */
#include <engines/collision/core/twosided.h>

#include <engines/collision/core/sidebyside.h>
#include <engines/collision/core/winding.h>

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <utility>

namespace collision
{
namespace
{

constexpr std::uint32_t Unmarked = ~std::uint32_t{0};
constexpr std::size_t MostLooks = 256; ///< at one sheet: what overlaps others only somewhere is seen by then

/// The same for all triangles in a plane, but for the way they face.
bool IsUpwards(const Triangle& triangle) noexcept
{
    // The sign changes when a triangle is turned over, so it tells the two directions across a
    // plane apart in the same way for each triangle in it.
    constexpr Vector up = {0.53, 0.61, 0.59}; // crooked, so that hardly a plane runs along it
    return Dot(GetNormal(triangle), up) > 0;
}

/// A ray passes the triangle on which it starts.
Passage GetOwn(std::uint32_t triangle, const std::vector<Passage>& passages)
{
    // If the ray did not report its own triangle, it counts as passed at the start with a crossing
    // of 1.
    const auto own = std::ranges::find(passages, triangle, &Passage::triangle);
    return own == passages.end() ? Passage{triangle, 1, true} : *own;
}

/// All the sheets of a mesh, and the solids that they bound.
class TwoSided
{
public:
    // Keeps references to the tree and the inner sides, so both must outlive the object. The
    // tolerance grows with the distance from the origin as well as with the size, since both make
    // the coordinates larger.
    TwoSided(const Tree& tree, std::vector<TwinSheet> sheets, std::vector<std::int8_t>& innerSides)
        : m_tree(tree),
          m_sheets(std::move(sheets)),
          m_innerSides(innerSides),
          m_tolerance(FileRounding * (GetLength(tree.GetCentre()) + tree.GetRadius())),
          m_sheetOf(tree.GetTriangles().size(), Unmarked)
    {
    }

    [[nodiscard]] TwoSidedFindings Enclose()
    {
        // One char for each sheet, because a vector of bool packs several into one byte, and
        // threads that write to neighbouring elements would disturb each other.
        std::vector<char> areBetweenSolids(m_sheets.size()); // several threads write to it
        DoEach(m_tree.GetTriangles().size(),
               m_sheets.size(),
               [&](std::size_t sheet) { areBetweenSolids[sheet] = IsBetweenSolids(m_sheets[sheet]) ? 1 : 0; });
        TwoSidedFindings findings;
        std::map<std::uint32_t, std::vector<std::uint32_t>> groups;
        for (std::uint32_t sheet = 0; sheet < m_sheets.size(); ++sheet)
            if (areBetweenSolids[sheet] == 0)
            {
                // Sheets between solids get no group, so their inner sides stay as they were.
                groups[m_sheets[sheet].group].push_back(sheet);
                findings.isUnclear = findings.isUnclear || !m_sheets[sheet].rims.empty();
            }
        std::vector<std::vector<std::uint32_t>> solids;
        for (auto& [number, members] : groups)
        {
            // Takes the open sheets out of members, so what remains is a closed solid or nothing.
            const std::vector<std::uint32_t> open = TakeOpen(members);
            for (const std::uint32_t sheet : open)
                std::ranges::transform(m_sheets[sheet].twins,
                                       std::back_inserter(findings.open),
                                       [](const Twins& twins) { return twins.triangles[0]; });
            if (!members.empty())
                solids.push_back(std::move(members));
        }
        // Needs the first triangles of all solids to face outwards, which TakeOpen has seen to.
        const std::vector<bool> areCavities = FindCavities(solids);
        for (std::size_t solid = 0; solid < solids.size(); ++solid)
            for (const std::uint32_t sheet : solids[solid])
                SetInnerSides(m_sheets[sheet], areCavities[solid] ? -1 : 1);
        return findings;
    }

private:
    /// Calls back with up to so many triangles from all over the sheet, until the answer is false.
    /// @returns whether it never was
    template <class Look>
    bool LookAround(const TwinSheet& sheet, const Look& look) const
    {
        // A closed sheet of 1000 twins gets a step of 1 + 999 / 256 = 4, which makes 250 looks.
        // One of 10 with rims may have 1 + 10 / 4 = 3, so the step is 1 + 9 / 3 = 4 and it looks
        // at 0, 4 and 8. The sheet must not be empty, or the subtraction would wrap around.
        const std::size_t looks = sheet.rims.empty() ? MostLooks : std::min(MostLooks, 1 + sheet.twins.size() / 4);
        const std::size_t step = 1 + (sheet.twins.size() - 1) / looks;
        for (std::size_t i = 0; i < sheet.twins.size(); i += step)
        {
            const std::uint32_t triangle = sheet.twins[i].triangles[0];
            // Triangles without area are passed over. If that applies to each one chosen, the
            // answer is true without a single look.
            if (HasArea(m_tree.GetTriangles()[triangle]) &&
                !look(triangle, FindPassages(m_tree, triangle, m_tolerance)))
                return false;
        }
        return true;
    }

    [[nodiscard]] bool IsBetweenSolids(const TwinSheet& sheet) const
    {
        // The sum ahead tells whether the place just beyond the sheet is in a solid, and together
        // with those here it tells the same for the place just before it. Both must hold at each
        // look. On the outer wall of a solid, 1 ahead and -1 here add up to 0, so the sheet isn't
        // between solids. Triangles with an inner side of 0 don't count.
        return LookAround(sheet,
                          [&](std::uint32_t, const std::vector<Passage>& passages)
                          {
                              int ahead = 0;
                              int here = 0;
                              for (const Passage& passage : passages)
                                  (passage.isHere ? here : ahead) += m_innerSides[passage.triangle] * passage.crossing;
                              return ahead != 0 && ahead + here != 0;
                          });
    }

    /// Those that end where no other of the group does.
    [[nodiscard]] auto FindLoose(const std::vector<std::uint32_t>& group) const
    {
        using Edge = std::array<double, 6>;
        const auto getEdge = [](const Rim& rim)
        { return Edge{rim.from.x, rim.from.y, rim.from.z, rim.to.x, rim.to.y, rim.to.z}; };
        // Counts how many rims of the group lie at each edge. An odd number, such as 3, means that
        // one of them has no partner, and all sheets at that edge are loose.
        std::map<Edge, std::size_t> counts;
        for (const std::uint32_t sheet : group)
            for (const Rim& rim : m_sheets[sheet].rims)
                ++counts[getEdge(rim)];
        // The counts are moved into the result, so they stay as they were while the caller takes
        // sheets out of the group. It may only be asked about sheets of that group, since at()
        // throws for an unknown edge.
        return [this, counts = std::move(counts), getEdge](std::uint32_t sheet)
        {
            return std::ranges::any_of(m_sheets[sheet].rims,
                                       [&](const Rim& rim) { return counts.at(getEdge(rim)) % 2 != 0; });
        };
    }

    /// Turns the first triangles of a closed group outwards.
    /// @returns sheets that belong to no closed surface. The group goes on without them.
    std::vector<std::uint32_t> TakeOpen(std::vector<std::uint32_t>& group)
    {
        std::vector<std::uint32_t> open;
        const auto take = [&](const auto& isOpen)
        {
            // Despite its name, this is the range of sheets to be taken out: the others are moved
            // to the front, and it is the rest behind them.
            const auto kept = std::ranges::stable_partition(group, std::not_fn(isOpen));
            open.insert(open.end(), kept.begin(), kept.end());
            group.erase(kept.begin(), kept.end());
            return !kept.empty();
        };
        // Without two sides a sheet can't be turned outwards, so these go before the first test.
        take([&](std::uint32_t sheet) { return !m_sheets[sheet].hasTwoSides; });
        // Each round turns the sheets anew, because taking walls away changes what lies ahead of
        // the others. When the group isn't tight though no sheet is loose, all of it goes, so that
        // the loop can't repeat with the same sheets.
        while (!IsClosed(group))
            if (!take(FindLoose(group)))
                take([](std::uint32_t) { return true; });
        return open;
    }

    /// Turns the sheets so that the first triangles face outwards.
    bool IsClosed(const std::vector<std::uint32_t>& group)
    {
        // All sheets are judged before any is turned. The marks must be gone by then too: they sit
        // on the first triangles, and after a swap Mark would clear the wrong ones and leave the
        // old marks behind.
        Mark(group, true);
        std::vector<std::uint32_t> inwards;
        std::ranges::copy_if(
            group, std::back_inserter(inwards), [&](std::uint32_t sheet) { return IsTurnedInwards(sheet); });
        Mark(group, false);
        for (const std::uint32_t sheet : inwards)
            Turn(m_sheets[sheet]);
        std::vector<Rim> rims;
        for (const std::uint32_t sheet : group)
            rims.insert(rims.end(), m_sheets[sheet].rims.begin(), m_sheets[sheet].rims.end());
        return AreTight(std::move(rims));
    }

    void Mark(const std::vector<std::uint32_t>& group, bool isOn)
    {
        // Only the first of two twins is marked. The second lies in the same place and would make
        // each wall count twice.
        for (const std::uint32_t sheet : group)
            for (const Twins& twins : m_sheets[sheet].twins)
                m_sheetOf[twins.triangles[0]] = isOn ? sheet : Unmarked;
    }

    static void Turn(TwinSheet& sheet)
    {
        for (Twins& twins : sheet.twins)
            std::swap(twins.triangles[0], twins.triangles[1]);
        for (Rim& rim : sheet.rims)
            rim.passes = -rim.passes;
        // The two numbers of a pair differ, so a swap turns each earlier one into a later one: 5
        // of 12 become 7.
        sheet.earlier = static_cast<std::uint32_t>(sheet.twins.size()) - sheet.earlier;
    }

    /// By the number of marked walls that are still ahead.
    [[nodiscard]] bool IsTurnedInwards(std::uint32_t sheet) const
    {
        // Each look overwrites the answer, and the first one without another marked wall in the
        // same place ends the search. If there is none, the last look counts.
        bool isInwards = false;
        LookAround(m_sheets[sheet],
                   [&](std::uint32_t triangle, const std::vector<Passage>& passages)
                   {
                       bool isAheadInside = false;
                       bool isAlone = true;
                       const int ownCrossing = GetOwn(triangle, passages).crossing;
                       for (const Passage& passage : passages)
                       {
                           const std::uint32_t other = m_sheetOf[passage.triangle];
                           if (other == Unmarked || passage.triangle == triangle)
                               continue;
                           // Each wall ahead switches between inside and outside. An odd number
                           // means that the ray starts off inside.
                           if (!passage.isHere)
                               isAheadInside = !isAheadInside;
                           else
                           {
                               // Walls that were divided differently lie in the same place. They count as if they lay
                               // behind each other in the order of their numbers.
                               isAlone = false;
                               // The right side tells whether the ray runs upwards. If so, higher
                               // numbers lie ahead, else lower ones. With sheets 3 and 5 in one
                               // plane and rays running upwards, 5 is ahead of 3, but 3 isn't
                               // ahead of 5, so both see the same order.
                               if ((other > sheet) == (IsUpwards(m_tree.GetTriangles()[triangle]) == (ownCrossing > 0)))
                                   isAheadInside = !isAheadInside;
                           }
                       }
                       // A crossing above 0 means that the ray leaves the way the triangle faces.
                       // It faces inwards if the inside is ahead then, or if the ray leaves the
                       // other way and the outside is ahead.
                       isInwards = isAheadInside == (ownCrossing > 0);
                       return !isAlone;
                   });
        return isInwards;
    }

    /// A solid that lies wholly within another one is the wall of a cavity, unless both were drawn alike at first.
    [[nodiscard]] std::vector<bool> FindCavities(const std::vector<std::vector<std::uint32_t>>& solids)
    {
        std::vector<bool> areCavities(solids.size());
        if (solids.size() < 2)
            return areCavities;
        // From here on the marks are numbers of solids. Open sheets and those between solids
        // remain unmarked and aren't seen.
        for (std::uint32_t solid = 0; solid < solids.size(); ++solid)
            for (const std::uint32_t sheet : solids[solid])
                for (const Twins& twins : m_sheets[sheet].twins)
                    m_sheetOf[twins.triangles[0]] = solid;
        std::vector<std::vector<std::uint32_t>> around;
        for (std::uint32_t solid = 0; solid < solids.size(); ++solid)
            around.push_back(FindSolidsAround(solids[solid], solid));
        for (std::uint32_t solid = 0; solid < solids.size(); ++solid)
        {
            if (around[solid].empty())
                continue;
            // The one with the fewest solids around itself is the outermost, and its drawing is
            // what the own one is compared with.
            const std::uint32_t outermost =
                *std::ranges::min_element(around[solid], {}, [&](std::uint32_t other) { return around[other].size(); });
            const int own = GetFirstSide(solids[solid]);
            const int other = GetFirstSide(solids[outermost]);
            // If both were drawn clearly, opposite sides make a cavity and equal ones a solid
            // within a solid. Otherwise the depth decides: with one solid around it is a cavity,
            // with two it is solid again.
            areCavities[solid] = own * other != 0 ? own != other : around[solid].size() % 2 != 0;
        }
        return areCavities;
    }

    /// 1 when all triangles that come first in the mesh face outwards, -1 when they face inwards, else 0.
    [[nodiscard]] int GetFirstSide(const std::vector<std::uint32_t>& sheets) const
    {
        // Relies on the first triangles facing outwards by now, so that earlier counts those drawn
        // outwards.
        const auto are = [&](bool outwards)
        {
            return std::ranges::all_of(
                sheets,
                [&](std::uint32_t sheet)
                { return m_sheets[sheet].earlier == (outwards ? m_sheets[sheet].twins.size() : 0); });
        };
        return are(true) ? 1 : are(false) ? -1 : 0;
    }

    // A solid counts as around only if it encloses the place at each look, over all sheets. The
    // first look collects the candidates, later ones only strike some off, and the search ends
    // when none is left.
    [[nodiscard]] std::vector<std::uint32_t> FindSolidsAround(const std::vector<std::uint32_t>& sheets,
                                                              std::uint32_t ownNumber) const
    {
        std::vector<std::uint32_t> around;
        bool isFirst = true;
        const auto look = [&](std::uint32_t triangle, const std::vector<Passage>& passages)
        {
            const bool isInsideAhead = GetOwn(triangle, passages).crossing < 0;
            std::map<std::uint32_t, bool> isWithin;
            // An odd number of passages means within. Walls in the same place count only when the
            // ray leaves the own solid, so the answer holds for the place just inside the own
            // wall. A solid that touches from outside is therefore not around.
            for (const Passage& passage : passages)
                if (const std::uint32_t other = m_sheetOf[passage.triangle];
                    other != Unmarked && other != ownNumber && !(passage.isHere && isInsideAhead))
                    isWithin[other] = !isWithin[other];
            if (isFirst)
                for (const auto& [other, is] : isWithin)
                    around.push_back(other);
            isFirst = false;
            // A candidate that this ray didn't meet gets false from the map and is struck off as
            // well.
            std::erase_if(around, [&](std::uint32_t other) { return !isWithin[other]; });
            return !around.empty();
        };
        for (const std::uint32_t sheet : sheets)
            if (!LookAround(m_sheets[sheet], look))
                break;
        return around;
    }

    void SetInnerSides(const TwinSheet& sheet, std::int8_t side)
    {
        for (const Twins& twins : sheet.twins)
        {
            // The first triangle faces outwards, so 1 puts the inside behind it, and -1 for a
            // cavity puts it in front.
            m_innerSides[twins.triangles[0]] = side;
            m_innerSides[twins.triangles[1]] = 0; // one of them is enough
        }
    }

    const Tree& m_tree;
    std::vector<TwinSheet> m_sheets;
    std::vector<std::int8_t>& m_innerSides;
    double m_tolerance;
    // Holds sheet numbers while TakeOpen works on a group, and numbers of solids in FindCavities.
    // Mark must have cleared the former before the latter are written.
    std::vector<std::uint32_t> m_sheetOf; ///< for the first of twins, while it matters
};

} // namespace

TwoSidedFindings EncloseTwoSided(const Tree& tree, std::vector<TwinSheet> sheets, std::vector<std::int8_t>& innerSides)
{
    // Without sheets the inner sides stay untouched and the findings are empty.
    if (sheets.empty())
        return {};
    return TwoSided(tree, std::move(sheets), innerSides).Enclose();
}

} // namespace collision
