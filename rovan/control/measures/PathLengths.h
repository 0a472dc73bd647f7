#pragma once

#include <rovan/control/measures/MoveMeasure.h>

class SteppedSimulation;

/// What the way of a programme is like, by the numbers of its moves.
struct PathLengths
{
    /// The ends in the machine's unit of length; at 0 stands the start of the programme.
    MoveMeasure::Ends ends{MoveMeasure::BlockSize};
    /// By which a move turns a tool or an axis at most, in degrees.
    misc::vxRealArrayLarge<float> angles{MoveMeasure::BlockSize};
};

/// Takes the machine through the whole programme, with nobody listening, and follows its tools as seen from what they
/// work on. A move is as long as the way of the tool that goes farthest. Where none moves, the change of its direction
/// counts or, without that, of the axes. All is as before in the end.
/// @throws what the machine raises on the way
[[nodiscard]] PathLengths MeasurePathLengths(SteppedSimulation& simulation);
