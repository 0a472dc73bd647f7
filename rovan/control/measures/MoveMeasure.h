#pragma once

#include <misc/memory/vxRealArrayLarge.h>

#include <algorithm>
#include <cstdint>

/// How far a programme has come at the end of each of its moves, which it counts from 1: in time, or in lengths.
class MoveMeasure
{
public:
    /// The ends by the number of the move; at 0 stands the start of the programme.
    using Ends = misc::vxRealArrayLarge<double>;
    static constexpr std::size_t BlockSize = 262144; ///< of tables for all moves

    /// Up to which two points on the way are the same.
    static constexpr double Tolerance = 1e-12;

    /// @param completion the part of the move that is carried out
    [[nodiscard]] double At(std::uint32_t nciNr, double completion = 1) const noexcept
    {
        const std::size_t number = std::min<std::size_t>(nciNr, m_ends.size() - 1);
        const double end = m_ends[number];
        if (completion == 1 || number == 0)
            return end;
        const double start = m_ends[number - 1];
        return start + (end - start) * completion;
    }

    [[nodiscard]] double GetTotal() const noexcept { return m_ends[m_ends.size() - 1]; }

    /// The last move that ends at this point or before; the first one if none does. Only for a programme with moves.
    /// @param nearest is found if it ends at this point, whatever follows there
    [[nodiscard]] std::uint32_t FindMove(double point, std::uint32_t nearest) const noexcept;

protected:
    /// @param ends none less than the one before
    explicit MoveMeasure(Ends ends) noexcept : m_ends(std::move(ends)) {}
    ~MoveMeasure() = default;

private:
    Ends m_ends;
};
