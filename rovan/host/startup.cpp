#include <rovan/host/startup.h>

#include <rovan/settings/stockvisibility.h>
#include <rovan/settings/vxRovanIniParams.h>
#include <rovan/shell/vxRovanShell.h>

#include <misc/files/filesystem.h>
#include <misc/files/inifile.h>

namespace
{

void ApplyMachineOptions(vxRovanMachineDefinitionHolder& machine, const vxRovanStartUpParams& params)
{
    machine.SetUseStlColor(params.GetUseStlColor());
    machine.SetDisableMachineConfig(params.GetDisableMachineConfig());
    machine.SetMachineGeometriesFolderPath(params.GetMachineGeometriesFolderPath());
    if (params.HasDisplayUnitSystem())
        machine.SetDisplayUnits(params.GetDisplayUnitSystem());
}

/// Without the file the choice stays.
void ReadRespectRTCPOnDuringRapidMoves(shell::Settings& settings, const misc::vxstring& toolpathIniFile)
{
    const misc::vxstring file = vxRovanIniParams::GetFullPathRelativeToExeLocation(toolpathIniFile);
    if (misc::FileExists(file))
        settings.respectsRTCPOnDuringRapidMoves =
            misc::ReadIniBool(vxRovanIniParams::GetCurrentSettingsKey(), u"respectRTCPOnDuringRapidMoves", false, file);
}

/// What the first view shows.
void ApplyVisibility(shell::View& view, const vxRovanStartUpParams& params)
{
    using State = ObjectGroupVisualState;
    using Group = ObjectGroupType;
    constexpr int Unset = -1;
    const auto show = [&](Group group, int state)
    { view.SetObjectGroupVisualState(group, state == Unset ? State::Visible : static_cast<State>(state)); };

    if (params.IsFocusTool(0))
        view.EnableToolFocus(true);
    if (params.IsFocusWorkpiece(0))
        view.EnableWorkAreaFocus(true);
    show(Group::Tools, params.IsShowTool(0));
    show(Group::Toolpath, params.IsShowToolpath(0));
    show(Group::Workpiece, params.IsShowWorkpiece(0));
    show(Group::Stock, params.IsShowStock(0) == Unset ? rovan::IsStockShownAtStart() : params.IsShowStock(0));
    show(Group::InitialStock, params.IsShowInitialStock(0));
    show(Group::MachineHousing, params.IsShowHousing(0));
    const bool isFocused = params.IsFocusTool(0) || params.IsFocusWorkpiece(0);
    show(Group::Geometries, !isFocused);
    show(Group::Fixture, !isFocused);
}

} // namespace

void ApplyStartUpParams(vxRovanShell& shell, const vxRovanStartUpParams& params)
{
    ApplyMachineOptions(shell.GetMachineDefinitionHolder(), params);
    ApplyVisibility(shell.GetView(), params);

    shell::ProgressSheet& progress = shell.GetProgressDisplay();
    progress.SetEnabled(params.IsScreenPositionForSimProgressEnabled());
    progress.SetScreenPosition(params.GetScreenPositionForSimProgress());
    progress.SetTextColor(params.GetScreenPositionForSimProgressColor());
    vxRovanMoveListInformationProvider& moves = shell.GetView().GetMoveListDisplay();
    moves.SetVisible(params.IsEmbeddedMoveListDisplayEnabled());
    moves.SetPosition(params.GetEmbeddedMoveListPosition());

    shell::Settings& settings = shell.GetSettings();
    settings.maintainsAppearanceForRevolvedObjects = params.GetMaintainAppearanceForRevolvedObjects();
    settings.hidesWorkpieceOnSmallStock = params.GetHideWorkpieceOnSmallStock();
    settings.targetTolerance = params.GetTargetTolerance();
    settings.targetOffset = params.GetTargetOffset();
    settings.stlTolerance = params.GetSTLTolerance();
    settings.maxFrameRate = params.GetMaxFrameRate();
    settings.coreEngine = params.GetCoreEngine();
    settings.demsaIntegrateInOpenGLArena = params.GetDemsaIntegrateInOpenGLArena();
    settings.invalidTimeDataThreshold = params.GetInvalidTimeDataThreshold();
    ReadRespectRTCPOnDuringRapidMoves(settings, params.GetToolpathGraphicIniFileName());

    shell.GetCollisionControl().SetCollisionControlEnabled(params.IsCollControlEnabled());
    shell.SetSelectedStream(params.GetShowSelectedStream());
    shell.SetSimulationMetrics(params.GetSimulationMetrics());
}
