#include <rovan/shell/loading/ProgrammeLoading.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/errortext.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/notify/vxPluginNotificationPreservingProgressHandlerDecorator.h>
#include <rovan/operations/moves/vxRovanMoveNumbering.h>
#include <rovan/operations/tooljobs/checktooljobs.h>
#include <rovan/shell/core/guards.h>
#include <rovan/shell/core/notbuilt.h>
#include <rovan/shell/loading/buildoperation.h>
#include <rovan/toolpath/ShownToolpaths.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <misc/core/numbertext.h>
#include <misc/messages/FillInserts.h>

#include <algorithm>

namespace shell
{

using Decorator = rovan::vxPluginNotificationPreservingProgressHandlerDecorator;

void ProgrammeLoading::LoadOperations(const Operations& operations, Units units, const ToolpathGraphic& graphic,
                                      vxIProgressDialogHandler* progress)
{
    Decorator told(m_core.dispatcher, progress);
    Load(
        [&]
        {
            PrepareForLoading(units);
            auto programme = std::make_shared<Programme>(&m_rooms.metrics);
            BuildOperations(*programme, operations, false, told);
            PutInPlace(std::move(programme));
            EndNCLoad(graphic, told);
        });
}

void ProgrammeLoading::Load(const std::function<void()>& load)
{
    const auto cleanUp = [this]
    {
        try
        {
            UnloadSimulation();
            m_machineLoading.RestoreUnits();
        }
        catch (const misc::vxException& error)
        {
            rovan::WriteToLog(u"After a failed load: " + error.GetMessageWithHistory());
        }
    };
    try
    {
        load();
    }
    catch (misc::vxException& error)
    {
        cleanUp();
        error.SetMessage(rovan::GetErrorText(*rovan::Messages::GetInstance(), codes::SimulationObjectLoadingError) +
                         u" " + error.GetMessage());
        throw;
    }
    catch (...)
    {
        cleanUp();
        throw;
    }
}

void ProgrammeLoading::PrepareForLoading(std::optional<Units> units)
{
    UnloadSimulation();
    if (units)
        m_machineLoading.ChangeDisplayUnits(*units);
    else
        m_machineLoading.RestoreUnits();
}

void ProgrammeLoading::BuildOperations(Programme& programme, Operations operations, bool consumesInput,
                                       vxIProgressDialogHandler& progress) const
{
    constexpr std::uint32_t LoadingOperations = 170;
    rovan::WriteToLog(u"vxRovanShell::UpdateInternalOperations");
    progress.Reset();
    progress.SetInfo(rovan::Messages::GetMsg(u"vxRovan", LoadingOperations));
    progress.SetStepCount(static_cast<std::uint32_t>(operations.size()));
    if (operations.empty())
        throw exceptions::vxRovanException(codes::NoOperationDefined, u"No operation is defined");
    std::ranges::for_each(operations, CheckOperation);
    vxRovanToolAssociation::CheckToolJobs(operations, *m_core.machine.GetMachineDefinition());

    opCollection::vxRovanMoveNumbering numbering(programme.streamMoves);
    for (const vxRovanCADCAMInputOperation& input : operations)
    {
        opCollection::vxRovanCoreOperation& operation = programme.operations->AppendOperation();
        CopyInput(input, !programme.streamMoves.empty(), operation);
        if (input.GetEnrichedPostedTP())
            operation.moves = numbering.CreateMoves(*input.GetEnrichedPostedTP(), consumesInput);
        progress.StepIt(1);
    }
    programme.operations->Build();
    CheckTimes(programme);
}

void ProgrammeLoading::CheckTimes(Programme& programme) const
{
    constexpr std::uint32_t MovesWithoutTimes = 265;
    const std::uint32_t moves = programme.operations->GetTotalMoveEntryCount();
    const std::uint32_t without = programme.operations->GetZeroTimeMoveCount();
    programme.hasValidTimes = moves > 1 && without == 0;
    if (moves <= 1 || without == 0)
        return;
    const double percentage = without * 100.0 / (moves - 1);
    if (m_core.settings.invalidTimeDataThreshold >= percentage)
        programme.loadWarnings.push_back(
            misc::FillInserts(rovan::Messages::GetMsg(u"vxRovan", MovesWithoutTimes), {misc::ToString(percentage, 1)}));
}

void ProgrammeLoading::EndNCLoad(const ToolpathGraphic& graphic, vxIProgressDialogHandler& progress)
{
    constexpr std::uint32_t Preparing = 186;
    rovan::WriteToLog(u"vxRovanShell::EndNCLoad");
    const std::shared_ptr<Programme> programme = m_core.programme;
    progress.SetInfo(rovan::Messages::GetMsg(u"vxRovan", Preparing));
    CollectMountPoints();
    m_rooms.material.equipment.TakeProgramme();
    m_rooms.metrics.TakeProgramme();
    if (m_core.toolpaths != nullptr)
        m_core.toolpaths->Build();
    if (m_core.toolpaths != nullptr)
        m_core.toolpaths->Complete();
    m_rooms.collisions.TakeProgramme();

    programme->isLoaded = true;
    m_navigation.SetCurrentOperation(*programme->operations->GetOperationAt(0), true);
    if (programme != m_core.programme)
        return; // a handler has loaded another one
    StandAtStart();
    if (m_core.toolpaths != nullptr)
        m_core.toolpaths->SetHostGraphic(graphic);
    progress.Close();
    m_rooms.view.FlushGraphUpdates();
    m_rooms.view.ReapplyFocus(true);
    m_rooms.view.GetMoveListInformation().InvalidateColumns();
}

/// What is mounted there goes with the job.
void ProgrammeLoading::CollectMountPoints()
{
    rovan::vxRovanMachDef& machine = *m_core.machine.GetMachineDefinition();
    std::vector<misc::vxstring> names = machine.GetObjectsToClear();
    for (const auto& operation : m_core.programme->operations->GetOperations())
        for (const vxRovanOperationDefines::Mounting& mounting : operation->mountings)
            if (std::ranges::find(names, mounting.mountPoint) == names.end())
                names.push_back(mounting.mountPoint);
    machine.SetObjectsToClear(std::move(names));
}

/// Restarts come back here, with all axes of the machine.
void ProgrammeLoading::StandAtStart()
{
    const Core::Move* const first = m_core.GetCurrentMove();
    if (first == nullptr)
        return;
    Programme::StartPosition start;
    const opCollection::AxisNames& names = m_core.GetCurrentOperation().axisNames;
    std::vector<float> values;
    for (const auto& axis : m_rooms.motion.GetAxisCache().GetAxes())
    {
        const auto index = names.Find(axis.name);
        start.axisNames.push_back(axis.name);
        values.push_back(index && *index < first->GetAxisCount()
                             ? first->GetAxisValue(*index)
                             : static_cast<float>(m_core.processor.GetAxisValue(axis.name)));
    }
    start.move = *first;
    start.move.SetAxisCount(values.size());
    for (std::size_t axis = 0; axis < values.size(); ++axis)
        start.move.SetAxisValue(axis, values[axis]);
    m_core.programme->start = start;
    m_rooms.motion.ApplyMoveToKinematics(start.axisNames, start.move);
}

void ProgrammeLoading::LoadOperationsProgramme(const vxRovanOperationsProgramme& /*programme*/,
                                               vxIProgressDialogHandler* /*progress*/,
                                               const ToolpathGraphic& /*graphic*/, bool /*consumesInput*/)
{
    ThrowNotBuilt();
}

void ProgrammeLoading::LoadSimulation(const vxRovanSimulation& /*simulation*/, vxIProgressDialogHandler* /*progress*/,
                                      bool /*consumesInput*/)
{
    ThrowNotBuilt();
}

void ProgrammeLoading::ChangeSelectedStream(std::int32_t /*stream*/)
{
    ThrowNotBuilt();
}

void ProgrammeLoading::UpdateCuttingMaterial(const JobMaterial::Meshes& /*meshes*/,
                                             vxIProgressDialogHandler* /*progress*/)
{
    ThrowNotBuilt();
}

void ProgrammeLoading::BroadcastToolPathLoadedSignal(vxIProgressDialogHandler* progress)
{
    const std::shared_ptr<Programme> programme = m_core.programme;
    {
        rovan::vxIRovanVerification* const verification = m_core.verification;
        const Scope borrowed(
            [verification,
             before = verification != nullptr ? verification->SetProgressHandler(progress) : nullptr](bool)
            {
                if (verification != nullptr)
                    verification->SetProgressHandler(before);
            });
        m_core.dispatcher.NotifyNewToolPathLoaded();
        if (programme == m_core.programme)
            m_running.AnnounceLoadWarnings();
    }
    if (programme == m_core.programme)
        m_running.GoToProgrammeInitialPosition();
    if (programme != m_core.programme)
        return;
    m_rooms.material.replay.Enable();
    m_rooms.view.ShowWorkCoordinatePoint(m_rooms.view.IsShowWorkCoordinatePoint());
}

void ProgrammeLoading::PutInPlace(std::shared_ptr<Programme> programme)
{
    m_core.position = {};
    m_core.previousOperation = nullptr;
    m_core.hasAppliedHostMove = false;
    m_core.programme = std::move(programme);
    m_core.operationList = opCollection::vxRovanOperationList(m_core.programme->operations);
}

/// All is forgotten before handlers hear of anything, so it doesn't matter what they do or raise.
void ProgrammeLoading::UnloadSimulation()
{
    m_rooms.metrics.SetTicking(false);
    m_core.status = vxRovanSimulationStatus::Stopped;
    m_rooms.collisions.Forget();
    Material& material = m_rooms.material;
    material.replay.Forget();
    material.meshes.Forget();
    material.transfer.Forget();
    material.clamping.Forget();
    material.job.Forget();
    material.equipment.Forget();
    m_rooms.toolPoint.Forget();
    PutInPlace(std::make_shared<Programme>(&m_rooms.metrics));
    m_rooms.metrics.Forget();
    m_rooms.motion.Forget();
    m_rooms.motion.ResetGeometryTransforms();
    m_rooms.view.Forget();
    material.equipment.RemoveMountedObjects();
    if (m_core.machine.GetMachineDefinition())
        m_machineLoading.UpdatePostingData();
}

bool ProgrammeLoading::IsStreamValid(std::int32_t /*stream*/) const
{
    ThrowNotBuilt();
}

misc::vxAutoPointer<vxRovanSimulation> ProgrammeLoading::GetSimulationSnapshot() const
{
    ThrowNotBuilt();
}

} // namespace shell
