/*
 * Applies a 3 by 3 matrix, with the shift in its third column, to points and curves.
 * TransformContour visits each element and picks the Transform for its kind; a contour inside a
 * contour comes back to TransformContour, and a polyline takes the way through a contour and is
 * made into points again. Scaling uses the same path, while RotatePolyline changes the points in
 * place.
 */
#include <cadcam/curves/making/transforming.h>

#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <cmath>

namespace cadcam
{
namespace
{

using Matrix = vxMatrix<double, 3, 3>;

/// The arc is turned and scaled where it is, and moved then. Else one that was drawn far out, with end points as exact
/// as numbers are there, would be refused when it comes to the origin, where more is asked of them.
vx2dArc<double> Transform(const vx2dArc<double>& arc, const Matrix& matrix)
{
    Matrix turning = matrix;
    turning(0, 2) = 0;
    turning(1, 2) = 0;
    const auto centre = TransformPoint(arc.GetCenter(), turning);
    const auto start = TransformPoint(arc.GetStartPoint(), turning);
    const auto end = TransformPoint(arc.GetEndPoint(), turning);

    // True when the determinant is negative: the arc then runs the other way round. Mirroring x
    // with the diagonal (-1, 1) compares 0 > -1, and a sweep of 90 becomes -90.
    const bool isMirroring = matrix(1, 0) * matrix(0, 1) > matrix(1, 1) * matrix(0, 0);
    const double sweep = isMirroring ? -arc.GetSweepAngle() : arc.GetSweepAngle();
    // The radius comes from the start alone, so the matrix has to scale alike in all directions.
    vx2dArc<double> transformed(centre, GetLength(start - centre), GetAngleDeg(start - centre), sweep, start, end);
    transformed.Translate({matrix(0, 2), matrix(1, 2)});
    return transformed;
}

vx2dLine<double> Transform(const vx2dLine<double>& line, const Matrix& matrix)
{
    return {TransformPoint(line.GetStartPoint(), matrix), TransformPoint(line.GetEndPoint(), matrix)};
}

vx2dPolyLine<double> Transform(const vx2dPolyLine<double>& polyLine, const Matrix& matrix)
{
    constexpr double AnyTolerance = 0.01; // there are only lines
    // Points that come closer than 1e-12 to the one before are left out here, so the result can
    // have fewer points than the polyline.
    return PolygonizeGeometry(TransformContour(vx2dContour<double>(polyLine), matrix), AnyTolerance);
}

vx2dContour<double> Transform(const vx2dContour<double>& contour, const Matrix& matrix)
{
    return TransformContour(contour, matrix);
}

} // namespace

vxTPoint2d<double> TransformPoint(const vxTPoint2d<double>& point, const Matrix& matrix) noexcept
{
    return {matrix(0, 0) * point.x + matrix(0, 1) * point.y + matrix(0, 2),
            matrix(1, 0) * point.x + matrix(1, 1) * point.y + matrix(1, 2)};
}

vx2dContour<double> TransformContour(const vx2dContour<double>& contour, const Matrix& matrix)
{
    vx2dContour<double> transformed;
    // The constraint takes kinds without a Transform out of this lambda at compile time and leaves
    // them to VisitGeometry.
    const auto append = [&]<class Kind>(const Kind& curve)
        requires requires { Transform(curve, matrix); }
    { transformed.PushBack(misc::MakeAutoPointer<Kind>(Transform(curve, matrix))); };
    for (const auto& element : contour.GetElements())
        VisitGeometry(*element, append);
    return transformed;
}

vx2dContour<double> ScaleContour(const vx2dContour<double>& contour, double factor)
{
    if (factor == 1)
        return contour;
    // A negative factor is half a turn and no mirroring, as the determinant is its square.
    return TransformContour(contour, Matrix({factor, 0, 0, 0, factor, 0, 0, 0, 1}));
}

void RotatePolyline(vx2dPolyLine<double>& polyLine, double degrees) noexcept
{
    if (std::abs(degrees) <= Rounding)
        return;
    const auto [sine, cosine] = misc::FastSinCos(degrees * misc::RadiansPerDegree);
    // Both coordinates are worked out before the point is assigned, so y still uses the old x.
    // Equal points stay equal, which keeps a closed polyline closed.
    for (auto& point : polyLine.GetPoints())
        point = {point.x * cosine - point.y * sine, point.y * cosine + point.x * sine};
}

} // namespace cadcam
