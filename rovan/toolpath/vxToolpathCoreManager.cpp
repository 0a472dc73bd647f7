/*
 * Keeps a toolpath for each pairing of a tool with what it works on, and shows either these or
 * what the host has drawn. TakeProgramme sets up the list, RefreshColoring records and colours it,
 * and RefreshDrawing ties the manager to the machine's toolpath geometries and has the scene
 * redrawn, which comes back through Draw. m_recorded holds the settings of the last recording, and
 * m_isShown says whether its graphics may be used; a new programme resets both. After Disconnect
 * there is neither simulation nor scene, and refreshing and drawing do nothing.
 */
#include <rovan/toolpath/vxToolpathCoreManager.h>

#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/control/vxRovanFacadeLink.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/query/names.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/operations/store/vxRovanOperationIterator.h>
#include <rovan/operations/tooljobs/associations.h>
#include <rovan/operations/tooljobs/jobobjects.h>
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/settings/vxRovanIniParams.h>
#include <rovan/toolpath/captions.h>
#include <rovan/toolpath/colouring/colourtoolpaths.h>
#include <rovan/toolpath/data/vxToolpathGraphicAccessor.h>
#include <rovan/toolpath/drawing/PointColors.h>
#include <rovan/toolpath/drawing/vxTpDrawChain.h>
#include <rovan/toolpath/drawing/vxTpDrawSweepSegment.h>
#include <rovan/toolpath/laidwidths.h>
#include <rovan/toolpath/moveplaces.h>
#include <rovan/toolpath/numbercolours.h>
#include <rovan/toolpath/recording/maketoolpathgraphic.h>
#include <rovan/toolpath/recording/recordtoolpaths.h>
#include <rovan/toolpath/settings/drawmodes.h>
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>
#include <rovan/toolpath/vxToolpathGraphicPluginNotificationHandler.h>

#include <misc/core/ValueScope.h>
#include <misc/files/filesystem.h>

#include <algorithm>

namespace tpgraphic
{
namespace
{

using Scheme = vxToolpathColorScheme;
using rovan::mkdObjectType;

// A null graphic counts as one without points, so toolpaths that haven't been recorded yet can be
// asked as well.
bool HasPoints(const vxToolpathBaseManager::Graphic& graphic)
{
    return graphic && graphic->GetPointsCounter() > 0;
}

// Since it never returns, GetToolpathPositionCaption can end with it and needs no value after its
// switch.
[[noreturn]] void ThrowUnknownPosition()
{
    throw vxRovanToolpathExceptionHandler(0, u"Unknown toolpath position.\nPlease review the code.");
}

// Throws the failure again to find out its type. It must not be null, for which rethrow_exception
// has no defined behaviour; RecordAll therefore tests it beforehand.
misc::vxstring Describe(const std::exception_ptr& failure)
{
    try
    {
        std::rethrow_exception(failure);
    }
    catch (const misc::vxException& error)
    {
        return error.GetMessageWithHistory();
    }
    catch (...)
    {
        return u"Unknown exception";
    }
}

/// A wire that is off.
bool IsIdleWire(const opCollection::vxRovanCoreOperation& operation, const misc::vxstring& toolName)
{
    // Two things must come together: the tool of this name is a wire, and a spindle whose id is
    // the same name isn't turning. A wire without such a spindle isn't idle, nor is a name that
    // the operation doesn't have.
    const auto tool = std::ranges::find(operation.tools, toolName, &vxRovanToolData::name);
    return tool != operation.tools.end() && tool->tool && cadcam::vxToolTypes::IsWireTool(*tool->tool) &&
           std::ranges::any_of(operation.spindles,
                               [&](const auto& spindle)
                               {
                                   return spindle.GetId() == toolName &&
                                          spindle.GetMode() == vxRovanOperationDefines::TurningSpindleMode::NotTurning;
                               });
}

} // namespace

// Keeps the addresses of the simulation and the scene without owning them. Disconnect has to be
// called while both still exist, as it uses them to undo what was registered.
vxToolpathCoreManager::vxToolpathCoreManager(SteppedSimulation& simulation, ToolpathScene& scene,
                                             const misc::vxstring& iniFileName)
    : m_simulation(&simulation),
      m_scene(&scene),
      m_follower(misc::MakeAutoPointer<vxToolpathGraphicPluginNotificationHandler>(*this, simulation))
{
    simulation.GetNotificationDispatcher().AddHandler(m_follower);
    // The path is tried as it is given, and then relative to the program's own location. The first
    // file that exists is read and the other ignored; without any, the settings stay as
    // constructed.
    for (const misc::vxstring& path : {iniFileName, vxRovanIniParams::GetFullPathRelativeToExeLocation(iniFileName)})
        if (misc::FileExists(path))
        {
            m_settings.ReadIni(vxRovanIniParams::GetCurrentSettingsKey(), path);
            break;
        }
}

vxToolpathCoreManager::~vxToolpathCoreManager() = default;

// Undoes what the constructor and AttachToObjects have registered, which the destructor doesn't do
// itself. A second call returns at once. The two pointers are cleared last, because the machine is
// reached through the scene.
void vxToolpathCoreManager::Disconnect()
{
    if (m_simulation == nullptr)
        return;
    m_simulation->GetNotificationDispatcher().RemoveHandler(m_follower);
    Forget();
    if (const rovan::vxRovanMachDef* const machine = GetMachine())
        machine->ForEachObjectOfAllTrees(
            [this](const rovan::vxRovanMachDef::Object& object)
            {
                // Handles that belong to another manager are left alone.
                auto* const toolpath = dynamic_cast<rovan::mkdToolpathGeometry*>(object.Get());
                if (toolpath != nullptr && toolpath->GetToolpathHandle() == this)
                    toolpath->SetToolpathHandle(nullptr);
            });
    m_simulation = nullptr;
    m_scene = nullptr;
}

const rovan::vxRovanMachDef* vxToolpathCoreManager::GetMachine() const
{
    return m_scene != nullptr ? m_scene->GetMachine() : nullptr;
}

// The programme

/// Each tool of an operation has a toolpath, and goes on with it in later operations.
void vxToolpathCoreManager::TakeProgramme()
{
    const auto programme = m_simulation->GetProgramme();
    if (programme == m_programme)
        return OnPartsMoved(); // its material has changed
    // Must come before the programme is taken over: Forget sets m_programme to null and empties
    // the lists that are filled below.
    Forget();
    m_programme = programme;
    m_settings.SetUnits(GetMachineUnits());
    for (const auto& operation : programme->GetOperations())
        m_moveCounts.push_back(operation->moves.size());
    // This is decided once for the whole programme. If it has jobs, an operation whose own list is
    // empty adds no toolpath. If it has none, a job is computed for each operation, which needs a
    // machine, and is dropped when it names no tool or the wire is off.
    const bool hasNoJobs = vxRovanToolAssociation::HasNoToolJobs(*programme);
    for (const auto& operation : programme->GetOperations())
        if (!hasNoJobs)
            for (const ToolJob& job : operation->toolJobs)
                AddToolpath(job, operation->index);
        else if (const ToolJob job = vxRovanToolAssociation::ComputeToolJob(*operation, *programme, *GetMachine());
                 !job.toolName.empty() && !IsIdleWire(*operation, job.toolName))
            AddToolpath(job, operation->index);
    // A loop of its own, since the marks are made from the complete list of operations, and that
    // isn't known before the last operation has been added.
    for (JobToolpath& toolpath : m_toolpaths)
    {
        toolpath.marks = {*programme, toolpath.operations};
        std::vector<float> widths = GetLaidWidths(*programme, toolpath.job.toolName, GetMachineUnits());
        // Swept volumes are drawn for tools that lay something down: one width above 0 is enough.
        // The callback writes the quality back into the settings of this manager.
        if (std::ranges::any_of(widths, [](float width) { return width > 0; }))
            toolpath.drawChain->SetSweptVolumes(std::make_unique<vxTpDrawSweepSegment>(
                std::move(widths), [this](auto quality) { m_settings.SetSweepQuality(quality); }));
    }
}

void vxToolpathCoreManager::AddToolpath(const ToolJob& job, std::size_t operation)
{
    auto toolpath = std::ranges::find_if(m_toolpaths,
                                         [&](const JobToolpath& each)
                                         { return vxRovanToolAssociation::IsSameToolAssociation(each.job, job); });
    // A new toolpath goes to the end of the list. The iterator is taken from emplace, because
    // inserting may invalidate the one that was found.
    if (toolpath == m_toolpaths.end())
    {
        toolpath = m_toolpaths.emplace(toolpath);
        toolpath->job = job;
        toolpath->drawChain = std::make_shared<vxTpDrawChain>();
    }
    // Two jobs of operation 3 that belong to the same toolpath enter the 3 once. Looking at the
    // last entry is enough, as TakeProgramme adds the operations one after the other.
    if (toolpath->operations.empty() || toolpath->operations.back() != operation)
        toolpath->operations.push_back(operation);
}

void vxToolpathCoreManager::ClearToolpathGraphics()
{
    Forget();
    if (m_scene != nullptr)
        m_scene->RedrawToolpaths();
}

// With m_programme at null, the next TakeProgramme builds everything anew, even for the programme
// that was there before.
void vxToolpathCoreManager::Forget()
{
    m_toolpaths.clear();
    m_programme = nullptr;
    m_moveCounts.clear();
    m_recorded = std::nullopt;
    m_isShown = false;
    ReleaseLoadedToolpathGraphics();
}

/// How far they reach is known all the same.
void vxToolpathCoreManager::InvalidateToolpathGraphics()
{
    // The recordings stay, and with them the extents; the graphics go, also from the draw chains.
    // m_isShown has to be reset along with them, as HighlightCurrentOperation relies on it before
    // it uses the graphics.
    for (JobToolpath& toolpath : m_toolpaths)
    {
        toolpath.graphic = nullptr;
        toolpath.drawChain->SetGraphic(nullptr);
    }
    m_recorded = std::nullopt;
    m_isShown = false;
}

void vxToolpathCoreManager::OnPartsChanged()
{
    // Calls that arrive during a recording are dropped; RefreshColoring draws anyway when the
    // recording is over.
    if (!m_isRecording && IsToolpathGraphicAvailable())
        RefreshDrawing();
}

void vxToolpathCoreManager::Renew()
{
    // Applies when toolpaths are shown but their recording no longer holds. While the scene hides
    // them, the work is put off. m_isShown is tested first: Disconnect makes it false, so the null
    // scene isn't touched.
    if (m_isShown && !m_recorded && m_scene->AreToolpathsShown())
        RefreshColoring();
}

// Working them out

vxToolpathCoreManager::RecordedSettings vxToolpathCoreManager::GetRecordedSettings() const
{
    // A change of one of these three makes RecordAll record again, while a change of colours
    // doesn't. A further setting that influences the recording has to be added here, or the old
    // recording would be kept.
    return {m_settings.GetToolpathPosition(), m_settings.GetToolAxisByRadius(), m_settings.GetToolAxisLength()};
}

/// Where the simulation has divided moves, such as arcs.
std::function<bool(const ToolpathPlace&)> vxToolpathCoreManager::FindPointsWithinMoves() const
{
    // The function holds a programme pointer of its own, because the draw chain keeps it and
    // Forget empties m_programme.
    return [programme = m_programme](const ToolpathPlace& place)
    { return programme->GetOperationAt(place.operation)->moves[place.point].IsSubMove(); };
}

/// What has touched where stays with the toolpaths.
void vxToolpathCoreManager::RecordAll()
{
    // An empty m_recorded equals no settings, so after InvalidateToolpathGraphics this goes on to
    // record.
    if (m_recorded == GetRecordedSettings())
        return;
    // While this is set, RefreshColoring and RefreshDrawing return at once, so a notification
    // during the recording can't start another one. The scope takes it back on an exception, too.
    const misc::ValueScope recording(m_isRecording, true);
    std::vector<RecordedTool> tools;
    for (const JobToolpath& toolpath : m_toolpaths)
        tools.push_back({toolpath.job, toolpath.operations});
    // The recordings come back in the order of the tools handed in, and are matched with the
    // toolpaths by index.
    ToolpathRecordings recorded = RecordToolpaths(*m_simulation, tools, m_settings);
    for (std::size_t index = 0; index < m_toolpaths.size(); ++index)
    {
        JobToolpath& toolpath = m_toolpaths[index];
        toolpath.recording = std::move(recorded.recordings[index]);
        toolpath.graphic = MakeToolpathGraphic(toolpath.recording);
        toolpath.marks.ShowIn(*toolpath.graphic);
        toolpath.drawChain->SetGraphic(toolpath.graphic, FindPointsWithinMoves());
    }
    if (std::ranges::none_of(m_toolpaths, [](const JobToolpath& each) { return each.recording.isUsable; }))
        m_settings.SetToolpathPosition(ToolpathPosition::ToolTip); // no tool has a centre
    // Read again and not taken from the start, since the position may have just been set to the
    // tip. With the earlier value the next call would find a difference and record once more.
    m_recorded = GetRecordedSettings();
    // A failure that comes with the result doesn't discard it: the recordings are already in
    // place, and the user gets a warning.
    if (recorded.failure != nullptr)
        rovan::Messages::DisplayWarning(Describe(recorded.failure));
}

void vxToolpathCoreManager::ColourAll()
{
    // The colours for the numbers have to be there before the toolpaths are coloured with them.
    // For other modes this does nothing.
    BuildNumberColorScheme(m_settings.GetDrawMode());
    std::vector<ColouredToolpath> toolpaths;
    for (const JobToolpath& toolpath : m_toolpaths)
        toolpaths.push_back({toolpath.recording, *toolpath.graphic});
    // Remembered so that HighlightCurrentOperation knows later which operation to paint back.
    m_highlightedOperation = GetDrawnSituation().current.operation;
    ColourToolpaths(toolpaths, m_settings, {{GetRotaryAxisName(1), GetRotaryAxisName(2)}, m_highlightedOperation});
    for (const JobToolpath& toolpath : m_toolpaths)
        toolpath.drawChain->UpdateColors();
}

/// Only two operations look otherwise than before.
void vxToolpathCoreManager::HighlightCurrentOperation()
{
    if (!m_isShown || m_isRecording || m_settings.GetDrawMode() != Scheme::OperationHighlight)
        return;
    const std::size_t before = std::exchange(m_highlightedOperation, GetDrawnSituation().current.operation);
    const auto paint = [this](std::size_t operation, const misc::vxColor& color)
    {
        for (const JobToolpath& toolpath : m_toolpaths)
        {
            auto& keeper = toolpath.graphic->GetOperationByIndex(operation);
            // The operation gets a single colour from its first point on. The draw chain is then
            // told the range from its first point to the first one of the next operation: {2, 0}
            // to {3, 0} for operation 2.
            keeper.ClearColorMap();
            keeper.SetColor(0, color);
            toolpath.drawChain->UpdateColors({{operation, 0}, {operation + 1, 0}});
        }
    };
    // The order matters when the operation hasn't changed: both calls then paint the same one, and
    // the colour of the current operation has to come last.
    paint(before, m_settings.GetOtherOperationsHighlightColor());
    paint(m_highlightedOperation, m_settings.GetCurrentOperationHighlightColor());
    m_scene->RedrawToolpaths();
}

bool vxToolpathCoreManager::RefreshColoring()
{
    if (m_simulation == nullptr || m_isRecording)
        return true;
    const auto simulation = m_simulation->GetFacadeLink().Hold(); // which has this object, and handlers may end it
    m_areWanted = true;
    // Stays false if the recording throws, so that no old graphics are used. If just the colouring
    // throws, the toolpaths are shown nevertheless, but hosts aren't notified of a new colouring.
    m_isShown = false;
    bool isColoured = false;
    m_settings.SetUnits(GetMachineUnits()); // the host may have put others in their place
    if (!IsInNoneMode() && !m_toolpaths.empty())
    {
        const vxRovanAutomaticRenderingGuard changesWait(*m_simulation, true);
        try
        {
            RecordAll();
            m_isShown = true; // whether or not the colours suit it
            ColourAll();
            isColoured = true;
        }
        catch (...)
        {
            const misc::vxstring failure = Describe(std::current_exception());
            for (std::size_t count = m_toolpaths.size(); count > 0; --count)
                rovan::Messages::DisplayWarning(failure);
        }
    }
    if (IsInNoneMode())
        for (auto& [target, toolpath] : m_hostToolpaths)
            toolpath.UpdateColors();
    if (isColoured)
        m_simulation->GetNotificationDispatcher().NotifyChangedToolpathGraphic();
    return RefreshDrawing();
}

bool vxToolpathCoreManager::RefreshDrawing()
{
    if (m_simulation == nullptr || m_isRecording)
        return true;
    const auto simulation = m_simulation->GetFacadeLink().Hold();
    if (IsInNoneMode() && m_followedTool == nullptr)
        ResetSwitches();
    else if (IsInNoneMode())
        MatchHostToolpath();
    AttachToObjects();
    m_scene->RedrawToolpaths();
    return true;
}

// A geometry that has a handle already is skipped. Repeated calls from RefreshDrawing thus update
// the scene just for geometries that are new.
void vxToolpathCoreManager::AttachToObjects()
{
    for (const auto& [name, entry] : m_simulation->GetKinematicsProcessor().GetObjectMap())
    {
        auto* const toolpath = dynamic_cast<rovan::mkdToolpathGeometry*>(entry.position->GetValue().Get());
        if (toolpath == nullptr || toolpath->GetToolpathHandle() != nullptr)
            continue;
        toolpath->SetToolpathHandle(this);
        m_scene->UpdateObject(*toolpath);
    }
}

bool vxToolpathCoreManager::EnsureToolpathGraphic()
{
    const auto logStep = [](const char16_t* step)
    {
        if (vxRovanUtilsForAutomation::IsAutomationExtraLoggingEnabled())
            rovan::WriteToLog(misc::vxstring(u"vxToolpathCoreManager::Compute Toolpath Graphic, step ") + step);
    };
    rovan::WriteToLog(u"vxToolpathCoreManager::Compute Toolpath Graphic");
    // Set before the early returns, so the wish is remembered even when there is no toolpath yet.
    m_areWanted = true;
    if (IsToolpathGraphicAvailable())
        return true;
    if (m_toolpaths.empty())
        return false;
    if (IsInNoneMode() && (HasToolpathFiles() || HasLoadedToolpathGraphic()))
        return RefreshDrawing() && IsToolpathGraphicAvailable(); // the host may have released them
    // In the none mode RefreshColoring records nothing. As the host has nothing to show either, a
    // mode is chosen in which the toolpaths are worked out.
    if (IsInNoneMode())
        m_settings.SetDrawMode(Scheme::Operationnumber);
    logStep(u"2");
    RefreshColoring();
    logStep(u"3");
    return IsToolpathGraphicAvailable();
}

// What the host has drawn counts in the none mode, and otherwise a valid recording in which at
// least one graphic has points. If all are empty, EnsureToolpathGraphic colours again at each
// call, but RecordAll sees the same settings and doesn't record again.
bool vxToolpathCoreManager::IsToolpathGraphicAvailable() const
{
    return IsInNoneMode()
               ? !m_hostToolpaths.empty()
               : m_isShown && m_recorded && std::ranges::any_of(m_toolpaths, HasPoints, &JobToolpath::graphic);
}

void vxToolpathCoreManager::SetIniParams(const vxToolpathGraphicIniParams& settings)
{
    m_settings = settings;
    // The settings handed in bring their own units along, so those of the machine are put back
    // after the assignment.
    m_settings.SetUnits(GetMachineUnits());
}

void vxToolpathCoreManager::SetToolpathPosition(ToolpathPosition position)
{
    // Tested before anything is changed, so a value that was cast from another number leaves the
    // old position in place. A new position differs from m_recorded and leads to a new recording
    // at the next RefreshColoring.
    if (position != ToolpathPosition::ToolTip && position != ToolpathPosition::ToolCenter)
        ThrowUnknownPosition();
    m_settings.SetToolpathPosition(position);
}

// Drawing

misc::vxstring vxToolpathCoreManager::GetTargetName(const JobToolpath& toolpath) const
{
    const rovan::vxRovanMachDef* const machine = GetMachine();
    return machine != nullptr ? vxRovanToolAssociation::FindObjectOfTypeForToolJob(
                                    toolpath.job, *machine, mkdObjectType::ToolpathGeometry, false)
                              : misc::vxstring();
}

misc::vxstring vxToolpathCoreManager::GetDefaultTargetName() const
{
    const misc::vxstring name = m_toolpaths.empty() ? misc::vxstring() : GetTargetName(m_toolpaths.front());
    // The fallback is the name that AddToolpathObjects tries first for a workpiece without a
    // number.
    return name.empty() ? u"toolpath" : name;
}

DrawnSituation vxToolpathCoreManager::GetDrawnSituation() const
{
    DrawnSituation situation{m_settings, {}};
    if (m_simulation == nullptr || m_programme == nullptr)
        return situation;
    // The end of an operation counts as its last move: with 5 moves the index is 4. Without a
    // current operation the place stays as it was initialised.
    if (const SimulationPosition& position = m_simulation->GetPosition(); position.operation != nullptr)
        situation.current = {position.operation->index,
                             position.move.IsEnd() ? position.operation->moves.size() - 1 : position.move.GetIndex()};
    situation.pointCounts = m_moveCounts;
    // The first tool of the first operation gives the thickness for the whole programme. A
    // diameter of 0 leaves the value that the situation has by itself.
    if (const auto& tools = m_programme->GetOperationAt(0)->tools; !tools.empty())
        if (const float diameter = GetDiameter(tools.front(), GetMachineUnits()); diameter > 0)
            situation.layerThickness = diameter;
    // The scene needs no test for null, as Disconnect empties it together with the simulation,
    // which is tested above.
    situation.isHighlighted = m_scene->AreToolpathsHighlighted();
    situation.hasStocks = m_scene->HasStocks();
    return situation;
}

// Gives either the host's toolpaths or the manager's own, never a mixture. The pointer to the
// host's toolpath leads into m_hostToolpaths, so the result is for immediate use and must not
// outlive a change there.
std::vector<vxToolpathCoreManager::Shown> vxToolpathCoreManager::GetShown() const
{
    std::vector<Shown> shown;
    const DrawnSituation situation = GetDrawnSituation();
    if (IsInNoneMode())
        for (const auto& [target, toolpath] : m_hostToolpaths)
            shown.push_back({target,
                             toolpath.GetShown(),
                             *toolpath.GetDrawChain(),
                             GetHostSituation(toolpath, situation),
                             &toolpath});
    else if (m_isShown)
        for (const JobToolpath& toolpath : m_toolpaths)
            shown.push_back({GetTargetName(toolpath), toolpath.graphic, *toolpath.drawChain, situation});
    return shown;
}

void vxToolpathCoreManager::Draw(const rovan::mkdKinematicObject& object)
{
    if (m_scene == nullptr)
        return;
    // The search goes on after a match, because several toolpaths, such as those of two tools on
    // one workpiece, can have the same geometry as their target.
    for (const Shown& toolpath : GetShown())
    {
        if (toolpath.target != object.GetName())
            continue;
        // The settings tell hosts of these.
        const bool hasThickRuns = GetDrawMode(m_settings.GetDrawMode()).hasThickLines;
        m_settings.SetCreateThickLines(hasThickRuns);
        m_settings.SetCreateThickPoints(hasThickRuns);
        m_settings.SetSimulationMetrics(m_scene->GetMetrics());
        toolpath.drawChain.Draw(toolpath.situation);
    }
}

std::list<vxToolpathCoreManager::Graphic>
vxToolpathCoreManager::GetActiveToolpathGraphics(const misc::vxstring& target) const
{
    std::list<Graphic> graphics;
    for (const Shown& toolpath : GetShown())
        if (toolpath.target == target)
            graphics.push_back(toolpath.graphic);
    return graphics;
}

std::map<vxToolpathCoreManager::ToolJob, vxToolpathCoreManager::Graphic, vxToolpathCoreManager::ToolJobOrder>
vxToolpathCoreManager::GetGraphicsByAssociation() const
{
    std::map<ToolJob, Graphic, ToolJobOrder> graphics;
    const Graphic drawnByHost = m_hostToolpaths.empty() ? Graphic() : m_hostToolpaths.begin()->second.GetShown();
    for (const JobToolpath& toolpath : m_toolpaths)
        if (const Graphic& graphic = IsInNoneMode() || !toolpath.graphic ? drawnByHost : toolpath.graphic)
        {
            // emplace leaves an entry with an equal key as it is, and ToolJobOrder compares
            // nothing but the two names. Erasing first replaces the key as well as the graphic, so
            // the last toolpath wins.
            graphics.erase(toolpath.job); // its names may be those of another part on the same place
            graphics.emplace(toolpath.job, graphic);
        }
    return graphics;
}

vxToolpathCoreManager::Box vxToolpathCoreManager::GetDisplayedBoundingBox(const rovan::mkdKinematicObject& object) const
{
    // Graphics that are null or have no points are left out; without others the box is returned as
    // it was constructed.
    Box box;
    for (const Graphic& graphic : GetActiveToolpathGraphics(object.GetName()))
        if (HasPoints(graphic))
            box.Extend(*graphic->GetBoundingBox());
    return box;
}

// Extents

bool vxToolpathCoreManager::AreMinMaxCoordinatesSet() const
{
    return std::ranges::any_of(m_toolpaths,
                               [](const JobToolpath& each) { return each.recording.GetExtents().AreSet(); });
}

/// Of one operation, or of all.
ToolpathExtents vxToolpathCoreManager::GetExtents(const OperationIterator* operation) const
{
    if (!AreMinMaxCoordinatesSet())
        throw misc::vxException(0, u"Min Max Coordinates have not been set yet");
    ToolpathExtents extents;
    // The index is tested first, so that no iterator is made beyond the end. The programme can't
    // be null here: extents need toolpaths, and Forget drops these together with the programme.
    if (operation != nullptr && (operation->GetIndex() >= m_programme->size() ||
                                 *operation != OperationIterator(*m_programme, operation->GetIndex())))
        return extents; // the end, or of another programme
    // The operations of a recording are looked up by their index in the programme, not by their
    // place in the toolpath's own list of operations.
    for (const JobToolpath& toolpath : m_toolpaths)
        extents.Extend(operation == nullptr ? toolpath.recording.GetExtents()
                                            : toolpath.recording.operations.at(operation->GetIndex()).extents);
    return extents;
}

void vxToolpathCoreManager::GetMinMaxCoordinates(Point& min, Point& max) const
{
    const ToolpathExtents extents = GetExtents(nullptr);
    min = extents.box.min;
    max = extents.box.max;
}

void vxToolpathCoreManager::GetFeedRateRange(float& min, float& max) const
{
    const ToolpathExtents extents = GetExtents(nullptr);
    min = extents.feedRates.min;
    max = extents.feedRates.max;
}

void vxToolpathCoreManager::GetOperationMinMaxCoordinates(const OperationIterator& operation, Point& min,
                                                          Point& max) const
{
    const ToolpathExtents extents = GetExtents(&operation);
    if (!extents.AreSet())
        return;
    min = extents.box.min;
    max = extents.box.max;
}

void vxToolpathCoreManager::GetOperationFeedRateRange(const OperationIterator& operation, float& min, float& max) const
{
    const ToolpathExtents extents = GetExtents(&operation);
    if (!extents.AreSet())
        return;
    min = extents.feedRates.min;
    max = extents.feedRates.max;
}

// Colours

misc::vxColor vxToolpathCoreManager::GetMoveColor(const ToolJob* association, std::uint32_t move)
{
    if (m_programme == nullptr)
        return {};
    // Comes before the modes are told apart, so that a wrong number is refused in the none mode,
    // too. Without a programme no number is checked.
    const ToolpathPlace place = GetPlaceOfMove(*m_programme, move);
    if (IsInNoneMode())
        return m_hostToolpaths.empty() ? misc::vxColor() : GetHostMoveColor(move);
    // Asking for a colour can therefore start a recording, with all the time it takes.
    if (!IsToolpathGraphicAvailable() && !EnsureToolpathGraphic())
        return {};
    std::optional<misc::vxColor> color;
    const PointColors colors(m_settings);
    for (const JobToolpath& toolpath : m_toolpaths)
    {
        if (association != nullptr && toolpath.job != *association)
            continue;
        const auto& keeper = toolpath.graphic->GetOperationByIndex(place.operation);
        // With fewer than two points there is no line that could have a colour.
        if (keeper.GetPointsPtr()->size() < 2)
            continue;
        // A line has the colour of the point where it starts. For the move that ends at point 5
        // this is point 4; for point 0 the maximum keeps the index at 0 instead of letting it wrap
        // around.
        const misc::vxColor next = colors.Get(keeper, std::max<std::size_t>(place.point, 1) - 1);
        if (color && *color != next)
            return {};
        color = next;
    }
    return color.value_or(misc::vxColor());
}

/// The colours of operations count them, or go with their numbers.
void vxToolpathCoreManager::BuildNumberColorScheme(ToolpathDrawModes mode)
{
    if (m_programme == nullptr)
        return;
    const auto& operations = m_programme->GetOperations();
    // The set sorts the numbers and drops duplicates: tools 5, 3 and 5 give 3 and 5.
    std::set<std::uint32_t> numbers;
    if (mode == Scheme::Toolnumber)
    {
        for (const auto& operation : operations)
            for (const vxRovanToolData& tool : operation->tools)
                numbers.insert(tool.number);
    }
    else if (mode == Scheme::Operationnumber)
    {
        // Operations numbered 10, 20 and 20 get the colours 1, 2 and 3 when they are counted, and
        // 10 and 20 in the legacy mode. When counting, KeepFirst may settle it without a new set
        // of numbers.
        const bool countsOperations = !m_settings.GetOperationNumberLegacyMode();
        if (countsOperations && KeepFirst(m_settings, mode, operations.size()))
            return;
        for (const auto& operation : operations)
            numbers.insert(countsOperations ? static_cast<std::uint32_t>(operation->index + 1) : operation->number);
    }
    else
        return;
    SetNumbers(m_settings, mode, numbers);
}

void vxToolpathCoreManager::SetColorScheme(const Scheme& scheme)
{
    SetScheme(m_settings, scheme);
    // A scheme for another mode is stored without any redrawing, as nothing on the screen depends
    // on it.
    if (m_isShown && scheme.GetDrawMode() == m_settings.GetDrawMode())
        RefreshColoring();
}

misc::vxAutoPointer<Scheme> vxToolpathCoreManager::GetDefaultColorScheme(ToolpathDrawModes mode) const
{
    return m_settings.GetDefaultColorScheme(mode);
}

// What users are told

misc::vxstring vxToolpathCoreManager::GetDrawModeCaption(ToolpathDrawModes mode) const
{
    return GetCaption(mode, std::array{GetRotaryAxisName(1), GetRotaryAxisName(2)});
}

bool vxToolpathCoreManager::IsDrawModeAvailable(ToolpathDrawModes mode) const
{
    // An empty caption is the sign that the machine lacks what the mode shows, such as a second
    // rotary axis.
    if (mode != Scheme::None)
        return m_programme != nullptr && !GetDrawModeCaption(mode).empty();
    return m_programme == nullptr || HasToolpathFiles() || HasLoadedToolpathGraphic() ||
           (IsInNoneMode() && IsToolpathGraphicAvailable());
}

misc::vxstring vxToolpathCoreManager::GetToolpathPositionCaption(ToolpathPosition position) const
{
    switch (position)
    {
    case ToolpathPosition::ToolTip:
        return u"Tool Tip";
    case ToolpathPosition::ToolCenter:
        return u"Tool Center";
    }
    ThrowUnknownPosition();
}

void vxToolpathCoreManager::GetSingleOperationInfo(bool& isSingle, bool& isNoneMode, std::uint32_t& first,
                                                   std::uint32_t& second) const
{
    // The two flags are set in any case. The numbers are left alone when the whole programme is
    // drawn or the simulation stands at no operation.
    isSingle = m_settings.GetRenderingMode() == ToolpathSettings::Mode::SingleOperation;
    isNoneMode = IsInNoneMode();
    if (!isSingle || m_simulation == nullptr || m_simulation->GetPosition().operation == nullptr)
        return;
    if (isNoneMode)
    {
        // Host toolpaths that haven't been matched with the programme are passed over. If several
        // are matched, the last one determines the numbers.
        for (const Shown& toolpath : GetShown())
            if (toolpath.hostToolpath->IsMatched())
            {
                rovan::vxToolpathGraphicAccessor<float> accessor(toolpath.graphic);
                const opCollection::vxRovanCoreOperation& operation = *m_simulation->GetPosition().operation;
                const auto getNumber = [&](std::size_t move)
                {
                    const ToolpathPlace place = toolpath.hostToolpath->GetPlaceOfMove({operation.index, move});
                    return static_cast<std::uint32_t>(accessor.at(place.operation, place.point).GetGlobalPos() + 1);
                };
                first = getNumber(0);
                // With 4 moves this asks for move 3. For an operation without moves the maximum
                // yields 0, where the plain subtraction would wrap around.
                second = getNumber(std::max<std::size_t>(operation.moves.size(), 1) - 1);
            }
        return;
    }
    first = m_simulation->GetPosition().operation->number;
    second = 0;
}

bool vxToolpathCoreManager::IsCurrentMoveAnalysable() const
{
    if (m_simulation == nullptr || m_simulation->GetPosition().move.IsEnd())
        return false;
    const auto type = m_simulation->GetPosition().move->GetMoveType();
    // Relies on the order of the enumerators: whatever is declared between these two counts as
    // analysable.
    return type >= vxEnrichedPostedMoveN::APPROACH_MOVE && type <= vxEnrichedPostedMoveN::CONTOUR_MOVE;
}

measures::vxUnitsFactory::Units vxToolpathCoreManager::GetMachineUnits() const
{
    const rovan::vxRovanMachDef* const machine = GetMachine();
    return machine != nullptr ? machine->GetUnits() : measures::vxUnitsFactory::Metric;
}

misc::vxstring vxToolpathCoreManager::GetRotaryAxisName(std::uint32_t axis) const
{
    const rovan::vxRovanMachDef* const machine = GetMachine();
    const auto object = machine != nullptr ? rovan::vxRovanMachDefHelper::GetRotationalAxis(*machine, axis) : nullptr;
    return object ? object->GetName() : misc::vxstring();
}

std::pair<double, double> vxToolpathCoreManager::GetRotaryAxisLimits(std::uint32_t axis) const
{
    const misc::vxstring name = GetRotaryAxisName(axis);
    if (name.empty())
        return {-1, 1};
    // A name that isn't empty proves that there is a machine, so GetMachine needs no test here.
    const auto object = rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(name, GetMachine()->GetNameMap());
    return {object->GetMinValue(), object->GetMaxValue()};
}

} // namespace tpgraphic
