/*
 * Finds the sweeps of a move that come near a centre, and measures how far places are from them.
 * Find gathers all sweeps, drops those whose boxes are too far away and makes local ones of the
 * rest, of which Measure then takes the nearest. The places it gets are relative to the centre.
 */
#include <engines/verifier/core/NearSweeps.h>

#include <limits>

namespace verifier
{
namespace
{

// In cells
constexpr double Tolerance = 1e-4;

} // namespace

NearSweeps::NearSweeps(const Vector& centre, double radius, double cell)
    : m_centre(centre), m_radius(radius), m_cell(cell)
{
}

std::vector<LocalSweep> NearSweeps::Find(const Move& move, std::uint32_t cause)
{
    std::vector<LocalSweep> found;
    m_scratch.clear();
    if (move.turningLine.Exists())
        AppendTurnedSweeps(m_scratch, *move.bodies, move.from, move.to, move.turningLine, cause, m_folded);
    else
        AppendSweeps(m_scratch, *move.bodies, Motion(move.from, move.to), cause);
    for (const Sweep& sweep : m_scratch)
    {
        cadcam::BoundingBox<Vector> box = sweep.box;
        box.Inflate(m_radius * Vector{1, 1, 1});
        // Boxes of turned sweeps are folded around their line, so the centre has to be, too.
        const Vector centre = sweep.IsTurned() ? Fold(m_centre, sweep.turningLine) : m_centre;
        if (!box.Intersects({centre, centre}))
            continue;
        if (sweep.solid == nullptr)
        {
            found.emplace_back(sweep, m_centre, m_radius);
            continue;
        }
        // The next call clears the scratch list, but what is found goes on using the view of the
        // solid, so both are kept here.
        const Sweep& kept = m_solidSweeps.emplace_back(sweep);
        const SolidView& view = m_solids.emplace_back(kept, m_centre, m_radius, SolidView::WayTolerance * m_cell);
        found.emplace_back(kept, view);
    }
    return found;
}

SolidView::Distance NearSweeps::Measure(std::span<const LocalSweep> sweeps, const Vector& place) const
{
    // Comes back unchanged when there are no sweeps.
    SolidView::Distance nearest = {std::numeric_limits<double>::max(), {}};
    for (const LocalSweep& sweep : sweeps)
        if (const SolidView::Distance distance = MeasureOne(sweep, place); distance.value < nearest.value)
            nearest = distance;
    return nearest;
}

SolidView::Distance NearSweeps::MeasureOne(const LocalSweep& sweep, const Vector& place) const
{
    if (sweep.solid != nullptr)
        return sweep.solid->Measure(m_centre + place, 2 * m_cell);
    // The routine measures several places at once, so all are set to the same one and only the
    // first result is read.
    Places places;
    places.x.fill(static_cast<float>(place.x));
    places.y.fill(static_cast<float>(place.y));
    places.z.fill(static_cast<float>(place.z));
    Bounds bounds;
    GetCarving().measure(sweep, places, static_cast<float>(Tolerance * m_cell), bounds);
    return {bounds.value[0], {bounds.gradient[0][0], bounds.gradient[1][0], bounds.gradient[2][0]}};
}

}
