#pragma once

#include <rovan/clif/CLIFCommandOf.h>
#include <rovan/clif/vxCLIFMoveCommand.h>

/// Moves the tool to a place in the coordinates of the tool path.
class ROVAN_API vxCLIFToolPathMoveCommand final
    : public rovan::CLIFCommandOf<vxCLIFToolPathMoveCommand, vxCLIFCommandKind::ToolPathMove, vxCLIFMoveCommand>
{
public:
    vxCLIFToolPathMoveCommand(const AxisValues& axisValues, const Id& id, const misc::vxstring& comment, bool isRapid,
                              float feedRate, float time, float lead, bool isSubMove)
        : CLIFCommandOf(axisValues, id, comment, isRapid, feedRate, time, lead, isSubMove)
    {
    }
};
