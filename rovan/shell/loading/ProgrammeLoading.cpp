/*
 * Takes a job onto the machine and off it again, and keeps a failed load from leaving half a
 * programme behind. Loads of a job or of another stream run inside Load: PrepareForLoading unloads
 * and sets the units, TakeProgramme or TakeStreams collects the operations, Build puts them in
 * place, and EndNCLoad makes them ready through MakeReady. They share m_core.programme, which
 * handlers may replace whenever they are told of something. The code therefore keeps a pointer of
 * its own and compares it afterwards. BroadcastToolPathLoadedSignal belongs after a load, when the
 * programme stands at its start.
 */
#include <rovan/shell/loading/ProgrammeLoading.h>

#include <rovan/clif/findrtcpcommand.h>
#include <rovan/errors/currenterror.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/machine/query/scaletounits.h>
#include <rovan/machine/scripts/ScriptWatch.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/errortext.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/multistream/merge/vxRovanMultiStreamOperationBuilder.h>
#include <rovan/notify/vxPluginNotificationPreservingProgressHandlerDecorator.h>
#include <rovan/operations/machinestate/axisstate.h>
#include <rovan/shell/loading/SpindleAssignment.h>
#include <rovan/shell/loading/buildprogramme.h>
#include <rovan/shell/loading/initializationblocks.h>
#include <rovan/shell/loading/snapshot.h>
#include <rovan/shell/loading/streams.h>
#include <rovan/shell/loading/takeoverpart.h>
#include <rovan/shell/motion/applystart.h>
#include <rovan/toolpath/ShownToolpaths.h>
#include <rovan/toolpath/toolpathobjects.h>
#include <rovan/verification/StockCutting.h>

#include <misc/core/Attempts.h>
#include <misc/core/statederrors.h>
#include <misc/messages/codes.h>

#include <algorithm>

namespace shell
{

using Decorator = rovan::vxPluginNotificationPreservingProgressHandlerDecorator;

namespace
{

/// For what must not hide an error that passes.
template <class Work>
void LogErrors(const Work& work)
{
    try
    {
        work();
    }
    catch (...)
    {
        rovan::WriteToLog(u"After a failed load: " + exceptions::GetCurrentError().GetMessageWithHistory());
    }
}

void AnnounceEnd(vxIProgressDialogHandler& progress)
{
    constexpr std::uint32_t Styles = 15;
    constexpr std::uint32_t Caption = 185;
    constexpr std::uint32_t Preparing = 186;
    progress.Reset();
    progress.AddStyles(Styles);
    progress.Show();
    progress.SetCaption(rovan::Messages::GetMsg(u"vxRovan", Caption));
    progress.SetInfo(rovan::Messages::GetMsg(u"vxRovan", Preparing));
}

misc::vxstring Enumerate(const std::set<misc::vxstring>& names)
{
    // The names A and B become "A", "B" with their quotation marks. The set gives them sorted and
    // once each, and an empty set gives an empty text.
    misc::vxstring text;
    for (const misc::vxstring& name : names)
        text += (text.empty() ? u"\"" : u", \"") + name + u"\"";
    return text;
}

/// Hosts supply the parts of a job in its units, whatever their meshes say. A stock that is too small is never touched.
void WarnOfMeshesInOtherUnits(const Core& core, const JobMaterial& job, Programme& programme)
{
    constexpr auto Text = u"Some meshes of the job have other units than its moves, but their numbers are taken as "
                          u"they are. If the units are right, these parts are 25.4 times too ";
    std::erase_if(programme.loadWarnings, // of a saved job, or of the parts before
                  [&](const misc::vxstring& warning) { return warning.View().starts_with(Text); });
    // The units that the machine shows now, which PrepareForLoading has set to those of the job
    // where the job states any.
    const auto units = core.machine.GetUnits();
    std::set<misc::vxstring> parts = job.FindPartsOfOtherUnits();
    // Meshes that operations bring along count as parts of the job, too. One that is null or has
    // no triangles has no size that could be wrong.
    for (const auto& operation : programme.operations->GetOperations())
        for (const auto& [name, mesh] : operation->meshReplacements)
            if (mesh && mesh->GetNumberOfTriangles() > 0 && mesh->GetUnits() != units)
                parts.insert(name);
    if (parts.empty())
        return;
    // An edge of 25.4 mm that is read in an inch job becomes 25.4 inches, 25.4 times too large. An
    // edge of 1 inch that is read in a metric job becomes 1 mm, 25.4 times too small.
    const bool isInInches = units == measures::vxUnitsFactory::Inch;
    programme.loadWarnings.push_back(Text + misc::vxstring(isInInches ? u"large: " : u"small: ") + Enumerate(parts) +
                                     u".");
}

/// Hosts supply the parts of a job in its units. Whether the machine's file has such parts, nobody can tell.
void WarnOfKeptNumbers(const Core& core, Programme& programme)
{
    constexpr auto Text = u"The machine's file is in other units than the job, but its workpieces, stocks and fixtures "
                          u"keep their numbers. If they were made for the machine, these are now 25.4 times too ";
    std::erase_if(programme.loadWarnings, // of a saved job, or of the parts before
                  [&](const misc::vxstring& warning) { return warning.View().starts_with(Text); });
    if (!core.machine.GetMachineGeometriesFolderPath().empty())
        return; // the host has made them
    const rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    std::set<misc::vxstring> parts = rovan::vxRovanMachDefHelper::FindPartsWithKeptNumbers(machine);
    // An operation that replaces the mesh of a part brings numbers of its own, so what the
    // machine's file says about that part no longer matters.
    for (const auto& operation : programme.operations->GetOperations())
        for (const auto& [name, mesh] : operation->meshReplacements)
            parts.erase(name);
    if (parts.empty())
        return;
    // The units are those after the change for the job. A length of 50 from a metric file that now
    // counts as 50 inches is too large, and the other way round too small.
    const bool isInInches = machine.GetUnits() == measures::vxUnitsFactory::Inch;
    programme.loadWarnings.push_back(Text + misc::vxstring(isInInches ? u"large: " : u"small: ") + Enumerate(parts) +
                                     u".");
}

} // namespace

void ProgrammeLoading::LoadOperations(const Operations& operations, Units units, const ToolpathGraphic& graphic,
                                      vxIProgressDialogHandler* progress)
{
    // Lives until Load is done, as the steps below keep its address. They get a pointer that isn't
    // null even when the caller has no handler.
    Decorator told(m_core.dispatcher, progress);
    Load(
        [&]
        {
            // The units are given here in every case, so the machine changes to them and isn't put
            // back to its own.
            PrepareForLoading(misc::MakeAutoPointer<Units>(units));
            Build(std::make_shared<Programme>(&m_rooms.metrics), operations, false, &told);
            EndNCLoad(graphic, &told);
        });
}

void ProgrammeLoading::LoadOperationsProgramme(const vxRovanOperationsProgramme& programme,
                                               vxIProgressDialogHandler* progress, const ToolpathGraphic& graphic,
                                               bool consumesInput)
{
    Decorator told(m_core.dispatcher, progress);
    Load(
        [&]
        {
            // A programme without units leaves the machine in its own units. This has to come
            // before the operations are built, since Build takes the machine's units as those of
            // the moves.
            PrepareForLoading(programme.GetUnits());
            TakeProgramme(programme, consumesInput, &told);
            EndNCLoad(graphic, &told);
        });
}

void ProgrammeLoading::LoadSimulation(const vxRovanSimulation& simulation, vxIProgressDialogHandler* progress,
                                      bool consumesInput)
{
    constexpr std::uint32_t Caption = 171;
    constexpr std::uint32_t Style = 1;
    Decorator told(m_core.dispatcher, progress);
    told.AddStyles(Style);
    told.SetCaption(rovan::Messages::GetMsg(u"vxRovan", Caption));
    told.SetStepCount(2);
    told.SetPos(0);
    Load(
        [&]
        {
            PrepareForLoading(simulation.GetOperationsProgramme().GetUnits());
            TakeProgramme(simulation.GetOperationsProgramme(), consumesInput, &told);
            // Comes after the programme is in place, because PrepareForLoading, and Build in some
            // cases, call UnloadSimulation, which makes the job forget. EndNCLoad then finds both
            // the operations and the parts.
            m_rooms.material.job.LoadMaterial(
                {simulation.GetWorkpieces(), simulation.GetStocks(), simulation.GetFixtures()}, &told);
            EndNCLoad(simulation.GetToolpathGraphic(), &told);
        });
}

void ProgrammeLoading::ChangeSelectedStream(std::int32_t stream)
{
    // A pointer of its own, since PrepareForLoading replaces the programme that holds the input,
    // and the streams are built from it afterwards.
    const Input input = m_core.programme->input;
    // Checked before Load begins, so that a call without streams leaves the loaded programme as it
    // is.
    if (!input)
        misc::ThrowNullAccess();
    Load(
        [&]
        {
            PrepareForLoading(input->GetUnits());
            // TakeStreams goes back to 0 when the input has no such stream.
            m_selectedStream = stream;
            TakeStreams(input, nullptr);
            EndNCLoad({}, nullptr);
        });
}

// Doesn't go through Load, so parts that don't fit don't cost the user the programme. EndNCLoad
// runs a second time for a programme that is already marked as loaded, and so doesn't give it to
// the equipment again.
void ProgrammeLoading::UpdateCuttingMaterial(const JobMaterial::Meshes& meshes, vxIProgressDialogHandler* progress)
{
    misc::Attempts attempts; // the operation shows its parts as they turn, also when others don't fit
    attempts.Try([&] { m_rooms.material.job.LoadMaterial(meshes, progress); });
    attempts.Try([&] { EndNCLoad({}, progress); });
    attempts.Finish();
}

void ProgrammeLoading::Load(const std::function<void()>& load)
{
    // Each step is guarded by itself, so that one that fails neither keeps the next from running
    // nor takes the place of the error that is on its way. The job goes before the units change,
    // as in PrepareForLoading.
    const auto cleanUp = [&]
    {
        LogErrors([&] { UnloadSimulation(); });
        LogErrors([&] { m_machineLoading.RestoreUnits(); });
        // Comes after unloading, which still asks whether the material is to be kept. The wish
        // doesn't outlast a failed load.
        if (m_rooms.material.job.KeepsMaterial())
            LogErrors([&] { m_rooms.material.job.SetKeepMaterialOnLoad(false); });
    };
    try
    {
        misc::WithStatedErrors(load);
    }
    catch (misc::vxException& error)
    {
        cleanUp();
        // The general text goes in front and the cause stays behind it. The error is caught by
        // reference and thrown on as it is, so callers still see its own type.
        error.SetMessage(rovan::GetErrorText(*rovan::Messages::GetInstance(), codes::SimulationObjectLoadingError) +
                         u" " + error.GetMessage());
        throw;
    }
    catch (...)
    {
        // Errors of other types need the same cleaning up, but pass with their message unchanged.
        cleanUp();
        throw;
    }
}

void ProgrammeLoading::PrepareForLoading(const vxRovanOperationsProgramme::Units& units)
{
    // The old job goes first, so that the units change on a machine without one.
    UnloadSimulation();
    if (units)
        m_machineLoading.ChangeDisplayUnits(*units);
    else
        m_machineLoading.RestoreUnits();
}

// Chooses between a job with streams and a plain one, and both ways end in Build. With streams,
// consumesInput has no effect: the input is kept, because ChangeSelectedStream builds from it
// again.
void ProgrammeLoading::TakeProgramme(const vxRovanOperationsProgramme& programme, bool consumesInput,
                                     vxIProgressDialogHandler* progress)
{
    if (CountStreams(programme) != 0)
    {
        TakeStreams(KeepInput(programme), progress);
        return;
    }
    rovan::WriteToLog(u"vxRovanShell::Is NOT multi stream operation");
    m_streamsCount = 0;
    // A choice of stream 2 from an earlier job becomes 0, while -1 stays -1. Both stand for all
    // together.
    m_selectedStream = std::min(m_selectedStream, 0);
    // A copy of the list, since AddCommonParts gets it to change and the caller's programme is
    // const.
    Operations operations = programme.GetOperations();
    const std::shared_ptr<Programme> next = MakeProgramme(programme);
    next->commonToolCounts = AddCommonParts(programme, operations);
    Build(next, operations, consumesInput, progress);
}

void ProgrammeLoading::TakeStreams(const Input& input, vxIProgressDialogHandler* progress)
{
    rovan::WriteToLog(u"vxRovanShell::Is multi stream operation");
    // Counted anew for each input, as ChangeSelectedStream comes through here as well.
    m_streamsCount = CountStreams(*input);
    // The choice may stem from an earlier job with more streams. With 3 chosen and an input that
    // doesn't have it, all streams are shown together.
    if (!HasStream(*input, m_selectedStream))
        m_selectedStream = 0;
    const std::shared_ptr<Programme> next = MakeProgramme(*input);
    // Has to be set before BuildStreams, which reads the streams from the programme's input. It
    // also lets ChangeSelectedStream and IsStreamValid work later.
    next->input = input;
    Operations operations = BuildStreams(*next, progress);
    const SpindleAssignment spindles(*m_core.machine.GetMachineDefinition());
    // Goes through the operations of the input and not the built ones, so that the warnings give
    // the operation numbers that the host knows.
    for (const vxRovanCADCAMInputOperation& operation : input->GetOperations())
        std::ranges::move(spindles.DescribeUnknownNames(operation), std::back_inserter(next->loadWarnings));
    next->commonToolCounts = AddCommonParts(*input, operations);
    // Whether a part is still clamped from the job before matters only where its material is kept.
    // Otherwise the record is emptied, so that nothing of the old job reaches this one. It happens
    // before Build, which takes the operations as they are then.
    if (m_core.HasTfAxis())
    {
        MountingRecord& left = m_rooms.material.clamping.GetMountingRecord();
        if (m_rooms.material.job.KeepsMaterial())
            TakeOverPart(left, operations);
        else
            left = {};
    }
    // Moves made by merging may be taken out while building. Those of a single stream must stay,
    // or the kept input would lack them at the next change of stream.
    const bool areOwnMoves = m_selectedStream == 0; // those of a single stream are the programme's
    Build(next, operations, areOwnMoves, progress);
}

/// Handlers hear of the work, and may load something else meanwhile. This job then takes the place of theirs, but it
/// can't be put on another machine than the one that it was built for.
void ProgrammeLoading::Build(const std::shared_ptr<Programme>& programme, const Operations& operations,
                             bool consumesInput, vxIProgressDialogHandler* progress)
{
    // Either an initialization block or a command in the midst of the moves can switch this on, so
    // both are looked at.
    const auto keepsToolPoint = [](const vxRovanCADCAMInputOperation& operation)
    {
        return FindRTCPCommand(operation.GetInitializationBlock()) != nullptr ||
               !operation.GetIndexedRTCPCommands().empty();
    };
    // Asked before the operations are built, while they still hold all their input; with
    // consumesInput, building takes moves out of them.
    const bool isCheckedOnTheWay = std::ranges::any_of(operations, keepsToolPoint);
    // The machine and units that the moves are built for, to be compared when the handlers have
    // had their say.
    const vxRovanMachineDefinitionHolder::Definition machine = m_core.machine.GetMachineDefinition();
    const Units units = machine->GetUnits();
    // Shares the scripts, so that they live through the building even if a handler makes the core
    // let go of its own.
    const std::shared_ptr<rovan::MachineScripts> scripts = m_core.scripts;
    {
        // The block ends the watch with the building. What follows isn't watched by it.
        const rovan::ScriptWatch stopsScripts(progress);
        BuildOperations(*programme,
                        operations,
                        {*machine, consumesInput, progress, m_core.settings.invalidTimeDataThreshold, scripts.get()});
    }
    // PrepareForLoading has left an empty programme, so one with operations has been loaded by a
    // handler meanwhile.
    if (!m_core.programme->operations->Empty())
        UnloadSimulation();
    // The same machine in other units can be brought back: when the moves were built in
    // millimetres and a handler has gone over to inches, it returns to millimetres here.
    if (m_core.machine.GetMachineDefinition() == machine && machine->GetUnits() != units)
        m_machineLoading.ChangeDisplayUnits(units);
    // Asks for both again, so it also catches units that haven't come back. The error leaves
    // through Load, which unloads what there is.
    if (m_core.machine.GetMachineDefinition() != machine || machine->GetUnits() != units)
        throw exceptions::vxRovanException(0, u"The machine was changed while its job was loaded.");
    // Must follow the unloading above, which calls CheckAsHostWants and would undo the mode again.
    if (isCheckedOnTheWay)
        CheckOnTheWay();
    PutInPlace(programme);
}

/// While rotary axes turn about the tip of the tool, the machine doesn't go straight from move to move, and the ends
/// say little. The dynamic mode follows it all the way as it is.
void ProgrammeLoading::CheckOnTheWay()
{
    vxRovanCollisionDetectionParameters parameters = m_rooms.collisions.GetCollisionDetectionParameters();
    if (parameters.GetMode() != vxRovanCollisionDetectionParameters::Discrete)
        return;
    // Remembered for CheckAsHostWants, which gives it back when the programme is unloaded.
    m_hostMode = parameters.GetMode();
    parameters.SetMode(vxRovanCollisionDetectionParameters::Interpolated);
    m_rooms.collisions.SetCollisionDetectionParameters(parameters);
}

/// The next programme is checked as the host wants it, unless that has chosen something else meanwhile.
void ProgrammeLoading::CheckAsHostWants()
{
    vxRovanCollisionDetectionParameters parameters = m_rooms.collisions.GetCollisionDetectionParameters();
    // Read and emptied in one go, so that a second unloading changes nothing. If the host chose
    // Discrete and a load made it Interpolated, Discrete returns. If the host has gone over to
    // another mode since, that one stays.
    const auto mode = std::exchange(m_hostMode, std::nullopt);
    if (!mode || parameters.GetMode() != vxRovanCollisionDetectionParameters::Interpolated)
        return;
    parameters.SetMode(*mode);
    m_rooms.collisions.SetCollisionDetectionParameters(parameters);
}

// Carries over what jobs with and without streams have in common; the operations are still to
// come. The warnings may be those of a saved job, which is why the functions that warn of units
// remove their old ones first.
std::shared_ptr<Programme> ProgrammeLoading::MakeProgramme(const vxRovanOperationsProgramme& input) const
{
    auto programme = std::make_shared<Programme>(&m_rooms.metrics);
    programme->initialPosition = input.GetInitialPosition();
    programme->initializationBlock = input.GetInitializationBlock();
    programme->loadWarnings = input.GetWarningMessages();
    return programme;
}

/// Either all streams as one, or one of them while the axes of the others stand still.
ProgrammeLoading::Operations ProgrammeLoading::BuildStreams(Programme& programme, vxIProgressDialogHandler* progress)
{
    vxRovanMultiStreamOperationBuilder builder(*programme.input, m_core.machine.GetMachineDefinition(), progress);
    if (m_selectedStream == 0)
    {
        Operations operations = builder.BuildMultiStreamOperations();
        // Can be taken only after the operations are built, as the same builder makes both.
        programme.streamMoves = builder.TakeMultiplexedMovesDescriptors();
        return operations;
    }
    vxRovanMultiStreamOperationBuilder::AxisValues startValues;
    // Streams count from 1 outside and from 0 in the builder, so stream 2 is asked for as 1. The
    // operations are copied when this returns, before the builder goes.
    const auto& operations =
        builder.BuildOperationsFromStream(static_cast<std::uint64_t>(m_selectedStream) - 1, startValues);
    std::vector<misc::vxstring> names;
    Core::Move start;
    start.SetAxisCount(startValues.size());
    for (const auto& [name, value] : startValues)
    {
        // The number of names so far is the index of this axis: the first value goes to 0, and its
        // name follows to the same place. Names and values must stay in step, as PutMachineAt gets
        // them side by side.
        start.SetAxisValue(names.size(), static_cast<float>(value));
        names.push_back(name);
    }
    m_rooms.motion.PutMachineAt(names, start);
    return operations;
}

void ProgrammeLoading::EndNCLoad(const ToolpathGraphic& graphic, vxIProgressDialogHandler* progress)
{
    rovan::WriteToLog(u"vxRovanShell::EndNCLoad");
    {
        // Closes the dialog at the end of the block, also when MakeReady returns false or throws.
        // The view is told after that.
        const Scope dialog(
            [progress](bool /*isFailing*/)
            {
                if (progress != nullptr)
                    progress->Close();
            });
        if (progress != nullptr)
            AnnounceEnd(*progress);
        // Without a programme to show, the view isn't told of one.
        if (!MakeReady(graphic))
            return;
    }
    m_rooms.view.TakeProgramme();
    m_rooms.view.GetMoveListInformation().InvalidateColumns();
}

bool ProgrammeLoading::MakeReady(const ToolpathGraphic& graphic)
{
    // Comes before the check for an empty programme, so the machine's list is brought up to date
    // in that case, too.
    CollectMountPoints();
    m_core.hasAppliedHostMove = false;
    // Keeps the programme alive while handlers run, and shows by comparison whether it is still
    // the one in place.
    const std::shared_ptr<Programme> programme = m_core.programme;
    if (programme->operations->Empty())
        return false;

    // Left out when only the material has changed, since the equipment already has this programme.
    if (!programme->isLoaded)
        m_rooms.material.equipment.TakeProgramme();
    // The equipment may have told handlers, so the metrics are spared a programme that isn't the
    // one being made ready.
    if (programme == m_core.programme)
        m_rooms.metrics.TakeProgramme();
    if (programme != m_core.programme)
        return false; // a handler has unloaded it, or loaded another one
    if (m_core.toolpaths != nullptr)
        PlaceToolpaths();
    CarryOutInitializationBlock(*programme, m_rooms.material.job);
    // These warnings are only put down here. BroadcastToolPathLoadedSignal has them announced, so
    // they must be complete before that.
    WarnOfKeptNumbers(m_core, *programme);
    WarnOfMeshesInOtherUnits(m_core, m_rooms.material.job, *programme);
    if (m_core.toolpaths != nullptr)
        m_core.toolpaths->TakeProgramme();
    m_rooms.collisions.TakeProgramme();

    // Set before the first operation is made current, so that whoever is told of it finds the
    // programme loaded.
    programme->isLoaded = true;
    m_navigation.SetCurrentOperation(*programme->operations->GetOperationAt(0), true);
    if (programme != m_core.programme)
        return false;
    // Needs the current operation from above, since the start is worked out from its move.
    StandAtStart();
    m_rooms.metrics.PrepareRun();
    if (m_core.toolpaths != nullptr)
        m_core.toolpaths->SetHostGraphic(graphic);
    return true;
}

/// They are drawn where the parts are.
void ProgrammeLoading::PlaceToolpaths()
{
    // A toolpath may come without a parent; it is then added all the same, and nothing has to be
    // placed again.
    for (const auto& [toolpath, parent] : tpgraphic::AddToolpathObjects(*m_core.machine.GetMachineDefinition()))
    {
        m_core.processor.AddObject(toolpath, parent);
        if (parent)
            parent->SetTransform(parent->GetTransform()); // which places what it carries
    }
}

/// What is mounted there goes with the job.
void ProgrammeLoading::CollectMountPoints()
{
    rovan::vxRovanMachDef& machine = *m_core.machine.GetMachineDefinition();
    // Starts from what the machine already lists and adds each point once, in the order found.
    // With A in the list and mountings at A, B and B, the result is A and B.
    std::vector<misc::vxstring> names = machine.GetObjectsToClear();
    for (const auto& operation : m_core.programme->operations->GetOperations())
        for (const vxRovanOperationDefines::Mounting& mounting : operation->mountings)
            if (std::ranges::find(names, mounting.mountPoint) == names.end())
                names.push_back(mounting.mountPoint);
    machine.SetObjectsToClear(std::move(names));
}

/// Where a new programme stands, with all axes of the machine. Restarts come back there, too.
void ProgrammeLoading::StandAtStart()
{
    // Without a current move there is nowhere to stand, and the machine stays where it is.
    const Core::Move* const first = m_core.GetCurrentMove();
    if (first == nullptr)
        return;
    Programme::StartPosition& start = m_core.programme->start;
    // Worked out once for each programme. When EndNCLoad runs again for new material, the machine
    // returns to the same start, wherever it has moved since.
    if (start.axisNames.empty())
    {
        const rovan::AxisState state = rovan::GetAxisState(m_core.processor, m_core.GetCurrentOperation(), *first);
        Core::Move move = *first;
        // The first move may name fewer axes than the machine has. The copy keeps its other data
        // and gets a value for each axis of the state, in the order of the names stored with it.
        move.SetAxisCount(state.values.size());
        for (std::size_t axis = 0; axis < state.values.size(); ++axis)
            move.SetAxisValue(axis, state.values[axis]);
        start = {state.names, move};
    }
    ApplyStart(m_core, m_rooms.motion, start);
}

void ProgrammeLoading::BroadcastToolPathLoadedSignal(vxIProgressDialogHandler* progress)
{
    const std::shared_ptr<Programme> programme = m_core.programme;
    {
        rovan::StockCutting* const verification = m_core.verification;
        // The handler is put in while the lambda is made and the former one kept in before, which
        // goes back at the end of the block, even after an error. The caller's handler needn't
        // live longer than this call.
        const Scope borrowed(
            [verification,
             before = verification != nullptr ? verification->SetProgressHandler(progress) : nullptr](bool)
            {
                if (verification != nullptr)
                    verification->SetProgressHandler(before);
            });
        m_core.dispatcher.NotifyNewToolPathLoaded();
        // Each handler may load or unload something. Warnings and start position belong to the
        // programme that was announced, so both are skipped when another has taken its place.
        if (programme == m_core.programme)
            m_running.AnnounceLoadWarnings();
    }
    if (programme == m_core.programme)
        m_running.GoToProgrammeInitialPosition();
    if (programme != m_core.programme)
        return;
    m_rooms.view.ShowWork();
}

void ProgrammeLoading::PutInPlace(std::shared_ptr<Programme> programme)
{
    // Position and previous operation belong to the old programme and are dropped before the new
    // one comes.
    m_core.position = {};
    m_core.previousOperation = nullptr;
    m_core.hasAppliedHostMove = false;
    // Comes before the next two lines, which take the operations from the core; the parameter is
    // empty after this.
    m_core.programme = std::move(programme);
    m_core.operations = {m_core.programme, m_core.programme->operations.Get()};
    m_core.operationList = opCollection::vxRovanOperationList(m_core.programme->operations);
}

/// All is forgotten before handlers hear of anything, so it doesn't matter what they do or raise.
void ProgrammeLoading::UnloadSimulation()
{
    // The clock stops first, so that nothing goes on running while the parts are taken away.
    m_rooms.metrics.SetTicking(false);
    m_core.status = vxRovanSimulationStatus::Stopped;
    if (m_core.toolpaths != nullptr)
        m_core.toolpaths->Forget();
    m_rooms.collisions.Forget();
    Material& material = m_rooms.material;
    // Asks the job about the material before the job itself forgets.
    material.meshes.Forget(material.job.KeepsMaterial());
    material.pieces.Forget();
    material.clamping.Forget();
    material.job.Forget();
    material.equipment.Forget();
    m_rooms.toolPoint.Forget();
    // An empty programme and not null, so that code such as Build can ask for its operations
    // without checking.
    PutInPlace(std::make_shared<Programme>(&m_rooms.metrics));
    m_core.programme->hasValidTimes = false;
    m_rooms.metrics.Forget();
    m_rooms.motion.Forget();
    m_rooms.motion.ResetGeometryTransforms();
    m_rooms.view.Forget();
    // Gives the host's collision mode back if this programme had changed it.
    CheckAsHostWants();
    // Stays last: by now a handler that looks at the simulation finds an empty programme.
    material.equipment.RemoveMountedObjects();
}

bool ProgrammeLoading::IsStreamValid(std::int32_t stream) const
{
    // The input is set by TakeStreams, so a plain job has no valid stream, not even 0.
    const Input input = m_core.programme->input;
    return input && HasStream(*input, stream);
}

misc::vxAutoPointer<vxRovanSimulation> ProgrammeLoading::GetSimulationSnapshot() const
{
    return MakeSnapshot(m_core, m_rooms.material.job);
}

} // namespace shell
