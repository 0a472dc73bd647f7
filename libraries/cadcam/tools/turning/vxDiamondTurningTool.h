#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

namespace cadcam
{

/// A rhombus, which cuts with one of its sharper corners.
class ROVAN_API vxDiamondTurningTool final : public ToolOf<vxDiamondTurningTool, vxTypedExtrudedTool>
{
public:
    struct Sizes
    {
        double cornerRadius;
        double inscribedCircleDiameter;
        double formAngle; ///< of the corner that cuts, in degrees
    };

    /// An angle of 55 degrees and an inscribed circle of 10 mm or 0.39 inch, in the usual holder.
    explicit vxDiamondTurningTool(Units units);

    /// @throws vxcadcamException CantMakeDiamondTurningTool when the holder is made for other inserts, and unless the
    /// angle is above 0 and no more than 90 and the diameter at least twice the corner radius, which is above 0
    vxDiamondTurningTool(const InsertBody& body, const Sizes& sizes);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }
    [[nodiscard]] double GetInscribedCircleDiameter() const noexcept { return m_inscribedCircleDiameter; }
    [[nodiscard]] double GetFormAngle() const noexcept { return m_formAngle; }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxDiamondTurningTool::m_cornerRadius),
                          toolfields::Length(&vxDiamondTurningTool::m_inscribedCircleDiameter),
                          toolfields::Number(&vxDiamondTurningTool::m_formAngle));
    }

    double m_cornerRadius;
    double m_inscribedCircleDiameter;
    double m_formAngle;
};

} // namespace cadcam
