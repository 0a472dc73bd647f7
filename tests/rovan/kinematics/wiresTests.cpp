/*
 * Moves wire EDM heads by their axes and checks that a wire hung beside one head is stretched
 * until it ends at the other. WireMachine builds one chain of axes for each head, and its place
 * for the wire shares a parent with the lower head. A test calls Move, which hands the axis values
 * to the processor, and then compares the wire's length and its end points with where the
 * processor says the heads are. The remaining tests cover tools that are to stay as they are, a
 * partner head that has been removed, and the version count of the wire's place.
 */
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdWireEDMHead.h>

#include <cadcam/tools/queries/casttool.h>
#include <cadcam/tools/revolved/vxEndMill.h>

#include <tests/rovan/machine/model/Objects.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <cmath>
#include <random>

namespace
{

using namespace tests;
using misc::vxstring;
using rovan::mkdHeldTool;
using rovan::vxMachineKinematicsProcessor;

mkdHeldTool::Tool NewWire(bool hasFlatEnds = true)
{
    // A wire made without flat ends isn't stretched, which AreLeftAloneUnlessTheyRunBetweenHeads
    // relies on.
    return misc::MakeAutoPointer<cadcam::vxWireTool>(0.25, 10, Metric, hasFlatEnds);
}

misc::vxAutoPointer<mkdHeldTool> NewWirePlace()
{
    return misc::MakeAutoPointer<mkdHeldTool>(u"wire", NewWire(), 0.01, u"", mkdHeldTool::Appearances{}, Metric, true);
}

misc::vxAutoPointer<rovan::mkdWireEDMHead> NewHead(const vxstring& name, const vxstring& other)
{
    return misc::MakeAutoPointer<rovan::mkdWireEDMHead>(name, nullptr, u"", other, Metric);
}

const std::vector<vxstring> Axes = {u"X", u"Y", u"Z", u"U", u"V"};
using Values = std::array<float, 5>;

/// The lower head moves with X and Y, the upper one, 100 above it, with Z, U and V. Between the lower one and its axes
/// there is a transform that is no mere translation.
class WireMachine
{
public:
    WireMachine()
    {
        // Both heads stand at x 5 and y 6, the lower one at z 7 and the upper one at z 107, so the
        // wire is 100 long at the zero of all axes. The turn by 30 degrees makes sure that
        // directions are brought into the carrier's own coordinates: with a mere translation, a
        // wire aimed in machine coordinates would pass, too.
        const auto carrier = NewTransform(u"carrier");
        carrier->SetInitialMatrix(
            Matrix::Multiply(Matrix::CreateTranslation({5, 6, 7}), NewRotaryAxis(u"")->ComputeMotionMatrix(30)));
        Add({NewLinearAxis(u"X", {1, 0, 0}), NewLinearAxis(u"Y", {0, 1, 0}), carrier});
        processor.AddObject(NewHead(u"lower", u"upper"), carrier);
        // The shared parent makes this the wire of the lower head; under the upper chain it would
        // belong to the other one.
        processor.AddObject(place, carrier);

        const auto above = NewTransform(u"above");
        above->SetInitialMatrix(Matrix::CreateTranslation({5, 6, 107}));
        Add({NewLinearAxis(u"Z", {0, 0, 1}), NewLinearAxis(u"U", {1, 0, 0}), NewLinearAxis(u"V", {0, 1, 0}), above});
        processor.AddObject(NewHead(u"upper", u"lower"), above);
        processor.RefreshCoordinateTransforms();
    }

    void Move(const Values& values) { processor.UpdateAxesValues(Axes, values, true); }

    [[nodiscard]] double GetLength() const { return cadcam::CastToWireTool(place->GetTool())->GetLength(); }

    /// How far the wire misses the heads.
    [[nodiscard]] float GetGap() const
    {
        const auto getDistance = [&](const vxstring& head, double height)
        {
            // The wire starts at the origin of its place and runs along the local z axis. So
            // height 0 gives the end at the lower head and the wire's length gives the end at the
            // upper one.
            const Point end = Apply(place->GetTransform(), {0, 0, static_cast<float>(height)});
            const Point gap = end - processor.GetObjectTransform(head).GetTranslation();
            return std::hypot(gap.x, gap.y, gap.z);
        };
        // The larger miss counts, so one comparison with the tolerance covers both ends.
        return std::max(getDistance(u"lower", 0), getDistance(u"upper", GetLength()));
    }

    vxMachineKinematicsProcessor processor{true};
    misc::vxAutoPointer<mkdHeldTool> place = NewWirePlace();

private:
    void Add(std::initializer_list<vxMachineKinematicsProcessor::Object> chain)
    {
        // Starts out null, so the first object of the chain hangs on nothing. The exchange then
        // hands out the object before and keeps the present one: X gets null, Y gets X, and the
        // carrier gets Y. The order in the list is therefore the order of the chain.
        vxMachineKinematicsProcessor::Object parent;
        for (const auto& object : chain)
            processor.AddObject(object, std::exchange(parent, object));
    }
};

constexpr float Tolerance = 0.001F; // of lengths up to some hundred

TEST(WireTools, ReachFromHeadToHead)
{
    WireMachine machine;
    machine.Move({});
    EXPECT_NEAR(machine.GetLength(), 100, Tolerance);

    std::mt19937 random(1);
    // Z stays above -80, so the heads remain at least 20 apart in height and the wire has a
    // direction at each step.
    std::uniform_real_distribution<float> pick(-80, 80);
    for (int step = 0; step < 1000; ++step)
    {
        const Values values = {pick(random), pick(random), pick(random), pick(random), pick(random)};
        machine.Move(values);
        ASSERT_LT(machine.GetGap(), Tolerance);
        // Only the difference between the heads matters: U - X, V - Y and 100 + Z. With U 30, V 40
        // and the rest zero this is hypot(30, 40, 100), about 111.8.
        ASSERT_NEAR(
            machine.GetLength(), std::hypot(values[3] - values[0], values[4] - values[1], 100 + values[2]), Tolerance);
    }
}

TEST(WireTools, StayWhereTheyAreWhenTheyAreStretchedAgain)
{
    WireMachine machine;
    machine.Move({0, 0, 0, 30, 40});
    // The axes stand still here, so whatever error one stretch leaves would add up over the
    // repetitions and show as a gap.
    for (int i = 0; i < 10000; ++i)
        machine.processor.UpdateWireTools();
    EXPECT_LT(machine.GetGap(), Tolerance);
}

TEST(WireTools, ReachTheOtherHeadFromAnAxisThatCarriesThem)
{
    vxMachineKinematicsProcessor processor(true);
    const auto place = NewWirePlace();
    const auto x = NewLinearAxis(u"X");
    processor.AddObject(x, nullptr);
    processor.AddObject(NewHead(u"lower", u"upper"), x);
    processor.AddObject(place, x);
    const auto z = NewLinearAxis(u"Z", {0, 0, 1});
    processor.AddObject(z, nullptr);
    processor.AddObject(NewHead(u"upper", u"lower"), z);
    const auto move = [&](float value)
    { processor.UpdateAxesValues(std::array{vxstring(u"X"), vxstring(u"Z")}, std::array{value, 100.0F}, true); };
    // The head at Z stays at x 0 and z 100 while X carries the other head and the wire. For 50 the
    // length is hypot(50, 100), about 111.8, and the far end must still come out at x 0.
    for (const float value : {10.0F, 50.0F, -30.0F})
    {
        move(value);
        const auto length = static_cast<float>(cadcam::CastToWireTool(place->GetTool())->GetLength());
        EXPECT_NEAR(length, std::hypot(value, 100), Tolerance);
        EXPECT_NEAR(processor.GetObjectTransform(u"lower").GetTranslation().x, value, Tolerance);
        const Point end = Apply(place->GetTransform(), {0, 0, length});
        EXPECT_NEAR(end.x, 0, Tolerance);
        EXPECT_NEAR(end.z, 100, Tolerance);
    }
    // Without a wire to stretch, the head must still follow its axis.
    place->Exclude();
    move(300);
    EXPECT_EQ(processor.GetObjectTransform(u"lower").GetTranslation(), Point(300, 0, 0));
}

TEST(WireTools, HangOnTheToolBesideTheHead)
{
    const WireMachine machine;
    EXPECT_EQ(machine.processor.GetWireEDMToolIDForGivenHead(u"lower"), u"wire");
    EXPECT_EQ(machine.processor.GetWireEDMToolIDForGivenHead(u"upper"), u"");
    EXPECT_THAT([&] { (void)machine.processor.GetWireEDMToolIDForGivenHead(u"other"); }, Raises<misc::vxException>(10));
}

TEST(WireTools, AreLeftAloneUnlessTheyRunBetweenHeads)
{
    WireMachine machine;
    const auto expectUnchanged = [&]
    {
        const mkdHeldTool::Tool tool = machine.place->GetTool();
        // This move would stretch a proper wire from 100 to about 111.8, so an unchanged tool
        // shows that it was left alone.
        machine.Move({0, 0, 0, 30, 40});
        EXPECT_EQ(machine.place->GetTool(), tool);
    };
    machine.place->Exclude();
    expectUnchanged();
    machine.place->SetTool(NewWire(false), 0.01, {}, false);
    expectUnchanged();
    machine.place->SetTool(misc::MakeAutoPointer<cadcam::vxEndMill>(), 0.01, {}, false);
    EXPECT_FALSE(machine.processor.HasWireTool());
    expectUnchanged();

    machine.place->SetTool(NewWire(), 0.01, {}, false);
    EXPECT_TRUE(machine.processor.HasWireTool());
    const mkdHeldTool::Tool wire = machine.place->GetTool();
    // The upper head comes down by 100 onto the lower one. A wire of length zero has no direction,
    // so the tool from before is kept.
    machine.Move({0, 0, -100, 0, 0}); // the heads touch
    EXPECT_EQ(machine.place->GetTool(), wire);

    // The lower head still names the upper one as its partner, so the next move has to stretch a
    // wire to a head that isn't there, and raises.
    machine.processor.RemoveObject(u"upper");
    EXPECT_THAT([&] { machine.Move({}); }, Raises<misc::vxException>(10));
    machine.processor.RemoveObject(u"wire");
    EXPECT_FALSE(machine.processor.HasWireTool());
}

TEST(WireTools, AreOnlyStoredWhileNobodySeesTheMachine)
{
    WireMachine machine;
    machine.processor.SetUseKinematicLines(true);
    const auto version = machine.place->GetVersion();
    machine.Move({0, 0, 0, 30, 40});
    EXPECT_LT(machine.GetGap(), Tolerance);
    EXPECT_EQ(machine.place->GetVersion(), version);
    machine.processor.SetUseKinematicLines(false);
    // The axis values are those of the move before. The version still goes up by one, as the
    // stretch made with kinematic lines in use had not been counted.
    machine.Move({0, 0, 0, 30, 40});
    EXPECT_EQ(machine.place->GetVersion(), version + 1);
}

} // namespace
