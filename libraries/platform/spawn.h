#pragma once

#include <platform/process.h>

/// For the sources of this folder only.
namespace platform
{

/// As StartProgram, whose caller doesn't wait for the end of the program.
/// @param inherited a file that the program has open, too; -1 for none
/// @returns its process identifier
[[nodiscard]] int Spawn(std::u16string_view program, const ProgramArguments& arguments,
                        std::u16string_view workingFolder, int inherited = -1);

/// @returns as RunProgram
std::optional<int> WaitForEnd(int process);

} // namespace platform
