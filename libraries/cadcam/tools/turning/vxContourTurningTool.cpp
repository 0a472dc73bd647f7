/*
 * Keeps a turning insert's contour in a small struct that adds comparison and scaling, the form in
 * which GetFields lists it as a length.
 */
#include <cadcam/tools/turning/vxContourTurningTool.h>
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/making/transforming.h>
#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/tools/turning/defaultinserts.h>

namespace cadcam
{

bool vxContourTurningTool::Outline::operator==(const Outline& other) const
{
    return IsEqual(contour, other.contour);
}

vxContourTurningTool::Outline vxContourTurningTool::Outline::operator*(double factor) const
{
    return {ScaleContour(contour, factor)};
}

// Delegates, so that a default tool goes through the same construction as others; the empty braces
// are the missing contour.
vxContourTurningTool::vxContourTurningTool(Units units)
    : vxContourTurningTool({.holder = vxHolderDefinition(vxContourTurningSolidDefinition(units)),
                            .thickness = defaultinserts::Thickness.In(units)},
                           {})
{
}

vxContourTurningTool::vxContourTurningTool(const InsertBody& body, const vx2dContour<double>& contour)
    : ToolOf(body), m_outline{contour}
{
}

} // namespace cadcam
