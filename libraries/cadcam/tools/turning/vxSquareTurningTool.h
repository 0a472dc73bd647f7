#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/turning/vxRegularTurningTool.h>

namespace cadcam
{

/// Four corners of 90 degrees.
class ROVAN_API vxSquareTurningTool final : public ToolOf<vxSquareTurningTool, vxRegularTurningTool>
{
public:
    /// An inscribed circle of 10 mm or 0.39 inch, in the usual holder.
    explicit vxSquareTurningTool(Units units);

    /// @throws vxcadcamException CantMakeSquareTurningTool when the holder is made for other inserts, and unless the
    /// diameter is at least twice the corner radius, and both are above 0
    vxSquareTurningTool(const InsertBody& body, const Sizes& sizes);

private:
    friend ToolOf;
};

} // namespace cadcam
