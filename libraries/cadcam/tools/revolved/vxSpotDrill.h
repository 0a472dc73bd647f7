#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// Marks the place of a hole with its conical tip.
class ROVAN_API vxSpotDrill final : public ToolOf<vxSpotDrill, vxTypedRevolvedTool>
{
public:
    /// 1 mm wide, with a tip of 45 degrees.
    vxSpotDrill();

    /// @param tipAngle of the whole cone, in degrees
    /// @throws vxcadcamException CantMakeSpotDrill unless the angle is within 1 to 180 and the cone no longer than the
    /// tool
    vxSpotDrill(const MillBody& body, double tipAngle);

    [[nodiscard]] double GetTipAngle() const noexcept { return m_tipAngle; }

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Number(&vxSpotDrill::m_tipAngle)); }

    double m_tipAngle;
};

} // namespace cadcam
