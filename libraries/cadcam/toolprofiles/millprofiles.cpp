#include <cadcam/toolprofiles/shaftprofiles.h>

#include <algorithm>

namespace cadcam
{

namespace
{

double GetInsetRadius(const vxTypedRevolvedTool& tool, double inset,
                      const char16_t* message = u"profile tolerance larger than toolRadius")
{
    const double radius = tool.GetDiameter() * 0.5 - inset;
    if (radius <= 1e-12)
        throw misc::vxException(0, message);
    return radius;
}

} // namespace

ShaftProfiles GetShaftProfiles(const vxBullMill& tool, double inset)
{
    const double radius = GetInsetRadius(tool, inset);
    const double cornerRadius = std::max(0.0, tool.GetCornerRadius() - inset);
    OutlinePen pen({0, inset});
    pen.LineTo({radius - cornerRadius, inset});
    pen.Corner(cornerRadius, 90);
    return AddShank(std::move(pen), tool, inset);
}

ShaftProfiles GetShaftProfiles(const vxEndMill& tool, double inset)
{
    OutlinePen pen({0, inset});
    pen.LineTo({GetInsetRadius(tool, inset), inset});
    return AddShank(std::move(pen), tool, inset);
}

ShaftProfiles GetShaftProfiles(const vxSpherMill& tool, double inset)
{
    OutlinePen pen({0, inset});
    pen.Corner(GetInsetRadius(tool, inset, u"profile tolerance larger than toolRadius or cornerRadius"), 90);
    return AddShank(std::move(pen), tool, inset);
}

} // namespace cadcam
