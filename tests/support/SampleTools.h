/*
 * Builds one tool of each of many kinds, so that a test can run the same check over all of them.
 * MakeSampleTools joins three lists, of mills, of turning tools with inserts and of the rest, and
 * each of these can also be had alone. Every call constructs its tools anew, so a test that
 * changes one leaves later calls as they were. Within one list many tools are built from the same
 * body, holder or sizes, so a change to such a shared value reaches several of them.
 */
#pragma once

#include <cadcam/solids/visitsolid.h>
#include <cadcam/tools/queries/visittool.h>
#include <cadcam/values/matrices.h>

#include <tests/support/Contours.h>
#include <tests/support/Meshes.h>

#include <vector>

/// Tools of every kind, whose values all differ.
namespace tests
{

using ToolPointer = misc::vxAutoPointer<cadcam::vxTool>;
// Handed to each part and each tool that asks for units, so that a body and what is mounted on it
// agree.
constexpr auto Metric = measures::vxUnitsFactory::Metric;

// Holder and arbor are the same whatever the arguments are. The second number of the shoulder
// follows the flute length: 20.3 gives 20.6, which differs from the flute length itself and from a
// shoulder length of 40.7.
inline cadcam::MillBody MakeMillBody(double diameter, double fluteLength, double shoulderLength,
                                     double shoulderDiameter = 8.1)
{
    // Designated initializers have to stand in the order in which MillBody declares its members,
    // or this doesn't compile.
    return {.diameter = diameter,
            .fluteLength = fluteLength,
            .shoulderLength = shoulderLength,
            .holder = cadcam::vxHolderDefinition({{20.1, 0}, {25.3, 10.7}, {25.3, 31}}, Metric),
            .arbor = cadcam::vxArborDefinition(14.3, 10.9, Metric),
            .units = Metric,
            .shoulder = cadcam::vxShoulderDefinitionExtender(shoulderDiameter, fluteLength + 0.3, Metric)};
}

// The kinds that take nothing but the body, such as vxEndMill and vxSpherMill, differ from each
// other only by their class.
inline std::vector<ToolPointer> MakeSampleMills()
{
    using namespace cadcam;
    using misc::MakeAutoPointer;
    // Three different lengths, so that a tool that mixes up two of them gives itself away.
    const auto body = MakeMillBody(10.1, 20.3, 40.7);
    const MillCorner corner{1.3, CornerRadiusType::Given};
    const vxTapTool::Values tap{corner, 91, 7};
    // Each of these three pairs a number with the enumerator that says which measure it is. The
    // enumeration is also the template argument, so the compiler refuses an axial position where a
    // radial one belongs.
    const BarrelDefinition<BarrelFluteHeight> fluteHeight(BarrelFluteHeight::FluteLength, 18, Metric);
    const BarrelDefinition<BarrelAxialPosition> axial(BarrelAxialPosition::AxialDistance, 8.25, Metric);
    const BarrelDefinition<BarrelRadialPosition> radial(BarrelRadialPosition::MaximumDiameter, 20, Metric);
    // Three of the barrel mills get a body of their own, with the diameters 20, 20 and 16 and the
    // shoulder length 30.1, while their shoulder keeps the default of 8.1. The advanced one takes
    // only holder and arbor from the common body and gets its lengths through its own values.
    return {
        MakeAutoPointer<vxSpotDrill>(body, 91.0),
        MakeAutoPointer<vxDrill>(body, 117.0),
        MakeAutoPointer<vxTapRH>(body, tap),
        MakeAutoPointer<vxTapLH>(body, tap),
        MakeAutoPointer<vxReamer>(body, 0.15),
        MakeAutoPointer<vxBoreBar>(body, corner, 5.5),
        MakeAutoPointer<vxCtrDrill>(body, vxCtrDrill::Angles{118, 61}, vxCtrDrill::Pilot{3.1, 5.3}),
        MakeAutoPointer<vxCntrBore>(body),
        MakeAutoPointer<vxCSink>(body, corner, 89.0),
        MakeAutoPointer<vxEndMill>(body),
        MakeAutoPointer<vxSpherMill>(body),
        MakeAutoPointer<vxChamferMill>(body, corner, MillFlank{44, 31}),
        MakeAutoPointer<vxFaceMill>(body, corner, MillFlank{44, 31}),
        MakeAutoPointer<vxSlotMill>(body, corner),
        MakeAutoPointer<vxRadMill>(body, 2.3),
        MakeAutoPointer<vxDoveMill>(body, corner, 5.5),
        MakeAutoPointer<vxTaperMill>(body, corner, 5.5),
        MakeAutoPointer<vxLolMill>(body, 7.3),
        MakeAutoPointer<vxBullMill>(body, 2.3),
        MakeAutoPointer<vxBarrelMill>(MakeMillBody(20, 18, 30.1), vxBarrelMill::Values{10, 1.1, 12}),
        MakeAutoPointer<vxConvexTipMill>(body, vxConvexTipMill::Values{1.1, 12.3, 2.1}),
        MakeAutoPointer<vxBarrelAdvancedMill>(vxBarrelAdvancedMill::Values{.fluteHeight = fluteHeight,
                                                                           .axialPosition = axial,
                                                                           .radialPosition = radial,
                                                                           .profileRadius = 12,
                                                                           .corner = corner,
                                                                           .shoulderLength = 30.1,
                                                                           .holder = body.holder,
                                                                           .arbor = body.arbor,
                                                                           .units = Metric}),
        MakeAutoPointer<vxBarrelTangentMill>(MakeMillBody(20, 20, 30.1), vxBarrelTangentMill::Values{1.1, 12.3}),
        MakeAutoPointer<vxBarrelLensMill>(body, vxBarrelLensMill::Values{1.1, 12.3}),
        MakeAutoPointer<vxBarrelTaperMill>(MakeMillBody(16, 20, 30.1), vxBarrelTaperMill::Values{20, 4.1, 501, 7.9}),
    };
}

// The insert type in each holder matches the class of its tool, so a new kind needs both. Only the
// contour tool goes without makeBody, as its holder is made from an outline.
inline std::vector<ToolPointer> MakeSampleInserts()
{
    using namespace cadcam;
    using misc::MakeAutoPointer;
    using enum HolderInsertType;
    const auto makeBody = [](HolderInsertType type)
    {
        // The height is set after SetDefaults, so that it stays 11 whatever the defaults are.
        vxTurningSolidDefinitionParameters holder{.insertType = type, .hand = HolderHand::Left};
        holder.SetDefaults();
        holder.height = 11;
        return InsertBody{vxHolderDefinition(vxTurningSolidDefinition(holder)), 3.1};
    };
    // Shared by the five regular shapes, from the triangle to the octagon.
    const vxRegularTurningTool::Sizes sizes{1.1, 10.3};
    // A closed quarter of a disc with the radius 4: along the x-axis to (4, 0), round the origin
    // to (0, 4) and back. Each piece starts where the one before it ends.
    const auto outline = MakeContour(vx2dLine<double>({0, 0}, {4, 0}),
                                     vx2dArc<double>({0, 0}, {4, 0}, {0, 4}, false),
                                     vx2dLine<double>({0, 4}, {0, 0}));
    // Holder and insert of the contour tool have the same outline. This holder is a right-hand
    // one, unlike those of makeBody.
    const vxContourTurningSolidDefinition holder(outline, 9, HolderHand::Right, ShankType::Rectangular, Metric);
    return {
        MakeAutoPointer<vxTriangleTurningTool>(makeBody(Triangle), sizes),
        MakeAutoPointer<vxSquareTurningTool>(makeBody(Square), sizes),
        MakeAutoPointer<vxPentagonalTurningTool>(makeBody(Pentagonal), sizes),
        MakeAutoPointer<vxHexagonalTurningTool>(makeBody(Hexagonal), sizes),
        MakeAutoPointer<vxOctagonalTurningTool>(makeBody(Octagonal), sizes),
        MakeAutoPointer<vxDiamondTurningTool>(makeBody(Diamond), vxDiamondTurningTool::Sizes{1.1, 10.3, 54}),
        MakeAutoPointer<vxParallelogramTurningTool>(makeBody(Parallelogram),
                                                    vxParallelogramTurningTool::Sizes{1.1, 84, 10.3, 12.1}),
        MakeAutoPointer<vxRoundTurningTool>(makeBody(Round), 10.3),
        MakeAutoPointer<vxGrooveTurningTool>(makeBody(Groove), GrooveInsert{1, 0.4, 8, 1, 3, 6, 10}),
        MakeAutoPointer<vxContourTurningTool>(InsertBody{vxHolderDefinition(holder), 3.1}, outline),
    };
}

// Tools that are neither mills nor inserts of a turning holder, among them some whose parts are
// extruded, meshes or wires.
inline std::vector<ToolPointer> MakeOtherSampleTools()
{
    using namespace cadcam;
    using misc::MakeAutoPointer;
    // A structured binding has to name every member, so one more in MillBody needs one more name
    // here. Holder and arbor don't depend on the arguments, so 1 will do for each.
    const auto [diameter, fluteLength, shoulderLength, holder, arbor, units, shoulder] = MakeMillBody(1, 1, 1);
    // Used at both ends of the shaft below, with a thinner part that doesn't cut between them.
    const vxCuttingPartDefinition disc(30, 4, Metric);
    // A right-angled triangle with the sides 4, 3 and 5. The first point is repeated to close it.
    const auto outline = MakeContour(vx2dPolyLine<double>({{0, 0}, {4, 0}, {4, 3}, {0, 0}}));
    const vxExtrudedSolidDefinition prism({{outline}, 2.5, {0, 1, 0}}, {0, 0, 7}, Metric);
    const vxHolderDefinition cube{vxMeshSolidDefinition(Cube<double>())};
    // Turns two parts of the generic tool about the z-axis. The other two get an empty placement,
    // so that both cases occur.
    const auto turned = RotationMatrixAroundAxis<double>({0, 0, 1}, 0.3);

    // Made ahead of the list because it still needs its name. The pointer is const, the tool
    // behind it is not.
    const auto drawn = MakeAutoPointer<vxGenericRevolvedTool>(
        holder, arbor, vxToolShaft({disc, vxNonCuttingPartDefinition(8, 30, Metric), disc}), Metric);
    // The name has a letter outside ASCII, so that a test notices where text is cut down to single
    // bytes.
    drawn->SetName(u"drawn \u00e4");
    return {
        drawn,
        MakeAutoPointer<vxGenericExtrudedTool>(vxCuttingPartDefinition(prism), cube, Metric),
        MakeAutoPointer<vxWireTool>(0.3, 120.0, Metric, true),
        MakeAutoPointer<vxGenericSawingTool>(SawBody{holder, 5.1, Metric}),
        MakeAutoPointer<vxChainSawTool>(SawBody{holder, 5.1, Metric},
                                        vxChainSawTool::Blade{20, 0, 1, 100.1, 500.1, 300.1, 80.1}),
        MakeAutoPointer<vxGenericTool>(
            std::vector<PlacedToolPart>{{vxCuttingPartDefinition(prism), turned},
                                        {cube, {}},
                                        {arbor, turned},
                                        {vxNonCuttingPartDefinition(vxWireSolidDefinition(1, 2, Metric, false)), {}}},
            Metric),
        MakeAutoPointer<vxOpticDiamondTool>(
            holder, arbor, vxOpticDiamondTool::Shape{0.6, 61, 1, 24, -14, 3, 4.1, 2.1, 0.9}, Metric),
        MakeAutoPointer<vxSpeedShapeTool>(holder, arbor, vxSpeedShapeTool::Dimensions{1, 2, 3, 4, 5, 6, 7, 8}, Metric),
    };
}

// The order is fixed: 25 mills at the indices 0 to 24, then 10 inserts up to 34, then 8 others up
// to 42. A tool added to an earlier list moves all that follow.
inline std::vector<ToolPointer> MakeSampleTools()
{
    std::vector<ToolPointer> tools = MakeSampleMills();
    // Both lists are complete before the first is appended, and they live until the loop ends.
    // Their elements are const here, so the pointers are copied, not moved.
    for (const auto& some : {MakeSampleInserts(), MakeOtherSampleTools()})
        tools.insert(tools.end(), some.begin(), some.end());
    return tools;
}

} // namespace tests
