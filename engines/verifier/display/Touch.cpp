#include <engines/verifier/display/Touch.h>

#include <numbers>

namespace verifier
{
namespace
{

constexpr double Tolerance = 0.1; ///< in cells: so far a surface may lie from the part that has left it

/// One corner of the square around all places that have been folded into this one.
/// @param side 1 or -1, for two that lie opposite each other
Vector Unfold(const Vector& place, const TurningLine& line, double side)
{
    if (!line.Exists())
        return place;
    Vector corner = line.GetFoot();
    for (std::size_t i = 0; i < 3; ++i)
        corner.*cadcam::Axes<Vector>[(static_cast<std::size_t>(line.axis) + i) % 3] +=
            i == 0 ? place.x : side * place.y;
    return corner;
}

} // namespace

Touch::Touch(const Move& touching, std::uint32_t part) : move(touching), contact(part)
{
    std::vector<Sweep> sweeps;
    std::deque<ConvexOutline> folded;
    if (!move.turningLine.Exists())
        AppendSweeps(sweeps, *move.bodies, Motion(move.from, move.to), 1);
    else
        AppendTurnedSweeps(sweeps, *move.bodies, move.from, move.to, move.turningLine, 1, folded);
    for (const Sweep& sweep : sweeps)
        for (const Vector& corner : {sweep.box.min, sweep.box.max})
        {
            box.Extend(Unfold(corner, move.turningLine, 1));
            box.Extend(Unfold(corner, move.turningLine, -1));
        }
}

TouchedPlaces::TouchedPlaces(const Lattice& lattice, std::size_t tile, std::span<const Touch> touches,
                             std::uint32_t contacts)
    : m_near(lattice.GetTileCentre(lattice.GetTile(tile)),
             std::numbers::sqrt3 * (1.5 * Lattice::TileSize + 1) *
                 lattice.GetCell(), // with all corners of its triangles
             lattice.GetCell()),
      m_tolerance(Tolerance * lattice.GetCell())
{
    const Vector half = (Lattice::TileSize / 2 + 1) * lattice.GetCell() * Vector{1, 1, 1};
    const cadcam::BoundingBox<Vector> box = {m_near.GetCentre() - half, m_near.GetCentre() + half};
    for (const Touch& touch : touches)
    {
        if ((touch.contact & contacts) == 0 || !box.Intersects(touch.box))
            continue;
        const std::vector<LocalSweep> found = m_near.Find(touch.move, 1);
        m_sweeps.insert(m_sweeps.end(), found.begin(), found.end());
    }
}

bool TouchedPlaces::Contains(const Vector& place) const
{
    return m_near.Measure(m_sweeps, place - m_near.GetCentre()).value <= m_tolerance;
}

}
