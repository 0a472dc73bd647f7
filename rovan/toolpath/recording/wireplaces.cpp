/*
 * Finds the box around a workpiece and its stock, and extends a line to the side of such a box at
 * which it leaves.
 */
#include <rovan/toolpath/recording/wireplaces.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>

#include <algorithm>
#include <cmath>

namespace tpgraphic
{

using Box = cadcam::vx3dBoundingBox<float>;
using Point = cadcam::vxTPoint3d<float>;

// The shapes are siblings of the workpiece's position in the machine tree, so the search begins at
// its parent. An unknown name gives an empty box.
Box GetBoxOfWork(const rovan::vxMachineKinematicsProcessor& machine, const misc::vxstring& workpieceName)
{
    constexpr rovan::mkdObjectTypes Work = rovan::mkdObjectType::WorkPiece | rovan::mkdObjectType::StockGeometry;
    Box all;
    const auto workpiece = machine.GetObjectMap().find(workpieceName);
    if (workpiece == machine.GetObjectMap().end())
        return all;
    for (const auto& node : workpiece->second.position->GetParent()->GetChildren())
        if (const auto* const part = dynamic_cast<const rovan::mkdPolygonalGeometry*>(node->GetValue().Get());
            part != nullptr && Work.Contains(part->GetType()) && part->GetMesh())
        {
            Box box = part->GetMesh()->GetBoundingBox();
            box.Transform(part->GetGeometryTransform());
            all.Extend(box);
        }
    return all;
}

// Takes the axis along which the direction is longest, which keeps the divisor away from zero; the
// direction itself must not be zero, but may have any length. For a box from 0 to 20 in Z, the
// start (0, 0, -10) and the direction (1, 0, 2) give a factor of 15 and the point (15, 0, 20).
Point GoToTopOf(const Box& box, const Point& start, const Point& direction)
{
    const auto upwards = std::ranges::max(
        cadcam::Axes<Point>, {}, [&](const auto coordinate) { return std::abs(direction.*coordinate); });
    const float top = direction.*upwards > 0 ? box.max.*upwards : box.min.*upwards;
    return start + (top - start.*upwards) / direction.*upwards * direction;
}

} // namespace tpgraphic
