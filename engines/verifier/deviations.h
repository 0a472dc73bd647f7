#pragma once

#include <engines/verifier/Target.h>
#include <engines/verifier/core/Stock.h>

#include <vector>

namespace verifier
{

/// How far points of the stock's surface lie from that of the target: above 0 outside.
struct Deviation
{
    struct Point
    {
        double distance;
        Vector place;
    };

    std::uint32_t cause; ///< the move that left them there; with StockCause when none has
    Point lowest;        ///< an infinite distance when there is none below the harmless ones
    Point highest;       ///< the same above them
};

/// Distances that nobody wants to know about.
struct HarmlessDistances
{
    double from;
    double to;

    [[nodiscard]] bool Contains(const HarmlessDistances& others) const noexcept
    {
        return from <= others.from && others.to <= to;
    }
};

/// Compares the stock with what it should become, and finds the worst places to within a small part of a cell.
/// @returns one for each move that has left a surface; where nothing has been cut, one for each tile of the lattice
[[nodiscard]] std::vector<Deviation> FindDeviations(const Stock& stock, const Target& target,
                                                    const HarmlessDistances& harmless);

}
