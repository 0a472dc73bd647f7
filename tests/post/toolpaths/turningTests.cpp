/*
 * Posts toolpaths for machines whose part turns about an axis, and checks the steps by working
 * them back into tip and tool direction. With a lathe tool the table has to stay at 0, and the
 * steps may differ from the path by one common turn about the axis. With another tool a locked
 * head must keep its angle while the table does the turning. The last test pairs machines and
 * toolpaths that are refused with the error code of each refusal. Random numbers come from fixed
 * seeds, so that a failure can be repeated.
 */
#include <tests/post/toolpaths/ToolpathJudge.h>

#include <tests/support/Exceptions.h>

#include <post/codes.h>
#include <post/vxPostException.h>

#include <misc/numbers/angles.h>

#include <algorithm>

namespace
{

using namespace post;
using Point = vxMachDef::Point;

// The axis lies away from the origin, so that a result that forgets its point shows up as a wrong
// position.
const RotaryAxis Spindle = {.direction = {0, 0, 1}, .point = {40, -25, 0}};
const RotaryAxis Tilt = {.direction = {0, 1, 0}, .point = {-15, 0, 80}};

struct Case
{
    std::string name;
    misc::vxAutoPointer<vxMachDef> machine;
    double tilt = 0;      ///< by which the tool may lean towards the axis, in degrees
    tests::Matrix table;  ///< what an axis that stands still does to the part
    std::size_t axis = 0; ///< the one about which the part turns
};

// Equal limits are what makes an axis stand still: the machine keeps it in its list of axes, and
// the steps still hold an angle for it.
RotaryAxis Lock(RotaryAxis axis, double angle)
{
    axis.minimum = axis.maximum = angle;
    return axis;
}

RotaryAxis Limit(RotaryAxis axis, double minimum, double maximum)
{
    axis.minimum = minimum;
    axis.maximum = maximum;
    return axis;
}

std::vector<Case> MakeCases()
{
    using enum vx5axMachDef::RotationType;
    const vxMachDef::Basics turning = {.mode = vxMachDef::Turning};
    const vxMachDef::Basics radial = {.spindleDirection = {1, 0, 0}, .mode = vxMachDef::Turning};
    std::vector<Case> cases;
    // Suits machines whose turning axis is the first one and whose table adds no tilt of its own.
    // The machine is cloned, since the arguments are temporaries.
    const auto add = [&](const char* name, const vxMachDef& machine, double tilt = 0)
    { cases.push_back({name, machine.Clone(), tilt, {}}); };
    add("lathe", vx4axMachDef(RotaryAxis::Position::Table, Spindle, radial));
    add("tilting head", vx5axMachDef(TableHead, {Spindle, Tilt}, turning), 60);
    // This range contains -90 but not 90, so the head can lay the tool across the axis from one
    // side only. The tilting table below has the mirrored range.
    add("tilting head to one side", vx5axMachDef(TableHead, {Spindle, Limit(Tilt, -100, 5)}, turning), 60);
    // A quarter turn about Y lays the tool across the spindle. As the head can't leave that angle,
    // the tilt stays 0 and the toolpath gets no leaning tools.
    add("turret", vx5axMachDef(TableHead, {Spindle, Lock(Tilt, 90)}, turning));
    add("tilting table", vx5axMachDef(TableTable, {Spindle, Tilt}, turning), 60);
    add("table that tilts to one side", vx5axMachDef(TableTable, {Spindle, Limit(Tilt, -5, 100)}, turning), 60);
    add("table that has been tilted", vx5axMachDef(TableTable, {Spindle, Lock(Tilt, -90)}, turning));
    // Here the locked axis comes first and carries the turning one, so the index is 1. The 35
    // degrees also move the part, which is why the checks need the matrix of that tilt.
    cases.push_back({"table below one that has been tilted",
                     vx5axMachDef(TableTable, {Lock(Tilt, 35), Spindle}, radial).Clone(),
                     0,
                     tests::TurnAbout(Tilt, Tilt.point, 35),
                     1});
    return cases;
}

/// In a plane through the axis, at some angle.
/// @param radius at which it starts, less than 0 behind the axis
cadcam::vxToolPath MakeToolpath(const Case& test, double around, double radius, std::mt19937& random)
{
    // The path is laid out about the upright axis and then taken back through the table's tilt, so
    // that the tilted table puts it where it was laid out.
    const tests::Matrix toPart = test.table.GetInverse();
    std::uniform_real_distribution<double> pick(-1, 1);
    const auto matrix = cadcam::RotationMatrixAroundAxis(Spindle.direction, around);
    cadcam::vxToolPath toolpath;
    toolpath.SetUnits(measures::vxUnitsFactory::Metric);
    double height = 0;
    for (int index = 0; index < 30; ++index)
    {
        // A tilt of 60 gives leans from -60 to 60 degrees, a tilt of 0 keeps the tool square to
        // the axis.
        const double lean = test.tilt * pick(random) * misc::RadiansPerDegree;
        Point position = {radius, 0, height};
        Point orientation = {std::cos(lean), 0, std::sin(lean)};
        // The turn goes about the origin, so it must come before the shift to the axis. The other
        // way round, the path would lie in a plane beside the axis.
        position.Transform(matrix);
        position = position + Spindle.point;
        position.Transform(toPart);
        // The flag marks a direction, which is turned but not shifted.
        orientation.Transform(matrix, true);
        orientation.Transform(toPart, true);
        toolpath.AddMove(cadcam::vx5axMove(cadcam::vxCNCMove(position, orientation, 800, false)).Clone());
        // Only the first radius can be negative. From -5 the next one is between -10 and 0 before
        // its sign is dropped, so the path crosses to the front of the axis at once, without the
        // tool turning round.
        radius = std::abs(radius + 5 * pick(random));
        height += 5 * pick(random);
    }
    return toolpath;
}

// The solver is made anew for each toolpath, and the lathe tool is what asks for turning.
PostedSteps Post(const vxMachDef& machine, const cadcam::vxToolPath& toolpath, const PostingSetup& setup)
{
    return PostToolpath(toolpath, *MakePoseSolver(machine, setup), {.hasLatheTool = true});
}

/// The part turns all the time, so its toolpath may lie at any angle about the axis: the tool goes to each place of it
/// while the table stands at 0, but for one and the same turn.
TEST(turningTest, KeepsTheTableStill)
{
    // One generator serves the whole test, so adding a case or a draw changes the toolpaths of
    // those that follow.
    std::mt19937 random{5};
    for (const Case& test : MakeCases())
        for (const auto& [around, radius] :
             {std::pair{0.0, 60.0}, {30.0, 60.0}, {90.0, -5.0}, {180.0, 60.0}, {180.0, -5.0}, {261.0, 60.0}})
        {
            SCOPED_TRACE(test.name + " at " + std::to_string(around) + ", from " + std::to_string(radius));
            const PostingSetup setup{.parameters = vxQDLParam(test.machine->GetUnits()), .toolLength = 80};
            const auto toolpath = MakeToolpath(test, around, radius, random);
            PostedSteps steps;
            ASSERT_NO_THROW(steps = Post(*test.machine, toolpath, setup));
            std::vector<misc::vxAutoPointer<cadcam::vxCNCMove>> moves;
            std::ranges::copy(toolpath, std::back_inserter(moves));
            // Is set by the first step that belongs to a move, and holds for the rest of the
            // toolpath.
            std::optional<double> turn;
            std::size_t next = 0;
            // Brings places and directions of the part onto the standing table. Places are then
            // measured from the spindle's axis, so that a plain rotation about the origin can
            // compare them.
            const auto onTable = [&test](Point point, bool isDirection)
            {
                point.Transform(test.table, isDirection);
                return isDirection ? point : point - Spindle.point;
            };
            for (const PostedStep& step : steps)
            {
                // Exactly 0 is expected, as a table that stands still needs no computed angle.
                ASSERT_EQ(step.GetAngles()[test.axis], 0);
                // Inserted steps have no move to be compared with, so they must not advance the
                // index either.
                if (step.IsInserted())
                    continue;
                const auto pose = tests::GetPose(*test.machine, setup, step.GetPoint(), step.GetAngles());
                const Point from = onTable(moves.at(next)->GetPosition(), false);
                const Point to = onTable(pose.tip, false);
                // The angle about the axis is well defined here because the first radius is 60 or
                // -5. Later moves may come so close to the axis that it would mean little.
                if (!turn)
                    turn = (std::atan2(to.y, to.x) - std::atan2(from.y, from.x)) * misc::DegreesPerRadian;
                const auto matrix = cadcam::RotationMatrixAroundAxis(Spindle.direction, *turn);
                Point position = from;
                Point orientation = onTable(moves.at(next)->GetOrientation(), true);
                position.Transform(matrix);
                orientation.Transform(matrix, true);
                // Applying the first step's turn to a later move finds a step that has jumped to
                // the other side of the axis, even if its own radius and height are right.
                ASSERT_LT(GetLength(position - to), 1e-6);
                ASSERT_LT(GetLength(orientation - onTable(pose.direction, true)), 1e-6);
                ++next;
            }
            // A step too many makes the access by index throw, a move without a step is found
            // here.
            ASSERT_EQ(next, moves.size());
        }
}

/// Machines whose head stands at an angle, and where it is among their axes. A third axis stands still as well.
std::vector<std::pair<misc::vxAutoPointer<vxMachDef>, std::size_t>> MakeTurrets(double angle)
{
    using enum RotaryAxis::Position;
    const RotaryAxis turret = Lock(Tilt, angle);
    const RotaryAxis third = Lock({.direction = {1, 0, 0}}, 20);
    // The locked head comes second in two machines and first in the last one. The third axis keeps
    // index 2, which lets the test take 1 - turret as the index of the spindle.
    return {{vx5axMachDef(vx5axMachDef::TableHead, {Spindle, turret}).Clone(), 1},
            {vx6axMachDef({Table, Head, Head}, {Spindle, turret, third}).Clone(), 1},
            {vx6axMachDef({Head, Table, Head}, {turret, Spindle, third}).Clone(), 0}};
}

/// With any other tool, a turret leaves a machine with one rotary axis.
TEST(turningTest, MillsWithTurrets)
{
    std::mt19937 random{6};
    std::uniform_real_distribution<double> pick(-1, 1);
    for (const double angle : {0.0, 35.0, 90.0})
        for (const auto& [machine, turret] : MakeTurrets(angle))
        {
            SCOPED_TRACE(testing::Message() << machine->GetMachineType() << ", " << turret << " at " << angle);
            const PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .toolLength = 80};
            const auto makeToolpath = [&](double turretAngle)
            {
                cadcam::vxToolPath toolpath;
                toolpath.SetUnits(machine->GetUnits());
                Point values = {300 * pick(random), 300 * pick(random), 100 * pick(random)};
                // The fill value of 20 matters for the third axis, whose lock is at 20. The other
                // two entries are overwritten at once.
                std::vector<double> angles(machine->GetRotaryAxes().size(), 20);
                angles[turret] = turretAngle;
                angles[1 - turret] = 180 * pick(random);
                for (int index = 0; index < 40; ++index)
                {
                    // The moves are computed from axis values, so it is certain that the machine
                    // can reach them. With a turret angle other than the locked one, that
                    // certainty is gone.
                    toolpath.AddMove(tests::MakeMove(*machine, tests::GetPose(*machine, setup, values, angles)));
                    values = values + Point{8 * pick(random), 8 * pick(random), 8 * pick(random)};
                    // Small steps from a random start let the table pass 180 degrees in some
                    // toolpaths.
                    angles[1 - turret] += 3 * pick(random);
                }
                return toolpath;
            };
            // The same solver posts ten toolpaths and then the one that is refused.
            const auto solver = MakePoseSolver(*machine, setup);
            for (int count = 0; count < 10; ++count)
            {
                const auto toolpath = makeToolpath(angle);
                PostedSteps steps;
                ASSERT_NO_THROW(steps = PostToolpath(toolpath, *solver, {}));
                ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, *machine, setup));
                for (const PostedStep& step : steps)
                    ASSERT_EQ(step.GetAngles()[turret], angle);
            }
            // Turning the part about Z doesn't change the tool's angle to Z, so nothing can make
            // up for the 20 degrees. A turret at 35 would have to stand at 55.
            EXPECT_THAT([&] { (void)PostToolpath(makeToolpath(angle + 20), *solver, {}); },
                        tests::Raises<vxPostException>(codes::UnfitToolpath));
        }
}

TEST(turningTest, RefusesWhatItCannotTurn)
{
    const vxMachDef::Basics turning = {.mode = vxMachDef::Turning};
    // Positions are given from the spindle's axis, so y = 0 is the plane through it.
    const auto move = [](const Point& position, const Point& orientation)
    { return cadcam::vx5axMove(cadcam::vxCNCMove(position + Spindle.point, orientation, 800, false)).Clone(); };
    const auto turret = vx5axMachDef(vx5axMachDef::TableHead, {Spindle, Lock(Tilt, 90)}, turning);
    auto shortTurret = turret;
    // The limits are set on a copy, so that the turret of the other rows keeps its own.
    shortTurret.SetTranslationLimits({-500, -500, -500}, {500, 500, 500});
    const auto head = vx5axMachDef(vx5axMachDef::TableHead, {Spindle, Tilt}, turning);
    struct Refusal
    {
        const char* name;
        // Refers to one of the local machines, which therefore have to be declared before the
        // table and outlive it.
        const vxMachDef& machine;
        Point second;      ///< position of the second move
        Point orientation; ///< and its tool
        std::uint32_t code;
        vxQDLParam::MachineLimits limits = vxQDLParam::AllLimits;
    };
    const vx3axMachDef mill;
    // Both axes are in the head, so there are rotary axes but none that turns the part.
    const vx5axMachDef fork(vx5axMachDef::HeadHead, {Spindle, Tilt});
    const vx4axMachDef headless(RotaryAxis::Position::Table, Spindle, turning);
    const vx5axMachDef oblique(vx5axMachDef::TableHead, {Spindle, Lock(Tilt, 45)}, turning);
    const vx5axMachDef tilted(vx5axMachDef::TableTable, {Spindle, Lock(Tilt, -90)}, turning);
    // The first move, at {50, 0, 10} with the tool along X, is the same for all rows. A second
    // move with y = 0.5, or a tool of {0.6, 0.8, 0}, leaves the plane. A tool of {0.6, 0, 0.8}
    // stays in it but leans by 53 degrees, which a locked axis can't follow. The row with NoLimits
    // shows that the lock holds even when limits aren't checked.
    const Refusal refusals[] = {
        {"no rotary axis", mill, {40, 0, 0}, {1, 0, 0}, codes::NoLatheTool},
        {"a part that doesn't turn", fork, {40, 0, 0}, {1, 0, 0}, codes::NoLatheTool},
        {"tool along the axis of a lathe", headless, {40, 0, 0}, {1, 0, 0}, codes::UnknownTurningMachine},
        {"oblique turret", oblique, {40, 0, 0}, {1, 0, 0}, codes::UnknownTurningMachine},
        {"position beside the plane", head, {40, 0.5, 0}, {1, 0, 0}, codes::NotInTurningPlane},
        {"tool beside the plane", head, {40, 0, 0}, {0.6, 0.8, 0}, codes::NotInTurningPlane},
        {"tool that the turret can't hold", turret, {40, 0, 0}, {0.6, 0, 0.8}, codes::UnfitToolpath},
        {"tool that a locked table can't hold",
         tilted,
         {40, 0, 0},
         {0.6, 0, 0.8},
         codes::UnfitToolpath,
         vxQDLParam::NoLimits},
        {"place that the slides don't reach", shortTurret, {600, 0, 0}, {1, 0, 0}, codes::LimitsExceeded},
    };
    for (const Refusal& refusal : refusals)
    {
        SCOPED_TRACE(refusal.name);
        cadcam::vxToolPath toolpath;
        toolpath.SetUnits(measures::vxUnitsFactory::Metric);
        toolpath.AddMove(move({50, 0, 10}, {1, 0, 0}));
        toolpath.AddMove(move(refusal.second, refusal.orientation));
        PostingSetup setup{.parameters = vxQDLParam(measures::vxUnitsFactory::Metric)};
        setup.parameters.machineLimits = refusal.limits;
        try
        {
            (void)Post(refusal.machine, toolpath, setup);
            // Without this, a toolpath that is posted after all would pass unnoticed, since the
            // code is compared only in the handler.
            ADD_FAILURE() << "posted";
        }
        catch (const vxPostException& error)
        {
            EXPECT_EQ(error.GetErrorCode(), refusal.code);
        }
    }
}

} // namespace
