/*
 * Carries the start-up parameters into a new shell: options of the machine, what the views show,
 * the displays over the picture, and the settings of the run. Lengths that are no usable numbers
 * are logged and replaced by their defaults before checks can meet them. ApplyStartUpParams does
 * this for the tolerances and the offset. The engine and the safety distances are results of
 * functions of their own, which it does not call, so the caller has to pass them on.
 */
#include <rovan/host/startup.h>

#include <rovan/engine/vxDemsaPlugin.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/settings/stockvisibility.h>
#include <rovan/settings/vxRovanIniParams.h>
#include <rovan/settings/vxRovanStartUpParams.h>
#include <rovan/shell/vxRovanShell.h>

#include <misc/files/filesystem.h>
#include <misc/files/inifile.h>

#include <cmath>

namespace
{

void ApplyMachineOptions(vxRovanMachineDefinitionHolder& machine, const vxRovanStartUpParams& params)
{
    machine.SetUseStlColor(params.GetUseStlColor());
    machine.SetDisableMachineConfig(params.GetDisableMachineConfig());
    machine.SetMachineGeometriesFolderPath(params.GetMachineGeometriesFolderPath());
    // Without a chosen unit system the holder's display units are left untouched.
    if (params.HasDisplayUnitSystem())
        machine.SetDisplayUnits(params.GetDisplayUnitSystem());
}

/// The file that says how toolpaths are drawn has this, too.
bool RespectsRTCPInRapidMoves(const vxRovanStartUpParams& params)
{
    // The parameter is merely the fallback. If it is true and the file says false, the result is
    // false; if there is no file, or no entry in it, the parameter holds.
    const bool isChosen = params.Get(params.List().respectsRTCPInRapidMoves);
    const misc::vxstring file =
        vxRovanIniParams::GetFullPathRelativeToExeLocation(params.GetToolpathGraphicIniFileName());
    const misc::vxstring& key = params.List().respectsRTCPInRapidMoves.key;
    return misc::FileExists(file) ? misc::ReadIniBool(vxRovanIniParams::GetCurrentSettingsKey(), key, isChosen, file)
                                  : isChosen;
}

void LogNoNumber(const rovan::ListedSetting& setting)
{
    rovan::WriteToLog(u"This setting is no number, so the usual one holds: " + setting.key);
}

/// Checks would go on for ever with what is no finite number.
double GetLength(const vxRovanStartUpParams& params, const rovan::Setting<double>& setting)
{
    // Infinity is replaced as well as NaN. Zero and negative lengths are finite and pass
    // unchanged.
    if (const double length = params.Get(setting); std::isfinite(length))
        return length;
    LogNoNumber(setting);
    return setting.defaultValue;
}

shell::ViewRecord::Focus GetFocus(int view, const vxRovanStartUpParams& params)
{
    using enum shell::ViewRecord::Focus;
    // A record has one focus, so the workpiece wins if the parameters ask for both.
    return params.IsFocusWorkpiece(view) ? WorkArea : params.IsFocusTool(view) ? Tool : None;
}

shell::ViewRecord MakeView(int view, const vxRovanStartUpParams& params)
{
    using State = ObjectGroupVisualState;
    using Group = ObjectGroupType;
    // This number means that the parameters say nothing about a group, which then is visible.
    // Others are cast to a state without a check, so they must be values of
    // ObjectGroupVisualState.
    constexpr int Unset = -1;
    shell::ViewRecord record;
    const auto show = [&](Group group, int state)
    { record.SetState(group, state == Unset ? State::Visible : static_cast<State>(state)); };

    show(Group::Tools, params.IsShowTool(view));
    show(Group::Toolpath, params.IsShowToolpath(view));
    show(Group::Workpiece, params.IsShowWorkpiece(view));
    // The stock differs from the other groups: if nothing is said about it, IsStockShownAtStart
    // decides instead of plain visibility.
    show(Group::Stock, params.IsShowStock(view) == Unset ? rovan::IsStockShownAtStart() : params.IsShowStock(view));
    show(Group::InitialStock, params.IsShowInitialStock(view));
    show(Group::Fixture, params.IsShowFixture(view));
    show(Group::MachineHousing, params.IsShowHousing(view));
    record.BeginFocus(GetFocus(view, params));
    return record;
}

} // namespace

misc::vxAutoPointer<rovan::vxDemsaPlugin> MakeEngine(const vxRovanStartUpParams& params)
{
    // The caller gets an engine in any case. It is powered on for core engine 1 alone, and the
    // argument is true when the integration setting is 0.
    const auto engine = misc::MakeAutoPointer<rovan::vxDemsaPlugin>();
    if (params.GetCoreEngine() == 1)
        engine->PowerOn(params.GetDemsaIntegrateInOpenGLArena() == 0);
    return engine;
}

vxRovanProximityDetectionParameters GetSafetyDistances(const vxRovanStartUpParams& params)
{
    using Distances = vxRovanProximityDetectionParameters;
    const auto& list = params.List();
    // The checks work on a copy, so the parameters keep what the host gave.
    Distances distances = params.GetToolPartsSafetyDistances();
    // The four distances are checked one by one, so a NaN in one leaves the others as given. The
    // getter and the setter must belong to the same distance, since the default is read with the
    // one and stored with the other.
    const auto check = [&](const rovan::SettingPart& setting, auto getter, auto setter)
    {
        // Only NaN is replaced here; an infinite distance stays, unlike in GetLength.
        if (!std::isnan((distances.*getter)()))
            return;
        LogNoNumber(setting);
        (distances.*setter)((list.safetyDistances.defaultValue.*getter)());
    };
    check(list.safetyDistance, &Distances::GetThreshold, &Distances::SetThreshold);
    check(
        list.holderDistance, &Distances::GetToolHolderProximityThreshold, &Distances::SetToolHolderProximityThreshold);
    check(list.arborDistance, &Distances::GetToolArborProximityThreshold, &Distances::SetToolArborProximityThreshold);
    check(list.shaftDistance, &Distances::GetToolShaftProximityThreshold, &Distances::SetToolShaftProximityThreshold);
    return distances;
}

void ApplyStartUpParams(vxRovanShell& shell, const vxRovanStartUpParams& params)
{
    ApplyMachineOptions(shell.GetMachineDefinitionHolder(), params);
    // All views get their record at once, whatever layout is chosen, so one that is shown later
    // has its states, too.
    for (int view = 0; view < vxRovanStartUpParams::ViewCount; ++view)
        shell.GetView().BeginView(static_cast<std::uint32_t>(view), MakeView(view, params));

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
    // These three pass through GetLength, so the shell gets finite values for them. The frame rate
    // below is taken as it is.
    settings.targetTolerance = GetLength(params, params.List().targetTolerance);
    settings.targetOffset = GetLength(params, params.List().targetOffset);
    settings.stlTolerance = GetLength(params, params.List().stlTolerance);
    settings.maxFrameRate = params.GetMaxFrameRate();
    // The number is just noted for the shell; powering the engine on is up to MakeEngine.
    settings.coreEngine = params.GetCoreEngine();
    settings.demsaIntegrateInOpenGLArena = params.GetDemsaIntegrateInOpenGLArena();
    settings.invalidTimeDataThreshold = params.GetInvalidTimeDataThreshold();
    // This may differ from the parameter, as the toolpath settings file has the last word.
    settings.respectsRTCPOnDuringRapidMoves = RespectsRTCPInRapidMoves(params);

    shell.GetCollisionControl().SetCollisionControlEnabled(params.IsCollControlEnabled());
    shell.SetSelectedStream(params.GetShowSelectedStream());
    shell.SetSimulationMetrics(params.GetSimulationMetrics());
}
