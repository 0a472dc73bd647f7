#pragma once

#include <cadcam/tools/special/vxOpticDiamondTool.h>

namespace cadcam
{

/// @throws vxcadcamException one for each value that can be out of range, and for each way in which the faces don't
/// make up a body; misc::vxException "Can't build plane." or "...: failed" when faces that should meet don't
void CheckOpticDiamond(const vxOpticDiamondTool::Shape& shape);

} // namespace cadcam
