#pragma once

#include <mmedia/objects/MeshBuffers.h>

#include <cadcam/shapes/vx3dShape.h>

namespace mmedia
{

/// Of what is seen as round, no step is larger than it takes to stay within the tolerance, nor than 14.4 degrees.
/// Without lines.
/// @throws misc::vxException "Not implemented yet" for a torus
[[nodiscard]] MeshBuffers MakeShapeBuffers(const cadcam::vx3dShape<float>& shape, float tolerance);

} // namespace mmedia
