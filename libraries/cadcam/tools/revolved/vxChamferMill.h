#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/MillCorner.h>
#include <cadcam/tools/revolved/MillFlank.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// Chamfers edges: from the tip its flank widens to the outside diameter.
class ROVAN_API vxChamferMill final : public ToolOf<vxChamferMill, vxTypedRevolvedTool>
{
public:
    /// Widens from 2 to 20 mm, at 45 degrees.
    vxChamferMill();

    /// Without a shoulder of its own, the tool gets one of the outside diameter.
    /// @throws vxcadcamException CantMakeChamferMill unless the flank and the corner fit the tool
    vxChamferMill(const MillBody& body, const MillCorner& corner, const MillFlank& flank);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_corner.radius; }
    [[nodiscard]] CornerRadiusType GetCornerRadiusType() const noexcept { return m_corner.type; }
    [[nodiscard]] double GetTaperAngle() const noexcept { return m_taperAngle; }
    [[nodiscard]] double GetOutsideDiameter() const noexcept { return m_outsideDiameter; }
    [[nodiscard]] bool HasCustomShoulder() const override { return HasShoulderOtherThan(m_outsideDiameter); }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxChamferMill::m_corner),
                          toolfields::Number(&vxChamferMill::m_taperAngle),
                          toolfields::Length(&vxChamferMill::m_outsideDiameter));
    }

    MillCorner m_corner;
    double m_taperAngle;
    double m_outsideDiameter;
};

} // namespace cadcam
