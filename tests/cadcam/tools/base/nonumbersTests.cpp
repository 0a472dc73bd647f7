/*
 * Hands NaN and both infinities to the constructors of drills, mills, turning tools and a chain
 * saw, in one argument at a time, and expects a vxcadcamException from each call. A table pairs a
 * label with a small function that builds one tool around the value under test, and a single loop
 * runs the table against the three values. The bodies, inserts and remaining arguments are fixed
 * finite numbers shared by the entries, so the bad value is the only unusual input of a call.
 */
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/queries/visittool.h>
#include <cadcam/tools/revolved/visitrevolvedtool.h>

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace
{

using namespace cadcam;
using Units = measures::vxMeasurable::Units;

// The shoulder is given, not left to the tool to derive, so that a bad angle or radius isn't first
// met while a shoulder is being worked out from it. Its base of 20 equals the flute length, so it
// begins where the flutes end.
const MillBody Body = {.diameter = 10,
                       .fluteLength = 20,
                       .shoulderLength = 40,
                       .holder = vxHolderDefinition(50, 30, Units::Metric),
                       .arbor = vxArborDefinition(14, 10, Units::Metric),
                       .units = Units::Metric,
                       .shoulder = vxShoulderDefinitionExtender(8, 20, Units::Metric)};
const SawBody Saw = {vxHolderDefinition(50, 30, Units::Metric), 4, Units::Metric};

// The type is Given because the radius counts only then. With None or Full the number would be
// ignored, and a NaN in it could go unnoticed.
MillCorner Corner(double radius)
{
    return {radius, CornerRadiusType::Given};
}

// The type has to suit the tool class that the insert is passed to, such as Square for
// vxSquareTurningTool. Otherwise a refusal could come from the insert instead of the dimension
// under test.
InsertBody Insert(HolderInsertType type)
{
    return {vxHolderDefinition(vxTurningSolidDefinition(Units::Metric, type)), 3};
}

TEST(Tools, RefuseDimensionsThatAreNoNumbers)
{
    using enum HolderInsertType;
    // The lambdas capture nothing, which is what lets them convert to plain function pointers;
    // Body, Saw, Corner and Insert are at namespace scope for that reason. Each lambda uses x
    // exactly once. In "bore bar: taper", for example, the corner is the default {} and only the
    // taper is x. A new dimension needs an entry of its own, since a second x in the same call
    // would hide which of the two was refused.
    const std::pair<const char*, void (*)(double)> cases[] = {
        {"drill: tip", [](double x) { vxDrill(Body, x); }},
        {"spot drill: tip", [](double x) { vxSpotDrill(Body, x); }},
        {"tap: corner", [](double x) { vxTapRH(Body, {Corner(x), 90, 0}); }},
        {"tap: tip", [](double x) { vxTapLH(Body, {{}, x, 0}); }},
        {"countersink: corner", [](double x) { vxCSink(Body, Corner(x), 90); }},
        {"countersink: tip", [](double x) { vxCSink(Body, {}, x); }},
        {"reamer: chamfer", [](double x) { vxReamer(Body, x); }},
        {"bore bar: corner", [](double x) { vxBoreBar(Body, Corner(x), 1); }},
        {"bore bar: taper", [](double x) { vxBoreBar(Body, {}, x); }},
        {"centre drill: tip", [](double x) { vxCtrDrill(Body, {x, 60}); }},
        {"centre drill: shoulder", [](double x) { vxCtrDrill(Body, {90, x}); }},
        {"centre drill: pilot's diameter", [](double x) { vxCtrDrill(Body, {90, 60}, {x, 5}); }},
        {"centre drill: pilot's length", [](double x) { vxCtrDrill(Body, {90, 60}, {5, x}); }},
        {"bull mill: corner", [](double x) { vxBullMill(Body, x); }},
        {"chamfer mill: corner", [](double x) { vxChamferMill(Body, Corner(x), {45, 30}); }},
        {"chamfer mill: taper", [](double x) { vxChamferMill(Body, {}, {x, 30}); }},
        {"chamfer mill: outside diameter", [](double x) { vxChamferMill(Body, {}, {45, x}); }},
        {"face mill: corner", [](double x) { vxFaceMill(Body, Corner(x), {45, 30}); }},
        {"face mill: outside diameter", [](double x) { vxFaceMill(Body, {}, {45, x}); }},
        {"slot mill: corner", [](double x) { vxSlotMill(Body, Corner(x)); }},
        {"radius mill: corner", [](double x) { vxRadMill(Body, x); }},
        {"dovetail mill: corner", [](double x) { vxDoveMill(Body, Corner(x), 5); }},
        {"taper mill: corner", [](double x) { vxTaperMill(Body, Corner(x), 5); }},
        {"lollipop mill: neck", [](double x) { vxLolMill(Body, x); }},
        {"convex tip: corner", [](double x) { vxConvexTipMill(Body, {x, 10, 0}); }},
        {"convex tip: arc", [](double x) { vxConvexTipMill(Body, {1, x, 0}); }},
        {"convex tip: disc", [](double x) { vxConvexTipMill(Body, {1, 10, x}); }},
        {"lens: corner", [](double x) { vxBarrelLensMill(Body, {x, 10}); }},
        {"lens: arc", [](double x) { vxBarrelLensMill(Body, {1, x}); }},
        {"barrel: upper diameter", [](double x) { vxBarrelMill(Body, {x, 1, 30}); }},
        {"barrel: corner", [](double x) { vxBarrelMill(Body, {8, x, 30}); }},
        {"barrel: arc", [](double x) { vxBarrelMill(Body, {8, 1, x}); }},
        {"tangent: ball", [](double x) { vxBarrelTangentMill(Body, {x, 30}); }},
        {"tangent: arc", [](double x) { vxBarrelTangentMill(Body, {1, x}); }},
        {"taper barrel: ball", [](double x) { vxBarrelTaperMill(Body, {20, x, 500, 4}); }},
        {"taper barrel: arc", [](double x) { vxBarrelTaperMill(Body, {20, 2, x, 4}); }},
        {"taper barrel: upper fillet", [](double x) { vxBarrelTaperMill(Body, {20, 2, 500, x}); }},
        {"square: circle", [](double x) { vxSquareTurningTool(Insert(Square), {1, x}); }},
        {"disc: diameter", [](double x) { vxRoundTurningTool(Insert(Round), x); }},
        {"diamond: angle", [](double x) { vxDiamondTurningTool(Insert(Diamond), {1, 10, x}); }},
        {"parallelogram: edge", [](double x) { vxParallelogramTurningTool(Insert(Parallelogram), {1, 85, 10, x}); }},
        {"groove: height", [](double x) { vxGrooveTurningTool(Insert(Groove), {0, 0.5, x, 4, 5, 6, 0}); }},
        {"groove: width", [](double x) { vxGrooveTurningTool(Insert(Groove), {0, 0.5, 8, 4, 5, x, 0}); }},
        {"saw: corner", [](double x) { vxChainSawTool(Saw, {x, 0, 1, 100, 500, 300, 80}); }},
        {"saw: length", [](double x) { vxChainSawTool(Saw, {20, 0, 1, 100, x, 300, 80}); }},
        {"saw: upper width", [](double x) { vxChainSawTool(Saw, {20, 0, 1, 100, 500, 300, x}); }}};
    // NaN and the infinities slip through different checks. Comparisons such as x < 0 or x > 90
    // are false for NaN, while an infinity passes a check that has a limit on the other side only.
    constexpr double Infinity = std::numeric_limits<double>::infinity();
    // EXPECT_THROW doesn't end the test, so one run reports every label and value that fails. An
    // exception of an unrelated type counts as a failure too.
    for (const auto& [name, make] : cases)
        for (const double value : {std::nan(""), Infinity, -Infinity})
            EXPECT_THROW(make(value), vxcadcamException) << name << ": " << value;
}

} // namespace
