/*
 * Passes the square holder type and error code to the regular insert, which for this type skips
 * the comparison with the holder's size.
 */
#include <cadcam/tools/turning/vxSquareTurningTool.h>

#include <cadcam/errors/codes.h>

namespace cadcam
{

vxSquareTurningTool::vxSquareTurningTool(Units units)
    : ToolOf(units, Kind{HolderInsertType::Square, codes::CantMakeSquareTurningTool})
{
}

vxSquareTurningTool::vxSquareTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body, sizes, Kind{HolderInsertType::Square, codes::CantMakeSquareTurningTool})
{
}

} // namespace cadcam
