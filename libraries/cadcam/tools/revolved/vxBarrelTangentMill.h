#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

/// A ball at the tip, and an arc that touches it and leads up to the widest place.
class ROVAN_API vxBarrelTangentMill final : public ToolOf<vxBarrelTangentMill, vxTypedRevolvedTool>
{
public:
    struct Values
    {
        double cornerRadius;  ///< of the ball
        double profileRadius; ///< of the arc
    };

    /// 20 mm wide, with a ball of 0.1 mm and an arc of 12 mm radius.
    vxBarrelTangentMill();

    /// The flutes reach at least up to the widest place, even if the body says less.
    /// @throws vxcadcamException NegativeReferenceDiameter, BarrelCornerNotPositive, BarrelCornerTooLarge or
    /// BarrelProfileTooSmall when ball, arc and diameter don't fit
    vxBarrelTangentMill(const MillBody& body, const Values& values);

    [[nodiscard]] double GetUpperDiameter() const { return GetDiameter(); }
    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }
    [[nodiscard]] double GetProfileRadius() const noexcept { return m_profileRadius; }

    /// That of the arc at the height of the tip.
    [[nodiscard]] double GetReferenceDiameter() const;

    /// Where the arc has its centre: how high above the tip, and how far from the axis (negative beyond it).
    [[nodiscard]] double GetAxialDistance() const noexcept { return m_axialDistance; }
    [[nodiscard]] double GetRadialDistance() const { return GetDiameter() / 2 - m_profileRadius; }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxBarrelTangentMill::m_profileRadius),
                          toolfields::Length(&vxBarrelTangentMill::m_cornerRadius),
                          toolfields::Length(&vxBarrelTangentMill::m_axialDistance, ConversionRounding));
    }

    double m_profileRadius;
    double m_cornerRadius;
    double m_axialDistance;
};

} // namespace cadcam
