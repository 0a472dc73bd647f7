/*
 * Adds to a host operation what merging needs: stops by move number, a usable time per move and
 * whether an axis moves. A split single move has more numbers than posted moves, which the methods
 * that take a move allow for.
 */
#include <rovan/multistream/streams/StreamOperation.h>

#include <algorithm>
#include <limits>

StreamOperation::StreamOperation(Input input, std::uint64_t movesBefore)
    : m_input(input), m_moveCount(input->GetEnrichedPostedTP()->size())
{
    m_stops.insert(input->GetIndexedStopCommands().begin(), input->GetIndexedStopCommands().end());
    // These positions count through the whole programme: with 100 moves before, 103 becomes move
    // 3, and 100 belongs to an earlier operation.
    for (const std::uint32_t position : input->GetStopPositions())
        if (position > movesBefore)
            m_stops.insert(position - movesBefore);
}

void StreamOperation::SplitSingleMove() noexcept
{
    if (m_moveCount != 1)
        return;
    m_moveCount = 2;
    const float time = GetTime(GetFirstMove());
    // The first half keeps the posted time: 3 s gives 3 s for each half, 0 gives 0 and 1e-5.
    m_lastTime = time <= TimeTolerance ? LeastTime : time;
}

StreamMove StreamOperation::GetNextMove(StreamMove move) const
{
    ++move.number;
    // The second half of a split move stays on the only posted one.
    if (move.number <= m_input->GetEnrichedPostedTP()->size())
        ++move.posted;
    return move;
}

std::uint64_t StreamOperation::GetPostedNumber(const StreamMove& move) const
{
    return std::min<std::uint64_t>(move.number, m_input->GetEnrichedPostedTP()->size());
}

float StreamOperation::GetTime(const StreamMove& move) const noexcept
{
    if (move.number == m_moveCount && m_lastTime)
        return *m_lastTime;
    const float time = move.posted->GetTime();
    if (time >= 0 && time < std::numeric_limits<float>::infinity())
        return time;
    // NaN fails both comparisons and is flagged, as are infinity and -1; -1e-7 becomes 0
    // unflagged.
    m_hasInvalidTime |= !(time >= -TimeTolerance && time < 0);
    return 0;
}

bool StreamOperation::MovesAxis(std::size_t axis) const
{
    const cadcam::vxEnrichedPostedTP& moves = *m_input->GetEnrichedPostedTP();
    m_areMoved.resize(std::max(m_areMoved.size(), axis + 1));
    std::optional<bool>& isMoved = m_areMoved[axis];
    if (!isMoved)
        isMoved = std::ranges::any_of(moves,
                                      [&, first = moves.front().GetAxisValue(axis)](const vxEnrichedPostedMove& move)
                                      { return move.GetAxisValue(axis) != first; });
    return *isMoved;
}
