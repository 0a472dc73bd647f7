/*
 * Corrects merged moves at which a stream has done only part of its own move, so that the tool's
 * tip stays on the posted arc, or on a straight line where the stream wants the tip kept. Bend
 * does this once for all moves of an operation and collects warnings; Follow does it for a partial
 * move on an arc. Both take their arcs from FindArcs, which gets tool and workpiece from FindWork.
 * FindWay then finds the round way, and TakeTo moves linear axes until the tip is there.
 */
#include <rovan/shell/motion/StreamArcs.h>

#include <rovan/control/measures/shortways.h>
#include <rovan/operations/input/rtcpcommands.h>
#include <rovan/operations/moves/begunmoves.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/verification/stock/postedarcs.h>
#include <rovan/verification/stock/toolmoves.h>

#include <cadcam/posted/vxArcAttributeRetriever.h>

#include <algorithm>
#include <iterator>

namespace shell
{
namespace
{

using opCollection::ReferenceStreamLocation;

/// The merged move as if the stream stood at the end of this move of its own.
Core::Move StandAt(const vxEnrichedPostedMove& posted, const ReferenceStreamLocation& location,
                   const Core::Operation& operation, Core::Move merged)
{
    // The counter follows the stream's own order of axes, Find that of the merged operation. With
    // Z, X in the stream and X, Y, Z in the operation, value 0 goes to index 2 and value 1 to
    // index 0, while Y stays as merged. The counter also goes on past an axis that the operation
    // lacks.
    for (std::size_t own = 0; const misc::vxstring& name : location.operation->GetAxisNames())
    {
        if (const auto axis = operation.axisNames.Find(name))
            merged.SetAxisValue(*axis, posted.GetAxisValue(own));
        ++own;
    }
    return merged;
}

misc::vxstring DescribeStraightArcs(const ReferenceStreamLocation& location)
{
    return u"Arcs of operation \"" + location.operation->GetComment() +
           u"\" are simulated as straight lines where other channels end moves meanwhile.";
}

} // namespace

void StreamArcs::Forget() noexcept
{
    // The warnings go as well, and as they also record which operations have been bent, each can
    // be bent again.
    ForgetTools();
    m_warnings.clear();
}

/// @param tool that the machine holds
/// @returns null when it works on nothing
const StreamArcs::Work* StreamArcs::FindWork(const Core::Operation& operation, const misc::vxstring& tool)
{
    // The key is the tool alone, though the job comes from the operation. Bend therefore forgets
    // the tools before it starts on an operation.
    if (const auto known = m_works.find(tool); known != m_works.end())
        return &known->second;
    const auto job = std::ranges::find(operation.toolJobs, tool, &vxRovanOperationDefines::ToolJob::toolName);
    if (job == operation.toolJobs.end())
        return nullptr;
    vxRovanRTCPProcessor::Ends ends = {tool, job->workpieceName.empty() ? job->objectName : job->workpieceName};
    if (!m_core.processor.GetObjectMap().contains(ends.workpiece))
        return nullptr;
    ends.isTurning = IsTurning(m_core, ends.workpiece);
    const vxRovanRTCPProcessor processor(
        m_core.processor, opCollection::vxRovanOperationAxisCache::GetAxisNames(operation), ends);
    // A ToolArc keeps the address of this entry, so entries have to stay in place while arcs are
    // in use.
    return &m_works.emplace(tool, Work{ends, processor}).first->second;
}

/// Whether the stream wants that in its own move there.
bool StreamArcs::KeepsTip(const ReferenceStreamLocation& location) const
{
    const vxCLIFRTCPCommand* const command = FindRTCPCommand(*location.operation, location.moveNumber);
    return command != nullptr && command->GetMode() == vxCLIFRTCPCommand::Mode::On &&
           (!location.move->IsRapid() || m_core.settings.respectsRTCPOnDuringRapidMoves);
}

std::vector<StreamArcs::ToolArc> StreamArcs::FindArcs(const Core::Operation& operation, const Core::Move& move)
{
    std::vector<ToolArc> arcs;
    const auto& streamMoves = m_core.programme->streamMoves;
    const std::uint32_t number = move.GetNciNr();
    // Numbers count from 1, so move 5 is found at index 4, and 0 isn't in the programme. The look
    // at the attributes spares most moves the search through all tools below.
    if (number == 0 || number > streamMoves.size() ||
        std::ranges::all_of(streamMoves[number - 1].locations,
                            [this](const ReferenceStreamLocation& location) // as nearly all of millions
                            { return location.move->GetExtendedAttributes().empty() && !KeepsTip(location); }))
        return arcs;
    for (const vxRovanToolData& tool : operation.tools)
    {
        if (!m_core.processor.GetObjectMap().contains(tool.name))
            continue;
        const ReferenceStreamLocation* const location = rovan::FindToolLocation(m_simulation, move, tool.name);
        // The first move of a stream has none before it. Leaving it out here is what allows the
        // other methods to take std::prev of the location's move.
        if (location == nullptr || location->move == location->operation->GetEnrichedPostedTP()->begin())
            continue;
        auto attribute = vxArcAttributeRetriever(location->move->GetExtendedAttributes()).GetArcAttribute();
        // From here on, an arc without an attribute means a straight way of the tip, and it stays
        // only if the stream keeps the tip there.
        if (attribute && !IsWay(*attribute))
            attribute = {};
        if (!attribute && !KeepsTip(*location))
            continue;
        if (const Work* const work = FindWork(operation, tool.name))
            arcs.push_back({work, location, attribute});
    }
    return arcs;
}

std::optional<rovan::RoundWay> StreamArcs::FindWay(const ToolArc& arc, const Core::Move& start, const Core::Move& end,
                                                   rovan::ClosedArc closed) const
{
    const vxRovanRTCPProcessor& processor = arc.work->processor;
    return FollowPostedArc(m_core,
                           m_simulation,
                           arc.work->ends,
                           *arc.attribute,
                           processor.GetToolPoint(start.GetAxisValues()),
                           processor.GetToolPoint(end.GetAxisValues()),
                           closed);
}

/// Whether the stream ends a move there whose arc doesn't lead from one end to the other.
bool StreamArcs::IsWrong(const Core::Operation& operation, const ToolArc& arc, const Core::Move& move) const
{
    // Judged only at the merged move that completes the stream's own one. With fractions 0.4, 1
    // and 1 that is the second; at the third the stream merely waits.
    if (!arc.attribute || arc.location->fraction != 1 ||
        opCollection::GetFractionBefore(m_core.programme->streamMoves, move.GetNciNr(), *arc.location) == 1)
        return false;
    const Core::Move start = StandAt(*std::prev(arc.location->move), *arc.location, operation, move);
    return !FindWay(arc, start, move, {rovan::ClosedArc::Way::Round});
}

/// Only with axes of the stream itself.
bool StreamArcs::TakeTo(const rovan::RoundWay::Vector& target, const Core::Operation& operation, const ToolArc& arc,
                        const Core::Move& start, const Core::Move& end, Core::Move& place) const
{
    vxRovanRTCPProcessor::Axes axes = arc.work->processor.GetLinearAxes();
    // Axes of other channels must not move to correct this tool. A name that the operation lacks
    // gives an empty optional, which equals no index.
    std::erase_if(axes,
                  [&](std::size_t axis)
                  {
                      return std::ranges::none_of(arc.location->operation->GetAxisNames(),
                                                  [&](const misc::vxstring& name)
                                                  { return operation.axisNames.Find(name) == axis; });
                  });
    return TakeTipTo(target, m_core, arc.work->processor, axes, start, end, place);
}

bool StreamArcs::Bend(const Core::Operation& operation, const ToolArc& arc, Core::Move& move) const
{
    const ReferenceStreamLocation& location = *arc.location;
    // Both ends take the axes of other channels from the merged move, so only what this stream
    // moves makes the difference between them.
    const Core::Move start = StandAt(*std::prev(location.move), location, operation, move);
    const Core::Move end = StandAt(*location.move, location, operation, move);
    if (!arc.attribute)
    {
        // The tip goes evenly along the line: from 10 to 30 with a fraction of 0.25 it belongs at
        // 10 + 0.25 * 20 = 15.
        const vxRovanRTCPProcessor& processor = arc.work->processor;
        const vxRovanRTCPProcessor::Point from = processor.GetToolPoint(start.GetAxisValues());
        const vxRovanRTCPProcessor::Point way = processor.GetToolPoint(end.GetAxisValues()) - from;
        return TakeTo(from + location.fraction * way, operation, arc, start, end, move);
    }
    // A closed arc starts and ends with the same values too, so its closure has to be known before
    // equal ends may count as standing still.
    const rovan::ClosedArc closed = rovan::GetStreamClosure(m_simulation, location);
    if (closed.way == rovan::ClosedArc::Way::None && std::ranges::equal(start.GetAxisValues(), end.GetAxisValues()))
        return true; // it stands still
    const auto way = FindWay(arc, start, end, closed);
    return way && TakeTo(way->GetPlace(location.fraction), operation, arc, start, end, move);
}

/// Axes that a stream turns the short way round have done a part of that, and not of the long way.
void StreamArcs::TurnShortWay(const Core::Operation& operation, Core::Move& move) const
{
    const opCollection::StreamLocations* const locations = rovan::FindStreamLocations(m_simulation, move);
    if (locations == nullptr)
        return;
    for (const ReferenceStreamLocation& location : *locations)
    {
        // At fraction 1 the axis has reached its end whichever way it took, so there is nothing to
        // correct.
        if (location.fraction == 1 || location.move->GetExtendedAttributes().empty() ||
            location.move == location.operation->GetEnrichedPostedTP()->begin())
            continue;
        const Core::Move start = StandAt(*std::prev(location.move), location, operation, move);
        Core::Move end = StandAt(*location.move, location, operation, move);
        // StandAt hands on the attributes of the merged move, but the short way is a matter of the
        // stream's own one.
        end.SetAttributes(location.move->GetExtendedAttributes());
        for (const std::size_t axis : FindShortWayAxes(m_simulation, operation, end, start.GetAxisValues()))
        {
            // If the short way from 350 to 10 is 20, half of it gives 350 + 20 * 0.5 = 360, and
            // not the 180 halfway between the two values.
            const double way = GetShortWay(start.GetAxisValue(axis), end.GetAxisValue(axis));
            move.SetAxisValue(axis, static_cast<float>(start.GetAxisValue(axis) + way * location.fraction));
        }
    }
}

bool StreamArcs::Bend(Core::Operation& operation)
{
    ForgetTools();
    // An entry in m_warnings, even an empty one, marks the operation as done. A second pass would
    // start from moves that are already bent.
    if (m_core.programme->streamMoves.empty() || m_warnings.contains(operation.index))
        return false;
    std::set<misc::vxstring>& warnings = m_warnings[operation.index];
    // A copy, because the loop changes the first move too. The result tells whether its axis
    // values are other ones now.
    const Core::Move first = operation.moves.front();
    std::set<std::uint32_t> wrongBlocks;
    for (Core::Move& move : operation.moves)
    {
        // Comes before the arcs, as these are worked out from axis values that this still changes.
        TurnShortWay(operation, move);
        // Partial moves are bent, and a failure is told only for arcs. IsWrong turns down partial
        // moves and straight lines itself, so blocks are gathered from completed arcs alone.
        for (const ToolArc& arc : FindArcs(operation, move))
            if (arc.location->fraction != 1 && !Bend(operation, arc, move) && arc.attribute) // ToolPoint tells of lines
                warnings.insert(DescribeStraightArcs(*arc.location));
            else if (IsWrong(operation, arc, move))
                wrongBlocks.insert(move.GetBlockNr());
    }
    if (!wrongBlocks.empty())
        warnings.insert(DescribeWrongArcs(wrongBlocks));
    return !std::ranges::equal(first.GetAxisValues(), operation.moves.front().GetAxisValues());
}

std::vector<misc::vxstring> StreamArcs::GetWarnings(const Core::Operation& operation) const
{
    const auto found = m_warnings.find(operation.index);
    if (found == m_warnings.end())
        return {};
    return {found->second.begin(), found->second.end()};
}

void StreamArcs::Follow(const Core::Move& previous, const Core::Move& next, Core::Move& partialMove)
{
    const Core::Operation& operation = m_core.GetCurrentOperation();
    const std::uint32_t number = next.GetNciNr();
    const double share = partialMove.GetCompletionFactor();
    for (const ToolArc& arc : FindArcs(operation, next))
    {
        const ReferenceStreamLocation& location = *arc.location;
        // A stream whose fraction was 0.6 before and is 0.6 here doesn't move meanwhile; from 0.3
        // to 0.6 it does.
        const bool isWaiting =
            opCollection::GetFractionBefore(m_core.programme->streamMoves, number, location) >= location.fraction;
        if (isWaiting || !arc.attribute)
            continue;
        // This way leads only from the previous merged move to the next, so the share of the
        // partial move applies to it directly, and not the location's fraction.
        const auto way = FindWay(arc, previous, next, rovan::GetStreamClosure(m_simulation, location, number));
        if (way) // an even way is better than none
            static_cast<void>(TakeTo(way->GetPlace(share), operation, arc, previous, next, partialMove));
    }
}

} // namespace shell
