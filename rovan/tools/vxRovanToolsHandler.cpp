/*
 * Finds external programs in folders of groups and tools, reads the "config.ini" of each, and
 * starts them on request. The first question reads all folders and sorts the tools into usable
 * ones with their configurations, and refused ones with the reason. Execute looks a tool up there,
 * fills the placeholders of its command line from the simulation, and starts it, with restarts of
 * the simulation before and after if the configuration asks for them.
 */
#include <rovan/tools/vxRovanToolsHandler.h>

#include <rovan/messages/applicationlog.h>
#include <rovan/tools/placeholders.h>

#include <misc/core/vxException.h>
#include <misc/files/filesystem.h>
#include <misc/files/inifile.h>
#include <misc/input/vxCommandLine.h>

#include <platform/file.h>
#include <platform/process.h>

#include <optional>
#include <system_error>

namespace externalTools
{
namespace
{

// An empty path gives the folder itself, so a tool with an empty "startupdir" gets its own folder.
// "measure.sh" is simply put behind the folder, which therefore has to end in a backslash.
misc::vxstring MakeAbsolute(const misc::vxstring& path, const misc::vxstring& folder)
{
    return misc::IsAbsolutePath(path) ? path : folder + path;
}

/// @param folder of the tool; ends in a backslash
/// @throws misc::vxException when the tool can't be used
externalToolConfig ReadToolConfiguration(const misc::vxstring& folder)
{
    constexpr unsigned int MostCharacters = 2048;
    const misc::vxstring file = folder + u"config.ini";
    if (!misc::FileExists(file))
        throw misc::vxException(0, u"Tool configuration does not exist");
    const auto read = [&](const char16_t* key)
    { return misc::ReadIniString(u"config", key, {}, file, MostCharacters); };
    const auto isOn = [&](const char16_t* key) { return misc::ReadIniBool(u"config", key, false, file); };

    externalToolConfig tool;
    tool.executable = MakeAbsolute(read(u"exepath"), folder);
    if (!misc::FileExists(tool.executable))
        throw misc::vxException(0, u"Specified executable does not exist");
    tool.startUpPath = MakeAbsolute(read(u"startupdir"), folder);
    if (!misc::CreateFolders(tool.startUpPath, false))
        throw misc::vxException(0, u"Couldn't create startup directory");
    tool.commandLine = read(u"commandline");
    tool.wait = isOn(u"wait");
    tool.preReset = isOn(u"prereset");
    tool.postReset = isOn(u"postreset");
    return tool;
}

/// Nothing for a folder that can't be read.
std::vector<misc::vxstring> ListFolders(const misc::vxstring& path)
{
    std::vector<misc::vxstring> folders;
    try
    {
        for (const platform::FolderEntry& entry : platform::ListFolder(path))
            if (entry.isFolder)
                folders.emplace_back(entry.name);
    }
    catch (const std::system_error&)
    {
        // What was listed before the failure is dropped, too. To LoadConfiguration an unreadable
        // group looks like an empty one, and the other groups are still read.
        return {};
    }
    return folders;
}

bool IsPlaceholder(const misc::vxstring& text)
{
    // The whole text must be one placeholder: "%mode%" is, "a%mode%" isn't and stays as written. A
    // lone "%" both begins and ends with the sign, and so counts as one.
    return text.View().starts_with(u'%') && text.View().ends_with(u'%');
}

/// Unknown placeholders go, with the option that has them.
misc::vxCommandLine FillCommandLine(const misc::vxstring& text, const misc::vxstring& saveAs,
                                    const DescribedSimulation& simulation)
{
    const auto fill = [&](const misc::vxstring& piece)
    { return IsPlaceholder(piece) ? FillPlaceholder(piece, simulation) : piece; };
    // The text is split before anything is filled in, so a value with blanks or dashes in it stays
    // one argument, or the value of one option.
    const misc::vxCommandLine pattern(text);
    misc::vxCommandLine filled;
    for (auto argument = pattern.ArgumentsBegin(); argument != pattern.ArgumentsEnd(); ++argument)
        if (const auto value = fill(*argument))
            filled.GetArguments().push_back(*value);
    for (auto name = pattern.OptionNamesBegin(); name != pattern.OptionNamesEnd(); ++name)
    {
        const misc::vxstring& option = pattern.GetOption(*name);
        if (const auto value = option == u"%saveas%" ? saveAs : fill(option))
            filled.SetOption(*name, *value);
    }
    return filled;
}

void TellOfFailure(const misc::vxstring& tool, const misc::vxstring& reason)
{
    rovan::WriteToLog(u"The external tool " + tool + u" can't be started: " + reason);
}

void Start(const externalToolConfig& tool, const misc::vxCommandLine& commandLine)
{
    try
    {
        if (tool.wait)
            platform::RunProgram(tool.executable, commandLine.GetProgramArguments());
        else
            platform::StartProgram(tool.executable, commandLine.GetProgramArguments());
    }
    catch (const std::system_error& error)
    {
        TellOfFailure(misc::GetShownPath(tool.executable), misc::vxstring(error.code().message()));
    }
}

} // namespace

vxRovanToolsHandler::vxRovanToolsHandler(misc::vxstring folder) : m_folder(std::move(folder)) {}

void vxRovanToolsHandler::LoadConfiguration()
{
    // The flag is set before the reading, so an error that isn't caught below doesn't lead to a
    // second try: what had been read by then stays.
    if (std::exchange(m_isLoaded, true))
        return;
    for (const misc::vxstring& group : ListFolders(m_folder))
        for (const misc::vxstring& tool : ListFolders(m_folder + group))
            try
            {
                // The right side is evaluated first: when it throws, the map gets no empty entry,
                // and the next line doesn't offer the tool.
                m_configurations[{group, tool}] = ReadToolConfiguration(m_folder + group + u"\\" + tool + u"\\");
                m_tools.emplace(group, tool);
            }
            catch (const misc::vxException& fault)
            {
                m_faults[{group, tool}] = fault.GetMessage(); // it isn't offered
            }
}

const std::set<vxRovanToolsHandler::Identity>& vxRovanToolsHandler::GetTools()
{
    LoadConfiguration();
    return m_tools;
}

bool vxRovanToolsHandler::IsAvailable(const misc::vxstring& group, const misc::vxstring& tool)
{
    return GetTools().contains({group, tool});
}

const externalToolConfig& vxRovanToolsHandler::GetConfiguration(const misc::vxstring& group, const misc::vxstring& tool)
{
    LoadConfiguration();
    // An unknown key gets an empty entry here, so m_tools, and not this map, has to decide what is
    // available. The reference stays valid: a std::map doesn't move its entries, and nothing
    // erases them.
    return m_configurations[{group, tool}];
}

void vxRovanToolsHandler::Execute(const misc::vxstring& group, const misc::vxstring& tool, const misc::vxstring& saveAs,
                                  const DescribedSimulation& simulation)
{
    if (!IsAvailable(group, tool))
    {
        const auto fault = m_faults.find({group, tool});
        TellOfFailure(misc::GetShownPath(m_folder + group + u"\\" + tool),
                      fault != m_faults.end() ? fault->second : u"There is no such folder");
        return;
    }
    const externalToolConfig configuration = GetConfiguration(group, tool);
    if (configuration.preReset)
        simulation.restart();
    // The placeholders are filled after the first restart, and so describe the restarted
    // simulation. If that throws, the second restart is left out as well. When the program can't
    // be started, Start only logs it, and the second restart still comes.
    Start(configuration, FillCommandLine(configuration.commandLine, saveAs, simulation));
    if (configuration.postReset)
        simulation.restart();
}

} // namespace externalTools
