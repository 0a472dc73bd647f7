#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/MillCorner.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// A disc that cuts slots.
class ROVAN_API vxSlotMill final : public ToolOf<vxSlotMill, vxTypedRevolvedTool>
{
public:
    /// 50 mm wide and 4 mm thick.
    vxSlotMill();

    /// The full radius of the corner is half the flute length.
    /// @throws vxcadcamException CantMakeSlotMill when the corner doesn't fit the disc
    vxSlotMill(const MillBody& body, const MillCorner& corner);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_corner.radius; }
    [[nodiscard]] CornerRadiusType GetCornerRadiusType() const noexcept { return m_corner.type; }

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Length(&vxSlotMill::m_corner)); }

    MillCorner m_corner;
};

} // namespace cadcam
