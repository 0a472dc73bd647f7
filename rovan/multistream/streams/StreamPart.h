#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

#include <cstdint>
#include <span>

/// What a stream contributes to an operation that several streams make together.
struct StreamPart
{
    std::uint64_t stream = 0;

    /// The operation on which the stream has worked last; never null. The host's own, so it is only read.
    const vxRovanCADCAMInputOperation* operation = nullptr;

    bool hasAdvanced = false; ///< it works on the operation, and doesn't just wait at its start
    bool hasEnded = false;    ///< before, so that it has no say any more
    bool mounts = false;      ///< the parts of the operation come onto the machine now
    bool keepsToolPoint = false;
};

/// One for each stream, by their numbers.
using StreamParts = std::span<const StreamPart>;

/// The comments of the operations in one text.
[[nodiscard]] misc::vxstring JoinComments(StreamParts parts);
