#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Other programs, and what tells this process and its threads from others.
namespace platform
{

/// The bytes that the program receives, one text an argument, whatever blanks and quotes they hold:
/// EncodeUtf8 makes them from text, ToSystemPath from the path of a file.
using ProgramArguments = std::vector<std::string>;

/// Starts a program and leaves it to itself. A name without a folder is looked for in the system's search path.
/// The program inherits the standard streams but no other open file, and begins in the working folder, if one is given.
/// @throws std::system_error when it can't be started
void StartProgram(std::u16string_view program, const ProgramArguments& arguments,
                  std::u16string_view workingFolder = {});

/// Starts a program as StartProgram does and waits for its end.
/// @returns its exit code, or 128 and the number of the signal that ended it; nothing when the host has seen to it that
/// nobody learns how its programs end (it ignores SIGCHLD, or waits for all of them itself)
std::optional<int> RunProgram(std::u16string_view program, const ProgramArguments& arguments,
                              std::u16string_view workingFolder = {});

/// Where the program lies that runs in this process, which is the host's. Ends in a backslash.
/// @throws std::system_error when the system doesn't tell
[[nodiscard]] std::u16string GetProgramFolder();

/// Where this code lies: the folder of the shared library that it is in, which may be far from the program's. Ends in a
/// backslash.
/// @throws std::system_error when the system doesn't tell
[[nodiscard]] std::u16string GetLibraryFolder();

[[nodiscard]] std::uint32_t GetProcessIdentifier() noexcept;

/// The path of the program that runs, which is the host's.
/// @throws std::system_error when the system doesn't tell
[[nodiscard]] std::u16string GetProgramPath();

/// How much memory the process holds now, in bytes; 0 when the system doesn't tell.
[[nodiscard]] std::uint64_t GetResidentSize() noexcept;

/// Unique among all threads of the system that run at the same time.
[[nodiscard]] std::uint32_t GetThreadIdentifier() noexcept;

/// The calling thread's number among those that share a parallel loop of OpenMP; 0 outside of one.
[[nodiscard]] int GetParallelThreadNumber() noexcept;

} // namespace platform
