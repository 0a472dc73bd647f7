#pragma once

#include <string_view>

namespace misc
{

/// Tells developers what went wrong without stopping anything: a line on the standard error stream that reads
/// "operation:<tab>Warning: message !!". Any thread may write; lines don't mix.
void WriteDebugWarning(std::u16string_view operation, std::u16string_view message);

} // namespace misc
