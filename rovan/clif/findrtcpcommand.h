#pragma once

#include <rovan/clif/vxCLIFRTCPCommand.h>

/// The last command of this kind; null when there is none.
/// @throws misc::vxException "Accessing VX_NULL pointer" for an empty pointer among the commands
[[nodiscard]] const vxCLIFRTCPCommand* FindRTCPCommand(const vxCLIFCommands& commands);
