#pragma once

#include <rovan/control/SteppedSimulation.h>
#include <rovan/toolpath/recording/Recording.h>
#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

#include <exception>
#include <span>

namespace tpgraphic
{

/// A tool, and where it works.
struct RecordedTool
{
    vxRovanOperationDefines::ToolJob job;
    std::span<const std::size_t> operations; ///< by their indices in the programme; the others are passed over
};

struct ToolpathRecordings
{
    std::vector<Recording> recordings; ///< one for each tool
    /// What has first kept the work of a tool in an operation from being recorded; null when all went well. That
    /// operation isn't included for the tool, and all others are there all the same.
    std::exception_ptr failure;
};

/// Takes the simulation through its programme, while nobody hears or sees it and nothing is checked, and notes what the
/// tools do. Then it stands as before.
///
/// Each operation is visited once for all tools, so ask for all at once. Of the settings count the toolpath's position
/// and how long tools are drawn: when these change, or the programme, the machine or what is mounted on it, record
/// again.
[[nodiscard]] ToolpathRecordings RecordToolpaths(SteppedSimulation& simulation, std::span<const RecordedTool> tools,
                                                 const vxToolpathGraphicIniParams& settings);

} // namespace tpgraphic
