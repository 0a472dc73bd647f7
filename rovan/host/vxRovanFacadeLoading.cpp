/*
 * Exchanges the machine, the job or the material that the simulation holds, and notifies the
 * handlers. Machines and jobs are replaced inside ChangeLoaded, under the state operation that
 * stands for the change. The ways to load a job meet in the template Load, which takes the step
 * that differs as a callable, unloads the job again on failure, and otherwise has the toolpaths
 * followed and the loaded signal sent. A machine given by path is first made into a stream and
 * then takes the same way as one given as a stream.
 */
#include <rovan/errors/vxFileAccessException.h>
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/LoadStages.h>
#include <rovan/host/customstream.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/machine/v2xml/vxIMachineStream.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/verification/StockCutting.h>

#include <misc/files/filesystem.h>

#include <platform/process.h>

using statemachines::StateOperation;

// The machine

void vxRovanFacade::LoadMachineDefinition(const misc::vxstring& path, vxIProgressDialogHandler* progress)
{
    // A custom stream has precedence; null means that there is none for this path, and it is then
    // read as an ordinary one. Either stream is owned here and lives until the load is over, as
    // the other overload merely borrows it.
    std::unique_ptr<vxIMachineStream> stream = OpenCustomStream(path, platform::GetLibraryFolder());
    if (stream == nullptr)
        stream = std::make_unique<vxIMachineStream>(path);
    LoadMachineDefinition(stream.get(), progress);
}

// The result is true whenever the method returns; failures leave it as exceptions.
bool vxRovanFacade::LoadMachineDefinition(vxIMachineStream* stream, vxIProgressDialogHandler* progress)
{
    LoadStages stages(u"LoadMachineDefinition");
    rovan::WriteToLog(u"vxRovanFacade::LoadMachineDefinition");
    const auto simulation = GetSimulation();
    vxRovanShell& shell = simulation->shell;
    // Tested before ChangeLoaded, so a null stream leaves the present machine and job as they are.
    if (stream == nullptr)
        misc::ThrowNullAccess();
    stages.Reach(10);
    simulation->ChangeLoaded(StateOperation::LoadMachineDefinition,
                             [&]
                             {
                                 stages.Reach(20);
                                 shell.GetNotificationDispatcher().NotifyToolPathInvalidated();
                                 stages.Reach(40);
                                 rovan::WriteToLog(u"vxRovanFacade::Before Running Loader");
                                 stages.Reach(50);
                                 shell.LoadMachineDefinition(*stream, progress);
                                 rovan::WriteToLog(u"vxRovanFacade::After Running Loader");
                                 stages.Reach(60);
                             });
    // Reached only after a successful load, so a failing one keeps the old companions. SaveAsExe
    // packs these files later, and a list left from the previous machine would put the wrong ones
    // into the presentation.
    simulation->machineCompanions = stream->GetAuxiliaryList();
    simulation->lookOfFirstPicture = {};
    stages.Reach(90);
    // Comes last because a handler may look at the simulation, or even load something else, and
    // should find the companions of the new machine in place.
    shell.GetNotificationDispatcher().NotifyNewMachineDefinitionLoaded();
    return true;
}

void vxRovanFacade::NewMachineDefinition()
{
    rovan::WriteToLog(u"vxRovanFacade::NewMachineDefinition");
    const auto simulation = GetSimulation();
    // The job goes before its machine does, and handlers hear that the toolpath is invalid before
    // the new definition takes the old one's place.
    simulation->ChangeLoaded(StateOperation::LoadMachineDefinition,
                             [&]
                             {
                                 simulation->shell.UnloadSimulation();
                                 simulation->shell.GetNotificationDispatcher().NotifyToolPathInvalidated();
                                 simulation->shell.NewMachineDefinition();
                             });
    // A new definition came from no stream, so nothing has to go along with it.
    simulation->machineCompanions.clear();
    simulation->lookOfFirstPicture = {};
}

void vxRovanFacade::EditMachineDefinition(bool edits)
{
    const auto simulation = GetSimulation();
    // A simulation that runs or pauses is stopped without rewinding before the edit mode changes.
    // In manual mode it is left alone, whatever its status.
    if (simulation->shell.GetSimulationStatus() != vxRovanSimulationStatus::Stopped &&
        !simulation->GetStates().GetCurrentState()->IsInManualMode())
        simulation->StopSimulation(false);
    simulation->shell.SetEditMode(edits);
}

void vxRovanFacade::SaveMachineDefinition(const misc::vxstring& path)
{
    rovan::WriteToLog(u"vxRovanFacade::SaveMachineDefinition");
    const auto simulation = GetSimulation();
    simulation->Require(StateOperation::SaveMachineDefinition);
    // A path that doesn't exist yet has nothing to check; an existing file is tested before the
    // shell starts to write.
    if (misc::FileExists(path))
        exceptions::vxFileAccessException::CheckWritable(path);
    simulation->shell.SaveMachineDefinition(path);
}

// Jobs

template <class Work>
void vxRovanFacade::Load(const char16_t* function, LoadStages&& stages, vxIProgressDialogHandler* progress,
                         const Work& work)
{
    // The stages are usually a temporary in the caller's argument list, which lives until this
    // call has returned, so the reference stays valid throughout.
    stages.Reach(1);
    rovan::WriteToLog(misc::vxstring(u"vxRovanFacade::") + function);
    stages.Reach(10);
    const auto simulation = GetSimulation();
    vxRovanShell& shell = simulation->shell;
    stages.Reach(20);
    simulation->ChangeLoaded(StateOperation::LoadToolPath,
                             [&]
                             {
                                 stages.Reach(30);
                                 shell.GetNotificationDispatcher().NotifyToolPathInvalidated();
                                 stages.Reach(40);
                                 // Declared before noChecks and therefore destroyed after it. In
                                 // the other order, an error from the end of the guard would come
                                 // too late for this scope, and a job that failed its check would
                                 // stay loaded.
                                 const shell::Scope failure( // also when only the check at the end fails
                                     [&](bool isFailing)
                                     {
                                         if (isFailing)
                                             shell.UnloadSimulation();
                                     });
                                 const vxRovanCollisionUpdateGuard noChecks(shell.GetCollisionControl(), true);
                                 stages.Reach(50);
                                 // The one step that differs between the callers. It runs with
                                 // collision updates held back and after the handlers have been
                                 // told to drop the old toolpath.
                                 work(shell);
                                 stages.Reach(80);
                             });
    stages.Reach(90);
    // The job is already in place here and ChangeLoaded is over, so this scope takes the full way
    // through UnloadSimulation, with its own state change and notification. The programme is noted
    // now, before any handler runs, to be compared with the one present at the time of failure.
    const shell::Scope failure( // such as a stock that can't be prepared
        [&, programme = shell.GetProgramme()](bool isFailing)
        {
            if (isFailing && shell.GetProgramme() == programme) // else a handler has loaded another one
                UnloadSimulation();
        });
    // The toolpaths are followed before the signal goes out, so handlers of the signal find that
    // work done.
    simulation->FollowToolpaths();
    shell.BroadcastToolPathLoadedSignal(progress);
}

void vxRovanFacade::LoadOperations(const Operations& operations, Units units, const ToolpathGraphic& toolpath,
                                   vxIProgressDialogHandler* progress)
{
    Load(u"LoadOperations",
         LoadStages(u"LoadOperations"),
         progress,
         [&](vxRovanShell& shell) { shell.LoadOperations(operations, units, toolpath, progress); });
}

void vxRovanFacade::LoadOperations(const Operations& operations, const ToolpathGraphic& toolpath,
                                   vxIProgressDialogHandler* progress)
{
    // Without units from the caller, the operations are taken to be in the units on display.
    LoadOperations(operations, GetDisplayUnitSystem(), toolpath, progress);
}

void vxRovanFacade::LoadProgramme(const vxRovanOperationsProgramme& programme, vxIProgressDialogHandler* progress,
                                  bool consumesInput)
{
    Load(u"LoadOperationsProgramme",
         LoadStages(u"LoadOperationsProgramme", "LOP2"),
         progress,
         [&](vxRovanShell& shell) { shell.LoadOperationsProgramme(programme, progress, {}, consumesInput); });
}

void vxRovanFacade::LoadOperationsProgramme(const vxRovanOperationsProgramme& programme,
                                            vxIProgressDialogHandler* progress)
{
    LoadProgramme(programme, progress, false);
}

void vxRovanFacade::LoadOperationsProgrammeConsumingInputForMemoryOccupancyMinimization(
    vxRovanOperationsProgramme& programme, vxIProgressDialogHandler* progress)
{
    LoadProgramme(programme, progress, true);
}

// KeepsMaterial is a bit among the flags and holds for this one load. The shell's setting is
// switched on before Load and off again when the method is left, by return or by exception, so the
// next load starts without it.
void vxRovanFacade::LoadWhole(const vxRovanSimulation& whole, vxIProgressDialogHandler* progress,
                              SimulationLoadingProcessFlags flags, bool consumesInput)
{
    const auto simulation = GetSimulation();
    const bool keepsMaterial = (flags & KeepsMaterial) != 0;
    if (keepsMaterial)
        simulation->shell.SetKeepMaterialOnLoad(true);
    const shell::Scope material(
        [&](bool /*isFailing*/)
        {
            if (keepsMaterial)
                simulation->shell.SetKeepMaterialOnLoad(false);
        });
    Load(u"LoadSimulation",
         LoadStages(u"LoadSimulation"),
         progress,
         [&](vxRovanShell& shell)
         {
             // Ends before the scopes in Load do, so on failure the handlers are told once more
             // that the toolpath is invalid, and the job is unloaded after that. The first notice
             // went out before the loader had put in anything new.
             const shell::Scope failure(
                 [&](bool isFailing)
                 {
                     if (isFailing)
                         shell.GetNotificationDispatcher().NotifyToolPathInvalidated();
                 });
             shell.LoadSimulation(whole, progress, consumesInput);
         });
}

void vxRovanFacade::LoadSimulation(const vxRovanSimulation& simulation, vxIProgressDialogHandler* progress,
                                   SimulationLoadingProcessFlags flags)
{
    LoadWhole(simulation, progress, flags, false);
}

void vxRovanFacade::LoadSimulationConsumingInputForMemoryOccupancyMinimization(vxRovanSimulation& simulation,
                                                                               vxIProgressDialogHandler* progress,
                                                                               SimulationLoadingProcessFlags flags)
{
    // The same way as LoadSimulation, but the shell may use up the caller's object, which
    // shouldn't be relied on afterwards.
    LoadWhole(simulation, progress, flags, true);
}

void vxRovanFacade::ChangeSelectedStream(int stream)
{
    constexpr int First = 1;
    if (!IsStreamValid(First)) // else the job would be gone before that is seen
        misc::ThrowNullAccess();
    // The change of stream counts as a load of the job: it invalidates the toolpath, unloads on
    // failure and sends the loaded signal like the others.
    Load(u"ChangeSimulationStream",
         LoadStages(u"LoadSelectedStream"),
         nullptr,
         [&](vxRovanShell& shell) { shell.ChangeSelectedStream(stream); });
}

void vxRovanFacade::UnloadSimulation()
{
    const auto simulation = GetSimulation();
    simulation->ChangeLoaded(StateOperation::UnloadSimulation,
                             [&]
                             {
                                 // Sent while the job is still there, so handlers can let go of it
                                 // before it is unloaded.
                                 simulation->shell.GetNotificationDispatcher().NotifyToolPathInvalidated();
                                 simulation->shell.UnloadSimulation();
                             });
}

void vxRovanFacade::UpdateCuttingMaterial(const NamedMeshes& workpieces, const NamedMeshes& stocks,
                                          const NamedMeshes& fixtures)
{
    rovan::WriteToLog(u"vxRovanFacade::UpdateCuttingMaterial");
    const auto simulation = GetSimulation();
    // Without a machine the call does nothing and reports nothing.
    if (!simulation->shell.GetMachineDefinitionHolder().GetMachineDefinition())
        return;
    // The job stays and no state change is made; the shell just gets the three groups of meshes in
    // place of a load.
    simulation->shell.UpdateCuttingMaterial({workpieces, stocks, fixtures}, nullptr);
    UpdateToolPathColorScheme();
    // The same signal as after a load, for handlers to take up the new material. There is no
    // dialog to go with it.
    simulation->shell.BroadcastToolPathLoadedSignal(nullptr);
}
