#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// A flat end and straight flanks.
class ROVAN_API vxEndMill final : public ToolOf<vxEndMill, vxTypedRevolvedTool>
{
public:
    /// 10 mm wide.
    vxEndMill();

    /// @throws vxcadcamException CantMakeTypedRevolvedTool also for a diameter of 0
    explicit vxEndMill(const MillBody& body);

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(); }
};

} // namespace cadcam
