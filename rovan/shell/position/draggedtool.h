#pragma once

#include <rovan/shell/position/Navigation.h>

namespace shell
{

// The tool as it stands in the machine. All throw when there is none.

/// Of the first one by name.
[[nodiscard]] cadcam::vxTPoint3d<float> GetToolTip(const Core& core);

// Of the one that users drag: "tool", if there is one of that name.

[[nodiscard]] cadcam::vxTPoint3d<float> GetToolPosition(const Core& core);
[[nodiscard]] cadcam::vxTPoint3d<float> GetToolAxisDirection(const Core& core);

/// Moves the linear axes so that the tool gets there, and keeps its direction on the part. Where they can't, rotary
/// axes turn as well.
/// @throws post::vxPostException LimitsExceeded for a place that the machine doesn't reach
void MoveToolTo(Core& core, Navigation& navigation, const cadcam::vxTPoint3d<float>& tip);

} // namespace shell
