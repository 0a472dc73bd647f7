#pragma once

#include <cadcam/tools/special/vxOpticDiamondTool.h>
#include <cadcam/values/vxPlane.h>

#include <optional>

namespace cadcam
{

/// The surface of an optic diamond below its edge: a cone or a cylinder about an axis through the centre of the edge.
/// Angles are in degrees from the tip, positive towards y.
class ClearanceSurface
{
public:
    using Plane = vxPlane<double>;
    using Point = vxTPoint3d<double>;

    explicit ClearanceSurface(const vxOpticDiamondTool::Shape& shape);

    [[nodiscard]] const Point& GetCentre() const noexcept { return m_centre; }

    /// The radius in the plane of the centre. Further back cones are narrower.
    [[nodiscard]] double GetRadius() const noexcept { return m_radius; }

    /// Touches the surface at this angle.
    [[nodiscard]] Plane GetTangentPlane(double angle) const;

    /// Holds the straight line of the surface at this angle, and the y axis.
    [[nodiscard]] Plane GetPlaneAcross(double angle) const;

    /// Where a line enters the surface.
    [[nodiscard]] std::optional<Point> Intersect(const Point& start, const Point& direction) const;

private:
    [[nodiscard]] Point GetDirection(double angle) const;
    [[nodiscard]] Point GetEdgePoint(double angle) const;

    Point m_centre;
    Point m_axis;
    Point m_down;
    double m_radius;
    double m_slope; ///< how much the radius grows along the axis
};

/// What bounds an optic diamond. Its tip is at the origin; it reaches up along z, its width lies along y and its
/// thickness towards negative x. Normals point outwards.
struct OpticDiamondFaces
{
    using Plane = ClearanceSurface::Plane;

    explicit OpticDiamondFaces(const vxOpticDiamondTool::Shape& shape);

    ClearanceSurface clearance;
    Plane front;
    Plane back;
    Plane left; ///< at negative y
    Plane right;
    Plane top;
    Plane rakeFace;  ///< in place of the front, below the centre of the edge
    Plane edgeLevel; ///< across the tool, through the centre of the edge
    Plane section;   ///< through the middle; one-sided diamonds end there
};

} // namespace cadcam
