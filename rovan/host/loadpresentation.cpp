/*
 * Puts a saved presentation into a new simulation: first the machine, then the job with its stock,
 * and at last the look of the picture. What the views show is set in two passes, ShowObjects
 * before the job is loaded and ShowTools after it. The setters of the service take no view number,
 * so both passes rely on ForEachView, which gives the focus to one view after the other. What
 * needs a machine picture waits in lookOfFirstPicture if there is none yet.
 */
#include <rovan/host/loadpresentation.h>

#include <rovan/host/HostedSimulation.h>
#include <rovan/host/foreachview.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/messages/vxRovanUtils.h>
#include <rovan/settings/vxRovanIniParams.h>
#include <rovan/simulationfile/vxRovanDeserializer.h>
#include <rovan/verification/plugin/vxRovanVerificationPlugin.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxStdInputStream.h>

namespace
{

using Group = ObjectGroupType;

void ShowObjects(vxRovanFacade& facade, const vxRovanPresentationParams& params, int view)
{
    vxIRovanViewService& service = facade.GetViewService();
    const auto show = [&service](Group group, int state)
    { service.SetObjectGroupVisualState(group, static_cast<ObjectGroupVisualState>(state)); };
    // EnableToolpath takes yes or no, so a state other than 0 turns the toolpath on, whichever it
    // is.
    facade.EnableToolpath(params.IsShowToolpath(view) != 0);
    show(Group::Workpiece, params.IsShowWorkpiece(view));
    show(Group::Stock, params.IsShowStock(view));
    show(Group::InitialStock, params.IsShowInitialStock(view));
    show(Group::MachineHousing, params.IsShowMachine(view));
    show(Group::Fixture, params.IsShowFixture(view));
}

/// Old files have a camera for the first view only.
bool IsCamera(const vxRovanView& view)
{
    // Sides of -50 and 50 with -40 and 40 make a camera. If a pair is equal, such as 0 and 0, the
    // view has no extent and is taken as missing.
    return view.GetOrthoRight() != view.GetOrthoLeft() && view.GetOrthoTop() != view.GetOrthoBottom();
}

void ShowTools(vxRovanFacade& facade, const vxRovanPresentationParams& params, int view)
{
    vxIRovanViewService& service = facade.GetViewService();
    if (params.IsShowToolpath(view) != 0)
        facade.EnableToolpath(true); // there was none before
    service.SetObjectGroupVisualState(Group::Tools, static_cast<ObjectGroupVisualState>(params.IsShowTool(view)));
    // Focus is turned on here but not off. If the parameters ask for both kinds, the work area
    // comes second.
    if (params.IsFocusTool(view))
        service.EnableToolFocus(true);
    if (params.IsFocusWorkpiece(view))
        service.EnableWorkAreaFocus(true);
}

/// Programs that only show presentations have it beside them.
misc::vxstring FindBackgroundImage(const misc::vxstring& name, const misc::vxstring& presentationFolder)
{
    // The order matters: the program's folder, its presentation folder, then the presentation's
    // own. The last path is returned unchecked, so it may name no file. Names are appended as they
    // are, so the folders must end in a separator.
    const misc::vxstring programFolder = vxRovanIniParams::GetExecutablesDirectory();
    for (const misc::vxstring& folder : {programFolder, programFolder + u"presentation\\"})
        if (misc::FileExists(folder + name))
            return folder + name;
    return presentationFolder + name;
}

/// What only a picture has.
void SetPicture(vxIRovanViewService& service, const vxRovanPresentationParams& params, const misc::vxstring& folder)
{
    service.SetBgColor(params.GetBgColor());
    service.SetBgType(params.GetBgType());
    service.SetBgImage(FindBackgroundImage(params.GetBgFile(), folder));
    service.SetBgImagePos(params.GetBGPosition());
    service.SetBgGradientColor(params.GetBgGradient());
    service.SetMultisample(params.GetMultisample());
    service.SetMeshSmoothAngle(params.GetMeshSmoothAngle());
    ForEachView(service,
                [&](int view)
                {
                    // A view without a stored camera keeps the one that it has.
                    if (const vxRovanView& camera = params.GetCapturedView(view); IsCamera(camera))
                        service.SetCurrentView(camera);
                });
}

vxRovanSimulation ReadJob(const misc::vxstring& path)
{
    misc::vxStdInputStream stream(path);
    vxRovanSimulation job;
    vxRovanDeserializer(stream) >> job;
    return job;
}

} // namespace

void LoadPresentation(vxRovanFacade& facade, HostedSimulation& simulation, const vxRovanPresentationParams& params,
                      const misc::vxstring& folder)
{
    vxIRovanViewService& service = facade.GetViewService();
    vxRovanUtils::SetCustomIconsResourceDLLFileName(params.GetCustomIconsDLLFileName());
    {
        // The moves are those that the machine's scripts have left.
        bool& runsScripts = simulation.shell.GetSettings().runsMachineScripts;
        // The guard is made before the flag changes, so scripts run again after this block even if
        // loading the machine throws. The flag is a reference into the shell's settings, which is
        // why setting it is enough.
        const shell::Scope scripts([&](bool /*isFailing*/) { runsScripts = true; });
        runsScripts = false;
        facade.LoadMachineDefinition(folder + params.GetMachineDefinitionFileName(), nullptr);
    }
    facade.EnableVerification(params.IsEnableVerification());
    vxRovanSimulation job = ReadJob(folder + u"simulation.bin");
    // This comes before the job is loaded; the tools and the focus have to wait for ShowTools
    // below.
    ForEachView(service, [&](int view) { ShowObjects(facade, params, view); });
    service.ShowWorkCoordinatePoint(params.IsShowCenterPoint());
    service.ShowMachineCenterPoint(params.IsShowMachineCenterPoint());
    service.SetShowEdges(params.IsShowMachineEdges());
    if (rovan::vxIRovanVerification* const verification = facade.GetVerificationService())
        verification->SetGuiOption(params.IsShowStockEdges());
    facade.SetSimulationMetrics(params.GetSimulationMetrics());
    {
        // The cast is to a reference, so another kind of verification leads to std::bad_cast
        // instead of a null pointer.
        auto& stocks = dynamic_cast<rovan::vxRovanVerificationPlugin&>(*simulation.shell.GetVerification());
        // The stock settings of the presentation hold for this one load. The guard clears the file
        // name when the block ends, also after an exception.
        const shell::Scope settings([&stocks](bool /*isFailing*/) { stocks.SetPresentationFile({}); });
        stocks.SetPresentationFile(folder + params.GetVerifierGUIIniFileName());
        facade.LoadSimulationConsumingInputForMemoryOccupancyMinimization(
            job, nullptr, vxRovanFacade::LoadsPresentation);
    }

    service.SetGraphPluginCurrentKeyBindingsFromStdFile(vxRovanIniParams::GetExecutablesDirectory() +
                                                        u"current.keymap");
    facade.SetCaption(params.GetCaption());
    // Now that the job is loaded, the toolpath is switched on once more where the parameters want
    // it.
    ForEachView(service, [&](int view) { ShowTools(facade, params, view); });
    // The stored function runs after this call has returned, so it has its own copies of the
    // parameters and the folder. The service is held by reference and must outlive it.
    if (simulation.GetMachinePicture() != nullptr)
        SetPicture(service, params, folder);
    else
        simulation.lookOfFirstPicture = [&service, params, folder]
        {
            // The same call above came before there was a machine picture, so it is repeated for
            // the first one.
            service.SetShowEdges(params.IsShowMachineEdges());
            SetPicture(service, params, folder);
        };
}
