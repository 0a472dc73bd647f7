/*
 * Writes and reads the parts of tools: the units, a number for the kind of solid, and then the
 * data of that kind. Write visits the solid and ReadSolid switches on the number, and both end in
 * a ListSolid overload, usually one template for both directions. For reading, ListSolid gets a
 * fresh solid in the units of the part, which passes on those units and is itself the result if
 * the version has no data for its kind. Arbors and holders of old files take a way of their own
 * through ReadRevolvedPart.
 */
#include <cadcam/streams/partrecords.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/copysolid.h>
#include <cadcam/solids/repairoutlines.h>
#include <cadcam/solids/visitsolid.h>
#include <cadcam/streams/codes.h>
#include <cadcam/streams/curverecords.h>
#include <cadcam/streams/meshrecords.h>
#include <cadcam/tools/base/validatepartprofile.h>

namespace cadcam
{
namespace
{

using Solid = misc::vxAutoPointer<vxSolidDefinition>;
using Units = measures::vxMeasurable::Units;

/// Up to this version profiles may have closing lines, and nobody had checked those of arbors and holders.
constexpr std::uint32_t LastVersionWithRawProfiles = 364;

// A profile that is closed, or that runs from axis to axis, has no such lines, and an arc at
// either end rules them out too. One end on the axis isn't enough to rule them out.
bool CanHaveClosingLines(const vx2dGeometry<double>& first, const vx2dGeometry<double>& last)
{
    const auto start = first.GetStartPoint();
    const auto end = last.GetEndPoint();
    const auto isOnAxis = [](const auto& point) { return std::abs(point.x) <= Rounding; };
    return !vxGeometryUtils::IsArc(first) && !vxGeometryUtils::IsArc(last) && !IsSamePlace(start, end) &&
           !(isOnAxis(start) && isOnAxis(end));
}

/// How far a horizontal curve leads away from the axis; 0 for all others.
double GetReach(const vx2dGeometry<double>& curve)
{
    const auto way = curve.GetEndPoint() - curve.GetStartPoint();
    return std::abs(way.y) <= Rounding ? way.x : 0;
}

/// Old profiles may begin with lines to the axis and end with lines from there, which the solid doesn't need.
void RemoveClosingLines(vx2dContour<double>& profile)
{
    auto& elements = profile.GetElements();
    auto first = elements.begin();
    auto end = elements.end();
    // Removing a line exposes a new end, so the ends are tested again after each change. For the
    // points (4, 0), (2, 0), (2, 9), (6, 9) the reaches at the ends are -2 and 4: both lines go,
    // and the one from (2, 0) to (2, 9) stays. At least two elements are needed at the start of a
    // round, because a round can take one from each side.
    for (bool hasChanged = true; hasChanged && end - first >= 2 && CanHaveClosingLines(**first, *end[-1]);)
    {
        hasChanged = false;
        if (GetReach(**first) < -Rounding)
        {
            ++first;
            hasChanged = true;
        }
        if (GetReach(*end[-1]) > Rounding)
        {
            --end;
            hasChanged = true;
        }
    }
    // The back is erased first, since erasing at the front of a vector would invalidate the
    // iterator to the end.
    elements.erase(end, elements.end());
    elements.erase(elements.begin(), first);
}

Solid ListSolid(auto& archive, const vxRevolvedSolidDefinition& solid)
{
    auto profile = Exchange(archive, solid.GetProfile());
    if (archive.GetVersion() <= LastVersionWithRawProfiles)
        RemoveClosingLines(profile);
    return Make<vxRevolvedSolidDefinition>(archive, profile, solid.GetUnits());
}

// There are three formats for outlines. The newest is tested first, because a version since 914 is
// also one since 881 and would otherwise be read in the older format.
std::vector<vx2dContour<double>> ExchangeOutlines(auto& archive, const std::vector<vx2dContour<double>>& outlines)
{
    if (archive.IsSinceButNot921(914))
        return Exchange(archive, outlines);
    if (archive.IsSinceButNot921(881)) // when arcs came without their end points, which miss those of their neighbours
        return RepairOutlines(Exchange(archive, outlines), 1e-6);
    return PolyLinesToContours(Exchange(archive, std::vector<vx2dPolyLine<double>>()));
}

Solid ListSolid(auto& archive, const vxExtrudedSolidDefinition& solid)
{
    vxExtrudedSolidDefinition::Profile profile = solid.GetProfile();
    profile.elements = ExchangeOutlines(archive, profile.elements);
    profile.planeOffset = Exchange(archive, profile.planeOffset);
    // Older files have no axis, so the profile keeps the one of the solid passed in.
    if (archive.IsSinceButNot921(840))
        profile.planeAxis = Exchange(archive, profile.planeAxis);
    const auto extrusionVector = Exchange(archive, solid.GetExtrusionVector());
    return Make<vxExtrudedSolidDefinition>(archive, profile, extrusionVector, solid.GetUnits());
}

Solid ListSolid(RecordWriter& writer, const vxMeshSolidDefinition& solid)
{
    Write(writer, solid.GetMesh());
    return {};
}

Solid ListSolid(RecordReader& reader, const vxMeshSolidDefinition& solid)
{
    const auto mesh = reader.Take<misc::vxAutoPointer<vxTMesh<double>>>();
    auto read = misc::MakeAutoPointer<vxMeshSolidDefinition>(solid);
    // A file can have a mesh solid without a mesh; the result is then a copy of the solid passed
    // in.
    if (!mesh)
        return read;
    // This must happen before GetInUnits gets the mesh, which otherwise wouldn't have the units of
    // the solid yet.
    if (!reader.IsSince(112)) // which brought the units of meshes
        mesh->SetUnits(solid.GetUnits(), true);
    read->SetMesh(reader.GetMeshes().GetInUnits(mesh, solid.GetUnits()));
    return read;
}

Solid ListSolid(auto& archive, const vxTurningSolidDefinition& solid)
{
    if (!archive.IsSinceButNot921(648))
        return CopySolid(solid);
    vxTurningSolidDefinitionParameters values;
    values.insertType = Exchange(archive, solid.GetInsertType());
    values.holderType = Exchange(archive, solid.GetHolderType());
    values.shankType = Exchange(archive, solid.GetShankType());
    values.hand = Exchange(archive, solid.GetHand());
    values.height = Exchange(archive, solid.GetHolderHeight());
    // The names are references into values.dimensions, so what is read lands there directly.
    // Without the & it would go into a copy and be lost.
    auto& [A, B, C, D, E, F, G, H, I] = values.dimensions = solid.GetDimensions();
    archive(A, B, C, D, E, F, G, H, I);
    values.units = solid.GetUnits();
    return Make<vxTurningSolidDefinition>(archive, values);
}

Solid ListSolid(auto& archive, const vxWireSolidDefinition& solid)
{
    if (!archive.IsSinceButNot921(836))
        return CopySolid(solid);
    const double diameter = Exchange(archive, solid.GetDiameter());
    const double length = Exchange(archive, solid.GetLength());
    const bool isInfinite = Exchange(archive, solid.IsInfinite());
    return Make<vxWireSolidDefinition>(archive, diameter, length, solid.GetUnits(), isInfinite);
}

Solid ListSolid(auto& archive, const vxContourTurningSolidDefinition& solid)
{
    if (!archive.IsSinceButNot921(919))
        return CopySolid(solid);
    const auto outline = Exchange(archive, solid.GetContour());
    const double height = Exchange(archive, solid.GetHolderHeight());
    // The file has the shank type before the hand, while the constructor takes them the other way
    // round.
    const ShankType shankType = Exchange(archive, solid.GetShankType());
    const HolderHand hand = Exchange(archive, solid.GetHand());
    return Make<vxContourTurningSolidDefinition>(archive, outline, height, hand, shankType, solid.GetUnits());
}

/// Files count the kinds from 0.
constexpr auto FirstKind = static_cast<std::int32_t>(SolidKind::Revolved);

Solid ReadSolid(RecordReader& reader, Units units)
{
    // The number is widened before the addition, so that even the largest 32-bit value can't
    // overflow. 0 in the file is Revolved. There is no default: a number without a kind leaves the
    // switch and reaches the throw.
    switch (static_cast<SolidKind>(std::int64_t{reader.Take<std::int32_t>()} + FirstKind))
    {
    case SolidKind::Revolved:
        return ListSolid(reader, vxRevolvedSolidDefinition(units));
    case SolidKind::Extruded:
        return ListSolid(reader, vxExtrudedSolidDefinition(units));
    case SolidKind::Mesh:
        return ListSolid(reader, vxMeshSolidDefinition(units));
    case SolidKind::Turning:
        return ListSolid(reader, vxTurningSolidDefinition(units));
    case SolidKind::Wire:
        // For versions without data for wires this is the result: an infinite wire of diameter 0.
        return ListSolid(reader, vxWireSolidDefinition(0, 0, units, true));
    case SolidKind::ContourTurning:
        return ListSolid(reader, vxContourTurningSolidDefinition(units));
    }
    throw vxcadcamException(codes::UnknownSolid);
}

/// Arbors and holders of old files were profiles and nothing else.
Solid ReadRevolvedPart(RecordReader& reader, Units units)
{
    // Since version 61 a kind number comes first. Versions 49 to 60 have a bare contour, and those
    // before have a polyline.
    if (reader.IsSince(61))
        return ReadSolid(reader, units);
    const auto profile = reader.IsSince(49) ? reader.Take<vx2dContour<double>>()
                                            : vx2dContour<double>(reader.Take<vx2dPolyLine<double>>());
    return misc::MakeAutoPointer<vxRevolvedSolidDefinition>(profile, units);
}

} // namespace

void Write(RecordWriter& writer, const vxToolPartDefinition& part)
{
    const vxSolidDefinition& solid = part.GetSolid();
    writer(solid.GetUnits(), static_cast<std::int32_t>(solid.GetKind()) - FirstKind);
    // The visit gives ListSolid the concrete type, which selects the overload. Its result matters
    // only for reading and is dropped.
    VisitSolid(solid, [&](const auto& known) { ListSolid(writer, known); });
}

template <ToolParts::Part Part>
ToolPartOf<Part> ReadPart(RecordReader& reader)
{
    const Units units = ExchangeUnits(reader, measures::vxUnitsFactory::Metric);
    // Cutting and non-cutting parts have the kind number in every version, so they skip the way
    // for old arbors and holders.
    if constexpr (Part == ToolParts::CuttingPart || Part == ToolParts::NonCuttingPart)
        return ToolPartOf<Part>(*ReadSolid(reader, units));
    else
    {
        const ToolPartOf<Part> part(*ReadRevolvedPart(reader, units));
        // Version 364 is the last one whose arbors and holders are checked here; the check needs
        // the finished part, after its profile has been read.
        if (reader.GetVersion() <= LastVersionWithRawProfiles)
            ValidatePartProfile(part);
        return part;
    }
}

// The body of the template is only here, so each role that other files read needs its
// instantiation.
template vxCuttingPartDefinition ReadPart(RecordReader&);
template vxNonCuttingPartDefinition ReadPart(RecordReader&);
template vxArborDefinition ReadPart(RecordReader&);
template vxHolderDefinition ReadPart(RecordReader&);

} // namespace cadcam
