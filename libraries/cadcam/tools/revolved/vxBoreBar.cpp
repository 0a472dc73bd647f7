#include <cadcam/tools/revolved/vxBoreBar.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/tools/revolved/millchecks.h>

#include <algorithm>

namespace cadcam
{

namespace
{

/// @throws vxcadcamException FlankCrossesAxis when the flank reaches the axis below the flute length
void CheckFlank(const MillBody& body, double cornerRadius, double taperAngle)
{
    constexpr double Slack = 1e-12;
    const double radius = std::max(cornerRadius - Slack, 0.0);
    const double widest = body.diameter / 2 - Slack - (1 - degrees::Cos(taperAngle)) * radius;
    const double flankHeight = body.fluteLength - Slack - (1 + degrees::Sin(taperAngle)) * radius;
    if (widest - flankHeight * degrees::Tan(taperAngle) <= Slack)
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
                CheckFlank(body, m_corner.radius, taperAngle);
            });
}

} // namespace cadcam
