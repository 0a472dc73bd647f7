/*
 * Passes a host's settings, questions and user actions on to the simulation that GetSimulation
 * returns, where the shell with its collision control, view, verification and machine definition
 * does the work. The caption is kept in the facade itself and resource texts come from the message
 * table, so these need no simulation. EnableVerification and IsVerifierPluginAvailable test
 * m_simulation themselves and have an answer when it is null. References handed out here belong to
 * objects behind the facade, so a host that keeps a value for long should copy it.
 */
#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/previewdata.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/notify/vxRovanDeviationReport.h>
#include <rovan/settings/tolerances.h>
#include <rovan/verification/StockCutting.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <platform/GlContextScope.h>

// Checks

double vxRovanFacade::ComputeCollDetTolerance() const
{
    // The local pointer keeps the simulation alive while the settings, which are only a reference
    // into its shell, are being read.
    const std::shared_ptr<HostedSimulation> simulation = GetSimulation();
    const shell::Settings& settings = simulation->shell.GetSettings();
    return ConvertToCollDetTolerance(
        simulation->shell.GetTargetTolerance(), settings.targetOffset, settings.stlTolerance);
}

double vxRovanFacade::GetTargetTolerance() const
{
    return GetSimulation()->shell.GetTargetTolerance();
}

double vxRovanFacade::GetTargetOffset() const
{
    return GetSimulation()->shell.GetSettings().targetOffset;
}

double vxRovanFacade::GetSTLTolerance() const
{
    return GetSimulation()->shell.GetSettings().stlTolerance;
}

const vxRovanCollisionDetectionParameters& vxRovanFacade::GetCollisionDetectionParameters() const
{
    return GetSimulation()->shell.GetCollisionDetectionParameters();
}

void vxRovanFacade::SetCollisionDetectionParameters(const vxRovanCollisionDetectionParameters& parameters)
{
    GetSimulation()->shell.GetCollisionControl().SetCollisionDetectionParameters(parameters);
}

void vxRovanFacade::EnableCollisionColor(bool isEnabled)
{
    // The getter gives a const reference, so the flag is changed in a copy and the whole set is
    // written back. The other parameters thus keep their values.
    vxRovanCollisionDetectionParameters parameters = GetCollisionDetectionParameters();
    parameters.EnableCollisionColoring(isEnabled);
    SetCollisionDetectionParameters(parameters);
}

bool vxRovanFacade::IsCollisionControlEngineEnabled()
{
    // This flag is part of the detection parameters. IsCollisionControlEnabled asks the collision
    // control itself, so the two answers may differ.
    return GetCollisionDetectionParameters().IsCollisionControlEngineEnabled();
}

void vxRovanFacade::SetCollisionControlEnabled(bool isEnabled)
{
    GetSimulation()->shell.GetCollisionControl().SetCollisionControlEnabled(isEnabled);
}

bool vxRovanFacade::IsCollisionControlEnabled()
{
    return GetSimulation()->shell.GetCollisionControl().IsCollisionControlEnabled();
}

bool vxRovanFacade::EnableCollisionCheckEngineCalls(bool isEnabled)
{
    return GetSimulation()->shell.GetCollisionControl().SetCollisionChecking(isEnabled, true);
}

bool vxRovanFacade::IsProximityDetectionEnabled() const
{
    return GetSimulation()->shell.GetCollisionControl().IsProximityDetectionEnabled();
}

const vxRovanProximityDetectionParameters& vxRovanFacade::GetToolPartsSafetyDistances() const
{
    return GetSimulation()->shell.GetCollisionControl().GetToolPartsSafetyDistances();
}

// Cutting the stock

bool vxRovanFacade::EnableVerification(bool isEnabled)
{
    // The member is read directly, so a facade without a simulation answers false here and changes
    // nothing.
    const auto simulation = m_simulation;
    if (simulation == nullptr)
        return false;
    // Must be read before the switch, as the caller gets the former state: with the verifier off,
    // a call with true returns false. The result can be passed back later to restore what was
    // there.
    const bool before = simulation->shell.IsVerifierEnabled();
    // The guard needs a name: it lives until the method returns and so spans the switch below,
    // while a temporary would be gone at the end of its own line.
    const vxRovanAutomaticRenderingGuard changesWait(simulation->shell, false);
    simulation->shell.EnableVerification(isEnabled);
    return before;
}

bool vxRovanFacade::IsVerifierEnabled() const
{
    return GetSimulation()->shell.IsVerifierEnabled();
}

bool vxRovanFacade::IsVerifierAvailable() const
{
    // Tells whether there is a verification object at all, not whether it is switched on.
    // IsVerifierEnabled answers that.
    return GetSimulation()->shell.GetVerification() != nullptr;
}

bool vxRovanFacade::IsVerifierPluginAvailable() const
{
    // The null test has to stand first: it keeps IsVerifierAvailable, which goes through
    // GetSimulation, from being called without a simulation.
    return m_simulation != nullptr && IsVerifierAvailable();
}

misc::vxstring vxRovanFacade::GetVerifierGUIFileName() const
{
    return GetSimulation()->GetStartUpParams().GetVerifierGUIFileName();
}

rovan::vxIRovanVerification* vxRovanFacade::GetVerificationService()
{
    // The cast gives null without a verification and also for one that doesn't implement this
    // interface. The result may therefore be null although IsVerifierAvailable returns true.
    return dynamic_cast<rovan::vxIRovanVerification*>(GetSimulation()->shell.GetVerification());
}

void vxRovanFacade::MakeGougeReport()
{
    rovan::WriteToLog(u"vxRovanFacade::MakeGougeReport");
    const auto simulation = GetSimulation();
    const vxRovanNotificationDispatcher& dispatcher = simulation->shell.GetNotificationDispatcher();
    vxRovanDeviationReport gouges;
    dispatcher.NotifyGougeReport(gouges);
    vxRovanDeviationReport excesses;
    dispatcher.NotifyExcessReport(excesses);
}

// The picture

bool vxRovanFacade::GetAutomaticRenderingScene() const
{
    return GetSimulation()->shell.GetView().GetAutomaticRendering();
}

bool vxRovanFacade::SetAutomaticRenderingScene(bool isEnabled, bool keepsPending, bool rendersNow)
{
    const std::shared_ptr<HostedSimulation> simulation = GetSimulation();
    // Matters only when rendering is switched off during a run. It comes before the switch so that
    // the picture that stays on the screen is the one with the work shown.
    if (!isEnabled && simulation->shell.GetSimulationStatus() == vxRovanSimulationStatus::Running)
        simulation->shell.GetView().ShowWork(true); // those of fast runs have rough stocks, and this one stays
    return simulation->shell.SetAutomaticRendering(isEnabled, keepsPending, rendersNow);
}

void vxRovanFacade::SetRenderLock(bool isLocked)
{
    // Without a picture the call does nothing, and the wish isn't remembered here for a picture
    // that is made later.
    if (vxRovanGraphRepresentation* const picture = GetSimulation()->shell.GetView().GetGraphRepresentation())
        picture->SetViewsFrozen(isLocked);
}

bool vxRovanFacade::IsShowSimulationModeDisplay() const
{
    return GetSimulation()->shell.GetView().IsShowSimulationModeDisplay();
}

void vxRovanFacade::ShowSimulationModeDisplay(bool isShown)
{
    GetSimulation()->shell.GetView().ShowSimulationModeDisplay(isShown);
}

std::string vxRovanFacade::GetPreviewData()
{
    const auto simulation = GetSimulation();
    vxRovanOwnContextGraphRepresentation& picture = simulation->NeedPicture();
    // The order counts: waiting changes go into the scene, then it is rendered, then the pixels
    // are read. Reading earlier would give a picture of an older state.
    simulation->shell.GetView().FlushGraphUpdates();
    picture.Render();
    const auto canvas = picture.GetFocusedArena().GetCanvas(); // of all views
    // Reading pixels needs the canvas's GL context to be the current one. The scope has a name so
    // that it lasts beyond the reading.
    const platform::GlContextScope context(canvas->GetContext());
    const platform::Image shown = canvas->GetTarget().ReadPixels();
    // A view of 0 by 600 pixels, for example, leaves nothing to encode, so the host gets an
    // exception instead of preview data.
    if (shown.IsEmpty())
        throw misc::vxException(0, u"A picture needs a width and a height.");
    return MakePreviewData(shown);
}

cadcam::vx3dBoundingBox<float> vxRovanFacade::GetCurrentSceneBoundingBox() const
{
    return GetSimulation()->shell.GetView().GetCurrentSceneBoundingBox();
}

// The machine

vxRovanFacade::Units vxRovanFacade::GetCurrentMachineDefinitionUnits() const
{
    return GetSimulation()->shell.GetMachineDefinitionHolder().GetUnits();
}

vxRovanFacade::Units vxRovanFacade::GetDisplayUnitSystem() const
{
    const vxRovanMachineDefinitionHolder& machine = GetSimulation()->shell.GetMachineDefinitionHolder();
    // Display units are optional. A machine in millimetres without them is shown in millimetres;
    // if inches are set for display, those win and the machine's own units stay as they are.
    return machine.GetDisplayUnits().value_or(machine.GetUnits());
}

bool vxRovanFacade::GetDisableMachineConfig() const
{
    return GetSimulation()->shell.GetMachineDefinitionHolder().GetDisableMachineConfig();
}

const misc::vxstring& vxRovanFacade::GetMachineFileName() const
{
    return GetSimulation()->shell.GetMachineDefinitionHolder().GetFileName();
}

bool vxRovanFacade::IsMachineInEditMode()
{
    return GetSimulation()->shell.GetMachineDefinitionHolder().IsInEditMode();
}

std::list<vxRovanAxis> vxRovanFacade::GetAvailableAxes() const
{
    const std::vector<vxRovanAxis> axes = GetSimulation()->shell.GetAvailableAxes();
    // The interface promises a list while the shell returns a vector. The axes are copied in the
    // same order.
    return {axes.begin(), axes.end()};
}

// Texts

misc::vxstring vxRovanFacade::GetCaption() const
{
    return m_caption;
}

void vxRovanFacade::SetCaption(misc::vxstring caption)
{
    m_caption = std::move(caption);
}

misc::vxstring vxRovanFacade::GetResourceMessage(std::uint32_t number, misc::vxstring section) const
{
    // Mind the order of the arguments: the section comes first in the message table, but second
    // here.
    return rovan::Messages::GetMsg(section, number);
}

// What the user does

void vxRovanFacade::PickStockPoint(const cadcam::vxTPoint2d<double>& position)
{
    GetSimulation()->PickStockPoint(position);
}

void vxRovanFacade::PickToolpathPoint(const Point& first, const Point& second)
{
    GetSimulation()->PickToolpathPoint(first, second);
}

void vxRovanFacade::PickToolpahtPoint(const Point& point)
{
    // One point serves as both ends, so the method for two points gets a pair without any distance
    // between them.
    PickToolpathPoint(point, point);
}

void vxRovanFacade::GraphicSceneContextMenu(const cadcam::vxTPoint2d<double>& position)
{
    GetSimulation()->GraphicSceneContextMenu(position);
}

void vxRovanFacade::HighlightObject()
{
    GetSimulation()->HighlightObject();
}
