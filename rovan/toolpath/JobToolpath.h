#pragma once

#include <rovan/toolpath/ContactMarks.h>
#include <rovan/toolpath/recording/Recording.h>
#include <rovan/toolpath/vxToolpathBaseManager.h>

#include <memory>

namespace tpgraphic
{

class vxTpDrawChain;

/// The way of one tool over what it works on, as far as it has been worked out.
struct JobToolpath
{
    vxRovanOperationDefines::ToolJob job;
    /// In which the tool works on it, by their indices in the programme.
    std::vector<std::size_t> operations;

    /// Made with the toolpath, before it is worked out; ContactMarks::ShowIn then takes them into the graphic.
    ContactMarks marks;

    Recording recording;
    /// Null until it is worked out. It has a keeper for each operation of the programme, empty for those in which the
    /// tool does nothing. Another colouring changes the colours in it.
    vxToolpathBaseManager::Graphic graphic;
    std::shared_ptr<vxTpDrawChain> drawChain;
};

} // namespace tpgraphic
