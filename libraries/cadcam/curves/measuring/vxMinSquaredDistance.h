#pragma once

#include <cadcam/curves/vx2dGeometry.h>
#include <cadcam/curves/vx3dPolyLine.h>

#include <cstddef>

/// How far a point is from a curve. Distances are squared, which saves a root wherever they are only compared.
namespace cadcam::vxMinSquaredDistance
{

/// The point of a curve that is nearest to another point.
template <class Point>
struct Nearest
{
    using Number = decltype(Point::x);

    Number squaredDistance = 0;
    Number parameter = 0; ///< 0 at the start and 1 at the end of the curve, or of the element that holds the point
    Point point;
    std::size_t element = 0; ///< of a contour, or the segment of a polyline
};

/// The distance to the segment from a to b.
template <class Point>
[[nodiscard]] Nearest<Point> Calculate(const Point& point, const Point& a, const Point& b);

/// @throws misc::vxException "...: Impossible to calculate distance to ..." for a curve without points
[[nodiscard]] Nearest<vxTPoint2d<double>> Calculate(const vxTPoint2d<double>& point, const vx2dGeometry<double>& curve);

/// To the infinite line through both points; the parameter may lie outside 0 to 1.
/// @throws misc::vxException "...: Impossible to calculate distance to degenerate line"
[[nodiscard]] Nearest<vxTPoint3d<float>> CalculateToLine(const vxTPoint3d<float>& point, const vxTPoint3d<float>& a,
                                                         const vxTPoint3d<float>& b);

} // namespace cadcam::vxMinSquaredDistance

namespace cadcam
{

[[nodiscard]] bool IsPointNearPolyLine(const vxTPoint3d<float>& point, const vx3dPolyLine<float>& polyLine,
                                       float tolerance);

/// True for a polyline without points.
[[nodiscard]] bool AreVerticesNearPolyLine(const vx3dPolyLine<float>& vertices, const vx3dPolyLine<float>& polyLine,
                                           float tolerance);

} // namespace cadcam
