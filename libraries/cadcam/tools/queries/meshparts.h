#pragma once

#include <cadcam/tools/base/vxTool.h>

namespace cadcam
{

/// The parts whose shape comes as triangles. Only generic tools are asked for more than their holder and arbor.
[[nodiscard]] ROVAN_API ToolParts::Mask FindMeshParts(const vxTool& tool);

} // namespace cadcam
