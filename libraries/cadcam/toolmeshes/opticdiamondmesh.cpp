/*
 * Cuts the diamond out of a large box, plane by plane. The planes that both parts share come
 * first; copies of that body then become the lower, cutting part and the upper one, which meet in
 * a seam plane. The faces in the seam are removed, so that the joined parts enclose one body
 * without a wall inside. Mirroring for some tilt modes comes after all cutting and before joining.
 */
#include <cadcam/toolmeshes/opticdiamondmesh.h>

#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solidmeshes/ConvexBody.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/tools/special/OpticDiamondFaces.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

using Plane = OpticDiamondFaces::Plane;
using Point = vxTPoint3d<double>;
using Shape = vxOpticDiamondTool::Shape;

Plane MoveInwards(const Plane& plane, double distance)
{
    return {plane.GetNormal(), (plane.GetOffset() - distance) * plane.GetNormal()};
}

/// Planes that touch the surface below the edge, close enough together to take its place.
std::vector<Plane> GetTangentPlanes(const Shape& shape, const ClearanceSurface& clearance, double tolerance)
{
    constexpr double LargestStep = 3;
    constexpr double MostSteps = 360;
    const double step =
        std::min(GetArcSegmentAngle(tolerance, clearance.GetRadius()) / misc::RadiansPerDegree, LargestStep);
    // Steps on each side of the middle, from 1 to 180, so the division below never meets a zero.
    // An included angle of 40 with steps of 3 degrees gives 14, hence 29 planes about 2.86 degrees
    // apart.
    const double half = std::clamp(std::ceil(shape.includedAngle / step), 1.0, MostSteps / 2);
    std::vector<Plane> planes;
    for (double i = -half; i <= half; ++i)
        planes.push_back(clearance.GetTangentPlane(i / half * shape.includedAngle));
    return planes;
}

/// A box with room for the whole tool.
vx3dBoundingBox<double> GetSurroundings(const Shape& shape, const OpticDiamondFaces& faces)
{
    // Has to exceed the tool on every side, or a side of the box would remain as a face of the
    // diamond.
    const double size = 2 * (shape.length + shape.width + shape.thickness + GetLength(faces.clearance.GetCentre()));
    return {{-size, -size, -size}, {size, size, size}};
}

/// What both parts of the diamond have in common, as if it went on without an end.
ConvexBody CutCommonBody(const Shape& shape, const OpticDiamondFaces& faces, const ToolMeshPrecision& precision)
{
    ConvexBody body(GetSurroundings(shape, faces));
    std::vector<Plane> planes = GetTangentPlanes(shape, faces.clearance, precision.chordTolerance);
    planes.insert(planes.end(), {faces.back, faces.left, shape.tiltMode == 0 ? faces.right : faces.section});
    for (const Plane& plane : planes)
        body.Cut(MoveInwards(plane, precision.inset));
    return body;
}

FacetedSurface CutPart(ConvexBody body, std::initializer_list<Plane> planes, double inset, const Plane& end)
{
    for (const Plane& plane : planes)
        body.Cut(MoveInwards(plane, inset));
    // The end isn't moved by the inset, as both parts must meet in the very same plane.
    body.Cut(end);

    FacetedSurface part = body.GetSurface();
    // Cut corners carry rounding errors, so they count as lying in the end within a billionth of
    // its offset.
    const double noise = 1e-9 * std::abs(end.GetOffset());
    const auto isAtEnd = [&](std::uint32_t corner)
    { return std::abs(Dot(end.GetNormal(), part.points[corner]) - end.GetOffset()) <= noise; };
    // Only a face with all its corners in the end goes; the side faces, which merely touch it with
    // an edge, stay.
    std::erase_if(part.faces, [&](const FacetedSurface::Face& face) { return std::ranges::all_of(face, isAtEnd); });
    if (part.faces.empty())
        throw vxcadcamException(codes::CantConnectContours);
    return part;
}

void MirrorAcrossXZ(FacetedSurface& surface)
{
    for (Point& point : surface.points)
        point.y = -point.y;
    // Mirroring reverses the sense in which corners run; reversing them again keeps the faces
    // turned outwards.
    for (FacetedSurface::Face& face : surface.faces)
        std::ranges::reverse(face);
}

} // namespace

OpticDiamondMeshes CreateOpticDiamondMeshes(const vxOpticDiamondTool& tool, const ToolMeshPrecision& precision)
{
    const Shape& shape = tool.GetShape();
    const OpticDiamondFaces faces(shape);
    const ConvexBody body = CutCommonBody(shape, faces, precision);

    // Where front and rake face meet, both lie inside the tool by the inset.
    const double rise = -misc::TanDeg(shape.rakeAngle / 2) * precision.inset;
    // A rake angle of -20 and an inset of 0.1 raise the seam by about 0.018; without an inset it
    // stays at the height of the centre.
    const Point seam = faces.clearance.GetCentre() + Point{0, 0, rise};
    FacetedSurface lower = CutPart(body, {faces.rakeFace}, precision.inset, Plane({0, 0, 1}, seam));
    // The same seam with the opposite normal, so this part keeps what lies above it and the other
    // what lies below.
    FacetedSurface upper = CutPart(body, {faces.front, faces.top}, precision.inset, Plane({0, 0, -1}, seam));
    if (shape.tiltMode > 1)
    {
        MirrorAcrossXZ(lower);
        MirrorAcrossXZ(upper);
    }
    FacetedSurface whole = lower;
    whole.Append(upper);
    return {CreateFacetedMesh(lower, tool.GetUnits()),
            CreateFacetedMesh(upper, tool.GetUnits()),
            CreateFacetedMesh(whole, tool.GetUnits())};
}

} // namespace cadcam
