#pragma once

#include <rovan/clif/CLIFCommandOf.h>
#include <rovan/clif/vxCLIFArcMoveCommand.h>

/// Moves the tool along an arc in the coordinates of the tool path.
class ROVAN_API vxCLIFToolPathArcMoveCommand final
    : public rovan::CLIFCommandOf<vxCLIFToolPathArcMoveCommand, vxCLIFCommandKind::ToolPathArcMove,
                                  vxCLIFArcMoveCommand>
{
public:
    vxCLIFToolPathArcMoveCommand(const AxisValues& axisValues, const misc::vxAutoPointer<double>& radius,
                                 const misc::vxAutoPointer<double>& precisionAdjustedRadius,
                                 const misc::vxAutoPointer<Point>& center, const misc::vxAutoPointer<Point>& normal,
                                 bool isClockwiseForced, const misc::vxstring& comment, const Id& id, bool isRapid,
                                 float feedRate, std::uint32_t numberOfTurns)
        : CLIFCommandOf(axisValues, radius, precisionAdjustedRadius, center, normal, isClockwiseForced, comment, id,
                        isRapid, feedRate, 0.0F, numberOfTurns)
    {
    }
};
