#pragma once

#include <string_view>

namespace misc
{

/// Tells developers what went wrong without stopping anything: a line on the standard error stream. Any thread may
/// write; lines don't mix.
void WriteDebugLine(std::u16string_view line);

} // namespace misc
