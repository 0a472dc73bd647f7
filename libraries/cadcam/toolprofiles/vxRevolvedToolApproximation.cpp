#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/toolprofiles/shaftprofiles.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>

#include <algorithm>

namespace cadcam
{

namespace
{

using Contour = vx2dContour<double>;

ShaftProfiles DrawShaft(const vxRevolvedTool& tool, const OutlinePrecision& precision)
{
    return VisitRevolvedTool(
        tool, [&](const vxGenericRevolvedTool& generic) { return GetShaftProfiles(generic, precision); },
        [&](const auto& mill) { return GetShaftProfiles(mill, precision.inset); });
}

double GetTop(const vxTool& tool, ToolParts::Mask parts)
{
    const vx3dBoundingBox<double> box = tool.GetBoundingBox(parts);
    return box.IsInitialized() ? box.max.z : 0;
}

Contour Join(const std::vector<const Contour*>& profiles)
{
    Contour joined;
    for (const Contour* profile : profiles)
        JoinProfile(joined, *profile);
    return joined;
}

} // namespace

vxRevolvedToolApproximation::vxRevolvedToolApproximation(const vxRevolvedTool& tool, const OutlinePrecision& precision)
{
    ShaftProfiles shaft = DrawShaft(tool, precision);
    m_profiles = {std::move(shaft.cuttingPart), std::move(shaft.nonCuttingPart),
                  GetStandingProfile(tool.GetArbor(), GetTop(tool, ToolParts::Shaft), precision),
                  GetStandingProfile(tool.GetHolder(), GetTop(tool, ToolParts::Shaft | ToolParts::Arbor), precision)};
}

auto vxRevolvedToolApproximation::GetPartProfiles(ToolParts::Mask parts) const -> Profiles
{
    Profiles chosen;
    for (std::size_t index = 0; index < AllParts.size(); ++index)
        if ((parts & AllParts[index]) != 0 && !m_profiles[index].GetElements().empty())
            chosen.push_back(&m_profiles[index]);
    return chosen;
}

Contour vxRevolvedToolApproximation::GetProfile(ToolParts::Mask parts) const
{
    return Join(GetPartProfiles(parts));
}

std::vector<Contour> vxRevolvedToolApproximation::GetBodies(ToolParts::Mask parts) const
{
    Profiles profiles = GetPartProfiles(parts);
    std::vector<Contour> bodies;
    if (profiles.empty())
        return bodies;
    try
    {
        bodies.push_back(Join(profiles));
        return bodies;
    }
    catch (const vxcadcamException& failed)
    {
        if (failed.GetErrorCode() != 2179)
            throw;
    }

    const auto rings =
        std::ranges::stable_partition(profiles, [](const Contour* profile) { return !profile->IsClosed(); });
    if (rings.begin() != profiles.begin())
        bodies.push_back(Join({profiles.begin(), rings.begin()}));
    for (const Contour* ring : rings)
        bodies.push_back(Join({ring}));
    return bodies;
}

Contour vxRevolvedToolApproximation::GetSeparateProfiles(ToolParts::Mask parts) const
{
    Contour all;
    double heightBelow = 0;
    for (const ToolParts::Part part : AllParts)
    {
        const Contour profile = GetProfile(part);
        if ((parts & part) != 0)
            for (const Contour::Element& element : MoveUp(profile, -heightBelow).GetElements())
                all.PushBack(element);
        heightBelow = profile.GetElements().empty() ? 0 : profile.GetBoundingBox().max.y;
    }
    return all;
}

} // namespace cadcam
