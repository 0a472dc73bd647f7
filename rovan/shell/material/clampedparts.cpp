/*
 * Tells which workpieces are held together with a given part, from the shapes and places that the
 * objects have in the machine at the moment. It begins with the rotary axis above the part and the
 * part's bounding box; without either, the part alone is the answer. Otherwise the workpieces
 * below the nearest carrier that has any are tested one by one, first by their boxes and then by
 * whether their centres lie on the line of that axis. The machine is only read, and the part
 * itself always comes first.
 */
#include <rovan/shell/material/clampedparts.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>

#include <cadcam/values/vectors.h>

#include <cmath>

namespace shell
{
namespace
{

using rovan::mkdPolygonalGeometry;
using rovan::vxRovanMachDef;
using Box = cadcam::vx3dBoundingBox<float>;
using PartPoint = cadcam::vxTPoint3d<double>;

/// In the machine's coordinates; empty for what has no shape.
Box GetBox(const mkdPolygonalGeometry& part)
{
    // Without a mesh the box stays uninitialised, and the caller tests for that before it compares
    // boxes.
    Box box;
    if (part.GetMesh())
        box = part.GetMesh()->GetBoundingBox();
    box.Transform(part.GetTransform());
    return box;
}

/// The centre of the part's own box, which doesn't move off the line as the part turns.
PartPoint GetCentre(const mkdPolygonalGeometry& part)
{
    const Box& box = part.GetMesh()->GetBoundingBox();
    auto centre = 0.5F * (box.min + box.max);
    centre.Transform(part.GetTransform());
    return PartPoint(centre);
}

bool LiesOnAxis(const PartPoint& point, const rovan::mkdRotationalAxis& axis)
{
    // Dividing the dot product by the length gives the cosine between the axis and the way to the
    // point, and the outer abs accepts both sides of the centre. At 100 along the axis, 0.1 beside
    // it gives about 1 - 5e-7 and passes, while 0.2 gives 1 - 2e-6 and fails.
    constexpr double Tolerance = 1e-6; // of the cosine
    auto start = axis.GetRotationCenter();
    start.Transform(axis.GetTransform());
    const PartPoint way = point - PartPoint(start);
    const double length = GetLength(way);
    const PartPoint direction = cadcam::GetNormalized(PartPoint(axis.GetTransformedDirection()));
    // A point right on the rotation centre has no direction, so it is accepted before the
    // division.
    return length == 0 || std::abs(std::abs(Dot(way, direction)) / length - 1) <= Tolerance;
}

/// The workpieces below the nearest carrier of the part that has any.
std::vector<misc::vxstring> FindNearestWorkpieces(const vxRovanMachDef& machine, const misc::vxstring& part)
{
    for (const auto& carrier : rovan::vxRovanMachDefHelper::GetAncestors(machine.GetNameMap(), part))
        if (const auto names = rovan::vxRovanMachDefHelper::FindByName(
                machine.GetNameMap(), carrier->GetName(), rovan::mkdObjectType::WorkPiece);
            !names.empty())
            return names;
    return {};
}

} // namespace

std::vector<ClampedObject> FindClampedParts(const vxRovanMachDef& machine, const misc::vxstring& part,
                                            const std::vector<misc::vxstring>& holders)
{
    std::vector<ClampedObject> clamped = {{part, holders}};
    const auto axis = misc::DynamicPointerCast<const rovan::mkdRotationalAxis>(
        rovan::vxRovanMachDefHelper::GetRotationalAxisAbove(machine, part));
    const Box box = GetBox(*vxRovanMachDef::GetObject<mkdPolygonalGeometry>(part, machine.GetNameMap()));
    if (!axis || !box.IsInitialized())
        return clamped;
    for (const misc::vxstring& name : FindNearestWorkpieces(machine, part))
    {
        const auto workpiece = vxRovanMachDef::GetObject<mkdPolygonalGeometry>(name, machine.GetNameMap());
        const Box other = GetBox(*workpiece);
        // The order matters: GetCentre needs a mesh, and an initialised box proves that there is
        // one.
        if (name != part && other.IsInitialized() && box.Intersects(other) && LiesOnAxis(GetCentre(*workpiece), *axis))
            clamped.push_back({name, holders});
    }
    return clamped;
}

} // namespace shell
