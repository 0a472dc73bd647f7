#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/MillCorner.h>
#include <cadcam/tools/revolved/MillFlank.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// Mills faces: from the tip its flank widens to the outside diameter.
class ROVAN_API vxFaceMill final : public ToolOf<vxFaceMill, vxTypedRevolvedTool>
{
public:
    /// 1 mm wide, with a taper angle of 0.1 degrees.
    vxFaceMill();

    /// @throws vxcadcamException CantMakeFaceMill unless the taper angle is within 0.1 to 90 and the corner fits the
    /// tool
    vxFaceMill(const MillBody& body, const MillCorner& corner, const MillFlank& flank);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_corner.radius; }
    [[nodiscard]] CornerRadiusType GetCornerRadiusType() const noexcept { return m_corner.type; }
    [[nodiscard]] double GetTaperAngle() const noexcept { return m_taperAngle; }
    [[nodiscard]] double GetOutsideDiameter() const noexcept { return m_outsideDiameter; }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxFaceMill::m_corner),
                          toolfields::Number(&vxFaceMill::m_taperAngle),
                          toolfields::Length(&vxFaceMill::m_outsideDiameter));
    }

    MillCorner m_corner;
    double m_taperAngle;
    double m_outsideDiameter;
};

} // namespace cadcam
