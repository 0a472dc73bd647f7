/*
 * Stacks revolved parts from the tip upwards and measures the pile. Parts are checked once, when
 * the shaft is constructed, and keep their order from then on. Heights aren't stored but added up
 * anew in GetPlacedParts, on which comparison and bounding boxes rest.
 */
#include <cadcam/tools/revolved/vxToolShaft.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/castsolid.h>
#include <cadcam/tools/base/validatepartprofile.h>

#include <algorithm>

namespace cadcam
{

namespace
{

void CheckPart(const vxToolPartDefinition& part)
{
    if (part.GetPart() == ToolParts::Arbor)
        throw vxcadcamException(codes::InvalidShaftArbor);
    if (part.GetPart() == ToolParts::Holder)
        throw vxcadcamException(codes::InvalidShaftHolder);
    ValidatePartProfile(GetRevolvedSolid(part.GetSolid()).GetProfile(), part.GetPart());
}

} // namespace

vxToolShaft::vxToolShaft(std::vector<vxToolPartDefinition> parts) : m_parts(std::move(parts))
{
    std::ranges::for_each(m_parts, CheckPart);
}

bool vxToolShaft::operator==(const vxToolShaft& other) const
{
    // Heights are compared without tolerance: equal parts in equal order add up to the very same
    // sums.
    const auto isSame = [](const PlacedPart& a, const PlacedPart& b)
    { return a.part == b.part && a.baseHeight == b.baseHeight; };
    return this == &other ||
           std::ranges::equal(GetPlacedParts(ToolParts::Shaft), other.GetPlacedParts(ToolParts::Shaft), isSame);
}

std::vector<vxToolShaft::PlacedPart> vxToolShaft::GetPlacedParts(ToolParts::Mask chosen) const
{
    std::vector<PlacedPart> placed;
    double height = 0;
    for (const vxToolPartDefinition& part : m_parts)
    {
        // Parts that aren't chosen still raise the ones above them: with tops at 10, 5 and 20 the
        // third stands at 15, even if it alone is asked for.
        if ((chosen & part.GetPart()) != 0)
            placed.push_back({part, height});
        // The next part stands on the top of this one, measured from its origin and not from its
        // lowest point; a part without a body adds nothing.
        const vx3dBoundingBox<double> box = part.GetSolid().GetBoundingBox();
        if (box.IsInitialized())
            height += box.max.z;
    }
    return placed;
}

vx3dBoundingBox<double> vxToolShaft::GetBoundingBox(ToolParts::Mask chosen) const
{
    vx3dBoundingBox<double> all;
    for (const auto& [part, baseHeight] : GetPlacedParts(chosen))
    {
        vx3dBoundingBox<double> box = part.GetSolid().GetBoundingBox();
        if (!box.IsInitialized())
            continue;
        // The solid's box is measured from the part's own origin, so it has to be lifted to where
        // the part stands.
        box.min.z += baseHeight;
        box.max.z += baseHeight;
        all.Extend(box);
    }
    return all;
}

double vxToolShaft::GetMaxCuttingDiameter() const
{
    double radius = 0;
    for (const vxToolPartDefinition& part : m_parts)
        if (part.GetPart() == ToolParts::CuttingPart)
            radius = std::max(radius, GetRevolvedSolid(part.GetSolid()).GetMaxRadius());
    return 2 * radius;
}

double vxToolShaft::GetMinHeight() const
{
    const vx3dBoundingBox<double> box = GetBoundingBox(ToolParts::Shaft);
    return box.IsInitialized() ? box.min.z : 0;
}

void vxToolShaft::SetUnits(measures::vxMeasurable::Units units, bool keepNumbers)
{
    for (vxToolPartDefinition& part : m_parts)
        part.SetUnits(units, keepNumbers);
}

} // namespace cadcam
