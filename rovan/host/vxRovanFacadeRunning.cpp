/*
 * Runs, steps and positions the simulation, moves single axes in manual mode, and takes in the
 * host's handlers and process runner. Running, pausing and stopping are left to the hosted
 * simulation. Stepping goes to the shell, with automatic rendering held off by a guard for as long
 * as the step lasts. Step and Ask put the state check in front of a shell method passed as a
 * pointer, so a new step or question needs just its operation and its method.
 */
#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/errors/vxRovanConfigMismatchException.h>
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxIProgressProcess.h>
#include <rovan/verification/StockCutting.h>

using exceptions::vxRovanConfigMismatchException;
using statemachines::StateChange;
using statemachines::StateOperation;

void vxRovanFacade::RunSimulation(bool pausesAtProgramStops)
{
    rovan::WriteToLog(u"vxRovanFacade::RunSimulation");
    GetSimulation()->RunSimulation(pausesAtProgramStops);
}

void vxRovanFacade::PauseSimulation()
{
    GetSimulation()->PauseSimulation();
}

void vxRovanFacade::StopSimulation(bool rewinds)
{
    GetSimulation()->StopSimulation(rewinds);
}

void vxRovanFacade::RestartSimulation()
{
    rovan::WriteToLog(u"vxRovanFacade::RestartSimulation");
    GetSimulation()->RestartSimulation();
}

void vxRovanFacade::SetSimulationSpeed(short speed)
{
    GetSimulation()->shell.SetSimulationSpeed(speed);
}

void vxRovanFacade::SetSimulationMetrics(Metrics metrics)
{
    GetSimulation()->shell.SetSimulationMetrics(metrics);
}

// Stepping

void vxRovanFacade::GoNStepsFw(int count)
{
    const auto simulation = GetSimulation();
    // The guard has to be a named local: as a temporary it would end before the steps are made.
    const vxRovanAutomaticRenderingGuard changesWait(simulation->shell, false);
    simulation->shell.GoNStepsFw(count);
}

void vxRovanFacade::GoNStepsBk(int count)
{
    const auto simulation = GetSimulation();
    const vxRovanAutomaticRenderingGuard changesWait(simulation->shell, false);
    simulation->shell.GoNStepsBk(count);
}

// The state is checked before the guard is set, so a refused step doesn't touch the rendering. The
// guard then lasts until the shell's method has returned or thrown.
void vxRovanFacade::Step(StateOperation operation, void (vxRovanShell::*step)())
{
    const auto simulation = GetSimulation();
    simulation->Require(operation);
    const vxRovanAutomaticRenderingGuard changesWait(simulation->shell, false);
    (simulation->shell.*step)();
}

void vxRovanFacade::GoToNextMove()
{
    Step(StateOperation::ManipulateCurrentMove, &vxRovanShell::GoToNextMove);
}

void vxRovanFacade::GoToPrevMove()
{
    Step(StateOperation::ManipulateCurrentMove, &vxRovanShell::GoToPrevMove);
}

void vxRovanFacade::GoToNextOperation()
{
    Step(StateOperation::ManipulateCurrentOperation, &vxRovanShell::GoToNextOperation);
}

void vxRovanFacade::GoToPrevOperation()
{
    Step(StateOperation::ManipulateCurrentOperation, &vxRovanShell::GoToPrevOperation);
}

// The counterpart of Step for questions. The shell's method is const and moves nothing, so no
// rendering guard is needed.
bool vxRovanFacade::Ask(StateOperation operation, bool (vxRovanShell::*question)() const) const
{
    const auto simulation = GetSimulation();
    simulation->Require(operation);
    return (simulation->shell.*question)();
}

bool vxRovanFacade::IsNextMoveAvailable() const
{
    // Whether there is a next move is itself move information, so the state has to allow that even
    // for the question.
    return Ask(StateOperation::GetMoveInformation, &vxRovanShell::IsNextMoveAvailable);
}

bool vxRovanFacade::IsPrevMoveAvailable() const
{
    return Ask(StateOperation::GetMoveInformation, &vxRovanShell::IsPrevMoveAvailable);
}

bool vxRovanFacade::IsNextOpAvailable() const
{
    return Ask(StateOperation::GetOperationInformation, &vxRovanShell::IsNextOpAvailable);
}

bool vxRovanFacade::IsPrevOpAvailable() const
{
    return Ask(StateOperation::GetOperationInformation, &vxRovanShell::IsPrevOpAvailable);
}

void vxRovanFacade::SetCurrentMove(const OperationIterator& operation, const MoveIterator& move)
{
    const auto simulation = GetSimulation();
    const vxRovanAutomaticRenderingGuard changesWait(simulation->shell, false);
    simulation->shell.SetCurrentMoveFromIterators(operation, move);
}

void vxRovanFacade::SetCurrentMove(float position)
{
    const auto simulation = GetSimulation();
    const vxRovanAutomaticRenderingGuard changesWait(simulation->shell, false);
    // The position is taken as a time, unlike the progression below.
    simulation->shell.SetCurrentMoveByTime(position);
}

void vxRovanFacade::SetCurrentMoveBySimulationProgression(double progression)
{
    GetSimulation()->shell.SetCurrentMoveBySimulationProgression(progression);
}

void vxRovanFacade::SetCurrentOperation(const OperationIterator& operation)
{
    const auto simulation = GetSimulation();
    const vxRovanAutomaticRenderingGuard changesWait(simulation->shell, false);
    simulation->shell.SetCurrentOperationFromIterator(operation);
}

// Without a job

void vxRovanFacade::SetManualMode(bool isManual)
{
    const auto simulation = GetSimulation();
    // Entering and leaving are separate operations, so the states can allow one and refuse the
    // other. The change is opened before the setting is touched and committed after it, so an
    // exception in between leaves it uncommitted.
    StateChange change(simulation->GetStates(),
                       isManual ? StateOperation::EnterManualMode : StateOperation::LeaveManualMode);
    simulation->shell.GetSettings().isInAutomaticMode = !isManual;
    change.Commit();
}

bool vxRovanFacade::IsInManualMode() const
{
    // Without a simulation the answer is false, and GetSimulation isn't asked.
    return m_simulation != nullptr && m_simulation->GetStates().GetCurrentState()->IsInManualMode();
}

void vxRovanFacade::SetAxisValue(double value, const misc::vxstring& axis, const bool& isAlone)
{
    const auto simulation = GetSimulation();
    // Stands outside the try block, so a refusal by the state isn't reported as a problem with the
    // axis.
    simulation->Require(StateOperation::SetAxisValue);
    try
    {
        // Any vxException from here or from the table's refresh reaches the host as a mismatch
        // that names the axis and says that a value was being set.
        simulation->shell.ApplyAxisValue(axis, value, isAlone);
        simulation->shell.RefreshAxisTable();
    }
    catch (const misc::vxException&)
    {
        throw vxRovanConfigMismatchException(axis, vxRovanConfigMismatchException::ValueSet);
    }
    // Told after the value and the table are up to date, and outside the try block, so an error in
    // here keeps its own type.
    simulation->shell.GetWalk().OnCurrentMoveChanged();
}

double vxRovanFacade::GetAxisValue(const misc::vxstring& axis) const
{
    const auto simulation = GetSimulation();
    try
    {
        // Reading needs no particular state. An axis the processor can't answer for gives the same
        // kind of exception as in SetAxisValue, marked as a failed reading.
        return simulation->shell.GetKinematicsProcessor().GetAxisValue(axis);
    }
    catch (const misc::vxException&)
    {
        throw vxRovanConfigMismatchException(axis, vxRovanConfigMismatchException::ValueGet);
    }
}

void vxRovanFacade::ApplyMove(const vxEnrichedPostedMove& move)
{
    const auto simulation = GetSimulation();
    const vxRovanAutomaticRenderingGuard changesWait(simulation->shell, false);
    simulation->shell.ApplyMove(move);
}

// Handlers and processes

void vxRovanFacade::RegisterNotificationHandler(const Handler& handler)
{
    // An empty handler is refused at once, where the caller can be found, and never gets into the
    // dispatcher's list.
    if (!handler)
        misc::ThrowNullAccess();
    GetSimulation()->shell.GetNotificationDispatcher().AddHandler(handler);
}

void vxRovanFacade::RemoveNotificationHandler(const Handler& handler)
{
    GetSimulation()->shell.GetNotificationDispatcher().RemoveHandler(handler);
}

int vxRovanFacade::RunProcess(vxIProgressProcess* process, vxIProgressDialogHandler* progress)
{
    const auto simulation = GetSimulation();
    if (process == nullptr)
        misc::ThrowNullAccess();
    // Runs the process directly, so the call returns when the process is done, with its result.
    // The runner from SetProcessRunner has no part in this.
    return process->Run(progress);
}

vxIProgressProcessRunner* vxRovanFacade::SetProcessRunner(vxIProgressProcessRunner* runner)
{
    // The host gets the previous runner back and can restore it later. Neither runner is deleted
    // here.
    return std::exchange(GetSimulation()->processRunner, runner);
}
