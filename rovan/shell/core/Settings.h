#pragma once

#include <rovan/settings/SimulationMetrics.h>

namespace shell
{

/// What the host has chosen. Lengths are in the unit in which the machine has come: see Core::GetLengthFactor.
struct Settings
{
    misc::vxstring resourceFileName;
    bool isInAutomaticMode = true; ///< else the host moves the axes itself

    double targetTolerance = 0;
    double targetOffset = 0;
    double stlTolerance = 0;

    std::int32_t maxFrameRate = 1;
    std::int32_t coreEngine = 0; ///< 1 for the simulation engine, which is there since the start or never
    std::int32_t demsaIntegrateInOpenGLArena = 1; ///< 0 shows what the engine has in a window of its own

    double invalidTimeDataThreshold = 0; ///< in percent of the moves
    rovan::SimulationMetrics::vxSimulationMetrics metrics = rovan::SimulationMetrics::MoveBased;

    bool maintainsAppearanceForRevolvedObjects = false;
    bool hidesWorkpieceOnSmallStock = true;
    bool respectsRTCPOnDuringRapidMoves = false;
    bool runsMachineScripts = true; ///< of machines that are loaded from now on
};

} // namespace shell
