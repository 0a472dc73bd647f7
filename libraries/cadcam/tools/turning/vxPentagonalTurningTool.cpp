/*
 * Gives the regular insert its pentagonal holder type and error code; sizes, defaults and checks,
 * the fit in the holder included, are the base's.
 */
#include <cadcam/tools/turning/vxPentagonalTurningTool.h>

#include <cadcam/errors/codes.h>

namespace cadcam
{

vxPentagonalTurningTool::vxPentagonalTurningTool(Units units)
    : ToolOf(units, Kind{HolderInsertType::Pentagonal, codes::CantMakePentagonalTurningTool})
{
}

vxPentagonalTurningTool::vxPentagonalTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body, sizes, Kind{HolderInsertType::Pentagonal, codes::CantMakePentagonalTurningTool})
{
}

} // namespace cadcam
