#pragma once

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/cutters/parameterintervals.h>

#include <misc/core/vxAutoPointer.h>

#include <utility>
#include <vector>

namespace intersect
{

/// A closed shape of the plane that cuts away what lies inside it.
///
/// A curve that coincides with a piece of the boundary survives, so that an outline made at the distance at which its
/// cutters were built isn't cut by them. To coincide means equal numbers, not near ones.
class vx2dCutter
{
public:
    using Point = cadcam::vxTPoint2d<double>;
    using Line = cadcam::vx2dLine<double>;
    using Arc = cadcam::vx2dArc<double>;
    using Box = cadcam::vx2dBoundingBox<double>;

    virtual ~vx2dCutter() = default;

    [[nodiscard]] const Box& GetBoundingBox() const noexcept { return m_boundingBox; }

    /// The parts of a line or an arc that lie outside the shape. Touching takes nothing away.
    /// @throws misc::vxException "Not implemented" for other kinds of curves
    [[nodiscard]] ParameterIntervals GetKeptIntervals(const cadcam::vx2dGeometry<double>& curve) const;

    /// Whether a curve through this point loses what it has there.
    [[nodiscard]] virtual bool IsInside(const Point& point) const = 0;

protected:
    /// @param corners the points where one piece of the boundary joins the next
    vx2dCutter(const Box& boundingBox, std::vector<Point> corners) noexcept
        : m_boundingBox(boundingBox), m_corners(std::move(corners))
    {
    }
    vx2dCutter(const vx2dCutter&) = default;
    vx2dCutter& operator=(const vx2dCutter&) = default;

    [[nodiscard]] virtual bool IsArcOnBoundary(const Arc& arc) const = 0;
    [[nodiscard]] virtual bool IsLineOnBoundary(const Line& line) const = 0;

    /// Parameters on the curve where it meets the boundary, in any order.
    [[nodiscard]] virtual std::vector<double>
    GetIntersectionParameters(const cadcam::vx2dGeometry<double>& curve) const = 0;

private:
    void AddCornersOnCurve(const cadcam::vx2dGeometry<double>& curve, std::vector<double>& parameters) const;

    Box m_boundingBox;
    std::vector<Point> m_corners;
};

using Cutters = std::vector<misc::vxAutoPointer<vx2dCutter>>;

} // namespace intersect
