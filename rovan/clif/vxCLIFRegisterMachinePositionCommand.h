#pragma once

#include <rovan/clif/CLIFCommandOf.h>
#include <rovan/clif/vxCLIFMoveCommand.h>

#include <misc/core/Given.h>

/// Tells where the machine stands at first.
class ROVAN_API vxCLIFRegisterMachinePositionCommand final
    : public rovan::CLIFCommandOf<vxCLIFRegisterMachinePositionCommand, vxCLIFCommandKind::RegisterMachinePosition>
{
public:
    using AxisValues = vxCLIFMoveCommand::AxisValues;

    explicit vxCLIFRegisterMachinePositionCommand(const AxisValues& axisValues) : m_axisValues(axisValues) {}

    [[nodiscard]] const AxisValues& GetAxisValues() const noexcept { return m_axisValues; }
    void SetAxisValues(const AxisValues& axisValues) { m_axisValues = axisValues; }

    /// Whether the initial values of the machine's file hold for axes that are not named.
    [[nodiscard]] bool UseXMLInitialAxisValues() const noexcept { return m_usesXMLInitialAxisValues; }
    void SetXMLInitialAxisValues(bool use) noexcept { m_usesXMLInitialAxisValues = use; }

    bool operator==(const vxCLIFRegisterMachinePositionCommand& other) const
    {
        return m_axisValues == other.m_axisValues && m_usesXMLInitialAxisValues == other.m_usesXMLInitialAxisValues;
    }

private:
    misc::Given<AxisValues> m_axisValues;
    bool m_usesXMLInitialAxisValues = false;
};
