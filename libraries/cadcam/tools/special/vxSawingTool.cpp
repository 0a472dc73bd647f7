/*
 * Adds a blade thickness to a tool with a holder: it is checked on construction, and scaled and
 * compared after the base class has done its own share.
 */
#include <cadcam/tools/special/vxSawingTool.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/base/checkpositive.h>
#include <cadcam/tools/base/validatepartprofile.h>
#include <cadcam/values/tolerances.h>

#include <cmath>

namespace cadcam
{

// The base class wants an arbor too, so it gets one made from nothing but the holder's units.
vxSawingTool::vxSawingTool(const SawBody& body)
    : ToolWithHolder(body.holder, vxArborDefinition(body.holder.GetUnits()), body.units),
      m_bladeThickness(body.bladeThickness)
{
    RaiseAs(codes::CantMakeSawingTool,
            [&]
            {
                ValidatePartProfile(body.holder);
                CheckPositive(body.bladeThickness, codes::BladeThicknessNotPositive);
            });
}

void vxSawingTool::Scale(Units newUnits, const double& factor)
{
    ToolWithHolder::Scale(newUnits, factor);
    m_bladeThickness *= factor;
}

bool vxSawingTool::HasEqualValues(const vxTool& other) const
{
    // The cast isn't checked, so other has to be a saw. Thicknesses are compared as plain numbers,
    // without regard to units.
    return ToolWithHolder::HasEqualValues(other) &&
           std::abs(m_bladeThickness - static_cast<const vxSawingTool&>(other).m_bladeThickness) <= Rounding;
}

} // namespace cadcam
