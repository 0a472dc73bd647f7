#pragma once

#include <engines/verifier/Target.h>
#include <engines/verifier/deviations.h>

#include <optional>
#include <span>
#include <vector>

namespace verifier
{

/// Looks at one place of the stock's surface after the other, and only measures where that could change the result:
/// distances change no faster than places do, and no place is further from the target than from any of its triangles.
class DeviationSearch
{
public:
    /// @param cell of the stock's lattice
    DeviationSearch(const Target& target, const HarmlessDistances& harmless, double cell);

    /// Takes the place over where it lies further off than what is known.
    void Look(const Vector& place, Deviation& deviation);

    /// The same for all of a flat piece of the surface.
    /// @param corners of a convex outline
    void LookAtPiece(const std::vector<Vector>& corners, Deviation& deviation);

private:
    /// @param corners of anything convex
    [[nodiscard]] bool MayCount(std::span<const Vector> corners, const Deviation& deviation);
    [[nodiscard]] bool IsHarmless(double lowest, double highest, const Deviation& deviation) const noexcept;
    void Measure(const Vector& place, Deviation& deviation);

    /// What a question about the distance, below 0 inside, is answered for the last place. To find out on which side it
    /// lies takes longer than all else, and mostly doesn't matter: many surfaces are already as they should be.
    [[nodiscard]] bool Ask(const auto& question);
    [[nodiscard]] bool IsInside();

    const Target& m_target;
    HarmlessDistances m_harmless;
    double m_cell;

    // Of the last place that was measured

    Vector m_place;
    double m_distance = 0;          ///< on either side
    std::optional<Facet> m_facet;   ///< of the target, the nearest one
    std::optional<bool> m_isInside; ///< once that has mattered
    Vector m_sidePlace;             ///< on the same side
};

/// What is left of a convex outline on one side of a plane across an axis.
[[nodiscard]] std::vector<Vector> Clip(const std::vector<Vector>& corners, double Vector::* axis, double limit,
                                       bool isAbove);

}
