#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

/// The end is an arc of a large radius, with a rounded corner.
class ROVAN_API vxBarrelLensMill final : public ToolOf<vxBarrelLensMill, vxTypedRevolvedTool>
{
public:
    struct Values
    {
        double cornerRadius;
        double profileRadius; ///< of the end
    };

    /// 10 mm wide, with an end of 10 mm radius and a corner of 1 mm.
    vxBarrelLensMill();

    /// @throws vxcadcamException CantMakeBarrelLensMill unless the radius of the tool lies between the two radii
    vxBarrelLensMill(const MillBody& body, const Values& values);

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }
    [[nodiscard]] double GetProfileRadius() const noexcept { return m_profileRadius; }

private:
    friend ToolOf;
    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxBarrelLensMill::m_cornerRadius, Rounding),
                          toolfields::Length(&vxBarrelLensMill::m_profileRadius, Rounding));
    }

    double m_cornerRadius;
    double m_profileRadius;
};

} // namespace cadcam
