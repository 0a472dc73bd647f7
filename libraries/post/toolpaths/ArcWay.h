#pragma once

#include <post/machines/vxMachDef.h>
#include <post/moves/vxHelixFitInfo.h>

namespace post
{

/// From one point to another on an arc or a helix.
class ROVAN_API ArcWay
{
public:
    using Point = vxMachDef::Point;

    ArcWay(const vxHelixFitInfo& arc, const Point& from, const Point& to);

    /// So many that no chord leaves the arc further than this.
    [[nodiscard]] double CountPieces(double deviation) const noexcept;

    /// @param part of the way, from 0 to 1
    [[nodiscard]] Point GetPoint(double part) const;

    /// Where the arc has taken what was at its start.
    [[nodiscard]] vxMachDef::Matrix GetPlaceAt(double part) const;

private:
    Point m_from;
    Point m_axis;
    Point m_centre; ///< at the height of the start
    double m_height;
    double m_radius; ///< at the start
    double m_widening;
    double m_angle; ///< in radians
};

} // namespace post
