#include <cadcam/tools/revolved/vxLolMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/solids/visitsolid.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>

namespace cadcam
{

namespace
{

/// Where the profile of the arbor begins beside the axis; 0 when it never does, or the arbor isn't revolved.
double GetFirstDiameter(const vxArborDefinition& arbor)
{
    return VisitSolid(
        arbor.GetSolid(),
        [](const vxRevolvedSolidDefinition& revolved)
        {
            const auto& points = revolved.GetPolyline().GetPoints();
            if (points.empty())
                throw vxcadcamException(codes::ArborNotDefined);
            const auto first = std::ranges::find_if(points, [](const auto& point) { return point.x > Rounding; });
            return first == points.end() ? 0.0 : 2 * first->x;
        },
        [](const vxSolidDefinition&) { return 0.0; });
}

vxShoulderDefinitionExtender GetLollipopShoulder(const MillBody& body, double outsideDiameter)
{
    return body.shoulder ? *body.shoulder : vxShoulderDefinitionExtender(outsideDiameter, body.fluteLength, body.units);
}

} // namespace

vxLolMill::vxLolMill()
    : vxLolMill(defaultparts::MakeMill(
          {.diameter = 10, .fluteLength = 10, .shoulderLength = 40, .arbor = {{3, 0}, {4, 10}}, .holderRadius = 4}))
{
}

vxLolMill::vxLolMill(const MillBody& body) : vxLolMill(body, GetFirstDiameter(body.arbor)) {}

vxLolMill::vxLolMill(const MillBody& body, double outsideDiameter)
    : ToolOf(body, GetLollipopShoulder(body, outsideDiameter)), m_outsideDiameter(outsideDiameter)
{
    RaiseAs(codes::CantMakeLolMill,
            [&]
            {
                if (!(outsideDiameter > DimensionSlack))
                    throw vxcadcamException(codes::InvalidOutsideDiameter);
                if (outsideDiameter > body.diameter + DimensionSlack)
                    throw vxcadcamException(codes::OutsideDiameterNotBelowDiameter);
                if (HasCustomShoulder() &&
                    outsideDiameter - DimensionSlack > GetShoulderDefinition().GetShoulderDiameter())
                    throw vxcadcamException(codes::OutsideDiameterReachesShaft);
                if (HasCustomShoulder() && body.diameter / 2 - DimensionSlack > body.fluteLength)
                    throw vxcadcamException(codes::FlutesWithinBall);
            });
}

} // namespace cadcam
