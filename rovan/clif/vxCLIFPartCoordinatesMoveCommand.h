#pragma once

#include <rovan/clif/CLIFCommandOf.h>
#include <rovan/clif/vxCLIFMoveCommand.h>

#include <misc/core/Given.h>

/// Moves the tool to a place in the coordinates of the part.
class ROVAN_API vxCLIFPartCoordinatesMoveCommand final
    : public rovan::CLIFCommandOf<vxCLIFPartCoordinatesMoveCommand, vxCLIFCommandKind::PartCoordinatesMove,
                                  vxCLIFMoveCommand>
{
public:
    /// @param enforcedAxisValues for axes that are not left to the machine's own solution
    vxCLIFPartCoordinatesMoveCommand(const AxisValues& axisValues, const AxisValues& enforcedAxisValues, const Id& id,
                                     const misc::vxstring& comment, bool isRapid, float feedRate, float time,
                                     float lead, bool isSubMove)
        : CLIFCommandOf(axisValues, id, comment, isRapid, feedRate, time, lead, isSubMove),
          m_enforcedAxisValues(enforcedAxisValues)
    {
    }

    [[nodiscard]] const AxisValues& GetEnforcedAxisValues() const noexcept { return m_enforcedAxisValues; }

    bool operator==(const vxCLIFPartCoordinatesMoveCommand& other) const
    {
        return vxCLIFMoveCommand::operator==(other) && m_enforcedAxisValues == other.m_enforcedAxisValues;
    }

private:
    misc::Given<AxisValues> m_enforcedAxisValues;
};
