#pragma once

#include <cadcam/tools/special/vxOpticDiamondTool.h>

namespace cadcam
{

/// @throws vxcadcamException 3400 to 3404 for a value out of range, 3407 to 3410 or 2141 when the faces don't make up a
/// body; misc::vxException "Can't build plane." or "...: failed" when faces that should meet don't
void CheckOpticDiamond(const vxOpticDiamondTool::Shape& shape);

} // namespace cadcam
