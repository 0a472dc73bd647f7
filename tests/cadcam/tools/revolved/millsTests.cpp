/*
 * Tests the revolved mills and drills through their constructors, getters, comparison and unit
 * conversion. Small helpers build a body, corner or shoulder with usual values, so that a test
 * states only what matters to it. Shoulders left out are derived by the mill, and several tests
 * depend on whether one was given. Refusals are tables of calls with the error codes expected, run
 * by one common function. The last tests rebuild mills from what their getters return and expect
 * equal tools.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/tools/revolved/vxBarrelAdvancedMill.h>
#include <cadcam/tools/revolved/vxBarrelLensMill.h>
#include <cadcam/tools/revolved/vxBarrelMill.h>
#include <cadcam/tools/revolved/vxBarrelTangentMill.h>
#include <cadcam/tools/revolved/vxBarrelTaperMill.h>
#include <cadcam/tools/revolved/vxBoreBar.h>
#include <cadcam/tools/revolved/vxBullMill.h>
#include <cadcam/tools/revolved/vxCSink.h>
#include <cadcam/tools/revolved/vxChamferMill.h>
#include <cadcam/tools/revolved/vxCntrBore.h>
#include <cadcam/tools/revolved/vxConvexTipMill.h>
#include <cadcam/tools/revolved/vxCtrDrill.h>
#include <cadcam/tools/revolved/vxDoveMill.h>
#include <cadcam/tools/revolved/vxDrill.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxFaceMill.h>
#include <cadcam/tools/revolved/vxLolMill.h>
#include <cadcam/tools/revolved/vxRadMill.h>
#include <cadcam/tools/revolved/vxReamer.h>
#include <cadcam/tools/revolved/vxSlotMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>
#include <cadcam/tools/revolved/vxSpotDrill.h>
#include <cadcam/tools/revolved/vxTapLH.h>
#include <cadcam/tools/revolved/vxTapRH.h>
#include <cadcam/tools/revolved/vxTaperMill.h>

#include <tests/support/Exceptions.h>
#include <tests/support/ToolValues.h>

#include <gtest/gtest.h>

#include <array>
#include <functional>
#include <limits>
#include <random>

namespace
{

using namespace cadcam;
using namespace cadcam::codes;
using Units = measures::vxUnitsFactory::Units;
using Codes = std::vector<std::uint32_t>;
using Shoulder = vxShoulderDefinitionExtender;

constexpr double Tolerance = 1e-9; // of lengths in millimetres, after a few calculations
// Comparisons with it are false, so a check written as x <= 0 would let it pass.
constexpr double NoNumber = std::numeric_limits<double>::quiet_NaN();

// The three lengths that tests vary most; a test that names none gets a mill of 10 with flutes of
// 20 below an arbor that begins at 40.
struct Sizes
{
    double diameter = 10;
    double fluteLength = 20;
    double shoulderLength = 40;
};

// Without a shoulder the mill derives one from its own shape, and may refuse while doing so. Give
// one where a test is about another value, so that the derived shoulder can't fail first.
MillBody Body(const Sizes& sizes = {}, std::optional<Shoulder> shoulder = {})
{
    return {.diameter = sizes.diameter,
            .fluteLength = sizes.fluteLength,
            .shoulderLength = sizes.shoulderLength,
            .holder = vxHolderDefinition(50, 30, Units::Metric),
            .arbor = vxArborDefinition(14, 10, Units::Metric),
            .units = Units::Metric,
            .shoulder = std::move(shoulder)};
}

// May throw by itself: the refusal tests call it alone with a diameter or base of 0.
Shoulder MakeShoulder(double diameter, double baseLength)
{
    return {diameter, baseLength, Units::Metric};
}

// Makes the radius count; the types None and Full ignore it.
MillCorner Given(double radius)
{
    return {radius, CornerRadiusType::Given};
}

// ---------------------------------------------------------------------------------------------------------------------

struct Dimensions
{
    Sizes sizes;
    // What the mill is expected to derive, as no shoulder is given in the tests that use this.
    double shoulderDiameter, shoulderBaseLength;
};

// For mills that derived their shoulder; one with a given shoulder fails the last check. The name
// goes into the trace because the same lines check many mills.
void ExpectDimensions(const vxTypedRevolvedTool& mill, const Dimensions& expected, const char* name)
{
    SCOPED_TRACE(name);
    EXPECT_NEAR(mill.GetDiameter(), expected.sizes.diameter, Tolerance);
    EXPECT_NEAR(mill.GetCuttingPartLength(), expected.sizes.fluteLength, Tolerance);
    EXPECT_NEAR(mill.GetShaftLength(), expected.sizes.shoulderLength, Tolerance);
    EXPECT_NEAR(mill.GetShoulderDefinition().GetShoulderDiameter(), expected.shoulderDiameter, Tolerance);
    EXPECT_NEAR(mill.GetShoulderDefinition().GetShoulderBaseLength(), expected.shoulderBaseLength, Tolerance);
    EXPECT_FALSE(mill.HasCustomShoulder());
}

TEST(Mills, ExistWithoutDimensionsGiven)
{
    // A ball of radius 0.1 that touches an arc of radius 12 from inside, on a mill of diameter 20,
    // gives this height: the centres are 11.9 apart and 2 apart in x, so the height between them
    // is sqrt(11.9² - 2²) = sqrt(137.61), and the ball's centre lies at 0.1.
    const double tangentHeight = std::sqrt(137.61) + 0.1;
    const double taperHeight = 15.650466081;
    ExpectDimensions(vxEndMill(), {{10, 20, 40}, 10, 20}, "end mill");
    ExpectDimensions(vxSpherMill(), {{10, 25, 40}, 10, 25}, "ball mill");
    ExpectDimensions(vxBullMill(), {{10, 25, 40}, 10, 25}, "bull mill");
    ExpectDimensions(vxDrill(), {{8, 50, 80}, 8, 50}, "drill");
    ExpectDimensions(vxChamferMill(), {{2, 20, 25}, 20, 20}, "chamfer mill");
    ExpectDimensions(vxDoveMill(), {{20, 6, 40}, 8, 6}, "dovetail mill");
    ExpectDimensions(vxLolMill(), {{10, 10, 40}, 6, 10}, "lollipop mill");
    ExpectDimensions(vxSlotMill(), {{50, 4, 4}, 50, 4}, "slot mill");
    // The shoulder is as wide as the flank at the arbor: 14.43 is 6 + 2 * 30 * tan(8 degrees). It
    // therefore begins at 30, not at the flute length of 28.
    ExpectDimensions(vxTaperMill(), {{6, 28, 30}, 14.432450082143486, 30}, "taper mill");
    ExpectDimensions(vxReamer(), {{0.2, 1, 1.6}, 0.2, 1}, "reamer");
    const Dimensions small = {{1, 1, 1.5}, 1, 1};
    ExpectDimensions(vxCntrBore(), small, "counterbore");
    ExpectDimensions(vxRadMill(), small, "radius mill");
    ExpectDimensions(vxBoreBar(), small, "bore bar");
    ExpectDimensions(vxSpotDrill(), small, "spot drill");
    ExpectDimensions(vxCSink(), small, "countersink");
    ExpectDimensions(vxFaceMill(), small, "face mill");
    ExpectDimensions(vxTapLH(), small, "left-hand tap");
    ExpectDimensions(vxTapRH(), small, "right-hand tap");
    ExpectDimensions(vxCtrDrill(), small, "centre drill");
    ExpectDimensions(vxBarrelMill(), {{20, 18, 30}, 10, 18}, "barrel mill");
    ExpectDimensions(vxBarrelAdvancedMill(), {{20, 18, 30}, 10, 18}, "advanced barrel mill");
    ExpectDimensions(vxBarrelLensMill(), {{10, 20, 40}, 10, 20}, "lens mill");
    ExpectDimensions(vxBarrelTangentMill(), {{20, tangentHeight, 30}, 20, tangentHeight}, "tangent barrel mill");
    ExpectDimensions(vxBarrelTaperMill(), {{16, taperHeight, 30}, 16, taperHeight}, "taper barrel mill");
    ExpectDimensions(vxConvexTipMill(), {{10, 20, 40}, 10, 20}, "convex-tip mill");
}

TEST(Mills, MakeAShoulderThatContinuesTheirFlank)
{
    const MillBody body = Body({2, 5, 25});
    const MillFlank flank = {.taperAngle = 45, .outsideDiameter = 20};
    // The flank goes from radius 1 to radius 10 at 45 degrees and so needs a height of 9. That is
    // more than the flutes' 5, and the shoulder begins at 9.
    ExpectDimensions(vxChamferMill(body, {}, flank), {{2, 5, 25}, 20, 9}, "the flank ends above the flutes");
    // A dovetail narrows upwards: 20 - 2 * 6 * tan(45 degrees) = 8. The corner radius of 3 must
    // not change this, since its type is None.
    ExpectDimensions(vxDoveMill(Body({20, 6, 40}), {3, CornerRadiusType::None}, 45),
                     {{20, 6, 40}, 8, 6},
                     "a radius without meaning");
    // The ball has radius 3, half the diameter, whatever the 99 says. A flank at 45 degrees that
    // touches it has the radius y + 3 * (sqrt(2) - 1) at height y, taken here at y = 30.
    ExpectDimensions(vxTaperMill(Body({6, 10, 30}), {99, CornerRadiusType::Full}, 45),
                     {{6, 10, 30}, 2 * (30 + 3 * (std::sqrt(2) - 1)), 30},
                     "a ball at the tip");
    // Body gives the arbor a diameter of 14, and the shoulder takes that width.
    ExpectDimensions(vxLolMill(Body({20, 20, 40})), {{20, 20, 40}, 14, 20}, "as wide as the arbor");
    // The given shoulder is kept as a custom one, where the calls above had theirs derived.
    EXPECT_TRUE(vxTaperMill(Body({6, 10, 30}, MakeShoulder(66, 29)), {}, 45).HasCustomShoulder());
    EXPECT_TRUE(vxChamferMill(Body({2, 5, 25}, MakeShoulder(2, 9)), {}, flank).HasCustomShoulder());
}

// ---------------------------------------------------------------------------------------------------------------------

TEST(Mills, CopyCompareAndConvertTheValuesOfTheirKind)
{
    using std::array;
    using tests::CheckToolValues, tests::Length, tests::Number;
    // The order of the values read must be the order in which the matching call below passes them
    // to the constructor. The same goes for the other readers.
    const auto readFlank = [](const auto& mill)
    { return array{mill.GetCornerRadius(), mill.GetTaperAngle(), mill.GetOutsideDiameter()}; };
    const auto readTapered = [](const auto& mill) { return array{mill.GetCornerRadius(), mill.GetTaperAngle()}; };
    const auto readTip = [](const auto& drill) { return array{drill.GetTipAngle()}; };
    const auto readTap = [](const vxTapTool& tap)
    { return array{tap.GetCornerRadius(), tap.GetTipAngle(), double(tap.GetTapValue())}; };
    // The values travel as an array of double, so the whole-numbered tap value is cast here and
    // cast back in readTap.
    const auto getTapValues = [](const array<double, 3>& v)
    { return vxTapTool::Values{Given(v[0]), v[1], static_cast<std::uint32_t>(v[2])}; };
    // In these tables lengths are marked as Length, while angles, ratios and the tap value are
    // marked as Number, because a change of units must leave those alone. Each mark takes two
    // different values.
    const array tap = {Length(1, 2), Number(90, 91), Number(7, 8)};

    CheckToolValues(
        "radius mill",
        array{Length(2, 3)},
        [](auto v) { return vxRadMill(Body(), v[0]); },
        [](const auto& mill) { return array{mill.GetCornerRadius()}; });
    CheckToolValues(
        "bull mill",
        array{Length(2, 3)},
        [](auto v) { return vxBullMill(Body(), v[0]); },
        [](const auto& mill) { return array{mill.GetCornerRadius()}; });
    CheckToolValues("drill", array{Number(118, 118.1)}, [](auto v) { return vxDrill(Body(), v[0]); }, readTip);
    CheckToolValues("spot drill", array{Number(90, 91)}, [](auto v) { return vxSpotDrill(Body(), v[0]); }, readTip);
    CheckToolValues(
        "reamer",
        array{Number(0.1, 0.2)},
        [](auto v) { return vxReamer(Body(), v[0]); },
        [](const auto& reamer) { return array{reamer.GetTipChamferRatio()}; });
    // The given shoulder of 8 leaves room for both necks, 6 and 7. A neck that reaches the width
    // of the shoulder is refused.
    CheckToolValues(
        "lollipop mill",
        array{Length(6, 7)},
        [](auto v) { return vxLolMill(Body({}, MakeShoulder(8, 20)), v[0]); },
        [](const auto& mill) { return array{mill.GetOutsideDiameter()}; });
    CheckToolValues(
        "slot mill",
        array{Length(2, 3)},
        [](auto v) { return vxSlotMill(Body(), Given(v[0])); },
        [](const auto& mill) { return array{mill.GetCornerRadius()}; });
    CheckToolValues(
        "bore bar",
        array{Length(2, 3), Number(5, 6)},
        [](auto v) { return vxBoreBar(Body(), Given(v[0]), v[1]); },
        readTapered);
    // The given shoulder stays the same whatever the taper, so the two values in the table are the
    // only things that vary. The taper mill, chamfer mill and barrel mill below get one for the
    // same reason.
    CheckToolValues(
        "dovetail mill",
        array{Length(2, 3), Number(5, 6)},
        [](auto v) { return vxDoveMill(Body({}, MakeShoulder(8, 20)), Given(v[0]), v[1]); },
        readTapered);
    CheckToolValues(
        "taper mill",
        array{Length(2, 3), Number(5, 6)},
        [](auto v) { return vxTaperMill(Body({}, MakeShoulder(8, 20)), Given(v[0]), v[1]); },
        readTapered);
    CheckToolValues(
        "countersink",
        array{Length(2, 3), Number(90, 91)},
        [](auto v) { return vxCSink(Body(), Given(v[0]), v[1]); },
        [](const auto& sink) { return array{sink.GetCornerRadius(), sink.GetTipAngle()}; });
    CheckToolValues(
        "chamfer mill",
        array{Length(1, 2), Number(45, 46), Length(30, 31)},
        [](auto v) { return vxChamferMill(Body({}, MakeShoulder(8, 20)), Given(v[0]), {v[1], v[2]}); },
        readFlank);
    CheckToolValues(
        "face mill",
        array{Length(1, 2), Number(45, 46), Length(30, 31)},
        [](auto v) { return vxFaceMill(Body(), Given(v[0]), {v[1], v[2]}); },
        readFlank);
    CheckToolValues(
        "centre drill",
        array{Number(118, 119), Number(60, 61), Length(3, 4), Length(5, 6)},
        [](auto v) { return vxCtrDrill(Body(), {.tip = v[0], .shoulder = v[1]}, {.diameter = v[2], .length = v[3]}); },
        [](const auto& drill)
        {
            return array{
                drill.GetTipAngle(), drill.GetShoulderAngle(), drill.GetPilotDiameter(), drill.GetPilotLength()};
        });
    CheckToolValues("left-hand tap", tap, [&](auto v) { return vxTapLH(Body(), getTapValues(v)); }, readTap);
    CheckToolValues("right-hand tap", tap, [&](auto v) { return vxTapRH(Body(), getTapValues(v)); }, readTap);
    // The second arc radius is only slightly larger, as the barrel must keep fitting its flutes.
    // With 12 the centre of the arc is 18 - sqrt(12² - 7²) = 8.25 above the tip, and a larger arc
    // moves it down.
    CheckToolValues(
        "barrel mill",
        array{Length(10, 11), Length(1, 2), Length(12, 12.1)},
        [](auto v) { return vxBarrelMill(Body({20, 18, 30}, MakeShoulder(8, 20)), {v[0], v[1], v[2]}); },
        [](const auto& mill)
        { return array{mill.GetUpperDiameter(), mill.GetCornerRadius(), mill.GetProfileRadius()}; });
    CheckToolValues(
        "lens mill",
        array{Length(1, 2), Length(12, 13)},
        [](auto v) { return vxBarrelLensMill(Body(), {v[0], v[1]}); },
        [](const auto& mill) { return array{mill.GetCornerRadius(), mill.GetProfileRadius()}; });
    CheckToolValues(
        "tangent barrel mill",
        array{Length(1, 2), Length(12, 13)},
        [](auto v) { return vxBarrelTangentMill(Body({20, 20, 30}), {v[0], v[1]}); },
        [](const auto& mill) { return array{mill.GetCornerRadius(), mill.GetProfileRadius()}; });
    // The upper fillet goes from 8 down to 7 because 8 is already half the diameter; a larger one
    // is refused.
    CheckToolValues(
        "taper barrel mill",
        array{Number(20, 21), Length(4, 5), Length(500, 501), Length(8, 7)},
        [](auto v) { return vxBarrelTaperMill(Body({16, 20, 30}), {v[0], v[1], v[2], v[3]}); },
        [](const auto& mill)
        {
            return array{
                mill.GetTaperAngle(), mill.GetCornerRadius(), mill.GetProfileRadius(), mill.GetUpperFilletRadius()};
        });
    // The disc shrinks from 2 to 1 so that it still fits beside the larger corner.
    CheckToolValues(
        "convex-tip mill",
        array{Length(1, 2), Length(12, 13), Length(2, 1)},
        [](auto v) { return vxConvexTipMill(Body(), {v[0], v[1], v[2]}); },
        [](const auto& mill)
        { return array{mill.GetCornerRadius(), mill.GetConvexTipRadius(), mill.GetFlatnessRadius()}; });
}

// Equality is strict for the sizes of the mill but has a tolerance for the shoulder, and
// conversion has to reach the body, shoulder and holder alike.
TEST(Mills, CompareAndConvertTheirBody)
{
    const Shoulder shoulder = MakeShoulder(12, 25);
    const vxEndMill mill(Body({}, shoulder));
    struct Case
    {
        const char* difference;
        MillBody body;
        bool isEqual;
    };
    // A difference of 1e-13 in diameter, flute length or shoulder length makes mills unequal,
    // while the same trace in the shoulder doesn't. The last two rows are completed below and must
    // stay last, in this order.
    Case cases[] = {{"none", Body({}, shoulder), true},
                    {"diameter", Body({10 + 1e-13, 20, 40}, shoulder), false},
                    {"flute length", Body({10, 20 + 1e-13, 40}, shoulder), false},
                    {"shoulder length", Body({10, 20, 40 + 1e-13}, shoulder), false},
                    {"shoulder diameter", Body({}, MakeShoulder(12.1, 25)), false},
                    {"shoulder base", Body({}, MakeShoulder(12, 25.1)), false},
                    {"a trace of the shoulder", Body({}, MakeShoulder(12 + 1e-13, 25 - 1e-13)), true},
                    {"arbor", Body({}, shoulder), false},
                    {"holder", Body({}, shoulder), false}};
    // Counted from the end, so rows may be added at the front without touching this.
    std::end(cases)[-2].body.arbor = vxArborDefinition(15, 10, Units::Metric);
    std::end(cases)[-1].body.holder = vxHolderDefinition(51, 30, Units::Metric);
    for (const Case& tested : cases)
        EXPECT_EQ(vxEndMill(tested.body) == mill, tested.isEqual) << tested.difference;
    // The same body in a mill of another kind is not equal.
    EXPECT_FALSE(vxCntrBore(Body({}, shoulder)) == mill);

    for (const bool keepNumbers : {true, false})
    {
        // SetUnits changes the mill itself, so each round starts from a fresh copy.
        vxEndMill converted = mill;
        converted.SetUnits(Units::Inch, keepNumbers);
        // Keeping the numbers only relabels them; otherwise 10 mm become 10 / 25.4 inches.
        const double unit = keepNumbers ? 1 : 25.4;
        EXPECT_DOUBLE_EQ(converted.GetDiameter(), 10 / unit);
        EXPECT_DOUBLE_EQ(converted.GetCuttingPartLength(), 20 / unit);
        EXPECT_DOUBLE_EQ(converted.GetShaftLength(), 40 / unit);
        // The whole tool is 80 long: 40 up to the arbor, 10 of arbor and 30 of holder.
        EXPECT_DOUBLE_EQ(converted.GetPartsLength(ToolParts::All), 80 / unit);
        EXPECT_DOUBLE_EQ(converted.GetShoulderDefinition().GetShoulderDiameter(), 12 / unit);
        EXPECT_DOUBLE_EQ(converted.GetShoulderDefinition().GetShoulderBaseLength(), 25 / unit);
        EXPECT_EQ(converted.GetHolder().GetUnits(), Units::Inch);
    }
}

TEST(Mills, ResolveTheirCorner)
{
    // The number is arbitrary and differs from the expected radii, so a mill that used it would be
    // noticed.
    const auto full = [](double meaningless) { return MillCorner{meaningless, CornerRadiusType::Full}; };
    const MillFlank flank = {.taperAngle = 45, .outsideDiameter = 30};
    const double tan22 = std::sqrt(2) - 1; // of 22.5 degrees
    // What full means depends on the kind. A slot mill rounds its whole thickness, so flutes of 6
    // give 3, although the diameter of 10 would allow 5.
    EXPECT_DOUBLE_EQ(vxSlotMill(Body({10, 6, 40}), full(1)).GetCornerRadius(), 3);
    // Here the diameter decides: 10 gives a ball of radius 5.
    EXPECT_DOUBLE_EQ(vxTaperMill(Body(), full(1), 5).GetCornerRadius(), 5);
    // On a flank at 45 degrees the corner that uses up the tip's radius of 5 is 5 / tan(22.5
    // degrees), about 12.07. It is larger than 5 because the flank turns away by only part of a
    // right angle.
    EXPECT_DOUBLE_EQ(vxChamferMill(Body(), full(1), flank).GetCornerRadius(), 5 / tan22);
    // A bore bar answers 0 for a full corner.
    EXPECT_EQ(vxBoreBar(Body(), full(1), 5).GetCornerRadius(), 0);
    EXPECT_EQ(vxFaceMill(Body(), {1, CornerRadiusType::None}, flank).GetCornerRadius(), 0);
    // A given radius this small counts as no corner, and the type changes with it.
    EXPECT_EQ(vxBoreBar(Body(), Given(1e-7), 5).GetCornerRadiusType(), CornerRadiusType::None);
}

// ---------------------------------------------------------------------------------------------------------------------

struct RefusalCase
{
    const char* name;
    // A std::function and not a plain pointer, because many entries capture a body.
    std::function<void()> make;
    Codes errorCodes; ///< that of the kind, and what it wraps
};

// An empty list of codes means that the mill must be made without an error. Such entries mark the
// limit next to the value that is refused.
void CheckRefusals(std::span<const RefusalCase> cases)
{
    for (const RefusalCase& tested : cases)
        EXPECT_EQ(tests::GetErrorCodes(tested.make), tested.errorCodes) << tested.name;
}

TEST(Mills, RefuseUnsoundBodies)
{
    MillBody badHolder = Body();
    // The first and third segments cross at (30, 5).
    badHolder.holder = vxHolderDefinition({{10, 0}, {50, 10}, {50, 0}, {10, 10}}, Units::Metric);
    MillBody holderWithLid = Body();
    // The last segment runs outwards to 31.75 and nothing leads back to the axis. The profile is
    // still accepted.
    holderWithLid.holder = vxHolderDefinition({{6, 0}, {23, 0}, {25, 2}, {25, 30}, {31.75, 30}}, Units::Metric);
    // Mills made from a named body alone need braces: vxEndMill(badHolder); would declare a
    // variable called badHolder instead of making a mill. Flutes may pass the arbor by a trace,
    // but with 5e-7 the derived shoulder then begins out of range, and at 0.00001 the flute length
    // itself is refused. A diameter of 0 without a shoulder fails in the derived shoulder, so the
    // entry with a shoulder is needed to reach the check of the mill.
    const RefusalCase cases[] = {
        {"holder that ends outwards", [&] { vxEndMill{holderWithLid}; }, {}},
        {"flutes up to the arbor", [] { vxEndMill(Body({10, 40, 40})); }, {}},
        {"flutes above the arbor",
         [] { vxEndMill(Body({10, 40.00001, 40})); },
         {CantMakeTypedRevolvedTool, InvalidFluteLength}},
        {"flutes a trace above the arbor", [] { vxEndMill(Body({10, 40 + 5e-7, 40})); }, {ShoulderBaseOutOfRange}},
        {"no flutes", [] { vxEndMill(Body({10, 0, 40})); }, {CantMakeTypedRevolvedTool, InvalidFluteLength}},
        {"diameter of 0", [] { vxEndMill(Body({0, 20, 40})); }, {InvalidShoulderDiameter}},
        {"diameter of 0, with a shoulder",
         [] { vxEndMill(Body({0, 20, 40}, MakeShoulder(5, 20))); },
         {CantMakeTypedRevolvedTool, InvalidToolDiameter}},
        {"diameter below 0", [] { vxEndMill(Body({-1, 20, 40})); }, {CantMakeTypedRevolvedTool, InvalidToolDiameter}},
        {"shoulder from the arbor on", [] { vxEndMill(Body({}, MakeShoulder(5, 40))); }, {}},
        {"shoulder below the flute length",
         [] { vxEndMill(Body({}, MakeShoulder(5, 19.9))); },
         {ShoulderBaseOutOfRange}},
        {"shoulder above the arbor", [] { vxEndMill(Body({}, MakeShoulder(5, 40.1))); }, {ShoulderBaseOutOfRange}},
        {"diameter that is no number",
         [] { vxEndMill(Body({NoNumber, 20, 40}, MakeShoulder(5, 20))); },
         {CantMakeTypedRevolvedTool, InvalidToolDiameter}},
        {"endless",
         [] { vxEndMill(Body({10, 20, std::numeric_limits<double>::infinity()})); },
         {CantMakeTypedRevolvedTool, InvalidShoulderLength}},
        {"shoulder without a diameter", [] { MakeShoulder(0, 20); }, {InvalidShoulderDiameter}},
        {"shoulder whose diameter is no number", [] { MakeShoulder(NoNumber, 20); }, {InvalidShoulderDiameter}},
        {"shoulder without a base", [] { MakeShoulder(5, 0); }, {InvalidShoulderBase}},
        {"holder that crosses itself",
         [&] { vxEndMill{badHolder}; },
         {CantMakeRevolvedTool, InvalidHolderProfile, ProfileCrossesItself}}};
    CheckRefusals(cases);
}

TEST(Mills, RefuseValuesThatDontFit)
{
    const MillBody body = Body();
    // Wide enough for the chamfer mills and given beforehand, so that a bad flank is refused by
    // the check of the kind and not while a shoulder is derived from it.
    const MillBody wideShoulder = Body({}, MakeShoulder(30, 20));
    // Does the same for mills whose shoulder is narrower than the ball or dovetail.
    const MillBody narrowShoulder = Body({}, MakeShoulder(5, 20));
    // A value for which the mills have no corner type.
    const MillCorner unknownType = {1, CornerRadiusType{3}};
    // Many values lie just past a limit. The bore bar's flank at 14.1 degrees goes in by 20 *
    // tan(14.1) = 5.02, more than the radius of 5. The dovetail with flutes of 10 at 45 degrees
    // ends exactly on the axis. The chamfer flank at 10 degrees needs 10 / tan(10) = 56.7 of
    // height where 40 are available, and the corner of 12.2 exceeds the full one of 12.07. Limits
    // differ by kind: a face mill may be upright at 90 degrees, a bore bar may not, and a tip
    // angle of 0.5 raises different codes for drill and spot drill.
    const RefusalCase cases[] = {
        {"radius mill: diameter",
         [] { vxRadMill(Body({0, 20, 40}, MakeShoulder(5, 20)), 1); },
         {CantMakeTypedRevolvedTool, InvalidToolDiameter}},
        {"bull mill: half a ball", [&] { vxBullMill(body, 5); }, {}},
        {"bull mill: corner", [&] { vxBullMill(body, 5.00001); }, {CantMakeBullMill, CornerExceedsDiameter}},
        {"bull mill: corner below 0", [&] { vxBullMill(body, -1); }, {CantMakeBullMill, NegativeCornerRadius}},
        {"drill: flat", [&] { vxDrill(body, 180); }, {}},
        {"drill: narrow tip", [&] { vxDrill(body, 0.5); }, {CantMakeDrill, TipMissesShoulder}},
        {"drill: tip of 0", [&] { vxDrill(body, 0); }, {CantMakeDrill, InvalidDrillTipAngle}},
        {"spot drill: narrow tip", [&] { vxSpotDrill(body, 0.5); }, {CantMakeSpotDrill, InvalidTipAngle}},
        {"spot drill: long tip", [&] { vxSpotDrill(body, 10); }, {CantMakeSpotDrill, TipMissesShoulder}},
        {"countersink: corner", [&] { vxCSink(body, Given(6), 90); }, {CantMakeCSink, CornerExceedsDiameter}},
        {"countersink: tip", [&] { vxCSink(body, {}, 181); }, {CantMakeCSink, InvalidTipAngle}},
        {"left-hand tap: tip", [&] { vxTapLH(body, {{}, 0.5, 0}); }, {CantMakeTapLH, InvalidTipAngle}},
        {"right-hand tap: tip", [&] { vxTapRH(body, {{}, 10, 0}); }, {CantMakeTapRH, TipMissesShoulder}},
        {"centre drill: shoulder",
         [&] { vxCtrDrill(body, {.tip = 90, .shoulder = 0.5}); },
         {CantMakeCtrDrill, InvalidShoulderAngle}},
        {"centre drill: pilot",
         [&] { vxCtrDrill(body, {.tip = 90, .shoulder = 60}, {.diameter = 10.1, .length = 5}); },
         {CantMakeCtrDrill, InvalidPilotDiameter}},
        {"bore bar: taper", [&] { vxBoreBar(body, {}, 90); }, {CantMakeBoreBar, InvalidTaperAngle}},
        {"bore bar: flank", [&] { vxBoreBar(body, {}, 14.1); }, {CantMakeBoreBar, FlankCrossesAxis}},
        {"bore bar: corner type", [&] { vxBoreBar(body, unknownType, 5); }, {CantMakeBoreBar, UnknownCornerType}},
        {"face mill: upright", [&] { vxFaceMill(body, {}, {90, 30}); }, {}},
        {"face mill: taper", [&] { vxFaceMill(body, {}, {90.1, 30}); }, {CantMakeFaceMill, InvalidTaperAngle}},
        {"face mill: corner", [&] { vxFaceMill(body, Given(15), {45, 30}); }, {CantMakeFaceMill, TaperMissesShoulder}},
        {"face mill: outside diameter, and a radius without meaning",
         [&] { vxFaceMill(body, {-15, CornerRadiusType::None}, {45, 9}); },
         {CantMakeFaceMill, TaperMissesShoulder}},
        {"slot mill: corner and thickness",
         [&] { vxSlotMill(body, Given(10.1)); },
         {CantMakeSlotMill, CornerExceedsFlutes}},
        {"slot mill: corner and diameter",
         [&] { vxSlotMill(body, Given(5.1)); },
         {CantMakeSlotMill, CornerExceedsSlotMill}},
        {"slot mill: full corner and diameter",
         [&] { vxSlotMill(Body({10, 10.1, 40}), {0, CornerRadiusType::Full}); },
         {CantMakeSlotMill, CornerExceedsSlotMill}},
        {"dovetail mill: taper", [&] { vxDoveMill(narrowShoulder, {}, 90); }, {CantMakeDoveMill, InvalidTaperAngle}},
        {"dovetail mill: flank", [&] { vxDoveMill(narrowShoulder, {}, 20); }, {CantMakeDoveMill, InvalidTool}},
        {"dovetail mill: flank up to the axis",
         [] { vxDoveMill(Body({20, 10, 40}, MakeShoulder(5, 20)), {}, 45); },
         {CantMakeDoveMill, InvalidUpperDiameter}},
        {"taper mill: taper", [&] { vxTaperMill(body, {}, 89.1); }, {CantMakeTaperMill, InvalidTaperAngle}},
        {"taper mill: corner", [&] { vxTaperMill(body, Given(5.1), 5); }, {CantMakeTaperMill, CornerExceedsDiameter}},
        {"taper mill: corner type",
         [&] { vxTaperMill(wideShoulder, unknownType, 5); },
         {CantMakeTaperMill, UnknownCornerType}},
        {"lollipop mill: no neck", [&] { vxLolMill(wideShoulder, 0); }, {CantMakeLolMill, InvalidOutsideDiameter}},
        {"lollipop mill: neck and ball",
         [&] { vxLolMill(body, 10.1); },
         {CantMakeLolMill, OutsideDiameterNotBelowDiameter}},
        {"lollipop mill: neck and shoulder",
         [&] { vxLolMill(narrowShoulder, 6); },
         {CantMakeLolMill, OutsideDiameterReachesShaft}},
        {"lollipop mill: flutes",
         [] { vxLolMill(Body({10, 4, 40}, MakeShoulder(8, 4)), 6); },
         {CantMakeLolMill, FlutesWithinBall}},
        {"lollipop mill: arbor",
         []
         {
             MillBody noArbor = Body();
             // An arbor with only units has no width that a shoulder could take over. The error
             // arises there, which is why no code of the lollipop mill wraps it.
             noArbor.arbor = vxArborDefinition(Units::Metric);
             // Braces again, as parentheses would declare a variable.
             vxLolMill{noArbor};
         },
         {ArborNotDefined}},
        {"chamfer mill: taper",
         [&] { vxChamferMill(wideShoulder, {}, {90, 30}); },
         {CantMakeChamferMill, InvalidTaperAngle}},
        {"chamfer mill: no outside diameter",
         [&] { vxChamferMill(wideShoulder, {}, {45, 0}); },
         {CantMakeChamferMill, OutsideDiameterNotPositive}},
        {"chamfer mill: outside diameter",
         [&] { vxChamferMill(wideShoulder, {}, {45, 9}); },
         {CantMakeChamferMill, InvalidOutsideDiameter}},
        {"chamfer mill: flank",
         [&] { vxChamferMill(wideShoulder, {}, {10, 30}); },
         {CantMakeChamferMill, TaperMissesShoulder}},
        {"chamfer mill: corner",
         [&] { vxChamferMill(wideShoulder, Given(12.2), {45, 30}); },
         {CantMakeChamferMill, CornerReachesFullRadius}},
        {"chamfer mill: corner on a point",
         [] { vxChamferMill(Body({0, 20, 40}), Given(1), {45, 30}); },
         {CantMakeChamferMill, CornerWithoutDiameter}},
        {"chamfer mill: point", [] { vxChamferMill(Body({0, 20, 40}), {}, {45, 30}); }, {}}};
    CheckRefusals(cases);
}

/// What a file keeps of a mill, besides the values of its kind.
MillBody GetBody(const vxTypedRevolvedTool& mill)
{
    // The shoulder is passed on even if the mill had derived it, so a rebuilt mill always has a
    // given one. The tests below rely on both comparing equal.
    return {.diameter = mill.GetDiameter(),
            .fluteLength = mill.GetCuttingPartLength(),
            .shoulderLength = mill.GetShaftLength(),
            .holder = mill.GetHolder(),
            .arbor = mill.GetArbor(),
            .units = mill.GetUnits(),
            .shoulder = mill.GetShoulderDefinition()};
}

TEST(Mills, AreTheSameWhenSavedAndLoaded)
{
    const vxEndMill mill(Body({10, 0.1 + 0.2, 0.3})); // the flutes end a rounding error above the arbor
    // The excess must be accepted a second time, now together with the shoulder that was derived
    // from it.
    EXPECT_TRUE(vxEndMill(GetBody(mill)) == mill);
    // The difference of the two lengths is about -5.6e-17, but the part between flutes and arbor
    // must have a length of exactly 0, never a negative one.
    EXPECT_EQ(mill.GetPartsLength(ToolParts::NonCuttingPart), 0);
}

TEST(BarrelMills, AreTheSameWhenConvertedSavedAndLoaded)
{
    // The default seed gives the same mills in every run.
    std::mt19937 engine;
    for (int i = 0; i < 200; ++i)
    {
        const double diameter = std::uniform_real_distribution(5.0, 50.0)(engine);
        const double profileRadius = std::uniform_real_distribution(1.0, 40.0)(engine) * diameter;
        // The shoulder length is generous so that even the tallest barrels end below the arbor.
        const MillBody body = Body({diameter, 1, 2000});

        vxBarrelTangentMill tangent(body, {diameter / 5, profileRadius});
        // Converting before the comparison leaves numbers that are no longer round. The mill
        // rebuilt from them has to arrive at the same shape in inches that the conversion gave, in
        // spite of rounding.
        tangent.SetUnits(Units::Inch);
        EXPECT_TRUE(vxBarrelTangentMill(GetBody(tangent), {tangent.GetCornerRadius(), tangent.GetProfileRadius()}) ==
                    tangent);

        // All lengths here are multiples of the diameter, so the shape stays the same and only its
        // scale varies. The tangent mill above varies its arc as well.
        vxBarrelTaperMill taper(body, {20, diameter / 5, 40 * diameter, diameter / 3});
        taper.SetUnits(Units::Inch);
        EXPECT_TRUE(vxBarrelTaperMill(GetBody(taper),
                                      {taper.GetTaperAngle(),
                                       taper.GetCornerRadius(),
                                       taper.GetProfileRadius(),
                                       taper.GetUpperFilletRadius()}) == taper);
    }
}

// If the upper diameter equals the largest one, the arc is widest at its very end and the distance
// from there to its centre, measured along the axis, is 0.
TEST(BarrelMills, MayBeWidestWhereTheFlutesEnd)
{
    std::mt19937 engine;
    for (int i = 0; i < 200; ++i)
    {
        const double diameter = std::uniform_real_distribution(5.0, 50.0)(engine);
        const double profileRadius = std::uniform_real_distribution(1.0, 40.0)(engine) * diameter;
        // Half the diameter is less than any of the arc radii used, so the arc reaches down to the
        // tip.
        const double fluteLength = diameter / 2;
        const vxBarrelMill mill(Body({diameter, fluteLength, 100}), {diameter, 0, profileRadius});
        // Compared exactly. The distance is the root of a difference of nearly equal squares,
        // where a rounding error of 1e-13 would grow to about 3e-7, or the root would be that of a
        // negative number. Random sizes are there to provoke this.
        EXPECT_EQ(mill.GetAxialDistance(), fluteLength) << diameter << ' ' << profileRadius;
    }
}

TEST(BarrelMills, RefuseValuesThatDontFit)
{
    const MillBody body = Body();
    // The arc of 12 used with this body has its centre 18 - sqrt(12² - 7²) = 8.25 above the tip
    // for an upper diameter of 10.
    const MillBody barrel = Body({20, 18, 30}, MakeShoulder(10, 18));
    const MillBody taper = Body({16, 20, 30});
    // Has a given shoulder because one derived from a diameter of 0 would be refused first, with
    // another code.
    const MillBody noDiameter = Body({0, 20, 40}, MakeShoulder(5, 20));
    // The barrel's limits follow from the position of its centre. With an arc of 50 it would lie
    // at 18 - sqrt(50² - 45²) = -3.8, below the tip. A corner of 8.3 is higher than the centre at
    // 8.25. An arc of 7 can't narrow the radius from 10 to 2.5. The lens and convex tip with no
    // diameter take a corner of -5e-7, a trace that counts as 0, so that the diameter is what gets
    // refused. Tangent and taper mills report their reason alone, with no code of the kind around
    // it.
    const RefusalCase cases[] = {
        {"barrel: no upper diameter",
         [&] { vxBarrelMill(barrel, {0, 0.1, 12}); },
         {CantMakeBarrelMill, UpperDiameterNotPositive}},
        {"barrel: widest at the top",
         [&] { vxBarrelMill(barrel, {20.1, 0.1, 12}); },
         {CantMakeBarrelMill, MaximumDiameterNotLargest}},
        {"barrel: arc too small", [&] { vxBarrelMill(barrel, {5, 0.1, 7}); }, {CantMakeBarrelMill, ImpossibleBarrel}},
        {"barrel: widest below the tip",
         [&] { vxBarrelMill(barrel, {10, 0.1, 50}); },
         {CantMakeBarrelMill, ImpossibleBarrel}},
        {"barrel: corner and arc",
         [&] { vxBarrelMill(barrel, {10, 12.1, 12}); },
         {CantMakeBarrelMill, CornerExceedsProfileRadius}},
        {"barrel: corner and height",
         [&] { vxBarrelMill(barrel, {10, 8.3, 12}); },
         {CantMakeBarrelMill, CornerOutsideBarrel}},
        {"barrel: corner and axis",
         [] { vxBarrelMill(Body({20, 18, 30}, MakeShoulder(10, 18)), {19, 10, 50}); },
         {CantMakeBarrelMill, CornerOutsideBarrel}},
        {"barrel: corner below 0",
         [&] { vxBarrelMill(barrel, {10, -1, 12}); },
         {CantMakeBarrelMill, NegativeCornerRadius}},
        {"lens: corner", [&] { vxBarrelLensMill(body, {5, 10}); }, {CantMakeBarrelLensMill, CornerLeavesNoLens}},
        {"lens: arc", [&] { vxBarrelLensMill(body, {1, 4.9}); }, {CantMakeBarrelLensMill, LensRadiusTooSmall}},
        {"lens: diameter",
         [&] { vxBarrelLensMill(noDiameter, {-5e-7, 10}); },
         {CantMakeBarrelLensMill, InvalidToolDiameter}},
        {"convex tip: disc below 0",
         [&] { vxConvexTipMill(body, {1, 10, -1}); },
         {CantMakeConvexTipMill, NegativeFlatness}},
        {"convex tip: disc", [&] { vxConvexTipMill(body, {1, 10, 4}); }, {CantMakeConvexTipMill, FlatnessExceedsTip}},
        {"convex tip: arc",
         [&] { vxConvexTipMill(body, {1, 2.9, 2}); },
         {CantMakeConvexTipMill, ConvexTipRadiusTooSmall}},
        {"convex tip: diameter",
         [&] { vxConvexTipMill(noDiameter, {-5e-7, 10, 0}); },
         {CantMakeConvexTipMill, InvalidToolDiameter}},
        {"tangent: no ball", [&] { vxBarrelTangentMill(barrel, {0, 12}); }, {BarrelCornerNotPositive}},
        {"tangent: ball", [&] { vxBarrelTangentMill(barrel, {10.1, 12}); }, {BarrelCornerTooLarge}},
        {"tangent: arc", [&] { vxBarrelTangentMill(barrel, {1, 10}); }, {BarrelProfileTooSmall}},
        {"taper: angle", [&] { vxBarrelTaperMill(taper, {89.1, 4, 500, 8}); }, {InvalidTaperAngle}},
        {"taper: angle that is no number",
         [&] { vxBarrelTaperMill(taper, {NoNumber, 4, 500, 8}); },
         {InvalidTaperAngle}},
        {"taper: no arc is that steep", [&] { vxBarrelTaperMill(taper, {89, 4, 500, 8}); }, {BarrelMissesTaper}},
        {"taper: no ball", [&] { vxBarrelTaperMill(taper, {20, 0, 500, 8}); }, {BarrelCornerNotPositive}},
        {"taper: ball", [&] { vxBarrelTaperMill(taper, {20, 8, 500, 8}); }, {BarrelCornerTooLarge}},
        {"taper: no arc", [&] { vxBarrelTaperMill(taper, {20, 4, 0, 8}); }, {InvalidProfileRadius}},
        {"taper: arc", [&] { vxBarrelTaperMill(taper, {20, 4, 8, 8}); }, {BarrelProfileTooSmall}},
        {"taper: no upper fillet", [&] { vxBarrelTaperMill(taper, {20, 4, 500, 0}); }, {UpperFilletNotPositive}},
        {"taper: upper fillet", [&] { vxBarrelTaperMill(taper, {20, 4, 500, 8.1}); }, {BarrelProfileTooSmall}}};
    CheckRefusals(cases);
}

} // namespace
