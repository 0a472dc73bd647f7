#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>

namespace rovan
{

/// Why nothing will ever collide with a part, in the user's words.
/// @param hasFile it holds no triangles then
[[nodiscard]] misc::vxstring DescribeMissingMesh(const mkdPolygonalGeometry& part, bool hasFile);

} // namespace rovan
