#pragma once

namespace statemachines
{

/// What hosts do, as far as it depends on the state of the simulation.
enum class StateOperation
{
    LoadMachineDefinition,
    LoadToolPath,
    DisableGUI,
    RunSimulation,
    StopSimulation,
    PauseSimulation,
    UnloadSimulation,
    SetBGColor,
    FitToScreen,
    SaveMachineDefinition,
    SetSimulationSpeed,
    ManipulateVisibility,
    ManipulateView,
    EnterManualMode,
    LeaveManualMode,
    SetAxisValue,
    GetAxesInformation,
    GetOperationInformation,
    GetMoveInformation,
    SaveAsExe,
    ManipulateCurrentOperation,
    ManipulateCurrentMove,
    Create,
    Destroy
};

} // namespace statemachines
