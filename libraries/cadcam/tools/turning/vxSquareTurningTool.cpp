#include <cadcam/tools/turning/vxSquareTurningTool.h>

namespace cadcam
{

vxSquareTurningTool::vxSquareTurningTool(Units units) : ToolOf(units, Kind{HolderInsertType::Square, 2329}) {}

vxSquareTurningTool::vxSquareTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body, sizes, Kind{HolderInsertType::Square, 2329})
{
}

} // namespace cadcam
