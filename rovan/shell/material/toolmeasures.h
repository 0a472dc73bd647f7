#pragma once

#include <rovan/shell/core/Core.h>

namespace shell
{

using ToolOffsets = std::map<misc::vxstring, cadcam::vxTPoint3d<float>>;

/// From the tool with which the current operation was posted to the others that the same axes carry.
[[nodiscard]] ToolOffsets MeasureToolOffsets(const Core& core);

/// Two rotary axes about the same direction that stand still. Values are in degrees.
struct ParallelRotaryAxes
{
    float firstValue = 0;
    float secondValue = 0;
    cadcam::vxTPoint3d<float> direction; ///< of the first one
};

/// Those of the current operation, if it cuts with a wire. Nothing unless there are exactly two axes that stand still.
[[nodiscard]] std::optional<ParallelRotaryAxes> FindFixedParallelRotaryAxes(const Core& core);

} // namespace shell
