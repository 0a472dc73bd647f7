/*
 * Checks that tool poses survive the way into machine coordinates and back. Most tests place a
 * tool with the forward chain of PlaceTool, wrap its tip and direction into a toolpath move, have
 * a creator post that, and send the posted point and angles through the same chain to compare.
 * Others pin exact angles under given limits and angle modes, the codes raised for impossible
 * requests, and the steps between consecutive toolpaths. Random draws start from fixed seeds, so a
 * failure can be repeated.
 */
#include <post/creators/makepostedtpcreator.h>

#include <post/creators/vxPosted4axTPCreator.h>
#include <post/creators/vxPosted5axTPCreator.h>
#include <post/creators/vxPosted6axTPCreator.h>
#include <post/moves/limits.h>
#include <post/vxPostException.h>

#include <tests/post/kinematics/ForwardChain.h>
#include <tests/post/kinematics/TestMachines.h>
#include <tests/support/Exceptions.h>

#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vx6axMove.h>

#include <misc/numbers/angles.h>

#include <gtest/gtest.h>

#include <limits>
#include <random>
#include <tuple>

namespace
{

using namespace post;
using enum RotaryAxis::Position;
using Point = vxMachDef::Point;

/// By how much a direction may be off: what an angle loses when it is settled at a half turn, and where an axis may
/// stand anywhere, what counts as lying along that axis.
double GetSlack(const vxPostedMove& move)
{
    return move.GetAngleState() == AngleState::Determined ? 3e-5 : 2e-4;
}

// None of these three axes passes through the origin, so a turn taken about the origin instead of
// the axis shifts the tool and shows in the comparison of tips.
const RotaryAxis A = {.direction = {1, 0, 0}, .point = {0, 30, -120}};
const RotaryAxis B = {.direction = {0, 1, 0}, .point = {-15, 0, 80}};
const RotaryAxis C = {.direction = {0, 0, 1}, .point = {310, 250, 0}};

/// One for each way in which the axes can sit in head and table. The third one stands still.
std::vector<tests::NamedMachine> MakeMachinesWithFixedAxis()
{
    // The direction has length one (0.2304 + 0.36 + 0.4096) and lies along none of the other axes.
    // Equal limits lock the axis at 35 degrees, so a pose is within reach only if it was placed
    // with 35 as its third angle.
    const RotaryAxis fixed = {.direction = {0.48, 0.6, 0.64}, .point = {40, -25, 10}, .minimum = 35, .maximum = 35};
    std::vector<tests::NamedMachine> machines;
    for (const auto first : {Head, Table})
        for (const auto second : {Head, Table})
            for (const auto third : {Head, Table})
                for (const bool hasHolder : {false, true})
                {
                    auto basics = hasHolder ? tests::GetAwkwardBasics() : vxMachDef::Basics();
                    // Bit 2 hangs the X slide on the third axis. With that axis in the table the
                    // slide moves the part; with only the third axis in the head it moves the
                    // tool, along a way that the locked turn has tilted.
                    if (third == Table || (first == Table && second == Table))
                        basics.linearAxes.carriers[0] = 0b100;
                    // Swapping the axes keeps C in the table and A in the head when the head comes
                    // first, just as for table and head in the usual order.
                    const bool isExchanged = first == Head && second == Table;
                    const vx6axMachDef machine(
                        {first, second, third}, {isExchanged ? A : C, isExchanged ? C : A, fixed}, basics);
                    const auto letter = [](RotaryAxis::Position position) { return position == Head ? 'H' : 'T'; };
                    machines.push_back({{letter(first), letter(second), letter(third)}, machine.Clone()});
                }
    return machines;
}

Point GetSawDirection(const vxMachDef& machine)
{
    // Machines other than saws get the default side of PlaceTool, so their poses stay comparable
    // although nothing posts that side.
    const auto* const saw = dynamic_cast<const vx6axCSMachDef*>(&machine);
    return saw != nullptr ? saw->GetSawDirection() : Point{1, 0, 0};
}

misc::vxAutoPointer<cadcam::vxCNCMove> MakeMove(const vxMachDef& machine, const tests::ToolPose& pose)
{
    const cadcam::vx5axMove move{cadcam::vxCNCMove(pose.tip, pose.direction)};
    // Only a saw gets the side direction along with the move. A saw refuses a plain mill move with
    // WrongKind, and a machine without rotary axes refuses a saw move, as
    // RefuseWhatTheMachineCantDo checks.
    return machine.GetMachineType() == vxMachDef::ChainSaw ? cadcam::vx6axMove(move, pose.saw).Clone() : move.Clone();
}

bool AreSameAngles(std::span<const double> left, std::span<const double> right)
{
    // Lists of different lengths count as different. The tolerance is in degrees and fits
    // GetSlack: a direction that is off by 3e-5 corresponds to about 0.0017 degrees.
    return std::ranges::equal(
        left, right, [](double one, double other) { return misc::AngleDistance(one, other) < 0.002; });
}

/// Takes the tool of each machine to random places, and has them posted.
TEST(vxPostedTPCreatorTest, BringToolsWhereTheyHaveBeen)
{
    tests::RandomPoses poses;
    auto machines = tests::MakeMachines();
    std::ranges::move(MakeMachinesWithFixedAxis(), std::back_inserter(machines));
    for (const auto& [name, machine] : machines)
    {
        // The tool length stays the same for all poses of a machine, because the creator takes it
        // from its setup when it is made.
        const PostingSetup setup{
            .parameters = vxQDLParam(machine->GetUnits()), .offset = {1, 2, -3}, .toolLength = poses.PickLength()};
        const auto creator = MakePostedTPCreator(machine, setup);
        const bool isFixed = machine->GetMachineType() == vxMachDef::SixAxis;
        const bool isSaw = machine->GetMachineType() == vxMachDef::ChainSaw;
        const auto place = [&](const Point& values, std::span<const double> angles)
        {
            tests::ToolPose pose =
                tests::PlaceTool(*machine, setup.toolLength, values, angles, GetSawDirection(*machine));
            // The creator adds the offset to what the toolpath says. Taking it off here turns a
            // place on the machine into toolpath coordinates, both for the pose that goes in and
            // for the one that comes out.
            pose.tip = pose.tip - setup.offset;
            return pose;
        };
        for (int count = 0; count < 2000; ++count)
        {
            SCOPED_TRACE(name);
            std::vector<double> angles = poses.PickAngles(*machine);
            // Any other angle would describe a pose that the locked axis can't take part in.
            if (isFixed)
                angles[2] = 35;
            const Point values = poses.PickPoint();
            const tests::ToolPose pose = place(values, angles);
            vxPostedTPCreator::Solutions solutions;
            ASSERT_NO_THROW(solutions = creator->PostSingleMove(*MakeMove(*machine, pose), vxPostedMove::Contour));

            bool isFound = false;
            for (const auto& solution : solutions)
            {
                // The first solution must be there for every machine. The second one is missing
                // exactly if there are fewer than two rotary axes. The addresses tell which is
                // which, so the loop has to go by reference.
                ASSERT_EQ(solution.IsNull(), &solution == &solutions[1] && angles.size() < 2);
                if (!solution)
                    continue;
                // Point and angles may differ from those that were picked, since two sets of them
                // can hold the tool in the same way. What has to agree is where the tool ends up
                // on the part.
                const tests::ToolPose posted = place(solution->GetPoint(), solution->GetAngles());
                ASSERT_LT(GetLength(posted.tip - pose.tip), 1e-7);
                ASSERT_LT(GetLength(posted.direction - pose.direction), GetSlack(*solution));
                ASSERT_TRUE(!isSaw || GetLength(posted.saw - pose.saw) < GetSlack(*solution));
                ASSERT_EQ(solution->GetToolpathPoint(), pose.tip);
                // One of the solutions has to be the one the pose was made from. Where the angles
                // aren't determined, many others do as well, so such a solution counts without a
                // comparison.
                isFound |=
                    solution->GetAngleState() != AngleState::Determined || AreSameAngles(solution->GetAngles(), angles);
            }
            ASSERT_TRUE(isFound);
        }
    }
}

/// C in the table, B in the head.
vx5axMachDef MakeMillTurn(double minimumC, double maximumC, double minimumB, double maximumB)
{
    RotaryAxis c = C;
    RotaryAxis b = B;
    c.minimum = minimumC;
    c.maximum = maximumC;
    b.minimum = minimumB;
    b.maximum = maximumB;
    // The order here is the order of the angles in the tests below: C comes first, then B.
    return {vx5axMachDef::TableHead, {c, b}};
}

PostingSetup LimitBy(vxQDLParam::MachineLimits limits)
{
    PostingSetup setup{.parameters = vxQDLParam(measures::vxUnitsFactory::Metric)};
    setup.parameters.machineLimits = limits;
    return setup;
}

/// The angles of both solutions for the tool of a mill-turn machine that stands at these.
std::array<std::vector<double>, 2> PostAngles(const vx5axMachDef& machine, const std::array<double, 2>& angles,
                                              const PostingSetup& setup)
{
    // With no tool length and the slides at zero, the outcome depends on the angles alone.
    const auto pose = tests::PlaceTool(machine, 0, {}, angles);
    std::array<std::vector<double>, 2> posted;
    const auto solutions =
        vxPosted5axTPCreator(machine, setup).PostSingleMove(*MakeMove(machine, pose), vxPostedMove::Contour);
    // A missing solution leaves its list empty, which is how the tables below spell it. Rounding
    // to thousandths lets the lists be compared exactly.
    for (std::size_t index = 0; index < posted.size(); ++index)
        if (solutions[index])
            for (const double angle : solutions[index]->GetAngles())
                posted[index].push_back(std::round(angle * 1000) / 1000);
    return posted;
}

TEST(vxPostedTPCreatorTest, OfferOnlyWhatStaysWithinTheLimits)
{
    using Angles = std::vector<double>;
    // A tool at C 270 and B 30 leans towards (0, 0.5, 0.866) on the part, and so does one at C 90
    // and B -30. Limits of 0 to 110 for B drop the second pair, -110 to 0 the first, and a locked
    // axis leaves one pair that both solutions repeat. In the last case the tool lies along C,
    // whose angle is then free: 10 is posted, the lower limit, and not the 90 it was placed with.
    const struct
    {
        const char* name;
        vx5axMachDef machine;
        std::array<double, 2> angles;
        std::array<Angles, 2> posted;
    } cases[] = {
        {"both", MakeMillTurn(0, 360, -110, 110), {270, 30}, {{{270, 30}, {90, -30}}}},
        {"one, by a whole turn", MakeMillTurn(0, 360, 0, 110), {270, 30}, {{{270, 30}, {}}}},
        {"the other", MakeMillTurn(0, 360, -110, 0), {270, 30}, {{{}, {90, -30}}}},
        {"a locked axis", MakeMillTurn(0, 360, 30, 30), {270, 30}, {{{270, 30}, {270, 30}}}},
        {"another locked axis", MakeMillTurn(200, 200, -110, 110), {200, 30}, {{{200, 30}, {200, 30}}}},
        {"a locked axis along the tool", MakeMillTurn(200, 200, -110, 110), {200, 0}, {{{200, 0}, {200, 0}}}},
        {"an axis along the tool that can't reach 0", MakeMillTurn(10, 350, -110, 110), {90, 0}, {{{10, 0}, {10, 0}}}},
    };
    for (const auto& [name, machine, angles, posted] : cases)
        EXPECT_EQ(PostAngles(machine, angles, LimitBy(vxQDLParam::AllLimits)), posted) << name;
}

/// The turret turns about the same line as the part.
TEST(vxPostedTPCreatorTest, PostForALatheWithALockedTurret)
{
    RotaryAxis turret = A;
    turret.minimum = turret.maximum = -60;
    const vx5axMachDef machine(vx5axMachDef::TableHead, {A, turret}, {.mode = vxMachDef::Turning});
    // Only the turn between tool and part shows in the direction, here -60 - 25 = -85 degrees.
    // Countless pairs of angles give that; the lock at -60 leaves 25 for the part as the only one.
    const auto pose = tests::PlaceTool(machine, 0, {10, 20, 30}, std::array{25., -60.});
    const auto posted = vxPosted5axTPCreator(machine, LimitBy(vxQDLParam::AllLimits))
                            .PostSingleMove(*MakeMove(machine, pose), vxPostedMove::Contour)[0];
    EXPECT_TRUE(AreSameAngles(posted->GetAngles(), std::array{25., -60.}));
    EXPECT_LT(GetLength(posted->GetPoint() - Point{10, 20, 30}), 1e-9);
}

TEST(vxPostedTPCreatorTest, TurnALockedTableWithThePart)
{
    RotaryAxis locked = C;
    // The upright tool lies along C and says nothing about its angle, so 90 has to come from the
    // lock, even if no limits are asked for. With the table taken at 0, the point would come out
    // as (80, 550, 30) instead of (10, 20, 30).
    locked.minimum = locked.maximum = 90;
    const vx4axMachDef machine(Table, locked);
    const auto pose = tests::PlaceTool(machine, 0, {10, 20, 30}, std::array{90.});
    for (const auto limits : {vxQDLParam::NoLimits, vxQDLParam::RotationalLimits})
    {
        const auto posted = vxPosted4axTPCreator(machine, LimitBy(limits))
                                .PostSingleMove(*MakeMove(machine, pose), vxPostedMove::Contour)[0];
        EXPECT_EQ(posted->GetAngles()[0], 90);
        EXPECT_LT(GetLength(posted->GetPoint() - Point{10, 20, 30}), 1e-9);
    }
}

/// A slide that can't move still gets a single tool to its place, as it does for toolpaths.
TEST(vxPostedTPCreatorTest, TurnTheTableInPlaceOfASlide)
{
    PostingSetup setup = LimitBy(vxQDLParam::AllLimits);
    setup.parameters.poleHandling = vxQDLParam::ForceHeadAndTableRotation;
    // The tip is 40 and 30 away from the C axis at (310, 250), so it runs on a circle of radius
    // 50. With Y stuck at 255, a turn of the table brings it to 5 beside the axis in Y and 49.75
    // in X. With X stuck at 300 it is 10 in X and 48.99 in Y. Both lie within reach of the slide
    // that still moves.
    const tests::ToolPose pose = {.tip = {350, 280, 10}, .direction = {0, 0, 1}, .saw = {}};
    for (const LinearAxes& axes : {LinearAxes{.minimum = {-500, 255, -500}, .maximum = {500, 255, 500}},
                                   LinearAxes{.minimum = {300, -500, -500}, .maximum = {300, 500, 500}}})
    {
        const vx4axMachDef machine(Table, C, {.linearAxes = axes});
        vxPosted4axTPCreator::Solutions posted;
        ASSERT_NO_THROW(
            posted =
                vxPosted4axTPCreator(machine, setup).PostSingleMove(*MakeMove(machine, pose), vxPostedMove::Contour));
        const auto placed = tests::PlaceTool(machine, 0, posted[0]->GetPoint(), posted[0]->GetAngles());
        EXPECT_LT(GetLength(placed.tip - pose.tip), 1e-9);
    }
}

TEST(vxPostedTPCreatorTest, GiveAnglesInTheTurnThatIsAskedFor)
{
    using enum PostingSetup::AngleMode;
    // The limits are wide and not asked for, so that only the angle modes decide on the turn: -90
    // becomes 270 and -30 becomes 330 where a range from 0 to 360 is wanted.
    const vx5axMachDef machine = MakeMillTurn(-720, 720, -720, 720);
    PostingSetup setup = LimitBy(vxQDLParam::NoLimits);
    for (const auto& [modes, angles] : {std::pair{std::array{AsComputed, AsComputed}, std::vector<double>{-90, -30}},
                                        std::pair{std::array{From0To360, AsComputed}, std::vector<double>{270, -30}},
                                        std::pair{std::array{From180To180, From0To360}, std::vector<double>{-90, 330}}})
    {
        setup.angleModes = {modes[0], modes[1], AsComputed};
        const auto posted = PostAngles(machine, {-90, -30}, setup);
        // The same tool can also stand at 90 and 30, and which of the two pairs comes first is
        // left open.
        EXPECT_TRUE(posted[0] == angles || posted[1] == angles) << testing::PrintToString(posted);
    }
}

/// Whatever isn't a number raises.
TEST(vxPostedTPCreatorTest, RefusePosesWithoutNumbers)
{
    auto machines = tests::MakeMachines();
    std::ranges::move(MakeMachinesWithFixedAxis(), std::back_inserter(machines));
    for (const auto& [name, machine] : machines)
    {
        // PlaceTool reads one angle for each rotary axis, so three entries serve machines with
        // fewer axes too.
        const std::array angles = {0., 0., machine->GetMachineType() == vxMachDef::SixAxis ? 35. : 0.};
        // A direction within reach makes sure that in the first pair nothing but the tip can be
        // the reason to raise.
        const Point reachable = tests::PlaceTool(*machine, 0, {}, angles).direction;
        for (const double none : {std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()})
            for (const auto& [tip, direction] : {std::pair(Point{none, 0, 0}, reachable),
                                                 std::pair(Point(), Point{0, none, 1}),
                                                 std::pair(Point(), Point{none, none, none})})
            {
                cadcam::vx6axMove saw(cadcam::vx5axMove(), {1, 0, 0});
                cadcam::vx5axMove mill;
                // The reference picks the object to change, and its address later tells which kind
                // it was. Both objects are made anew for each pose, so nothing is left over from
                // the last one.
                cadcam::vx5axMove& move = machine->GetMachineType() == vxMachDef::ChainSaw ? saw : mill;
                const auto post = [&, tip, direction]
                {
                    move.SetPosition(tip);
                    move.SetOrientation(direction);
                    static_cast<void>(MakePostedTPCreator(machine, LimitBy(vxQDLParam::NoLimits))
                                          ->PostSingleMove(move, vxPostedMove::Contour));
                };
                if (&move == &saw) // which takes no such direction
                    EXPECT_ANY_THROW(post()) << name;
                else
                    EXPECT_THAT(post, tests::Raises<vxPostException>(codes::InvalidVector)) << name;
            }
    }
}

/// Puts the rotary axes anywhere within limits of all sorts, often at quarter turns, where tools lie along axes.
TEST(vxPostedTPCreatorTest, PostWhateverTheLimitsAllow)
{
    // Besides common ranges there are two locked axes, two ranges that lie more than a whole turn
    // away from zero, and ranges too narrow for either a half turn or a zero.
    constexpr std::pair<double, double> Limits[] = {
        {-180, 180}, {0, 360}, {10, 350}, {-110, 20}, {90, 90}, {200, 200}, {-800, -420}, {700, 1100}, {60, 130}};
    std::mt19937 random(1);
    const auto pick = [&](int count) { return std::uniform_int_distribution(0, count - 1)(random); };
    auto machines = tests::MakeMachines();
    std::ranges::move(MakeMachinesWithFixedAxis(), std::back_inserter(machines));
    // Quarter turns put slides on rotary axes into one plane with others, and the machine can't follow there. Saws get
    // no angle that their limits need.
    std::erase_if(machines,
                  [](const auto& each)
                  {
                      const auto type = each.machine->GetMachineType();
                      return type == vxMachDef::ChainSaw ||
                             (type != vxMachDef::SixAxis && each.machine->GetLinearAxes().AreCarried());
                  });
    for (const auto& [name, machine] : machines)
    {
        for (int count = 0; count < 2000; ++count)
        {
            std::vector<double> angles;
            // The limits are written into the machine itself. They have to be set before the
            // angles are picked from them and before the creator is made, which is why each round
            // makes its own creator.
            for (RotaryAxis& axis : machine->GetRotaryAxes())
            {
                // The third axis of a machine with six axes keeps its lock. Its first quarter turn
                // would be 90, beyond 35, so the pick below falls back to exactly 35.
                if (machine->GetMachineType() != vxMachDef::SixAxis || angles.size() < 2)
                    std::tie(axis.minimum, axis.maximum) = Limits[pick(std::size(Limits))];
                // The first quarter turn not below the minimum, plus up to four more. From 10 to
                // 350 this gives 90 to 450, and what exceeds 350 is replaced by the other pick.
                // From -800 it starts at -720.
                const double quarter = 90 * std::ceil(axis.minimum / 90) + 90 * pick(5);
                // Multiplying before dividing keeps this in floating point, and 999 as divisor
                // lets both ends of the range occur.
                const double anywhere = axis.minimum + (axis.maximum - axis.minimum) * pick(1000) / 999;
                angles.push_back(pick(2) == 0 && quarter <= axis.maximum ? quarter : anywhere);
            }
            SCOPED_TRACE(name + testing::PrintToString(angles));
            const Point saw = GetSawDirection(*machine);
            const tests::ToolPose pose = tests::PlaceTool(*machine, 0, {10, 20, 30}, angles, saw);
            const auto creator = MakePostedTPCreator(machine, LimitBy(vxQDLParam::RotationalLimits));
            vxPostedTPCreator::Solutions solutions;
            // The pose was made within the limits, so at least one solution has to fit and posting
            // has no reason to raise.
            ASSERT_NO_THROW(solutions = creator->PostSingleMove(*MakeMove(*machine, pose), vxPostedMove::Contour));
            for (const auto& solution : solutions)
                if (solution)
                {
                    const auto posted = tests::PlaceTool(*machine, 0, solution->GetPoint(), solution->GetAngles(), saw);
                    ASSERT_FALSE(ExceedsRotaryLimits(*solution, *machine, 0.011));
                    ASSERT_LT(GetLength(posted.tip - pose.tip), 1e-7);
                    ASSERT_LT(GetLength(posted.direction - pose.direction), 2e-4);
                }
        }
    }
}

TEST(vxPostedTPCreatorTest, RefuseWhatTheMachineCantDo)
{
    // The clone lets a case pass a machine that is gone once the table below is set up.
    const auto make = [](const vxMachDef& machine, const PostingSetup& setup)
    { return MakePostedTPCreator(machine.Clone(), setup); };
    // The creator is copied into the action, but the move is only referred to. Moves therefore
    // have to be named variables that outlive the table, and can't be written in place.
    const auto post = [](const auto& creator, const cadcam::vxCNCMove& move)
    { return [=, &move] { static_cast<void>(creator->PostSingleMove(move, vxPostedMove::Contour)); }; };
    const PostingSetup all = LimitBy(vxQDLParam::AllLimits);
    const PostingSetup unknown = LimitBy(vxQDLParam::MachineLimits(5));

    const vx3axMachDef mill({.linearAxes = {.maximum = {100, 100, 100}}});
    const vx4axMachDef lathe(Table, A);
    // B ends at 20 degrees, while the tilted move below needs 36.9, the angle whose sine is 0.6.
    const vx5axMachDef millTurn = MakeMillTurn(0, 360, 0, 20);
    const vx6axCSMachDef saw({Table, Head, Head}, {1, 0, 0}, {C, B, C}, {.mode = vxMachDef::Contour});

    const cadcam::vx3axMove upright(Point{0, 0, 0});
    const cadcam::vx3axMove far(Point{101, 0, 0});
    const cadcam::vx3axMove tilted(Point(), Point{0.6, 0, 0.8});
    // This leans by just 0.057 degrees, yet by five times what GetSlack grants a direction. A
    // machine whose only axis lies along the spindle can't follow it.
    const cadcam::vx3axMove leaning(Point(), Point{0.001, 0, 1});
    const cadcam::vxCNCMove abstract;
    const cadcam::vx6axMove sawing(cadcam::vx5axMove(), Point{1, 0, 0});
    const cadcam::vx6axMove sideless;

    // The actions run only in the loop below. In the last two it is the making of the creator that
    // raises, before there is any move.
    const struct
    {
        const char* name;
        std::function<void()> action;
        std::uint32_t code;
    } cases[] = {
        {"beyond a linear axis", post(make(mill, all), far), codes::LimitsExceeded},
        {"beyond a linear axis, by limits of no known kind", post(make(mill, unknown), far), codes::LimitsExceeded},
        {"limits of no known kind", post(make(millTurn, unknown), upright), codes::UnknownMachineLimits},
        {"beyond a rotary axis", post(make(millTurn, all), tilted), codes::LimitsExceeded},
        {"a direction out of reach", post(make(lathe, all), tilted), codes::UnsupportedMovement},
        {"a slight tilt, with an axis along the spindle",
         post(make(vx4axMachDef(Table, C), all), leaning),
         codes::UnsupportedMovement},
        {"a move of no kind", post(make(millTurn, all), abstract), codes::AbstractMove},
        {"a move of no kind for a saw", post(make(saw, all), abstract), codes::AbstractMove},
        {"a saw without rotary axes", post(make(mill, all), sawing), codes::SixAxisToolpath},
        {"a mill on a saw", post(make(saw, all), upright), codes::WrongKind},
        {"a saw without a side", post(make(saw, all), sideless), codes::InvalidSawOrientation},
        {"another machine", [&] { vxPosted5axTPCreator(lathe, all); }, codes::WrongKind},
        {"a machine with too few axes", [&] { vxPosted6axTPCreator(lathe, all); }, codes::WrongKind},
    };
    for (const auto& [name, action, code] : cases)
        EXPECT_THAT(action, tests::Raises<vxPostException>(code)) << name;
    EXPECT_THAT([&] { static_cast<void>(MakePostedTPCreator(nullptr, all)); },
                tests::Raises(0, u"Accessing VX_NULL pointer"));
    // The same move to X 101 that raised above passes here, since rotational limits leave the
    // slides unchecked.
    EXPECT_NO_THROW(post(make(mill, LimitBy(vxQDLParam::RotationalLimits)), far)());
}

TEST(vxPostedTPCreatorTest, TellHowFarBothSolutionsLeaveTheLimits)
{
    const vx5axMachDef machine = MakeMillTurn(0, 360, 0, 20);
    try
    {
        static_cast<void>(PostAngles(machine, {0, 30}, LimitBy(vxQDLParam::AllLimits)));
        FAIL();
    }
    catch (const vxPostException& exception)
    {
        // The tool stands at C 0 and B 30, or at C 180 and B -30. Index 4 is B, whose range is 0
        // to 20, so one solution lies above it and the other below. The report gives the angles
        // themselves, 30 and not the 10 by which it exceeds 20.
        const auto& axis = exception.GetLimitsReport().axes[4];
        EXPECT_NEAR(axis.lowestBelowMinimum.value_or(0), -30, 0.001);
        EXPECT_NEAR(axis.highestAboveMaximum.value_or(0), 30, 0.001);
    }
}

TEST(vxPostedTPCreatorTest, ForgetToolAndTransformsOnDemand)
{
    PostingSetup setup = LimitBy(vxQDLParam::NoLimits);
    setup.toolLength = 100;
    setup.parameters.transformResetFlag = true;
    for (const auto& [name, machine] : MakeMachinesWithFixedAxis())
    {
        // The bare copy has neither holder nor centres, and its pose is placed without tool
        // length. Posting for the full machine has to lead to the same place there, so none of
        // these may have entered the posted point.
        const auto bareMachine = machine->Clone();
        bareMachine->SetTransforms({});
        for (RotaryAxis& axis : bareMachine->GetRotaryAxes())
            axis.point = {};
        const vxMachDef& bare = *bareMachine;
        const auto pose = tests::PlaceTool(bare, 0, {10, 20, 30}, std::array{20., 40., 35.});
        const auto solutions =
            MakePostedTPCreator(machine, setup)->PostSingleMove(*MakeMove(bare, pose), vxPostedMove::Contour);
        // Both solutions can be used unchecked, because these machines have three rotary axes.
        for (const auto& solution : solutions)
            EXPECT_LT(GetLength(tests::PlaceTool(bare, 0, solution->GetPoint(), solution->GetAngles()).tip - pose.tip),
                      1e-9)
                << name;
    }
}

/// The table turns on from where it stands, and doesn't do so in a cut.
TEST(vxPostedTPCreatorTest, GoOnFromToolpathToToolpath)
{
    const vx5axMachDef machine(vx5axMachDef::TableHead, {{{.direction = {0, 0, 1}}, {.direction = {0, 1, 0}}}});
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    setup.parameters.autoAnglePair = false; // the head always leans the same way
    const auto creator = MakePostedTPCreator(machine.Clone(), setup);
    const auto post = [&](std::initializer_list<double> sides)
    {
        cadcam::vxToolPath toolpath;
        for (const double side : sides)
        {
            const double angle = side * misc::RadiansPerDegree;
            // Tip and lean turn together round C, so B stays at 45 degrees and the table alone
            // follows, by the negative of the side.
            const Point out{std::cos(angle), std::sin(angle), 0};
            toolpath.AddMove(MakeMove(machine, {50 * out, cadcam::GetNormalized(out + Point{0, 0, 1}), {}}));
        }
        creator->CreatePostedToolpath(toolpath);
    };
    post({0, 90, 170});
    const std::size_t count = creator->GetPostedMoves().size();
    post({190, 280}); // a little further
    // This refers to the creator's own list, which grows with each toolpath. Positions are kept as
    // indices, so they stay valid when steps are added.
    const PostedSteps& steps = creator->GetPostedMoves();
    EXPECT_NEAR(steps[count].GetAngles()[0] - steps[count - 1].GetAngles()[0], -20, 1e-6);
    EXPECT_GT(steps[count].GetTime(), 0);
    const std::size_t next = steps.size();
    // From 280 to 410 the table has 130 degrees to go. That is done clear of the part: a retract
    // and a connection come before the move itself, three steps in all. The 20 degrees from 170 to
    // 190 went without them.
    post({280 + 130});
    ASSERT_EQ(steps.size(), next + 3);
    EXPECT_EQ(steps[next].GetMoveType(), vxPostedMove::Retract);
    EXPECT_EQ(steps[next + 1].GetMoveType(), vxPostedMove::ConnectionInClearanceArea);
}

} // namespace
