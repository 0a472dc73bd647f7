/*
 * Plays the programme and notes, move by move, where the tools asked for are and what kind of move
 * they make. RecordToolpaths lays out empty recordings and walks through the operations within a
 * detour of the simulation. RecordOperation makes an operation current and builds a Recorder for
 * each tool asked for in it, which places the tool, workpiece and rotary axes and appends to lists
 * that run in step. Failures are gathered in one Attempts object, so what could be recorded is
 * kept.
 */
#include <rovan/toolpath/recording/recordtoolpaths.h>

#include <rovan/machine/query/names.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/operations/tooljobs/associations.h>
#include <rovan/toolpath/recording/FollowedObject.h>
#include <rovan/toolpath/recording/ToolMoves.h>
#include <rovan/toolpath/recording/toolradius.h>

#include <misc/core/Attempts.h>
#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace tpgraphic
{
namespace
{

using Operation = opCollection::vxRovanCoreOperation;
using Move = opCollection::vxRovanCoreMove;
using Point = RecordedOperation::Point;
using Matrix = FollowedObject::Matrix;
using ToolJob = vxRovanOperationDefines::ToolJob;

/// The operation's own job for the same tool and the same place: what is mounted there may have another name.
const ToolJob& FindJob(const ToolJob& job, const Operation& operation)
{
    const auto isSame = [&](const ToolJob& own) { return vxRovanToolAssociation::IsSameToolAssociation(own, job); };
    const auto own = std::ranges::find_if(operation.toolJobs, isSame);
    // The result refers either to the operation's own job or to the one passed in, so it lasts no
    // longer than these.
    return own != operation.toolJobs.end() ? *own : job;
}

/// How a tool is drawn.
struct Pointer
{
    // With a radius of 5, a toolpath at the centre starts 5 above the tip and the tool ends at 10;
    // a toolpath at the tip has 0 and 5. With a fixed length of 10 instead, the ends are 15 and
    // 10. A tool without a radius takes the fixed length, and is unusable when the centre is
    // wanted.
    Pointer(const rovan::mkdHeldTool& holder, const vxToolpathGraphicIniParams& settings)
    {
        const float radius = FindToolRadius(holder).value_or(0);
        const bool isAtCentre = settings.GetToolpathPosition() == ToolpathSettings::ToolpathPosition::ToolCenter;
        const bool hasRadius = std::abs(radius) > SmallestRadius;
        start = isAtCentre ? radius : 0;
        end = start + (settings.GetToolAxisByRadius() && hasRadius ? radius : settings.GetToolAxisLength());
        isUsable = !isAtCentre || hasRadius;
    }

    static constexpr float SmallestRadius = 1e-6F;

    float start; ///< above the tip, where the toolpath runs
    float end;
    bool isUsable;
};

const rovan::mkdHeldTool& GetHolder(const rovan::vxMachineKinematicsProcessor& machine, const ToolJob& job)
{
    return *rovan::vxRovanMachDef::GetObject<const rovan::mkdHeldTool>(job.toolName, machine.GetObjectMap());
}

/// Records what a tool does in an operation, for which the machine is equipped.
class Recorder
{
public:
    // The operation must be current already, as the tool is looked up in the machine here. The job
    // must outlive the recorder, which keeps a reference to its tool name.
    Recorder(SteppedSimulation& simulation, Operation& operation, const ToolJob& job,
             const vxToolpathGraphicIniParams& settings)
        : m_machine(simulation.GetKinematicsProcessor()),
          m_operation(operation),
          m_toolName(job.toolName),
          m_axisNames(opCollection::vxRovanOperationAxisCache::GetAxisNames(operation)),
          m_tool(m_machine, job.toolName),
          m_pointer(GetHolder(m_machine, job), settings),
          m_moves(job.toolName, simulation.GetMachineDefinition())
    {
        if (!job.objectName.empty() && !job.workpieceName.empty())
            m_workpiece.emplace(m_machine, job.workpieceName);
        if (const auto point = operation.toolPoints.find(job.toolName); point != operation.toolPoints.end())
            m_ledPoint = point->second;
        // A machine with a single rotary axis gets one pole here; HasPoles then says no, and
        // angles are left out for the whole operation.
        for (const std::uint32_t axis : {1U, 2U})
            if (const auto pole =
                    rovan::vxRovanMachDefHelper::GetRotationalAxis(simulation.GetMachineDefinition(), axis))
                m_poles.emplace_back(m_machine, pole->GetName());
    }

    [[nodiscard]] RecordedOperation Record()
    {
        RecordedOperation recorded;
        recorded.operation = &m_operation;
        recorded.isIncluded = true;
        recorded.toolNumber = GetToolNumber();
        Reserve(recorded);
        // Places everything once without axis values, so that a first move that has none can be
        // noted too.
        Place({}, {});
        for (const Move& move : m_operation.moves)
        {
            // A move without values still gets its entries below, equal to those of the move
            // before. So the index of a move is also that of its point.
            if (const std::span<const float> values = move.GetAxisValues(); !values.empty()) // else it stands still
                Place(m_axisNames, values);
            Add(recorded);
            // Must follow Add, since it takes the index of the move from the number of points.
            AddKind(m_moves.Find(move), recorded);
        }
        for (const Point& point : *recorded.points)
            recorded.extents.box.Extend(point);
        return recorded;
    }

    [[nodiscard]] bool IsUsable() const noexcept { return m_pointer.isUsable; }

private:
    [[nodiscard]] bool HasPoles() const noexcept { return m_poles.size() == 2; }

    // Falls back to the first tool when none has the name. RecordOperation passes over operations
    // without tools, so there is a first one.
    [[nodiscard]] std::uint32_t GetToolNumber() const
    {
        const auto& tools = m_operation.tools;
        const auto tool = std::ranges::find(tools, m_toolName, &vxRovanToolData::name);
        return tool != tools.end() ? tool->number : tools.front().number;
    }

    // Runs aren't reserved, for they grow with the changes of kind and not with the moves.
    void Reserve(RecordedOperation& recorded) const
    {
        const std::size_t count = m_operation.moves.size();
        recorded.points->reserve(count);
        recorded.toolEnds->reserve(count);
        recorded.toolAxes.reserve(count);
        if (HasPoles())
            recorded.poleAngles.reserve(count);
    }

    void Place(std::span<const misc::vxstring> axisNames, std::span<const float> values)
    {
        // A wire needs the machine itself to take the axis values and update its wires before the
        // tool is followed. The first call from Record has no names and skips this.
        if (m_machine.HasWireTool() && !axisNames.empty())
        {
            m_machine.ApplyAllAxesValues(axisNames, values, true);
            m_machine.UpdateWireTools();
        }
        m_tool.Move(axisNames, values);
        if (m_workpiece)
            m_workpiece->Move(axisNames, values);
        for (FollowedObject& pole : m_poles)
            pole.Move(axisNames, values);
    }

    struct ToolPlace
    {
        Point point; ///< of the toolpath
        Point toolEnd;
        Point axis;
    };

    /// A workpiece that has been pulled out of its stock doesn't take the toolpath along.
    [[nodiscard]] ToolPlace GetPlace() const
    {
        // Leads from the tool to the machine, and from there back into the workpiece, so a
        // toolpath stays on the part when the table moves.
        const Matrix place =
            m_workpiece ? Matrix::MultiplyAffine(m_workpiece->GetPlacement().GetInverse(), m_tool.GetTransform())
                        : m_tool.GetTransform();
        Point tip = m_ledPoint;
        tip.Transform(place);
        // The third column is the tool's own Z direction. With an unturned tool whose tip is at
        // (10, 0, 50), a start of 5 and an end of 15 give the points (10, 0, 55) and (10, 0, 65).
        const Point axis(place(0, 2), place(1, 2), place(2, 2));
        return {tip + m_pointer.start * axis, tip + m_pointer.end * axis, axis};
    }

    // Appends to all lists at once, to keep their indices in step; the angles are left out without
    // both poles.
    void Add(RecordedOperation& recorded) const
    {
        const ToolPlace place = GetPlace();
        recorded.points->push_back(place.point);
        recorded.toolEnds->push_back(place.toolEnd);
        recorded.toolAxes.push_back(place.axis);
        if (HasPoles())
            recorded.poleAngles.push_back(GetPoleAngle());
    }

    // The angle in degrees between the tool and the nearer of the two rotary axes, from 0 to 90.
    // Both directions are those in the machine, so the workpiece isn't taken into account as in
    // GetPlace.
    [[nodiscard]] float GetPoleAngle() const
    {
        const Matrix& place = m_tool.GetTransform();
        const Point axis(place(0, 2), place(1, 2), place(2, 2));
        float smallest = 90;
        for (const FollowedObject& pole : m_poles)
        {
            const Point direction = dynamic_cast<const rovan::mkdAxis&>(pole.Get()).GetTransformedDirection();
            // The absolute value makes opposite directions count as parallel: (0, 0, 1) and (0, 0,
            // -1) give 0, while (1, 0, 0) gives 90. Unlike an arc cosine, this stays exact near 0.
            const double angle = std::atan2(GetLength(Cross(axis, direction)), std::abs(Dot(axis, direction)));
            smallest = std::min(smallest, static_cast<float>(angle * misc::DegreesPerRadian));
        }
        return smallest;
    }

    static void AddKind(const vxEnrichedPostedMove& move, RecordedOperation& recorded)
    {
        using Feed = rovan::vxToolpathGraphicOpKeeper<float>::FeedType;
        const RecordedOperation::Run run = {static_cast<std::uint32_t>(recorded.points->size() - 1),
                                            move.GetMoveType(),
                                            move.IsRapid() ? Feed::Rapid : Feed::Feed};
        // A run lasts until the type or the feed changes: rapid, rapid, feed, feed, rapid of one
        // type gives runs that begin at 0, 2 and 4.
        if (recorded.runs.empty() || recorded.runs.back().type != run.type || recorded.runs.back().feed != run.feed)
            recorded.runs.push_back(run);
        // Counts for moves that begin no run as well, since the feed rate may change within one.
        recorded.extents.Extend(move.GetFeedRate());
    }

    rovan::vxMachineKinematicsProcessor& m_machine;
    Operation& m_operation;
    const misc::vxstring& m_toolName;
    const std::vector<misc::vxstring> m_axisNames;
    FollowedObject m_tool;
    const Pointer m_pointer;
    std::optional<FollowedObject> m_workpiece; ///< else places are those in the machine
    Point m_ledPoint;                          ///< as seen from the tool
    std::vector<FollowedObject> m_poles;       ///< the first rotary axes
    ToolMoves m_moves;
};

/// For all tools that work in it.
void RecordOperation(SteppedSimulation& simulation, Operation& operation, std::span<const RecordedTool> tools,
                     const vxToolpathGraphicIniParams& settings, std::vector<Recording>& recordings,
                     misc::Attempts& attempts)
{
    const auto isAsked = [&](const RecordedTool& tool)
    {
        return !tool.job.toolName.empty() &&
               std::ranges::find(tool.operations, operation.index) != tool.operations.end();
    };
    // Spares the simulation from equipping itself for an operation that nobody asked about.
    if (operation.tools.empty() || std::ranges::none_of(tools, isAsked))
        return;
    // Has to come before the recorders, which find their tools in the machine as it is now.
    simulation.GetWalk().SetCurrentOperation(operation, false);
    for (std::size_t i = 0; i < tools.size(); ++i)
        if (isAsked(tools[i]))
            attempts.Try(
                [&]
                {
                    Recorder recorder(simulation, operation, FindJob(tools[i].job, operation), settings);
                    // Assigned once the record is complete, so a failure halfway leaves the empty
                    // entry in place. The other tools have attempts of their own.
                    recordings[i].operations[operation.index] = recorder.Record();
                    // One operation with a usable tool is enough for the whole recording.
                    recordings[i].isUsable = recordings[i].isUsable || recorder.IsUsable();
                });
}

// Has an entry for each operation in the order of the programme, which lets RecordOperation use
// the operation's index as a subscript.
Recording MakeEmptyRecording(const SteppedSimulation& simulation)
{
    Recording recording;
    recording.units = simulation.GetMachineDefinition().GetUnits();
    for (const auto& operation : simulation.GetProgramme()->GetOperations())
        recording.operations.emplace_back().operation = operation.get();
    return recording;
}

} // namespace

ToolpathRecordings RecordToolpaths(SteppedSimulation& simulation, std::span<const RecordedTool> tools,
                                   const vxToolpathGraphicIniParams& settings)
{
    const auto programme = simulation.GetProgramme();
    std::vector<Recording> recordings;
    for (std::size_t i = 0; i < tools.size(); ++i)
        recordings.push_back(MakeEmptyRecording(simulation));
    // Nothing to visit, so the simulation isn't moved; the recordings still have their empty
    // entries.
    if (tools.empty() || programme->GetOperations().empty())
        return {std::move(recordings), nullptr};
    misc::Attempts attempts;
    simulation.GetWalk().MakeDetour(
        [&]
        {
            // Tried apart from the operations, so these are visited even if the start can't be
            // reached.
            attempts.Try([&] { simulation.GetWalk().GoToStart(); });
            // This outer attempt catches what fails before the tools have their turn, such as
            // making the operation current.
            for (const auto& operation : programme->GetOperations())
                attempts.Try([&] { RecordOperation(simulation, *operation, tools, settings, recordings, attempts); });
        });
    return {std::move(recordings), attempts.GetFailure()};
}

} // namespace tpgraphic
