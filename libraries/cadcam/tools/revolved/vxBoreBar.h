#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/MillCorner.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// Widens holes. Above the tip it gets narrower.
class ROVAN_API vxBoreBar final : public ToolOf<vxBoreBar, vxTypedRevolvedTool>
{
public:
    /// 1 mm wide, with a taper angle of 0.1 degrees.
    vxBoreBar();

    /// @param taperAngle between the flank and the axis, in degrees
    /// @throws vxcadcamException CantMakeBoreBar unless the angle is within 0.1 to 89 and the flank stays clear of the
    /// axis
    vxBoreBar(const MillBody& body, const MillCorner& corner, double taperAngle);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_corner.radius; }
    [[nodiscard]] CornerRadiusType GetCornerRadiusType() const noexcept { return m_corner.type; }
    [[nodiscard]] double GetTaperAngle() const noexcept { return m_taperAngle; }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxBoreBar::m_corner), toolfields::Number(&vxBoreBar::m_taperAngle));
    }

    MillCorner m_corner;
    double m_taperAngle;
};

} // namespace cadcam
