/*
 * Sweeps each outline of a profile along its extrusion and welds the resulting prisms into one
 * mesh. The offset acts in two places: GetExtrusion moves both ends of the height, and
 * MakePolygons moves the outlines in their plane. An outline is simplified, offset, merged and
 * turned into lines in that order, and may yield several polygons.
 */
#include <cadcam/solidmeshes/extrudedmesh.h>

#include <cadcam/contours/closecontour.h>
#include <cadcam/contours/vx2dArcMerger.h>
#include <cadcam/contours/vxParallelSegmentsEliminator.h>
#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/offset/offsetcontours.h>
#include <cadcam/solidmeshes/prism.h>

#include <utility>

namespace cadcam
{
namespace
{

using Contour = vx2dContour<double>;
using Polygon = vx2dPolyLine<double>;

ExtrusionAxis GetAxis(const vxTPoint3d<double>& planeAxis)
{
    if (planeAxis == vxTPoint3d<double>{1, 0, 0})
        return ExtrusionAxis::X;
    return planeAxis == vxTPoint3d<double>{0, 0, 1} ? ExtrusionAxis::Z : ExtrusionAxis::Y;
}

Extrusion GetExtrusion(const vxExtrudedSolidDefinition& solid, double offset)
{
    const double plane = solid.GetProfile().planeOffset;
    const auto& [u, v, height] = solid.GetExtrusionVector();
    // Moves both ends outwards whichever way the height points: a plane at 10 with the offset 1
    // gives 9 to 16 for the height 5, and 11 to 4 for the height -5.
    const double upwards = height > 0 ? offset : -offset;
    Extrusion extrusion{GetAxis(solid.GetProfile().planeAxis), plane - upwards, plane + height + upwards, {u, v}};
    // Shrinking by more than half the height at each end makes the ends pass each other: from 10,
    // the height 5 and the offset -3 give 13 to 12, so both go to 12.5.
    const bool isTurnedOver = (extrusion.end - extrusion.start) * height < 0;
    if (isTurnedOver)
        extrusion.start = extrusion.end = plane + height / 2;
    return extrusion;
}

/// Without corners and joints that make no difference to the shape.
Contour Simplify(const Contour& contour)
{
    constexpr double Coincidence = 1e-6F;
    Contour outline = vx2dContourUtils::FlattenContour(contour);
    if (!outline.IsClosed() && GetLength(outline.GetEndPoint() - outline.GetStartPoint()) <= Coincidence)
        CloseContour(outline);
    return vxParallelSegmentsEliminator::Eliminate(outline, Coincidence, ClosingJoint::Dissolved);
}

/// One for most contours. Where a narrow place vanishes, an outline that shrinks falls apart.
std::vector<Polygon> MakePolygons(const Contour& contour, const ExtrudedMeshOptions& options)
{
    std::vector<Polygon> polygons;
    for (const Contour& outline : OffsetContours({Simplify(contour)}, options.offset))
    {
        const Contour merged = vx2dArcMerger::MergeContourArcs(outline, ClosingJoint::Dissolved);
        polygons.push_back(PolygonizeGeometry(merged, options.chordTolerance));
        polygons.back().Close();
    }
    return polygons;
}

} // namespace

vxTMesh<double> CreateExtrudedSolidMesh(const vxExtrudedSolidDefinition& solid, const ExtrudedMeshOptions& options)
{
    const Extrusion extrusion = GetExtrusion(solid, options.offset);
    vxContainerMeshDefines<double> shells(vxTMesh<double>::DefaultPrecision);
    for (const Contour& contour : solid.GetProfile().elements)
    {
        if (contour.GetElements().empty())
            continue;
        // Each polygon goes in alone, as a span of one, because CreatePrismMesh would take
        // polygons inside others for holes.
        for (const Polygon& polygon : MakePolygons(contour, options))
            shells.Append(CreatePrismMesh({&polygon, 1}, extrusion, solid.GetUnits()));
    }
    vxTMesh<double> mesh(solid.GetUnits());
    mesh.SetWelded(shells);
    return mesh;
}

} // namespace cadcam
