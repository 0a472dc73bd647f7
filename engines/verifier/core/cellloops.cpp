/*
 * Finds, for each of the 256 ways in which the corners of a cell can lie in material, the loops
 * along which the surface leaves it. LoopFinder joins crossed edges on one side of the cell after
 * the other into sets, each led by its lowest edge, and then numbers these. MakeTable does so at
 * compile time, so GetCellLoops only looks up the result.
 */
#include <engines/verifier/core/cellloops.h>

namespace verifier
{
namespace
{

// Takes the corners in either order, as those of a side run around it: 6 and 2 give edge 10, just
// as 2 and 6 do.
constexpr std::size_t FindEdge(std::size_t a, std::size_t b)
{
    for (std::size_t edge = 0; edge < CellEdges; ++edge)
        if (const auto [first, last] = GetEdgeCorners(edge); (first == a && last == b) || (first == b && last == a))
            return edge;
    return CellEdges;
}

/// The corners of a side, one after the other around it.
constexpr std::array<std::size_t, 4> GetSideCorners(std::size_t side)
{
    // Side 3 has axis 1, base 2, u = 4 and v = 1, which gives the corners 2, 6, 7 and 3.
    const std::size_t axis = side / 2;
    const std::size_t base = side % 2 << axis;
    const std::size_t u = std::size_t{1} << (axis + 1) % 3;
    const std::size_t v = std::size_t{1} << (axis + 2) % 3;
    return {base, base | u, base | u | v, base | v};
}

class LoopFinder
{
public:
    constexpr explicit LoopFinder(std::size_t material)
    {
        for (std::size_t edge = 0; edge < CellEdges; ++edge)
            m_next[edge] = edge;
        for (std::size_t side = 0; side < 6; ++side)
            JoinOnSide(GetSideCorners(side), material);

        m_loops.loopOfEdge.fill(CellLoops::None);
        // Loops are numbered by their lowest edge. With corners 0 and 7 in material, edges 0, 4
        // and 8 get loop 0, and edges 3, 7 and 11 get loop 1.
        for (std::size_t edge = 0; edge < CellEdges; ++edge)
        {
            const auto [first, last] = GetEdgeCorners(edge);
            if ((material >> first & 1) == (material >> last & 1))
                continue;
            std::uint8_t& loop = m_loops.loopOfEdge[FindFirst(edge)]; // which comes before the edge, or is it
            if (loop == CellLoops::None)
                loop = m_loops.count++;
            m_loops.loopOfEdge[edge] = loop;
            m_loops.crossedEdges |= static_cast<std::uint16_t>(1U << edge);
        }
    }

    [[nodiscard]] constexpr const CellLoops& Get() const { return m_loops; }

private:
    constexpr std::size_t FindFirst(std::size_t edge) const
    {
        while (m_next[edge] != edge)
            edge = m_next[edge];
        return edge;
    }

    constexpr void Join(std::size_t a, std::size_t b)
    {
        const std::size_t first = FindFirst(a);
        const std::size_t second = FindFirst(b);
        // The lower root must stay the root, as the numbering of loops relies on it. Joining a set
        // with itself changes nothing.
        m_next[first < second ? second : first] = first < second ? first : second;
    }

    constexpr void JoinOnSide(const std::array<std::size_t, 4>& corners, std::size_t material)
    {
        const auto isMaterial = [&](std::size_t i) { return (material >> corners[i % 4] & 1) != 0; };
        const auto getEdge = [&](std::size_t i) { return FindEdge(corners[i % 4], corners[(i + 1) % 4]); };
        const bool isDiagonal =
            isMaterial(0) == isMaterial(2) && isMaterial(1) == isMaterial(3) && isMaterial(0) != isMaterial(1);
        if (isDiagonal)
        {
            // Joins the two edges that meet at each material corner, which cuts it off on its own;
            // i + 3 is the edge before it.
            for (std::size_t i = 0; i < 4; ++i)
                if (isMaterial(i))
                    Join(getEdge(i + 3), getEdge(i));
            return;
        }
        // Here the side has two crossed edges or none. CellEdges stands for none met so far.
        std::size_t last = CellEdges;
        for (std::size_t i = 0; i < 4; ++i)
        {
            if (isMaterial(i) == isMaterial(i + 1))
                continue;
            if (last != CellEdges)
                Join(last, getEdge(i));
            last = getEdge(i);
        }
    }

    std::array<std::size_t, CellEdges> m_next{};
    CellLoops m_loops;
};

constexpr std::array<CellLoops, 256> MakeTable()
{
    std::array<CellLoops, 256> table;
    for (std::size_t material = 0; material < table.size(); ++material)
        table[material] = LoopFinder(material).Get();
    return table;
}

} // namespace

const CellLoops& GetCellLoops(std::uint8_t material) noexcept
{
    static constexpr std::array<CellLoops, 256> table = MakeTable();
    return table[material];
}

}
