/*
 * Builds a mill whose flank widens from the end to the outside diameter, with an optional corner
 * between end and flank. The shoulder is chosen from the flank's height while the base class is
 * built; the constructor's body then resolves the corner and checks it against the flank and the
 * end.
 */
#include <cadcam/tools/revolved/vxChamferMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

namespace
{

double GetFlankHeight(const MillBody& body, const MillFlank& flank)
{
    // Half the difference in width over the tangent: by default (20 - 2) / 2 / tan(45) = 9.
    return (flank.outsideDiameter - body.diameter) / 2 / degrees::Tan(flank.taperAngle);
}

vxShoulderDefinitionExtender GetShoulder(const MillBody& body, const MillFlank& flank)
{
    if (body.shoulder)
        return *body.shoulder;
    const double height = GetFlankHeight(body, flank);
    // The shoulder starts at the flute length unless the flank ends at that height or above it. By
    // default the flank ends at 9 and the flutes at 20, so it starts at 20.
    return {flank.outsideDiameter, height + Rounding >= body.fluteLength ? height : body.fluteLength, body.units};
}

/// The radius with which the corner takes up the whole end.
double GetFullRadius(const MillBody& body, const MillFlank& flank)
{
    // From the flat end to the flank the outline turns by 90 - taperAngle, and a corner takes up r
    // * tan(half of that) of the end. For a diameter of 2 and 45 degrees, a radius of 2.41 uses up
    // the whole 1 mm.
    return body.diameter / 2 / degrees::Tan((90 - flank.taperAngle) / 2);
}

void CheckOutsideDiameter(const MillBody& body, double cornerRadius, const MillFlank& flank)
{
    if (!(flank.outsideDiameter > 0))
        throw vxcadcamException(codes::OutsideDiameterNotPositive);
    const double angle = 90 - flank.taperAngle;
    // The corner's arc starts on the end and runs outwards by r * sin(angle) before it meets the
    // flank; the outside diameter can't be narrower than that point.
    const double cornerEnd =
        body.diameter / 2 - cornerRadius * degrees::Tan(angle / 2) + cornerRadius * degrees::Sin(angle);
    if (flank.outsideDiameter / 2 - cornerEnd < -DimensionSlack)
        throw vxcadcamException(codes::InvalidOutsideDiameter);
    if (GetFlankHeight(body, flank) > body.shoulderLength + DimensionSlack)
        throw vxcadcamException(codes::TaperMissesShoulder);
    // An outside diameter below the diameter gives a negative flank height, which passes the check
    // before this one.
    if (body.diameter - DimensionSlack > flank.outsideDiameter)
        throw vxcadcamException(codes::OutsideDiameterBelowDiameter);
}

} // namespace

vxChamferMill::vxChamferMill()
    : vxChamferMill(defaultparts::MakeMill(
                        {.diameter = 2, .fluteLength = 20, .shoulderLength = 25, .arbor = {{5, 0}, {5, 25}, {6, 35}}}),
                    {}, {.taperAngle = 45, .outsideDiameter = 20})
{
}

vxChamferMill::vxChamferMill(const MillBody& body, const MillCorner& corner, const MillFlank& flank)
    : ToolOf(body, GetShoulder(body, flank)), m_taperAngle(flank.taperAngle), m_outsideDiameter(flank.outsideDiameter)
{
    RaiseAs(codes::CantMakeChamferMill,
            [&]
            {
                millchecks::CheckCornerRadius(corner.radius);
                const double fullRadius = GetFullRadius(body, flank);
                m_corner = millchecks::ResolveCorner(corner, fullRadius);
                millchecks::CheckTaperAngle(flank.taperAngle);
                CheckOutsideDiameter(body, m_corner.radius, flank);
                // A diameter of 0 is a sharp point, with no flat end for a corner to round.
                if (corner.type != CornerRadiusType::None && body.diameter == 0.0)
                    throw vxcadcamException(codes::CornerWithoutDiameter);
                if (m_corner.radius > fullRadius + DimensionSlack)
                    throw vxcadcamException(codes::CornerReachesFullRadius);
            });
}

} // namespace cadcam
