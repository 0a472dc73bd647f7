/*
 * Meshes sample tools of many kinds and compares the results with volumes worked out without the
 * mesh. MakeTools collects the samples as named cases, the GetVolumes overloads give the expected
 * volume of each part, and ExpectSoundMeshes asks vxToolMeshCreator for several combinations of
 * parts and checks units, emptiness, volume and height. Saws, optic diamonds and speed shapes are
 * integrated from their dimensions, while mills and drawn parts are measured by their outlines.
 * The later tests cover insets, parts in other units, extended blades, the section of a speed
 * shape and tools that have to be refused.
 */
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/polygons/orienting.h>
#include <cadcam/solids/visitsolid.h>
#include <cadcam/toolmeshes/partmesh.h>
#include <cadcam/toolmeshes/speedshapemesh.h>
#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>
#include <cadcam/tools/queries/visittool.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/tools/turning/converttogeneric.h>
#include <cadcam/values/matrices.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Solids.h>

#include <gtest/gtest.h>

#include <numbers>
#include <set>

// Every kind of tool, its mesh beside the volume that its dimensions give.

namespace
{

using namespace cadcam;
using Units = measures::vxMeasurable::Units;
using Box = vx3dBoundingBox<double>;
using Point = vxTPoint3d<double>;
using Tool = misc::vxAutoPointer<vxTool>;

constexpr double ChordTolerance = 0.003; // in mm

// Expected volumes by part. By default the shaft is the sum of the first two members, so it must
// stay declared after them; a tool whose shaft parts are not separate sets it itself.
struct Volumes
{
    double cuttingPart = 0;
    double nonCuttingPart = 0;
    double arbor = 0;
    double holder = 0;
    double shaft = cuttingPart + nonCuttingPart;

    [[nodiscard]] double Get(ToolParts::Mask parts) const
    {
        // The two shaft bits serve as an index: 0 for none, 1 for the cutting part, 2 for the
        // non-cutting part and 3 for both. A larger index would throw in at() rather than read
        // past the array.
        const std::array shafts = {0.0, cuttingPart, nonCuttingPart, shaft};
        return shafts.at(static_cast<std::size_t>(parts & ToolParts::Shaft)) +
               ((parts & ToolParts::Arbor) != 0 ? arbor : 0) + ((parts & ToolParts::Holder) != 0 ? holder : 0);
    }
};

// --- What the volumes should be

/// The middles of equal steps.
template <class Function>
double Integrate(double start, double end, const Function& function)
{
    // The ends themselves are not evaluated: from 0 to 1 the first sample lies at 0.001 and the
    // last at 0.999. Equal ends give 0, and an end before the start gives a negative result.
    constexpr int Steps = 500;
    double sum = 0;
    for (int step = 0; step < Steps; ++step)
        sum += function(start + (step + 0.5) / Steps * (end - start));
    return sum * (end - start) / Steps;
}

// Adds up a cone frustum for each side of the outline. Sides that go down count negative, so a
// bore is taken off the outside, and level sides add nothing. The direction of the outline decides
// only the sign, which is dropped at the end. A side from radius 0 to 3 over a height of 4 gives
// pi * 4 * 9 / 3 = 12 pi.
double GetTurnedVolume(const vx2dContour<double>& profile)
{
    double volume = 0;
    const auto points = PolygonizeGeometry(profile, 1e-6).GetPoints();
    for (std::size_t i = 1; i < points.size(); ++i)
    {
        const auto& [r0, z0] = points[i - 1];
        const auto& [r1, z1] = points[i];
        volume += std::numbers::pi * (z1 - z0) * (r0 * r0 + r0 * r1 + r1 * r1) / 3;
    }
    return std::abs(volume);
}

double GetVolume(const vxToolPartDefinition& part)
{
    return VisitSolid(
        part.GetSolid(),
        [](const vxRevolvedSolidDefinition& revolved) { return GetTurnedVolume(revolved.GetProfile()); },
        [](const vxExtrudedSolidDefinition& extruded)
        {
            // Each polygon counts as a solid of its own: a hole would be added instead of taken
            // off, so the samples must not have any. The z of the extrusion vector is its part
            // across the drawing plane, whatever way that plane faces. An area of 600 and a z of
            // -20 give 12000.
            double area = 0;
            for (const vx2dPolyLine<double>& polygon : extruded.GetPolygons().elements)
                area += std::abs(GetSignedArea(polygon));
            return area * std::abs(extruded.GetExtrusionVector().z);
        },
        [](const vxMeshSolidDefinition& mesh) { return std::abs(tests::GetVolume(mesh.GetMesh())); });
}

// The shaft is measured by the outlines of vxRevolvedToolApproximation, so the mesh of a mill is
// checked against its outline, not against the bare dimensions. Arbor and holder come from their
// own definitions, since they may be extruded or meshes.
Volumes GetVolumes(const vxRevolvedTool& tool)
{
    const vxRevolvedToolApproximation outlines(tool);
    const auto get = [&](ToolParts::Part part) { return GetTurnedVolume(outlines.GetProfile(part)); };
    return {.cuttingPart = get(ToolParts::CuttingPart),
            .nonCuttingPart = get(ToolParts::NonCuttingPart),
            .arbor = GetVolume(tool.GetArbor()),
            .holder = GetVolume(tool.GetHolder())};
}

Volumes GetVolumes(const vxWireTool& wire)
{
    const double radius = wire.GetDiameter() / 2;
    // A half ball fills two thirds of the cylinder around it, so it costs as much as a third of
    // the radius in length. Diameter 2 and length 10 leave pi * (10 - 1 / 3).
    const double missingAtBall = wire.GetFlag() ? 0 : radius / 3;
    return {.cuttingPart = std::numbers::pi * radius * radius * (wire.GetLength() - missingAtBall)};
}

Volumes GetVolumes(const vxGenericExtrudedTool& tool)
{
    return {.cuttingPart = GetVolume(tool.GetCuttingPart()), .holder = GetVolume(tool.GetHolder())};
}

Volumes GetVolumes(const vxTypedExtrudedTool& insert)
{
    return GetVolumes(ConvertToGenericExtrudedTool(insert, 1e-3));
}

Volumes GetVolumes(const vxGenericTool& tool)
{
    // Placements are left out, since turning, moving and mirroring keep the volume. Each part
    // counts in full, even where parts overlap.
    const auto get = [](vxGenericTool::Parts parts)
    {
        double volume = 0;
        for (const PlacedToolPart& placed : parts)
            volume += GetVolume(placed.part);
        return volume;
    };
    return {.cuttingPart = get(tool.GetCuttingParts()),
            .nonCuttingPart = get(tool.GetNonCuttingParts()),
            .arbor = get(tool.GetArbors()),
            .holder = get(tool.GetHolders())};
}

/// Where the blade ends on one side, at a height above its tip.
double GetHalfWidth(const vxChainSawTool& saw, double height)
{
    const double radius = saw.GetCornerRadius();
    // With nose mode 1 the corner takes up the whole half width, and the blade width no longer
    // matters.
    const double halfWidth = saw.GetNoseMode() == 1 ? radius : saw.GetBladeWidth() / 2;
    const double top = saw.GetBladeUpperWidth() / 2;
    // Follows the circle of the corner: with a width of 100 and a radius of 20 it gives 30 at
    // height 0 and 50 at height 20. The maximum with 0 keeps the root valid above twice the
    // radius.
    const auto getAtCorner = [&](double z)
    { return halfWidth - radius + std::sqrt(std::max(0.0, radius * radius - (radius - z) * (radius - z))); };
    // Such a blade ends within its corner, so no side follows that could lead to the upper width.
    if (radius >= saw.GetBladeLength())
        return getAtCorner(height);
    if (saw.GetStraightMode() == 0)
    {
        // The straight part cannot end below the corner, even if its length is given as less than
        // the radius.
        const double straight = std::max(saw.GetStraightBladeLength(), radius);
        if (height <= straight)
            return height < radius ? getAtCorner(height) : halfWidth;
        // Only heights above the straight part get here, so the divisor is not 0 for heights up to
        // the blade length. Width 100, upper width 80, length 500 and a straight length of 300
        // give 50 + 100 / 200 * (40 - 50) = 45 at height 400.
        return halfWidth + (height - straight) / (saw.GetBladeLength() - straight) * (top - halfWidth);
    }
    // The straight side is the outermost line from the top to any point of the corner.
    double width = height < 2 * radius ? getAtCorner(height) : 0;
    // Tries lines from the top to points of the circle, a 500th of the radius apart in height, and
    // keeps the widest, which comes close to the tangent. Points up to twice the radius count,
    // since a side that gets narrower touches the upper half of the circle. Points above the given
    // height are left out, as their line does not reach down to it.
    for (double z = 0; z < std::min(height, 2 * radius); z += radius / 500)
        width = std::max(width, getAtCorner(z) + (height - z) / (saw.GetBladeLength() - z) * (top - getAtCorner(z)));
    return width;
}

Volumes GetVolumes(const vxChainSawTool& saw)
{
    // Both sides of the blade are alike and its thickness is the same all over, so half of its
    // face is enough.
    const double halfArea = Integrate(0, saw.GetBladeLength(), [&](double z) { return GetHalfWidth(saw, z); });
    return {.cuttingPart = 2 * halfArea * saw.GetBladeThickness(), .holder = GetVolume(saw.GetHolder())};
}

/// From one side of an optic diamond to the other, there.
double GetWidth(const vxOpticDiamondTool::Shape& shape, double x, double z)
{
    using namespace degrees;
    // Type 0 is a cone about a level axis, whose radius changes with x; otherwise the body is a
    // cylinder whose axis is tilted by the clearance angle. The angle thus goes either into the
    // radius or into the direction, never into both.
    const bool isCone = shape.clearanceType == 0;
    const double clearance = isCone ? 0 : shape.clearanceAngle;
    // This distance makes the edge start at the origin: there the depth equals the radius and the
    // width is 0.
    const double toCentre = shape.radius / Cos(shape.rakeAngle + clearance);
    const Point centre = {-Sin(shape.rakeAngle) * toCentre, 0, Cos(shape.rakeAngle) * toCentre};
    // Turns the point into the directions of the body: how far it lies along the axis, and how far
    // below it.
    const double along = Cos(clearance) * (x - centre.x) - Sin(clearance) * (z - centre.z);
    const double depth = -Sin(clearance) * (x - centre.x) - Cos(clearance) * (z - centre.z);
    const double radius = shape.radius + (isCone ? Tan(shape.clearanceAngle) * (centre.x + along) : 0);

    const double cosine = Cos(shape.includedAngle);
    // Near the tip the circle gives the half width; further up the sides go on as tangents, and
    // both formulas agree where they meet. Radius 1 and an included angle of 40 change over at a
    // depth of 0.766 with a half width of 0.643, and reach 1 / 0.643 = 1.556 level with the
    // centre.
    const double halfWidth = depth > radius * cosine ? std::sqrt(std::max(0.0, radius * radius - depth * depth))
                                                     : (radius - depth * cosine) / Sin(shape.includedAngle);
    const double end = std::min(halfWidth, shape.width / 2);
    // With a tilt the other side ends at a plane that leans back from the middle of the edge.
    // Behind the edge x is negative and so is this end, which takes width away: at x = -1 and 10
    // degrees it is -0.176.
    const double otherEnd = shape.tiltMode == 0 ? end : std::min(end, Tan(shape.clearanceAngle) * x);
    return std::max(0.0, end + otherEnd);
}

Volumes GetVolumes(const vxOpticDiamondTool& tool)
{
    const vxOpticDiamondTool::Shape& shape = tool.GetShape();
    // This is the same centre as in GetWidth and has to change together with it. Its height
    // divides the shaft: the cutting part lies below, the non-cutting part above.
    const double slant = shape.rakeAngle + (shape.clearanceType == 0 ? 0 : shape.clearanceAngle);
    const double toCentre = shape.radius / degrees::Cos(slant);
    const double front = -degrees::Sin(shape.rakeAngle) * toCentre;
    const double centre = degrees::Cos(shape.rakeAngle) * toCentre;
    const auto getArea = [&](double z)
    {
        // The front starts at x = 0 at the tip and leans with the rake up to the centre, then goes
        // straight up. Both formulas give the same x at the centre.
        const double end = z < centre ? -z * degrees::Tan(shape.rakeAngle) : front;
        return Integrate(front - shape.thickness, end, [&](double x) { return GetWidth(shape, x, z); });
    };
    return {.cuttingPart = Integrate(0, centre, getArea),
            .nonCuttingPart = Integrate(centre, shape.length, getArea),
            .arbor = GetVolume(tool.GetArbor()),
            .holder = GetVolume(tool.GetHolder())};
}

Volumes GetVolumes(const vxSpeedShapeTool& tool)
{
    using namespace degrees;
    // The names are bound by position, so they depend on the order of the members of Dimensions.
    // The second member has no part in the volume.
    const auto& [width, unused, radius, height, flankAngle, bottomAngle, sideRadius, length] = tool.GetDimensions();
    const double flankSlope = Tan(flankAngle);
    const double bottomSlope = Tan(bottomAngle);
    const auto getArea =
        [&, radius = radius, height = height, width = width, sideRadius = sideRadius, flankAngle = flankAngle](
            double distance)
    {
        // The sides draw in along an arc: a side radius of 100 at a distance of 25 takes 100 -
        // 96.8 = 3.2 off each side.
        const double closing = sideRadius - std::sqrt(std::max(0.0, sideRadius * sideRadius - distance * distance));
        const double bottom = bottomSlope * distance;
        const double centre = width / 2 - radius - closing + flankSlope * bottom;
        // The corner ends where the flank takes over, or at the top if the bottom has risen too
        // far. With a bottom at 5.6, a radius of 8 and upright flanks it would end at 13.6, so it
        // is cut at a height of 10 and no flank is left.
        const double cornerTop = std::min(bottom + radius * (1 - Sin(flankAngle)), height);
        const double cornerEnd = centre + radius * Cos(flankAngle);
        const double top = width / 2 + flankSlope * height - closing;
        const double corner = Integrate(bottom,
                                        cornerTop,
                                        [&](double z)
                                        {
                                            const double below = radius - (z - bottom);
                                            return std::max(0.0, centre + std::sqrt(radius * radius - below * below));
                                        });
        // A side that was drawn in past the middle has no width left, so it counts as 0 here, as
        // it does in the corner.
        const double flank =
            Integrate(0, 1, [&](double part) { return std::max(0.0, cornerEnd + part * (top - cornerEnd)); });
        return 2 * (corner + flank * (height - cornerTop));
    };
    const double flat = width / 2 - radius;
    // The body closes where the sides have used up the flat bottom. Width 20, radius 3 and a side
    // radius of 100 leave a flat of 7, which is gone at sqrt(7 * 193) = 36.8. Without a flat, or
    // with one at least as large as the side radius, the arc itself ends at the side radius.
    const double end = flat > 0 && flat < sideRadius ? std::sqrt(flat * (2 * sideRadius - flat)) : sideRadius;
    const double body = Integrate(0, std::min(length, end), getArea);
    // Both shaft parts stand for the whole body, so the default sum would count it twice.
    return {.cuttingPart = body,
            .nonCuttingPart = body,
            .arbor = GetVolume(tool.GetArbor()),
            .holder = GetVolume(tool.GetHolder()),
            .shaft = body};
}

// --- The tools

template <class Kind>
Tool Make(const Kind& tool)
{
    return misc::MakeAutoPointer<Kind>(tool);
}

struct Case
{
    std::string name;
    Tool tool;
};

// Makes one tool from the default constructor of each kind in the list. The name carries the index
// of the kind, which is what the trace of a failure shows.
template <class... Kinds>
void AddDefaults(std::vector<Case>& cases, visiting::KindList<Kinds...>)
{
    (cases.push_back({"default " + std::to_string(ToolKinds::IndexOf<Kinds>), Make(Kinds())}), ...);
}

const vxArborDefinition Arbor(14, 10, Units::Metric);
const vxHolderDefinition Holder(50, 30, Units::Metric);

/// A bent wall, drawn in the x-z plane.
vxExtrudedSolidDefinition MakeWall(double y, double thickness)
{
    // The outline is an L with an area of 30 * 10 + 10 * 30 = 600, so the volume is 600 times the
    // thickness. A negative thickness leads to the other side of the plane.
    return {{.elements = {vx2dContour<double>(
                 std::vector<vxTPoint2d<double>>{{0, 0}, {30, 0}, {30, 40}, {20, 40}, {20, 10}, {0, 10}, {0, 0}})},
             .planeOffset = y,
             .planeAxis = {0, 1, 0}},
            {0, 0, thickness},
            Units::Metric};
}

vxMeshSolidDefinition MakeWallMesh()
{
    return vxMeshSolidDefinition(CreatePartMesh(MakeWall(0, 5), {}));
}

void AddMills(std::vector<Case>& cases)
{
    MillBody body = {.diameter = 10,
                     .fluteLength = 6,
                     .shoulderLength = 40,
                     .holder = Holder,
                     .arbor = Arbor,
                     .units = Units::Metric};
    AddDefaults(cases, RevolvedToolKinds());
    // One shank is thinner and one thicker than the diameter of 10, so the step is tried both
    // ways.
    for (const double shank : {6.0, 16.0})
    {
        body.shoulder = vxShoulderDefinitionExtender(shank, 20, Units::Metric);
        const std::string name = " with a shank of " + std::to_string(shank);
        cases.push_back({"ball mill" + name, Make(vxSpherMill(body))});
        cases.push_back({"lollipop mill" + name, Make(vxLolMill(body, 5))});
        cases.push_back({"slot mill" + name, Make(vxSlotMill(body, {0.5, CornerRadiusType::Given}))});
    }
    // The body still has the shoulder of 16 from the last round of the loop. Neither the arbor
    // from a mesh nor the extruded holder is a turned shape.
    body.arbor = vxArborDefinition(MakeWallMesh());
    body.holder = vxHolderDefinition(MakeWall(-3, 7));
    cases.push_back({"angular arbor and holder", Make(vxEndMill(body))});
    cases.push_back({"wire", Make(vxWireTool(2, 10, Units::Metric, true))});
    cases.push_back({"wire with a ball", Make(vxWireTool(2, 10, Units::Metric, false))});
}

vx2dContour<double> DrawInsert()
{
    // Each element starts where the one before ended, and the last one returns to the origin. The
    // arc is a half circle of radius 2 about (10, 2).
    vx2dContour<double> insert;
    insert.PushBack(vx2dLine<double>({0, 0}, {10, 0}));
    insert.PushBack(vx2dArc<double>({10, 2}, {10, 0}, {10, 4}, false));
    insert.PushBack(vx2dLine<double>({10, 4}, {3, 4}));
    insert.PushBack(vx2dLine<double>({3, 4}, {0, 0}));
    return insert;
}

void AddTurningTools(std::vector<Case>& cases)
{
    for (const Units units : {Units::Metric, Units::Inch})
    {
        const std::string unit = units == Units::Metric ? " in mm" : " in inches";
        cases.push_back({"triangle" + unit, Make(vxTriangleTurningTool(units))});
        cases.push_back({"diamond" + unit, Make(vxDiamondTurningTool(units))});
        cases.push_back({"parallelogram" + unit, Make(vxParallelogramTurningTool(units))});
        cases.push_back({"square" + unit, Make(vxSquareTurningTool(units))});
        cases.push_back({"pentagon" + unit, Make(vxPentagonalTurningTool(units))});
        cases.push_back({"hexagon" + unit, Make(vxHexagonalTurningTool(units))});
        cases.push_back({"octagon" + unit, Make(vxOctagonalTurningTool(units))});
        cases.push_back({"disc" + unit, Make(vxRoundTurningTool(units))});
        for (std::uint32_t type = 0; type < 5; ++type)
            cases.push_back({"groove " + std::to_string(type) + unit, Make(vxGrooveTurningTool(units, type))});
    }
    const vx2dContour<double> shank(vx2dPolyLine<double>({{0, 0}, {0, -90}, {20, -90}, {20, -10}, {0, 0}}));
    const vxContourTurningSolidDefinition holder(shank, 8, HolderHand::Left, ShankType::Rectangular, Units::Metric);
    cases.push_back({"own outlines", Make(vxContourTurningTool({vxHolderDefinition(holder), 2}, DrawInsert()))});
    const vxCuttingPartDefinition upwards(MakeWall(0, 3));
    // The holder begins 0.1 beside the insert and leads away from it, so the two do not touch.
    const vxHolderDefinition downwards(MakeWall(-0.1, -20));
    cases.push_back({"drawn", Make(vxGenericExtrudedTool(upwards, downwards, Units::Metric))});
    cases.push_back({"drawn, without a holder",
                     Make(vxGenericExtrudedTool(upwards, vxHolderDefinition(Units::Metric), Units::Metric))});
}

void AddSaws(std::vector<Case>& cases)
{
    const SawBody body = {Holder, 4, Units::Metric};
    cases.push_back({"chain saw", Make(vxChainSawTool())});
    // The values are corner radius, nose mode, straight mode, width, length, straight length and
    // upper width. Several meet the limits in GetHalfWidth: a straight length of 500 equals the
    // length, one of 10 is below the corner radius of 20, and a length of 30 ends within a corner
    // of 50. The last radius, 0.0004, is smaller than ChordTolerance.
    const std::pair<const char*, vxChainSawTool::Blade> blades[] = {
        {"straight, then narrower", {20, 0, 0, 100, 500, 300, 80}},
        {"straight, then wider", {20, 0, 0, 60, 500, 300, 80}},
        {"straight to the top", {20, 0, 0, 100, 500, 500, 80}},
        {"narrower from the corner on", {20, 0, 0, 100, 500, 10, 80}},
        {"round tip", {20, 1, 0, 100, 500, 300, 40}},
        {"round tip, then wider", {20, 1, 1, 100, 500, 300, 90}},
        {"as wide as its tip", {20, 1, 1, 100, 500, 300, 40}},
        {"shorter than its corners", {50, 0, 0, 100, 30, 10, 80}},
        {"coarse corners", {0.0004, 0, 0, 100, 500, 300, 80}}};
    for (const auto& [name, blade] : blades)
        cases.push_back({std::string("saw, ") + name, Make(vxChainSawTool(body, blade))});
}

void AddDiamonds(std::vector<Case>& cases)
{
    // Members that are not named keep their defaults. Radii from 0.005 to 50 share one chord
    // tolerance, which is more than half of the smallest radius.
    const std::pair<const char*, vxOpticDiamondTool::Shape> shapes[] = {
        {"default", {}},
        {"cylinder", {.clearanceType = 1}},
        {"no clearance", {.clearanceAngle = 0}},
        {"leaning forwards", {.clearanceAngle = 10, .rakeAngle = 15}},
        {"one side", {.clearanceAngle = 10, .tiltMode = 1}},
        {"one side of a cylinder", {.clearanceType = 1, .clearanceAngle = 10, .tiltMode = 1}},
        {"large", {.radius = 50, .length = 400, .width = 200, .thickness = 100}},
        {"small", {.radius = 0.005, .length = 0.04, .width = 0.02, .thickness = 0.01}},
        {"pointed", {.includedAngle = 40}}};
    for (const auto& [name, shape] : shapes)
        cases.push_back(
            {std::string("diamond, ") + name, Make(vxOpticDiamondTool(Holder, Arbor, shape, Units::Metric))});
}

void AddSpeedShapes(std::vector<Case>& cases)
{
    // The values stand in the order that GetVolumes binds them. A side radius of 20 is less than
    // the flat of 60 / 2 - 3 = 27, so that body ends at 20 of its 80; the one closed before its
    // end stops at 36.8.
    const std::pair<const char*, vxSpeedShapeTool::Dimensions> shapes[] = {
        {"upright", {20, 0, 3, 10, 0, 0, 100, 25}},
        {"leaning flanks, rising bottom", {20, 0, 3, 10, 15, 5, 100, 25}},
        {"sharp corners", {20, 0, 0, 10, 15, 0, 100, 25}},
        {"closed before its end", {20, 0, 3, 10, 0, 0, 100, 80}},
        {"as long as its sides are round", {60, 0, 3, 10, 10, 0, 20, 80}},
        {"round bottom", {10, 0, 5, 10, 0, 0, 100, 25}},
        {"round bottom that ends before the flanks", {10, 0, 5, 10, 15, 0, 100, 60}},
        {"bottom that rises past the flanks", {20, 0, 8, 10, 0, 8, 200, 40}}};
    for (const auto& [name, dimensions] : shapes)
        cases.push_back(
            {std::string("speed shape, ") + name, Make(vxSpeedShapeTool(Holder, Arbor, dimensions, Units::Metric))});
}

void AddGenericTools(std::vector<Case>& cases)
{
    using Matrix = vxMatrix<double, 4, 4>;
    const Matrix turned = RotationMatrixAroundAxis<double>({0, 1, 0}, 30);
    // Moves up by 50 and reverses x. The determinant is negative, so the corners of each triangle
    // run the other way round afterwards.
    Matrix mirrored = Matrix::CreateTranslation({0, 0, 50});
    mirrored(0, 0) = -1;
    // Has no volume at all, so all of its meshes have to be empty.
    cases.push_back({"no parts", Make(vxGenericTool())});
    cases.push_back({"many parts",
                     Make(vxGenericTool({{vxCuttingPartDefinition(MakeWall(0, 3)), turned},
                                         {vxCuttingPartDefinition(10, 20, Units::Metric), {}},
                                         {vxNonCuttingPartDefinition(MakeWallMesh()), mirrored},
                                         {Arbor, Matrix::CreateTranslation({0, 0, 90})},
                                         {Holder, Matrix::CreateTranslation({0, 0, 100})},
                                         {vxHolderDefinition(MakeWall(0, -3)), mirrored}},
                                        Units::Metric))});
}

std::vector<Case> MakeTools()
{
    std::vector<Case> cases;
    AddMills(cases);
    AddTurningTools(cases);
    AddSaws(cases);
    AddDiamonds(cases);
    AddSpeedShapes(cases);
    AddGenericTools(cases);
    return cases;
}

// --- What holds for all of them

struct Range
{
    double min;
    double max;
};

/// Only its height tells of a tool's box where the body is. Inserts have no box until they are drawn.
Range GetHeights(const vxTool& tool, ToolParts::Mask parts)
{
    // Inserts are converted with the tolerance that GetVolumes uses, so height and volume belong
    // to the same polygons.
    const Box box = VisitTool(
        tool,
        [&](const vxTypedExtrudedTool& insert)
        { return ConvertToGenericExtrudedTool(insert, 1e-3).GetBoundingBox(parts); },
        [&](const vxTool& other) { return other.GetBoundingBox(parts); });
    return {box.min.z, box.max.z};
}

/// The parts of an optic diamond are open where they meet.
bool IsHalfOfDiamond(const vxTool& tool, ToolParts::Mask parts)
{
    // True if exactly one of the two shaft parts is asked for. With both or neither, the mesh can
    // be checked like that of other tools.
    const ToolParts::Mask shaft = parts & ToolParts::Shaft;
    return tool.GetKindIndex() == ToolKinds::IndexOf<vxOpticDiamondTool> && shaft != 0 && shaft != ToolParts::Shaft;
}

void ExpectSoundMeshes(const vxTool& tool)
{
    // Keeps the tolerance equally long in both units: 0.003 mm is about 0.000118 inches.
    const double unit = tool.GetUnits() == Units::Metric ? 1 : 25.4;
    const vxToolMeshCreator creator(tool, {.chordTolerance = ChordTolerance / unit});
    // The constraint lets the lambda match only the kinds that have a GetVolumes.
    const Volumes volumes = VisitTool(
        tool,
        [](const auto& known) -> Volumes
            requires requires { GetVolumes(known); } { return GetVolumes(known); });
    for (const ToolParts::Mask parts : {0, 1, 2, 4, 8, 15})
    {
        SCOPED_TRACE(parts);
        const vxTMesh<float> mesh = creator.GetMesh(parts);
        const double volume = volumes.Get(parts);
        EXPECT_EQ(mesh.GetUnits(), tool.GetUnits());
        // Parts that a tool lacks add exactly 0, so no margin is needed. This catches both
        // triangles for a part that is not there and a missing mesh for one that is.
        EXPECT_EQ(mesh.GetTriangles().empty(), volume == 0);
        if (volume == 0 || IsHalfOfDiamond(tool, parts))
            continue;
        EXPECT_TRUE(tests::IsSolid(mesh, volume, 2e-3 * volume));
        const auto [min, max] = GetHeights(tool, parts);
        // Rounding to float grows with the height, so the margin does too. The heights are only
        // limits; a mesh that is too small shows in its volume.
        const double noise = 1e-6 * std::max(std::abs(min), std::abs(max));
        EXPECT_GE(mesh.GetBoundingBox().min.z, min - noise);
        EXPECT_LE(mesh.GetBoundingBox().max.z, max + noise);
    }
}

TEST(vxToolMeshCreator, MakesSolidsOfEveryKindOfTool)
{
    std::set<std::size_t> kinds;
    for (const auto& [name, tool] : MakeTools())
    {
        SCOPED_TRACE(name);
        kinds.insert(tool->GetKindIndex());
        ExpectSoundMeshes(*tool);
        // The tool is changed in place and its volumes are worked out anew, so each sample is
        // checked in both units, whichever it began with.
        tool->SetUnits(tool->GetUnits() == Units::Metric ? Units::Inch : Units::Metric);
        ExpectSoundMeshes(*tool);
    }
    // Samples that share a kind count once. A new kind needs a sample in MakeTools and a
    // GetVolumes, and raises this number.
    EXPECT_EQ(kinds.size(), 42) << "all but saws of which only the thickness is known";
}

TEST(vxToolMeshCreator, PartsDiamondsAtTheCentreOfTheirEdge)
{
    const vxToolMeshCreator creator(vxOpticDiamondTool(), {});
    const vxTMesh<float> lower = creator.GetMesh(ToolParts::CuttingPart);
    const vxTMesh<float> upper = creator.GetMesh(ToolParts::NonCuttingPart);
    EXPECT_FLOAT_EQ(lower.GetBoundingBox().max.z, 0.5F);
    EXPECT_FLOAT_EQ(upper.GetBoundingBox().min.z, 0.5F);
    // No triangles cover the cut, so both halves together have just as many as the whole shaft.
    EXPECT_EQ(lower.GetNumberOfTriangles() + upper.GetNumberOfTriangles(),
              creator.GetMesh(ToolParts::Shaft).GetNumberOfTriangles());
}

TEST(vxToolMeshCreator, DrawsInsideTheToolByTheInset)
{
    constexpr double Inset = 0.01;
    // Parts without a shape keep a holder or arbor from adding to the surface that is measured
    // below.
    const vxHolderDefinition noHolder(Units::Metric);
    const vxArborDefinition noArbor(Units::Metric);
    const Case cases[] = {
        {"saw", Make(vxChainSawTool({noHolder, 4, Units::Metric}, {20, 0, 0, 100, 500, 300, 80}))},
        {"saw with leaning sides", Make(vxChainSawTool({noHolder, 4, Units::Metric}, {20, 0, 1, 100, 500, 300, 80}))},
        {"diamond", Make(vxOpticDiamondTool())},
        {"one side of a diamond",
         Make(vxOpticDiamondTool(noHolder, noArbor, {.clearanceAngle = 10, .tiltMode = 2}, Units::Metric))},
        {"drawn", Make(vxGenericExtrudedTool(vxCuttingPartDefinition(MakeWall(0, 3)), noHolder, Units::Metric))}};
    for (const auto& [name, tool] : cases)
    {
        const vxTMesh<float> exact = vxToolMeshCreator(*tool, {.chordTolerance = 1e-4}).GetMesh(ToolParts::All);
        const vxTMesh<float> inside =
            vxToolMeshCreator(*tool, {.chordTolerance = 1e-4, .inset = Inset}).GetMesh(ToolParts::All);
        // A thin skin has about the volume of surface times inset; edges and corners make a small
        // difference, which the 5 % allow for. The drawn wall has a surface of 2 * 600 + 140 * 3 =
        // 1620, so about 16.2 goes off its 1800.
        const double skin = tests::GetSurface(exact) * Inset;
        EXPECT_TRUE(tests::IsSolid(inside, tests::GetVolume(exact) - skin, 0.05 * skin)) << name;
    }
}

TEST(vxToolMeshCreator, ConvertsPartsInOtherUnits)
{
    struct Parts
    {
        vxCuttingPartDefinition wall{MakeWall(0, 3)};
        vxArborDefinition arbor = Arbor;
        vxHolderDefinition holder = Holder;
    };
    // The same parts exist twice, left in mm and turned into inches. Built into a tool in mm, both
    // have to give the same result.
    const Parts alike;
    Parts converted;
    converted.wall.SetUnits(Units::Inch);
    converted.arbor.SetUnits(Units::Inch);
    converted.holder.SetUnits(Units::Inch);

    const std::pair<const char*, Tool (*)(const Parts&)> kinds[] = {
        {"mill",
         [](const Parts& parts)
         {
             return Make(vxEndMill({.diameter = 10,
                                    .fluteLength = 6,
                                    .shoulderLength = 40,
                                    .holder = parts.holder,
                                    .arbor = parts.arbor,
                                    .units = Units::Metric}));
         }},
        {"mill in an angular holder",
         [](const Parts& parts)
         {
             return Make(vxEndMill({.diameter = 10,
                                    .fluteLength = 6,
                                    .shoulderLength = 40,
                                    .holder = vxHolderDefinition(parts.wall.GetSolid()),
                                    .arbor = parts.arbor,
                                    .units = Units::Metric}));
         }},
        {"mill with a drawn shaft",
         [](const Parts& parts)
         {
             // The solid of the arbor serves as the tip here, so within one shaft a part in inches
             // meets a shank in mm.
             const vxCuttingPartDefinition tip(parts.arbor.GetSolid());
             const vxNonCuttingPartDefinition shank(10, 20, Units::Metric);
             return Make(vxGenericRevolvedTool(parts.holder, parts.arbor, vxToolShaft({tip, shank}), Units::Metric));
         }},
        {"saw",
         [](const Parts& parts)
         { return Make(vxChainSawTool({parts.holder, 4, Units::Metric}, {20, 0, 0, 100, 500, 300, 80})); }},
        {"diamond",
         [](const Parts& parts) { return Make(vxOpticDiamondTool(parts.holder, parts.arbor, {}, Units::Metric)); }},
        {"speed shape",
         [](const Parts& parts)
         { return Make(vxSpeedShapeTool(parts.holder, parts.arbor, {20, 0, 3, 10, 0, 0, 100, 25}, Units::Metric)); }},
        {"drawn",
         [](const Parts& parts) { return Make(vxGenericExtrudedTool(parts.wall, parts.holder, Units::Metric)); }},
        {"many parts",
         [](const Parts& parts)
         {
             const auto placement = vxMatrix<double, 4, 4>::CreateTranslation({0, 0, 50});
             return Make(vxGenericTool({{parts.wall, {}}, {parts.holder, placement}}, Units::Metric));
         }}};
    for (const auto& [name, make] : kinds)
    {
        const ToolMeshPrecision precision{.chordTolerance = ChordTolerance};
        const Tool tool = make(converted);
        // Lengths need no mesh and have to agree to 1e-9; the meshes are in float and get wider
        // margins.
        EXPECT_NEAR(tool->GetPartsLength(ToolParts::All), make(alike)->GetPartsLength(ToolParts::All), 1e-9) << name;
        EXPECT_NEAR(tool->GetShaftAndArborLength(), make(alike)->GetShaftAndArborLength(), 1e-9) << name;
        const vxTMesh<float> expected = vxToolMeshCreator(*make(alike), precision).GetMesh(ToolParts::All);
        const vxTMesh<float> mesh = vxToolMeshCreator(*tool, precision).GetMesh(ToolParts::All);
        EXPECT_EQ(mesh.GetUnits(), Units::Metric) << name;
        EXPECT_LE(GetLength(mesh.GetBoundingBox().min - expected.GetBoundingBox().min), 1e-4F) << name;
        EXPECT_LE(GetLength(mesh.GetBoundingBox().max - expected.GetBoundingBox().max), 1e-4F) << name;
        EXPECT_TRUE(tests::IsSolid(mesh, tests::GetVolume(expected), 1e-5 * tests::GetVolume(expected))) << name;
    }
}

TEST(vxToolMeshCreator, ExtendsSawBlades)
{
    constexpr double Extension = 50;
    const std::pair<const char*, vxChainSawTool::Blade> blades[] = {
        {"narrower at the top, and then not", {20, 0, 0, 100, 500, 300, 80}},
        {"wider at the top", {20, 0, 0, 60, 500, 300, 80}},
        {"shorter than its corners", {50, 0, 0, 100, 30, 10, 80}}};
    for (const auto& [name, blade] : blades)
    {
        const vxChainSawTool saw({Holder, 4, Units::Metric}, blade);
        const vxToolMeshCreator creator(saw, {}, Extension);
        // This width is carried on upwards: the wider of both ends, or, for a blade that ends
        // within its corner, the width reached there. Radius 50 and length 30 give 2 * 45.8 =
        // 91.7.
        const double topWidth = blade.length < blade.cornerRadius ? 2 * GetHalfWidth(saw, blade.length)
                                                                  : std::max(blade.width, blade.upperWidth);
        // An extended blade keeps its full width instead of narrowing, which fills a triangle on
        // either side. The first blade gains 4 * 200 * 20 / 2 = 8000 by this, besides 4 * 100 * 50
        // = 20000 above its old top.
        const double added = blade.width > blade.upperWidth && blade.length > blade.cornerRadius
                                 ? 4 * (blade.length - blade.straightLength) * (blade.width - blade.upperWidth) / 2
                                 : 0;
        const double volume = GetVolumes(saw).cuttingPart + 4 * topWidth * Extension + added;
        EXPECT_TRUE(tests::IsSolid(creator.GetMesh(ToolParts::CuttingPart), volume, 1e-3 * volume)) << name;
        // The holder has to move up with the top of the blade, from 500 to 550 for the first one.
        EXPECT_EQ(creator.GetMesh(ToolParts::Holder).GetBoundingBox().min.z, blade.length + Extension) << name;
    }
}

TEST(CreateSpeedShapeSectionMesh, ShowsTheFrontOfTheBody)
{
    const vxSpeedShapeTool tool(Holder, Arbor, {20, 0, 0, 10, 45, 0, 100, 25}, Units::Metric);
    const vxTMesh<float> section = CreateSpeedShapeSectionMesh(tool, 0.01);
    // At 45 degrees a height of 10 adds 10 on each side, so the section is 20 wide at the bottom
    // and 40 at the top, with an area of 30 * 10 = 300.
    EXPECT_EQ(section.GetBoundingBox(), (vx3dBoundingBox<float>{{0, -20, 0}, {0, 20, 10}}));
    EXPECT_NEAR(tests::GetSurface(section), 300, 1e-3);
    // The section lies at x = 0 and has to face away from the body, which extends towards negative
    // x.
    for (const auto& triangle : section.GetTriangles())
        EXPECT_GT(triangle.normal.x, 0);
}

TEST(vxToolMeshCreator, RefusesToolsThatItCannotMesh)
{
    // Returns a call for EXPECT_THAT to make. It refers to the tool without owning it, so a
    // temporary tool must not be used beyond the same statement.
    const auto mesh = [](const vxTool& tool, double tolerance = 0.01)
    { return [&tool, tolerance] { vxToolMeshCreator(tool, {.chordTolerance = tolerance}); }; };
    const auto saw = [](double corner, double upperWidth)
    {
        return vxChainSawTool({vxHolderDefinition(Units::Metric), 4, Units::Metric},
                              {corner, 0, 1, 100, 60, 300, upperWidth});
    };
    EXPECT_THAT(mesh(vxGenericSawingTool()), tests::Raises(0, u"vxSawingToolMeshCreator: Not implemented!"));
    EXPECT_THAT(mesh(vxChainSawTool(), 1e-6), tests::Raises(0, u" Profile Tolerance must be greater than zero. "));
    // A corner radius of 51 is more than half of the width of 100.
    EXPECT_THAT(mesh(saw(51, 80)),
                tests::Raises(0, u" Lower/ upper blade width is not big enough for the coll det tolernace."));
    // The circle of the corner, of radius 45 about (5, 45), encloses the end of the top at (10,
    // 60), so no line from there can touch it.
    EXPECT_THAT(mesh(saw(45, 20)),
                tests::Raises(0,
                              u" Tool can not be constructed. The upper tool width is to small "
                              u"for the choosen tool height. "));
    const vxSpeedShapeTool flat(Holder, Arbor, {.A = 10, .D = 5, .G = 20}, Units::Metric);
    EXPECT_THAT(mesh(flat), tests::Raises<vxcadcamException>(codes::CantConnectContours));
}

} // namespace
