/*
 * Builds a tool that narrows above its tip, and makes sure that the flank is still clear of the
 * axis at the flute length. The corner is resolved first because the flank starts where the corner
 * ends, and the angle is checked before its tangent is used.
 */
#include <cadcam/tools/revolved/vxBoreBar.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>

namespace cadcam
{

namespace
{

/// @throws vxcadcamException FlankCrossesAxis when the flank reaches the axis below the flute length
void CheckFlank(const MillBody& body, double cornerRadius, double taperAngle)
{
    const double radius = std::max(cornerRadius - Rounding, 0.0);
    // This is the radius where the corner passes into the flank, and flankHeight is what remains
    // above that point. With a diameter of 10, a flute length of 5, a corner of 1 and 45 degrees,
    // 4.71 - 3.29 leaves 1.41 at the top; without a corner, 5 - 5 leaves nothing and the tool is
    // refused.
    const double widest = body.diameter / 2 - Rounding - (1 - degrees::Cos(taperAngle)) * radius;
    const double flankHeight = body.fluteLength - Rounding - (1 + degrees::Sin(taperAngle)) * radius;
    if (widest - flankHeight * degrees::Tan(taperAngle) <= Rounding)
        throw vxcadcamException(codes::FlankCrossesAxis);
}

} // namespace

vxBoreBar::vxBoreBar() : vxBoreBar(defaultparts::MakeSmallMill(), {}, 0.1) {}

vxBoreBar::vxBoreBar(const MillBody& body, const MillCorner& corner, double taperAngle)
    : ToolOf(body), m_taperAngle(taperAngle)
{
    RaiseAs(codes::CantMakeBoreBar,
            [&]
            {
                m_corner = millchecks::ResolveCorner(corner, 0);
                millchecks::CheckTaperAngle(taperAngle);
                millchecks::CheckDiameter(body.diameter);
                CheckFlank(body, std::min(m_corner.radius, body.diameter / 2), taperAngle);
            });
}

} // namespace cadcam
