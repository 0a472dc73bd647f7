#pragma once

#include <rovan/shell/position/Navigation.h>

namespace shell
{

// The tool as it stands in the machine. All throw when there is none.

[[nodiscard]] cadcam::vxTPoint3d<float> GetToolTip(const Core& core);
[[nodiscard]] cadcam::vxTPoint3d<float> GetToolAxisDirection(const Core& core);

/// Moves the linear axes so that the tool gets there, and keeps its direction.
/// @throws post::vxPostException LimitsExceeded where they can't
void MoveToolTo(Core& core, Navigation& navigation, const cadcam::vxTPoint3d<float>& tip);

} // namespace shell
