#pragma once

#include <rovan/clif/CLIFCommandOf.h>
#include <rovan/clif/vxCLIFMoveCommand.h>

/// Moves the axes to these values, as the machine's own programme would.
class ROVAN_API vxCLIFPostedMoveCommand final
    : public rovan::CLIFCommandOf<vxCLIFPostedMoveCommand, vxCLIFCommandKind::PostedMove, vxCLIFMoveCommand>
{
public:
    vxCLIFPostedMoveCommand(const AxisValues& axisValues, const Id& id, const misc::vxstring& comment, bool isRapid,
                            float feedRate, float time, float lead, bool isSubMove)
        : CLIFCommandOf(axisValues, id, comment, isRapid, feedRate, time, lead, isSubMove)
    {
    }
};
