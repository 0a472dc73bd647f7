#pragma once

#include <platform/InputSource.h>

#include <chrono>
#include <optional>

/// What waits for the calling thread: messages to its windows, their timers, and input.
///
/// There is no loop that runs by itself. Either the thread waits and handles in turn:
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
namespace platform
{

/// Handles what waits at the moment of the call, and no more, so it always comes back. An exception of a handler comes
/// through; the rest then waits for the next call.
void HandleMessages();

/// False when the limit has passed without anything to handle. Without a limit it waits for ever.
bool WaitForMessages(std::optional<std::chrono::milliseconds> limit = std::nullopt);

/// For poll and its like: readable exactly as long as there is something to handle. Not to be read or closed. A forked
/// child asks for its own.
[[nodiscard]] int GetMessageDescriptor();

/// Whether the user, or a window to be painted, waits for this thread. Long work asks in between, to give way.
/// @param kinds of InputKind, added up
[[nodiscard]] bool IsInputWaiting(std::uint32_t kinds = InputAny);

} // namespace platform
