#pragma once

#include <rovan/control/DrivenSimulation.h>
#include <rovan/shell/core/MachineUser.h>
#include <rovan/shell/loading/EditedMachine.h>
#include <rovan/shell/position/ProgressSheet.h>
#include <rovan/shell/position/TimeSheet.h>
#include <rovan/verification/VerifiedSimulation.h>

namespace rovanGuiController
{
class vxRovanMachDefGUIController;
}

/// The simulation: a machine, the job on it, and all that happens when it moves.
///
/// Its work is done in its rooms. Here are only the ways in, each a line, and what the kinematics processor tells.
/// Everything runs on the thread that made it.
class vxRovanShell final : public rovan::VerifiedSimulation,
                           public DrivenSimulation,
                           private rovan::vxMachineKinematicsProcessorPlugin,
                           private MachineUser
{
public:
    using Units = shell::ProgrammeLoading::Units;
    using Object = rovan::mkdKinematicObject;
    using Matrix = Object::Matrix;
    using Metrics = shell::Metrics::Kind;

    /// @param facadeLink lives as long as the simulation
    /// @param engine the simulation engine, for this simulation alone; null for one that is off
    vxRovanShell(vxRovanFacadeLink& facadeLink, const vxRovanCollisionDetectionParameters& collisionParameters,
                 bool detectsProximity, const vxRovanProximityDetectionParameters& toolPartsSafetyDistances,
                 const misc::vxstring& resourceFileName, const shell::Core::Engine& engine = nullptr);
    vxRovanShell(const vxRovanShell&) = delete;
    vxRovanShell& operator=(const vxRovanShell&) = delete;
    ~vxRovanShell();

    /// Has to be called before anything moves. Each may be null.
    /// @param guiController gets the ticks; lives as long as the simulation
    /// @param graphRepresentation the same
    void AttachGUI(rovanGuiController::vxRovanMachDefGUIController* guiController,
                   vxRovanGraphRepresentation* graphRepresentation, std::unique_ptr<rovan::StockCutting> verification);
    /// @param toolpaths null for none; live as long as the simulation, or until others are attached
    void AttachToolpaths(tpgraphic::ShownToolpaths* toolpaths) noexcept { m_core.toolpaths = toolpaths; }
    /// Never null, but mostly off.
    [[nodiscard]] const shell::Core::Engine& GetEngine() const noexcept { return m_core.engine; }
    /// Tells the handlers that the simulation ends.
    void NotifyShutdown();

    // What there is

    [[nodiscard]] double GetTargetTolerance() const { return m_core.GetTargetTolerance(); }
    [[nodiscard]] shell::Settings& GetSettings() noexcept { return m_core.settings; }
    [[nodiscard]] const vxRovanMachineDefinitionHolder& GetMachineDefinitionHolder() const noexcept
    {
        return m_core.machine;
    }
    /// Knows what the host wants of machines.
    [[nodiscard]] vxRovanMachineDefinitionHolder& GetMachineDefinitionHolder() noexcept { return m_core.machine; }
    [[nodiscard]] rovan::vxMachineKinematicsProcessor& GetKinematicsProcessor() override { return m_core.processor; }
    [[nodiscard]] vxRovanNotificationDispatcher& GetNotificationDispatcher() override { return m_core.dispatcher; }
    [[nodiscard]] vxRovanFacadeLink& GetFacadeLink() override { return m_core.facade; }

    /// Shows the programme that is loaded at any time.
    [[nodiscard]] opCollection::vxRovanOperationList& GetOperations() noexcept { return m_core.operationList; }
    [[nodiscard]] bool IsOperationsLoaded() const noexcept { return m_core.programme->isLoaded; }
    /// Whether the moves have usable times.
    [[nodiscard]] bool HasValidTimeBasedInfo() const noexcept { return m_core.programme->hasValidTimes; }
    [[nodiscard]] opCollection::vxRovanOperationIterator GetCurrentOperation() const;
    [[nodiscard]] opCollection::vxRovanComplexMoveIterator GetCurrentMove() const;
    /// The part of the current move that is done.
    [[nodiscard]] double GetModeStatus() const noexcept { return m_core.position.completion; }
    [[nodiscard]] vxRovanSimulationStatus GetSimulationStatus() const noexcept { return m_core.status; }

    // The machine

    void LoadMachineDefinition(vxRovanProcLoadMachineDefinition& process);
    void LoadMachineDefinition(vxIMachineStream& stream, vxIProgressDialogHandler* progress);
    void SaveMachineDefinition(const misc::vxstring& path);
    /// The same machine, also when it is an old one, but its axes start where the job has found them. The simulation
    /// doesn't go by the new name, as it does after SaveMachineDefinition.
    void CopyMachineDefinition(const misc::vxstring& path) const;
    void NewMachineDefinition();
    void SetEditMode(bool isOn);
    /// Serves vxRovanMDef.
    [[nodiscard]] EditedSimulation& GetEditedSimulation() noexcept { return m_editedMachine; }

    /// @param isAlone leaves out the machine's scripts, which may let other axes follow
    void ApplyAxisValue(const misc::vxstring& name, double value, bool isAlone = false);
    [[nodiscard]] std::vector<vxRovanAxis> GetAvailableAxes() const;
    void RefreshAxisTable();
    [[nodiscard]] shell::ToolPoint::Setting GetCurrentRTCPModeSetting() const;

    // Jobs: see shell::ProgrammeLoading

    void LoadOperations(const vxRovanOperationsProgramme::Operations& operations, Units units,
                        const vxRovanSimulation::ToolpathGraphic& graphic, vxIProgressDialogHandler* progress);
    void LoadOperationsProgramme(const vxRovanOperationsProgramme& programme, vxIProgressDialogHandler* progress,
                                 const vxRovanSimulation::ToolpathGraphic& graphic, bool consumesInput);
    void LoadSimulation(const vxRovanSimulation& simulation, vxIProgressDialogHandler* progress, bool consumesInput);
    void ChangeSelectedStream(std::int32_t stream);
    [[nodiscard]] std::int32_t GetSelectedStream() const noexcept { return m_programmeLoading.GetSelectedStream(); }
    /// The choice counts for the next programme.
    void SetSelectedStream(std::int32_t stream) noexcept { m_programmeLoading.SetSelectedStream(stream); }
    [[nodiscard]] std::uint32_t GetStreamsCount() const noexcept { return m_programmeLoading.GetStreamsCount(); }
    [[nodiscard]] bool IsStreamValid(std::int32_t stream) const;
    void UpdateCuttingMaterial(const shell::JobMaterial::Meshes& meshes, vxIProgressDialogHandler* progress);
    [[nodiscard]] misc::vxAutoPointer<vxRovanSimulation> GetSimulationSnapshot() const;
    void BroadcastToolPathLoadedSignal(vxIProgressDialogHandler* progress);
    void UnloadSimulation() override;
    void SetKeepMaterialOnLoad(bool keeps);

    // Running: see shell::Running

    void RunSimulation(bool stopsAtProgramStops);
    void PauseSimulation();
    void RestartSimulation();
    void Tick() override;
    [[nodiscard]] std::shared_ptr<vxRovanSimulationController> GetSimulationController() override;
    void SetSimulationMetrics(Metrics metrics);
    [[nodiscard]] Metrics GetSimulationMetrics() const noexcept { return m_core.settings.metrics; }
    void SetSimulationSpeed(std::int16_t speed);

    misc::vxAutoPointer<vxRovanSimulationReport> SimulateAllAndCreateReport(vxIProgressDialogHandler* progress);
    void SimulateAllAndWriteReport(const shell::Running::ReportFiles& files, vxIProgressDialogHandler* progress);
    [[nodiscard]] const misc::vxAutoPointer<vxRovanSimulationReport>& GetLastSimulationReport() const noexcept
    {
        return m_running.GetLastReport();
    }

    // The position: see shell::Navigation

    void ApplyMove(const vxEnrichedPostedMove& move);
    void SetCurrentOperationFromIterator(const opCollection::vxRovanOperationIterator& operation);
    void SetCurrentMoveFromIterators(const opCollection::vxRovanOperationIterator& operation,
                                     const opCollection::vxRovanComplexMoveIterator& move);
    void SetCurrentMoveBySimulationProgression(double progression);
    void SetCurrentMoveByTime(float time);
    void GoNStepsFw(std::int32_t count);
    void GoNStepsBk(std::int32_t count);
    void GoToNextMove();
    void GoToPrevMove();
    void GoToNextOperation();
    void GoToPrevOperation();
    [[nodiscard]] bool IsNextMoveAvailable() const;
    [[nodiscard]] bool IsPrevMoveAvailable() const;
    [[nodiscard]] bool IsNextOpAvailable() const;
    [[nodiscard]] bool IsPrevOpAvailable() const;
    [[nodiscard]] double GetSimulationProgression();
    /// Where this part of the move is done.
    [[nodiscard]] double GetSimulationProgression(std::uint32_t nciNr, double fraction, Metrics metrics);
    [[nodiscard]] double GetSimulationLength();

    [[nodiscard]] cadcam::vxTPoint3d<float> GetToolTip() const;
    [[nodiscard]] cadcam::vxTPoint3d<float> GetToolPosition() const override;
    [[nodiscard]] cadcam::vxTPoint3d<float> GetToolAxisDirection() const override;
    void MoveToolTo(const cadcam::vxTPoint3d<float>& tip, const cadcam::vxTPoint3d<float>& direction) override;

    // Checks and the picture

    [[nodiscard]] vxRovanShellCollisionControl& GetCollisionControl() noexcept { return m_collisions; }
    /// Whether the stock is cut along; without a verification it never is.
    void EnableVerification(bool isEnabled);
    [[nodiscard]] bool IsVerifierEnabled() const;
    /// May be null.
    [[nodiscard]] rovan::StockCutting* GetVerification() const noexcept { return m_core.verification; }
    /// What a part looks like while nothing turns it: else it shows the body that it sweeps.
    [[nodiscard]] rovan::mkdPolygonalGeometry::Mesh GetStandingMesh(const rovan::mkdPolygonalGeometry& part) const
    {
        return m_material.meshes.GetStandingMesh(part);
    }
    [[nodiscard]] shell::View& GetView() noexcept { return m_view; }
    [[nodiscard]] const shell::View& GetView() const noexcept { return m_view; }
    /// How far the simulation has come, as it is told in the picture.
    [[nodiscard]] shell::ProgressSheet& GetProgressDisplay() noexcept { return m_progressDisplay; }
    bool SetAutomaticRendering(bool isOn, bool keepsWaiting, bool isForced) override;

    // For the controller: see SteppedSimulation

    [[nodiscard]] const std::shared_ptr<const opCollection::vxRovanOperationListImpl>& GetProgramme() const override
    {
        return m_core.operations;
    }
    [[nodiscard]] ProgrammeWalk& GetWalk() override { return m_navigation; }
    [[nodiscard]] shell::Metrics& GetMeasures() override { return m_metrics; }
    [[nodiscard]] SimulationPosition& GetPosition() override { return m_core.position; }
    [[nodiscard]] vxRovanSimulationStatus& GetStatus() override { return m_core.status; }
    [[nodiscard]] bool IsInManualMode() const override { return !m_core.settings.isInAutomaticMode; }
    void ApplyMove(const Move& move) override;
    void ApplyMoveUnchecked(const Move& move) override;
    void KeepToolPoint(const MovePlace& previous, const MovePlace& next, Move& partialMove) override;
    [[nodiscard]] bool ChecksMoves() const override;
    [[nodiscard]] const vxRovanCollisionDetectionParameters& GetCollisionDetectionParameters() const override;
    [[nodiscard]] vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters GetStepsOnTheWay() const override;
    void FlushVerificationAfterStep() override;
    void StoreSimulatedCuts() override;
    [[nodiscard]] bool IsPictureHeld() const override;
    void FlushGraphUpdates() override;
    void ShowRun() override;
    [[nodiscard]] int GetMaxFrameRate() const override { return m_core.settings.maxFrameRate; }
    [[nodiscard]] const rovan::vxRovanMachDef& GetMachineDefinition() const override
    {
        return *m_core.machine.GetMachineDefinition();
    }
    [[nodiscard]] opCollection::vxRovanOperationAxisCache& GetAxisCache() override { return m_motion.GetAxisCache(); }

    // For the verification: see rovan::VerifiedSimulation

    [[nodiscard]] Tolerances GetTolerances() const override;
    [[nodiscard]] bool IsProximityDetectionEnabled() const override;
    [[nodiscard]] vxRovanProximityDetectionParameters GetToolPartsSafetyDistances() const override;
    [[nodiscard]] bool LooksForCollisions() const override { return m_collisions.ChecksMoves(); }
    [[nodiscard]] const std::vector<opCollection::MultiplexedMoveDescriptor>& GetStreamMoves() const override;
    [[nodiscard]] Point GetToolOffset(const misc::vxstring& tool) const override;
    void MakeCatchUp(const std::function<void()>& walk) override;
    void RunInternalProcess(vxIProgressProcess& process) override;
    void RewindMaterial() override;
    [[nodiscard]] rovan::ShownStocks& GetShownStocks() override { return m_material.display; }
    [[nodiscard]] rovan::Jaws& GetJaws() override { return m_material.clamping; }
    [[nodiscard]] vxRovanSimulationTimings& GetTimings() override { return m_core.timings; }
    void CutOffReleasedComponents() override;
    [[nodiscard]] bool WatchHeldParts(const std::function<void()>& executeCuts) override;
    void ReportVerifierToolCollision(const opCollection::MovePlace& place, const misc::vxstring& toolName,
                                     const misc::vxstring& otherName, double completion, std::uint32_t flags) override;

private:
    // What the kinematics processor tells. Nothing here moves the machine or the position.

    void OnBeforeApply() override;
    [[nodiscard]] bool HearsOfEachObject() const override { return false; }
    void OnAfterApply() override;
    void OnAxisLimitViolation(rovan::vxAxisLimitViolation kind, const misc::vxstring& axis, double value) override;
    void OnObjectAdded(Object* object, Object* parent) override;
    void OnObjectRemoved(Object* object) override;

    // What the loading of machines asks of the simulation

    [[nodiscard]] std::unique_ptr<Scope> HoldPicture() override;
    void ForgetMachine() override;
    void SetMachineMatrix(const rovan::vxRovanMachDef::Matrix& matrix) override;
    [[nodiscard]] bool ChecksCollisions() const override;
    void TakeCollisionGroups(const Definition& machine) override;
    void InstallMovePreprocessors(const std::vector<rovan::vxPreprocessorRecord>& scripts) override;
    void OnMachineLoaded(AxisValues& values) override;
    void AdoptMachine() override;
    void OnMeshReplaced(rovan::mkdPolygonalGeometry& part, bool hadShape) override;
    void OnObjectRenamed(const misc::vxstring& oldName, const misc::vxstring& newName) override;

    [[nodiscard]] shell::Navigation::Rooms GetRooms() noexcept;
    /// To be held by all that moves the machine because the host wants it.
    [[nodiscard]] shell::HostRequest BeginRequest() { return {m_core, m_collisions}; }
    /// Does what leads the machine aside from the programme.
    void MoveByHand(const std::function<void()>& move);

    shell::Core m_core;
    std::unique_ptr<rovan::StockCutting> m_verification;
    rovanGuiController::vxRovanMachDefGUIController* m_guiController = nullptr;

    // The rooms. Each may use those above it.

    shell::View m_view;
    shell::Motion m_motion;
    shell::ToolPoint m_toolPoint;
    vxRovanShellCollisionControl m_collisions;
    shell::Material m_material;
    shell::Metrics m_metrics;
    shell::ProgressSheet m_progressDisplay{m_core, m_metrics};
    shell::TimeSheet m_timeDisplay{m_core, m_view};
    shell::Navigation m_navigation;
    shell::Running m_running;
    MachineLoading m_machineLoading;
    shell::ProgrammeLoading m_programmeLoading;
    shell::EditedMachine m_editedMachine;
};
