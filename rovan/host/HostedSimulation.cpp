/*
 * Keeps one simulation together: it builds the shell, the toolpaths, the log and, if wanted, a
 * picture, and passes on what host and user ask for. Progress is recorded twice, as the status in
 * the shell and as the state in m_states. Runs can end without the host, so GetStates works the
 * state out anew from the shell whenever there is a job. Changes of status go through
 * ChangeStatus, while loads and unloads end in FollowLoaded. Handlers told on the way may destroy
 * the object, which is why Tick and the picks hold a share of it.
 */
#include <rovan/host/HostedSimulation.h>

#include <rovan/control/modes/places.h>
#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/engine/vxDemsaPlugin.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/host/notavailable.h>
#include <rovan/host/startup.h>
#include <rovan/machine/query/names.h>
#include <rovan/messages/LogErrors.h>
#include <rovan/messages/vxIProgressProcessRunner.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/tools/DescribedSimulation.h>
#include <rovan/verification/plugin/vxRovanVerificationPlugin.h>
#include <rovan/view/vxRovanForeignContextGraphRepresentation.h>

#include <platform/InputSource.h>
#include <platform/clock.h>
#include <platform/process.h>

#include <algorithm>

using statemachines::StateChange;
using statemachines::StateOperation;

// The initialisers read params because m_params is declared after the shell and the toolpaths, and
// so isn't built yet when they are. The log's keeper gives null until a shared_ptr owns this
// object, so a line written during construction is told without a share.
HostedSimulation::HostedSimulation(const vxRovanStartUpParams& params, std::uint32_t window, bool drawsInHostContext)
    : shell(*this, params.GetCollisionDetectionParameters(), params.IsProximityDetectionEnabled(),
            GetSafetyDistances(params), params.GetResourceFileName(), MakeEngine(params)),
      externalTools(platform::GetProgramFolder() + u"tools\\"),
      toolpaths(misc::MakeAutoPointer<tpgraphic::vxToolpathCoreManager>(static_cast<SteppedSimulation&>(shell),
                                                                        static_cast<tpgraphic::ToolpathScene&>(*this),
                                                                        params.GetToolpathGraphicIniFileName())),
      m_params(params),
      m_log(std::in_place, shell.GetNotificationDispatcher(), [this] { return weak_from_this().lock(); })
{
    m_guiController.CreateControlView();
    ApplyStartUpParams(shell, params);
    // A window takes precedence over drawsInHostContext. With neither, there is no picture until
    // OpenPicture or UseHostContext makes one.
    if (window != 0)
        m_picture = MakePicture(window);
    else if (drawsInHostContext)
    {
        m_picture =
            std::make_unique<vxRovanForeignContextGraphRepresentation>(params, shell.GetNotificationDispatcher());
        m_picture->DrawFromEngine(shell.GetEngine());
    }
    // The shell gets a plain pointer, null without a picture; ownership stays with m_picture.
    shell.AttachGUI(
        &m_guiController, m_picture.get(), std::make_unique<rovan::vxRovanVerificationPlugin>(shell, params));
    shell.AttachToolpaths(toolpaths.Get());
    m_guiController.SetSimulation(this);
    StateChange(m_states, StateOperation::Create).Commit();
}

/// The host may keep the toolpaths.
HostedSimulation::~HostedSimulation()
{
    // The toolpaths were made with references to the shell and to this object, so the ties are cut
    // here, while both still exist.
    shell.AttachToolpaths(nullptr);
    toolpaths->Disconnect();
}

// Doesn't touch m_picture, so when something throws here, the caller still has what it had. An
// engine that is on without visualization lends its drawing to the picture, one that is on with it
// gets a window there, and one that is off is left alone.
std::unique_ptr<vxRovanOwnContextGraphRepresentation> HostedSimulation::MakePicture(std::uint32_t window)
{
    auto picture =
        std::make_unique<vxRovanOwnContextGraphRepresentation>(window, m_params, shell.GetNotificationDispatcher());
    picture->AcceptInput(*this, keyMapping);
    const auto& engine = shell.GetEngine();
    if (engine->IsPoweredOnWithoutVisualization())
        picture->DrawFromEngine(engine);
    else if (engine->IsPoweredOn())
        picture->OpenEngineWindow(engine, m_params, *this, keyMapping);
    return picture;
}

vxRovanOwnContextGraphRepresentation& HostedSimulation::NeedPicture()
{
    if (m_picture == nullptr)
        OpenPicture(0);
    // There is a picture by now, so null means that it is the one drawn in the host's context.
    if (GetPicture() == nullptr)
        ThrowNotAvailable(u"a picture that the host draws itself");
    return *GetPicture();
}

void HostedSimulation::OpenPicture(std::uint32_t window)
{
    // A picture in the host's context counts too, not only one of our own.
    if (m_picture != nullptr)
        throw exceptions::vxRovanException(0, u"Rendering context state exception");
    m_picture = MakePicture(window);
    shell.GetView().SetGraphRepresentation(m_picture.get());
    GetPicture()->ResetViewsContent();
    toolpaths->ShowHostToolpaths();
    // The exchange empties the member before the look is applied, so it is used once and later
    // pictures don't get it.
    if (const auto look = std::exchange(lookOfFirstPicture, {}))
        rovan::LogErrors(look); // a camera that can't be is no reason to have no picture
}

void HostedSimulation::UseHostContext()
{
    // Only a picture of our own is refused. One that already draws in the host's context is
    // replaced, and the new one takes over its settings.
    if (GetPicture() != nullptr)
        throw exceptions::vxRovanException(
            0, u"Foreign context not accepted by the current graphic representation module");
    // The new picture is finished before the swap, so a failure up to there leaves the present one
    // in place. The view is given the new pointer while next still holds the former picture.
    std::shared_ptr<MachinePicture> next =
        std::make_shared<vxRovanForeignContextGraphRepresentation>(m_params, shell.GetNotificationDispatcher());
    next->DrawFromEngine(shell.GetEngine());
    if (m_picture != nullptr)
        next->TakeSettings(*m_picture);
    m_picture.swap(next); // the former one lives until nobody asks for it any more
    shell.GetView().SetGraphRepresentation(m_picture.get());
    toolpaths->ShowHostToolpaths();
}

void HostedSimulation::End()
{
    // The flag is set before any handler is told, so a handler that calls End again returns at
    // once. It also stops the loop in Tick and keeps FollowLoaded from setting a state.
    if (std::exchange(m_isEnding, true))
        return;
    // The handlers have to hear of the shutdown before they are removed. The log goes next, so
    // lines written during the unload no longer take the way through its relay.
    rovan::LogErrors([this] { shell.NotifyShutdown(); });
    shell.GetNotificationDispatcher().RemoveAllHandlers();
    m_log.reset();
    rovan::LogErrors([this] { shell.UnloadSimulation(); });
    StateChange(m_states, StateOperation::Destroy).Commit();
}

statemachines::vxRovanStateOrchestrator& HostedSimulation::GetStates()
{
    // Only a state with a job can be out of date through a run that ended or paused by itself. The
    // others change only through StateChange and FollowLoaded.
    if (m_states.GetCurrentState()->HasJob())
        m_states.SetCurrentState(GetStateOfJob());
    return m_states;
}

// Walks the same path through the states that a host would take, create, load the machine, load
// the toolpath, and then goes on as far as the shell's status says. A status that is neither
// Stopped nor Running counts as paused, which is reached by way of running.
const statemachines::vxRovanState* HostedSimulation::GetStateOfJob() const
{
    const statemachines::vxRovanState* const loaded = statemachines::vxRovanState::GetFirst()
                                                          ->Ask(StateOperation::Create)
                                                          ->Ask(StateOperation::LoadMachineDefinition)
                                                          ->Ask(StateOperation::LoadToolPath);
    const vxRovanSimulationStatus status = shell.GetSimulationStatus();
    if (status == vxRovanSimulationStatus::Stopped)
        return loaded;
    const statemachines::vxRovanState* const running = loaded->Ask(StateOperation::RunSimulation);
    return status == vxRovanSimulationStatus::Running ? running : running->Ask(StateOperation::PauseSimulation);
}

void HostedSimulation::Require(StateOperation operation)
{
    // Only the exception that Ask may raise matters here; the state that would follow is dropped
    // and nothing changes.
    static_cast<void>(GetStates().GetCurrentState()->Ask(operation));
}

void HostedSimulation::StopAtEnd()
{
    // The order of the conditions matters: the programme is dereferenced only when the simulation
    // isn't stopped. The stop doesn't rewind, so the position at the end is kept.
    if (!GetStates().GetCurrentState()->IsInManualMode() &&
        shell.GetSimulationStatus() != vxRovanSimulationStatus::Stopped &&
        IsAtEnd(*shell.GetProgramme(), shell.GetPosition()))
        StopSimulation(false);
}

/// A job that is refused leaves the state as it was, though the job before has gone.
void HostedSimulation::FollowLoaded(const statemachines::vxRovanState* state, bool isFailing)
{
    // End sets the final state itself; a load that a handler has ended in this way must not
    // overwrite it.
    if (m_isEnding)
        return;
    const statemachines::vxRovanState* const created =
        statemachines::vxRovanState::GetFirst()->Ask(StateOperation::Create);
    const statemachines::vxRovanState* const withMachine = created->Ask(StateOperation::LoadMachineDefinition);
    // What is loaded now decides, not what was planned. With operations, the state follows the
    // shell's status; without a machine, it falls back to created. If a machine is there though
    // the planned state is created, the state becomes the one with a machine. Example: a toolpath
    // load succeeds but a handler unloads the job, so there is a machine without operations, and
    // the state becomes the one after UnloadSimulation.
    if (!shell.GetOperations().Empty())
        state = GetStateOfJob();
    else if (!shell.GetMachineDefinitionHolder().GetMachineDefinition())
        state = created;
    else if (state == created)
        state = withMachine;
    else if (state->HasJob() && !isFailing) // a handler has unloaded it
        state = withMachine->Ask(StateOperation::LoadToolPath)->Ask(StateOperation::UnloadSimulation);
    m_states.SetCurrentState(state);
    shell.GetSettings().isInAutomaticMode = !state->IsInManualMode();
}

/// The state is there before the handlers hear of the new status: they may go on from it. When the work fails before
/// that, it comes back.
template <class Work>
void HostedSimulation::ChangeStatus(StateOperation operation, const Work& work)
{
    // Both are noted before the change, to tell afterwards whether a failure came before anything
    // had happened. If StateChange throws, the work isn't begun.
    const vxRovanSimulationStatus status = shell.GetSimulationStatus();
    const statemachines::vxRovanState* const before = GetStates().GetCurrentState();
    StateChange(m_states, operation).Commit();
    const statemachines::vxRovanState* const next = m_states.GetCurrentState();
    try
    {
        work();
    }
    catch (...)
    {
        // The old state returns only if neither the status nor the state has moved since.
        // Otherwise the work got through, or a handler went on from the new state, and going back
        // would contradict that.
        if (shell.GetSimulationStatus() == status && m_states.GetCurrentState() == next)
            m_states.SetCurrentState(before);
        throw;
    }
}

void HostedSimulation::RunSimulation(bool pausesAtProgramStops)
{
    // Without operations there is nothing to run, and the call does nothing rather than fail.
    if (shell.GetOperations().Empty())
        return;
    ChangeStatus(StateOperation::RunSimulation,
                 [&]
                 {
                     // Set within the work, so a refused change of state leaves them as they were.
                     // RestartSimulation and GoToMove use the flag to go on in the same way, and
                     // the count of 0 makes Tick begin with single steps.
                     m_pausesAtProgramStops = pausesAtProgramStops;
                     m_stepCount = 0;
                     shell.RunSimulation(pausesAtProgramStops);
                 });
}

void HostedSimulation::PauseSimulation()
{
    // Only a running simulation changes its state by this; otherwise the call goes to the shell
    // and m_states stays as it is.
    if (shell.GetSimulationStatus() == vxRovanSimulationStatus::Running)
        ChangeStatus(StateOperation::PauseSimulation, [this] { shell.GetSimulationController()->Pause(); });
    else
        shell.PauseSimulation();
}

void HostedSimulation::StopSimulation(bool rewinds)
{
    ChangeStatus(StateOperation::StopSimulation, [&] { shell.GetSimulationController()->Stop(rewinds); });
}

void HostedSimulation::RestartSimulation()
{
    if (shell.GetOperations().Empty())
        return;
    // Noted before the stop, which changes it. A simulation that ran runs again afterwards, while
    // one that was paused is left at the restart without running.
    const vxRovanSimulationStatus status = shell.GetSimulationStatus();
    if (status != vxRovanSimulationStatus::Stopped)
        StopSimulation(true);
    shell.RestartSimulation();
    if (status == vxRovanSimulationStatus::Running)
        RunSimulation(m_pausesAtProgramStops);
}

void HostedSimulation::RunInternalProcess(vxIProgressProcess& process)
{
    if (processRunner != nullptr)
        processRunner->Run(&process, nullptr);
    else
        process.Run(nullptr);
}

/// In a fast run, a step takes hardly longer than the way of a tick through the messages. So steps follow each other
/// for a few milliseconds, unless something else waits. A host that looks after each message still sees where a run
/// goes, however short it is: a message never takes it on by more than a small part of the steps before.
void HostedSimulation::Tick()
{
    constexpr std::uint64_t LeastPart = 128;
    // A handler told of a step may give up the last other share, and the loop still reads members
    // after it.
    const auto self = shared_from_this();
    const auto start = platform::GetTimeOfTick();
    // Up to 127 steps the part is 0, so a tick makes one step. At 1280 it is 10: last is 1290, and
    // the loop ends after 11 steps at the latest, with the count at 1291. The count comes first in
    // the condition, so it grows by one for each step whatever ends the loop.
    const std::uint64_t last = m_stepCount + m_stepCount / LeastPart;
    do
        shell.Tick();
    while (m_stepCount++ < last && !m_isEnding && shell.GetMeasures().IsRestless() && !platform::AreMessagesWaiting() &&
           platform::GetTimeOfTick() == start);
}

void HostedSimulation::ExecuteExternalTool(const misc::vxstring& group, const misc::vxstring& tool,
                                           const misc::vxstring& saveAs, const vxRovanStartUpParams& look,
                                           vxIProgressDialogHandler* progress)
{
    const auto createReport = [this](vxIProgressDialogHandler* dialog)
    {
        // The report simulates the whole job, so it is refused where a run would be. The check
        // stands in the callback because the tool decides whether and when it wants a report.
        Require(StateOperation::RunSimulation);
        return shell.SimulateAllAndCreateReport(dialog);
    };
    externalTools.Execute(group, tool, saveAs, {shell, look, [this] { RestartSimulation(); }, createReport, progress});
}

cadcam::vxTPoint3d<float> HostedSimulation::GetToolPosition() const
{
    return shell.GetToolPosition();
}

cadcam::vxTPoint3d<float> HostedSimulation::GetToolAxisDirection() const
{
    return shell.GetToolAxisDirection();
}

void HostedSimulation::MoveToolTo(const cadcam::vxTPoint3d<float>& tip, const cadcam::vxTPoint3d<float>& direction)
{
    // The shell is used again after the move, during which a handler may have let go of the
    // simulation.
    const auto self = shared_from_this();
    shell.MoveToolTo(tip, direction);
    shell.FlushGraphUpdates(); // the user waits to see it
}

// Tells how far the part has moved against the viewer since the user took hold of the tool. A drag
// is known by its start: a press, or a start other than the last, notes the present view of the
// part and returns a default matrix. Later calls with the same start compare with that note. If
// neither the picture nor the part has moved, the product cancels out to the identity.
rovan::PictureHost::Matrix HostedSimulation::GetPartMotion(const Matrix& picture, const PixelPoint& start, bool isPress)
{
    const rovan::vxMachineKinematicsProcessor& machine = shell.GetKinematicsProcessor();
    const misc::vxstring part = rovan::vxRovanMachDefHelper::FindWork(machine.GetObjectMap());
    const Matrix place = part.empty() ? Matrix() : Matrix(machine.GetObjectTransform(part));
    if (!isPress && start == m_startOfDrag)
        return Matrix::Multiply(place, Matrix::Multiply(m_seenPart.GetInverse(), picture));
    m_startOfDrag = start;
    m_seenPart = Matrix::Multiply(picture, place);
    return {};
}

void HostedSimulation::PickStockPoint(const PixelPoint& position)
{
    // Without verification or a picture there is nothing to pick, and the call is silently
    // ignored.
    if (shell.GetVerification() == nullptr || !shell.GetVerification()->IsEnabled() || !m_picture)
        return;
    if (GetPicture() == nullptr)
        ThrowNotAvailable(u"PickStockPoint"); // only the host knows from where it looks
    // A handler of the pick may destroy the simulation, and the shell is still needed for the
    // flush.
    const auto self = shared_from_this();
    if (const auto point = GetPicture()->PickStockPoint(position))
        shell.GetNotificationDispatcher().NotifyPickStockPoint(*point);
    shell.FlushGraphUpdates(); // the pick may have taken material away
}

void HostedSimulation::GraphicSceneContextMenu(const PixelPoint& position)
{
    shell.GetNotificationDispatcher().NotifyGraphicSceneContextMenu(position);
}

void HostedSimulation::HighlightObject()
{
    shell.GetNotificationDispatcher().NotifyHighlightObject();
}

bool HostedSimulation::IsToolpathEnabled()
{
    return shell.GetView().IsObjectGroupEnabled(ObjectGroupType::Toolpath);
}

void HostedSimulation::FollowToolpaths()
{
    // The host's wish is asked for before the view, and the costly work is begun only if both
    // agree.
    if (worksOutToolpaths && toolpaths->AreWanted() && IsToolpathEnabled())
        toolpaths->EnsureToolpathGraphic();
}

const rovan::vxRovanMachDef* HostedSimulation::GetMachine() const
{
    return shell.GetMachineDefinitionHolder().GetMachineDefinition().Get();
}

bool HostedSimulation::AreToolpathsShown() const
{
    return shell.GetView().IsObjectGroupEnabled(ObjectGroupType::Toolpath);
}

bool HostedSimulation::AreToolpathsHighlighted() const
{
    return shell.GetView().GetNodeHighlightFlag();
}

bool HostedSimulation::HasStocks() const
{
    // The check of the verifier comes first because GetVerification may be null. One stock with an
    // initialized uncut body is enough.
    return shell.IsVerifierEnabled() &&
           std::ranges::any_of(shell.GetVerification()->GetStockInfos(),
                               [](const auto& stock) { return stock.uncut.IsInitialized(); });
}

vxRovanShell::Metrics HostedSimulation::GetMetrics() const
{
    return shell.GetSimulationMetrics();
}

void HostedSimulation::UpdateObject(const rovan::mkdKinematicObject& object)
{
    shell.GetView().UpdateObjectGraphics(object);
}

/// Also within a load, which a picture that can't be drawn must not end.
void HostedSimulation::RedrawToolpaths()
{
    shell.GetView().ShowWork();
}

/// By time or length, the clock of a run would go on from the former place.
void HostedSimulation::GoToMove(std::uint32_t nciNr)
{
    const auto programme = shell.GetProgramme();
    const opCollection::MovePlace place = programme->GetMoveByNciNumber(nciNr);
    // When the run is measured by moves, the jump needs no pause. Otherwise the run is paused
    // around it and goes on with the same choice about program stops; RunSimulation also sets the
    // step count back to 0.
    const bool pauses = shell.GetSimulationStatus() == vxRovanSimulationStatus::Running &&
                        shell.GetSimulationMetrics() != rovan::SimulationMetrics::MoveBased;
    if (pauses)
        PauseSimulation();
    shell.SetCurrentMoveFromIterators({*programme, place.operation->index}, {place.move, programme->GetProgramme()});
    if (pauses)
        RunSimulation(m_pausesAtProgramStops);
}

void HostedSimulation::PickToolpathPoint(const Point& first, const Point& second)
{
    constexpr std::uint64_t PickWarning = 1300;
    constexpr std::uint32_t PickText = 188;
    // The dispatcher belongs to the shell, so this share keeps it for the second call even if a
    // handler of the first destroys the simulation.
    const auto self = shared_from_this();
    const vxRovanNotificationDispatcher& dispatcher = shell.GetNotificationDispatcher();
    dispatcher.NotifyPickToolpathPoint(first, second);
    dispatcher.NotifyWarningMessage({PickWarning, rovan::Messages::GetMsg(u"vxRovan", PickText)});
}
