#pragma once

#include <engines/jobsetup/ToolAssembly.h>

#include <string>

/// A tool as its file in a job set-up holds it: its holder, its arbor, and the record that files of simulations have,
/// too.
namespace vxJobSetup
{

[[nodiscard]] std::string WriteToolFile(const ToolAssembly& assembly);

/// Gives the assembly what the file holds.
/// @throws misc::vxException for a damaged file
void ReadToolFile(const std::string& bytes, ToolAssembly& assembly);

} // namespace vxJobSetup
