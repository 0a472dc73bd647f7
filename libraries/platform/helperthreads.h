#pragma once

#include <cstddef>
#include <functional>

namespace platform
{

/// Does the work on this thread and on others at a time, and returns when all have come back. The others wait in the
/// process for such calls, since to start them takes longer than many a small piece of work.
/// @param work shares itself out among those who call it, and raises nothing
/// @param helperCount how many others may call it, as long as it hasn't ended on this thread; some may come late or not
/// at all
void DoWithHelpers(const std::function<void()>& work, std::size_t helperCount);

} // namespace platform
