#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTapTool.h>

namespace cadcam
{

/// Cuts left-hand threads.
class ROVAN_API vxTapLH final : public ToolOf<vxTapLH, vxTapTool>
{
public:
    /// 1 mm wide, with a tip of 45 degrees.
    vxTapLH();

    /// @throws vxcadcamException CantMakeTapLH unless the angle of the tip is within 1 to 180 and its cone no longer
    /// than the tool
    vxTapLH(const MillBody& body, const Values& values);

private:
    friend ToolOf;
};

} // namespace cadcam
