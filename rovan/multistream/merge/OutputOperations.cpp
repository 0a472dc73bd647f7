#include <rovan/multistream/merge/OutputOperations.h>

#include <cadcam/posted/vxShortestPathRotationAttribute.h>

namespace
{

/// What comes after the start of an operation takes time.
void TakeTime(vxEnrichedPostedMove& move)
{
    if (move.GetTime() == 0)
        move.SetTime(StreamOperation::LeastTime);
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
    if (m_moves->size() == 2)
        TakeTime(appended);
    Describe(locations);
}

void OutputOperations::RepeatLastMove()
{
    if (!m_moves->empty() || m_complete.empty())
        return;
    const vxEnrichedPostedMove& last = m_complete.back().GetEnrichedPostedTP()->back();
    if (last.GetTime() <= StreamOperation::LeastTime)
        return;
    m_moves->push_back(last).SetTime(0); // it has taken its time already
    m_descriptors.push_back(opCollection::MultiplexedMoveDescriptor(m_descriptors.back()));
}

void OutputOperations::PadSingleMove(const opCollection::StreamLocations& locations)
{
    if (m_moves->size() != 1)
        return;
    const vxEnrichedPostedMove& end =
        m_complete.empty() ? m_moves->front() : m_complete.back().GetEnrichedPostedTP()->back();
    MakeStart(*m_moves->insert(m_moves->begin(), end));
    TakeTime(m_moves->back());
    Describe(locations);
}

void OutputOperations::TurnShortWay(const std::vector<misc::vxstring>& rotaryAxes)
{
    if (m_turnsShortWay || m_moves->size() != 2 || m_complete.empty() ||
        !cadcam::AxisValuesEqual(m_moves->front().GetAxisValues(),
                                 m_complete.back().GetEnrichedPostedTP()->back().GetAxisValues()))
        return;
    m_moves->back().AddAttribute(misc::MakeAutoPointer<vxShortestPathRotationAttribute>(rotaryAxes));
    m_turnsShortWay = true;
}

void OutputOperations::MergeIntoLast()
{
    Moves& moves = *m_complete.back().GetEnrichedPostedTP(); // which nobody else has
    for (const vxEnrichedPostedMove& move : *m_moves)
        TakeTime(moves.push_back(move));
    m_moves->clear();
    m_turnsShortWay = false;
}

void OutputOperations::Complete(const vxRovanCADCAMInputOperation& operation)
{
    m_complete.push_back(operation);
    m_moves = misc::MakeAutoPointer<Moves>();
    m_turnsShortWay = false;
}

void OutputOperations::Describe(const opCollection::StreamLocations& locations)
{
    m_descriptors.push_back({false, locations});
    if (m_moves->size() > 1)
        opCollection::UpdateMultiplexedDescriptorFlags(m_descriptors.back(), *std::prev(m_descriptors.end(), 2));
}
