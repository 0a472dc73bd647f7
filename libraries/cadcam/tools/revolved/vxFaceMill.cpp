#include <cadcam/tools/revolved/vxFaceMill.h>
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

/// @throws vxcadcamException TaperMissesShoulder when the corner is higher than the tool or reaches beyond the outside
/// diameter
void CheckCorner(const MillBody& body, double cornerRadius, const MillFlank& flank)
{
    const double angle = 90 - flank.taperAngle;
    if ((1 - degrees::Cos(angle)) * cornerRadius > body.shoulderLength + DimensionSlack ||
        cornerRadius * degrees::Sin(angle) + body.diameter / 2 > flank.outsideDiameter / 2 + DimensionSlack)
        throw vxcadcamException(codes::TaperMissesShoulder);
}

} // namespace

vxFaceMill::vxFaceMill() : vxFaceMill(defaultparts::MakeSmallMill(), {}, {.taperAngle = 0.1, .outsideDiameter = 1}) {}

vxFaceMill::vxFaceMill(const MillBody& body, const MillCorner& corner, const MillFlank& flank)
    : ToolOf(body), m_taperAngle(flank.taperAngle), m_outsideDiameter(flank.outsideDiameter)
{
    RaiseAs(codes::CantMakeFaceMill,
            [&]
            {
                m_corner = millchecks::ResolveCorner(corner, 0);
                millchecks::CheckTaperAngle(flank.taperAngle, 90.000001);
                millchecks::CheckFinite(flank.outsideDiameter);
                CheckCorner(body, std::max(m_corner.radius, corner.radius), flank);
                millchecks::CheckDiameter(body.diameter);
            });
}

} // namespace cadcam
