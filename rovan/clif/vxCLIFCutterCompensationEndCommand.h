#pragma once

#include <rovan/clif/CLIFCommandOf.h>

/// From here on the programme means the tool's centre again.
class ROVAN_API vxCLIFCutterCompensationEndCommand final
    : public rovan::CLIFCommandOf<vxCLIFCutterCompensationEndCommand, vxCLIFCommandKind::CutterCompensationEnd>
{
public:
    bool operator==(const vxCLIFCutterCompensationEndCommand&) const noexcept { return true; }
};
