/*
 * Keeps the thickness that all typed inserts share and takes part in scaling and comparing with
 * it. The units come from the holder, and the arbor is created in the same ones.
 */
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/base/checkpositive.h>
#include <cadcam/values/tolerances.h>

#include <cmath>

namespace cadcam
{

vxTypedExtrudedTool::vxTypedExtrudedTool(const InsertBody& body)
    : vxExtrudedTool(body.holder, vxArborDefinition(body.holder.GetUnits()), body.holder.GetUnits()),
      m_thickness(body.thickness)
{
    RaiseAs(codes::CantMakeTypedExtrudedTool, [&] { CheckPositive(body.thickness, codes::ThicknessNotPositive); });
}

void vxTypedExtrudedTool::Scale(Units newUnits, const double& factor)
{
    vxExtrudedTool::Scale(newUnits, factor);
    m_thickness *= factor;
}

bool vxTypedExtrudedTool::HasEqualValues(const vxTool& other) const
{
    // The base comparison must stay first, since the cast relies on the other tool being a typed
    // insert as well.
    return vxExtrudedTool::HasEqualValues(other) &&
           std::abs(m_thickness - static_cast<const vxTypedExtrudedTool&>(other).m_thickness) <= Rounding;
}

} // namespace cadcam
