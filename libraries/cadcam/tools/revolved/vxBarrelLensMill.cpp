#include <cadcam/tools/revolved/vxBarrelLensMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>

namespace cadcam
{

vxBarrelLensMill::vxBarrelLensMill()
    : vxBarrelLensMill(defaultparts::MakeMill({.diameter = 10, .fluteLength = 20, .shoulderLength = 40}),
                       {.cornerRadius = 1, .profileRadius = 10})
{
}

vxBarrelLensMill::vxBarrelLensMill(const MillBody& body, const Values& values)
    : ToolOf(body), m_cornerRadius(values.cornerRadius), m_profileRadius(values.profileRadius)
{
    RaiseAs(codes::CantMakeBarrelLensMill,
            [&]
            {
                constexpr double Slack = 1e-12;
                millchecks::CheckCornerRadius(m_cornerRadius);
                if (body.diameter / 2 - m_cornerRadius <= Slack)
                    throw vxcadcamException(codes::CornerLeavesNoLens);
                if (body.diameter / 2 - Slack > m_profileRadius)
                    throw vxcadcamException(codes::LensRadiusTooSmall);
                millchecks::CheckDiameter(body.diameter);
            });
}

} // namespace cadcam
