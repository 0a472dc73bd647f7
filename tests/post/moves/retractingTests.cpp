/*
 * Checks the retreat of the tool along its own direction until a linear axis meets its limit, less
 * a margin. The end is checked twice: by the point of the returned move, and by sending its
 * toolpath point through GetMachinePoint again. Starts at or beyond the limit stay where they are.
 */
#include <post/kinematics/machinepoints.h>
#include <post/moves/retracting.h>
#include <post/moves/vxPosted5axMove.h>
#include <post/vxPostException.h>

#include <tests/support/Exceptions.h>

#include <numbers>

namespace
{

using namespace post;
using Point = vxMachDef::Point;

/// A head that tilts the tool towards x.
vx5axMachDef MakeMachine(double y)
{
    const RotaryAxis c = {.direction = {0, 0, 1}};
    const RotaryAxis b = {.direction = {0, 1, 0}};
    return vx5axMachDef(
        vx5axMachDef::HeadHead, {c, b}, {.linearAxes = {.minimum = {-1000, -y, -1000}, .maximum = {1000, y, 1000}}});
}

TEST(retractingTest, GoesAlongTheToolToTheNextLimit)
{
    // At -45 degrees, x falls as fast as z rises: from 600, z reaches 1000 when x is at -400, well
    // before -1000. With ignoresY, a y range of zero width doesn't stop the move. A start 5e-10
    // past the end of y is taken as being on it.
    const struct
    {
        const char* name;
        Point start;
        double tilt;
        double y;
        RetractOptions options;
        Point expected;
    } cases[] = {
        {"upright", {0, 0, 0}, 0, 1000, {.margin = 10}, {0, 0, 990}},
        {"flat, without y", {0, 0, 0}, 90, 0, {.ignoresY = true, .margin = 10}, {990, 0, 0}},
        {"tilted back from the far side", {600, 0, 0}, -45, 1000, {}, {-400, 0, 1000}},
        {"along the end of y, but for rounding", {0, 1000 + 5e-10, 0}, 0, 1000, {}, {0, 1000, 1000}},
        {"already there", {0, 0, 1000}, 0, 1000, {}, {0, 0, 1000}},
        {"beyond it", {0, 0, 1200}, 0, 1000, {}, {0, 0, 1200}},
    };
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.name);
        const vx5axMachDef machine = MakeMachine(each.y);
        RetractOptions options = each.options;
        options.update = RetractOptions::Update::ToolpathPoint;
        // The move comes without an orientation, so it has to be found from the angles.
        options.findsOrientation = true;
        const vxPosted5axMove move({.point = each.start, .toolOrientation = {}}, {0, each.tilt});
        const auto retracted = RetractToMachineLimits(move, machine, {}, 50, options);
        EXPECT_LT(GetLength(retracted->GetPoint() - each.expected), 1e-9)
            << testing::PrintToString(retracted->GetPoint());
        EXPECT_LT(GetLength(vxMachDefUtils::GetMachinePoint(
                                machine, {}, 50, retracted->GetToolpathPoint(), move.GetAngles()) -
                            each.expected),
                  1e-9);
    }
}

TEST(retractingTest, RefusesWhatLeadsNowhere)
{
    const vxPosted5axMove move({.toolOrientation = {}});
    // This move has no orientation either, but the negative margin is refused first.
    EXPECT_THAT([&] { return RetractToMachineLimits(move, MakeMachine(1), {}, 0, {.margin = -1}); },
                tests::Raises<vxPostException>(codes::NegativeOffset));
    EXPECT_THAT([&] { return RetractToMachineLimits(move, MakeMachine(1), {}, 0, {}); },
                tests::Raises<vxPostException>(codes::InvalidVector));
}

} // namespace
