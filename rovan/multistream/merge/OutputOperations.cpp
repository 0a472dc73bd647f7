/*
 * Collects merged moves for the operation in the making, together with the stops and tool point
 * commands that refer to them by number. The caller appends a move first and then asks for a stop
 * or a command, because both take their number from how many moves there are. In the end the moves
 * become an operation of their own or go to the end of the last one, and Begin clears the state
 * for the next. Descriptors run on across operations, so whatever adds a move here adds a
 * descriptor too.
 */
#include <rovan/multistream/merge/OutputOperations.h>

#include <cadcam/posted/vxShortestPathRotationAttribute.h>

#include <algorithm>

namespace
{

/// What comes after the start of an operation takes time.
void TakeTime(vxEnrichedPostedMove& move)
{
    if (move.GetTime() == 0)
        move.SetTime(StreamOperation::LeastTime);
}

/// What holds where streams say nothing.
vxCLIFRTCPCommand GetOff()
{
    return {vxCLIFRTCPCommand::Mode::Off, false};
}

/// Only says where the next move begins.
void MakeStart(vxEnrichedPostedMove& move)
{
    move.SetSubMove(true);
    move.SetTime(0);
}

} // namespace

OutputOperations::OutputOperations(Operations& complete, Descriptors& descriptors)
    : m_complete(complete), m_descriptors(descriptors), m_moves(misc::MakeAutoPointer<Moves>())
{
}

void OutputOperations::AppendStart(const MergedMove& move, const opCollection::StreamLocations& locations)
{
    // A start that takes time becomes two moves in the same place: one with time 0 as the place to
    // begin, then the one that takes the time. Both get a descriptor.
    if (move.GetTime() != 0)
    {
        MakeStart(move.AppendTo(*m_moves));
        m_descriptors.push_back({false, locations});
    }
    move.AppendTo(*m_moves);
    m_descriptors.push_back({false, locations});
}

void OutputOperations::Append(const MergedMove& move, const opCollection::StreamLocations& locations)
{
    vxEnrichedPostedMove& appended = move.AppendTo(*m_moves);
    // Of the first two moves, the second is the first that leads somewhere, so it mustn't have
    // time 0.
    if (m_moves->size() == 2)
        TakeTime(appended);
    m_descriptors.push_back({false, locations});
    if (m_moves->size() > 1)
        opCollection::UpdateMultiplexedDescriptorFlags(m_descriptors.back(), *std::prev(m_descriptors.end(), 2));
}

void OutputOperations::StopThere()
{
    m_stops.push_back(static_cast<std::uint32_t>(m_moves->size()));
}

void OutputOperations::KeepToolPoint(const std::optional<vxCLIFRTCPCommand>& command)
{
    constexpr std::size_t First = 2; // no way leads to the start of an operation
    const vxCLIFRTCPCommand now = command.value_or(GetOff());
    // Only changes are noted. Without an entry nothing is kept, so a first "off" is left out.
    // After one move the entry goes to 2, and one after the second move replaces it.
    if (m_rtcpCommands.empty() ? command.has_value() : !(m_rtcpCommands.rbegin()->second == now))
        m_rtcpCommands.insert_or_assign(std::max(First, m_moves->size()), now);
}

void OutputOperations::RepeatLastMove()
{
    if (!m_moves->empty() || m_complete.empty())
        return;
    const vxEnrichedPostedMove& last = m_complete.back().GetEnrichedPostedTP()->back();
    if (last.GetTime() <= StreamOperation::LeastTime)
        return;
    m_moves->push_back(last).SetTime(0); // it has taken its time already
    // No moves have been gathered yet, so the last descriptor is the one of the repeated move.
    m_descriptors.push_back(opCollection::MultiplexedMoveDescriptor(m_descriptors.back()));
}

void OutputOperations::PadSingleMove()
{
    if (m_moves->size() != 1)
        return;
    const vxEnrichedPostedMove& end =
        m_complete.empty() ? m_moves->front() : m_complete.back().GetEnrichedPostedTP()->back();
    MakeStart(*m_moves->insert(m_moves->begin(), end));
    TakeTime(m_moves->back());
    // A stop at 1 becomes 2, since a move has come in front. The tool point commands stay:
    // KeepToolPoint has put them at 2 already.
    for (std::uint32_t& stop : m_stops)
        ++stop;

    // At the start, the streams stand where they have come to before.
    const std::size_t last = m_descriptors.size() - 1;
    // With five descriptors, the fifth is copied to the sixth place, and the fifth then gets the
    // locations of the fourth. If there is just one, the start keeps its locations.
    m_descriptors.push_back(m_descriptors.back());
    m_descriptors[last] = {false, m_descriptors[last == 0 ? 0 : last - 1].locations};
    opCollection::UpdateMultiplexedDescriptorFlags(m_descriptors.back(), m_descriptors[last]);
}

void OutputOperations::TurnShortWay(const std::vector<misc::vxstring>& rotaryAxes)
{
    // The second move is the one that turns, so there must be exactly two. The flag keeps it from
    // getting the attribute again in later steps.
    if (m_turnsShortWay || m_moves->size() != 2 || m_complete.empty() ||
        !cadcam::AxisValuesEqual(m_moves->front().GetAxisValues(),
                                 m_complete.back().GetEnrichedPostedTP()->back().GetAxisValues()))
        return;
    m_moves->back().AddAttribute(misc::MakeAutoPointer<vxShortestPathRotationAttribute>(rotaryAxes));
    m_turnsShortWay = true;
}

void OutputOperations::MergeIntoLast()
{
    vxRovanCADCAMInputOperation& last = m_complete.back();
    Moves& moves = *last.GetEnrichedPostedTP(); // which nobody else has
    // Numbers in the new part count from its own beginning: after 10 moves, a stop at 2 becomes
    // 12.
    const std::size_t before = moves.size();
    for (const vxEnrichedPostedMove& move : *m_moves)
        TakeTime(moves.push_back(move));

    vxRovanCADCAMInputOperation::MoveNumbers stops = last.GetIndexedStopCommands();
    for (const std::uint32_t stop : m_stops)
        stops.push_back(static_cast<std::uint32_t>(before) + stop);
    last.SetIndexedStopCommands(stops);
    vxRovanCADCAMInputOperation::RTCPCommands commands = last.GetIndexedRTCPCommands();
    // A command of the last operation would otherwise hold on into the moves that follow. Number 1
    // is free, as KeepToolPoint begins at 2.
    if (!commands.empty())
        m_rtcpCommands.emplace(1, GetOff());
    for (const auto& [number, command] : m_rtcpCommands)
        commands.insert_or_assign(before + number, command);
    last.SetIndexedRTCPCommands(commands);
    Begin();
}

void OutputOperations::Complete(const vxRovanCADCAMInputOperation& operation)
{
    m_complete.push_back(operation);
    m_complete.back().SetIndexedStopCommands(m_stops);
    m_complete.back().SetIndexedRTCPCommands(m_rtcpCommands);
    Begin();
}

void OutputOperations::Begin()
{
    // ShareMoves hands out this pointer, so a new toolpath is made: clearing the old one would
    // empty it for those who hold it.
    m_moves = misc::MakeAutoPointer<Moves>();
    m_stops.clear();
    m_rtcpCommands.clear();
    m_turnsShortWay = false;
}
