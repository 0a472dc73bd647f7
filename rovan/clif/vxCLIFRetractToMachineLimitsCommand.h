#pragma once

#include <rovan/clif/CLIFCommandOf.h>
#include <rovan/clif/vxCLIFMoveCommand.h>

/// Takes the tool away in rapid traverse, as far as the machine goes.
class ROVAN_API vxCLIFRetractToMachineLimitsCommand final
    : public rovan::CLIFCommandOf<vxCLIFRetractToMachineLimitsCommand, vxCLIFCommandKind::RetractToMachineLimits,
                                  vxCLIFMoveCommand>
{
public:
    /// @param minusOffset how far before the limit the machine stops
    vxCLIFRetractToMachineLimitsCommand(double minusOffset, const Id& id, const misc::vxstring& comment, float feedRate)
        : CLIFCommandOf({}, id, comment, true, feedRate, 0.0F, 0.0F, false), m_minusOffset(minusOffset)
    {
    }

    [[nodiscard]] double GetMinusOffset() const noexcept { return m_minusOffset; }

    bool operator==(const vxCLIFRetractToMachineLimitsCommand& other) const
    {
        return vxCLIFMoveCommand::operator==(other) && m_minusOffset == other.m_minusOffset;
    }

private:
    double m_minusOffset;
};
