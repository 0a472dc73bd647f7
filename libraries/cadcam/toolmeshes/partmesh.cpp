/*
 * Turns the solid of a tool part into triangles and sets them in their place in the tool.
 * CreatePartMesh chooses the way by the kind of solid; profiles of revolved solids and wires are
 * first moved inwards and then revolved. CreatePlacedPartMesh converts the units before meshing
 * and works in double until the part is placed. AppendPartMesh gathers such meshes into that of
 * the tool.
 */
#include <cadcam/toolmeshes/partmesh.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/offset/offsetprofile.h>
#include <cadcam/solidmeshes/extrudedmesh.h>
#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/solids/visitsolid.h>

#include <utility>

namespace cadcam
{

namespace
{

vxTMesh<double> MeshProfile(const vx2dContour<double>& profile, measures::vxMeasurable::Units units,
                            const ToolMeshPrecision& precision)
{
    const ProfileInset inset{.chordTolerance = precision.chordTolerance, .distance = precision.inset};
    return CreateRevolvedMesh<double>(OffsetProfileContour(profile, inset), precision.chordTolerance, units);
}

/// A wire with an end has the shape of a ball there, unless it is too short for one.
vx2dContour<double> GetWireProfile(const vxWireSolidDefinition& wire)
{
    using Points = std::vector<vxTPoint2d<double>>;
    constexpr double FarAway = 10000;
    const double radius = wire.GetDiameter() / 2;
    const double length = wire.GetLength();
    if (wire.IsInfinite())
        return vx2dContour<double>(Points{{0, -FarAway}, {radius, -FarAway}, {radius, FarAway}, {0, FarAway}});
    // A diameter of 10 needs a length of at least 5 for its round end; a wire of length 3 becomes
    // a plain cylinder.
    if (radius > length)
        return vx2dContour<double>(Points{{0, 0}, {radius, 0}, {radius, length}, {0, length}});

    vx2dContour<double> profile;
    // Runs from the axis at height 0 to the full radius at a height of one radius, where the
    // straight side begins.
    profile.PushBack(vx2dArc<double>({0, radius}, radius, 270, 90));
    // When the length equals the radius, the side would be a line without length, so it is left
    // out.
    if (radius < length)
        profile.PushBack(vx2dLine<double>({radius, radius}, {radius, length}));
    profile.PushBack(vx2dLine<double>({radius, length}, {0, length}));
    return profile;
}

/// The normals stay.
void TurnInsideOut(vxTMesh<double>& mesh)
{
    std::vector<MeshTriangle<double>> triangles = mesh.GetTriangles();
    for (auto& [points, normals, normal] : triangles)
    {
        // Exchanging two corners reverses the triangle. The entries for the normals at the corners
        // move along, so that each stays with its point.
        std::swap(points[1], points[2]);
        std::swap(normals[1], normals[2]);
    }
    mesh.Replace(mesh.GetPoints(), std::move(triangles), mesh.GetNormals());
}

} // namespace

vxTMesh<double> CreatePartMesh(const vxSolidDefinition& solid, const ToolMeshPrecision& precision)
{
    // A solid that is a mesh already is taken as it is: neither the chord tolerance nor the inset
    // affects it.
    return VisitSolid(
        solid,
        [&](const vxRevolvedSolidDefinition& revolved)
        { return MeshProfile(revolved.GetProfile(), revolved.GetUnits(), precision); },
        [&](const vxExtrudedSolidDefinition& extruded)
        {
            // This offset counts outwards, hence the minus sign for an inset.
            return CreateExtrudedSolidMesh(extruded,
                                           {.chordTolerance = precision.chordTolerance, .offset = -precision.inset});
        },
        [](const vxMeshSolidDefinition& mesh) { return vxTMesh<double>(mesh.GetMesh()); },
        [&](const vxWireSolidDefinition& wire)
        { return MeshProfile(GetWireProfile(wire), wire.GetUnits(), precision); },
        [](const vxTurningSolidDefinition&) -> vxTMesh<double>
        { throw vxcadcamException(codes::UnhandledTurningSolid); },
        [](const vxContourTurningSolidDefinition&) -> vxTMesh<double>
        { throw vxcadcamException(codes::UnhandledContourTurningSolid); });
}

vxTMesh<float> CreatePlacedPartMesh(vxToolPartDefinition part, const vxMatrix<double, 4, 4>& placement,
                                    measures::vxMeasurable::Units toolUnits, const ToolMeshPrecision& precision)
{
    // Has to come before meshing, because the precision and the placement are in the units of the
    // tool. The part is a copy, so that of the caller keeps its units.
    part.SetUnits(toolUnits);
    vxTMesh<double> mesh = CreatePartMesh(part.GetSolid(), precision);
    mesh.Transform(placement);
    // The minor without the last row and column holds rotation and scale. Mirroring x alone makes
    // its determinant -1, and the triangles would then face inwards.
    if (placement.GetMinor(3, 3).GetDeterminant() < 0)
        TurnInsideOut(mesh);
    vxTMesh<float> placed(mesh.GetUnits());
    mesh.CopyInto(placed);
    return placed;
}

void AppendPartMesh(vxTMesh<float>& tool, vxTMesh<float> part)
{
    // Leaves before the units are compared, so an empty part in other units raises nothing.
    if (part.GetNumberOfTriangles() == 0)
        return;
    tool.CheckMergeable(part);
    if (tool.GetNumberOfTriangles() == 0)
        tool = std::move(part);
    else
        tool.Append(part);
}

} // namespace cadcam
