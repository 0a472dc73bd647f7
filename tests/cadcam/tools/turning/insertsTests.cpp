/*
 * Checks how the turning tools behave as plain values: which sizes they get by default, when two
 * of them are equal, and which sizes and holders they refuse. The readers flatten a tool into an
 * array of numbers, so one generic check or one comparison covers it whole. Tools with chosen
 * sizes get their holder and thickness from a small helper, and the sizes come second. Refusals
 * are compared as lists of error codes, with the error of the tool's kind before its cause. The
 * last tests call the check of the corner radius directly, without making a tool.
 */
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/errors/codes.h>
#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>
#include <cadcam/tools/turning/cornerradii.h>
#include <cadcam/tools/turning/vxContourTurningTool.h>
#include <cadcam/tools/turning/vxDiamondTurningTool.h>
#include <cadcam/tools/turning/vxGrooveTurningTool.h>
#include <cadcam/tools/turning/vxHexagonalTurningTool.h>
#include <cadcam/tools/turning/vxOctagonalTurningTool.h>
#include <cadcam/tools/turning/vxParallelogramTurningTool.h>
#include <cadcam/tools/turning/vxPentagonalTurningTool.h>
#include <cadcam/tools/turning/vxRoundTurningTool.h>
#include <cadcam/tools/turning/vxSquareTurningTool.h>
#include <cadcam/tools/turning/vxTriangleTurningTool.h>

#include <tests/support/Exceptions.h>
#include <tests/support/ToolValues.h>

#include <gtest/gtest.h>

#include <functional>

namespace
{

using namespace cadcam;
using namespace cadcam::codes;
using std::array;
using Units = measures::vxUnitsFactory::Units;
using Codes = std::vector<std::uint32_t>;

// The insert type has to suit the tool that gets this body: a triangle in a holder for squares is
// refused with InvalidHolder. The thickness of 3 is only a valid filler for tests that look at
// other values.
InsertBody Body(HolderInsertType insertType, double thickness = 3)
{
    return {vxHolderDefinition(vxTurningSolidDefinition(Units::Metric, insertType)), thickness};
}

// Takes the common base class, so one reader serves triangles, squares, pentagons, hexagons and
// octagons. The order, radius before diameter, is that of the Sizes the tests fill in.
array<double, 2> ReadRegular(const vxRegularTurningTool& insert)
{
    return {insert.GetCornerRadius(), insert.GetInscribedCircleDiameter()};
}
array<double, 3> ReadDiamond(const vxDiamondTurningTool& insert)
{
    return {insert.GetCornerRadius(), insert.GetInscribedCircleDiameter(), insert.GetFormAngle()};
}
array<double, 4> ReadParallelogram(const vxParallelogramTurningTool& insert)
{
    // The order has to match the braces from which the tests make a parallelogram: radius, angle,
    // width, edge. Two swapped getters would look like a fault of the tool.
    return {insert.GetCornerRadius(), insert.GetFormAngle(), insert.GetWidth(), insert.GetCuttingEdgeLength()};
}
array<double, 7> ReadGroove(const vxGrooveTurningTool& insert)
{
    // The binding names each field of GrooveInsert, so it stops compiling when a field is added or
    // removed, and the reader can't silently miss one.
    const auto& [type, cornerRadius, A, B, C, D, E] = insert.GetInsert();
    // The type becomes a double to fit into the same array as the lengths; such small whole
    // numbers stay exact.
    return {double(type), cornerRadius, A, B, C, D, E};
}

TEST(Inserts, HaveSizesFromTheCatalogueOfEitherUnit)
{
    const array metric = {1.0, 10.0};
    // The sizes in inches are round numbers of their own, not converted ones: 10 mm would be
    // 0.3937 inches, not 0.39. The comparisons are exact, so a default that is computed by
    // conversion would fail.
    const array inches = {0.039, 0.39};
    EXPECT_EQ(ReadRegular(vxTriangleTurningTool(Units::Metric)), metric);
    EXPECT_EQ(ReadRegular(vxSquareTurningTool(Units::Metric)), metric);
    EXPECT_EQ(ReadRegular(vxPentagonalTurningTool(Units::Inch)), inches);
    EXPECT_EQ(ReadRegular(vxHexagonalTurningTool(Units::Inch)), inches);
    EXPECT_EQ(ReadRegular(vxOctagonalTurningTool(Units::Inch)), inches);
    EXPECT_EQ(ReadDiamond(vxDiamondTurningTool(Units::Inch)), (array{0.039, 0.39, 55.0}));
    EXPECT_EQ(ReadParallelogram(vxParallelogramTurningTool(Units::Metric)), (array{1.0, 85.0, 10.0, 12.0}));
    EXPECT_EQ(vxRoundTurningTool(Units::Inch).GetDiameter(), 0.39);
    EXPECT_EQ(ReadGroove(vxGrooveTurningTool(Units::Metric)), (array<double, 7>{0, 0.5, 8, 4, 5, 6, 0}));
    // The second argument picks the groove type, and the sizes change with it: type 4 has a slope
    // E of 20 degrees and a D below B, while type 0 above has no slope and a D above B.
    EXPECT_EQ(ReadGroove(vxGrooveTurningTool(Units::Inch, 4)), (array<double, 7>{4, 0.02, 0.39, 0.16, 0.2, 0.08, 20}));
    // Types 0 and 4 are compared in full above; for those between them only the type itself is
    // checked.
    for (const std::uint32_t type : {1U, 2U, 3U})
        EXPECT_EQ(vxGrooveTurningTool(Units::Metric, type).GetInsert().grooveType, type);

    // The units must reach the holder and the arbor too, or one tool would mix millimetres and
    // inches.
    const vxTriangleTurningTool inch(Units::Inch);
    EXPECT_EQ(inch.GetThickness(), 0.11);
    EXPECT_EQ(inch.GetUnits(), Units::Inch);
    EXPECT_EQ(inch.GetHolder().GetUnits(), Units::Inch);
    EXPECT_EQ(inch.GetArbor().GetUnits(), Units::Inch);
    // A tool with an outline of its own has no default shape; the outline stays empty until one is
    // passed in.
    EXPECT_TRUE(vxContourTurningTool(Units::Metric).GetContour().GetElements().empty());
}

// Every call hands over pairs of values, a function that makes a tool from such values and a
// reader that gets them back. The order of the pairs, of v[0], v[1] and so on, and of the reader's
// result must agree. Length marks what is measured in the tool's units, Number what isn't, such as
// angles and the groove type.
TEST(Inserts, CopyCompareAndConvertTheValuesOfTheirKind)
{
    using enum HolderInsertType;
    using tests::CheckToolValues, tests::Length, tests::Number;
    using Regular = vxRegularTurningTool::Sizes;
    const array regular = {Length(1, 1.1), Length(10, 11)};
    CheckToolValues(
        "triangle",
        regular,
        [](auto v) { return vxTriangleTurningTool(Body(Triangle), Regular{v[0], v[1]}); },
        ReadRegular);
    CheckToolValues(
        "square", regular, [](auto v) { return vxSquareTurningTool(Body(Square), Regular{v[0], v[1]}); }, ReadRegular);
    CheckToolValues(
        "pentagon",
        regular,
        [](auto v) { return vxPentagonalTurningTool(Body(Pentagonal), Regular{v[0], v[1]}); },
        ReadRegular);
    CheckToolValues(
        "hexagon",
        regular,
        [](auto v) { return vxHexagonalTurningTool(Body(Hexagonal), Regular{v[0], v[1]}); },
        ReadRegular);
    CheckToolValues(
        "octagon",
        regular,
        [](auto v) { return vxOctagonalTurningTool(Body(Octagonal), Regular{v[0], v[1]}); },
        ReadRegular);
    CheckToolValues(
        "diamond",
        array{Length(1, 1.1), Length(10, 11), Number(55, 35)},
        [](auto v) { return vxDiamondTurningTool(Body(Diamond), {v[0], v[1], v[2]}); },
        ReadDiamond);
    // The second angle, 90 degrees, is the largest one allowed, so the pair also reaches the end
    // of the range.
    CheckToolValues(
        "parallelogram",
        array{Length(1, 1.1), Number(85, 90), Length(10, 11), Length(12, 13)},
        [](auto v) { return vxParallelogramTurningTool(Body(Parallelogram), {v[0], v[1], v[2], v[3]}); },
        ReadParallelogram);
    CheckToolValues(
        "disc",
        array{Length(10, 11)},
        [](auto v) { return vxRoundTurningTool(Body(Round), v[0]); },
        [](const auto& insert) { return array{insert.GetDiameter()}; });
    // The values must fit together in either groove type: A stays above C, D above B, and the
    // radius of 0.5 is just half of B = 1, the largest corner for that width.
    CheckToolValues(
        "groove",
        array{Number(1, 0), Length(0.4, 0.5), Length(8, 9), Length(1, 1.1), Length(3, 4), Length(6, 7), Number(10, 11)},
        [](auto v)
        {
            // All values travel as doubles, and braces don't accept a double for an unsigned
            // integer, so the type is cast back first.
            const auto type = static_cast<std::uint32_t>(v[0]);
            return vxGrooveTurningTool(Body(Groove), {type, v[1], v[2], v[3], v[4], v[5], v[6]});
        },
        ReadGroove);
    // These pairs differ far less than the others, by 1e-9 in the outline and 1e-11 in the
    // thickness, to try how finely the tools are told apart.
    CheckToolValues(
        "own outline",
        array{Length(1, 1 + 1e-9), Length(3, 3 + 1e-11)},
        [](auto v)
        {
            // A single line will do, as the constructor also takes an outline that isn't closed.
            // Its end point carries v[0], which the reader gets back as x.
            vx2dContour<double> open;
            open.PushBack(vx2dLine<double>({0, 0}, {v[0], 1}));
            return vxContourTurningTool(Body(Triangle, v[1]), open);
        },
        [](const auto& insert) { return array{insert.GetContour().GetEndPoint().x, insert.GetThickness()}; });
}

TEST(Inserts, CompareTheirBody)
{
    const auto make = [](const InsertBody& body) { return vxRoundTurningTool(body, 10); };
    const vxRoundTurningTool insert = make(Body(HolderInsertType::Round));
    vxTurningSolidDefinitionParameters parameters{.insertType = HolderInsertType::Round};
    parameters.SetDefaults();
    // Comes after SetDefaults, so the holder is the default one but for A, and this difference
    // alone has to make the tools unequal.
    parameters.dimensions.A += 1;
    const vxHolderDefinition otherHolder{vxTurningSolidDefinition(parameters)};
    // The tolerance for the thickness lies between these two differences: 1e-13 still counts as
    // equal, 1e-11 doesn't.
    EXPECT_TRUE(make(Body(HolderInsertType::Round, 3 + 1e-13)) == insert);
    EXPECT_FALSE(make(Body(HolderInsertType::Round, 3 + 1e-11)) == insert);
    EXPECT_FALSE(make({otherHolder, 3}) == insert);
    // Tools of different kinds are unequal whatever their sizes are.
    EXPECT_FALSE(insert == vxTriangleTurningTool(Units::Metric));
}

// An insert alone has no place: where it lies depends on the holder, and the outline functions
// work that out. Code that needs its extent must not take it from the tool, whose box is
// uninitialised and whose cutting length is 0.
TEST(Inserts, LeaveTheirPlaceToOutlines)
{
    const vxRoundTurningTool insert(Units::Metric);
    EXPECT_FALSE(insert.GetBoundingBox(ToolParts::All).IsInitialized());
    EXPECT_EQ(insert.GetCuttingPartLength(), 0);
}

// ---------------------------------------------------------------------------------------------------------------------

/// A holder that clamps the insert in two places, as far from its edge as G and H say.
InsertBody ClampedBody(HolderInsertType insertType, double G, double H)
{
    // G and H are set after SetDefaults, so that the defaults can't replace the values under test.
    vxTurningSolidDefinitionParameters parameters{.insertType = insertType, .holderType = 8};
    parameters.SetDefaults();
    parameters.dimensions.G = G;
    parameters.dimensions.H = H;
    return {vxHolderDefinition(vxTurningSolidDefinition(parameters)), 3};
}

// Each case makes a tool and throws it away; only the errors count. An empty list of codes means
// that the tool was accepted, so valid limits stand next to values just beyond them.
TEST(Inserts, RefuseValuesThatDontFit)
{
    using enum HolderInsertType;
    // A holder made from plain measures instead of a turning solid. It has no insert type to
    // compare, so it is refused with an error other than that for a wrong insert type.
    const InsertBody cylinder = {vxHolderDefinition(50, 30, Units::Metric), 3};
    const auto makeGroove = [](const GrooveInsert& insert) { vxGrooveTurningTool(Body(Groove), insert); };
    struct Case
    {
        const char* name;
        std::function<void()> make;
        Codes errorCodes; ///< that of the kind, and what it wraps
    };
    // The order of the checks shows in the codes: a triangle in a holder for squares with a
    // thickness of 1e-12 reports the thickness, and groove type 5 reports the type although its
    // sizes are all zero. Limits follow from the sizes: a circle of 10 allows a corner of 5 but
    // not 5.000001, and clamps at 4.9 but not at 5. For the parallelogram, 3.001 is just over half
    // of 12 * sin(30) = 6. Groove type 0 accepts D equal to B, type 1 doesn't. An angle of
    // 89.99999999999 passes the range check and fails later, with code 0.
    const Case cases[] = {
        {"thickness",
         [] { vxTriangleTurningTool(Body(Square, 1e-12), {1, 10}); },
         {CantMakeTypedExtrudedTool, ThicknessNotPositive}},
        {"holder for squares",
         [] { vxTriangleTurningTool(Body(Square), {1, 10}); },
         {CantMakeTriangleTurningTool, InvalidHolder}},
        {"round holder",
         [&] { vxTriangleTurningTool(cylinder, {1, 10}); },
         {CantMakeTriangleTurningTool, UnhandledRevolvedSolid}},
        {"triangle: half the circle", [] { vxTriangleTurningTool(Body(Triangle), {5, 10}); }, {}},
        {"triangle: corner",
         [] { vxTriangleTurningTool(Body(Triangle), {5.000001, 10}); },
         {CantMakeTriangleTurningTool, CornerExceedsInscribedCircle}},
        {"square: no corner",
         [] { vxSquareTurningTool(Body(Square), {0, 10}); },
         {CantMakeSquareTurningTool, CornerRadiusNotPositive}},
        {"hexagon: no diameter",
         [] { vxHexagonalTurningTool(Body(Hexagonal), {1, 0}); },
         {CantMakeHexagonalTurningTool, InscribedCircleNotPositive}},
        {"octagon: corner",
         [] { vxOctagonalTurningTool(Body(Octagonal), {6, 10}); },
         {CantMakeOctagonalTurningTool, CornerExceedsInscribedCircle}},
        {"pentagon: clamped", [] { vxPentagonalTurningTool(ClampedBody(Pentagonal, 4.9, 4.9), {1, 10}); }, {}},
        {"pentagon: clamp G",
         [] { vxPentagonalTurningTool(ClampedBody(Pentagonal, 5, 3), {1, 10}); },
         {CantMakePentagonalTurningTool, HolderGExceedsInsert}},
        {"disc: clamp H",
         [] { vxRoundTurningTool(ClampedBody(Round, 3, 5), 10); },
         {CantMakeRoundTurningTool, HolderHExceedsInsert}},
        {"disc: no diameter",
         [] { vxRoundTurningTool(Body(Round), 0); },
         {CantMakeRoundTurningTool, RoundInsertNotPositive}},
        {"diamond: angle of 0",
         [] { vxDiamondTurningTool(Body(Diamond), {1, 10, 0}); },
         {CantMakeDiamondTurningTool, FormAngleOutOfRange}},
        {"diamond: corner",
         [] { vxDiamondTurningTool(Body(Diamond), {6, 10, 55}); },
         {CantMakeDiamondTurningTool, CornerExceedsInscribedCircle}},
        {"parallelogram: right angle", [] { vxParallelogramTurningTool(Body(Parallelogram), {1, 90, 10, 12}); }, {}},
        {"parallelogram: angle",
         [] { vxParallelogramTurningTool(Body(Parallelogram), {1, 90.0001, 10, 12}); },
         {CantMakeParallelogramTurningTool, FormAngleOutOfRange}},
        {"parallelogram: width",
         [] { vxParallelogramTurningTool(Body(Parallelogram), {1, 80, 0, 12}); },
         {CantMakeParallelogramTurningTool, WidthNotPositive}},
        {"parallelogram: edge",
         [] { vxParallelogramTurningTool(Body(Parallelogram), {1, 80, 10, 0}); },
         {CantMakeParallelogramTurningTool, CuttingEdgeNotPositive}},
        {"parallelogram: corner",
         [] { vxParallelogramTurningTool(Body(Parallelogram), {3.001, 30, 10, 12}); },
         {CantMakeParallelogramTurningTool, InvalidInsertCorner}},
        {"groove: type", [&] { makeGroove({5, 0, 0, 0, 0, 0, 0}); }, {CantMakeGrooveTurningTool, UnknownGrooveType}},
        {"groove: no corner",
         [&] { makeGroove({0, 0, 8, 4, 5, 6, 0}); },
         {CantMakeGrooveTurningTool, CornerRadiusNotPositive}},
        {"groove: no width",
         [&] { makeGroove({0, 1, 8, 4, 5, 0, 0}); },
         {CantMakeGrooveTurningTool, GrooveLengthNotPositive}},
        {"groove: angle",
         [&] { makeGroove({1, 0.5, 8, 1, 3, 6, 90}); },
         {CantMakeGrooveTurningTool, GrooveEOutOfRange}},
        {"groove: angle, nearly",
         [&] { makeGroove({1, 0.5, 8, 1, 3, 6, 89.99999999999}); },
         {CantMakeGrooveTurningTool, 0}},
        {"groove: A and C",
         [&] { makeGroove({0, 0.5, 5, 4, 5, 6, 0}); },
         {CantMakeGrooveTurningTool, GrooveANotAboveC}},
        {"groove 0: as wide as the body", [&] { makeGroove({0, 0.5, 8, 6, 5, 6, 0}); }, {}},
        {"groove 2: B and D",
         [&] { makeGroove({2, 0.5, 8, 6.1, 5, 6, 0}); },
         {CantMakeGrooveTurningTool, GrooveDBelowB}},
        {"groove 1: B and D",
         [&] { makeGroove({1, 0.5, 8, 6, 5, 6, 0}); },
         {CantMakeGrooveTurningTool, GrooveDNotAboveB}},
        {"groove 3: B and D",
         [&] { makeGroove({3, 0.5, 8, 6, 5, 6, 0}); },
         {CantMakeGrooveTurningTool, GrooveBNotAboveD}},
        {"groove 0: corner",
         [&] { makeGroove({0, 2.001, 8, 4, 5, 6, 0}); },
         {CantMakeGrooveTurningTool, InvalidInsertCorner}},
        {"groove 1: corner",
         [&] { makeGroove({1, 0.501, 8, 1, 3, 6, 10}); },
         {CantMakeGrooveTurningTool, InvalidInsertCorner}}};
    for (const Case& tested : cases)
        EXPECT_EQ(tests::GetErrorCodes(tested.make), tested.errorCodes) << tested.name;
}

TEST(Inserts, AllowCornersUpToTheInscribedCircleOfASlopingTooth)
{
    const double slope = std::atan(4.0 / 3) * 180 / std::acos(-1); // the tooth is a triangle with the sides 3, 4 and 5
    // The inscribed circle of this triangle has a radius of (3 + 4 - 5) / 2 = 1, so corners a
    // millionth below and above 1 must get different answers. Type 2 is tried with a D above B =
    // 3, type 4 with one just below it.
    for (const auto& [type, D] : {std::pair(2U, 6.0), std::pair(4U, 2.9999999)})
    {
        EXPECT_TRUE(IsCornerRadiusValid(GrooveInsert{type, 0.999999, 8, 3, 4, D, slope})) << type;
        EXPECT_FALSE(IsCornerRadiusValid(GrooveInsert{type, 1.000001, 8, 3, 4, D, slope})) << type;
    }
}

// A radius that is too large merely gives false. Sizes for which the question makes no sense, such
// as a negative diameter, an angle of 91 degrees or groove type 7, throw instead, so callers must
// be ready for both.
TEST(IsCornerRadiusValid, NamesWhatIsImpossible)
{
    // The three messages share this prefix and the error code 0, so the expectations below give
    // only the part that differs.
    const auto raises = [](const char16_t* message)
    { return tests::Raises(0, misc::vxstring(u"`anonymous-namespace'::Validate: ") + message); };
    EXPECT_THAT([] { (void)IsCornerRadiusValid(vxRegularTurningTool::Sizes{1, -1}); },
                raises(u"Inscribed circle diameter must be greater than zero."));
    EXPECT_THAT([] { (void)IsCornerRadiusValid(vxParallelogramTurningTool::Sizes{1, 91, 5, 5}); },
                raises(u"Form angle must be within (0..90] range"));
    EXPECT_THAT([] { (void)IsCornerRadiusValid(GrooveInsert{7, 1, 8, 4, 5, 6, 0}); }, raises(u"Invalid groove type."));
}

} // namespace
