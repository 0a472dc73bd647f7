/*
 * Lifts triangulated polygons into space, either as a closed prism or as a single flat face. Both
 * ways take a PlaneArea from TriangulatePolygons, place its points with PlacePoint and choose the
 * order of corners that makes the faces look the right way. In a prism the points at the start
 * come first and those at the end follow in the same order, so the indices of a corner and its
 * twin differ by the number of points in the area.
 */
#include <cadcam/solidmeshes/prism.h>

#include <cadcam/mesh/checkcoordinates.h>
#include <cadcam/mesh/pointorder.h>
#include <cadcam/solidmeshes/triangulating.h>

#include <misc/core/vxException.h>

#include <utility>

namespace cadcam
{
namespace
{

using Point = vxTPoint3d<double>;
using Triangle = MeshTriangle<double>;

Point PlacePoint(const vxTPoint2d<double>& point, double height, ExtrusionAxis axis)
{
    switch (axis)
    {
    case ExtrusionAxis::X:
        return {height, point.x, point.y};
    case ExtrusionAxis::Y:
        return {point.x, height, point.y};
    case ExtrusionAxis::Z:
        return {point.x, point.y, height};
    }
    throw misc::vxException(0, u"Unknown extrusion axis");
}

/// The points at the start, then those at the end.
std::vector<Point> PlacePoints(const std::vector<vxTPoint2d<double>>& outline, const Extrusion& extrusion)
{
    std::vector<Point> points;
    points.reserve(2 * outline.size());
    for (const vxTPoint2d<double>& point : outline)
        points.push_back(PlacePoint(point, extrusion.start, extrusion.axis));
    for (const vxTPoint2d<double>& point : outline)
        points.push_back(PlacePoint(point + extrusion.shift, extrusion.end, extrusion.axis));
    CheckCoordinates(points);
    return points;
}

/// Closed and outwards when the end lies above the start, and (u, v, w) is a right-handed system.
std::vector<Triangle> MakeTriangles(const PlaneArea& area, bool hasWalls)
{
    const auto top = static_cast<std::uint32_t>(area.points.size());
    std::vector<Triangle> triangles;
    triangles.reserve(2 * (area.triangles.size() + area.edges.size()));
    for (const auto& [a, b, c] : area.triangles)
    {
        // The face at the start is turned over, so that the two ends look away from each other.
        triangles.push_back({.points = {a, c, b}, .normal = {}});
        triangles.push_back({.points = {top + a, top + b, top + c}, .normal = {}});
    }
    if (hasWalls)
        for (const auto& [a, b] : area.edges)
        {
            // A wall is split along the diagonal from a to the twin of b: with four points in the
            // area, the edge from 0 to 1 gives (0, 1, 5) and (0, 5, 4).
            triangles.push_back({.points = {a, b, top + b}, .normal = {}});
            triangles.push_back({.points = {a, top + b, top + a}, .normal = {}});
        }
    return triangles;
}

} // namespace

vxTMesh<double> CreatePrismMesh(std::span<const vx2dPolyLine<double>> polygons, const Extrusion& extrusion,
                                measures::vxMeasurable::Units units)
{
    const PlaneArea area = TriangulatePolygons(polygons);
    if (area.points.empty())
        return vxTMesh<double>(units);

    std::vector<Point> points = PlacePoints(area.points, extrusion);
    // One pair is enough, because all points move by the same way to their twins. Walls between
    // ends that coincide would have no area.
    const bool hasWalls = !DoCoincide(points.front(), points[area.points.size()], vxTMesh<double>::DefaultPrecision);
    std::vector<Triangle> triangles = MakeTriangles(area, hasWalls);
    const bool isRightHanded = extrusion.axis != ExtrusionAxis::Y;
    // Y swaps the places of v and w, which mirrors the mesh, and going downwards turns it inside
    // out, too. Either one alone needs the corners swapped; both together cancel out.
    if ((extrusion.end >= extrusion.start) != isRightHanded)
        for (Triangle& triangle : triangles)
            std::swap(triangle.points[1], triangle.points[2]);

    vxTMesh<double> mesh(std::move(points), std::move(triangles), units);
    mesh.ComputeTriangleNormals();
    return mesh;
}

vxTMesh<double> CreateFlatMesh(std::span<const vx2dPolyLine<double>> polygons, const FlatPlace& place,
                               measures::vxMeasurable::Units units)
{
    const PlaneArea area = TriangulatePolygons(polygons);
    std::vector<Point> points;
    for (const vxTPoint2d<double>& point : area.points)
        points.push_back(PlacePoint(point, place.height, place.axis));
    CheckCoordinates(points);
    std::vector<Triangle> triangles;
    // The axis plays no part in this choice: with Y, the mirrored axes make a, b, c face -y
    // instead of y.
    for (const auto& [a, b, c] : area.triangles)
        triangles.push_back({.points = {a, place.isTurnedOver ? c : b, place.isTurnedOver ? b : c}, .normal = {}});

    vxTMesh<double> mesh(std::move(points), std::move(triangles), units);
    mesh.ComputeTriangleNormals();
    return mesh;
}

} // namespace cadcam
