#include <cadcam/toolprofiles/shaftprofiles.h>

namespace cadcam
{

std::vector<PartProfile> GetShaftProfiles(const vxGenericRevolvedTool& tool, const OutlinePrecision& precision)
{
    std::vector<PartProfile> profiles;
    for (const auto& [part, baseHeight] : tool.GetPlacedShaftParts())
        profiles.push_back({part.GetPart(), GetStandingProfile(part, baseHeight, precision)});
    return profiles;
}

} // namespace cadcam
