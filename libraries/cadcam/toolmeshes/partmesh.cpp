#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/offset/offsetprofile.h>
#include <cadcam/solidmeshes/extrudedmesh.h>
#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/solids/visitsolid.h>
#include <cadcam/toolmeshes/partmesh.h>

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
    if (radius > length)
        return vx2dContour<double>(Points{{0, 0}, {radius, 0}, {radius, length}, {0, length}});

    vx2dContour<double> profile;
    profile.PushBack(vx2dArc<double>({0, radius}, radius, 270, 90));
    if (radius < length)
        profile.PushBack(vx2dLine<double>({radius, radius}, {radius, length}));
    profile.PushBack(vx2dLine<double>({radius, length}, {0, length}));
    return profile;
}

} // namespace

vxTMesh<double> CreatePartMesh(const vxSolidDefinition& solid, const ToolMeshPrecision& precision)
{
    return VisitSolid(
        solid, [&](const vxRevolvedSolidDefinition& revolved)
        { return MeshProfile(revolved.GetProfile(), revolved.GetUnits(), precision); },
        [&](const vxExtrudedSolidDefinition& extruded)
        {
            return CreateExtrudedSolidMesh(extruded,
                                           {.chordTolerance = precision.chordTolerance, .offset = -precision.inset});
        },
        [](const vxMeshSolidDefinition& mesh) { return vxTMesh<double>(mesh.GetMesh()); },
        [&](const vxWireSolidDefinition& wire)
        { return MeshProfile(GetWireProfile(wire), wire.GetUnits(), precision); },
        [](const vxTurningSolidDefinition&) -> vxTMesh<double> { throw vxcadcamException(2030); },
        [](const vxContourTurningSolidDefinition&) -> vxTMesh<double> { throw vxcadcamException(3414); });
}

} // namespace cadcam
