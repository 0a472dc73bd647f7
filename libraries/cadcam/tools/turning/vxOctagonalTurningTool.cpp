/*
 * Supplies the octagonal holder type and error code to the regular insert, whose constructors
 * choose the usual sizes and make all the checks.
 */
#include <cadcam/tools/turning/vxOctagonalTurningTool.h>

#include <cadcam/errors/codes.h>

namespace cadcam
{

vxOctagonalTurningTool::vxOctagonalTurningTool(Units units)
    : ToolOf(units, Kind{HolderInsertType::Octagonal, codes::CantMakeOctagonalTurningTool})
{
}

vxOctagonalTurningTool::vxOctagonalTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body, sizes, Kind{HolderInsertType::Octagonal, codes::CantMakeOctagonalTurningTool})
{
}

} // namespace cadcam
