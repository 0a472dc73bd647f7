#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTapTool.h>

namespace cadcam
{

/// Cuts right-hand threads.
class ROVAN_API vxTapRH final : public ToolOf<vxTapRH, vxTapTool>
{
public:
    /// 1 mm wide, with a tip of 45 degrees.
    vxTapRH();

    /// @throws vxcadcamException CantMakeTapRH unless the angle of the tip is within 1 to 180 and its cone no longer
    /// than the tool
    vxTapRH(const MillBody& body, const Values& values);

private:
    friend ToolOf;
};

} // namespace cadcam
