#pragma once

#include <engines/verifier/core/Lattice.h>
#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/foldplate.h>

#include <span>

namespace verifier
{

/// A flat convex piece of a tool, or a slice through a solid one.
struct Plate
{
    Area area; ///< x and z of the tool
    double from;
    double to; ///< along the tool's y axis
};

/// Parts of a holder that get to places of a turning stock before the part that cuts does. What they touch there has
/// gone after the move, so they have to be asked before it.
///
/// Two searches complete each other. Seen in the tool's plane, both go straight and alike: there it is known exactly
/// which areas are ahead. In a bore, though, edges above or below that plane come nearer to the wall; so the way is
/// also taken in steps, of each of which all is folded that the holder passes and the insert hasn't removed by then.
class LeadFinder
{
public:
    /// @param move without turning, of a tool that lies along the line
    /// @param cutting what removes material
    LeadFinder(const Move& move, std::span<const Plate> cutting, const Lattice& lattice);

    /// Whether anything that the move removes can be ahead of it. Else there is nothing to find.
    [[nodiscard]] bool MayCut() const noexcept { return !m_passed.empty(); }

    /// @param distance by which the part must miss the stock
    /// @returns flat shapes that go with the tool
    [[nodiscard]] std::vector<ConvexOutline> FindMoving(std::span<const Plate> part, double distance) const;

    /// Whether FindFolded has anything to do.
    [[nodiscard]] bool HasSteps() const noexcept { return m_stepCount > 1; }

    /// @returns areas along the line and away from it
    [[nodiscard]] std::vector<Area> FindFolded(std::span<const Plate> part) const;

private:
    [[nodiscard]] double GetDistance(const cadcam::vxTPoint2d<double>& place, double side) const;
    [[nodiscard]] Area TakeBeside(const Area& area, double side) const;
    [[nodiscard]] double GetShift(std::span<const Area> areas, double side, double height) const;
    [[nodiscard]] Area FoldRoom() const;
    [[nodiscard]] std::vector<Area> Fold(const Plate& plate, double start, double end) const;
    [[nodiscard]] std::vector<Area> FoldCutting(double end) const;

    const Move& m_move;
    std::span<const Plate> m_cutting;
    const Lattice& m_lattice;
    double m_cell;
    std::array<Vector, 3> m_axes; ///< of the tool
    Vector m_way;
    double m_height; ///< of the tool's x-z plane above the line
    int m_stepCount;
    std::vector<Area> m_passed; ///< by what cuts, where there can be a stock
};

}
