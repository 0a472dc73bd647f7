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
    /// @param cell some power of two smaller than that of the whole stock. It is doubled as often as needed to take no
    /// longer than a second or so, and no more than some 300 MB together with its picture
    /// @returns nothing where that leaves no smaller cells, or where the moves don't tell what is left
    [[nodiscard]] static std::optional<FinerStock> Make(const Stock& whole, const cadcam::BoundingBox<Vector>& part,
                                                        double cell);
};

}
