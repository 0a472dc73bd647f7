#pragma once

#include <engines/verifier/core/Stock.h>

namespace verifier
{

/// The closed surface of what is left, facing outwards.
///
/// Every cell of the lattice through which the surface passes has a vertex, or several when it passes more than once.
/// Around each crossed edge lie four cells, whose vertices make two triangles. So the mesh is closed, whatever the
/// vertices are, also when several of them become one.
/// @param units of the mesh
[[nodiscard]] cadcam::vxTMesh<float> MakeSurfaceMesh(const Stock& stock, measures::vxMeasurable::Units units);

}
