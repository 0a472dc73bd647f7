#include <cadcam/tools/revolved/vxDoveMill.h>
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

using degrees::Cos, degrees::Sin, degrees::Tan;

struct Dovetail
{
    double diameter;
    double fluteLength;
    double cornerRadius;
    double taperAngle;
};

/// The diameter at the flute length; negative when the flank has crossed the axis.
double GetUpperDiameter(const Dovetail& tail)
{
    const double angle = tail.taperAngle;
    const double flankHeight = tail.fluteLength - (Sin(angle) + 1) * tail.cornerRadius;
    return 2 * ((Cos(angle) - 1) * tail.cornerRadius + tail.diameter / 2 - flankHeight * Tan(angle));
}

/// @throws vxcadcamException InvalidTool when the corner or the flank doesn't fit the diameter and the flute length
void CheckShape(const Dovetail& tail)
{
    const double radius = tail.cornerRadius;
    const double cornerHeight = radius * Sin(tail.taperAngle) + radius;
    const double cornerWidth = radius * Cos(tail.taperAngle) + tail.diameter / 2 - radius;
    if (Tan(tail.taperAngle) * (tail.fluteLength - cornerHeight) - Rounding > cornerWidth ||
        radius > tail.diameter / 2 + Rounding || cornerHeight > tail.fluteLength + Rounding)
        throw vxcadcamException(codes::InvalidTool);
}

vxShoulderDefinitionExtender GetShoulder(const MillBody& body, const MillCorner& corner, double taperAngle)
{
    if (body.shoulder)
        return *body.shoulder;
    const Dovetail tail{body.diameter, body.fluteLength, millchecks::ResolveCorner(corner, 0).radius, taperAngle};
    return {std::abs(GetUpperDiameter(tail)), body.fluteLength, body.units};
}

} // namespace

vxDoveMill::vxDoveMill()
    : vxDoveMill(
          defaultparts::MakeMill(
              {.diameter = 20, .fluteLength = 6, .shoulderLength = 40, .arbor = {{4, 0}, {5, 10}}, .holderRadius = 5}),
          {}, 45)
{
}

vxDoveMill::vxDoveMill(const MillBody& body, const MillCorner& corner, double taperAngle)
    : ToolOf(body, GetShoulder(body, corner, taperAngle)), m_taperAngle(taperAngle)
{
    RaiseAs(codes::CantMakeDoveMill,
            [&]
            {
                m_corner = millchecks::ResolveCorner(corner, 0);
                if (!(corner.radius >= -Rounding))
                    throw vxcadcamException(codes::NegativeCornerRadius);
                millchecks::CheckTaperAngle(taperAngle);
                const Dovetail tail{body.diameter, body.fluteLength, m_corner.radius, taperAngle};
                CheckShape(tail);
                if (GetUpperDiameter(tail) <= Rounding)
                    throw vxcadcamException(codes::InvalidUpperDiameter);
            });
}

bool vxDoveMill::HasCustomShoulder() const
{
    return HasShoulderOtherThan(
        GetUpperDiameter({GetDiameter(), GetCuttingPartLength(), m_corner.radius, m_taperAngle}));
}

} // namespace cadcam
