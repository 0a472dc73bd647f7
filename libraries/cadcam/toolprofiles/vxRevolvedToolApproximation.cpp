#include <cadcam/curves/transforming.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/offset/offsetprofile.h>
#include <cadcam/profiles/vxRevolvedProfileComposition.h>
#include <cadcam/profiles/vxRevolvedProfileNormalization.h>
#include <cadcam/solids/visitsolid.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>

namespace cadcam
{

namespace
{

constexpr double Tolerance = 1e-5;

/// The other kinds are refused by VisitRevolvedTool.
template <class Kind>
concept IsDrawn = requires(const Kind& tool) { GetShaftProfiles(tool, 0.0); };

vx2dContour<double> MoveUp(const vx2dContour<double>& profile, double height)
{
    return TransformContour(profile, vxMatrix<double, 3, 3>({1, 0, 0, 0, 1, height, 0, 0, 1}));
}

/// The profile of an arbor or holder that stands at the height; empty when it isn't revolved.
vx2dContour<double> GetStandingProfile(const vxToolPartDefinition& part, double height,
                                       const OutlinePrecision& precision)
{
    if (part.GetSolid().GetKind() != SolidKind::Revolved)
        return {};
    const auto& solid = static_cast<const vxRevolvedSolidDefinition&>(part.GetSolid());
    return MoveUp(OffsetProfileContour(solid.GetProfile(),
                                       {.chordTolerance = precision.chordTolerance, .distance = precision.inset}),
                  height);
}

/// @return false when the piece can't be joined; the composite then stays as it is
bool Join(vx2dContour<double>& composite, const vx2dContour<double>& piece)
{
    vx2dContour<double> joined(composite);
    if (!vxRevolvedProfileComposition::AddProfile(joined, piece, Tolerance))
        return false;
    composite = std::move(joined);
    return true;
}

} // namespace

vxRevolvedToolApproximation::vxRevolvedToolApproximation(const vxRevolvedTool& tool, const OutlinePrecision& precision)
{
    ShaftProfiles shaft = VisitRevolvedTool(tool, [&]<IsDrawn Kind>(const Kind& kind)
                                            { return GetShaftProfiles(kind, precision.inset); });
    m_profiles = {std::move(shaft.cuttingPart), std::move(shaft.nonCuttingPart),
                  GetStandingProfile(tool.GetArbor(), tool.GetShaftLength(), precision),
                  GetStandingProfile(tool.GetHolder(), tool.GetShaftAndArborLength(), precision)};
}

const vx2dContour<double>& vxRevolvedToolApproximation::GetPartProfile(ToolParts::Part part) const
{
    return m_profiles.at(static_cast<std::size_t>(std::ranges::find(AllParts, part) - AllParts.begin()));
}

std::vector<vx2dContour<double>> vxRevolvedToolApproximation::GetBodies(ToolParts::Mask parts) const
{
    std::vector<vx2dContour<double>> bodies;
    for (const ToolParts::Part part : AllParts)
    {
        const vx2dContour<double>& profile = GetPartProfile(part);
        if ((parts & part) == 0 || profile.GetElements().empty())
            continue;
        if (!bodies.empty() && Join(bodies.back(), profile))
            continue;
        if (!bodies.empty() && !profile.IsClosed())
            throw vxcadcamException(2179);
        bodies.push_back(vx2dContour<double>(profile));
    }
    for (vx2dContour<double>& body : bodies)
        vxRevolvedProfileNormalization::Normalize(body, Tolerance);
    return bodies;
}

vx2dContour<double> vxRevolvedToolApproximation::GetProfile(ToolParts::Mask parts) const
{
    std::vector<vx2dContour<double>> bodies = GetBodies(parts);
    if (bodies.size() > 1)
        throw vxcadcamException(2179);
    return bodies.empty() ? vx2dContour<double>() : std::move(bodies.front());
}

vx2dContour<double> vxRevolvedToolApproximation::GetSeparateProfiles(ToolParts::Mask parts) const
{
    vx2dContour<double> all;
    double base = 0;
    for (const ToolParts::Part part : AllParts)
    {
        if ((parts & part) != 0)
            for (const auto& element : MoveUp(GetProfile(part), -base).GetElements())
                all.PushBack(element);
        const vx2dContour<double>& profile = GetPartProfile(part);
        base = profile.GetElements().empty() ? 0 : profile.GetBoundingBox().max.y;
    }
    return all;
}

} // namespace cadcam
