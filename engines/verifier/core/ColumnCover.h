#pragma once

#include <engines/verifier/core/cutslabs.h>
#include <engines/verifier/core/foldplate.h>

#include <span>

namespace verifier
{

/// Covers what lies in columns, one after the other along the line of a turning stock, with convex areas.
class ColumnCover
{
public:
    /// @param tolerance how much further from the line areas may reach than what they cover
    explicit ColumnCover(double tolerance) : m_tolerance(tolerance) {}

    /// @param place of the next column
    /// @param ranges what to cover there, from the line outwards; none where there is nothing
    void Add(double place, std::span<const Distances> ranges);

    /// @returns areas that end in the middle of columns
    [[nodiscard]] std::vector<Area> Finish();

private:
    struct Range
    {
        double place; ///< along the line
        Distances distances;
    };
    using Strip = std::vector<Range>; ///< ranges of one column after the other that hang together

    void Cover(std::span<const Range> strip);

    double m_tolerance;
    std::vector<Strip> m_open; ///< up to the last column
    std::vector<Area> m_areas;
};

}
