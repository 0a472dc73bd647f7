#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// Widens the upper end of a hole, with a flat end and straight flanks.
class ROVAN_API vxCntrBore final : public ToolOf<vxCntrBore, vxTypedRevolvedTool>
{
public:
    /// 1 mm wide.
    vxCntrBore();

    /// @throws vxcadcamException CantMakeTypedRevolvedTool also for a diameter of 0
    explicit vxCntrBore(const MillBody& body);

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(); }
};

} // namespace cadcam
