#pragma once

#include <cadcam/tools/base/ToolWithHolder.h>

namespace cadcam
{

/// A tool whose cutting part is a flat shape of some thickness: turning tools.
class ROVAN_API vxExtrudedTool : public ToolWithHolder
{
protected:
    using ToolWithHolder::ToolWithHolder;
};

} // namespace cadcam
