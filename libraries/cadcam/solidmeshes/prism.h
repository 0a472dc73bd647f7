#pragma once

#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/mesh/vxTMesh.h>

#include <span>

namespace cadcam
{

/// Where a point (u, v) of the plane lies at the height w.
enum class ExtrusionAxis
{
    X, ///< (w, u, v)
    Y, ///< (u, w, v)
    Z  ///< (u, v, w)
};

struct Extrusion
{
    ExtrusionAxis axis = ExtrusionAxis::Z;
    double start = 0;              ///< height at which the polygons lie
    double end = 0;                ///< above or below
    vxTPoint2d<double> shift = {}; ///< by which they move in their plane on the way there
};

/// What polygons cover on their way along an axis, as a closed mesh that faces outwards. Polygons inside others are
/// holes, and so on, as TriangulatePolygons takes them.
///
/// With the start at the end, there are two faces in the same place, back to back.
/// @throws as TriangulatePolygons; misc::vxException InfiniteCoordinates for coordinates beyond 3e38 or that are no
/// numbers
[[nodiscard]] vxTMesh<double> CreatePrismMesh(std::span<const vx2dPolyLine<double>> polygons,
                                              const Extrusion& extrusion, measures::vxMeasurable::Units units);

struct FlatPlace
{
    ExtrusionAxis axis = ExtrusionAxis::Z;
    double height = 0;         ///< along the axis
    bool isTurnedOver = false; ///< else the mesh faces towards x, -y or z
};

/// What polygons cover, as a flat mesh across an axis. Polygons inside others are holes, as above.
/// @throws as CreatePrismMesh
[[nodiscard]] vxTMesh<double> CreateFlatMesh(std::span<const vx2dPolyLine<double>> polygons, const FlatPlace& place,
                                             measures::vxMeasurable::Units units);

} // namespace cadcam
