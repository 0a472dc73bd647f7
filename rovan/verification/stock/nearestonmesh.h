#pragma once

#include <cadcam/mesh/vxTMesh.h>

#include <optional>

namespace rovan
{

/// The place on the mesh that is nearest to the point; nothing on an empty mesh. It looks at all triangles.
[[nodiscard]] std::optional<cadcam::vxTPoint3d<float>> FindNearestOnMesh(const cadcam::vxTMesh<float>& mesh,
                                                                         const cadcam::vxTPoint3d<float>& point);

} // namespace rovan
