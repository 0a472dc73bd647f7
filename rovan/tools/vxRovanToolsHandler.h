#pragma once

#include <misc/core/vxstring.h>

#include <map>
#include <set>
#include <utility>

namespace externalTools
{

struct DescribedSimulation;

/// A program that can be started for the simulation, as its file "config.ini" has it.
class ROVAN_API externalToolConfig
{
public:
    misc::vxstring executable;  ///< the full path
    misc::vxstring startUpPath; ///< the full path of a folder that is there; the program begins in that of the host
    misc::vxstring commandLine; ///< with placeholders
    bool wait = false;          ///< for its end
    bool preReset = false;      ///< the simulation starts again before
    bool postReset = false;     ///< and afterwards
};

/// Programs that hosts have started to work with what the simulation shows and reports.
///
/// Each has a folder of its own in one of the groups in "tools", beside the host's program. In its "config.ini":
///
///     [config]
///     exepath=measure.sh
///     commandline=%mode% -picture=%isoviewpic% -report=%xmlreport% -target=%saveas%
///     wait=1
///
/// An option reaches the program as two arguments, its name with the dash and its value.
///
/// The folders are read when somebody first asks, and never again.
class vxRovanToolsHandler
{
public:
    using externalToolConfig = externalTools::externalToolConfig;
    /// The names of the group and of the tool's folder.
    using Identity = std::pair<misc::vxstring, misc::vxstring>;

    /// @param folder of the groups; ends in a backslash
    explicit vxRovanToolsHandler(misc::vxstring folder);

    /// All that can be started.
    [[nodiscard]] const std::set<Identity>& GetTools();
    [[nodiscard]] bool IsAvailable(const misc::vxstring& group, const misc::vxstring& tool);
    /// Empty for a tool that there isn't.
    [[nodiscard]] const externalToolConfig& GetConfiguration(const misc::vxstring& group, const misc::vxstring& tool);

    /// Starts the program with arguments of its own, whatever the texts hold; no shell reads them. That it can't be
    /// started, or that there is no such tool, goes to the log, and so to all handlers.
    /// @param saveAs takes the place of "%saveas%"
    /// @throws whatever keeps a placeholder from being filled in; nothing is started then
    void Execute(const misc::vxstring& group, const misc::vxstring& tool, const misc::vxstring& saveAs,
                 const DescribedSimulation& simulation);

private:
    void LoadConfiguration();

    misc::vxstring m_folder;
    bool m_isLoaded = false;
    std::set<Identity> m_tools;
    std::map<Identity, externalToolConfig> m_configurations;
    std::map<Identity, misc::vxstring> m_faults; ///< why the others aren't offered
};

} // namespace externalTools
