#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// A ball at the tip, an arc that leans outwards, and a smaller one up to the widest place.
class ROVAN_API vxBarrelTaperMill final : public ToolOf<vxBarrelTaperMill, vxTypedRevolvedTool>
{
public:
    struct Values
    {
        double taperAngle;   ///< between the axis and the chord of the arc up to the widest place, in degrees
        double cornerRadius; ///< of the ball
        double profileRadius;
        double upperFilletRadius; ///< of the smaller arc
    };

    /// 16 mm wide, with a ball of 4 mm, an arc of 500 mm radius and a taper angle of 20 degrees.
    vxBarrelTaperMill();

    /// The flutes reach at least up to the widest place, even if the body says less.
    /// @throws vxcadcamException InvalidTaperAngle, InvalidProfileRadius, BarrelCornerNotPositive to
    /// BarrelProfileTooSmall, UpperDiameterNotPositive, UpperFilletNotPositive or BarrelMissesTaper when the radii, the
    /// angle and the diameter don't fit
    vxBarrelTaperMill(const MillBody& body, const Values& values);

    [[nodiscard]] double GetTaperAngle() const noexcept { return m_taperAngle; }
    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }
    [[nodiscard]] double GetProfileRadius() const noexcept { return m_profileRadius; }
    [[nodiscard]] double GetUpperFilletRadius() const noexcept { return m_upperFilletRadius; }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Number(&vxBarrelTaperMill::m_taperAngle),
                          toolfields::Length(&vxBarrelTaperMill::m_cornerRadius),
                          toolfields::Length(&vxBarrelTaperMill::m_profileRadius),
                          toolfields::Length(&vxBarrelTaperMill::m_upperFilletRadius));
    }

    double m_taperAngle;
    double m_cornerRadius;
    double m_profileRadius;
    double m_upperFilletRadius;
};

} // namespace cadcam
