#pragma once

#include <engines/collision/core/Body.h>

#include <vector>

namespace collision
{

/// The body of this mesh as it is now. As long as somebody has it, everybody gets the same one: preparing it takes
/// about a microsecond for each triangle, and machines are loaded into several checkers. Any thread may ask.
[[nodiscard]] std::shared_ptr<const Body> GetSharedBody(const cadcam::vxTMesh<float>& mesh);

/// The same for many at once, on all cores. Nothing for a mesh that GetSharedBody refuses.
[[nodiscard]] std::vector<std::shared_ptr<const Body>>
GetSharedBodies(const std::vector<cadcam::vxTMesh<float>>& meshes);

}
