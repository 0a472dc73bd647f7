#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/turning/vxRegularTurningTool.h>

namespace cadcam
{

/// Six corners.
class ROVAN_API vxHexagonalTurningTool final : public ToolOf<vxHexagonalTurningTool, vxRegularTurningTool>
{
public:
    /// An inscribed circle of 10 mm or 0.39 inch, in the usual holder.
    explicit vxHexagonalTurningTool(Units units);

    /// @throws vxcadcamException CantMakeHexagonalTurningTool when the holder is made for other or larger inserts, and
    /// unless the diameter is at least twice the corner radius, and both are above 0
    vxHexagonalTurningTool(const InsertBody& body, const Sizes& sizes);

private:
    friend ToolOf;
};

} // namespace cadcam
