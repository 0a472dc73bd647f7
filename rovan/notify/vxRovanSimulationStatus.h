#pragma once

#include <cstdint>

/// What the simulation is doing.
enum class vxRovanSimulationStatus : std::uint32_t
{
    Stopped = 0,
    Paused = 1,
    Running = 2
};
