#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/turning/vxRegularTurningTool.h>

namespace cadcam
{

/// Three corners of 60 degrees.
class ROVAN_API vxTriangleTurningTool final : public ToolOf<vxTriangleTurningTool, vxRegularTurningTool>
{
public:
    /// An inscribed circle of 10 mm or 0.39 inch, in the usual holder.
    explicit vxTriangleTurningTool(Units units);

    /// @throws vxcadcamException CantMakeTriangleTurningTool when the holder is made for other inserts, and unless the
    /// diameter is at least twice the corner radius, and both are above 0
    vxTriangleTurningTool(const InsertBody& body, const Sizes& sizes);

private:
    friend ToolOf;
};

} // namespace cadcam
