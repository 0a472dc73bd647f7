#include <cadcam/tools/turning/vxOctagonalTurningTool.h>

namespace cadcam
{

vxOctagonalTurningTool::vxOctagonalTurningTool(Units units) : ToolOf(units, Kind{HolderInsertType::Octagonal, 2332}) {}

vxOctagonalTurningTool::vxOctagonalTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body, sizes, Kind{HolderInsertType::Octagonal, 2332})
{
}

} // namespace cadcam
