/*
 * Takes the simulation to another operation or move and brings machine, tools, stock, collision
 * checks and handlers into line with the new position. A change of operation equips the machine
 * first and tells the handlers afterwards; a jump to a later move puts the machine just before it
 * and leaves the last step to the simulation controller. The position lives in the shared core,
 * where a handler may change it during a notification, so the steps compare it with their own
 * operation before they go on. An equipping that failed is remembered, and the next jump then
 * equips again even if the position already names the right operation. Detours and places set by
 * hand are recorded beforehand and put back in a fixed order: position, then transforms, then
 * axes.
 */
#include <rovan/shell/position/Navigation.h>

#include <rovan/control/measures/partialmoves.h>
#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>
#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/machine/scripts/MachineScripts.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/notify/NotificationLevel.h>
#include <rovan/shell/core/guards.h>
#include <rovan/shell/material/handover.h>
#include <rovan/shell/motion/applystart.h>
#include <rovan/verification/StockCutting.h>

#include <misc/core/Attempts.h>
#include <misc/core/ValueScope.h>
#include <misc/core/numbertext.h>
#include <misc/messages/codes.h>

#include <algorithm>
#include <cmath>

namespace shell
{

namespace
{

/// Errors of a change of position name the operation to which it leads.
template <class Action>
void NameOperation(const Core::Operation& operation, const Action& action)
{
    const std::uint32_t number = operation.number; // a handler may unload it
    try
    {
        action();
    }
    catch (const misc::vxException& error)
    {
        // For operation 7 the text reads "Error setting Operation 7. ", with the caught error
        // handed on as its cause. A jump into another operation passes through here twice, once in
        // SetCurrentMove and once in SetCurrentOperation.
        throw exceptions::vxRovanException(
            codes::CantSetOperation,
            {{codes::CantSetOperation, u"Error setting Operation "}, {0, misc::ToString(number) + u". "}},
            &error);
    }
    catch (...)
    {
        throw exceptions::vxRovanException(codes::UnknownExceptionOccurred, u"Unknown Exception occurred! ");
    }
}

/// Counts as a change of operation while it lives, if the simulation runs.
auto TimeOperationChange(Core& core)
{
    // Read once and kept, so that start and stop stay paired even if a handler pauses or starts
    // the simulation in between.
    const bool isRunning = core.status == vxRovanSimulationStatus::Running;
    if (isRunning)
        core.timings.StartOpChange();
    // The flag for failure is ignored, so the timing also stops when the change of operation ends
    // in an exception.
    return Scope(
        [&core, isRunning](bool /*isFailing*/)
        {
            if (isRunning)
                core.timings.StopOpChange();
        });
}

/// Whether nothing is simulated but the operation itself: it has one move, and that moves nothing.
bool IsSingleEmptyMoveProgramme(const opCollection::vxRovanOperationListImpl& operations)
{
    // The list must hold at least one operation, since the first one is fetched before the size is
    // compared.
    const opCollection::CoreMoves& moves = operations.GetOperationAt(0)->moves;
    return operations.size() == 1 && moves.size() == 1 && moves.front().GetAxisCount() == 0;
}

/// The tip of one tool can be kept, not those of several.
void CheckRTCPSetting(const Programme& programme, const Core::Operation& operation)
{
    const auto found = programme.rtcpSettings.find(operation.moves.front().GetNciNr());
    if (found == programme.rtcpSettings.end() || found->second == nullptr)
        return;
    const std::size_t count = operation.spindles.size();
    // Tools are counted where there are no spindles: one spindle with three tools leaves the
    // setting as it is, no spindle with two tools makes it invalid. The flag is cleared here and
    // not set again.
    if (count > 1 || (count == 0 && operation.tools.size() > 1))
        found->second->status.isValid = false;
}

/// Where the operation finds the axes, as if the programme had run up to it: those that only later operations move
/// stand where the programme began.
Motion::AxisValues GetAxisValues(const Core& core, const Core::Operation& before, const Core::Operation& operation)
{
    const opCollection::vxRovanOperationListImpl& operations = *core.programme->operations;
    const rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    Motion::AxisValues values =
        opCollection::vxRovanOperationAxisCache::GetAxisStateForJump(before, operation, operations, machine);
    if (core.programme->start.axisNames.empty()) // it is still being loaded
        return values;
    // This replaces values and adds none, so an axis that is missing from the jump state stays
    // missing.
    for (auto& [name, value] : values)
        if (opCollection::vxRovanOperationAxisCache::FindLastUser(name, operation, operations) == nullptr)
            value = GetStartValue(core, name);
    return values;
}

} // namespace

// Compares addresses, so the caller has to keep the programme alive; otherwise a newly loaded one
// could turn up at the same address. The move isn't compared: a handler that steps on within the
// operation goes unnoticed here.
bool Navigation::IsAt(const Programme& programme, const Operation& operation) const noexcept
{
    return m_core.programme.get() == &programme && m_core.position.operation == &operation;
}

// Raises the error of the last change of operation again, for work that needs an equipped machine.
// ApplyMove calls it before it moves anything.
void Navigation::RequireEquipment() const
{
    if (m_failure != nullptr)
        std::rethrow_exception(m_failure);
}

/// @returns false when a handler has gone elsewhere
bool Navigation::TryToEquipMachine(Programme& programme, Operation& operation)
{
    m_failure = nullptr;
    // Until that is done, nobody looks at it.
    const vxRovanCollisionUpdateGuard noChecks(m_rooms.collisions, vxRovanCollisionUpdateGuard::Afterwards::Return);
    try
    {
        return EquipMachine(programme, operation);
    }
    catch (...)
    {
        // If a handler has gone elsewhere, m_failure belongs to that other change. Noting this
        // error there would mark an operation as unequipped that may be in order.
        if (IsAt(programme, operation))
            m_failure = std::current_exception();
        throw;
    }
}

// Equips the machine, announces the operation and, if asked, steps over a first move that is a
// sub-move. When a handler has gone elsewhere in the meantime, the remaining steps are left out.
void Navigation::SetCurrentOperation(Operation& operation, bool stepsOverLeadingSubMove)
{
    // Keeps the programme and its operations alive until the end, even if a handler loads another
    // one; the operation is still read after the notifications.
    const std::shared_ptr<Programme> programme = m_core.programme;
    NameOperation(operation,
                  [&]
                  {
                      misc::Attempts attempts; // the machine is checked also when a handler fails
                      {
                          // Lives until the inner brace, so it ends before Finish and before a
                          // possible step over the leading sub-move.
                          const vxRovanCollisionUpdateGuard check(m_rooms.collisions, true);
                          if (TryToEquipMachine(*programme, operation))
                              attempts.Try([&] { AnnounceOperation(*programme, operation); });
                      }
                      attempts.Finish();
                      // The position must still be on the first move, or else a handler has
                      // already stepped on and one more step would pass a move by.
                      if (stepsOverLeadingSubMove && IsAt(*programme, operation) &&
                          m_core.position.move == operation.moves.begin() && operation.moves.front().IsSubMove())
                          GoToNextMove();
                  });

    // Reached also when a handler has gone elsewhere, but not after an error, which leaves through
    // NameOperation.
    m_rooms.view.ReapplyFocus(false);
    FlushPicture();
}

// Enters the new position first and then lets equipment, meshes, tool, stock, axes and tool
// measures follow. After steps in which handlers may act, it asks IsAt and gives up with false,
// because the rest would work on an operation that is no longer current.
bool Navigation::EquipMachine(Programme& programme, Operation& operation)
{
    Operation* const before = m_core.position.operation;
    const auto timing = TimeOperationChange(m_core);
    const rovan::vxDemsaVisualSyncGuard jump(*m_core.engine);
    // From here on IsAt holds for this operation, which the checks below rely on. The assignment
    // replaces just the place, so completion is set separately; 1 stands for a finished move.
    static_cast<MovePlace&>(m_core.position) = {&operation, operation.moves.begin()};
    m_core.position.completion = 1;

    m_rooms.material.equipment.UpdateMountings(operation, m_core.previousOperation);
    if (!IsAt(programme, operation))
        return false;
    m_rooms.material.meshes.Activate(operation);
    // Not earlier, since UpdateMountings above still needs the value that the last change left
    // behind. AnnounceOperation later puts the new operation itself here.
    m_core.previousOperation = before;
    m_rooms.material.equipment.ChangeTool();
    if (!IsAt(programme, operation))
        return false;

    const auto poses = FullPoses(m_core);
    m_rooms.material.equipment.ApplyToolColours(operation);
    HandOverStock(m_core, m_rooms.material.equipment, m_rooms.material.clamping, m_rooms.material.pieces);
    // Must come before PutMachineAt: this sets the axes that the operation doesn't move, and the
    // first move then puts its own values on top.
    PoseMachine(operation, before);
    if (!IsAt(programme, operation))
        return false;

    // Set again because a handler may have moved on within the operation, which IsAt doesn't
    // notice.
    m_core.position.move = operation.moves.begin();
    m_rooms.motion.PutMachineAt(operation, operation.moves.front());
    if (!IsAt(programme, operation))
        return false;
    ShowSpindleDirections(operation);
    m_rooms.material.meshes.NotifyChangedObjects();
    if (!IsSingleEmptyMoveProgramme(*programme.operations))
    {
        m_rooms.material.equipment.MeasureTools();
        // The pose above dates from before the arcs were bent, so when Bend reports true the first
        // move is applied a second time.
        if (m_rooms.toolPoint.GetStreamArcs().Bend(operation))
            m_rooms.motion.PutMachineAt(operation, operation.moves.front());
        if (!IsAt(programme, operation))
            return false;
        CheckRTCPSetting(programme, operation);
    }
    return true;
}

/// All at once: the axes that the operation doesn't move itself, and where its parts stand.
void Navigation::PoseMachine(const Operation& operation, const Operation* before)
{
    const auto setUp = SettingUp(m_core);
    m_core.processor.BeginUpdate();
    // Without an operation before, as for the first one, there is no state to carry over and the
    // axes are left to the first move.
    if (before != nullptr)
        m_rooms.motion.ApplyAxisValues(GetAxisValues(m_core, *before, operation));
    m_rooms.motion.ResetGeometryTransforms();
    // What the host has moved is forgotten together with the transforms themselves. Whoever wants
    // to keep it has to record it before the change and put it back afterwards, as MakeDetour and
    // KeepPlaceByHand do.
    m_core.transformsByHand.clear();
    m_core.processor.RefreshCoordinateTransforms();
    m_rooms.material.equipment.ApplyTransforms();
    m_core.processor.EndUpdate();
}

/// Not when the stock is still being cut on the way to the operation.
void Navigation::ShowSpindleDirections(const Operation& operation)
{
    if (const auto* const verification = m_core.verification; verification != nullptr && verification->IsEnabled())
    {
        const std::uint32_t last = verification->GetLastVerifiedNciNr();
        // With 40 as the last verified number, the directions are shown at move 41 but not at 42,
        // where move 41 is still to be cut. Zero means that nothing is verified yet and doesn't
        // hold them back.
        if (last != 0 && last + 1 < m_core.GetCurrentNciNr())
            return;
    }
    m_rooms.material.meshes.BuildSpindleGraphics(operation);
}

void Navigation::AnnounceOperation(const Programme& programme, Operation& operation)
{
    // Before the notification, so that handlers already find the RTCP state of the new operation.
    m_rooms.toolPoint.SynchronizeRTCP();
    m_core.dispatcher.NotifyChangedOperation();
    if (!IsAt(programme, operation))
        return;
    // Skipped when a handler has gone elsewhere, because that change has entered its own operation
    // here.
    m_core.previousOperation = &operation;
    OnCurrentMoveChanged();
    AnnounceWarnings(programme, operation);
}

void Navigation::AnnounceWarnings(const Programme& programme, const Operation& operation)
{
    constexpr std::uint64_t OperationWarning = 1;
    // Asked anew for each text: the handler of one warning may leave the operation, and the
    // remaining texts no longer concern the user then.
    for (const misc::vxstring& text : operation.warnings)
        if (IsAt(programme, operation))
            m_core.dispatcher.NotifyWarningMessage({OperationWarning, text});
    if (IsAt(programme, operation))
        for (const misc::vxstring& text : m_rooms.toolPoint.GetArcWarnings())
            m_core.dispatcher.NotifyWarningMessage({rovan::LoadWarning, text});
}

void Navigation::SetCurrentMove(const MovePlace& place)
{
    const HostRequest request(m_core, m_rooms.collisions);
    SetCurrentMove(place, false);
}

void Navigation::SetCurrentMove(MovePlace place, bool stepsOverLeadingSubMove)
{
    const std::shared_ptr<Programme> programme = m_core.programme;
    if (programme->operations->GetOperationAt(place.operation->index) != place.operation)
        return; // a handler has loaded another programme while the place was looked for
    m_rooms.metrics.GetSimulationController()->Reset(); // it goes on from there
    NameOperation(*place.operation, [&] { JumpTo(*programme, place, stepsOverLeadingSubMove); });
}

// Tells four cases apart. The first move of another operation needs a whole change of operation,
// the first move of the current one just puts the machine there, and a later move is reached
// through JumpBefore and a last step. A place whose move is the end names an operation alone, so
// within the current one there is nothing to do but flush the picture.
void Navigation::JumpTo(const Programme& programme, const MovePlace& place, bool stepsOverLeadingSubMove)
{
    const bool isFirst = place.move.IsEnd() || place.move == place.operation->moves.begin();
    // After a failed equipping the position already names the operation, but the machine isn't
    // ready for it; counting it as elsewhere has it equipped again.
    const bool isInOperation = place.operation == m_core.position.operation && m_failure == nullptr;
    if (isFirst && !isInOperation)
        SetCurrentOperation(*place.operation, stepsOverLeadingSubMove && !place.move.IsEnd());
    else if (isFirst && !place.move.IsEnd())
    {
        const vxRovanAutomaticRenderingGuard changesWait(m_core.simulation, true);
        // Declared after the rendering guard and therefore released before it, while changes of
        // the picture still wait.
        const auto check = FullCheck(m_core);
        m_core.position.move = place.move;
        m_rooms.motion.PutMachineAt(*place.operation, *place.move);
        OnCurrentMoveChanged();
    }
    else if (!isFirst)
    {
        const vxRovanAutomaticRenderingGuard changesWait(m_core.simulation, true);
        if (!JumpBefore(programme, place))
            m_rooms.collisions.RecheckCollisions(); // where a handler has gone
        else
        {
            // Done here and not in JumpBefore, whose guard holds collision checks back until it
            // returns; in there the sub-move would go unchecked.
            ReplayLeadingSubMove(*place.operation);
            if (IsAt(programme, *place.operation))
                m_rooms.metrics.GetSimulationController()->LongStep({.nciNr = place.move->GetNciNr()});
        }
    }
    FlushPicture();
}

/// To the last move before it that users see, as if the machine had always stood there.
/// @returns whether the last step is left to make; not when a handler has gone elsewhere
bool Navigation::JumpBefore(const Programme& programme, const MovePlace& place)
{
    const auto setUp = SettingUp(m_core);
    const vxRovanCollisionUpdateGuard noChecks(m_rooms.collisions, false);
    if (place.operation != m_core.position.operation || m_failure != nullptr)
        SetCurrentOperation(*place.operation, false);
    if (!IsAt(programme, *place.operation))
        return false;

    const auto first = place.operation->moves.begin();
    auto before = place.move;
    // Stepping back once is allowed because JumpTo sends no first move here. With a normal move 0,
    // sub-moves 1 and 2 and target 3, this goes back to 0. If the target is sub-move 2 itself, it
    // stops at 1. It also stops at the first move when that is a sub-move, which
    // ReplayLeadingSubMove then deals with.
    do
        --before;
    while (before != first && before->IsSubMove() && !place.move->IsSubMove());
    // Halfway through that move the machine isn't at its end yet, so the completion counts as
    // well.
    const bool isThere = before == m_core.position.move && m_core.position.completion == 1;
    m_core.position.move = before;
    if (isThere)
        m_rooms.motion.PutMachineAt(*place.operation, *before);
    else // it may be the next one, for which nobody has to catch up
        m_rooms.motion.ApplyMoveToKinematics(*place.operation, *before);
    if (m_core.verification != nullptr && !m_core.dispatcher.GetActiveLevel()->empty()) // else it isn't to know
        m_core.verification->SynchronizePosition();
    // Applying the move or synchronizing may have let a handler change the position. Then that
    // place is announced instead, and false keeps JumpTo from making the last step.
    if (m_core.position.move == before)
        return true;
    OnCurrentMoveChanged(); // the user has had enough of it on the way
    return false;
}

/// Sub-moves are a part of the move to which they lead, so collisions are looked for there, too.
void Navigation::ReplayLeadingSubMove(const Operation& operation)
{
    if (m_core.position.move == operation.moves.begin() && operation.moves.front().IsSubMove())
        m_rooms.motion.ApplyMoveToKinematics(operation, operation.moves.front());
}

void Navigation::OnCurrentMoveChanged()
{
    // Keeps the programme alive should a handler of the next notification unload it.
    const std::shared_ptr<Programme> programme = m_core.programme;
    m_core.dispatcher.NotifyChangedToolPathPosition();

    m_rooms.toolPoint.WarnOfRefusal();

    // A reference and not a copy, so the test below sees the position as the handlers have left
    // it.
    const SimulationPosition& position = m_core.position;
    // A stop counts while the simulation runs, at the end of a marked move, and not on the last
    // move of the programme. The test for the end has to come before the move is read.
    if (m_core.status == vxRovanSimulationStatus::Running && !position.move.IsEnd() && position.completion == 1 &&
        (position.move->GetAdditionalInfo() & Move::StopMark) != 0 &&
        !m_core.programme->operations->IsLastMove(position.move))
        HandleProgramStop();
}

void Navigation::HandleProgramStop()
{
    // Pauses before notifying, so handlers find the simulation already halted. They are told of
    // the stop even when it doesn't pause.
    if (m_stopsAtProgramStops)
        m_core.facade.PauseSimulation();
    m_core.dispatcher.NotifyProgramStop();
}

// Moves the machine without moving on in the programme: the move is completed, offered to the
// scripts, applied, cut from the stock if verification is on, and then announced.
void Navigation::ApplyMove(const vxEnrichedPostedMove& move)
{
    Operation& operation = m_core.GetCurrentOperation();
    RequireEquipment();
    m_core.hasAppliedHostMove = true;
    Move completed(CompleteHostMove(operation, move));
    if (const std::shared_ptr<rovan::MachineScripts> scripts = m_core.scripts; scripts && completed.GetAxisCount() != 0)
        scripts->ChangeMove(operation.axisNames, completed);
    const bool isCut = m_core.verification != nullptr && m_core.verification->IsEnabled();
    const bool mayTurn = !completed.GetExtendedAttributes().empty();
    // Has to be read before the move is applied, since it takes the axis values from where the
    // machine stands now. Without cutting or extended attributes nobody needs it.
    const Move start = isCut || mayTurn ? GetStart(operation, completed) : Move();
    const SimulationPosition before = m_core.position;
    {
        const misc::ValueScope way(m_core.hostWay,
                                   mayTurn ? m_rooms.toolPoint.FollowHostArc(start, completed) : nullptr);
        m_rooms.motion.ApplyMoveToKinematics(operation, completed);
    }
    // The host's move is no part of the programme: if the simulation stood at 0.4 of a move, it
    // stands there again afterwards. If a handler has gone to another move, its position is left
    // alone.
    if (m_core.position.move == before.move) // the programme hasn't gone on
    {
        m_core.position.completion = before.completion;
        m_rooms.collisions.StayInMove();
    }
    if (isCut)
        m_core.verification->Cut(start, completed);
    OnCurrentMoveChanged();
}

/// Where the machine stands before a move of the host.
Navigation::Move Navigation::GetStart(const Operation& operation, const Move& move) const
{
    // Copies the whole move and replaces just the axis values, so start and end agree in
    // everything else. The values follow the order of the operation's axis names.
    Move start = move;
    for (std::size_t axis = 0; const auto& name : operation.axisNames.GetList())
        start.SetAxisValue(axis++, static_cast<float>(m_core.processor.GetAxisValue(*name)));
    return start;
}

/// Scripts may have given the operation more axes than the host knows of. These stay where they are.
vxEnrichedPostedMove Navigation::CompleteHostMove(const Operation& operation, const vxEnrichedPostedMove& move) const
{
    const std::size_t current = operation.axisNames.GetCount();
    const std::size_t initial = operation.inputAxisNames.GetCount();
    const auto refuse = [](std::initializer_list<misc::vxstring> pieces)
    {
        misc::vxstring text;
        for (const misc::vxstring& piece : pieces)
            text += piece;
        throw exceptions::vxRovanException(0, text);
    };
    // Equal counts are taken to mean that no axes were added; the move is then used as it is,
    // without a look at the names.
    if (current == initial)
    {
        if (move.GetAxisCount() != current)
            refuse({u"Can't apply given move. It has a different number of axis (",
                    misc::ToString(move.GetAxisCount()),
                    u") than the current operation (",
                    misc::ToString(current),
                    u")."});
        return move;
    }
    if (move.GetAxisCount() != initial)
        refuse({u" Can't apply given move. Special case: there are ",
                misc::ToString(initial),
                u" initialAxes, ",
                misc::ToString(current),
                u" currentAxes, but move to be applied has ",
                misc::ToString(move.GetAxisCount()),
                u" axes count, different than initialAxes."});

    vxEnrichedPostedMove completed = move;
    completed.SetAxisCount(current);
    for (std::size_t axis = 0; const auto& name : operation.axisNames.GetList())
    {
        // Found by name, because added axes may shift the places. If the host knows X and Z and
        // the operation has X, Y and Z, the host's second value goes to the third place, and Y
        // keeps the value it has on the machine. That is why the values are read from the given
        // move and not from the enlarged copy.
        const std::optional<std::size_t> given = operation.inputAxisNames.Find(*name);
        completed.SetAxisValue(
            axis++, given ? move.GetAxisValue(*given) : static_cast<float>(m_core.processor.GetAxisValue(*name)));
    }
    return completed;
}

void Navigation::GoNStepsFw(std::int32_t count)
{
    m_rooms.metrics.GetSimulationController()->GoNStepsForward(count, true, true);
    OnCurrentMoveChanged();
}

void Navigation::GoNStepsBk(std::int32_t count)
{
    m_rooms.metrics.GetSimulationController()->GoNStepsBack(count, true);
    OnCurrentMoveChanged();
}

// Makes the same step as GoNStepsFw with 1, but without calling OnCurrentMoveChanged itself.
void Navigation::GoToNextMove()
{
    m_rooms.metrics.GetSimulationController()->GoNStepsForward(1, true, true);
}

void Navigation::GoToPrevMove()
{
    m_rooms.metrics.GetSimulationController()->GoNStepsBack(1, true);
}

void Navigation::GoToNextOperation()
{
    m_rooms.metrics.GetSimulationController()->GoToNextOperation(true);
}

void Navigation::GoToPrevOperation()
{
    m_rooms.metrics.GetSimulationController()->GoToPrevOperation();
}

bool Navigation::IsNextMoveAvailable() const
{
    // The test for a current move comes first, as the programme is asked only if there is one.
    return m_core.GetCurrentMove() != nullptr && !m_core.programme->operations->IsLastMove(m_core.position.move);
}

bool Navigation::IsPrevMoveAvailable() const
{
    return m_core.GetCurrentNciNr() > 1;
}

bool Navigation::IsNextOpAvailable() const
{
    const Operation* const operation = m_core.position.operation;
    // With three operations the last index is 2, and 3 is not less than 3.
    return operation != nullptr && operation->index + 1 < m_core.programme->operations->size();
}

bool Navigation::IsPrevOpAvailable() const
{
    return m_core.position.operation != nullptr && m_core.position.operation->index > 0;
}

void Navigation::SetCurrentMoveBySimulationProgression(double progression)
{
    const double share = progression > 0 ? std::min(progression, 1.0) : 0; // also for what is no number
    const auto controller = m_rooms.metrics.GetSimulationController();
    const auto& operations = *m_core.programme->operations;
    switch (m_core.settings.metrics)
    {
    case Metrics::Kind::MoveBased:
    {
        constexpr double Rounding = 1e-6; // of a move: the share at its end leads back to it, not to the next one
        // With 200 moves, 0.5 gives move 100 and 0.503 gives 100.6, so move 101. A product
        // slightly above 100 through rounding still leads to 100. A share of 0 gives number 0,
        // which the next line raises to the first move.
        const double number = std::ceil(operations.GetOverallMoveCount() * share - Rounding);
        SetCurrentMove(operations.GetMoveByBlockNumber(std::max(1U, static_cast<std::uint32_t>(number))), false);
        break;
    }
    case Metrics::Kind::LengthBased:
        controller->SetCurrentMoveUsingLengthBasedModePosition(m_rooms.metrics.GetSimulationLength() * share);
        break;
    case Metrics::Kind::TimeBased:
        controller->SetCurrentMoveUsingTimeBasedModePosition(m_rooms.metrics.GetTimeInfoPointer()->GetTotalTime() *
                                                             share);
        break;
    default:
        break;
    }
}

void Navigation::SetCurrentMoveByTime(float time)
{
    // Goes by time whatever the metrics setting is, and passes the value on without limiting it.
    m_rooms.metrics.GetSimulationController()->SetCurrentMoveUsingTimeBasedModePosition(time);
}

/// In the end each guard finds what lies below it still as it was on the way.
void Navigation::MakeDetour(const std::function<void()>& walk)
{
    // The objects below are released in reverse order: the place is restored while status,
    // handlers, checks and rendering are still held back, so none of the way shows. Changing their
    // order would let the return itself be noticed.
    const vxRovanAutomaticRenderingGuard changesWait(m_core.simulation, false);
    const vxRovanCollisionUpdateGuard noChecks(m_rooms.collisions, vxRovanCollisionUpdateGuard::Afterwards::Return);
    const NotificationLevel silence(m_core.dispatcher, NotificationLevel::Audience::Nobody);
    // While the status isn't Running, stops of the programme met on the way are not handled, and
    // changes of operation don't count in the timings.
    const misc::ValueScope halt(m_core.status, vxRovanSimulationStatus::Stopped);
    const misc::ValueScope byHand(m_core.isMovedByHand, false);
    const misc::ValueScope transformsByHand(m_core.transformsByHand, {});
    // The captured values are taken here, before the walk begins, and restored even if the walk
    // throws.
    const Scope place(
        [this,
         before = m_core.position,
         transforms = m_rooms.motion.GetTransforms(),
         axes = m_rooms.motion.GetAxisValues()](bool /*isFailing*/)
        {
            // Must come first: a change of operation resets transforms and poses axes, which would
            // undo the two lines after it.
            ReturnTo(before);
            m_rooms.motion.RestoreTransforms(transforms); // the host may have moved some, too
            m_rooms.motion.RestoreAxisValues(axes);
        });
    const auto poses = FullPoses(m_core);
    m_rooms.toolPoint.KeepRTCPStatus(walk);
}

void Navigation::GoToStart()
{
    SetCurrentOperation(*m_core.programme->operations->GetOperationAt(0), false);
    // After the change of operation, which puts the machine at the first move; the start values
    // then replace that pose. An empty list of names leaves the machine at the first move.
    if (const Programme::StartPosition& start = m_core.programme->start; !start.axisNames.empty())
        ApplyStart(m_core, m_rooms.motion, start);
}

// Expects a copy of an earlier position, not the one in the core, which SetCurrentOperation
// overwrites on the way. Without an operation there is nowhere to return to, and the current
// position stays.
void Navigation::ReturnTo(const SimulationPosition& position)
{
    if (position.operation == nullptr)
        return;
    if (position.operation != m_core.position.operation || m_failure != nullptr)
        SetCurrentOperation(*position.operation, false);
    if (!position.move.IsEnd())
    {
        const auto setUp = SettingUp(m_core);
        static_cast<MovePlace&>(m_core.position) = position;
        // A finished move can be applied as it is. For a completion of 0.25, say, the pose lies
        // between two moves, and a move for that point has to be worked out first.
        m_rooms.motion.PutMachineAt(
            *position.operation,
            position.completion == 1
                ? *position.move
                : *GetMoveOnTheWay(m_core.simulation, position.move->GetNciNr(), position.completion));
    }
    // Last, because the change of operation sets completion to 1 and the earlier assignment leaves
    // it out.
    m_core.position = position;
}

/// Whether the machine stands elsewhere than the programme says, or may do so.
bool Navigation::IsMovedByHand() const
{
    const SimulationPosition& position = m_core.position;
    if (position.operation == nullptr || position.move.IsEnd())
        return false;
    // Outside automatic mode this counts as moved without a comparison, so the axes get recorded
    // in any case.
    if (!m_core.settings.isInAutomaticMode)
        return true;
    // Moves hold their values as float. Without the cast, 0.1 in double precision would differ
    // from the same 0.1 in the move, and an untouched machine would seem moved.
    const auto isThere = [this](const auto& name, float value)
    { return static_cast<float>(m_core.processor.GetAxisValue(*name)) == value; };
    // Partway through a move the axes rightly differ from its end values, so just a finished move
    // is compared.
    return position.completion == 1 &&
           !std::ranges::equal(position.operation->axisNames.GetList(), position.move->GetAxisValues(), isThere);
}

Navigation::PlaceByHand Navigation::GetPlaceByHand() const
{
    return {m_core.position,
            m_core.transformsByHand,
            IsMovedByHand() ? m_rooms.motion.GetAxisValues() : Motion::AxisValues(),
            m_core.isMovedByHand};
}

void Navigation::MoveByHand(const PlaceByHand& place)
{
    m_core.isMovedByHand = place.isMoved;
    m_core.transformsByHand = place.transforms;
    m_rooms.motion.RestoreTransforms(place.transforms);
    m_rooms.motion.RestoreAxisValues(place.axes);
}

void Navigation::ReturnTo(const PlaceByHand& place)
{
    {
        const vxRovanCollisionUpdateGuard check(m_rooms.collisions, true);
        ReturnTo(place.position);
        // After the return, since a change of operation clears the transforms moved by hand. The
        // guard ends with this block, before the handlers are told.
        MoveByHand(place);
    }
    OnCurrentMoveChanged();
}

void Navigation::KeepPlaceByHand(const std::function<void()>& work)
{
    const std::shared_ptr<Programme> programme = m_core.programme;
    const PlaceByHand before = GetPlaceByHand();
    misc::Attempts attempts;
    attempts.Try(work);
    // The programme is compared first, as moves of different programmes must not be compared with
    // each other. This runs even if the work has failed, so an error doesn't cost the user the
    // place set by hand.
    if (m_core.programme == programme && m_core.position.move == before.position.move &&
        m_core.position.completion == before.position.completion)
        attempts.Try([&] { MoveByHand(before); });
    attempts.Finish();
}

void Navigation::FlushPicture()
{
    // A jump into another operation comes here twice, from SetCurrentOperation and again from
    // JumpTo; while the simulation runs, both do nothing.
    if (m_core.status != vxRovanSimulationStatus::Running)
        m_rooms.view.ShowWork();
}

} // namespace shell
