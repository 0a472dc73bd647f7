#pragma once

#include <engines/verifier/core/ConvexOutline.h>

namespace verifier
{

/// A convex area, counter-clockwise.
using Area = std::vector<cadcam::vxTPoint2d<double>>;

/// The smallest one around the points; fewer than three when they lie on a line.
[[nodiscard]] Area FindHull(std::vector<cadcam::vxTPoint2d<double>> points);

/// Of a flat shape, whose round corners get as many points as the tolerance demands.
[[nodiscard]] Area GetCorners(const ConvexOutline& shape, double tolerance);

/// What a flat plate becomes when all places are turned about an axis into one half-plane. In a bore, the corners of a
/// plate come nearer to the wall than its middle.
/// @param plate where it lies in the plane through the axis: x along the axis, y how far from it, also below 0
/// @param thickness how far it reaches on both sides of that plane, and how far the result may run from the true one
/// @returns areas that overlap by a hair where they meet; x along the axis, y the distance from it
[[nodiscard]] std::vector<Area> FoldPlate(const Area& plate, const ConvexOutline::Thickness& thickness);

}
