#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

namespace cadcam
{

/// A flat end with a rounded corner, and a flank that is an arc: widest between the tip and the flute length.
class ROVAN_API vxBarrelMill final : public ToolOf<vxBarrelMill, vxTypedRevolvedTool>
{
public:
    struct Values
    {
        double upperDiameter; ///< at the flute length
        double cornerRadius;
        double profileRadius; ///< of the flank
    };

    /// 20 mm wide and 18 mm high, with an arc of 12 mm.
    vxBarrelMill();

    /// Without a shoulder of its own, the tool gets one of the upper diameter.
    /// @throws vxcadcamException CantMakeBarrelMill unless the flank reaches the tip and both diameters, and the corner
    /// fits into it
    vxBarrelMill(const MillBody& body, const Values& values);

    [[nodiscard]] double GetUpperDiameter() const noexcept { return m_upperDiameter; }
    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }
    [[nodiscard]] double GetProfileRadius() const noexcept { return m_profileRadius; }

    /// Where the flank has its centre: how high above the tip, and how far from the axis (negative beyond it).
    [[nodiscard]] double GetAxialDistance() const;
    [[nodiscard]] double GetRadialDistance() const { return GetDiameter() / 2 - m_profileRadius; }

    [[nodiscard]] bool HasCustomShoulder() const override { return HasShoulderOtherThan(m_upperDiameter); }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxBarrelMill::m_upperDiameter),
                          toolfields::Length(&vxBarrelMill::m_cornerRadius),
                          toolfields::Length(&vxBarrelMill::m_profileRadius));
    }

    double m_upperDiameter;
    double m_cornerRadius;
    double m_profileRadius;
};

} // namespace cadcam
