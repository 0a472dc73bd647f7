#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/base/validatepartprofile.h>
#include <cadcam/tools/revolved/vxRevolvedTool.h>

namespace cadcam
{

vxRevolvedTool::vxRevolvedTool(const vxHolderDefinition& holder, const vxArborDefinition& arbor, Units units)
    : vxTool(units), m_arbor(arbor), m_holder(holder)
{
    RaiseAs(2106,
            [&]
            {
                ValidatePartProfile(holder);
                ValidatePartProfile(arbor);
            });
}

void vxRevolvedTool::Scale(Units newUnits, const double& factor)
{
    m_arbor.SetUnits(newUnits, factor == 1.0);
    m_holder.SetUnits(newUnits, factor == 1.0);
}

bool vxRevolvedTool::HasEqualValues(const vxTool& other) const
{
    return m_holder == other.GetHolder() && m_arbor == other.GetArbor();
}

} // namespace cadcam
