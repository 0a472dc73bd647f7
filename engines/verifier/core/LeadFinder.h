#pragma once

#include <engines/verifier/core/Lattice.h>
#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/foldplate.h>

#include <map>
#include <span>
#include <tuple>

namespace verifier
{

/// Makes two convex areas one, unless it would be larger than both together by more than a hair all along.
/// @returns whether it has
[[nodiscard]] bool Join(Area& area, const Area& other, double hair);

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
/// All is folded into the half-plane beside the line. There, the holder and what cuts go nearly alike in a short part
/// of the way, and on all of it when they go along the line. So it is known which areas are ahead of others.
class LeadFinder
{
public:
    /// @param move of a tool that lies in a plane along the line, and may turn in that plane
    /// @param cutting what removes material
    LeadFinder(const Move& move, std::span<const Plate> cutting, const Lattice& lattice);

    /// Whether anything that the move removes can be ahead of it. Else there is nothing to find.
    [[nodiscard]] bool MayCut() const noexcept { return !m_passed.empty(); }

    /// @param part must stay where it is until the last call
    /// @param distance by which the part must miss the stock
    /// @returns areas along the line and away from it, which nothing may touch before the move
    [[nodiscard]] std::vector<Area> Find(std::span<const Plate> part, double distance);

private:
    void Find(const Plate& plate, double side, double distance, const TimeSpan& time, std::vector<Area>& leading);
    [[nodiscard]] bool IsSteady(const Plate& plate, const TimeSpan& time);
    [[nodiscard]] std::vector<Area> FindAhead(const Plate& plate, double side, double distance, double moment,
                                              const TimeSpan& time);
    [[nodiscard]] double GetChange(std::span<const Plate> plates, const TimeSpan& time) const;
    [[nodiscard]] const std::vector<Area>& GetRemoved(double time);
    [[nodiscard]] std::vector<Area> FoldCutting(const TimeSpan& time);
    [[nodiscard]] cadcam::vxTPoint2d<double> GetPlace(const cadcam::vxTPoint2d<double>& inTool, double time) const;
    [[nodiscard]] Area Carry(Area area, double side, double from, double to) const;
    [[nodiscard]] const std::vector<Area>& Fold(const Plate& plate, double side, const TimeSpan& time);

    std::span<const Plate> m_cutting;
    double m_cell;
    double m_leastChange; ///< of a folded area that matters

    // Of the tool: along the line, and away from it along the tool's plane.
    cadcam::vxTPoint2d<double> m_tip;
    cadcam::vxTPoint2d<double> m_x;
    cadcam::vxTPoint2d<double> m_z;
    cadcam::vxTPoint2d<double> m_way;
    double m_turn; ///< from the line outwards

    double m_cuttingReach;                         ///< of what cuts, from the tip
    double m_height;                               ///< of the tool's plane above the line
    double m_rise;                                 ///< of that plane, on the way
    bool m_isAlong;                                ///< the way leads along the line, so that both sides go alike
    Area m_room;                                   ///< where there can be a stock
    std::vector<Area> m_passed;                    ///< by what cuts, where there can be a stock
    std::map<double, std::vector<Area>> m_removed; ///< by times
    std::map<std::tuple<const Plate*, double, double, double>, std::vector<Area>> m_folded; ///< by side and time, too
};

}
