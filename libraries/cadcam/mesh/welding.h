#pragma once

#include <cadcam/mesh/vxTMesh.h>

#include <span>

/// Makes triangles share their corners.
namespace cadcam
{

/// Unites points whose coordinates round to the same multiples of the precision; with 0, only equal ones. The first of
/// them keeps its place exactly, and the points are numbered in the order in which the triangles use them.
void WeldMeshPoints(vxTMesh<float>& mesh, float precision);

/// Replaces the target by all the meshes together, with points united that lie within its precision.
/// @throws misc::vxException DifferentMeshUnits for a mesh in other units, DifferentMeshPrecision for one of another
/// precision
void MergeMeshes(std::span<const misc::vxAutoPointer<vxTMesh<double>>> meshes, vxTMesh<double>& target);

} // namespace cadcam
