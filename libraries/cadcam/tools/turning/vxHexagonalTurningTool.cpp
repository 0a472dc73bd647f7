/*
 * Binds the regular insert to hexagonal holders and its own error code; the base class checks the
 * sizes, including their fit in the holder.
 */
#include <cadcam/tools/turning/vxHexagonalTurningTool.h>

#include <cadcam/errors/codes.h>

namespace cadcam
{

vxHexagonalTurningTool::vxHexagonalTurningTool(Units units)
    : ToolOf(units, Kind{HolderInsertType::Hexagonal, codes::CantMakeHexagonalTurningTool})
{
}

vxHexagonalTurningTool::vxHexagonalTurningTool(const InsertBody& body, const Sizes& sizes)
    : ToolOf(body, sizes, Kind{HolderInsertType::Hexagonal, codes::CantMakeHexagonalTurningTool})
{
}

} // namespace cadcam
