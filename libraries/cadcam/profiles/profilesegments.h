#pragma once

#include <cadcam/curves/vx2dContour.h>

/// What the normalization of a revolved profile does with one element after the other. Nothing here changes the contour
/// it is given, or shares elements with it.
namespace cadcam::vxRevolvedProfileNormalization
{

using Contour = vx2dContour<double>;
using Point = vxTPoint2d<double>;

/// Makes every point that is an element a corner: lines lead there from the element before it, and on to the next one.
/// Contours inside stay such.
[[nodiscard]] Contour RemovePoints(const Contour& contour);

/// Reverses elements that join the one before them with the wrong end. Those that don't join at all, and the first one,
/// stay as they are.
/// @throws vxcadcamException NoContourEnds or NoPolyLineEnds when there are contours or polylines without points
[[nodiscard]] Contour AlignSegments(const Contour& contour, double tolerance);

/// Lines and arcs only: lines that continue each other within the tolerance become one. What is no longer than the
/// tolerance is left out, unless many such pieces in a row lead away; its neighbours still meet. Arcs that sweep no
/// more degrees than the tolerance's number become lines. A closed contour stays closed, but may have nothing left.
[[nodiscard]] Contour MergeSegments(const Contour& contour, double tolerance);

/// Whether the point lies above or below the segment from a to b, or beside it.
[[nodiscard]] bool IsInExtent(const Point& point, const Point& a, const Point& b, double tolerance) noexcept;

/// False when elements are further apart than the tolerance.
/// @throws vxcadcamException EmptyContour when there are none
[[nodiscard]] bool IsClosedWithinTolerance(const Contour& contour, double tolerance);

} // namespace cadcam::vxRevolvedProfileNormalization
