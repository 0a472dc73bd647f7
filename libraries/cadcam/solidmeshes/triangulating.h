#pragma once

#include <cadcam/curves/vx2dPolyLine.h>

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace cadcam
{

/// An area of the plane, filled with triangles.
struct PlaneArea
{
    std::vector<vxTPoint2d<double>> points;              ///< no place twice
    std::vector<std::array<std::uint32_t, 3>> triangles; ///< indices of points, counter-clockwise
    std::vector<std::array<std::uint32_t, 2>> edges;     ///< of the outlines; the area lies to their left
};

/// Fills what closed polygons enclose: a polygon inside another one is a hole, one inside a hole is filled again.
/// Which way they run makes no difference. Those without any area are left out.
///
/// The triangles have no corners but the points of the polygons, bit for bit, and use all of them. So whatever is
/// joined to the outlines fits without gaps.
/// @throws vxWMException CantTriangulate when polygons cross or touch themselves or each other, or have points at
/// infinity; vxcadcamException OpenPolyLine for an open one
[[nodiscard]] PlaneArea TriangulatePolygons(std::span<const vx2dPolyLine<double>> polygons);

} // namespace cadcam
