/*
 * Builds a flat mill with a rounded corner; its checks run inside RaiseAs, so that they fail as
 * CantMakeBullMill.
 */
#include <cadcam/tools/revolved/vxBullMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>

namespace cadcam
{

vxBullMill::vxBullMill()
    : vxBullMill(defaultparts::MakeMill({.diameter = 10, .fluteLength = 25, .shoulderLength = 40}), 2)
{
}

vxBullMill::vxBullMill(const MillBody& body, double cornerRadius) : ToolOf(body), m_cornerRadius(cornerRadius)
{
    RaiseAs(codes::CantMakeBullMill,
            [&]
            {
                millchecks::CheckCornerRadius(cornerRadius);
                millchecks::CheckDiameter(body.diameter);
                // The corners on both sides must fit the width: by default 2 * 2 = 4 of 10, and at
                // 5 the flat would vanish.
                millchecks::CheckCornerFitsDiameter(cornerRadius, body.diameter);
            });
}

} // namespace cadcam
