/*
 * Reads a command file anew on each call and hands the lines that aren't done yet to the processor
 * registered for their first word. The caller keeps the count of done commands between calls, and
 * ProcessLines skips that many. ProcessFile takes the last line in any case, while
 * ProcessWholeLines holds it back until an end of line follows.
 */
#include <rovan/automation/vxSimulationCommandsProcessingService.h>

#include <rovan/automation/commands.h>

#include <misc/core/vxException.h>
#include <misc/files/filesystem.h>
#include <misc/files/vxIFStream.h>

#include <algorithm>
#include <string>
#include <vector>

namespace rovan
{
namespace
{

using misc::vxstring;

/// Without the blanks at its start, and without the tabs that follow them.
vxstring TrimStart(const vxstring& text)
{
    std::u16string_view rest = text;
    // For a text of blanks alone the search gives npos; the minimum turns that into the length, so
    // that everything is removed.
    rest.remove_prefix(std::min(rest.find_first_not_of(u' '), rest.size()));
    rest.remove_prefix(std::min(rest.find_first_not_of(u'\t'), rest.size()));
    return rest;
}

struct CommandLines
{
    std::vector<vxstring> lines;
    bool isLastOpen = false; ///< no end of line follows it
};

CommandLines ReadCommandLines(const vxstring& fileName)
{
    CommandLines commands;
    misc::vxIFStream file(fileName, std::ios_base::in);
    if (!file.IsOnlyOurs())
        throw misc::vxException(
            0,
            u"These commands are not carried out, since somebody else owns the file or may write to "
            u"it: " +
                fileName);
    for (vxstring line; file.GetLine(line);)
    {
        // Skipped lines aren't counted, so the done count refers to commands and not to lines of
        // the file.
        if (line.empty() || line[0] == u'(')
            continue;
        // The stream gives a character for each byte.
        const vxstring command = TrimStart(file.IsNarrow() ? vxstring(std::string(line.begin(), line.end())) : line);
        if (command.empty())
            continue;
        commands.lines.push_back(command);
        commands.isLastOpen = file.eof();
    }
    return commands;
}

void ProcessLines(vxSimulationCommandsProcessingService& service, const std::vector<vxstring>& lines,
                  std::uint64_t& doneCount)
{
    // By its own index: a command may change what counts as done.
    for (std::uint64_t index = 0; index < lines.size(); ++index)
    {
        if (index < doneCount)
            continue;
        // Counted before it runs, so a command that throws isn't repeated by the next call. With 2
        // done of 4, the commands at index 2 and 3 run.
        ++doneCount;
        service.Process(lines[index]);
    }
}

} // namespace

vxSimulationCommandsProcessingService::vxSimulationCommandsProcessingService(vxRovanFacade& facade)
{
    AddBuiltInCommands(*this, facade);
}

void vxSimulationCommandsProcessingService::AddCommand(const vxstring& keyword,
                                                       misc::vxAutoPointer<vxSimulationCommandProcessor> processor)
{
    m_commands[keyword] = std::move(processor);
}

void vxSimulationCommandsProcessingService::Process(const vxstring& line)
{
    // Without a blank the whole line is the keyword and the arguments are empty. "Forward 5" is
    // cut at 7, into "forward" and "5".
    const std::size_t end = std::min(line.find(u" "), line.size());
    const auto command = m_commands.find(misc::ToLowerCopy(line.Mid(0, end)));
    // An unknown keyword is passed over without an error, and still counts as done.
    if (command == m_commands.end())
        return;
    const auto processor = command->second; // which may replace itself
    processor->Execute(TrimStart(line.Mid(end)));
}

void vxSimulationCommandsProcessingService::ProcessFile(const vxstring& fileName, std::uint64_t& doneCount)
{
    ProcessLines(*this, ReadCommandLines(fileName).lines, doneCount);
}

bool vxSimulationCommandsProcessingService::ProcessWholeLines(const vxstring& fileName, std::uint64_t& doneCount)
{
    CommandLines commands = ReadCommandLines(fileName);
    if (commands.isLastOpen)
        commands.lines.pop_back();
    ProcessLines(*this, commands.lines, doneCount);
    return commands.isLastOpen;
}

} // namespace rovan
