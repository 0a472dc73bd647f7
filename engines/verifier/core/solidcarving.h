#pragma once

#include <engines/verifier/core/SolidView.h>
#include <engines/verifier/core/carving.h>

/// What carving.h does for outlines, for solids of any shape. Places are seen from the centre.
namespace verifier
{

struct MeasuringNeeds
{
    float limit;          ///< as for SolidView::Measure
    bool isLeastDistance; ///< that suffices
    unsigned ignored = 0; ///< a bit for each place that doesn't matter: it gets the limit
};

void MeasurePlaces(const SolidView& solid, const Vector& centre, const Places& places, const MeasuringNeeds& needs,
                   Bounds& bounds);

/// @param cause the number of the move
/// @returns whether anything has changed
bool CutBlock(const SolidView& solid, const Vector& centre, const BlockPlace& place, std::uint32_t cause, Block& block);

/// Whether the solid comes deeper into material than the depth, which may lie below 0.
[[nodiscard]] bool TouchesBlock(const SolidView& solid, const Vector& centre, const BlockPlace& place, float depth,
                                const Block& block);

}
