#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/polygons/orienting.h>
#include <cadcam/toolprofiles/partprofiles.h>
#include <cadcam/toolprofiles/shaftprofiles.h>

#include <misc/core/numbertext.h>

#include <cmath>
#include <optional>

namespace cadcam
{

namespace
{

using Contour = vx2dContour<double>;

constexpr ToolParts::Part AllParts[] = {
    ToolParts::CuttingPart, ToolParts::NonCuttingPart, ToolParts::Arbor, ToolParts::Holder};

/// Not for an outline that stays on the axis, or at one height.
bool HasBody(const Contour& outline)
{
    constexpr double Thinnest = 1e-6; // narrower ones have their points on the axis in a mesh
    if (outline.GetElements().empty())
        return false;
    const vx2dBoundingBox<double> box = outline.GetBoundingBox();
    return box.max.x > Thinnest && box.GetSizeY() > 0;
}

/// @throws vxcadcamException CantConnectContours when the dimensions leave nothing of a mill
std::vector<PartProfile> DrawShaft(const vxRevolvedTool& tool, const OutlinePrecision& precision)
{
    return VisitRevolvedTool(
        tool,
        [&](const vxGenericRevolvedTool& generic) { return GetShaftProfiles(generic, precision); },
        [&](const auto& mill)
        {
            const ShaftProfiles shaft = GetShaftProfiles(mill, precision.inset);
            if (!HasBody(shaft.cuttingPart) && !HasBody(shaft.nonCuttingPart))
                throw vxcadcamException(codes::CantConnectContours);
            return std::vector<PartProfile>{{ToolParts::CuttingPart, shaft.cuttingPart},
                                            {ToolParts::NonCuttingPart, shaft.nonCuttingPart}};
        });
}

/// Tells the user which part of the shaft is at fault.
/// @param number of that part among those of its kind
[[noreturn]] void RaiseUnconnected(ToolParts::Part part, std::size_t number)
{
    const vxcadcamException failed(codes::CantConnectContours);
    if ((part & ToolParts::Shaft) == 0)
        throw failed;
    const misc::vxstring name = part == ToolParts::CuttingPart ? u"CuttingPart" : u"NonCuttingPart";
    throw misc::vxException(codes::CantConnectContours,
                            failed.GetMessage() + u" (Shaft: " + name + u": " + misc::ToString(number) + u")");
}

/// What a normalized outline encloses together with the axis.
double GetArea(const Contour& profile, double chordTolerance)
{
    vx2dPolyLine<double> outline = PolygonizeGeometry(profile, chordTolerance);
    outline.Close();
    return std::abs(GetSignedArea(outline));
}

/// Nothing when one outline can't enclose what the two do, no more and no less: a hollow between them gets lost, and so
/// do parts that reach into each other. Nor for parts with nothing but the axis between them.
std::optional<Contour> JoinExactly(const Contour& body, const Contour& profile)
{
    if (profile.GetBoundingBox().min.y > body.GetBoundingBox().max.y + ProfileGap)
        return {};
    Contour joined = body;
    if (!TryJoinProfile(joined, profile))
        return {};
    const vx2dBoundingBox<double> box = joined.GetBoundingBox();
    const double size = box.GetSizeX() + box.GetSizeY();
    const double chordTolerance = 1e-6 * size;
    const double change =
        GetArea(joined, chordTolerance) - GetArea(body, chordTolerance) - GetArea(profile, chordTolerance);
    if (std::abs(change) > 10 * (ProfileGap + chordTolerance) * size)
        return {};
    return joined;
}

} // namespace

vxRevolvedToolApproximation::vxRevolvedToolApproximation(const vxRevolvedTool& tool, const OutlinePrecision& precision)
    : m_profiles(DrawShaft(tool, precision))
{
    const auto addStanding = [&](vxToolPartDefinition part, ToolParts::Mask partsBelow)
    {
        part.SetUnits(tool.GetUnits());
        m_profiles.push_back({part.GetPart(), GetStandingProfile(part, GetTop(tool, partsBelow), precision)});
    };
    addStanding(tool.GetArbor(), ToolParts::Shaft);
    addStanding(tool.GetHolder(), ToolParts::Shaft | ToolParts::Arbor);
}

Contour vxRevolvedToolApproximation::GetPartProfile(ToolParts::Part part) const
{
    Contour joined;
    std::size_t number = 0;
    for (const PartProfile& profile : m_profiles)
    {
        if (profile.part != part)
            continue;
        ++number;
        if (!TryJoinProfile(joined, profile.outline))
            RaiseUnconnected(part, number);
    }
    return joined;
}

Contour vxRevolvedToolApproximation::GetProfile(ToolParts::Mask parts) const
{
    Contour joined;
    for (const ToolParts::Part part : AllParts)
        if ((parts & part) != 0)
            JoinProfile(joined, GetPartProfile(part));
    return joined;
}

std::vector<Contour> vxRevolvedToolApproximation::GetBodies(ToolParts::Mask parts) const
{
    std::vector<Contour> bodies;
    for (const auto& [part, outline] : m_profiles)
    {
        Contour body;
        if ((parts & part) != 0)
            JoinProfile(body, outline);
        if (!HasBody(body))
            continue;
        if (std::optional<Contour> joined = bodies.empty() ? std::nullopt : JoinExactly(bodies.back(), body))
            bodies.back() = std::move(*joined);
        else
            bodies.push_back(std::move(body));
    }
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
