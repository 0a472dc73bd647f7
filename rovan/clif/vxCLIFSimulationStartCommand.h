#pragma once

#include <rovan/clif/CLIFCommandOf.h>

/// Here the simulation starts.
class ROVAN_API vxCLIFSimulationStartCommand final
    : public rovan::CLIFCommandOf<vxCLIFSimulationStartCommand, vxCLIFCommandKind::SimulationStart>
{
public:
    bool operator==(const vxCLIFSimulationStartCommand&) const noexcept { return true; }
};
