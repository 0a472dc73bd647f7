#pragma once

#include <cadcam/tools/base/vxToolPartDefinition.h>

/// Parts of the tools that exist before anybody has given their dimensions. In millimetres.
namespace cadcam::defaultparts
{

/// The holder of most mills.
[[nodiscard]] vxHolderDefinition MakeHolder();

/// A short cone that begins with the diameter of the shank.
[[nodiscard]] vxArborDefinition MakeArbor();

} // namespace cadcam::defaultparts
