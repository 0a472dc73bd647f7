#include <cadcam/tools/turning/vxPentagonalTurningTool.h>

namespace cadcam
{

vxPentagonalTurningTool::vxPentagonalTurningTool(Units units) : ToolOf(units, Kind{HolderInsertType::Pentagonal, 2330})
{
}

vxPentagonalTurningTool::vxPentagonalTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body, sizes, Kind{HolderInsertType::Pentagonal, 2330})
{
}

} // namespace cadcam
