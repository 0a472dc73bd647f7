#pragma once

#include <engines/verifier/core/SolidView.h>
#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/carving.h>

#include <deque>

namespace verifier
{

/// How near moves come to places that lie close together.
class NearSweeps
{
public:
    /// @param centre, radius of the ball in which all places lie
    /// @param cell of the stock's lattice
    NearSweeps(const Vector& centre, double radius, double cell);

    /// What the move sweeps there; nothing when it doesn't come near. It lasts as long as this.
    [[nodiscard]] std::vector<LocalSweep> Find(const Move& move, std::uint32_t cause);

    /// The least of all distances, below 0 inside. Beyond two cells it may be too small.
    /// @param place seen from the centre
    [[nodiscard]] SolidView::Distance Measure(std::span<const LocalSweep> sweeps, const Vector& place) const;

    [[nodiscard]] const Vector& GetCentre() const noexcept { return m_centre; }

private:
    [[nodiscard]] SolidView::Distance MeasureOne(const LocalSweep& sweep, const Vector& place) const;

    Vector m_centre;
    double m_radius;
    double m_cell;
    std::vector<Sweep> m_scratch;
    std::deque<ConvexOutline> m_folded; ///< that sweeps name
    std::deque<Sweep> m_solidSweeps;    ///< those that the views name
    std::deque<SolidView> m_solids;
};

}
