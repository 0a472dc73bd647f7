/*
 * Builds a conical mill whose default shoulder follows from its taper. The shoulder is worked out
 * first, since the base constructor takes it as an argument; the base then checks lengths and
 * shoulder, and corner and angle are checked last.
 */
#include <cadcam/tools/revolved/vxTaperMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/values/tolerances.h>

#include <cmath>

namespace cadcam
{

namespace
{

/// The diameter that the flank reaches at the arbor.
double GetUpperDiameter(const MillBody& body, double cornerRadius, double taperAngle)
{
    // The flank leaves the corner's circle at the height flankStart, startRadius away from the
    // axis. Diameter 6, shoulder length 30, angle 8 and corner radius 0 give 2 * (3 + 30 *
    // 0.14054) = 14.432.
    const double flankStart = cornerRadius - cornerRadius * degrees::Sin(taperAngle);
    const double startRadius = cornerRadius * degrees::Cos(taperAngle) + (body.diameter / 2 - cornerRadius);
    return 2 * (startRadius + (body.shoulderLength - flankStart) * degrees::Tan(taperAngle));
}

vxShoulderDefinitionExtender GetTaperShoulder(const MillBody& body, const MillCorner& corner, double taperAngle)
{
    // The base ignores body.shoulder once it is handed a shoulder, so the caller's own has to be
    // returned here.
    if (body.shoulder)
        return *body.shoulder;
    const double cornerRadius = millchecks::ResolveCorner(corner, body.diameter / 2).radius;
    return {GetUpperDiameter(body, cornerRadius, taperAngle), body.shoulderLength, body.units};
}

} // namespace

vxTaperMill::vxTaperMill()
    : vxTaperMill(defaultparts::MakeMill({.diameter = 6,
                                          .fluteLength = 28,
                                          .shoulderLength = 30,
                                          .arbor = {{7.2162, 0}, {7.2172, 35}, {8, 45}},
                                          .holderRadius = 8}),
                  {}, 8)
{
}

vxTaperMill::vxTaperMill(const MillBody& body, const MillCorner& corner, double taperAngle)
    : ToolOf(body, GetTaperShoulder(body, corner, taperAngle)), m_taperAngle(taperAngle)
{
    RaiseAs(codes::CantMakeTaperMill,
            [&]
            {
                millchecks::CheckCornerRadius(corner.radius);
                m_corner = millchecks::ResolveCorner(corner, body.diameter / 2);
                millchecks::CheckCornerFitsDiameter(m_corner.radius, body.diameter);
                millchecks::CheckTaperAngle(taperAngle);
                millchecks::CheckDiameter(body.diameter);
            });
}

bool vxTaperMill::HasCustomShoulder() const
{
    // The default shoulder is already wider than the tip, so its start tells a custom one, not its
    // diameter.
    return std::abs(GetShoulderDefinition().GetShoulderBaseLength() - GetShaftLength()) > Rounding;
}

} // namespace cadcam
