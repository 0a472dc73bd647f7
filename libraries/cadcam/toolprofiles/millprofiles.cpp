#include <cadcam/toolprofiles/shaftprofiles.h>

namespace cadcam
{

namespace
{

/// @throws misc::vxException "profile tolerance larger than toolRadius" when nothing is left of the tool
double GetInsetRadius(const vxTypedRevolvedTool& tool, double inset)
{
    const double radius = tool.GetDiameter() * 0.5 - inset;
    if (radius <= 1e-12)
        throw misc::vxException(0, u"profile tolerance larger than toolRadius");
    return radius;
}

} // namespace

ShaftProfiles GetShaftProfiles(const vxEndMill& tool, double inset)
{
    const double radius = GetInsetRadius(tool, inset);
    OutlinePen pen({0, inset});
    pen.LineTo({radius, inset});
    DrawShank(pen, tool, inset);
    return SplitAtCuttingLength(pen.GetOutline(), tool);
}

} // namespace cadcam
