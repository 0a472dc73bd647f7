/*
 * Makes metric meshes for the tests: MakeBox() lists four corners, and MakePrism() closes them to
 * an outline and extends it along z.
 */
#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>

#include <cadcam/solidmeshes/prism.h>

namespace tests
{

using Mesh = rovan::mkdPolygonalGeometry::Mesh;

/// What stands above a polygon.
inline Mesh MakePrism(std::vector<cadcam::vxTPoint2d<double>> corners, double from, double to)
{
    constexpr auto Metric = measures::vxUnitsFactory::Metric;
    // Callers give each corner once, and repeating the first closes the outline. The list must not
    // be empty.
    corners.push_back(corners.front());
    const cadcam::vx2dPolyLine<double> outline(std::move(corners));
    const auto mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Metric);
    cadcam::CreatePrismMesh(std::span(&outline, 1), {.start = from, .end = to}, Metric).CopyInto(*mesh);
    return mesh;
}

// With x1 < x2 and y1 < y2, the corners run counterclockwise as seen from above.
inline Mesh MakeBox(double x1, double x2, double y1, double y2, double z1, double z2)
{
    return MakePrism({{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}}, z1, z2);
}

} // namespace tests
