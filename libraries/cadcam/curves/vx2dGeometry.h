#pragma once

#include <cadcam/values/BoundingBox.h>

#include <type_traits>

namespace cadcam
{

template <class T>
class vx2dArc;
template <class T>
class vx2dContour;
template <class T>
class vx2dLine;
template <class T>
class vx2dPoint;
template <class T>
class vx2dPolyLine;

/// Tells apart the kinds of vx2dGeometry. For a few lines of code VisitGeometry is handier.
template <class T, bool IsConst>
class ROVAN_API PlaneCurveVisitor
{
public:
    template <class Kind>
    using Visited = std::conditional_t<IsConst, const Kind, Kind>;

    virtual ~PlaneCurveVisitor() = default;

    virtual void Visit(Visited<vx2dPolyLine<T>>& polyLine) = 0;
    virtual void Visit(Visited<vx2dContour<T>>& contour) = 0;
    virtual void Visit(Visited<vx2dArc<T>>& arc) = 0;
    virtual void Visit(Visited<vx2dLine<T>>& line) = 0;
    virtual void Visit(Visited<vx2dPoint<T>>& point) = 0;
};

template <class T>
using vx2dGeometryConstVisitor = PlaneCurveVisitor<T, true>;
/// May change what it visits.
template <class T>
using vx2dGeometryVisitor = PlaneCurveVisitor<T, false>;

/// A curve in the plane that runs from its start to its end point, or a single point. In float or double.
///
/// All questions are answered from what the curve is now, and leave it untouched: several threads may ask at once.
template <class T>
class ROVAN_API vx2dGeometry
{
public:
    using Number = T;
    using Point = vxTPoint2d<T>;

    virtual ~vx2dGeometry() = default;

    virtual void AcceptVisitor(vx2dGeometryVisitor<T>& visitor) = 0;
    virtual void AcceptVisitor(vx2dGeometryConstVisitor<T>& visitor) const = 0;

    /// The empty box for a curve without points.
    [[nodiscard]] virtual vx2dBoundingBox<T> GetBoundingBox() const = 0;

    /// @throws vxcadcamException NoContourEnds for a contour without elements, NoPolyLineEnds for a polyline without
    /// points
    [[nodiscard]] virtual Point GetStartPoint() const = 0;
    [[nodiscard]] virtual Point GetEndPoint() const = 0;

    /// False for a curve without points, and for a contour whose elements don't join within the tolerance. With 0 they
    /// must join exactly.
    [[nodiscard]] virtual bool IsValid(T tolerance) const = 0;

    [[nodiscard]] virtual T GetLength() const = 0;

    /// Lets the curve run the other way.
    /// @throws misc::vxException "Not implemented" for a point and for a contour that holds one
    virtual void Reverse();

protected:
    vx2dGeometry() = default;
    vx2dGeometry(const vx2dGeometry&) = default;
    vx2dGeometry& operator=(const vx2dGeometry&) = default;
};

extern template class vx2dGeometry<float>;
extern template class vx2dGeometry<double>;

} // namespace cadcam
