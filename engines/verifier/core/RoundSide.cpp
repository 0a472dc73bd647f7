#include <engines/verifier/core/RoundSide.h>
#include <engines/verifier/core/Stock.h>

#include <cmath>

namespace verifier
{
namespace
{

// In cells
constexpr double LargestSag = 1;      ///< of chords that stand for arcs
constexpr double LargestStray = 0.1;  ///< of corners from a round surface, all round the line
constexpr double LargestShift = 0.01; ///< between lines that are taken for one

/// Of the chords that stand for arcs in a shape that is round about the line.
std::optional<double> FindWidestChord(const StockShape& shape, const TurningLine& line, double cell)
{
    constexpr double rounding = 3e-6; // of coordinates
    constexpr double leastSlope = 1e-4;
    const Vector along = line.GetDirection();
    double widest = 0;
    double stray = 0;
    for (const Facet& facet : shape.GetFacets())
    {
        const double slope = GetLength(Cross(facet.GetNormal(), along));
        if (slope < leastSlope) // it lies across the line
            continue;
        std::array<Vector, 3> corners = facet.GetCorners();
        std::ranges::sort(corners, {}, [&](const Vector& corner) { return Dot(corner, along); });
        const auto& [first, middle, last] = corners;
        const double part = Dot(middle - first, along) / Dot(last - first, along);
        const auto getRadius = [&](const Vector& corner) { return Fold(corner, line).y; };
        const double radius = getRadius(middle);
        const double expected = getRadius(first) + part * (getRadius(last) - getRadius(first));
        stray += std::max(0.0, slope * std::abs(radius - expected) - rounding * (GetLength(middle) + radius));
        const double chord = GetLength(first + part * (last - first) - middle);
        if (stray > LargestStray * cell || chord * chord > 8 * radius * LargestSag * cell)
            return {};
        widest = std::max(widest, chord);
    }
    return widest;
}

/// The tiles on one side of the line, as wide as the chord.
TileRange FindTiles(const Lattice& lattice, const TurningLine& line, double chord)
{
    cadcam::BoundingBox<Vector> box = lattice.GetBox();
    const auto beside = cadcam::Axes<Vector>[(static_cast<std::size_t>(line.axis) + 1) % 3];
    const auto outwards = cadcam::Axes<Vector>[(static_cast<std::size_t>(line.axis) + 2) % 3];
    // At least a cell, or there may be no vertex: the line may run between two tiles.
    const double aside = (chord + lattice.GetCell()) / 2;
    box.min.*beside = line.GetFoot().*beside - aside;
    box.max.*beside = line.GetFoot().*beside + aside;
    box.min.*outwards = line.GetFoot().*outwards;
    const auto [first, last] = lattice.FindTiles(box);
    return {first, last};
}

bool IsRound(const Bodies& bodies)
{
    return bodies.solids.empty() &&
           std::ranges::all_of(bodies.outlines,
                               [](const ConvexOutline& outline) { return outline.axis == ConvexOutline::Axis(); });
}

} // namespace

std::optional<TileRange> RoundSide::Find(const Field& field, const LongList<Move>& moves, std::span<const Cut> cuts)
{
    const auto turned = std::ranges::find_if(cuts, [](const Cut& cut) { return cut.move.turningLine.Exists(); });
    if (turned != cuts.end() && !IsLine(turned->move.turningLine))
    {
        const Lattice& lattice = field.GetLattice();
        m_cell = lattice.GetCell();
        m_line = turned->move.turningLine;
        m_moveCount = 0;
        m_tiles.reset();
        if (const std::optional<double> chord = FindWidestChord(field.GetShape(), m_line, m_cell))
            m_tiles = FindTiles(lattice, m_line, *chord);
    }
    while (m_tiles && m_moveCount < moves.size())
        if (!StaysRound(moves[m_moveCount++]))
            m_tiles.reset();
    if (std::ranges::all_of(cuts, [&](const Cut& cut) { return StaysRound(cut); }))
        return m_tiles;
    return {};
}

bool RoundSide::IsLine(const TurningLine& line) const
{
    return line.axis == m_line.axis &&
           std::hypot(line.centre[0] - m_line.centre[0], line.centre[1] - m_line.centre[1]) <= LargestShift * m_cell;
}

/// What turns about the line may also have come along it, as drills do.
bool RoundSide::StaysRound(const Move& move) const
{
    if (move.isAdding) // repeated, it would add what others have removed
        return false;
    if (move.turningLine.Exists())
        return IsLine(move.turningLine);
    return m_line.Exists() && IsRound(*move.bodies) && IsOnLine(move.from, m_line, m_cell) &&
           IsOnLine(move.to, m_line, m_cell);
}

bool RoundSide::StaysRound(const Cut& cut) const
{
    return StaysRound(cut.move) &&
           (cut.move.turningLine.Exists() ||
            std::ranges::all_of(cut.checkedParts, [](const CheckedPart& part) { return IsRound(*part.bodies); }));
}

}
