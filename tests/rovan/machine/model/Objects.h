/*
 * Builds named transforms and axes for the tests, with directions and centres that can be left
 * out, and offers a helper that puts a point through a matrix.
 */
#pragma once

#include <rovan/machine/model/mkdKinematicTree.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>

/// Parts of small machines in millimetres.
namespace tests
{

using Point = cadcam::vxTPoint3d<float>;
using Matrix = rovan::mkdKinematicObject::Matrix;

inline constexpr auto Metric = measures::vxMeasurable::Units::Metric;
inline constexpr auto Inch = measures::vxMeasurable::Units::Inch;

inline auto NewTransform(const misc::vxstring& name)
{
    return misc::MakeAutoPointer<rovan::mkdCoordinateTransform>(name, Metric);
}
inline auto NewLinearAxis(const misc::vxstring& name, const Point& direction = {1, 0, 0})
{
    return misc::MakeAutoPointer<rovan::mkdTranslationalAxis>(name, direction, Metric);
}
inline auto NewRotaryAxis(const misc::vxstring& name, const Point& direction = {0, 0, 1}, const Point& centre = {})
{
    return misc::MakeAutoPointer<rovan::mkdRotationalAxis>(name, direction, centre, Metric);
}

// The point comes by value because Transform changes it in place: the caller's own stays as it
// was, and a braced list such as {20, 0, 0} can be passed.
inline Point Apply(const Matrix& matrix, Point point)
{
    point.Transform(matrix);
    return point;
}

} // namespace tests
