#include <cadcam/errors/raising.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/tools/special/checkopticdiamond.h>
#include <cadcam/values/vxPlane.h>

#include <cmath>
#include <optional>

namespace cadcam
{

namespace
{

using degrees::Cos, degrees::Sin, degrees::Tan;
using Plane = vxPlane<double>;
using Point = vxTPoint3d<double>;
using Shape = vxOpticDiamondTool::Shape;

void Require(bool isRight, std::uint32_t errorCode)
{
    if (!isRight)
        throw vxcadcamException(errorCode);
}

void CheckRanges(const Shape& shape)
{
    constexpr double Tolerance = 1e-12;
    Require(!(shape.radius < Tolerance), 3400);
    Require(!(shape.includedAngle < Tolerance || shape.includedAngle > 90 - Tolerance), 3401);
    Require(!(std::abs(shape.rakeAngle) > 90 - Tolerance), 3402);
    Require(!(shape.clearanceAngle < 0 || shape.clearanceAngle > 90 - Tolerance), 3403);
    Require(!(shape.length <= 0 || shape.width <= 0 || shape.thickness <= 0), 3404);
}

/// The surface below the edge: a cone or a cylinder about an axis through the centre of the edge.
class ClearanceSurface
{
public:
    explicit ClearanceSurface(const Shape& shape)
    {
        const double clearance = shape.clearanceAngle;
        const bool isCone = shape.clearanceType == 0;
        const double distance = shape.radius / Cos(isCone ? shape.rakeAngle : clearance + shape.rakeAngle);
        m_centre = {-Sin(shape.rakeAngle) * distance, 0, Cos(shape.rakeAngle) * distance};
        m_axis = isCone ? Point{1, 0, 0} : Point{Cos(clearance), 0, -Sin(clearance)};
        m_down = isCone ? Point{0, 0, -1} : Point{-Sin(clearance), 0, -Cos(clearance)};
        m_slope = isCone ? Tan(clearance) : 0;
        m_radius = isCone ? shape.radius + m_slope * m_centre.x : shape.radius;
    }

    [[nodiscard]] const Point& GetCentre() const noexcept { return m_centre; }

    /// Touches the surface at this angle from the tip.
    [[nodiscard]] Plane GetTangentPlane(double angle) const
    {
        return {GetDirection(angle) - m_slope * m_axis, GetEdgePoint(angle)};
    }

    /// Holds the straight line of the surface at this angle, and the y axis.
    [[nodiscard]] Plane GetPlaneAcross(double angle) const
    {
        return {Cross({0, 1, 0}, m_axis + m_slope * GetDirection(angle)), GetEdgePoint(angle)};
    }

    /// Where a line enters the surface.
    [[nodiscard]] std::optional<Point> Intersect(const Point& start, const Point& direction) const
    {
        // Points at x along the axis lie m_radius + m_slope * x away from it. Both sides squared make up
        // a * t^2 + b * t + c = 0.
        const Point offset = start - m_centre;
        const double along = Dot(direction, m_axis);
        const double startAlong = Dot(offset, m_axis);
        const double startRadius = m_radius + m_slope * startAlong;
        const double a = Dot(direction, direction) - along * along * (1 + m_slope * m_slope);
        const double b = 2 * (Dot(offset, direction) - startAlong * along - startRadius * m_slope * along);
        const double c = Dot(offset, offset) - startAlong * startAlong - startRadius * startRadius;
        if (a == 0)
            return b == 0 ? std::nullopt : std::optional(start + (-c / b) * direction);
        const double half = b / a / 2;
        const double square = half * half - c / a;
        if (square < 0)
            return std::nullopt;
        return start + (-half - std::sqrt(square)) * direction;
    }

private:
    [[nodiscard]] Point GetDirection(double angle) const
    {
        return Cos(angle) * m_down + Sin(angle) * Cross(m_axis, m_down);
    }
    [[nodiscard]] Point GetEdgePoint(double angle) const { return m_centre + m_radius * GetDirection(angle); }

    Point m_centre;
    Point m_axis;
    Point m_down;
    double m_radius; ///< at the centre
    double m_slope;  ///< how much the radius grows along the axis
};

Point GetCommonPoint(const Plane& a, const Plane& b, const Plane& c)
{
    const std::optional<Point> point = IntersectThreePlanes(a, b, c);
    if (!point)
        ThrowAt(u"intersect::vxPlaneIntersector<double>::IntersectThreePlanes", u"failed");
    return *point;
}

void CheckFaces(const Shape& shape)
{
    const ClearanceSurface clearance(shape);
    const Point& centre = clearance.GetCentre();
    const Plane front({1, 0, 0}, {centre.x, 0, 0});
    const Plane back({-1, 0, 0}, {centre.x - shape.thickness, 0, 0});
    const Plane side({0, -1, 0}, {0, -shape.width / 2, 0});
    const Plane top({0, 0, 1}, {0, 0, shape.length});
    const Plane rakeFace({Cos(shape.rakeAngle), 0, Sin(shape.rakeAngle)}, centre);
    const Plane edgeLevel({0, 0, 1}, {0, 0, centre.z});
    const Plane edgeEnd = clearance.GetPlaneAcross(-shape.includedAngle);
    const Plane flank = clearance.GetTangentPlane(-shape.includedAngle);
    const bool isTilted = shape.tiltMode != 0;
    const Plane section(isTilted ? Point{-Sin(shape.clearanceAngle), Cos(shape.clearanceAngle), 0} : Point{0, 1, 0},
                        {});

    Require(!(-shape.width / 2 > GetCommonPoint(front, edgeLevel, flank).y), 3407);
    Require(!(GetCommonPoint(back, flank, side).z > shape.length), 3408);

    const double fallToBack = Tan(shape.clearanceAngle) * back.GetOffset();
    const double backRadius = shape.clearanceType == 0 ? shape.radius - fallToBack : shape.radius;
    const double sectionAtBack = isTilted ? -fallToBack : 0;
    Require(!(backRadius < 0), 3409);
    Require(!(-backRadius > sectionAtBack), 3410);

    constexpr std::uint32_t InvalidTool = 2141;
    Require(!(GetCommonPoint(back, edgeLevel, flank).y > sectionAtBack), InvalidTool);
    const std::optional<Point> edge = clearance.Intersect(GetCommonPoint(edgeLevel, front, section),
                                                          Cross(rakeFace.GetNormal(), section.GetNormal()));
    Require(edge && !(-back.GetOffset() > edge->z), InvalidTool);
    if (isTilted)
        Require(!(GetCommonPoint(top, front, section).y > shape.width / 2), InvalidTool);
    Require(!(GetCommonPoint(back, edgeEnd, flank).y > sectionAtBack), InvalidTool);
}

} // namespace

void CheckOpticDiamond(const Shape& shape)
{
    CheckRanges(shape);
    CheckFaces(shape);
}

} // namespace cadcam
