#pragma once

#include <engines/verifier/core/LongList.h>
#include <engines/verifier/core/reachedtiles.h>

#include <optional>

namespace verifier
{

struct Cut;
struct Move;

/// One side of a stock that is round about the line about which it turns. Whatever happens to it happens to all sides.
class RoundSide
{
public:
    /// @param moves that have cut the field
    /// @returns its tiles; nothing when the stock isn't round about the line of the next cuts, or won't be after them
    [[nodiscard]] std::optional<TileRange> Find(const Field& field, const LongList<Move>& moves,
                                                std::span<const Cut> cuts);

private:
    [[nodiscard]] bool IsLine(const TurningLine& line) const;
    [[nodiscard]] bool StaysRound(const Move& move) const;
    [[nodiscard]] bool StaysRound(const Cut& cut) const;

    double m_cell = 0;
    TurningLine m_line; ///< of the last cuts; none at first
    std::optional<TileRange> m_tiles;
    std::size_t m_moveCount = 0; ///< of those that are known to have left it round
};

}
