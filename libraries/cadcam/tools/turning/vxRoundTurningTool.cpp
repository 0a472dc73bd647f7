/*
 * Builds round inserts, for which the diameter is the only size. Both constructors end in the same
 * checks, which raise CantMakeRoundTurningTool.
 */
#include <cadcam/tools/turning/vxRoundTurningTool.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/base/checkpositive.h>
#include <cadcam/tools/turning/defaultinserts.h>
#include <cadcam/tools/turning/insertchecks.h>

namespace cadcam
{

vxRoundTurningTool::vxRoundTurningTool(Units units)
    : vxRoundTurningTool(defaultinserts::MakeBody(HolderInsertType::Round, units), defaultinserts::Diameter.In(units))
{
}

vxRoundTurningTool::vxRoundTurningTool(const InsertBody& body, double diameter) : ToolOf(body), m_diameter(diameter)
{
    RaiseAs(codes::CantMakeRoundTurningTool,
            [&]
            {
                insertchecks::CheckHolder(body.holder, HolderInsertType::Round);
                CheckPositive(diameter, codes::RoundInsertNotPositive);
                // Comes last, so that a diameter that isn't above 0 is reported as such and not as
                // a poor fit.
                insertchecks::CheckFillsHolder(diameter, body.holder);
            });
}

} // namespace cadcam
