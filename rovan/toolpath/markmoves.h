#pragma once

#include <rovan/control/SteppedSimulation.h>
#include <rovan/toolpath/JobToolpath.h>

#include <span>

class vxRovObjectInterferenceEvent;

namespace tpgraphic
{

// These mark toolpaths as the simulation goes on. The colours of what is drawn follow.

/// Marks the move at which the simulation stands as free of contacts, unless it has some. Not when nobody looks for
/// them, nor before the whole move is done.
void MarkCheckedMove(std::span<JobToolpath> toolpaths, SteppedSimulation& simulation);

/// Marks the move in the paths of all tools that have to do with it: the tool has, or what it works on, or something
/// that moves along with one of them.
/// @param move may be an end: then nothing is marked
/// @param fraction of the move that was done
void MarkContact(std::span<JobToolpath> toolpaths, SteppedSimulation& simulation,
                 const vxRovObjectInterferenceEvent& event, const opCollection::CoreMoves::Position& move,
                 double fraction, ContactMarks::Mark mark);

/// To be called when a simulation starts again.
void ClearMarks(std::span<JobToolpath> toolpaths);

} // namespace tpgraphic
