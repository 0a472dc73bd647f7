#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// Rounds edges: its flank is hollow.
class ROVAN_API vxRadMill final : public ToolOf<vxRadMill, vxTypedRevolvedTool>
{
public:
    /// 1 mm wide, with a corner radius of 0.
    vxRadMill();

    /// @throws vxcadcamException CantMakeTypedRevolvedTool also for a diameter of 0
    vxRadMill(const MillBody& body, double cornerRadius);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Length(&vxRadMill::m_cornerRadius)); }

    double m_cornerRadius;
};

} // namespace cadcam
