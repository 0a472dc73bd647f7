/*
 * Collects what a presentation needs to look like the running simulation: values go into the
 * parameters, files into PresentationFiles. DescribePresentation begins with the start-up
 * parameters and overwrites them with the state of the run, the picture and the views. Paths
 * shrink to bare names on the way, since the files will lie together in one folder. The order
 * counts: DescribePicture gives the path of the background image, AddBackground replaces it by the
 * name in the presentation, and AddSettings shows that name to the handlers.
 */
#include <rovan/host/savepresentation.h>

#include <rovan/host/HostedSimulation.h>
#include <rovan/host/foreachview.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/notify/vxRovanDependence.h>
#include <rovan/presentation/PresentationFiles.h>
#include <rovan/settings/vxRovanIniParams.h>
#include <rovan/verification/plugin/vxRovanVerificationPlugin.h>
#include <rovan/verification/precision/vxRovanVerificationPrecisionAutoAdjuster.h>

#include <misc/files/filesystem.h>
#include <misc/files/inifile.h>

namespace
{

using Group = ObjectGroupType;
using Params = vxRovanPresentationParams;

constexpr char16_t ToolpathSettings[] = u"gui_settings.ini";
constexpr char16_t Keys[] = u"current.keymap";

void DescribeRun(const vxRovanFacade& facade, HostedSimulation& simulation, Params& params)
{
    vxRovanShell& shell = simulation.shell;
    params.SetCollisionDetectionParameters(facade.GetCollisionDetectionParameters());
    params.SetCollControlEnabled(shell.GetCollisionControl().IsCollisionControlEnabled());
    params.SetProximityDetectionEnabled(facade.IsProximityDetectionEnabled());
    params.SetToolPartsSafetyDistances(facade.GetToolPartsSafetyDistances());
    params.SetTargetTolerance(facade.GetTargetTolerance());
    params.SetTargetOffset(facade.GetTargetOffset());
    params.SetSTLTolerance(facade.GetSTLTolerance());
    params.SetSimulationMetrics(facade.GetSimulationMetrics());
    params.SetShowSelectedStream(facade.GetSelectedStream());
    params.SetEnableVerification(facade.IsVerifierEnabled());
    // The pointer is null without verification and for another kind of it; the edges then count as
    // hidden.
    const auto* const verification = dynamic_cast<rovan::vxRovanVerificationPlugin*>(shell.GetVerification());
    params.SetShowStockEdges(verification != nullptr && verification->AreEdgesShown());
    // Without display units of the machine, those from the start-up parameters stay.
    if (const auto& units = shell.GetMachineDefinitionHolder().GetDisplayUnits())
        params.SetDisplayUnitSystem(misc::MakeAutoPointer<measures::vxUnitsFactory::Units>(*units));
}

void AddBackground(PresentationFiles& files, Params& params)
{
    // The full path is kept here because the next line empties the name in the parameters.
    const misc::vxFileName image(params.GetBgFile(), false);
    params.SetBgFile({});
    // If the background is no image, or its file is gone, the name stays empty. AskHandlers then
    // leaves the service's image as it is.
    if (params.GetBgType() != mmedia::vxOpenGLBackgroundImage::Image || !misc::FileExists(image.GetFullPath()))
        return;
    // An image sky.png goes along as tempBGImage.png, so its own name and folder don't matter to
    // the presentation.
    params.SetBgFile(u"tempBGImage." + image.GetExtension());
    files.Add(image.GetFullPath(), params.GetBgFile());
}

/// @param hasToolpath its group is visible from the start, also while there is none
void DescribeView(const vxIRovanViewService& service, int view, bool hasToolpath, Params& params)
{
    // The service answers for the view that has the focus, so the caller must have given it to
    // this one. The number merely says where the answers are kept.
    const auto get = [&service](Group group) { return static_cast<int>(service.GetObjectGroupVisualState(group)); };
    params.SetShowTool(get(Group::Tools), view);
    // A 0 keeps the toolpath off on loading, where other states enable it.
    params.SetShowToolpath(hasToolpath ? get(Group::Toolpath) : 0, view);
    params.SetShowWorkpiece(get(Group::Workpiece), view);
    params.SetShowStock(get(Group::Stock), view);
    params.SetShowInitialStock(get(Group::InitialStock), view);
    params.SetShowMachine(get(Group::MachineHousing), view);
    params.SetShowFixture(get(Group::Fixture), view);
    params.SetFocusTool(service.IsToolFocusEnabled(), view);
    params.SetFocusWorkpiece(service.IsWorkAreaFocusEnabled(), view);
    params.SetCapturedView(service.GetCurrentView(), view);
}

/// Handlers may write down how the view looks. Its background image then has the name that it gets in the presentation.
void AskHandlers(HostedSimulation& simulation, vxIRovanViewService& service, const misc::vxstring& backgroundImage,
                 std::vector<vxRovanDependence>& files)
{
    const misc::vxstring before = service.GetBgImage();
    // The image that the user sees comes back when the handlers are done, also if one of them
    // throws.
    const shell::Scope background([&](bool /*isFailing*/) { service.SetBgImage(before); });
    if (!backgroundImage.empty())
        service.SetBgImage(backgroundImage);
    simulation.shell.GetNotificationDispatcher().NotifyCreatePresentation(files);
}

/// The host's files go first; of those that it doesn't bring there are our own.
void AddSettings(HostedSimulation& simulation, vxIRovanViewService& service, const misc::vxstring& backgroundImage,
                 PresentationFiles& files)
{
    std::vector<vxRovanDependence> brought;
    // Made before the handlers are asked, so that temporary files they have listed are deleted
    // even if a later step throws. The list is declared first, because the guard still reads it at
    // the end of the function, after the copying.
    const shell::Scope temporaries(
        [&brought](bool /*isFailing*/)
        {
            for (const vxRovanDependence& file : brought)
                if (file.isTemporary)
                    misc::DeleteFile(file.path);
        });
    AskHandlers(simulation, service, backgroundImage, brought);
    // A file is passed over if it does not exist or if its name is taken. So the resources and the
    // background image, which were added earlier, are not replaced, and of two files with one name
    // the first stays.
    for (const vxRovanDependence& file : brought)
        if (const misc::vxstring name = misc::vxFileName(file.name, false).GetFullPath();
            misc::FileExists(file.path) && !files.Has(name))
            misc::CopyFile(file.path, files.AddNew(name), false);

    const misc::vxstring section = vxRovanIniParams::GetCurrentSettingsKey();
    // This must be asked before AddNew, which enters the name and would make the answer true.
    const bool hasSettings = files.Has(ToolpathSettings);
    const misc::vxstring settings = files.AddNew(ToolpathSettings);
    if (!hasSettings)
        simulation.toolpaths->GetIniParams().WriteIni(section, settings);
    // Written into the host's file as well as into our own, since a start-up prefers the entry of
    // this file to the parameter. When the setting is off, nothing is written and an entry of the
    // host stays.
    if (simulation.shell.GetSettings().respectsRTCPOnDuringRapidMoves)
        misc::WriteIniBool(section, Params::List().respectsRTCPInRapidMoves.key, true, settings);
    // The bindings belong to the interactor of a picture, so without one there is no such file
    // unless the host has brought it.
    if (!files.Has(Keys) && simulation.GetPicture() != nullptr && simulation.GetPicture()->GetInteractor() != nullptr)
        service.SaveKeyboardBindings(files.AddNew(Keys));
}

} // namespace

void DescribePicture(const vxIRovanViewService& service, Params& params)
{
    params.SetBgType(service.GetBgType());
    params.SetBgColor(service.GetBgColor());
    params.SetBgGradient(service.GetBgGradientColor());
    params.SetBgImagePosition(service.GetBgImagePos());
    // This is still the path that the service uses; AddBackground makes a bare name of it.
    params.SetBgFile(service.GetBgImage());
    params.SetMultisample(service.GetMultisample());
    params.SetMeshSmoothAngle(service.GetMeshSmoothAngle());
    params.SetAnimationEffectsLength(service.GetAnimationLength());
    params.SetCoordinateSystemDisplayEnable(service.IsShowCompass());
    params.SetCoordinateSystemCubeEnable(service.IsShowCube());
    params.SetCoordinateSystemPosition(service.GetCoordinateSystemPosition());
    params.SetReferenceRulerDisplayEnabled(service.IsShowRuler());
    params.SetReferenceRulerPosition(service.GetRulerPosition());
    params.SetDynamicGridEnabled(service.IsShowGrid());
    params.SetDynamicGridAuto(service.IsShowGridAuto());
    params.SetDynamicGridSpacing(service.GetDynamicGridSpacing());
    params.SetScreenPositionForSimProgressEnabled(service.IsScreenPositionForSimProgressEnabled());
    params.SetScreenPositionForSimProgress(service.GetScreenPositionForSimProgress());
    params.SetGraphicsViewTextColor(service.GetGraphicsViewTextColor());
    params.SetShowMachineEdges(service.GetShowEdges());
    params.SetShowCenterPoint(service.IsShowWorkCoordinatePoint());
    params.SetShowMachineCenterPoint(service.IsShowMachineCenterPoint());
    params.SetMultiviewEnabled(service.IsMultiView());
    params.SetMultiviewLayout(static_cast<int>(service.GetMultiViewLayout()));
}

vxRovanPresentationParams DescribePresentation(vxRovanFacade& facade, HostedSimulation& simulation,
                                               PresentationFiles& files)
{
    vxIRovanViewService& service = facade.GetViewService();
    Params params;
    // The cast assigns just the part that both kinds of parameters share. The rest of the
    // presentation's parameters keep the values that they are constructed with.
    static_cast<rovan::SharedSettings&>(params) = simulation.GetStartUpParams();
    for (const auto set :
         {&Params::SetVerifierFileName, &Params::SetVerifierGUIFileName, &Params::SetVerifierGUIResourceFileName})
        (params.*set)({}); // there are no such libraries here
    using rovan::vxRovanVerificationPrecisionAutoAdjuster;
    const misc::vxFileName stockSettings(
        vxRovanVerificationPrecisionAutoAdjuster::GetIniFile(params.GetVerifierGUIIniFileName()), false);
    // The bare name is enough, since LoadPresentation puts its folder before it.
    params.SetVerifierGUIIniFileName(stockSettings.GetFileName());
    // This object keeps the full path, which is needed to add the file after the parameters have
    // only its name.
    const misc::vxFileName resources(params.GetResourceFileName(), false);
    params.SetResourceFileName(resources.GetFileName());
    files.Add(resources.GetFullPath(), resources.GetFileName());
    // The name is fixed here already; AddSettings brings the file itself, from the host or from
    // the toolpath settings.
    params.SetToolpathGraphicIniFileName(ToolpathSettings);

    DescribeRun(facade, simulation, params);
    if (simulation.GetPicture() != nullptr) // else it will begin as the host has wanted it at the start
        DescribePicture(service, params);
    // It has to follow DescribePicture, which would otherwise overwrite the new name with the full
    // path.
    AddBackground(files, params);
    const bool hasToolpath = simulation.toolpaths->IsToolpathGraphicAvailable();
    // Views that the present layout hides are described, too, as ForEachView goes through those of
    // the four-view layout.
    ForEachView(service, [&](int view) { DescribeView(service, view, hasToolpath, params); });
    AddSettings(simulation, service, params.GetBgFile(), files);
    return params;
}
