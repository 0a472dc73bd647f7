#pragma once

#include <rovan/clif/CLIFCommandOf.h>
#include <rovan/clif/vxCLIFArcMoveCommand.h>

/// Moves the tool along an arc in the coordinates of the part.
class ROVAN_API vxCLIFPartCoordinatesArcMoveCommand final
    : public rovan::CLIFCommandOf<vxCLIFPartCoordinatesArcMoveCommand, vxCLIFCommandKind::PartCoordinatesArcMove,
                                  vxCLIFArcMoveCommand>
{
public:
    vxCLIFPartCoordinatesArcMoveCommand(const AxisValues& axisValues, const misc::vxAutoPointer<double>& radius,
                                        const misc::vxAutoPointer<double>& precisionAdjustedRadius,
                                        const misc::vxAutoPointer<Point>& center,
                                        const misc::vxAutoPointer<Point>& normal, bool isClockwiseForced,
                                        const misc::vxstring& comment, const Id& id, bool isRapid, float feedRate,
                                        float time, std::uint32_t numberOfTurns)
        : CLIFCommandOf(axisValues, radius, precisionAdjustedRadius, center, normal, isClockwiseForced, comment, id,
                        isRapid, feedRate, time, numberOfTurns)
    {
    }
};
