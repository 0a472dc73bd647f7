#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// Smooths a hole. The end has a chamfer.
class ROVAN_API vxReamer final : public ToolOf<vxReamer, vxTypedRevolvedTool>
{
public:
    /// 0.2 mm wide, without a chamfer.
    vxReamer();

    /// @param tipChamferRatio the width of the chamfer as a part of the radius
    /// @throws vxcadcamException CantMakeTypedRevolvedTool also for a diameter of 0
    vxReamer(const MillBody& body, double tipChamferRatio);

    [[nodiscard]] double GetTipChamferRatio() const noexcept { return m_tipChamferRatio; }

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Number(&vxReamer::m_tipChamferRatio)); }

    double m_tipChamferRatio;
};

} // namespace cadcam
