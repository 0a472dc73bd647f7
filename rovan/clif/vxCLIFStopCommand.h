#pragma once

#include <rovan/clif/CLIFCommandOf.h>

/// The machine stops until somebody starts it again.
class ROVAN_API vxCLIFStopCommand final : public rovan::CLIFCommandOf<vxCLIFStopCommand, vxCLIFCommandKind::Stop>
{
public:
    bool operator==(const vxCLIFStopCommand&) const noexcept { return true; }
};
