#include "CheckedMachine.h"

#include <gtest/gtest.h>

#include <numbers>

namespace
{

using namespace tests;
using rovan::mkdFixture;
using rovan::mkdPolygonalGeometry;
using AxisValues = shell::MachineWay::AxisValues;

/// A machine with an object "tool" that must not touch the object "post".
struct MachineWayTest : testing::Test
{
    /// Turns an axis this far, while others go out and are back in the end.
    /// @returns whether the two have touched on the way
    bool TouchesWhileTurning(const misc::vxstring& axis, float angle,
                             const std::function<AxisValues(double share)>& findOthers)
    {
        machine.Start();
        const double safetyDistance = 0;
        vxRovanCollisionCheckPlugin plugin(0, {}, true, false, safetyDistance, {}, true);
        for (const char16_t* const name : {u"tool", u"post"})
            plugin.AddKinematicObject(machine.definition->GetKinematicObject(name).Get());
        plugin.AddCollisionPair(u"tool", u"post", {});
        shell::MachineWay way(machine.core.processor, plugin);
        way.Jump();
        EXPECT_FALSE(plugin.CheckCollision(false));

        machine.Pose({axis}, {angle});
        way.Move(
            [&](double share)
            {
                AxisValues values = findOthers(share);
                values.emplace_back(axis, static_cast<float>(angle * share));
                return values;
            });
        return plugin.CheckCollision(false);
    }

    CheckedMachine machine;
};

float GoAndReturn(double phase)
{
    return static_cast<float>(100 * std::pow(std::sin(std::numbers::pi * phase), 2));
}

/// As when a slide keeps the tool point while the head turns.
TEST_F(MachineWayTest, FollowsAxesThatComeBack)
{
    const auto x = machine.Add(NewLinearAxis(u"X"));
    const auto b = machine.Add(NewRotaryAxis(u"B", {0, 1, 0}), x);
    machine.Add(NewPart<mkdPolygonalGeometry>(u"tool", {-1, -1, -300}, {2, 2, 300}), b);
    machine.Add(NewPart<mkdFixture>(u"post", {90, -5, -5}, {5, 10, 5}));
    EXPECT_TRUE(TouchesWhileTurning(u"B", 40, [](double share) { return AxisValues{{u"X", GoAndReturn(share)}}; }));
}

/// The slide goes out and back eight times in each turn.
TEST_F(MachineWayTest, FollowsEachOfManyTurns)
{
    constexpr int Turns = 45;
    machine.Add(NewRotaryAxis(u"C"));
    const auto x = machine.Add(NewLinearAxis(u"X"));
    machine.Add(NewPart<mkdPolygonalGeometry>(u"tool", {0, 0, 0}, {1, 1, 1}), x);
    machine.Add(NewPart<mkdFixture>(u"post", {90, 0, 0}, {1, 1, 1}));
    EXPECT_TRUE(TouchesWhileTurning(
        u"C", 360 * Turns, [](double share) { return AxisValues{{u"X", GoAndReturn(8 * Turns * share)}}; }));
}

/// The post only goes away when the tool has been there.
TEST_F(MachineWayTest, KeepsObjectsInStepOfWhichOneWaits)
{
    machine.Add(NewRotaryAxis(u"C"));
    const auto x = machine.Add(NewLinearAxis(u"X"));
    const auto y = machine.Add(NewLinearAxis(u"Y", {0, 1, 0}));
    machine.Add(NewPart<mkdFixture>(u"post", {0, 100, 0}, {10, 10, 10}), x);
    machine.Add(NewPart<mkdPolygonalGeometry>(u"tool", {0, 0, 0}, {10, 10, 10}), y);
    EXPECT_TRUE(TouchesWhileTurning(
        u"C",
        4,
        [](double share)
        { return AxisValues{{u"X", share > 0.5 ? GoAndReturn(2 * share) : 0}, {u"Y", GoAndReturn(share)}}; }));
}

} // namespace
