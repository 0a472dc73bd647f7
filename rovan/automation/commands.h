#pragma once

class vxRovanFacade;

namespace rovan
{

class vxSimulationCommandsProcessingService;

/// Adds the commands of the command file under their keywords.
///
/// | Keyword | Arguments |
/// |---|---|
/// | loadmachine, savemachine, savepresentation, createsimulationreport | a path, which may hold blanks |
/// | run, pause, stop, restart, nextoperation, previousoperation | |
/// | setcurrentoperation | its place from 1 on, or none for the first |
/// | setcurrentmove | the number that users see; without one, and for one that isn't there, the first move |
/// | forward, back | how many moves, or none for one |
/// | setmanualmode | 0 to end it |
/// | setaxisvalue | the axis and its value, as in X 12.5; also begins manual mode |
/// | focusmachine, focustool, focusworkpiece, fitview | |
/// | setview | isometric, top, bottom, left, right, front or back |
/// | setzoom | the factor |
/// | showcenterpoint, showmachinecenterpoint, showruler, showcoordinatesystem | 0 to hide it |
/// | tprenderalloperations, tprendersingleoperation | |
///
/// Each first brings the simulation to where it can be carried out: what moves it pauses it, what loads or saves ends
/// manual mode and stops it. Wrong arguments do no more than that.
void AddBuiltInCommands(vxSimulationCommandsProcessingService& service, vxRovanFacade& facade);

} // namespace rovan
