#pragma once

#include <rovan/automation/vxSimulationCommandProcessor.h>

#include <misc/core/vxAutoPointer.h>

#include <cstdint>
#include <map>

namespace rovan
{

/// Carries out the commands of a text file, with which other programs drive the simulation:
///
///     (a comment)
///     setcurrentoperation 2
///     run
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
///
/// Keywords may be written in capitals. Arguments are separated by blanks; there are no quotes. Empty lines, those of
/// blanks and tabs, and those that begin with "(" count for nothing. What has an unknown keyword does nothing, but
/// counts as a command.
///
/// The file is UTF-8, or UTF-16 with its byte-order mark. Commands can overwrite what this user owns, so nobody else
/// may be able to write them.
class ROVAN_API vxSimulationCommandsProcessingService
{
public:
    /// Knows all commands of the component.
    /// @param facade lives as long as this object
    explicit vxSimulationCommandsProcessingService(vxRovanFacade& facade);

    /// Takes the place of a command that has this keyword. Only keywords in small letters are ever found.
    void AddCommand(const misc::vxstring& keyword, misc::vxAutoPointer<vxSimulationCommandProcessor> processor);

    /// @param line without blanks at its start
    void Process(const misc::vxstring& line);

    /// Carries out the commands after the first ones, which are done, and counts each before it begins. So one that
    /// raises something isn't tried again, and those after it wait for the next call.
    /// @throws misc::vxException for a file that can't be read, or that others own or may write to
    void ProcessFile(const misc::vxstring& fileName, std::uint64_t& doneCount);

    /// The same for a file that somebody may be writing: leaves a last line alone that has no end yet.
    /// @returns whether there is such a line
    bool ProcessWholeLines(const misc::vxstring& fileName, std::uint64_t& doneCount);

private:
    std::map<misc::vxstring, misc::vxAutoPointer<vxSimulationCommandProcessor>> m_commands;
};

/// The same by its other name.
class ROVAN_API vxSimulationCommandsProcessor : public vxSimulationCommandsProcessingService
{
public:
    using vxSimulationCommandsProcessingService::vxSimulationCommandsProcessingService;
};

} // namespace rovan
