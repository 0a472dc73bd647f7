/*
 * Makes the regular insert a triangular one through holder type and error code; its size isn't
 * compared with that of the holder.
 */
#include <cadcam/tools/turning/vxTriangleTurningTool.h>

#include <cadcam/errors/codes.h>

namespace cadcam
{

vxTriangleTurningTool::vxTriangleTurningTool(Units units)
    : ToolOf(units, Kind{HolderInsertType::Triangle, codes::CantMakeTriangleTurningTool})
{
}

vxTriangleTurningTool::vxTriangleTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body, sizes, Kind{HolderInsertType::Triangle, codes::CantMakeTriangleTurningTool})
{
}

} // namespace cadcam
