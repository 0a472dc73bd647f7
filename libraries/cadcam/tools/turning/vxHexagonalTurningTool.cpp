#include <cadcam/tools/turning/vxHexagonalTurningTool.h>

namespace cadcam
{

vxHexagonalTurningTool::vxHexagonalTurningTool(Units units) : ToolOf(units, Kind{HolderInsertType::Hexagonal, 2333}) {}

vxHexagonalTurningTool::vxHexagonalTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body, sizes, Kind{HolderInsertType::Hexagonal, 2333})
{
}

} // namespace cadcam
