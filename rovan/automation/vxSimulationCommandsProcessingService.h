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
///     loadmachine C:\machines\mill.xml
///     setcurrentoperation 2
///     run
///
/// `commands.h` has the keywords, which may be written in capitals. Arguments are separated by blanks; there are no
/// quotes. Empty lines, those of blanks and tabs, and those that begin with "(" count for nothing. What has an unknown
/// keyword does nothing, but counts as a command.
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
