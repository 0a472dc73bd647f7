/*
 * Compares tools and measures their parts through the virtual methods that each kind supplies.
 */
#include <cadcam/tools/base/vxTool.h>

namespace cadcam
{

bool vxTool::operator==(const vxTool& other) const
{
    if (this == &other)
        return true;
    // HasEqualValues comes last because it relies on a tool of the same kind.
    return GetUnits() == other.GetUnits() && GetLengthToCompare() == other.GetLengthToCompare() &&
           GetKindIndex() == other.GetKindIndex() && HasEqualValues(other);
}

double vxTool::GetPartsLength(ToolParts::Mask parts) const
{
    return GetBoundingBox(parts).GetSizeZ();
}

} // namespace cadcam
