#pragma once

#include <engines/verifier/core/Stock.h>

#include <optional>

namespace verifier
{

/// A part of a stock in smaller cells, for a closer look. The stock itself stays as it is, and must outlive this.
struct FinerStock
{
    std::unique_ptr<Stock> stock;
    std::vector<std::uint32_t> moves; ///< the number that each of its moves has in the whole stock

    /// How many cells wide joined pieces of its surface may be.
    static constexpr int LargestPiece = 8;

    /// Repeats all moves that have come to the part: those that left no trace in large cells do so in small ones.
    /// @param part whose surface is right, with all pieces that reach into it. Further out it may be anything
    /// @returns nothing where there are too many moves, or where they don't tell what is left
    [[nodiscard]] static std::optional<FinerStock> Make(const Stock& whole, const cadcam::BoundingBox<Vector>& part,
                                                        double cell);
};

}
