/*
 * Samples the path of pointed tools and looks down the tool's axis at the stock's surface, to see
 * whether that tool has left its mark there. The places run on from move to move, and each verdict
 * counts with the length of the step that follows it. The sums then tell whether too much of the
 * engraving is missing.
 */
#include <engines/verifier/LostCuts.h>

#include <engines/verifier/core/meetsurface.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>

namespace verifier
{

void LostCuts::Look(const Move& move)
{
    if (move.turningLine.Exists() || !IsPointed(*move.bodies))
        return;
    const Motion motion(move.from, move.to);
    const double length = GetLength(motion.GetShift());
    // A shift of 5 with 4 along the axis is skipped, as 4 is more than 2.5; the way stays as it
    // was.
    if (std::abs(Dot(motion.GetShift(), motion.GetPose(1).axis)) > length / 2) // it drills, or comes and goes
        return;
    // With a cell of 1, a first move of length 5 is looked at after 0, 2 and 4.2; the next place
    // lies 1.62 into the following move.
    while (m_way.left < length)
    {
        constexpr double Growth = 0.1;
        const double step = 2 * m_cell + Growth * m_way.length;
        if (const std::optional<bool> isLost = IsLost(motion.GetPose(m_way.left / length), *move.bodies))
            (*isLost ? m_way.lost : m_way.seen) += step;
        m_way.length += step;
        m_way.left += step;
    }
    m_way.left -= length;
}

bool LostCuts::AreMany() const noexcept
{
    constexpr double LeastPart = 0.4;
    // Lost 3 and seen 3 are many, as 3 is more than 2.4. Without any verdict both sides are 0 and
    // the answer is no.
    return m_way.lost > LeastPart * (m_way.lost + m_way.seen);
}

/// Whether it is thinner than some cells at its tip.
bool LostCuts::IsPointed(const Bodies& bodies) const
{
    if (bodies.outlines.empty())
        return false;
    const ConvexOutline& tip = *std::ranges::min_element(bodies.outlines, {}, &ConvexOutline::bottom);
    const auto radius = static_cast<float>(0.8 * m_cell);
    const auto height = static_cast<float>(tip.bottom + 0.25 * m_cell);
    // A point 0.8 cells off the axis and a quarter of a cell above the bottom lies outside the
    // outline if it is beyond any of its lines.
    return std::ranges::any_of(tip.lines,
                               [&](const ConvexOutline::Line& line)
                               { return line.normal.radius * radius + line.normal.height * height > line.offset; });
}

std::optional<bool> LostCuts::IsLost(const Motion::Pose& tool, const Bodies& bodies)
{
    constexpr double Deep = 8; // in cells: there, no tool is that thin
    const double top = std::ranges::max(bodies.outlines, {}, &ConvexOutline::top).top;
    const double height = std::min(top, Deep * m_cell);
    const Vector from = tool.tip + height * tool.axis;
    const Vector down = -(height + m_cell) * tool.axis;
    cadcam::BoundingBox<Vector> box;
    box.Extend(from);
    box.Extend(from + down);
    box.Inflate(2 * m_cell * Vector{1, 1, 1}); // triangles end in the cells before them
    const Lattice& lattice = m_stock.GetField().GetLattice();
    const auto [first, last] = lattice.FindTiles(box);
    const Index before = {std::max(first[0] - 1, 0), std::max(first[1] - 1, 0), std::max(first[2] - 1, 0)};
    std::vector<std::size_t> tiles;
    ForEachIndex(before, last, [&](const Index& tile) { tiles.push_back(lattice.GetNumber(tile)); });
    m_labels.resize(m_stock.GetMoveCount());
    TileSurfaces surfaces(lattice, {.labels = &m_labels, .getLargestPiece = [](const Index& /*tile*/) { return 1; }});
    m_stock.Finish();
    surfaces.Update(m_stock, tiles);

    std::optional<SurfaceHit> hit;
    const auto meet = [&](const Index& tile)
    {
        // Distances are shares of the way down, so 1 is its end; each hit shortens the search in
        // the remaining tiles.
        const double nearest = hit ? hit->distance : 1;
        if (const auto next = MeetSurface(surfaces, lattice.GetNumber(tile), from, down, 0, nearest))
            hit = next;
    };
    ForEachIndex(first, last, meet);
    if (!hit || !hit->isEntering)
        return {};
    const bool isCut = (hit->cause & StockCause) == 0 && hit->cause != NoCause;
    constexpr double Touching = 0.03; // in cells
    // Bodies are compared by address, so an earlier move with the same ones also counts as seen.
    if (isCut && m_stock.GetMove(hit->cause).bodies == &bodies)
        return false;
    // This is the height of the surface above the tip: with a cell of 1 and a height of 8, a hit
    // at 0.5 lies 8 - 4.5 = 3.5 above it. Where the tip barely touches, nothing can be told.
    const bool isDeep = height - hit->distance * (height + m_cell) > Touching * m_cell;
    return isDeep ? std::optional(true) : std::nullopt;
}

}
