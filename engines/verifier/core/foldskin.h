#pragma once

#include <engines/verifier/core/Skin.h>

/// What a turning stock loses to bodies of any shape.
///
/// All places that it brings to the same point of a half-plane through its axis are lost together. So what counts is
/// how far along the axis and how far from it the bodies reach anywhere on their way: an area of the half-plane.
///
/// It is found in slices across the axis. There, a triangle of the bodies' skin is a line, and its distances from the
/// axis are an interval. Between the intervals of all triangles, no circle about the axis touches the skin: it lies
/// either inside a body or outside all of them. The slices stand so close that the outline of the area is as good as
/// straight between them. What is left is to divide the area into convex shapes, which cut as those of inserts do.
namespace verifier
{

/// @param origin the place along the axis from which the shapes are seen
/// @param cell of the lattice: the shapes run from the true area by no more than a hundredth of it
/// @returns flat shapes, x being the place along the axis and y the distance from it
[[nodiscard]] std::vector<ConvexOutline> FoldSkin(const Skin& skin, const Motion& motion, const TurningLine& line,
                                                  double origin, double cell);

}
