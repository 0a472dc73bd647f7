/*
 * Builds a mill whose end has a flat centre, then a convex arc, then a rounded corner. The three
 * radii are stored first and then checked from the axis outwards against half the diameter, with
 * failures coming out as CantMakeConvexTipMill.
 */
#include <cadcam/tools/revolved/vxConvexTipMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

vxConvexTipMill::vxConvexTipMill()
    : vxConvexTipMill(defaultparts::MakeMill({.diameter = 10, .fluteLength = 20, .shoulderLength = 40}),
                      {.cornerRadius = 1, .convexTipRadius = 10, .flatnessRadius = 0})
{
}

vxConvexTipMill::vxConvexTipMill(const MillBody& body, const Values& values)
    : ToolOf(body),
      m_cornerRadius(values.cornerRadius),
      m_convexTipRadius(values.convexTipRadius),
      m_flatnessRadius(values.flatnessRadius)
{
    RaiseAs(codes::CantMakeConvexTipMill,
            [&]
            {
                millchecks::CheckCornerRadius(m_cornerRadius);
                if (!(m_flatnessRadius >= -DimensionSlack))
                    throw vxcadcamException(codes::NegativeFlatness);
                // The arc needs room between the flat and the corner: by default it runs from 0 to
                // 5 - 1 = 4.
                if (m_flatnessRadius + Rounding >= body.diameter / 2 - m_cornerRadius)
                    throw vxcadcamException(codes::FlatnessExceedsTip);
                // The arc's radius must cover the distance from the flat to the tool's full
                // radius; with a flat of 2 on a 10 mm tool, that is at least 3.
                if (body.diameter / 2 - m_flatnessRadius - Rounding > m_convexTipRadius)
                    throw vxcadcamException(codes::ConvexTipRadiusTooSmall);
                millchecks::CheckDiameter(body.diameter);
                millchecks::CheckFinite(m_convexTipRadius);
            });
}

} // namespace cadcam
