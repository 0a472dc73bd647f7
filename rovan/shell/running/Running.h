#pragma once

#include <rovan/shell/position/Navigation.h>

namespace shell
{

/// Runs the simulation, pauses it, and takes it back to its start.
class Running
{
public:
    Running(Core& core, const Navigation::Rooms& rooms, Navigation& navigation)
        : m_core(core), m_rooms(rooms), m_navigation(navigation)
    {
    }

    /// @param stopsAtProgramStops whether stops of the programme pause the simulation
    void RunSimulation(bool stopsAtProgramStops);
    /// At the next step.
    /// @throws misc::vxException "Accessing VX_NULL pointer" while there is no controller
    void PauseSimulation();

    /// All is as after the load: a second run equals the first. The status stays.
    void RestartSimulation();

    /// To where the programme starts, if that isn't its first move. What lies between is simulated.
    void GoToProgrammeInitialPosition();
    void AnnounceLoadWarnings();

private:
    void ReturnToStart(const Programme& programme);
    void AnnounceRestart();
    void AnnounceFirstOperation(const Programme& programme);

    Core& m_core;
    Navigation::Rooms m_rooms;
    Navigation& m_navigation;
};

} // namespace shell
