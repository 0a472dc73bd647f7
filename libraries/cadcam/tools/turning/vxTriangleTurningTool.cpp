#include <cadcam/tools/turning/vxTriangleTurningTool.h>

namespace cadcam
{

vxTriangleTurningTool::vxTriangleTurningTool(Units units) : ToolOf(units, Kind{HolderInsertType::Triangle, 2326}) {}

vxTriangleTurningTool::vxTriangleTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body, sizes, Kind{HolderInsertType::Triangle, 2326})
{
}

} // namespace cadcam
