#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/MillCorner.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// A dovetail: widest at the tip.
class ROVAN_API vxDoveMill final : public ToolOf<vxDoveMill, vxTypedRevolvedTool>
{
public:
    /// 20 mm wide, with a taper angle of 45 degrees.
    vxDoveMill();

    /// Without a shoulder of its own, the tool gets one as wide as the upper end of the flank.
    /// @param taperAngle between the flank and the axis, in degrees
    /// @throws vxcadcamException CantMakeDoveMill unless the angle is within 0.1 to 89 and the flank stays clear of the
    /// axis
    vxDoveMill(const MillBody& body, const MillCorner& corner, double taperAngle);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_corner.radius; }
    [[nodiscard]] CornerRadiusType GetCornerRadiusType() const noexcept { return m_corner.type; }
    [[nodiscard]] double GetTaperAngle() const noexcept { return m_taperAngle; }
    [[nodiscard]] bool HasCustomShoulder() const override;

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxDoveMill::m_corner), toolfields::Number(&vxDoveMill::m_taperAngle));
    }

    MillCorner m_corner;
    double m_taperAngle;
};

} // namespace cadcam
