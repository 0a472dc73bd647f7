#pragma once

#include <string_view>

namespace misc
{

/// Writes a line on the standard error stream that reads "operation:<tab>Warning: message !!". Any thread may write;
/// lines don't mix.
void WriteWarning(std::u16string_view operation, std::u16string_view message);

/// Tells developers what went wrong without stopping anything. Hosts see nothing of it, unless the environment variable
/// ROVAN_DEBUG_WARNINGS is set when the program starts, or somebody asks for them.
void WriteDebugWarning(std::u16string_view operation, std::u16string_view message);
void ShowDebugWarnings(bool areShown) noexcept;

} // namespace misc
