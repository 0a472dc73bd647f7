#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/MillCorner.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// Gets wider from the tip upwards.
class ROVAN_API vxTaperMill final : public ToolOf<vxTaperMill, vxTypedRevolvedTool>
{
public:
    /// 6 mm wide at the tip, with a taper angle of 8 degrees.
    vxTaperMill();

    /// Without a shoulder of its own, the tool gets wider up to the arbor.
    /// @param taperAngle between the flank and the axis, in degrees
    /// @throws vxcadcamException CantMakeTaperMill unless the angle is within 0.1 to 89 and the corner fits the
    /// diameter
    vxTaperMill(const MillBody& body, const MillCorner& corner, double taperAngle);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_corner.radius; }
    [[nodiscard]] CornerRadiusType GetCornerRadiusType() const noexcept { return m_corner.type; }
    [[nodiscard]] double GetTaperAngle() const noexcept { return m_taperAngle; }

    /// Whether the shoulder begins below the arbor.
    [[nodiscard]] bool HasCustomShoulder() const override;

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxTaperMill::m_corner), toolfields::Number(&vxTaperMill::m_taperAngle));
    }

    MillCorner m_corner;
    double m_taperAngle;
};

} // namespace cadcam
