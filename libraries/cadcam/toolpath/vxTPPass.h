#pragma once

#include <cadcam/toolpath/vxTPSlice.h>

namespace cadcam
{

/// Slices that one round of the tool takes.
class ROVAN_API vxTPPass final : public ToolpathLevel<vxTPSlice>
{
public:
    [[nodiscard]] static misc::vxAutoPointer<vxTPPass> MakeUsual() { return misc::MakeAutoPointer<vxTPPass>(); }
};

} // namespace cadcam
