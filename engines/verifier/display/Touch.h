#pragma once

#include <engines/verifier/core/NearSweeps.h>

namespace verifier
{

/// A part of a tool has touched the stock, though it mustn't.
struct Touch
{
    Move move;                       ///< of that part alone; without solids when the stock turns
    std::uint32_t contact;           ///< see CutRecord
    cadcam::BoundingBox<Vector> box; ///< of all places that it has passed

    Touch(const Move& touching, std::uint32_t part);
};

/// Those that have left marks within a tile.
class TouchedPlaces
{
public:
    /// @param contacts that count, to be combined
    TouchedPlaces(const Lattice& lattice, std::size_t tile, std::span<const Touch> touches, std::uint32_t contacts);

    [[nodiscard]] bool IsEmpty() const noexcept { return m_sweeps.empty(); }

    /// Whether any of them has been there.
    [[nodiscard]] bool Contains(const Vector& place) const;

private:
    NearSweeps m_near;
    double m_tolerance;
    std::vector<LocalSweep> m_sweeps;
};

}
