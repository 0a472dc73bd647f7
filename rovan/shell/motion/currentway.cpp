/*
 * Decides whether the axes may go unevenly in the current move, and if so gives a function that
 * asks the simulation for their values at a share of it. A way set by the host goes before.
 */
#include <rovan/shell/motion/currentway.h>

#include <rovan/control/measures/partialmoves.h>
#include <rovan/messages/applicationlog.h>

#include <misc/core/numbertext.h>

#include <algorithm>

namespace shell
{
namespace
{

bool HasAttributes(const vxEnrichedPostedMove& move)
{
    return !move.GetExtendedAttributes().empty();
}

bool MayBeUneven(const Core& core)
{
    const SimulationPosition& position = core.position;
    // The first move has no earlier one in its operation from which a way could lead.
    if (core.GetCurrentNciNr() == 0 || position.move == position.operation->moves.begin())
        return false;
    return !core.programme->rtcpSettings.empty() || HasAttributes(*position.move) ||
           (!core.programme->streamMoves.empty() &&
            std::ranges::any_of(core.GetMovesAt(*position.move),
                                [](const auto* move) { return HasAttributes(*move); }));
}

} // namespace

AxisWay FollowCurrentMove(const Core& core)
{
    if (core.hostWay)
        return core.hostWay;
    if (!MayBeUneven(core))
        return {};
    // The move number is fixed now, but core is only referred to and must outlive the function.
    // Thanks to isTold, a move that fails at ten shares is logged once.
    return [&core, number = core.GetCurrentNciNr(), isTold = false](double share) mutable
    {
        try
        {
            return *GetMoveOnTheWay(core.simulation, number, share);
        }
        catch (const misc::vxException& error)
        {
            if (!std::exchange(isTold, true))
                rovan::WriteToLog(u"The way of move " + misc::ToString(number) +
                                  u" is only checked as if its axes went evenly: " + error.GetMessageWithHistory());
        }
        return Core::Move();
    };
}

} // namespace shell
