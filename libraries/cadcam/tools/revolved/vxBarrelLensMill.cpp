/*
 * Builds a mill whose end is a wide arc running into a rounded corner, and refuses radii that
 * leave no such end. The radii are stored first and then compared with half the diameter inside
 * RaiseAs, so that a failed check comes out as CantMakeBarrelLensMill.
 */
#include <cadcam/tools/revolved/vxBarrelLensMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/values/tolerances.h>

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
                millchecks::CheckCornerRadius(m_cornerRadius);
                if (body.diameter / 2 - m_cornerRadius <= Rounding)
                    throw vxcadcamException(codes::CornerLeavesNoLens);
                if (body.diameter / 2 - Rounding > m_profileRadius)
                    throw vxcadcamException(codes::LensRadiusTooSmall);
                millchecks::CheckDiameter(body.diameter);
                // An infinite or NaN radius passes the comparison with half the diameter, so it
                // has to be stopped here.
                millchecks::CheckFinite(m_profileRadius);
            });
}

} // namespace cadcam
