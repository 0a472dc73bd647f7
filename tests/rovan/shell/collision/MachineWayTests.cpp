#include "CheckedMachine.h"

#include <gtest/gtest.h>

#include <numbers>

namespace
{

using namespace tests;

/// A slide that keeps the tool point goes out and back while the head turns. Its value is the same before and after.
TEST(MachineWay, FollowsAxesThatComeBack)
{
    CheckedMachine machine;
    const auto x = machine.Add(NewLinearAxis(u"X"));
    const auto b = machine.Add(NewRotaryAxis(u"B", {0, 1, 0}), x);
    const auto tool = machine.Add(NewPart<rovan::mkdPolygonalGeometry>(u"tool", {-1, -1, -300}, {2, 2, 300}), b);
    const auto post = machine.Add(NewPart<rovan::mkdFixture>(u"post", {90, -5, -5}, {5, 10, 5}));
    machine.Start();

    const double safetyDistance = 0;
    vxRovanCollisionCheckPlugin plugin(0, {}, true, false, safetyDistance, {}, true);
    plugin.AddKinematicObject(tool.Get());
    plugin.AddKinematicObject(post.Get());
    plugin.AddCollisionPair(u"tool", u"post", {});
    shell::MachineWay way(machine.core.processor, plugin);
    way.Jump();
    EXPECT_FALSE(plugin.CheckCollision(false));

    machine.Pose({u"B"}, {40});
    way.Move(
        [](double share)
        {
            return shell::MachineWay::AxisValues{{u"X", static_cast<float>(100 * std::sin(std::numbers::pi * share))},
                                                 {u"B", static_cast<float>(40 * share)}};
        });
    EXPECT_TRUE(plugin.CheckCollision(false));
}

} // namespace
