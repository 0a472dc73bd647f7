#pragma once

#include <rovan/operations/moves/CoreMoves.h>
#include <rovan/operations/moves/ReferenceStreamLocation.h>
#include <rovan/operations/moves/vxRovanMoveTimeValidator.h>

#include <span>

namespace opCollection
{

/// Whether users see the move as a part of the next one. Neither the first move of a programme is that, nor the last of
/// an operation.
/// @param descriptors of all moves of a programme with several streams, else empty
/// @throws misc::vxException "Specified multiplexed move descriptor is not available" for a move beyond them
[[nodiscard]] bool IsSubMove(const vxRovanCoreMove& move, bool isLastOfOperation,
                             std::span<const MultiplexedMoveDescriptor> descriptors);

/// Makes the moves of a programme from those that the host has posted, one after the other. Lives as long as one load.
class vxRovanMoveNumbering
{
public:
    /// @param descriptors of a programme with several streams, else empty. They must live as long as the moves
    explicit vxRovanMoveNumbering(std::span<const MultiplexedMoveDescriptor> descriptors = {}) noexcept
        : m_descriptors(descriptors)
    {
    }

    /// The first move of an operation takes no time. CreateMoves calls this itself.
    void StartOperation() noexcept { m_times.SkipNext(); }

    /// The next move. Its block number comes when all operations are there.
    [[nodiscard]] vxRovanCoreMove CreateCoreMove(vxRovanComplexMoveData posted, bool isLastOfOperation);

    /// All moves of an operation.
    /// @param isConsumed takes the moves out of the toolpath one by one, so that memory holds each of them only once.
    /// Operations may share a toolpath: only the last of them may consume it, or the others have no moves
    [[nodiscard]] CoreMoves CreateMoves(cadcam::vxEnrichedPostedTP& toolpath, bool isConsumed);

    [[nodiscard]] const vxRovanMoveTimeValidator& GetTimes() const noexcept { return m_times; }

private:
    std::uint32_t m_nextNciNr = 1;
    vxRovanMoveTimeValidator m_times;
    std::span<const MultiplexedMoveDescriptor> m_descriptors;
};

} // namespace opCollection
