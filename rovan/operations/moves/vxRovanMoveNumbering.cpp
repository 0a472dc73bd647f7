/*
 * Turns the moves posted by the host into core moves with a number, a checked time, a sub-move
 * mark and, with several streams, their reference locations. CreateMoves starts the operation and
 * hands each posted move to CreateCoreMove. That one sets the number first, because IsSubMove and
 * GetDescriptor both read it. The counter runs on from one operation to the next.
 */
#include <rovan/operations/moves/vxRovanMoveNumbering.h>

#include <rovan/messages/errortext.h>
#include <rovan/messages/vxRovanResource.h>

#include <misc/messages/codes.h>

namespace opCollection
{

namespace
{

/// Of the move with this number, counted from 1.
const MultiplexedMoveDescriptor& GetDescriptor(std::span<const MultiplexedMoveDescriptor> descriptors,
                                               std::uint32_t nciNumber)
{
    // With 3 descriptors, number 3 gives index 2 and number 4 throws.
    if (nciNumber > descriptors.size())
        throw misc::vxException(0, u"Specified multiplexed move descriptor is not available");
    return descriptors[nciNumber - 1];
}

} // namespace

bool IsSubMove(const vxRovanCoreMove& move, bool isLastOfOperation,
               std::span<const MultiplexedMoveDescriptor> descriptors)
{
    // Tested before the move's own mark and the descriptors, so neither can make these moves
    // sub-moves.
    if (move.GetNciNr() == 1 || isLastOfOperation)
        return false;
    if (move.IsSubMove())
        return true;
    return descriptors.empty() ? IsArcPiece(move) : GetDescriptor(descriptors, move.GetNciNr()).subMove;
}

vxRovanCoreMove vxRovanMoveNumbering::CreateCoreMove(vxRovanComplexMoveData posted, bool isLastOfOperation)
{
    vxRovanCoreMove move(std::move(posted));
    move.SetNciNr(m_nextNciNr++);

    const bool wasInvalid = m_times.HasInvalidTime();
    const float time = move.GetTime();
    move.SetTime(m_times.Validate(time, move.IsPhantom()));
    // Only the move that turns the flag on can show the message, so many negative times give one
    // box. A time of -1e-7 lies within the validator's tolerance and shows none.
    if (time < 0 && m_times.HasInvalidTime() && !wasInvalid)
        rovan::Messages::GetMsgAndDisplayMsgBox(rovan::ErrorMessages, codes::NegativeMoveTime);

    move.SetSubMove(IsSubMove(move, isLastOfOperation, m_descriptors));
    if (!m_descriptors.empty())
        move.SetReferenceStreamLocations(&GetDescriptor(m_descriptors, move.GetNciNr()).locations);
    return move;
}

CoreMoves vxRovanMoveNumbering::CreateMoves(cadcam::vxEnrichedPostedTP& toolpath, bool isConsumed)
{
    StartOperation();
    CoreMoves moves;
    for (auto posted = toolpath.begin(); posted != toolpath.end();)
    {
        // Taken before the erase below, which makes posted unusable.
        const auto next = std::next(posted);
        const bool isLast = next == toolpath.end();
        if (isConsumed)
        {
            moves.push_back(CreateCoreMove(std::move(*posted), isLast));
            toolpath.erase(posted);
        }
        else
            moves.push_back(CreateCoreMove(*posted, isLast));
        posted = next;
    }
    return moves;
}

} // namespace opCollection
