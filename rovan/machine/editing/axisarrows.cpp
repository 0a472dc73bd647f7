/*
 * Makes an arrow for each marked axis in the main tree, in the order of the marks, and passes over
 * the others. The arrow points along the transformed direction, but its colour comes from the
 * untransformed one. It starts at the rotation centre of a rotational axis, or else amid the
 * meshes that the axis carries.
 */
#include <rovan/machine/editing/axisarrows.h>

#include <rovan/machine/editing/nodeobjects.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/query/walks.h>

#include <algorithm>

namespace rovan
{
namespace
{

using Point = cadcam::vxTPoint3d<float>;
using Box = cadcam::vx3dBoundingBox<float>;

// Red is for X, green for Y and blue for Z, whichever way the axis points. Only unit vectors
// match, to within a distance of 1e-12: (0, 0, -1) is blue, but (2, 0, 0) is yellow like a slanted
// one.
misc::vxColor GetArrowColor(const Point& direction)
{
    constexpr float SquaredTolerance = 1e-24F;
    constexpr std::pair<Point, misc::vxColor> Colors[] = {
        {{1, 0, 0}, {1, 0, 0}}, {{0, 1, 0}, {0, 0.588235F, 0.117647F}}, {{0, 0, 1}, {0, 0, 1}}};
    constexpr misc::vxColor Slanted(1, 1, 0);
    const auto isNear = [&](const Point& unit) { return GetSquaredLength(direction - unit) <= SquaredTolerance; };
    const auto* const color =
        std::ranges::find_if(Colors, [&](const auto& entry) { return isNear(entry.first) || isNear(-entry.first); });
    return color != std::end(Colors) ? color->second : Slanted;
}

Point GetMiddleOfParts(const mkdKinematicTree::Node& axis)
{
    Box all;
    for (const auto& object : vxRovanMachDefHelper::CollectSubtree(axis))
        if (const auto* const part = dynamic_cast<const mkdPolygonalGeometry*>(object.Get());
            part != nullptr && part->GetMesh())
        {
            // Each mesh has coordinates of its own, so its box is moved to where the part stands
            // before the boxes are joined.
            Box box = part->GetMesh()->GetBoundingBox();
            box.Transform(part->GetTransform());
            all.Extend(box);
        }
    // Boxes from (0, 0, 0) to (2, 2, 2) and from (4, 0, 0) to (6, 2, 2) give (3, 1, 1).
    return all.IsInitialized() ? 0.5F * (all.min + all.max) : Point();
}

} // namespace

std::vector<AxisArrow> GetAxisArrows(const vxRovanMachDef& machine, const AxisMarks& axes)
{
    std::vector<AxisArrow> arrows;
    for (const auto& axis : axes)
    {
        if (!IsInMainTree(machine, *axis))
            continue;
        AxisArrow arrow{{}, axis->GetTransformedDirection(), GetArrowColor(axis->GetDirection()), false};
        if (const auto* const rotational = dynamic_cast<const mkdRotationalAxis*>(axis.Get()))
        {
            arrow.isRotational = true;
            arrow.origin = rotational->GetRotationCenter();
            arrow.origin.Transform(axis->GetTransform());
        }
        else
            arrow.origin = GetMiddleOfParts(*machine.GetObjectNode(axis->GetName()));
        arrows.push_back(arrow);
    }
    return arrows;
}

} // namespace rovan
