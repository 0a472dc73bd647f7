#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/MillCorner.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// Countersinks a hole with its conical tip.
class ROVAN_API vxCSink final : public ToolOf<vxCSink, vxTypedRevolvedTool>
{
public:
    /// 1 mm wide, with a tip of 45 degrees.
    vxCSink();

    /// @param tipAngle of the whole cone, in degrees
    /// @throws vxcadcamException CantMakeCSink unless the angle is within 1 to 180, the cone no longer than the tool
    /// and the diameter at least twice the corner radius
    vxCSink(const MillBody& body, const MillCorner& corner, double tipAngle);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_corner.radius; }
    [[nodiscard]] CornerRadiusType GetCornerRadiusType() const noexcept { return m_corner.type; }
    [[nodiscard]] double GetTipAngle() const noexcept { return m_tipAngle; }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxCSink::m_corner), toolfields::Number(&vxCSink::m_tipAngle));
    }

    MillCorner m_corner;
    double m_tipAngle;
};

} // namespace cadcam
