/*
 * Drives a collision control on small machines put together from boxes, and compares the text its
 * listener hears with what must be told. Add hangs a part on an axis or stands it in the room,
 * Separate names the two groups that must not touch, and Start comes before the first move. From
 * then on Move, Pose and Check return the contacts heard, an empty text for none. The tests cover
 * contacts in the middle of a way, jumps and held back checks, changed shapes, and faults after
 * which the same control must go on working.
 */
#include "CheckedMachine.h"

#include <engines/collision/core/sharedbody.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using misc::vxstring;
using rovan::mkdFixture;
using rovan::mkdPolygonalGeometry;
using rovan::mkdWorkPiece;
using Parameters = vxRovanCollisionDetectionParameters;

constexpr auto AllModes = {Parameters::Discrete, Parameters::Dynamic, Parameters::Interpolated};

/// What lies between the ends of a move is only seen in the dynamic mode.
TEST(vxRovanShellCollisionControl, SeesAToolPassThroughAClamp)
{
    for (const auto mode : AllModes)
    {
        CheckedMachine machine(InMode(mode));
        const auto x = machine.Add(NewLinearAxis(u"X"));
        machine.Add(NewPart<mkdPolygonalGeometry>(u"tool", {-5, -5, 0}, {10, 10, 100}), x);
        machine.Add(NewPart<mkdFixture>(u"clamp", {50, -20, 0}, {1, 40, 20}));
        machine.Separate({u"tool"}, {u"clamp"});
        machine.Start();

        EXPECT_EQ(machine.Move({u"X"}, {20}), "") << mode;
        // At X 20 the tool spans 15 to 25 and at X 100 it spans 95 to 105, while the clamp lies at
        // 50 to 51. Neither end touches, so a mode that looks just at the places it is given stays
        // silent.
        EXPECT_EQ(machine.Move({u"X"}, {100}), mode == Parameters::Dynamic ? "collision tool/clamp" : "") << mode;
        EXPECT_EQ(machine.Move({u"X"}, {120}), "") << mode;
        EXPECT_EQ(machine.Move({u"X"}, {51}), "collision tool/clamp") << mode;
    }
}

/// A table with a part near its rim, which turns into a post. It always clears the wall by 1.8.
TEST(vxRovanShellCollisionControl, SeesAPartTurnIntoTheHead)
{
    // The part begins centred on 0 degrees, the head stands at 90. A turn to 80 ends 10 degrees
    // short of it, and one to -260 ends as far short of -270, though the short way from 0 to 100
    // would go through it. So the direction and the full turns count, not just the places: 100 to
    // 3600 meets the head at 450.
    const struct
    {
        float from;
        float to;
        bool isHit;
    } cases[] = {{0, 80, false},
                 {0, 180, true},
                 {0, 350, true},
                 {0, -260, false}, // both ends are nearer to each other the other way round
                 {170, 190, false},
                 {100, -100, true},
                 {100, 3600, true},
                 {100, -600, true}};
    for (const auto& [from, to, isHit] : cases)
    {
        CheckedMachine machine;
        const auto c = machine.Add(NewRotaryAxis(u"C"));
        machine.Add(NewPart<mkdWorkPiece>(u"part", {95, -5, 0}, {10, 10, 50}), c);
        machine.Add(NewPart<mkdPolygonalGeometry>(u"head", {-5, 95, 40}, {10, 10, 100}));
        machine.Add(NewPart<mkdFixture>(u"wall", {107, -200, 0}, {1, 400, 50}));
        // The part's outer corners are hypot(105, 5) = 105.12 from the axis and the wall begins at
        // 107. It is watched as well, so that a swept shape which is too wide shows up as a
        // contact that no case expects.
        machine.Separate({u"head", u"wall"}, {u"part"});
        machine.Start();
        // From 0 to 100 the part already goes through the head, so what this first move tells is
        // left aside.
        machine.Move({u"C"}, {from});
        EXPECT_EQ(machine.Move({u"C"}, {to}), isHit ? "collision head/part" : "") << from << " to " << to;
    }
}

/// The pivot goes down and up again while the tool turns about its tip, which the places at both ends don't show.
TEST(vxRovanShellCollisionControl, SeesWhereAxesGoThatWorkAgainstEachOther)
{
    constexpr float Length = 300;
    constexpr double Tilt = 20 * 3.14159265358979 / 180;
    const auto shift = static_cast<float>(Length * std::sin(Tilt));
    for (const float gap : {5.0F, 25.0F}) // the tip dips by 18
    {
        CheckedMachine machine;
        const auto x = machine.Add(NewLinearAxis(u"X"));
        const auto b = machine.Add(NewRotaryAxis(u"B", {0, 1, 0}), x);
        machine.Add(NewPart<mkdPolygonalGeometry>(u"tool", {-1, -1, -Length}, {2, 2, Length}), b);
        // At both ends the tip is at -300 * cos 20 = -281.9, half way at -300. With a gap of 5 the
        // plate's top is at -286.9 and gets hit, with 25 it is at -306.9 and stays clear.
        const auto tipHeight = static_cast<float>(-Length * std::cos(Tilt));
        machine.Add(NewPart<mkdFixture>(u"plate", {-100, -50, tipHeight - gap - 1}, {200, 100, 1}));
        machine.Separate({u"tool"}, {u"plate"});
        machine.Start();
        // At the zero place the tip is at -300, which is already within the plate when the gap is
        // 5. So nothing is expected of the way to the start.
        machine.Move({u"X", u"B"}, {-shift, -20});
        EXPECT_EQ(machine.Move({u"X", u"B"}, {shift, 20}), gap < 18 ? "collision tool/plate" : "") << gap;
    }
}

TEST(vxRovanShellCollisionControl, SeesNoWayWhereTheSimulationJumps)
{
    CheckedMachine machine;
    const auto x = machine.Add(NewLinearAxis(u"X"));
    machine.Add(NewPart<mkdPolygonalGeometry>(u"tool", {0, 0, 0}, {1, 1, 1}), x);
    machine.Add(NewPart<mkdFixture>(u"clamp", {50, 0, 0}, {1, 1, 1}));
    machine.Separate({u"tool"}, {u"clamp"});
    machine.Start();

    // The position leaps, from 7 to 3 and then to 19, so the places before and after a pose aren't
    // the ends of one move, and the clamp between them must not be told.
    machine.GoTo(0, 7);
    EXPECT_EQ(machine.Pose({u"X"}, {100}), "");
    machine.GoTo(0, 3);
    EXPECT_EQ(machine.Pose({u"X"}, {0}), "");
    machine.GoTo(0, 19);
    EXPECT_EQ(machine.Pose({u"X"}, {0}), "");
    EXPECT_EQ(machine.Move({u"X"}, {100}), "collision tool/clamp") << "on the way to the next operation";

    { // moves that nobody looks at
        const vxRovanCollisionUpdateGuard noChecks(machine.control, false);
        EXPECT_EQ(machine.Move({u"X"}, {0}), "");
    }
    EXPECT_EQ(machine.Move({u"X"}, {10}), "");
    {
        const auto off = shell::CollisionControlOff(machine.control);
        EXPECT_EQ(machine.Move({u"X"}, {100}), "");
    }
    EXPECT_EQ(machine.listener.Take(), "");
    // Shows that the control has followed the machine to X 100 while it was off. Had it kept X 10
    // as the last place, the way to 0 wouldn't meet the clamp at 50.
    EXPECT_EQ(machine.Move({u"X"}, {0}), "collision tool/clamp");
}

/// A running simulation that goes on by time or length stops many times within a move. Its end looks at all of it.
TEST(vxRovanShellCollisionControl, LooksAtAWholeMoveAtItsEnd)
{
    CheckedMachine machine;
    const auto x = machine.Add(NewLinearAxis(u"X"));
    machine.Add(NewPart<mkdPolygonalGeometry>(u"tool", {0, 0, 0}, {1, 1, 1}), x);
    machine.Add(NewPart<mkdFixture>(u"clamp", {50, 0, 0}, {1, 1, 1}));
    machine.Separate({u"tool"}, {u"clamp"});
    machine.Start();
    machine.core.status = vxRovanSimulationStatus::Running;
    machine.GoTo(0, 1);
    for (const float share : {0.25F, 0.5F, 0.75F})
    {
        // At half of the move the tool stands right in the clamp, yet nothing is told: in a
        // running simulation contacts wait for the end of the move.
        machine.core.position.completion = share;
        EXPECT_EQ(machine.Pose({u"X"}, {100 * share}), "") << share;
    }
    { // somebody measures the programme, and puts the machine back
        // The measuring ends at X 75, where the machine stood. The start of the move under way has
        // to outlast it, since the rest from 75 to 100 alone is clear of the clamp.
        const vxRovanCollisionUpdateGuard noChecks(machine.control, vxRovanCollisionUpdateGuard::Afterwards::Return);
        machine.Pose({u"X"}, {0});
        machine.Pose({u"X"}, {75});
    }
    // The inner call switches checking off and returns what was set before, which the outer one
    // sets again. This must not cut the move in two either.
    machine.control.SetCollisionChecking(machine.control.SetCollisionChecking(false, false), false);
    machine.core.position.completion = 1;
    EXPECT_EQ(machine.Pose({u"X"}, {100}), "collision tool/clamp");
}

/// The tool holder grazes a clamp beside which the old one passed.
TEST(vxRovanShellCollisionControl, SeesNewShapes)
{
    CheckedMachine machine;
    const auto x = machine.Add(NewLinearAxis(u"X"));
    const auto holder = machine.Add(NewPart<mkdFixture>(u"holder", {0, 0, 0}, {1, 1, 1}), x);
    machine.Add(NewPart<mkdFixture>(u"clamp", {50, 5, 0}, {1, 1, 1}));
    machine.Separate({u"holder"}, {u"clamp"});
    machine.Start();
    EXPECT_EQ(machine.Move({u"X"}, {100}), "");
    holder->SetMesh(Block({1, 10, 1}));
    EXPECT_EQ(machine.Move({u"X"}, {0}), "collision holder/clamp");
    holder->SetMesh({});
    EXPECT_EQ(machine.Move({u"X"}, {50}), "");
    holder->SetMesh(Block({1, 10, 1}));
    EXPECT_EQ(machine.Check(), "collision holder/clamp");
}

/// It takes seconds to prepare the shapes of a large machine.
TEST(vxRovanShellCollisionControl, KeepsShapesWhenItChecksThemOtherwise)
{
    CheckedMachine machine;
    const auto head = machine.Add(NewPart<mkdPolygonalGeometry>(u"head", {0, 0, 0}, {1, 1, 1}));
    machine.Add(NewPart<mkdFixture>(u"clamp", {5, 5, 0}, {1, 1, 1}));
    machine.Separate({u"head"}, {u"clamp"});
    machine.Start();
    // The test keeps no share in the body, so the lines below tell whether the control has one:
    // through a change of parameters it must, after ForgetMachine it must not.
    const std::weak_ptr<const collision::Body> shape = collision::GetSharedBody(*head->GetMesh());
    machine.control.SetCollisionDetectionParameters(InMode(Parameters::Discrete));
    EXPECT_FALSE(shape.expired());
    machine.control.ForgetMachine();
    EXPECT_TRUE(shape.expired());
}

/// Whatever goes wrong, a correct run afterwards finds what it found before.
TEST(vxRovanShellCollisionControl, FindsTheSameAfterFaults)
{
    CheckedMachine machine;
    const auto x = machine.Add(NewLinearAxis(u"X"));
    const auto tool = machine.Add(NewPart<mkdFixture>(u"tool", {0, 0, 0}, {1, 1, 1}), x);
    machine.Add(NewPart<mkdFixture>(u"clamp", {50, 0, 0}, {1, 1, 1}));
    machine.Add(NewPart<mkdFixture>(u"post", {70, 0, 0}, {1, 1, 1}));
    machine.Separate({u"tool"}, {u"clamp", u"post"});
    machine.Start();
    const auto run = [&]
    {
        // A run starts with a jump, so the way back from the last place, X 50 in the clamp, tells
        // nothing. The moves to 60 and 80 pass the clamp and the post, and the one back to 50
        // passes the post and ends in the clamp.
        machine.GoTo(0, 0);
        std::string heard = machine.Pose({u"X"}, {0});
        for (const float value : {20.0F, 60.0F, 80.0F, 50.0F})
            heard += machine.Move({u"X"}, {value}) + ";";
        return heard;
    };
    const std::string expected = ";collision tool/clamp;collision tool/post;collision tool/clamp, collision tool/post;";
    EXPECT_EQ(run(), expected);

    const auto fail = [](const std::string&) { throw misc::vxException(0, u"on purpose"); };
    // They work one after the other on the same machine, so what one of them leaves behind can
    // also show in the runs after the next.
    const std::pair<const char*, std::function<void()>> faults[] = {
        {"a handler throws",
         [&]
         {
             machine.listener.react = fail;
             EXPECT_THROW(run(), misc::vxException);
             machine.listener.react = {};
         }},
        {"a handler throws while nothing is to be checked",
         [&]
         {
             const auto work = [&]
             {
                 const vxRovanCollisionUpdateGuard noChecks(machine.control, true);
                 const auto off = shell::CollisionControlOff(machine.control);
                 throw misc::vxException(0, u"on purpose");
             };
             EXPECT_THROW(work(), misc::vxException);
         }},
        {"a place that is none",
         [&]
         {
             Matrix nowhere;
             nowhere[3] = std::numeric_limits<float>::quiet_NaN();
             // Nobody sets the transform back here. The run afterwards poses the axis, and has to
             // find the tool in a proper place again.
             tool->SetTransform(nowhere);
             EXPECT_THROW(machine.Check(), misc::vxException);
         }},
        {"the programme goes within a notification",
         [&]
         {
             const auto programme = machine.core.programme;
             machine.listener.react = [&](const std::string&)
             {
                 // The control is in the midst of telling a contact when its programme is replaced
                 // and Forget is called, so it can't rely on the old state once the handler
                 // returns.
                 machine.core.programme = std::make_shared<shell::Programme>();
                 machine.control.Forget();
             };
             machine.GoTo(0, 0);
             machine.Pose({u"X"}, {50.5F});
             machine.listener.react = {};
             machine.core.programme = programme;
         }},
        {"the machine is taken once more", [&] { machine.control.TakeMachine(machine.definition); }},
        {"the machine goes and comes back",
         [&]
         {
             machine.control.ForgetMachine();
             EXPECT_EQ(run(), ";;;;");
             machine.control.TakeMachine(machine.definition);
         }}};
    for (const auto& [name, fault] : faults)
    {
        fault();
        machine.listener.Take();
        EXPECT_EQ(run(), expected) << name;
    }
}

/// Each handler hears of all contacts, also when one before it fails.
TEST(vxRovanShellCollisionControl, TellsAllContactsWhenAHandlerThrows)
{
    CheckedMachine machine;
    machine.Add(NewPart<mkdFixture>(u"a", {0, 0, 0}, {1, 1, 1}));
    machine.Add(NewPart<mkdFixture>(u"b", {0, 0, 0}, {1, 1, 2}));
    machine.Add(NewPart<mkdFixture>(u"c", {0, 0, 0}, {1, 1, 3}));
    machine.Separate({u"a"}, {u"b", u"c"});
    Listener second;
    machine.core.dispatcher.AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&second));
    machine.Start();
    second.Take();
    machine.listener.react = [](const std::string&) { throw misc::vxException(0, u"on purpose"); };
    EXPECT_THROW(machine.Check(), misc::vxException);
    EXPECT_EQ(machine.listener.Take(), "collision a/b, collision a/c");
    EXPECT_EQ(second.Take(), "collision a/b, collision a/c");
    // The second listener is declared after the machine and so dies before it. The dispatcher must
    // not keep a pointer to it.
    machine.core.dispatcher.RemoveHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&second));
}

TEST(vxRovanShellCollisionControl, WarnsOnceOfWideTurns)
{
    SampleJob job = {"trunnion5", {u"C"}, {{{0}, {180}, {361}, {0}}}};
    vxRovanStartUpParams params;
    params.SetCollisionDetectionParameters(InMode(Parameters::Dynamic));
    Simulation simulation("trunnion5", params);
    simulation.Place(job);
    std::string heard;
    auto& position = simulation.shell.GetPosition();
    for (; !position.move.IsEnd(); ++position.move)
    {
        // The second call makes no new way and must not repeat the warning. A turn from 0 to 180
        // is still accepted, the one from 180 to 361 is 181 degrees wide and warns, as does the
        // way back.
        simulation.shell.ApplyMove(*position.move);
        simulation.shell.ApplyMove(*position.move);
        heard += simulation.listener.Take() + ";";
    }
    EXPECT_EQ(heard, ";;warning 1100;warning 1100;");
}

} // namespace
