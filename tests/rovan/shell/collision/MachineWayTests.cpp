#include "CheckedMachine.h"

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdWireEDMHead.h>

#include <cadcam/tools/special/vxWireTool.h>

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
        equip();
        const double safetyDistance = 0;
        vxRovanCollisionCheckPlugin plugin(0, {}, true, false, safetyDistance, {}, true);
        for (const char16_t* const name : {u"tool", u"post"})
            plugin.AddKinematicObject(machine.definition->GetKinematicObject(name).Get());
        plugin.AddCollisionPair(u"tool", u"post", {});
        shell::MachineWay way(machine.core.processor, plugin);
        way.Jump();
        EXPECT_FALSE(plugin.CheckCollision(false));

        machine.Pose({axis}, {angle});
        if (!findOthers)
        {
            way.Move({});
            return plugin.CheckCollision(false);
        }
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
    std::function<void()> equip = [] {}; ///< before the way begins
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

/// An operation may give a slide that it doesn't move a matrix, and only turns what the slide carries.
TEST_F(MachineWayTest, KeepsAnAxisWhereAnOperationHasPutIt)
{
    const auto x = machine.Add(NewLinearAxis(u"X"));
    const auto b = machine.Add(NewRotaryAxis(u"B", {0, 1, 0}), x);
    machine.Add(NewPart<mkdPolygonalGeometry>(u"tool", {-1, -1, -300}, {2, 2, 10}), b);
    machine.Add(NewPart<mkdFixture>(u"post", {-200, -5, -5}, {10, 10, 10}));
    equip = [&]
    { machine.core.processor.SetCoordinateTransformMatrices({{u"X", Matrix::CreateTranslation({100, 0, 0})}}); };
    EXPECT_TRUE(TouchesWhileTurning(u"B", 170, {}));
}

/// Between two heads that stand still, while an arm on the table goes once around.
TEST_F(MachineWayTest, FollowsWhatPassesAWire)
{
    const auto newPlace = [](const char16_t* name, float height)
    {
        const auto transform = NewTransform(name);
        transform->SetInitialMatrix(Matrix::CreateTranslation({-50, 0, height}));
        return transform;
    };
    const auto newHead = [](const char16_t* name, const char16_t* other)
    { return misc::MakeAutoPointer<rovan::mkdWireEDMHead>(name, nullptr, u"", other, Metric); };
    for (const float angle : {90.0F, 170.0F, 190.0F, 360.0F, 720.0F})
    {
        const auto below = machine.Add(newPlace(u"below", 0));
        machine.Add(newHead(u"lower", u"upper"), below);
        machine.Add(misc::MakeAutoPointer<rovan::mkdHeldTool>(
                        u"tool",
                        misc::MakeAutoPointer<cadcam::vxWireTool>(0.25, 100, Metric, true),
                        0.01,
                        u"",
                        rovan::mkdHeldTool::Appearances{},
                        Metric,
                        true),
                    below);
        machine.Add(newHead(u"upper", u"lower"), machine.Add(newPlace(u"above", 100)));
        const auto c = machine.Add(NewRotaryAxis(u"C"));
        machine.Add(NewPart<mkdFixture>(u"post", {40, -1, 50}, {20, 2, 2}), c);
        EXPECT_EQ(TouchesWhileTurning(u"C", angle, {}), angle > 180) << angle;
        machine.Renew();
    }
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

/// Somebody has forgotten a decimal point. The host isn't to wait for minutes.
TEST_F(MachineWayTest, ComesToTheEndOfCountlessTurns)
{
    machine.Add(NewRotaryAxis(u"C"));
    const auto x = machine.Add(NewLinearAxis(u"X"));
    machine.Add(NewPart<mkdPolygonalGeometry>(u"tool", {0, 0, 0}, {1, 1, 1}), x);
    machine.Add(NewPart<mkdFixture>(u"post", {90, 0, 0}, {1, 1, 1}));
    EXPECT_TRUE(TouchesWhileTurning(u"C", 1e9F, [](double share) { return AxisValues{{u"X", GoAndReturn(share)}}; }));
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
