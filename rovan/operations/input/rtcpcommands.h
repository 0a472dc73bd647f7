#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

/// How the tip of the tool is kept in a move of the operation; null when nothing is said.
/// @param moveNumber counted from 1
[[nodiscard]] const vxCLIFRTCPCommand* FindRTCPCommand(const vxRovanCADCAMInputOperation& operation,
                                                       std::uint64_t moveNumber);
