#pragma once

#include <rovan/shell/loading/MachineLoading.h>
#include <rovan/shell/loading/snapshot.h>
#include <rovan/shell/running/Running.h>

namespace shell
{

/// Takes jobs in, and gives them out.
///
/// Whoever loads one switches collision checks off for that time, and calls BroadcastToolPathLoadedSignal when the
/// simulation may be used. Whatever fails leaves no programme, and the machine in its own units.
class ProgrammeLoading
{
public:
    using Units = measures::vxUnitsFactory::Units;
    using ToolpathGraphic = vxRovanSimulation::ToolpathGraphic;

    ProgrammeLoading(Core& core, const Navigation::Rooms& rooms, Navigation& navigation, Running& running,
                     MachineLoading& machineLoading)
        : m_core(core), m_rooms(rooms), m_navigation(navigation), m_running(running), m_machineLoading(machineLoading)
    {
    }

    // Progress handlers and toolpath graphics may be null.

    void LoadOperations(const vxRovanOperationsProgramme::Operations& operations, Units units,
                        const ToolpathGraphic& graphic, vxIProgressDialogHandler* progress);
    /// @param consumesInput takes the moves out of the input one by one, so that memory holds them once
    void LoadOperationsProgramme(const vxRovanOperationsProgramme& programme, vxIProgressDialogHandler* progress,
                                 const ToolpathGraphic& graphic, bool consumesInput);
    void LoadSimulation(const vxRovanSimulation& simulation, vxIProgressDialogHandler* progress, bool consumesInput);
    /// @param stream from 1, or 0 for all together
    /// @throws misc::vxException "Accessing VX_NULL pointer" unless a programme with streams is loaded
    void ChangeSelectedStream(std::int32_t stream);

    /// Other workpieces, stocks and fixtures for the loaded job.
    void UpdateCuttingMaterial(const JobMaterial::Meshes& meshes, vxIProgressDialogHandler* progress);

    /// Tells the handlers, and goes on to where the programme starts.
    void BroadcastToolPathLoadedSignal(vxIProgressDialogHandler* progress);

    /// Takes the job off the machine. It gets to its end whatever handlers do.
    void UnloadSimulation();

    [[nodiscard]] std::uint32_t GetStreamsCount() const noexcept { return m_streamsCount; }
    [[nodiscard]] std::int32_t GetSelectedStream() const noexcept { return m_selectedStream; }
    void SetSelectedStream(std::int32_t stream) noexcept { m_selectedStream = stream; }
    [[nodiscard]] bool IsStreamValid(std::int32_t stream) const;

    /// The loaded job as a host could hand it in.
    [[nodiscard]] misc::vxAutoPointer<vxRovanSimulation> GetSimulationSnapshot() const;

private:
    using Operations = vxRovanOperationsProgramme::Operations;
    using Input = misc::vxAutoPointer<const vxRovanOperationsProgramme>;

    /// Carries a load out. Whatever fails leaves no programme.
    void Load(const std::function<void()>& load);
    void PrepareForLoading(const vxRovanOperationsProgramme::Units& units);

    /// Puts a programme in place that is yet to be made ready by EndNCLoad.
    void TakeProgramme(const vxRovanOperationsProgramme& programme, bool consumesInput,
                       vxIProgressDialogHandler* progress);
    void TakeStreams(const Input& input, vxIProgressDialogHandler* progress);
    [[nodiscard]] std::shared_ptr<Programme> MakeProgramme(const vxRovanOperationsProgramme& input) const;
    [[nodiscard]] Operations BuildStreams(Programme& programme, vxIProgressDialogHandler* progress);
    void Build(const std::shared_ptr<Programme>& programme, const Operations& operations, bool consumesInput,
               vxIProgressDialogHandler* progress);
    void CheckOnTheWay();
    void CheckAsHostWants();
    /// The simulation stands nowhere in it yet.
    void PutInPlace(std::shared_ptr<Programme> programme);

    /// All that needs the whole programme. Also when its material has changed.
    void EndNCLoad(const ToolpathGraphic& graphic, vxIProgressDialogHandler* progress);
    /// @returns whether there is a programme to be shown
    [[nodiscard]] bool MakeReady(const ToolpathGraphic& graphic);
    void PlaceToolpaths();
    void CollectMountPoints();
    void StandAtStart();

    Core& m_core;
    Navigation::Rooms m_rooms;
    Navigation& m_navigation;
    Running& m_running;
    MachineLoading& m_machineLoading;
    std::uint32_t m_streamsCount = 0;
    std::int32_t m_selectedStream = -1; ///< below 1 for all together
    /// How the host wants collisions to be looked for, while a programme needs another way.
    std::optional<vxRovanCollisionDetectionParameters::CollisionDetectionMode> m_hostMode;
};

} // namespace shell
