#pragma once

#include <rovan/clif/CLIFCommandOf.h>

/// From here on the control keeps the tool off the programmed path by its radius.
class ROVAN_API vxCLIFCutterCompensationStartCommand final
    : public rovan::CLIFCommandOf<vxCLIFCutterCompensationStartCommand, vxCLIFCommandKind::CutterCompensationStart>
{
public:
    explicit vxCLIFCutterCompensationStartCommand(const double& compensationDiameter)
        : m_compensationDiameter(compensationDiameter)
    {
    }

    [[nodiscard]] const double& GetCompensationDiameter() const noexcept { return m_compensationDiameter; }

    bool operator==(const vxCLIFCutterCompensationStartCommand& other) const noexcept
    {
        return m_compensationDiameter == other.m_compensationDiameter;
    }

private:
    double m_compensationDiameter;
};
