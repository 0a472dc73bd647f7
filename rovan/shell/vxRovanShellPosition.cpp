/*
 * Sets and reports the place in the programme and the pose of the tool. Each setter of the place
 * opens a request, which stays open while the navigation does the work; movements of the tool
 * itself go through MoveByHand instead. The queries open no request and read the core, the
 * navigation or the metrics directly. Iterators that come from outside are turned into places in
 * the shell's own programme before they are used.
 */
#include <rovan/shell/vxRovanShell.h>

#include <rovan/shell/position/draggedtool.h>

opCollection::vxRovanOperationIterator vxRovanShell::GetCurrentOperation() const
{
    return m_core.GetOperationIterator(m_core.position.operation);
}

opCollection::vxRovanComplexMoveIterator vxRovanShell::GetCurrentMove() const
{
    return m_core.GetMoveIterator(m_core.position.move);
}

void vxRovanShell::ApplyMove(const vxEnrichedPostedMove& move)
{
    MoveByHand([&] { m_navigation.ApplyMove(move); });
}

void vxRovanShell::SetCurrentOperationFromIterator(const opCollection::vxRovanOperationIterator& operation)
{
    // With an empty programme there is no operation to look up, so the call ends before a request
    // is opened.
    if (m_core.programme->operations->Empty())
        return;
    const auto request = BeginRequest();
    // Only the index is taken from the iterator; the operation itself comes from the list of the
    // current programme.
    m_navigation.SetCurrentOperation(*m_core.programme->operations->GetOperationAt(operation.GetRecord().index), true);
}

void vxRovanShell::SetCurrentMoveFromIterators(const opCollection::vxRovanOperationIterator& operation,
                                               const opCollection::vxRovanComplexMoveIterator& move)
{
    const auto request = BeginRequest();
    const opCollection::vxRovanOperationListImpl& operations = *m_core.programme->operations;
    // The operation is found by its index in the current programme, while the move keeps the
    // position its iterator holds. The two may therefore not fit together, which the checks below
    // find out.
    const MovePlace place{operations.GetOperationAt(operation.GetRecord().index), move.GetPosition()};
    // The end position has no move whose validity or parent could be asked for, so it goes to the
    // navigation without these checks.
    if (!place.move.IsEnd())
    {
        if (!move.IsValid())
            misc::ThrowNullAccess(); // the host has kept it longer than its programme
        // With the iterator of operation 2 and a move whose parent is operation 3, this throws and
        // the current place stays as it was. The validity check has to come first, because the
        // parent is looked up from the move.
        if (operations.GetParentOperation(place.move) != place.operation)
            throw misc::vxException(0, u"The move belongs to another operation.");
    }
    m_navigation.SetCurrentMove(place, true);
}

void vxRovanShell::SetCurrentMoveBySimulationProgression(double progression)
{
    const auto request = BeginRequest();
    m_navigation.SetCurrentMoveBySimulationProgression(progression);
}

void vxRovanShell::SetCurrentMoveByTime(float time)
{
    const auto request = BeginRequest();
    m_navigation.SetCurrentMoveByTime(time);
}

void vxRovanShell::GoNStepsFw(std::int32_t count)
{
    const auto request = BeginRequest();
    m_navigation.GoNStepsFw(count);
}

void vxRovanShell::GoNStepsBk(std::int32_t count)
{
    const auto request = BeginRequest();
    m_navigation.GoNStepsBk(count);
}

void vxRovanShell::GoToNextMove()
{
    const auto request = BeginRequest();
    m_navigation.GoToNextMove();
}

void vxRovanShell::GoToPrevMove()
{
    const auto request = BeginRequest();
    m_navigation.GoToPrevMove();
}

void vxRovanShell::GoToNextOperation()
{
    const auto request = BeginRequest();
    m_navigation.GoToNextOperation();
}

void vxRovanShell::GoToPrevOperation()
{
    const auto request = BeginRequest();
    m_navigation.GoToPrevOperation();
}

bool vxRovanShell::IsNextMoveAvailable() const
{
    return m_navigation.IsNextMoveAvailable();
}

bool vxRovanShell::IsPrevMoveAvailable() const
{
    return m_navigation.IsPrevMoveAvailable();
}

bool vxRovanShell::IsNextOpAvailable() const
{
    return m_navigation.IsNextOpAvailable();
}

bool vxRovanShell::IsPrevOpAvailable() const
{
    return m_navigation.IsPrevOpAvailable();
}

double vxRovanShell::GetSimulationProgression()
{
    // Without a current move there is nothing to dereference, and the progression is 0. Otherwise
    // the completed part of the move counts too, in the metrics of the settings.
    return m_core.GetCurrentMove() == nullptr ? 0
                                              : m_metrics.GetSimulationProgression(*m_core.GetCurrentMove(),
                                                                                   m_core.position.completion,
                                                                                   m_core.settings.metrics);
}

double vxRovanShell::GetSimulationProgression(std::uint32_t nciNr, double fraction, Metrics metrics)
{
    const auto programme = GetProgramme();
    // The move found by its number is dereferenced at once, so an empty programme has to be
    // answered with 0 before the lookup.
    return programme->Empty()
               ? 0
               : m_metrics.GetSimulationProgression(*programme->GetMoveByNciNumber(nciNr).move, fraction, metrics);
}

double vxRovanShell::GetSimulationLength()
{
    return m_metrics.GetSimulationLength();
}

cadcam::vxTPoint3d<float> vxRovanShell::GetToolTip() const
{
    return shell::GetToolTip(m_core);
}

cadcam::vxTPoint3d<float> vxRovanShell::GetToolPosition() const
{
    return shell::GetToolPosition(m_core);
}

cadcam::vxTPoint3d<float> vxRovanShell::GetToolAxisDirection() const
{
    return shell::GetToolAxisDirection(m_core);
}

void vxRovanShell::MoveToolTo(const cadcam::vxTPoint3d<float>& tip, const cadcam::vxTPoint3d<float>& /*direction*/)
{
    MoveByHand([&] { shell::MoveToolTo(m_core, m_navigation, tip); });
}
