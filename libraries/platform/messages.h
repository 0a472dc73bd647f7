#pragma once

#include <platform/export.h>

#include <chrono>
#include <optional>

/// What waits for the calling thread: messages to its windows, their timers, and input.
///
/// The simulation runs on the thread that created it, and only while that thread handles its messages: nothing runs by
/// itself. Either the thread waits and handles in turn:
///
///     while (running)
///     {
///         platform::WaitForMessages();
///         platform::HandleMessages();
///     }
///
/// or a loop that it already has watches the descriptor, and calls HandleMessages when it is readable. While a timer
/// with period 0 runs, it always is: a loop with priorities gives it that of idle work. Such a timer brings one message
/// a call, so a host that comes by only now and then calls HandleMessages again for as long as it can spare the time.
///
/// Any thread may call these functions, and each sees what waits for itself alone: another thread than that of the
/// simulation never moves it on, nor learns that it should.
namespace platform
{

/// Handles what waits at the moment of the call, and no more, so it always comes back. An exception of a handler comes
/// through; the rest then waits for the next call. A handler may call it again.
ROVAN_API void HandleMessages();

/// False when the limit has passed without anything to handle. Without a limit it waits for ever.
ROVAN_API bool WaitForMessages(std::optional<std::chrono::milliseconds> limit = std::nullopt);

/// For poll and its like: readable exactly as long as there is something to handle. It stays the same as long as the
/// thread lives. Not to be read or closed. A forked child asks for its own.
[[nodiscard]] ROVAN_API int GetMessageDescriptor();

} // namespace platform
