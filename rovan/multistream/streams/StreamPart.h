#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

#include <cstdint>
#include <span>

/// What a stream contributes to an operation that several streams make together.
struct StreamPart
{
    std::uint64_t stream = 0;

    /// On which the stream has worked last; never null. The host's own, so it is only read.
    const vxRovanCADCAMInputOperation* operation = nullptr;

    // Where the stream stands by now. That may be in its next operation.

    bool hasAdvanced = false;  ///< it isn't held back at the start of an operation, and not finished for long
    bool isWaiting = false;    ///< for other streams
    bool isAtLastMove = false; ///< of its operation
};

/// One for each stream, by their numbers.
using StreamParts = std::span<const StreamPart>;

/// The comments of the operations in one text.
[[nodiscard]] misc::vxstring JoinComments(StreamParts parts);
