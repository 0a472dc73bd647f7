#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

/// The tip is a cone.
class ROVAN_API vxDrill final : public ToolOf<vxDrill, vxTypedRevolvedTool>
{
public:
    /// 8 mm wide, with a tip of 118 degrees.
    vxDrill();

    /// @param tipAngle of the whole cone, in degrees
    /// @throws vxcadcamException CantMakeDrill unless the angle is above 0, at most 180, and the cone no longer than
    /// the tool
    vxDrill(const MillBody& body, double tipAngle);

    [[nodiscard]] double GetTipAngle() const noexcept { return m_tipAngle; }

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Number(&vxDrill::m_tipAngle, Rounding)); }

    double m_tipAngle;
};

} // namespace cadcam
