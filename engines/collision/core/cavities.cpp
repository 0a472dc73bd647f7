#include <engines/collision/core/cavities.h>

#include <engines/collision/core/Grouped.h>
#include <engines/collision/core/pieces.h>
#include <engines/collision/core/sidebyside.h>
#include <engines/collision/core/winding.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <numeric>
#include <span>

namespace collision
{
namespace
{

bool IsAmong(std::uint32_t piece, const PiecesAround& around)
{
    return std::ranges::find(around.enclosing, piece) != around.enclosing.end() ||
           std::ranges::find(around.touching, piece) != around.touching.end();
}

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
          m_solids(volumes.size())
    {
    }

    /// Goes from the largest piece to the smallest: so the cavities that others stand in or reach into are known.
    [[nodiscard]] std::vector<bool> FindCavities()
    {
        std::vector<std::vector<std::uint32_t>> candidates(m_solids.size());
        DoEach(m_enclosedBy.size(),
               candidates.size(),
               [&](std::size_t piece) { candidates[piece] = FindCandidates(static_cast<std::uint32_t>(piece)); });
        std::iota(m_solids.begin(), m_solids.end(), std::uint32_t{0});
        std::vector<std::uint32_t> bySize = m_solids;
        std::ranges::stable_sort(bySize, std::ranges::greater(), [&](std::uint32_t piece) { return GetSize(piece); });
        std::vector<bool> areCavities(m_solids.size());
        for (const std::uint32_t piece : bySize)
        {
            const auto solid = std::ranges::find_if(candidates[piece],
                                                    [&](std::uint32_t other)
                                                    { return m_solids[other] == other && IsInMaterial(piece, other); });
            if (solid == candidates[piece].end())
                continue;
            m_solids[piece] = *solid;
            areCavities[piece] = true;
        }
        return areCavities;
    }

private:
    [[nodiscard]] double GetSize(std::uint32_t piece) const noexcept { return std::abs(m_volumes[piece]); }

    /// Larger pieces that face the other way and are around a few triangles from all over the piece.
    [[nodiscard]] std::vector<std::uint32_t> FindCandidates(std::uint32_t piece)
    {
        constexpr double rounding = 1e-6; // by which the sizes of those in the same place differ
        constexpr std::size_t few = 16;
        const std::span<const std::uint32_t> triangles = m_triangles[piece];
        if (triangles.empty())
            return {};
        auto [candidates, touching] = FindPiecesAround(m_tree, m_enclosedBy, piece, GetPlace(triangles[0]));
        candidates.insert(candidates.end(), touching.begin(), touching.end());
        std::erase_if(candidates,
                      [&](std::uint32_t other)
                      {
                          return GetSize(other) <= (1 + rounding) * GetSize(piece) ||
                                 m_areTwoSided[other] != m_areTwoSided[piece] ||
                                 (m_volumes[other] < 0) == (m_volumes[piece] < 0);
                      });
        const std::size_t step = 1 + triangles.size() / few;
        for (std::size_t i = step; i < triangles.size() && !candidates.empty(); i += step)
        {
            const PiecesAround around = FindPiecesAround(m_tree, m_enclosedBy, piece, GetPlace(triangles[i]));
            std::erase_if(candidates, [&](std::uint32_t other) { return !IsAmong(other, around); });
        }
        return candidates;
    }

    /// Whether all of the piece lies within the solid, and nowhere in one of its cavities.
    [[nodiscard]] bool IsInMaterial(std::uint32_t piece, std::uint32_t solid)
    {
        constexpr std::size_t few = 1000;
        std::span<const std::uint32_t> triangles = m_triangles[piece];
        if (IsAlone(m_tree, m_enclosedBy, triangles))
            triangles = triangles.first(1);
        std::atomic<bool> is = true;
        const auto isWithin = [&](const Vector& place)
        {
            const PiecesAround around = FindPiecesAround(m_tree, m_enclosedBy, piece, place);
            return IsAmong(solid, around) &&
                   std::ranges::none_of(around.enclosing,
                                        [&](std::uint32_t other)
                                        { return other != solid && m_solids[other] == solid; });
        };
        const auto bounds = [&](std::uint32_t triangle)
        {
            const std::uint32_t other = m_enclosedBy[triangle];
            return other != LoosePieces::None && other != piece && m_solids[other] == solid;
        };
        const auto look = [&](std::uint32_t triangle)
        {
            return isWithin(GetPlace(triangle)) &&
                   std::ranges::all_of(FindSidesOfCrossings(m_tree, triangle, bounds), isWithin);
        };
        DoEach(triangles.size(),
               triangles.size() / few + 1,
               [&](std::size_t part)
               {
                   for (std::size_t i = part * few; i < std::min((part + 1) * few, triangles.size()) && is; ++i)
                       if (!look(triangles[i]))
                           is = false;
               });
        return is;
    }

    /// Near a corner. The corner itself may belong to others, too.
    [[nodiscard]] Vector GetPlace(std::uint32_t triangle) const
    {
        const Triangle& corners = m_tree.GetTriangles()[triangle];
        const Vector middle = GetMiddle(corners);
        return middle + 0.999 * (Vector(corners[0]) - middle);
    }

    const Tree& m_tree;
    const std::vector<std::uint32_t>& m_enclosedBy;
    const std::vector<bool>& m_areTwoSided;
    const std::vector<double>& m_volumes;
    Grouped<std::uint32_t> m_triangles;  ///< of each piece
    std::vector<std::uint32_t> m_solids; ///< for each piece itself, or the solid whose cavity it is
};

} // namespace

std::vector<bool> FindCavities(const Tree& tree, const std::vector<std::uint32_t>& enclosedBy,
                               const std::vector<bool>& areTwoSided, const std::vector<double>& volumes)
{
    return Search(tree, enclosedBy, areTwoSided, volumes).FindCavities();
}

} // namespace collision
