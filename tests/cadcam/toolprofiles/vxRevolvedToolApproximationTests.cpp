/*
 * Checks the outlines that vxRevolvedToolApproximation draws of revolved tools, with x as the
 * distance from the axis and y as the height. Helpers turn an outline into a polygon and measure
 * its volume or its radius at a height. One group of tests compares radii worked out by hand,
 * another runs many kinds and dimensions through general checks: normed outlines, matching boxes,
 * and parts whose volumes add up to the whole. The rest covers insets, parts that cannot be joined
 * into one outline, parts that are not round, and parts moved down to height 0.
 */
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/profiles/vxRevolvedProfileValidation.h>
#include <cadcam/solids/vxMeshSolidDefinition.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>
#include <cadcam/tools/revolved/visitrevolvedtool.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <functional>
#include <numbers>
#include <set>

namespace
{

using namespace cadcam;
using Contour = vx2dContour<double>;
using Point = vxTPoint2d<double>;
using Points = std::vector<Point>;
using Units = measures::vxMeasurable::Units;
using Tool = misc::vxAutoPointer<vxRevolvedTool>;

// Arcs become chords that stray this little, far less than the 1e-4 allowed where radii are
// compared.
constexpr double ChordTolerance = 1e-6;
// A flank at 45 degrees that touches a corner of radius r passes the corner's centre at a level
// distance of r * Root2. The expected radii below use this.
const double Root2 = std::sqrt(2);

Points GetPoints(const Contour& profile)
{
    return PolygonizeGeometry(profile, ChordTolerance).GetPoints();
}

/// Of the solid that the profile encloses with the axis.
double GetVolume(const Contour& profile)
{
    double volume = 0;
    const Points points = GetPoints(profile);
    for (std::size_t i = 1; i < points.size(); ++i)
    {
        const auto& [x0, y0] = points[i - 1];
        const auto& [x1, y1] = points[i];
        // This is the volume of a cone frustum with a sign: edges that lead up add, edges that
        // lead down take away, and level ones give 0. A closed ring from 4 to 8 of height 10 thus
        // gets 640 pi from its outer side and loses 160 pi at its inner one.
        volume += std::numbers::pi * (y1 - y0) * (x0 * x0 + x0 * x1 + x1 * x1) / 3;
    }
    return volume;
}

/// Where the solid ends at that height.
double GetRadius(const Contour& profile, double height)
{
    // Stays 0 if no edge crosses the height, for instance above the top of the outline.
    double radius = 0;
    const Points points = GetPoints(profile);
    for (std::size_t i = 1; i < points.size(); ++i)
    {
        const auto& [x0, y0] = points[i - 1];
        const auto& [x1, y1] = points[i];
        // An edge counts if exactly one of its ends is above the height. Level edges therefore
        // drop out, which also rules out a division by zero. Where several edges cross, the
        // outermost wins. An edge from (0, 0) to (5, 5) gives 0 + 1 / 5 * 5 = 1 at height 1.
        if ((y0 > height) != (y1 > height))
            radius = std::max(radius, x0 + (height - y0) / (y1 - y0) * (x1 - x0));
    }
    return radius;
}

// The defaults let a case give just the leading sizes: Body({10, 2}) shortens the flutes to 2 and
// keeps the shoulder length of 40.
struct Sizes
{
    double diameter = 10;
    double fluteLength = 20;
    double shoulderLength = 40;
};
struct Shank
{
    double diameter;
    double baseLength;
};

// The holder is 50 wide and 30 high, the arbor 14 wide and 10 high. With the default sizes the
// arbor begins at height 40, so heights below that test the shaft alone.
MillBody Body(const Sizes& sizes = {}, const std::optional<Shank>& shank = {})
{
    MillBody body = {.diameter = sizes.diameter,
                     .fluteLength = sizes.fluteLength,
                     .shoulderLength = sizes.shoulderLength,
                     .holder = vxHolderDefinition(50, 30, Units::Metric),
                     .arbor = vxArborDefinition(14, 10, Units::Metric),
                     .units = Units::Metric};
    // Without a shank the member stays unset and the tool decides on its own how to go on above
    // the flutes.
    if (shank)
        body.shoulder = vxShoulderDefinitionExtender(shank->diameter, shank->baseLength, Units::Metric);
    return body;
}

MillCorner Corner(double radius)
{
    return {radius, CornerRadiusType::Given};
}

// The pointer is to the base type, but the object is a copy of the full kind, so tables can mix
// kinds and GetKindIndex still tells them apart.
template <class Kind>
Tool Make(const Kind& tool)
{
    return misc::MakeAutoPointer<Kind>(tool);
}

// ---------------------------------------------------------------------------------------------------------------------

struct Radius
{
    double height;
    double radius;
};
// Each expected radius is measured on the outline of the whole tool, arbor and holder included.
struct ShapeCase
{
    const char* name;
    Tool tool;
    std::vector<Radius> radii;
};

TEST(vxRevolvedToolApproximation, DrawsEachKind)
{
    const MillFlank flank = {.taperAngle = 45, .outsideDiameter = 30};
    const vxTapTool::Values tap = {Corner(2), 90, 0};
    // A ball of radius 2 at the tip goes over into a cone of 90 degrees. At height 0.4 the ball
    // has radius sqrt(4 - 1.6 * 1.6) = 1.2. The cone touches the ball, so its radius is the height
    // less 2 plus 2 * Root2, which is 1 + 2 * Root2 at height 3.
    const std::vector<Radius> roundedCone = {{0.4, 1.2}, {3, 1 + 2 * Root2}, {30, 5}};
    // The corner's centre is at radius 23 and height 2, so the tool is 25 wide there. The flank
    // then leads inwards at 45 degrees with radius 25 + 2 * Root2 less the height. At the end of
    // the flutes, height 20, that is 5 + 2 * Root2, and the shank keeps it.
    const std::vector<Radius> dovetail = {{2, 25}, {10, 15 + 2 * Root2}, {30, 5 + 2 * Root2}};
    // The barrel is an arc of radius 12 whose centre lies 2 beyond the axis, so it is 10 wide at
    // most. It narrows to radius 5 at height 18, which is sqrt(144 - 49) = sqrt(95) above the
    // widest place. At 5 above that place the radius is sqrt(144 - 25) - 2.
    const double barrelHeight = 18 - std::sqrt(95);
    const std::vector<Radius> barrel = {{barrelHeight, 10}, {barrelHeight + 5, std::sqrt(119) - 2}, {25, 5}};
    // The same arc here touches a corner of 0.1 whose centre is on the axis. The two centres are
    // 12 - 0.1 = 11.9 apart and 2 apart sideways, so the height between them is sqrt(141.61 - 4) =
    // sqrt(137.61).
    const double tangentHeight = std::sqrt(137.61) + 0.1;
    // Stacked from the tip, the parts end at heights 3, 8 and 10. The last case looks into each of
    // them and, at height 11, into the arbor of radius 7.
    const vxToolShaft shaft({vxCuttingPartDefinition(10, 3, Units::Metric),
                             vxNonCuttingPartDefinition(6, 5, Units::Metric),
                             vxCuttingPartDefinition(20, 2, Units::Metric)});

    // Many heights are picked so that round sides give whole numbers: a ball of radius 5 is
    // sqrt(25 - 16) = 3 wide at height 1. Pairs of heights close to each other, such as 19.9 and
    // 20.1, enclose a step. The ball mill with flutes of 2 still shows its ball at height 2, with
    // radius 4, and goes over to the shank of radius 3 above height 5. The flank of a chamfer mill
    // also goes on past its flutes of 5 until it reaches the outside radius of 15.
    const ShapeCase cases[] = {
        {"end mill", Make(vxEndMill(Body())), {{1, 5}, {30, 5}}},
        {"end mill with a narrow shank", Make(vxEndMill(Body({}, Shank(6, 20)))), {{19.9, 5}, {20.1, 3}, {39, 3}}},
        {"end mill with a neck", Make(vxEndMill(Body({}, Shank(16, 30)))), {{19, 5}, {25, 6.5}, {31, 8}, {39, 8}}},
        {"end mill without a shank", Make(vxEndMill(Body({}, Shank(16, 40)))), {{19, 5}, {30, 6.5}, {39.9, 7.985}}},
        {"ball mill with short flutes", Make(vxSpherMill(Body({10, 2}, Shank(6, 2)))), {{2, 4}, {5.1, 3}}},
        {"bull mill", Make(vxBullMill(Body(), 2)), {{0.4, 4.2}, {30, 5}}},
        {"ball mill", Make(vxSpherMill(Body())), {{1, 3}, {30, 5}}},
        {"lollipop mill", Make(vxLolMill(Body(), 6)), {{1, 3}, {8, 4}, {15, 3}, {30, 3}}},
        {"slot mill",
         Make(vxSlotMill(Body({50, 4, 40}, Shank(8, 4)), Corner(2))),
         {{0.8, 24.6}, {3.2, 24.6}, {4.1, 4}, {39, 4}}},
        {"dovetail mill", Make(vxDoveMill(Body({50, 20, 40}), Corner(2), 45)), dovetail},
        {"bore bar", Make(vxBoreBar(Body({50, 20, 40}), Corner(2), 45)), dovetail},
        {"bore bar rounder than it is wide", Make(vxBoreBar(Body(), Corner(8), 0.1)), {{1, 3}, {5, 5}}},
        {"chamfer mill",
         Make(vxChamferMill(Body({2, 5, 40}), Corner(1), flank)),
         {{0.04, 2 - Root2 + 0.28}, {7, 8}, {30, 15}}},
        {"pointed chamfer mill", Make(vxChamferMill(Body({0, 5, 40}), {}, flank)), {{7, 7}, {30, 15}}},
        {"face mill", Make(vxFaceMill(Body(), Corner(2), flank)), {{0.4, 6.2}, {5, 8 + 2 * Root2}, {30, 15}}},
        {"taper mill", Make(vxTaperMill(Body({6, 10, 30}), Corner(0), 45)), {{9, 12}, {20, 23}}},
        {"taper mill with a shank",
         Make(vxTaperMill(Body({6, 10, 30}, Shank(20, 15)), Corner(0), 45)),
         {{9, 12}, {12.5, 11.5}, {20, 10}}},
        {"radius mill", Make(vxRadMill(Body(), 2)), {{1.2, 5.4}, {30, 7}}},
        {"convex-tip mill", Make(vxConvexTipMill(Body({14}), {1, 6, 2})), {{1.2, 5.6}, {3, 7}, {30, 7}}},
        {"lens mill", Make(vxBarrelLensMill(Body(), {1, 6})), {{1.2, 3.6}, {3, 5}, {30, 5}}},
        {"barrel mill", Make(vxBarrelMill()), barrel},
        {"barrel mill whose flank leads over its top",
         Make(vxBarrelMill(Body({20, 8}), {.upperDiameter = 4, .cornerRadius = 1, .profileRadius = 5})),
         {{4, 10}, {8.5, 5 + std::sqrt(4.75)}, {9.1, 2}}},
        {"advanced barrel mill", Make(vxBarrelAdvancedMill()), barrel},
        {"tangent barrel mill", Make(vxBarrelTangentMill()), {{tangentHeight - 5, std::sqrt(119) - 2}, {25, 10}}},
        {"taper barrel mill", Make(vxBarrelTaperMill()), {{1, std::sqrt(7)}, {15.650466081, 8}, {25, 8}}},
        {"drill", Make(vxDrill(Body(), 90)), {{1, 1}, {30, 5}}},
        {"spot drill", Make(vxSpotDrill(Body(), 90)), {{1, 1}, {30, 5}}},
        {"countersink", Make(vxCSink(Body(), Corner(2), 90)), roundedCone},
        {"left-hand tap", Make(vxTapLH(Body(), tap)), roundedCone},
        {"right-hand tap", Make(vxTapRH(Body(), tap)), roundedCone},
        {"tap rounder than it is wide",
         Make(vxTapRH(Body({3}), {Corner(4), 90, 0})),
         {{0.1, std::sqrt(0.79)}, {1, 1.5}, {30, 1.5}}},
        {"centre drill", Make(vxCtrDrill(Body(), {90, 90}, {4, 5})), {{1, 1}, {4, 2}, {6, 3}, {30, 5}}},
        {"centre drill with a short pilot",
         Make(vxCtrDrill(Body(), {90, 90}, {4, 1})),
         {{0.9, 0.9}, {1.1, 2.1}, {30, 5}}},
        {"counterbore", Make(vxCntrBore(Body())), {{1, 5}, {30, 5}}},
        {"reamer", Make(vxReamer(Body(), 0.2)), {{0.5, 4.5}, {30, 5}}},
        {"parts of its own",
         Make(vxGenericRevolvedTool(Body().holder, Body().arbor, shaft, Units::Metric)),
         {{1, 5}, {5, 3}, {9, 10}, {11, 7}}}};
    // Several cases share a kind and count once, as the four end mills do. The number at the end
    // shows when a kind loses its last case.
    std::set<std::size_t> kinds;
    for (const auto& [name, tool, radii] : cases)
    {
        kinds.insert(tool->GetKindIndex());
        const Contour profile = vxRevolvedToolApproximation(*tool).GetProfile(ToolParts::All);
        for (const auto& [height, radius] : radii)
            EXPECT_NEAR(GetRadius(profile, height), radius, 1e-4) << name << " at " << height;
    }
    EXPECT_EQ(kinds.size(), 26);
}

// ---------------------------------------------------------------------------------------------------------------------

struct Kind
{
    // The tool is made by a function and not stored, because the same kind is built for many
    // bodies and may throw for some of them.
    const char* name;
    std::function<Tool(const MillBody&)> make;
    double reach = 0; ///< of flanks that lead out of the tool's box, which knows only its diameter and its shank
};

vxBarrelAdvancedMill MakeAdvancedBarrel(const MillBody& body)
{
    // The diameter and flute length of the body are not used here. Just the shoulder, holder,
    // arbor and units vary from body to body.
    return vxBarrelAdvancedMill({.fluteHeight = {BarrelFluteHeight::UpperDiameter, 10, Units::Metric},
                                 .axialPosition = {BarrelAxialPosition::AxialDistance, 8, Units::Metric},
                                 .radialPosition = {BarrelRadialPosition::RadialDistance, -2, Units::Metric},
                                 .profileRadius = 12,
                                 .corner = Corner(1),
                                 .shoulderLength = body.shoulderLength,
                                 .holder = body.holder,
                                 .arbor = body.arbor,
                                 .units = body.units,
                                 .shoulder = body.shoulder});
}

/// Its flutes end below its widest place.
vxBarrelAdvancedMill MakeWideningBarrel(const MillBody& body)
{
    // The arc of radius 60 is still 9 below its widest place where the flutes end. Its radius
    // there is sqrt(3600 - 81) - 55, about 4.32 of 5, so the outline is cut off while it still
    // leads outwards.
    return vxBarrelAdvancedMill({.fluteHeight = {BarrelFluteHeight::FluteLength, 7, Units::Metric},
                                 .axialPosition = {BarrelAxialPosition::AxialDistance, 16, Units::Metric},
                                 .radialPosition = {BarrelRadialPosition::MaximumDiameter, 10, Units::Metric},
                                 .profileRadius = 60,
                                 .corner = {},
                                 .shoulderLength = body.shoulderLength,
                                 .holder = body.holder,
                                 .arbor = body.arbor,
                                 .units = body.units,
                                 .shoulder = body.shoulder});
}

// The reach is a radius, worked out for a body diameter of 10. Flanks with an outside diameter of
// 16 reach 8, and the radius mill reaches 5 + 3 = 8. The taper mill gains 40 * tan(8 degrees) =
// 5.6 over the longest flutes and so stays below 11. A wider body or longer flutes in MakeBodies
// would need larger values here.
const Kind Kinds[] = {
    {"end mill", [](const MillBody& body) { return Make(vxEndMill(body)); }},
    {"bull mill", [](const MillBody& body) { return Make(vxBullMill(body, 3)); }},
    {"ball mill", [](const MillBody& body) { return Make(vxSpherMill(body)); }},
    {"lollipop mill", [](const MillBody& body) { return Make(vxLolMill(body, 6)); }},
    {"slot mill", [](const MillBody& body) { return Make(vxSlotMill(body, Corner(1))); }},
    {"dovetail mill", [](const MillBody& body) { return Make(vxDoveMill(body, Corner(0.5), 10)); }},
    {"bore bar", [](const MillBody& body) { return Make(vxBoreBar(body, Corner(0.5), 5)); }},
    {"chamfer mill", [](const MillBody& body) { return Make(vxChamferMill(body, Corner(1), {45, 16})); }, 8},
    {"face mill", [](const MillBody& body) { return Make(vxFaceMill(body, Corner(1), {30, 16})); }, 8},
    {"flat face mill", [](const MillBody& body) { return Make(vxFaceMill(body, Corner(0), {90, 16})); }, 8},
    {"taper mill", [](const MillBody& body) { return Make(vxTaperMill(body, Corner(3), 8)); }, 11},
    {"radius mill", [](const MillBody& body) { return Make(vxRadMill(body, 3)); }, 8},
    {"convex-tip mill", [](const MillBody& body) { return Make(vxConvexTipMill(body, {1, 6, 2})); }},
    {"lens mill", [](const MillBody& body) { return Make(vxBarrelLensMill(body, {1, 6})); }},
    {"barrel mill", [](const MillBody& body) { return Make(vxBarrelMill(body, {9, 1, 30})); }},
    {"advanced barrel mill", [](const MillBody& body) { return Make(MakeAdvancedBarrel(body)); }},
    {"advanced barrel mill that widens", [](const MillBody& body) { return Make(MakeWideningBarrel(body)); }},
    {"tangent barrel mill", [](const MillBody& body) { return Make(vxBarrelTangentMill(body, {1, 20})); }},
    {"taper barrel mill", [](const MillBody& body) { return Make(vxBarrelTaperMill(body, {20, 2, 500, 4})); }},
    {"drill", [](const MillBody& body) { return Make(vxDrill(body, 118)); }},
    {"spot drill", [](const MillBody& body) { return Make(vxSpotDrill(body, 90)); }},
    {"countersink", [](const MillBody& body) { return Make(vxCSink(body, Corner(1), 90)); }},
    {"left-hand tap", [](const MillBody& body) { return Make(vxTapLH(body, {Corner(1), 90, 0})); }},
    {"right-hand tap", [](const MillBody& body) { return Make(vxTapRH(body, {Corner(1), 90, 0})); }},
    {"centre drill", [](const MillBody& body) { return Make(vxCtrDrill(body, {118, 60})); }},
    {"counterbore", [](const MillBody& body) { return Make(vxCntrBore(body)); }},
    {"reamer", [](const MillBody& body) { return Make(vxReamer(body, 0.1)); }},
};

/// Shanks that are wider, narrower and as wide, and begin at the flutes, above them and at the arbor.
std::vector<MillBody> MakeBodies()
{
    // Six pairs of lengths remain once flutes longer than the shoulder are skipped, and each gives
    // one body without a shank and nine with one, so 60 in all. Where flutes and shoulder are
    // equally long, the three base lengths coincide and the bodies repeat.
    std::vector<MillBody> bodies;
    for (const double shoulderLength : {4.0, 40.0})
        for (const double fluteLength : {2.0, 4.0, 18.0, 40.0})
        {
            const Sizes sizes = {10, fluteLength, shoulderLength};
            if (fluteLength > shoulderLength)
                continue;
            bodies.push_back(Body(sizes));
            for (const double diameter : {6.0, 10.0, 16.0})
                for (const double baseLength : {fluteLength, (fluteLength + shoulderLength) / 2, shoulderLength})
                    bodies.push_back(Body(sizes, Shank(diameter, baseLength)));
        }
    return bodies;
}

void ExpectSoundOutlines(const vxRevolvedTool& tool, double reach)
{
    const vxRevolvedToolApproximation outlines(tool);
    // The box may be narrower than the flanks, so the larger of box and reach is the limit. A
    // reach of 0 leaves the box alone to decide.
    EXPECT_LE(outlines.GetProfile(ToolParts::Shaft).GetBoundingBox().max.x,
              std::max(reach, tool.GetBoundingBox(ToolParts::Shaft).max.x) + 1e-9);
    double volume = 0;
    // The order matters: the four single parts come first and their volumes are added up, then 15
    // = 1 + 2 + 4 + 8 stands for the whole tool, which is compared with that sum. A difference
    // would mean that joining the parts lost or doubled some of the body.
    for (const ToolParts::Mask parts : {1, 2, 4, 8, 15})
    {
        SCOPED_TRACE(parts);
        const Contour profile = outlines.GetProfile(parts);
        const vx3dBoundingBox<double> box = tool.GetBoundingBox(parts);
        EXPECT_TRUE(vxRevolvedProfileValidation::IsNormedProfile(profile, 1e-5));
        // Without elements there is no box to compare. That is right just for parts without
        // height, such as the part above the flutes when these are as long as the shoulder.
        if (profile.GetElements().empty())
        {
            EXPECT_LE(box.GetSizeZ(), 1e-9);
            continue;
        }
        // The height in the outline is y, but in the tool's box it is z.
        EXPECT_NEAR(profile.GetBoundingBox().min.y, box.min.z, 1e-9);
        EXPECT_NEAR(profile.GetBoundingBox().max.y, box.max.z, 1e-9);
        if (parts != ToolParts::All)
            volume += GetVolume(profile);
        else
            EXPECT_NEAR(GetVolume(profile), volume, 1e-6 * volume);
    }
}

// The argument serves just to deduce the kinds. The fold makes one tool of each with its default
// constructor, so a kind that joins the list is tested without a change here, as long as it has
// such a constructor. The reach of 0 demands that default tools stay within their own box.
template <class... Defaults>
void ExpectSoundDefaults(visiting::KindList<Defaults...>)
{
    (ExpectSoundOutlines(Defaults(), 0), ...);
}

TEST(vxRevolvedToolApproximation, IsSoundWithoutDimensionsGiven)
{
    ExpectSoundDefaults(RevolvedToolKinds());
}

TEST(vxRevolvedToolApproximation, IsSoundWhateverTheDimensions)
{
    const std::vector<MillBody> bodies = MakeBodies();
    for (const Kind& kind : Kinds)
    {
        int count = 0;
        for (const MillBody& body : bodies)
        {
            Tool tool;
            // Just the making of the tool may throw. An exception from the approximation itself is
            // outside this block and fails the test, so an accepted tool must also be drawn.
            try
            {
                tool = kind.make(body);
            }
            catch (const vxcadcamException&) // this kind refuses such dimensions
            {
                continue;
            }
            ++count;
            // The trace spells out the dimensions, as a failure could otherwise not be told from
            // those of the other bodies of this kind.
            const std::string shank = body.shoulder
                                          ? std::to_string(body.shoulder->GetShoulderDiameter()) + " wide from " +
                                                std::to_string(body.shoulder->GetShoulderBaseLength())
                                          : "by default";
            SCOPED_TRACE(std::string(kind.name) + ", flutes " + std::to_string(body.fluteLength) + " of " +
                         std::to_string(body.shoulderLength) + ", shank " + shank);
            ExpectSoundOutlines(*tool, kind.reach);
        }
        // Guards against a kind that refuses all the bodies, which would pass without a single
        // check.
        EXPECT_GT(count, 0) << kind.name;
    }
}

TEST(vxRevolvedToolApproximation, DrawsInsideTheTool)
{
    constexpr double Inset = 0.1;
    // Nothing here catches a refusal, so the kinds in the table must all accept these dimensions.
    MillBody body = Body({10, 18, 40});
    // Arbor and holder get no shape, so the outline of the whole tool ends with the shoulder at
    // height 40.
    body.arbor = vxArborDefinition(Units::Metric);
    body.holder = vxHolderDefinition(Units::Metric);
    for (const Kind& kind : Kinds)
    {
        SCOPED_TRACE(kind.name);
        const Tool tool = kind.make(body);
        const Contour exact = vxRevolvedToolApproximation(*tool).GetProfile(ToolParts::All);
        const Contour inside = vxRevolvedToolApproximation(*tool, {.inset = Inset}).GetProfile(ToolParts::All);
        EXPECT_TRUE(vxRevolvedProfileValidation::IsNormedProfile(inside, 1e-5));
        // The inset lifts the tip by 0.1 but leaves the top where it is, at 40.
        EXPECT_NEAR(inside.GetBoundingBox().min.y, Inset, 1e-9);
        EXPECT_NEAR(inside.GetBoundingBox().max.y, 40, 1e-9);
        // Starts at 0.15, just above the lifted tip, and has 17.5 and 18.5 on either side of the
        // end of the flutes at 18. The inner outline must be narrower at each of these heights.
        for (const double height : {0.15, 0.5, 1.0, 2.0, 5.0, 10.0, 17.5, 18.5, 30.0})
            EXPECT_GT(GetRadius(exact, height), GetRadius(inside, height)) << height;
        // The inset may not take too much either: on the shank the radius shrinks by at most 0.2.
        EXPECT_LE(GetRadius(exact, 30), GetRadius(inside, 30) + 2 * Inset + 1e-9);
    }
}

TEST(vxRevolvedToolApproximation, RefusesInsetsThatLeaveNothing)
{
    // The inset is half of the tool's own diameter, for the end mill 5 of 5, so nothing of its
    // radius is left. The wording of the error depends on the kind.
    const std::pair<Tool, const char16_t*> cases[] = {
        {Make(vxEndMill(Body())), u"profile tolerance larger than toolRadius"},
        {Make(vxBarrelMill()), u"profile tolerance larger than toolRadius"},
        {Make(vxSpherMill(Body())), u"profile tolerance larger than toolRadius or cornerRadius"},
        {Make(vxConvexTipMill(Body(), {1, 6, 2})), u"profile flathnes to large"},
        {Make(vxBarrelLensMill(Body(), {1, 6})), u"Corner radius too large"}};
    for (const auto& [tool, message] : cases)
        EXPECT_THAT([&] { vxRevolvedToolApproximation(*tool, {.inset = tool->GetDiameter() / 2}); },
                    tests::Raises(0, message));
}

TEST(vxRevolvedToolApproximation, HasNoBodyOnTheAxis)
{
    // The pilot has diameter 0 and so is a mere line on the axis. With length 25 it covers the
    // whole of the flutes, which end at 20, and the cutting part has no body while the part above
    // it has one. With length 50 it passes the shoulder at 40 as well, and the constructor raises
    // an error.
    const auto drill = [](double pilotLength) { return vxCtrDrill(Body(), {90, 90}, {0, pilotLength}); };
    const vxRevolvedToolApproximation outlines(drill(25));
    EXPECT_TRUE(outlines.GetBodies(ToolParts::CuttingPart).empty());
    EXPECT_EQ(outlines.GetBodies(ToolParts::NonCuttingPart).size(), 1);
    EXPECT_THAT([&] { vxRevolvedToolApproximation{drill(50)}; },
                tests::Raises<vxcadcamException>(codes::CantConnectContours));
}

// ---------------------------------------------------------------------------------------------------------------------

struct BodyCase
{
    // Points of arbor and holder count their height from the end of the part below, so negative
    // heights reach down around that part. An empty list means that there is no arbor.
    const char* name;
    Points arbor;
    Points holder;
    std::size_t bodyCount;
};

// Goes round counter-clockwise and closes at its first point. Unlike the other outlines it does
// not begin and end on the axis, and as its inner side leads down, GetVolume takes the hole away.
Points Ring(double inner, double outer, double bottom, double top)
{
    return {{inner, bottom}, {outer, bottom}, {outer, top}, {inner, top}, {inner, bottom}};
}

TEST(vxRevolvedToolApproximation, KeepsPartsThatCannotBeJoined)
{
    // The underside at height 5 does not touch the top of the shank, and the rim from radius 6
    // hangs down 5 around the shank of radius 5 without touching its side.
    const Points flangeOver = {{0, 5}, {6, 5}, {6, -5}, {20, -5}, {20, 20}, {0, 20}};
    const Points boredHolder = {{0, 3}, {11, 3}, {11, 0}, {20, 0}, {20, 20}, {0, 20}};
    // The pocket of radius 4 is open at the top, from height 7 to 10. A holder that covers it
    // would enclose a hollow, which one outline that starts and ends on the axis cannot describe.
    const Points hollowArbor = {{0, 0}, {8, 0}, {8, 10}, {4, 10}, {4, 7}, {0, 7}};
    // The end mill's shank has radius 5. A ring from radius 4 rests on its top with a width of 1
    // and joins it to one body. A ring from 5 meets it just along an edge and stays apart, as does
    // one from 6. Two separate rings make three bodies together with the shank.
    const BodyCase cases[] = {{"holder with a pocket around the shank", {}, flangeOver, 2},
                              {"hollow closed by the holder", hollowArbor, {{20, 0}, {20, 20}}, 2},
                              {"pocket of the holder above a ring", Ring(12, 20, 0, 5), boredHolder, 3},
                              {"ring narrower than the shank", {}, Ring(4, 20, 0, 20), 1},
                              {"as wide as the shank", {}, Ring(5, 20, 0, 20), 2},
                              {"wider than the shank", {}, Ring(6, 20, 0, 20), 2},
                              {"around the shank", {}, Ring(6, 20, -10, 20), 2},
                              {"above a gap", {}, Ring(4, 20, 5, 20), 2},
                              {"above a cone", {{8, 0}, {8, 20}, {1, 22}}, Ring(6, 20, 0, 20), 2},
                              {"closed by the holder", Ring(4, 8, 0, 10), {{20, 0}, {20, 20}}, 2},
                              {"two of them", Ring(6, 8, 0, 10), Ring(9, 20, 0, 20), 3},
                              {"one inside the other", Ring(6, 8, 0, 10), Ring(9, 20, -10, 0), 3}};
    for (const auto& [name, arbor, holder, bodyCount] : cases)
    {
        SCOPED_TRACE(name);
        MillBody body = Body();
        body.arbor = vxArborDefinition(arbor, Units::Metric);
        body.holder = vxHolderDefinition(holder, Units::Metric);
        // The braces matter: with parentheses this line would declare a function with a parameter
        // named body. The tool is a temporary, so the outlines must not depend on it later.
        const vxRevolvedToolApproximation outlines{vxEndMill(body)};

        // Adds up the single parts and then takes away the bodies found. What remains must be 0,
        // or else a part was lost or drawn twice.
        double volume = 0;
        for (const ToolParts::Mask part : {1, 2, 4, 8})
            volume += GetVolume(outlines.GetProfile(part));
        const std::vector<Contour> bodies = outlines.GetBodies(ToolParts::All);
        for (const Contour& found : bodies)
        {
            EXPECT_TRUE(vxRevolvedProfileValidation::IsNormedProfile(found, 1e-5));
            volume -= GetVolume(found);
        }
        EXPECT_NEAR(volume, 0, 1e-6);
        EXPECT_EQ(bodies.size(), bodyCount);
        // More than one body cannot be given as one outline. The constructor accepts such tools,
        // and the error comes when the outline is asked for.
        if (bodyCount > 1)
        {
            EXPECT_THAT([&] { return outlines.GetProfile(ToolParts::All); },
                        tests::Raises<vxcadcamException>(codes::CantConnectContours));
        }
    }
}

TEST(vxRevolvedToolApproximation, PartsAboveALeftOutOneAreBodiesOfTheirOwn)
{
    MillBody body = Body();
    body.holder = vxHolderDefinition(30, 30, Units::Metric);
    const vxRevolvedToolApproximation outlines{vxEndMill(body)};
    // The parts keep their heights here. The shank and arbor between flutes and holder are left
    // out, so a gap separates the two, though they belong to one tool.
    EXPECT_EQ(outlines.GetBodies(ToolParts::CuttingPart | ToolParts::Holder).size(), 2);
}

TEST(vxRevolvedToolApproximation, NamesThePartOfAShaftThatDoesNotFit)
{
    const vxCuttingPartDefinition cutter(10, 3, Units::Metric);
    const vxNonCuttingPartDefinition neck(6, 5, Units::Metric);
    // The ring begins at radius 4, while the neck below it has radius 3, so the two do not touch.
    const vxNonCuttingPartDefinition ring(Ring(4, 8, 0, 5), Units::Metric);
    const vxGenericRevolvedTool tool(Body().holder, Body().arbor, vxToolShaft({cutter, neck, ring}), Units::Metric);
    const vxRevolvedToolApproximation outlines(tool);
    EXPECT_THAT(
        [&] { return outlines.GetProfile(ToolParts::Shaft); },
        tests::Raises(codes::CantConnectContours, u"Could not connect passed contours (Shaft: NonCuttingPart: 2)"));
    // GetBodies does not raise the error: cutter and neck form one body and the ring the other.
    EXPECT_EQ(outlines.GetBodies(ToolParts::Shaft).size(), 2) << "it still is a body";
}

TEST(vxRevolvedToolApproximation, HasNoOutlineOfPartsThatAreNotRound)
{
    MillBody body = Body();
    // A mesh has no outline to turn about the axis. The arbor is left out without an error, and
    // the rest of the tool is still drawn.
    body.arbor = vxArborDefinition(vxMeshSolidDefinition(Units::Metric));
    const vxRevolvedToolApproximation outlines{vxEndMill(body)};
    EXPECT_TRUE(outlines.GetProfile(ToolParts::Arbor).GetElements().empty());
    EXPECT_TRUE(outlines.GetBodies(ToolParts::Arbor).empty());
    // Height 50 is above the shaft, which ends at 40, and meets the holder of diameter 50.
    EXPECT_EQ(GetRadius(outlines.GetProfile(ToolParts::All), 50), 25);
}

TEST(vxRevolvedToolApproximation, MovesSeparatePartsDown)
{
    // In the tool the upper part of the shaft spans heights 20 to 40. Here it is expected from 0
    // to 20, and the holder likewise from 0 to 30.
    const vxRevolvedToolApproximation outlines{vxEndMill(Body())};
    Points corners;
    for (const auto& element :
         outlines.GetSeparateProfiles(ToolParts::NonCuttingPart | ToolParts::Holder).GetElements())
        corners.push_back(element->GetEndPoint());
    // Three corners belong to each part. The start of each outline on the axis is missing because
    // just the end points of the elements are collected. The jump from (0, 20) to (25, 0) shows
    // that one contour holds two outlines that are not connected.
    EXPECT_EQ(corners, (Points{{5, 0}, {5, 20}, {0, 20}, {25, 0}, {25, 30}, {0, 30}}));
}

} // namespace
