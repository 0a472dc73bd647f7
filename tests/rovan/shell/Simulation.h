/*
 * Drives a whole vxRovanShell from test code. The constructor loads a sample machine, Load or
 * Place puts in the operations that MakeOperations builds from a SampleJob, and Run ticks until
 * the simulation is no longer running. What the shell reports on the way reaches the Listener,
 * which keeps it as words for Take and can react at once. Time comes from a counter that moves on
 * with each look at the clock, so results don't depend on the speed of the computer.
 */
#pragma once

#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/host/startup.h>
#include <rovan/operations/moves/vxRovanMoveNumbering.h>
#include <rovan/settings/vxRovanStartUpParams.h>
#include <rovan/shell/loading/vxRovanProcLoadMachineDefinition.h>
#include <rovan/shell/vxRovanShell.h>
#include <rovan/verification/StockCutting.h>

#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <misc/files/vxFileName.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/support/Files.h>

#include <functional>
#include <optional>
#include <ostream>
#include <stdexcept>
#include <string>
#include <vector>

namespace tests
{

/// Writes down in short words what handlers hear, and may do something about it.
class Listener final : public vxRovanPluginNotificationHandler
{
public:
    void OnChangedSimulationState(vxRovanSimulationStatus& status) override
    {
        // The number of the status is the index, so the words must stand in the order of the
        // enumerators, and a new status needs a word here.
        constexpr const char* Names[] = {"stopped", "paused", "running"};
        Hear(Names[static_cast<std::size_t>(status)]);
    }
    void OnLastSimulationStepCompleted() override { Hear("end"); }
    void OnProgramStop() override { Hear("stop"); }
    void OnChangedToolPathPosition() override { Hear("move"); }
    void OnChangedOperation() override { Hear("operation"); }
    void OnChangedTools() override { Hear("tools"); }
    void OnChangedHeads() override { Hear("heads"); }
    void OnChangedMachineDefinitionAxes() override { Hear("axes"); }
    void OnToolPathInvalidated() override { Hear("no job"); }
    void OnNewToolPathLoaded() override { Hear("job"); }
    void OnBeginRestart() override { Hear("restart"); }
    void OnRestart() override { Hear("restarted"); }
    void OnSimulationMetricsChanged() override { Hear("metrics"); }
    void OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& /*kind*/) override
    {
        Hear("limit of " + axis.ToAscii());
    }
    void OnCollisionEvent(const vxRovCollisionEvent& event) override { Hear("collision " + Write(event)); }
    void OnProximityEvent(const vxRovProximityEvent& event) override { Hear("near " + Write(event)); }
    void OnSimulationError(misc::vxException error) override
    {
        Hear("error: " + error.GetMessageWithHistory().ToAscii());
    }
    void OnWarningMessage(const misc::vxWarningMessage& warning) override
    {
        // Warnings of kind 0 are left out of the record.
        if (warning.kind != 0)
            Hear("warning " + std::to_string(warning.kind));
    }

    /// All since the last call, with commas between.
    std::string Take() { return std::exchange(m_heard, {}); }

    /// Is called within each notification, with its words.
    std::function<void(const std::string&)> react;

private:
    // Collisions and near misses share this base, so both read alike: the two identifiers with a
    // slash between, in the order of the event.
    static std::string Write(const vxRovObjectInterferenceEvent& event)
    {
        return event.GetFirstObjectId().ToAscii() + "/" + event.GetSecondObjectId().ToAscii();
    }

    void Hear(const std::string& words)
    {
        // The words are added before react is called. A reaction that calls Take therefore gets
        // them too, and notifications that it sets off itself are written after them. Those call
        // react again, so a reaction has to end by itself.
        m_heard += (m_heard.empty() ? "" : ", ") + words;
        if (react)
            react(words);
    }

    std::string m_heard;
};

/// A small programme that a sample machine can do: where its axes go, move by move. Nothing touches anything.
struct SampleJob
{
    using Moves = std::vector<std::vector<float>>;
    // GoogleTest prints values through this operator, so a failure shows the name of the machine
    // instead of raw bytes.
    friend std::ostream& operator<<(std::ostream& out, const SampleJob& job) { return out << job.machine; }

    // Also decides on the tool: "wireedm" gets a wire, any other name an end mill.
    const char* machine;
    // Gives the order of the values in each move, so every move needs as many values as there are
    // names here.
    std::vector<misc::vxstring> axes;
    std::vector<Moves> operations;
};

// The columns follow the axes of the same entry: trunnion5 has A before C, gantry5 has C before A.
// Each second operation starts near the end of the first with the tool drawn back or set upright,
// as mill3 goes from {50, 40, -50} to {50, 40, 0}.
inline const SampleJob sampleJobs[] = {
    {"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {50, 0, -50}, {50, 40, -50}}, {{50, 40, 0}, {-50, 40, 0}}}},
    {"trunnion5",
     {u"X", u"Y", u"Z", u"A", u"C"},
     {{{0, 0, 0, 0, 0}, {50, 0, -50, -30, 45}, {50, 20, -50, -30, 90}}, {{50, 20, 0, 0, 90}, {0, 0, 0, 0, 0}}}},
    {"gantry5",
     {u"X", u"Y", u"Z", u"C", u"A"},
     {{{0, 0, 0, 0, 0}, {500, 0, -100, 45, 30}, {500, 200, -100, 90, 30}}, {{500, 200, 0, 0, 0}, {0, 0, 0, 0, 0}}}},
    {"millturn", {u"X", u"Z", u"C1"}, {{{0, 300, 0}, {-50, 200, 90}, {-50, 100, 180}}, {{0, 300, 180}, {0, 300, 0}}}},
    {"wireedm",
     {u"X", u"Y", u"U", u"V"},
     {{{-120, 0, 0, 0}, {-120, 20, 10, 0}, {-120, 40, 10, 10}}, {{-120, 40, 0, 0}, {-120, 0, 0, 0}}}},
};

/// Each operation has a number from 10 on in steps of 10, and the same tool. Each move takes a second.
inline vxRovanOperationsProgramme::Operations MakeOperations(const SampleJob& job)
{
    // The string_view makes this a comparison of characters; two plain char pointers would be
    // compared as addresses.
    const bool cutsWithWire = job.machine == std::string_view("wireedm");
    // Made once and shared by all operations. Both branches are converted to the pointer to the
    // base class, as pointers to two different tool classes have no type in common.
    const misc::vxAutoPointer<cadcam::vxTool> tool =
        cutsWithWire ? misc::vxAutoPointer<cadcam::vxTool>(
                           misc::MakeAutoPointer<cadcam::vxWireTool>(0.25, 180, measures::vxUnitsFactory::Metric, true))
                     : misc::vxAutoPointer<cadcam::vxTool>(misc::MakeAutoPointer<cadcam::vxEndMill>());
    vxRovanOperationsProgramme::Operations operations;
    for (const SampleJob::Moves& moves : job.operations)
    {
        const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
        for (const std::vector<float>& values : moves)
        {
            vxEnrichedPostedMove move(values.size());
            for (std::size_t axis = 0; axis < values.size(); ++axis)
                move.SetAxisValue(axis, values[axis]);
            // The toolpath is still empty when its first move is made, so that one takes no time.
            // The three moves of the first operation of mill3 last 2 seconds, and the two of its
            // second last 1.
            move.SetTime(toolpath->empty() ? 0.0F : 1.0F);
            move.SetSpindleSpeed(1000);
            toolpath->push_back(move);
        }
        // Worked out before the operation is added: a size of 0 gives 10, a size of 1 gives 20.
        const auto number = static_cast<std::int32_t>(operations.size() + 1) * 10;
        operations.emplace_back(misc::vxstring(),
                                job.axes,
                                vxRovanCADCAMInputOperation::Tools{cadcam::vxEnrichedTool(tool, u"tool", 1)},
                                vxRovanCADCAMInputOperation::Transforms{},
                                toolpath,
                                u"Test",
                                number);
    }
    return operations;
}

/// Nothing looks for collisions.
inline vxRovanStartUpParams WithoutChecks()
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(false);
    return params;
}

/// A simulation without a window, with a sample machine and a listener. Its way back is as direct as can be: whatever
/// it asks for is done. A millisecond passes with each look at its clock, however busy the computer is.
class Simulation final : private vxRovanFacadeLink
{
public:
    // The shell gets *this as its link while the members are still being built. The checks are off
    // unless the caller passes parameters of its own.
    explicit Simulation(const std::string& machine, const vxRovanStartUpParams& params = WithoutChecks())
        : shell(*this, params.GetCollisionDetectionParameters(), params.IsProximityDetectionEnabled(),
                GetSafetyDistances(params), params.GetResourceFileName(), MakeEngine(params))
    {
        shell.GetNotificationDispatcher().AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
        shell.AttachGUI(nullptr, nullptr, nullptr);
        // The lambda holds this, so the object has to stay where it is. The first look gives 1 ms
        // after the clock's epoch, the tenth 10 ms.
        shell.GetMeasures().SetClock([this] { return now += std::chrono::milliseconds(1); });
        // Parameters that ask for the control don't suffice here; it is also switched on by hand,
        // before the machine comes in.
        if (params.IsCollControlEnabled())
            shell.GetCollisionControl().SetCollisionControlEnabled(true);
        // For "mill3" this ends in mill3/mill3.xml: folder and file have the same name as the
        // machine.
        const auto file = DataFile("../samples/machines/" + machine + "/" + machine + ".xml");
        vxIMachineStream stream(misc::vxFileName(file.string(), false).GetFullPath());
        vxRovanProcLoadMachineDefinition loading(stream);
        shell.LoadMachineDefinition(loading);
        // Throws away what was heard while the machine was loaded, so that a test starts with an
        // empty record.
        listener.Take();
    }

    /// As a host does it.
    void Load(const vxRovanOperationsProgramme::Operations& operations)
    {
        // The order matters: the old tool path is declared invalid first, then the operations are
        // loaded under the guard, and the news of the new one goes out last. The inner braces end
        // the guard before that broadcast.
        shell.GetNotificationDispatcher().NotifyToolPathInvalidated();
        {
            const vxRovanCollisionUpdateGuard guard(shell.GetCollisionControl(), true);
            shell.LoadOperations(operations, measures::vxUnitsFactory::Metric, {}, nullptr);
        }
        shell.BroadcastToolPathLoadedSignal(nullptr);
    }
    void Load(const SampleJob& job) { Load(MakeOperations(job)); }

    /// Puts the operations in place without all else that loading does, and stands at the first move.
    void Place(const SampleJob& job)
    {
        shell.UnloadSimulation();
        // The shell hands out its programme as const, and the operations are built right in that
        // list.
        auto& list = const_cast<opCollection::vxRovanOperationListImpl&>(*shell.GetProgramme());
        // Stands outside the loop, so that one numbering serves all operations and carries its
        // state from one to the next.
        opCollection::vxRovanMoveNumbering numbering;
        for (const vxRovanCADCAMInputOperation& input : MakeOperations(job))
        {
            opCollection::vxRovanCoreOperation& operation = list.AppendOperation();
            opCollection::AxisNames::List names;
            for (const misc::vxstring& name : input.GetAxisNames())
                names.push_back(misc::MakeAutoPointer<misc::vxstring>(name));
            // Both lists get the same names, as the sample jobs already use the names of the
            // machine's axes.
            operation.axisNames = operation.inputAxisNames = opCollection::AxisNames(names);
            operation.number = static_cast<std::uint32_t>(input.GetNumber());
            // Taking the front is enough, since MakeOperations gives each operation exactly one
            // tool.
            operation.tools.emplace_back(input.GetTools().front());
            operation.moves = numbering.CreateMoves(*input.GetEnrichedPostedTP(), false);
        }
        // Comes after the last operation is appended and before the position is taken from the
        // list.
        list.Build();
        // The cast to the base assigns only the operation and the move; whatever else the position
        // holds stays as it is. The job needs at least one operation.
        static_cast<opCollection::MovePlace&>(shell.GetPosition()) = {list.GetOperationAt(0),
                                                                      list.GetOperationAt(0)->moves.begin()};
    }

    /// Ticks as the timer does, until the simulation stops or pauses.
    /// @returns how many ticks it took
    /// @throws std::runtime_error when it doesn't end, unless there is a limit
    int Run(std::optional<int> limit = {})
    {
        // With true, the run also pauses at program stops, which ends the loop below just as a
        // stop does.
        shell.RunSimulation(true);
        int count = 0;
        // An empty optional is unequal to every number, so without a limit only the status ends
        // the loop. With a limit of 0 there is no tick at all.
        while (shell.GetSimulationStatus() == vxRovanSimulationStatus::Running && count != limit)
        {
            // Only a run without a limit can throw, after a million ticks. Run(5) returns after at
            // most 5, and the simulation may then still be running.
            if (!limit && count == 1'000'000)
                throw std::runtime_error("The run doesn't end");
            shell.Tick();
            ++count;
        }
        return count;
    }

    [[nodiscard]] double GetAxisValue(const misc::vxstring& name)
    {
        return shell.GetKinematicsProcessor().GetAxisValue(name);
    }
    /// Of the current move; 0 when there is none.
    [[nodiscard]] std::uint32_t GetNciNr()
    {
        const auto& move = shell.GetPosition().move;
        // At the end there is no move to look at, so this has to be asked before the iterator is
        // dereferenced.
        return move.IsEnd() ? 0 : move->GetNciNr();
    }

    // Starts at the clock's epoch. A test can set it forward to let time pass between two ticks.
    StepMeasures::Clock::time_point now;
    ApplicationLog log;
    Listener listener;
    // Declared last, so it is built after the listener and the clock's counter and destroyed
    // before them, while it can still call both.
    vxRovanShell shell;

private:
    // The base is private, so these calls are for the shell, which holds the link. They act within
    // the call that asks, possibly in the middle of a tick, and Run sees the new status when it
    // next checks its loop.
    void PauseSimulation() override { shell.GetSimulationController()->Pause(); }
    void RunSimulation(bool pausesAtProgramStops) override { shell.RunSimulation(pausesAtProgramStops); }
    void StopSimulation(bool rewinds) override { shell.GetSimulationController()->Stop(rewinds); }
};

} // namespace tests
