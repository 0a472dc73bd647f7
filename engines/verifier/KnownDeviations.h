#pragma once

#include <engines/verifier/Target.h>
#include <engines/verifier/core/Stock.h>
#include <engines/verifier/deviations.h>

#include <optional>
#include <vector>

namespace verifier
{

/// Compares a stock with what it should become, and finds the worst places to within a small part of a cell.
///
/// What was found in a tile is kept until that is cut again, so that the stock can be compared after each move.
class KnownDeviations
{
public:
    /// Both must outlive this.
    KnownDeviations(const Stock& stock, const Target& target) : m_stock(stock), m_target(target) {}

    /// Those beyond the harmless distances, and maybe others. They last until the next call.
    /// @returns one for each move that has left any; where nothing has been cut, one for each tile of the lattice
    [[nodiscard]] const std::vector<Deviation>& Find(const HarmlessDistances& harmless);

private:
    struct Entry
    {
        std::vector<Deviation> found;
        std::optional<std::uint32_t> change; ///< of the stock, up to which that is right
    };

    void Update();

    const Stock& m_stock;
    const Target& m_target;
    HarmlessDistances m_harmless{};
    std::vector<Entry> m_entries; ///< one for each tile
    std::vector<Deviation> m_all; ///< those of the change
    std::optional<std::uint32_t> m_change;
};

}
