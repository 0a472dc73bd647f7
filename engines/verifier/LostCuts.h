#pragma once

#include <engines/verifier/core/Stock.h>

#include <optional>

namespace verifier
{

/// Finds out whether cuts get lost between the points of the lattice, as those of a pointed tool may that engraves: it
/// has been in the material, but what is seen there has another cause. Looks at places further and further from each
/// other, so that long programmes take no longer.
class LostCuts
{
public:
    /// @param stock lives longer
    explicit LostCuts(Stock& stock) : m_stock(stock), m_cell(stock.GetField().GetLattice().GetCell()) {}

    /// What comes now has nothing to do with what came before.
    void Forget() noexcept { m_way = {}; }

    /// @param move the next one that has removed material, and not at rapid
    void Look(const Move& move);

    /// Whether many of the cuts since Forget are lost. What is lost where a tool comes out of the material doesn't
    /// count.
    [[nodiscard]] bool AreMany() const noexcept;

private:
    struct Way
    {
        double length = 0; ///< up to the next place
        double left = 0;   ///< of it, from here
        double lost = 0;   ///< in the material
        double seen = 0;
    };

    [[nodiscard]] bool IsPointed(const Bodies& bodies) const;
    /// @returns nothing when the place tells nothing
    [[nodiscard]] std::optional<bool> IsLost(const Motion::Pose& tool, const Bodies& bodies);

    Stock& m_stock;
    double m_cell;
    std::vector<std::uint32_t> m_labels; ///< all the same
    Way m_way;
};

}
