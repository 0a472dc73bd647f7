#pragma once

#include <misc/core/vxstring.h>

class SteppedSimulation;

/// How much of the machining time has passed, as it is written over the picture.
struct TimeStatus
{
    misc::vxstring operation; ///< the current one
    misc::vxstring programme;

    /// Empty without a programme.
    /// @param time in seconds from the start of the programme
    [[nodiscard]] static TimeStatus Build(SteppedSimulation& simulation, double time);
};

/// Such as 1:02:05, or 1 day, 01:01:01.
/// @param seconds only whole ones count
[[nodiscard]] misc::vxstring FormatDuration(double seconds);
