#pragma once

#include <engines/jobsetup/manifest.h>

#include <cadcam/tools/base/vxTool.h>

namespace vxJobSetup
{

/// The length as people read it.
[[nodiscard]] misc::vxstring FormatLength(double length);

/// Adds what a machinist knows a tool by: its kind and its measures.
void DescribeTool(ManifestEntry& entry, const cadcam::vxTool& tool, measures::vxMeasurable::Units units);

/// All of the tool in one mesh; empty for one whose shape can't be shown.
[[nodiscard]] cadcam::vxTMesh<float> MakeShape(const cadcam::vxTool& tool, measures::vxMeasurable::Units units);

} // namespace vxJobSetup
