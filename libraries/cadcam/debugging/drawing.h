#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/mesh/vxTMesh.h>

/// Files to look at when geometry puzzles you. One line does it, in the code or in a debugger:
///
///     cadcam::Draw(mesh, "part.stl");
///     cadcam::Draw(contour, "outline.svg");
namespace cadcam
{

/// A binary STL file. Its numbers are float.
void Draw(const vxTMesh<float>& mesh, const char* path);
void Draw(const vxTMesh<double>& mesh, const char* path);

/// An SVG file, which any browser shows. Dots mark the ends of lines and arcs, and a ring the start of each curve.
void Draw(const vx2dGeometry<double>& curve, const char* path);
void Draw(const std::vector<vx2dContour<double>>& contours, const char* path);
void Draw(const std::vector<vx2dPolyLine<double>>& polyLines, const char* path);

} // namespace cadcam
