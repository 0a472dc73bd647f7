#pragma once

#include <cadcam/toolpath/vxTPSection.h>

namespace cadcam
{

/// Sections that belong together, such as those at one depth.
class ROVAN_API vxTPSlice final : public ToolpathLevel<vxTPSection>
{
public:
    [[nodiscard]] static misc::vxAutoPointer<vxTPSlice> MakeUsual() { return misc::MakeAutoPointer<vxTPSlice>(); }
};

} // namespace cadcam
