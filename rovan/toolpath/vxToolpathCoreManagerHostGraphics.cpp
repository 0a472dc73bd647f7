/*
 * Keeps the toolpaths that hosts hand over and those read from files named by the machine's
 * toolpath geometries, one for each geometry name, and shows them while the draw mode is None.
 * Adding, loading and releasing each set m_followedTool anew, because it depends on which entries
 * there are. Matching is a separate step: it records the followed tool's way in the simulation and
 * assigns the host's points to the programme's moves. Places and colours of moves can be given
 * only after that; until then callers get a place past the end or a default colour.
 */
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/toolpath/data/vxEASCIIParser.h>
#include <rovan/toolpath/drawing/PointColors.h>
#include <rovan/toolpath/drawing/vxTpDrawChain.h>
#include <rovan/toolpath/moveplaces.h>
#include <rovan/toolpath/recording/maketoolpathgraphic.h>
#include <rovan/toolpath/recording/recordtoolpaths.h>
#include <rovan/toolpath/vxToolpathCoreManager.h>

#include <misc/core/ValueScope.h>
#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>

#include <algorithm>

// What hosts have drawn themselves, and what the machine names files for. The draw mode None shows it.

namespace tpgraphic
{

namespace
{

/// Null for a file that can't be read, which the user is told: the job goes on without it.
vxToolpathBaseManager::Graphic ReadToolpath(const misc::vxstring& fileName, measures::vxUnitsFactory::Units units)
{
    // Only misc::vxException becomes a warning and a null result; anything else thrown while
    // reading goes on to the caller.
    try
    {
        return misc::MakeAutoPointer<rovan::vxToolPathGraphic<float>>(*rovan::vxEASCIIParser::ReadFile(fileName),
                                                                      units);
    }
    catch (const misc::vxException& failure)
    {
        rovan::Messages::DisplayWarning(rovan::Messages::GetMsg(u"ErrorMessages", codes::CantAccessFile) +
                                        misc::GetShownPath(fileName) + u"\n" + failure.GetMessageWithHistory());
        return nullptr;
    }
}

} // namespace

// Files take precedence: if the machine names any, the graphic just added is dropped with all
// others. The release is needed because LoadToolpathFiles skips geometries that already have an
// entry.
void vxToolpathCoreManager::SetHostGraphic(const HostGraphic& graphic)
{
    AddLoadedToolpathGraphic(graphic);
    if (!HasToolpathFiles())
        return;
    ReleaseLoadedToolpathGraphics();
    LoadToolpathFiles();
}

vxToolpathCoreManager::HostGraphic vxToolpathCoreManager::GetHostGraphic() const
{
    const auto found = m_hostToolpaths.find(GetDefaultTargetName());
    return found != m_hostToolpaths.end() ? found->second.GetOriginal() : HostGraphic();
}

void vxToolpathCoreManager::AddLoadedToolpathGraphic(Graphic graphic)
{
    // A null or empty graphic leaves the former one in place, so it can't be used to remove it.
    if (m_simulation == nullptr || !graphic || graphic->GetPointsCounter() == 0)
        return;
    const misc::vxstring target = GetDefaultTargetName();
    HostToolpath toolpath(graphic, GetMachineUnits(), false);
    // The marks have to be taken over before insert_or_assign overwrites the former entry.
    if (const auto former = m_hostToolpaths.find(target); former != m_hostToolpaths.end())
        toolpath.TakeMarks(former->second);
    m_hostToolpaths.insert_or_assign(target, std::move(toolpath));
    m_followedTool = FindFollowedTool();
    ShowHostToolpaths();
}

void vxToolpathCoreManager::ReleaseLoadedToolpathGraphics()
{
    m_hostToolpaths.clear();
    m_followedTool = nullptr;
}

bool vxToolpathCoreManager::HasLoadedToolpathGraphic() const
{
    // Entries read from files don't count here, though they are in the same map.
    return std::ranges::any_of(m_hostToolpaths, [](const auto& each) { return !each.second.IsFromFile(); });
}

/// By the toolpath geometries that name them.
std::map<misc::vxstring, misc::vxstring> vxToolpathCoreManager::FindToolpathFiles() const
{
    std::map<misc::vxstring, misc::vxstring> files;
    if (m_simulation == nullptr || m_toolpaths.empty())
        return files;
    for (const auto& [name, entry] : m_simulation->GetKinematicsProcessor().GetObjectMap())
    {
        const auto* const place = dynamic_cast<const rovan::mkdToolpathGeometry*>(entry.position->GetValue().Get());
        // The size is asked only of a file that exists; empty files are treated as if none were
        // named.
        if (place != nullptr && misc::FileExists(place->GetGeometryFileName()) &&
            misc::GetFileSize(place->GetGeometryFileName()) > 0)
            files.emplace(name, place->GetGeometryFileName());
    }
    return files;
}

bool vxToolpathCoreManager::HasToolpathFiles() const
{
    return !FindToolpathFiles().empty();
}

/// What is there already stays.
bool vxToolpathCoreManager::LoadToolpathFiles()
{
    const std::map<misc::vxstring, misc::vxstring> files = FindToolpathFiles();
    for (const auto& [name, file] : files)
    {
        if (m_hostToolpaths.contains(name))
            continue;
        // A file that fails gets no entry, so the next call reads it, and warns, again.
        const Graphic graphic = ReadToolpath(file, GetMachineUnits());
        if (graphic && graphic->GetPointsCounter() > 0)
            m_hostToolpaths.emplace(name, HostToolpath(graphic, GetMachineUnits(), true));
    }
    m_followedTool = FindFollowedTool();
    if (!files.empty())
        ShowHostToolpaths();
    // True means that files are named, even if none of them could be read.
    return !files.empty();
}

void vxToolpathCoreManager::ShowHostToolpaths()
{
    // The simulation is tested first because the scene is null too after Disconnect.
    if (m_simulation != nullptr && m_scene->HasPicture() && IsInNoneMode() && !m_hostToolpaths.empty())
        RefreshDrawing();
}

/// The tool whose way the host has drawn. Null where that isn't clear: with several such toolpaths, streams that run
/// side by side, or several tools at one part. What is mounted later changes nothing.
const JobToolpath* vxToolpathCoreManager::FindFollowedTool() const
{
    // Toolpaths are tested before the programme is used, which is null without one. Exactly one
    // host toolpath is also what lets the code below use begin().
    if (m_hostToolpaths.size() != 1 || m_toolpaths.empty() ||
        m_programme->GetOperationAt(0)->moves.front().GetReferenceStreamLocations())
        return nullptr;
    const auto hasJobs = [](const auto& operation) { return !operation->toolJobs.empty(); };
    const auto& operations = m_programme->GetOperations();
    // Either all operations have tool jobs or none has; a mixture, say two with and one without,
    // gives null.
    if (std::ranges::any_of(operations, hasJobs) && !std::ranges::all_of(operations, hasJobs))
        return nullptr;
    // Tools T1 and T2 at the same object give null, whereas T1 at two objects passes.
    for (const JobToolpath& toolpath : m_toolpaths)
        for (const JobToolpath& other : m_toolpaths)
            if (toolpath.job.objectName == other.job.objectName && toolpath.job.toolName != other.job.toolName)
                return nullptr;
    // The result points into m_toolpaths, so it holds only as long as that vector isn't changed.
    const auto found = std::ranges::find(m_toolpaths,
                                         m_hostToolpaths.begin()->first,
                                         [this](const JobToolpath& toolpath) { return GetTargetName(toolpath); });
    return found != m_toolpaths.end() ? &*found : nullptr;
}

/// Works out which of its points belong to which moves, unless that is known.
void vxToolpathCoreManager::MatchHostToolpath()
{
    // An earlier match is reused only while the recorded settings equal those it was made with.
    // The flag stops a second recording from starting inside a running one.
    if (m_isRecording || m_hostToolpaths.empty() ||
        (m_hostToolpaths.begin()->second.IsMatched() && m_matchedAt == GetRecordedSettings()) ||
        m_followedTool == nullptr)
        return;
    const misc::ValueScope recording(m_isRecording, true);
    const auto record = [&](ToolpathPosition position)
    {
        // Works on a copy, so that recording another position leaves the user's setting alone.
        vxToolpathGraphicIniParams settings = m_settings;
        settings.SetToolpathPosition(position);
        const RecordedTool recorded{m_followedTool->job, m_followedTool->operations};
        return std::move(RecordToolpaths(*m_simulation, {&recorded, 1}, settings).recordings.front());
    };
    const Recording tips = record(ToolpathPosition::ToolTip);
    // The tip is recorded in any case, the centre only when it is the chosen position; otherwise
    // Match gets null for it.
    const Graphic centres = GetToolpathPosition() == ToolpathPosition::ToolCenter
                                ? MakeToolpathGraphic(record(ToolpathPosition::ToolCenter))
                                : Graphic();
    m_hostToolpaths.begin()->second.Match(*MakeToolpathGraphic(tips), centres.Get(), FindPointsWithinMoves());
    // Set after Match, so that a recording that throws leaves the former value.
    m_matchedAt = GetRecordedSettings();
}

/// The same for what a host has drawn, whose points are others.
DrawnSituation vxToolpathCoreManager::GetHostSituation(const HostToolpath& toolpath, DrawnSituation situation) const
{
    situation.showsOwnGraphics = true;
    situation.pointCounts = {};
    if (!toolpath.IsMatched())
    {
        situation.current = {toolpath.GetShown()->GetOperationsVectorPtr()->size(), 0}; // nobody knows where
        return situation;
    }
    // Has to be kept before the next line replaces current with a place in the host's graphic,
    // whose operations may be numbered differently.
    const std::size_t operation = situation.current.operation;
    situation.current = toolpath.GetPlaceOfMove(situation.current);
    // From the start of this operation to the start of the next. With 4 operations in the
    // programme, operation 2 ends where 3 starts, while operation 3 ends past the last operation
    // of the host's graphic.
    situation.currentOperation = {toolpath.GetPlaceOfMove({operation, 0}),
                                  operation + 1 < m_programme->size()
                                      ? toolpath.GetPlaceOfMove({operation + 1, 0})
                                      : ToolpathPlace{toolpath.GetShown()->GetOperationsVectorPtr()->size(), 0}};
    return situation;
}

/// Of the line that begins where the move does.
misc::vxColor vxToolpathCoreManager::GetHostMoveColor(std::uint32_t move)
{
    // Matches on demand; the line after it needs at least one host toolpath.
    MatchHostToolpath();
    const HostToolpath& toolpath = m_hostToolpaths.begin()->second;
    if (!toolpath.IsMatched())
        return {};
    // Moves 0, 1 and 2 all become 1, and move 5 becomes 4; taking the maximum first keeps the
    // unsigned subtraction from wrapping at 0.
    const ToolpathPlace place = toolpath.GetPlaceOfMove(GetPlaceOfMove(*m_programme, std::max(move, 2U) - 1));
    return PointColors(m_settings).Get(toolpath.GetShown()->GetOperationByIndex(place.operation), place.point);
}

} // namespace tpgraphic
