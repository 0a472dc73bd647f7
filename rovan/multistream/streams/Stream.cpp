/*
 * Takes one stream through its operations move by move and counts down the time of the present
 * move. Step either parks the stream at its markers or has Advance and Enter set up the next move;
 * Release drops markers and lets it go on. BeginStep has to come before a step, because GetSource
 * and the questions about waiting and mounting answer for the place noted there, even when the
 * stream has already gone on.
 */
#include <rovan/multistream/streams/Stream.h>

#include <algorithm>
#include <cmath>

Stream::Stream(std::uint64_t id, std::vector<StreamOperation*> operations, std::vector<StreamMarker> markers)
    : m_id(id), m_operations(std::move(operations)), m_markers(std::move(markers))
{
    // With the next marker at the back, GetMarkersHere can return the tail as a span.
    std::ranges::reverse(m_markers);
    Enter(GetOperation().GetFirstMove());
    if (!GetMarkersHere().empty())
        Wait();
}

void Stream::BeginStep() noexcept
{
    m_source = {m_operationIndex, m_move.number == 1, m_isWaiting && !IsAtLastMove()};
}

const vxRovanCADCAMInputOperation& Stream::GetSource() const noexcept
{
    return m_operations[m_source.operation]->GetInput();
}

std::span<StreamOperation* const> Stream::GetComing() const noexcept
{
    return std::span(m_operations).subspan(m_source.operation + 1);
}

bool Stream::IsHeldBack() const noexcept
{
    // The operation's first move decides, not the move at which the stream waits.
    return m_source.isWaiting && (m_source.isAtStart || GetSource().GetEnrichedPostedTP()->front().GetMoveType() ==
                                                            vxEnrichedPostedMoveN::APPROACH_MOVE);
}

void Stream::EndMergedOperation(bool hasMounted) noexcept
{
    if (hasMounted)
        m_mounted = m_source.operation;
    // Updated only here, so a stream that ends during a merged operation still belongs to it and
    // counts as ended from the next one on.
    m_hadEnded = m_isFinished;
}

double Stream::GetCompletedFraction() const noexcept
{
    // This also keeps a move time of 0 out of the division. A move of 2 s with 0.5 s left gives
    // 0.75.
    const bool isComplete = m_timeLeft >= Unlimited || m_timeLeft <= StreamOperation::TimeTolerance;
    return isComplete ? 1 : (m_moveTime - m_timeLeft) / m_moveTime;
}

void Stream::SetMoveTime(float time) noexcept
{
    m_moveTime = time;
    m_timeLeft = time;
}

double Stream::Consume(double time) noexcept
{
    m_timeLeft -= time;
    if (m_timeLeft <= StreamOperation::TimeTolerance)
        m_timeLeft = 0;
    // The total so far, not the last slice: 0.5 s and then 0.7 s of a 2 s move return 1.2.
    return m_moveTime - m_timeLeft;
}

bool Stream::IsMoveDone() const noexcept
{
    // ConsumeAll can set the time of a waiting stream to 0, so the time alone doesn't tell.
    return m_timeLeft <= StreamOperation::TimeTolerance && !m_isWaiting;
}

void Stream::StartAxisAt(std::size_t axis, float value)
{
    const cadcam::vxEnrichedPostedTP& moves = *GetOperation().GetInput().GetEnrichedPostedTP();
    // Copied only for the first axis, so that further calls keep the values already changed.
    if (m_startValues.empty())
        std::ranges::copy(moves.front().GetAxisValues(), std::back_inserter(m_startValues));
    m_startValues.at(axis) = value;

    const float distance = std::abs(moves.back().GetAxisValue(axis) - value);
    const float feedRate = moves.back().GetFeedRate();
    const bool takesTime = feedRate > 0 && distance > StreamOperation::LeastTime;
    // The slowest axis decides. Enter applies the result, so this has to be called before the last
    // move is entered.
    m_leastLastTime = std::max(m_leastLastTime, takesTime ? distance / feedRate : StreamOperation::LeastTime);
}

void Stream::Step()
{
    if (GetMarkersHere().empty())
        Advance();
    else
        Wait();
}

std::span<const StreamMarker> Stream::GetMarkersHere() const noexcept
{
    const auto isElsewhere = [this](const StreamMarker& marker)
    { return marker.operation != m_operationIndex || marker.move != m_move.number; };
    // The base of the reverse iterator lies just behind the last marker of another place, so the
    // span holds only the markers of this one and is empty when the next marker is further on.
    const auto first = std::find_if(m_markers.rbegin(), m_markers.rend(), isElsewhere).base();
    return {first, m_markers.end()};
}

void Stream::Release(const std::set<std::uint64_t>& groups)
{
    const std::size_t count = m_markers.size();
    const auto here = m_markers.end() - static_cast<std::ptrdiff_t>(GetMarkersHere().size());
    // Only markers at this place are candidates; later ones of the same group stay.
    m_markers.erase(std::remove_if(here,
                                   m_markers.end(),
                                   [&](const StreamMarker& marker) { return groups.contains(marker.group); }),
                    m_markers.end());
    if (m_markers.size() == count)
        return;

    if (!GetMarkersHere().empty() || !Advance())
        return;
    m_isWaiting = false;
    // Set after Advance, because Enter clears it.
    m_hasJustWaited = true;
}

void Stream::Wait() noexcept
{
    m_isWaiting = true;
    m_timeLeft = Unlimited;
    // Nothing comes after the very last move, so the stream counts as finished while it still
    // waits there.
    m_isFinished = IsAtLastMove() && !HasNextOperation();
}

/// Returns whether there was another move.
bool Stream::Advance()
{
    if (!IsAtLastMove())
    {
        m_previousMove = m_move;
        Enter(GetOperation().GetNextMove(m_move));
        return true;
    }
    if (!HasNextOperation())
    {
        m_isFinished = true;
        m_timeLeft = Unlimited;
        return false;
    }
    ++m_operationIndex;
    // Both belong to the operation just left and must be reset before Enter, which reads the least
    // time if the first move is also the last.
    m_startValues.clear();
    m_leastLastTime = 0;
    Enter(GetOperation().GetFirstMove());
    return true;
}

void Stream::Enter(const StreamMove& move)
{
    m_move = move;
    m_hasJustWaited = false;
    m_moveTime = GetOperation().GetTime(move);
    if (IsAtLastMove())
        m_moveTime = std::max(m_moveTime, m_leastLastTime);
    m_timeLeft = m_moveTime;
}
