/*
 * Keeps placed parts sorted by kind, so that the parts of one kind form a single span into the
 * tool's own list. Lengths and boxes are worked out from the placements at each call. Scaling
 * changes neither kinds nor order, so the list needn't be sorted again.
 */
#include <cadcam/tools/special/vxGenericTool.h>
#include <cadcam/values/matrices.h>

#include <algorithm>

namespace cadcam
{

namespace
{

ToolParts::Part GetPart(const PlacedToolPart& placed)
{
    return placed.part.GetPart();
}

} // namespace

vxGenericTool::vxGenericTool(std::vector<PlacedToolPart> parts, Units units) : ToolOf(units), m_parts(std::move(parts))
{
    const auto isOrthonormal = [](const PlacedToolPart& placed) { return IsOrthonormal(placed.placement); };
    // The argument has been moved from by now, so the check reads the member. An empty list
    // passes.
    if (!std::ranges::all_of(m_parts, isOrthonormal))
        throw misc::vxException(0, u"Non isometric matrix passed to vxGenericTool");
    // The binary search in GetParts relies on this order.
    std::ranges::stable_sort(m_parts, {}, GetPart);
}

vxGenericTool::Parts vxGenericTool::GetParts(ToolParts::Part part) const
{
    return std::ranges::equal_range(m_parts, part, {}, cadcam::GetPart);
}

double vxGenericTool::GetLength(Parts parts) const
{
    // The smallest and largest of an empty range are undefined.
    if (parts.empty())
        return 0;
    const auto getBottom = [](const PlacedToolPart& placed) { return placed.placement.GetTranslation().z; };
    const auto getTop = [&](const PlacedToolPart& placed)
    { return getBottom(placed) + placed.part.GetBoundingBox(GetUnits()).GetSizeZ(); };
    // Overlaps count once: origins at 0 and 30 with heights of 40 and 20 end at 40 and 50, which
    // gives 50.
    return std::ranges::max(parts | std::views::transform(getTop)) -
           std::ranges::min(parts | std::views::transform(getBottom));
}

const vxHolderDefinition& vxGenericTool::GetHolder() const
{
    throw misc::vxException(0, u"GetHolder's result is undefined for a GenericTool.");
}

const vxArborDefinition& vxGenericTool::GetArbor() const
{
    throw misc::vxException(0, u"GetArbor's result is undefined for a GenericTool.");
}

vx3dBoundingBox<double> vxGenericTool::GetBoundingBox(ToolParts::Mask parts) const
{
    vx3dBoundingBox<double> all;
    for (const auto& [part, placement] : m_parts)
    {
        if ((parts & part.GetPart()) == 0)
            continue;
        vx3dBoundingBox<double> box = part.GetBoundingBox(GetUnits());
        box.Transform(placement);
        all.Extend(box);
    }
    return all;
}

void vxGenericTool::Scale(Units newUnits, const double& factor)
{
    for (auto& [part, placement] : m_parts)
    {
        part.SetUnits(newUnits, factor == 1.0);
        // Only the move is multiplied. A scaled turn would no longer be orthonormal, as the
        // constructor demands.
        placement.SetTranslation(factor * placement.GetTranslation());
    }
}

} // namespace cadcam
