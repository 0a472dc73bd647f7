#include <tests/post/toolpaths/ToolpathJudge.h>

#include <post/vxPostException.h>

#include <cmath>
#include <functional>
#include <optional>

namespace
{

using namespace post;
using Point = vxMachDef::Point;

/// Where the free axis of a machine keeps the tool.
struct Case
{
    std::string name;
    misc::vxAutoPointer<vxMachDef> machine;
    std::vector<double> angles;        ///< of a pose whose tool lies along a rotary axis
    std::optional<std::size_t> locked; ///< the linear axis that can't move
};

std::vector<Case> MakeCases()
{
    using enum RotaryAxis::Position;
    const RotaryAxis a = {.direction = {1, 0, 0}, .point = {0, 30, -120}};
    const RotaryAxis b = {.direction = {0, 1, 0}, .point = {-15, 0, 80}};
    const RotaryAxis c = {.direction = {0, 0, 1}, .point = {310, 250, 0}};
    const RotaryAxis fixed = {.direction = {1, 0, 0}, .minimum = 0, .maximum = 0};
    const RotaryAxis oneTurn = {.direction = c.direction, .point = c.point, .minimum = -10, .maximum = 350};
    const auto lock = [](double x, double y)
    {
        vxMachDef::Basics basics;
        const auto set = [](double value, double& minimum, double& maximum)
        {
            if (value != 0)
                minimum = maximum = value;
        };
        set(x, basics.linearAxes.minimum.x, basics.linearAxes.maximum.x);
        set(y, basics.linearAxes.minimum.y, basics.linearAxes.maximum.y);
        return basics;
    };
    vxMachDef::Basics saw;
    saw.mode = vxMachDef::Contour;
    std::vector<Case> cases;
    const auto add = [&](const char* name,
                         const vxMachDef& machine,
                         std::vector<double>
                             angles,
                         std::optional<std::size_t> locked = {})
    { cases.push_back({name, machine.Clone(), std::move(angles), locked}); };
    add("C in the table", vx4axMachDef(Table, c), {20});
    add("C in the table, one turn", vx4axMachDef(Table, oneTurn), {20});
    add("C in the table, X locked", vx4axMachDef(Table, c, lock(305, 0)), {20}, 0);
    add("C in the table, Y locked", vx4axMachDef(Table, c, lock(0, 251)), {20}, 1);
    add("C in the head", vx4axMachDef(Head, c), {20});
    add("swivel head", vx5axMachDef(vx5axMachDef::TableHead, {c, b}, lock(0, 255)), {20, 0}, 1);
    add("trunnion", vx5axMachDef(vx5axMachDef::TableTable, {c, a}), {20, 0});
    add("fork head", vx5axMachDef(vx5axMachDef::HeadHead, {c, a}), {20, 0});
    add("fixed third axis", vx6axMachDef({Table, Head, Head}, {c, b, fixed}), {20, 0, 0});
    add("saw over a table", vx6axCSMachDef({Table, Head, Head}, {1, 0, 0}, {c, b, c}, saw), {20, 0, 70});
    return cases;
}

/// A tool that stays along an axis, near the middle of the table and across it.
cadcam::vxToolPath MakeToolpath(const Case& test, const PostingSetup& setup, std::mt19937& random)
{
    std::uniform_real_distribution<double> pick(-1, 1);
    std::vector<double> angles = test.angles;
    cadcam::vxToolPath toolpath;
    toolpath.SetUnits(test.machine->GetUnits());
    Point point = {370, 250 + 60 * pick(random), 100 * pick(random)};
    for (int index = 0; index < 40; ++index)
    {
        tests::ToolPose pose = tests::GetPose(*test.machine, setup, {}, angles);
        pose.tip = point;
        toolpath.AddMove(tests::MakeMove(*test.machine, pose));
        // A linear axis that stands still beside the axis of the table keeps the tool out of its middle.
        const double nearest = test.locked ? 8 : 0;
        const Point middle = {310, 250, point.z};
        const Point previous = point;
        do
            point = previous + Point{12 * pick(random), 12 * pick(random), 5 * pick(random)};
        while (tests::GetDistanceToLine(middle, previous, {point.x, point.y, previous.z}) < nearest);
        const bool hasSaw = test.machine->GetMachineType() == vxMachDef::ChainSaw;
        if (hasSaw)
            angles[2] += 20 * pick(random);
        if (hasSaw && index % 5 == 0) // only the saw turns
            point = previous;
    }
    return toolpath;
}

/// The table takes the tool where the linear axes can follow, and the tool stays on the path.
TEST(headandtableTest, TurnsTheTableUnderTheTool)
{
    std::mt19937 random{3};
    for (const Case& test : MakeCases())
    {
        SCOPED_TRACE(test.name);
        PostingSetup setup{.parameters = vxQDLParam(test.machine->GetUnits()), .toolLength = 80};
        setup.parameters.poleHandling = vxQDLParam::ForceHeadAndTableRotation;
        setup.parameters.machineLimits = vxQDLParam::AllLimits;
        for (int count = 0; count < 20; ++count)
        {
            setup.parameters.limitLinearAxisTravel = count % 2 == 0; // to one side of the table's axis
            setup.parameters.interpolationType = static_cast<vxQDLParam::InterpolationType>(count % 3);
            const auto solver = MakePoseSolver(*test.machine, setup);
            const auto toolpath = MakeToolpath(test, setup, random);
            PostedSteps steps;
            ASSERT_NO_THROW(steps = PostToolpath(toolpath, *solver, {}));
            ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, *test.machine, setup));
        }
    }
}

/// A lathe without a Y axis, or without an X axis, mills several times round its part although its spindle is to turn
/// only once: it draws the tool back in between.
TEST(headandtableTest, WindsWithinOneTurn)
{
    const RotaryAxis table = {.direction = {0, 0, 1}, .point = {30, -20, 0}, .minimum = -180, .maximum = 180};
    for (const LinearAxes& axes : {LinearAxes{.minimum = {-300, -20, -400}, .maximum = {300, -20, 400}},
                                   LinearAxes{.minimum = {30, -300, -400}, .maximum = {30, 300, 400}},
                                   LinearAxes{.minimum = {-300, -15, -400}, .maximum = {300, -15, 400}}})
    {
        SCOPED_TRACE(testing::Message() << "y up to " << axes.maximum.y);
        const vx4axMachDef machine(RotaryAxis::Position::Table, table, {.linearAxes = axes});
        PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
        setup.parameters.poleHandling = vxQDLParam::ForceHeadAndTableRotation;
        setup.parameters.machineLimits = vxQDLParam::AllLimits;
        cadcam::vxToolPath toolpath;
        for (int index = 0; index < 40; ++index)
            toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx3axMove>(
                table.point + Point{50 * std::cos(0.7 * index), 50 * std::sin(0.7 * index), 0}, Point{0, 0, 1}));
        PostedSteps steps;
        ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {}));
        ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
        EXPECT_GE(std::ranges::count(steps, vxPostedMove::RewindRetract, &PostedStep::GetMoveType), 4);
    }
}

/// The parameters tell on which side of the table's axis the tool works, and whether it may change sides on its way.
TEST(headandtableTest, StartsWhereItIsAskedTo)
{
    using enum vxQDLParam::StartTranslation;
    const RotaryAxis table = {.direction = {0, 0, 1}, .point = {100, 50, 0}};
    const vx4axMachDef machine(RotaryAxis::Position::Table, table);
    // Past the axis, so that it comes near the other side.
    cadcam::vxToolPath toolpath;
    toolpath.SetUnits(machine.GetUnits());
    for (const Point& point : {Point{130, 10, 0}, Point{130, 90, 0}, Point{70, 90, 0}})
        toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx3axMove>(point, Point{0, 0, 1}));
    const auto translate = [](vxQDLParam::StartTranslation way)
    {
        return [way](vxQDLParam& parameters)
        {
            parameters.startAngleType = vxQDLParam::ProvideTranslation;
            parameters.solutionForStartTranslation = way;
        };
    };
    const struct
    {
        const char* name;
        std::function<void(vxQDLParam&)> set;
        Point direction; ///< from the axis to the tool
    } cases[] = {
        {"as it comes", [](vxQDLParam&) {}, {0, -1, 0}},
        {"x plus", translate(UseXPlus), {1, 0, 0}},
        {"x minus", translate(UseXMinus), {-1, 0, 0}},
        {"y plus", translate(UseYPlus), {0, 1, 0}},
        {"y minus", translate(UseYMinus), {0, -1, 0}},
        {"a direction of one's own",
         [&](vxQDLParam& parameters)
         {
             translate(UseCustom)(parameters);
             parameters.customStartTranslation = {3, -4, 0};
         },
         {0.6, -0.8, 0}},
        {"near an angle",
         [](vxQDLParam& parameters)
         {
             parameters.startRotationAngleEnable = true;
             parameters.preferredStartAngle = 420; // from 53 degrees below x to x
         },
         {1, 0, 0}},
    };
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.name);
        PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits())};
        setup.parameters.poleHandling = vxQDLParam::ForceHeadAndTableRotation;
        test.set(setup.parameters);
        const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
        EXPECT_NEAR(steps.front().GetAngles()[0], setup.parameters.preferredStartAngle, 180);
        for (const PostedStep& step : steps)
        {
            const Point way = step.GetPoint() - table.point;
            ASSERT_LT(GetLength(way - GetLength(way) * test.direction), 1e-6);
        }
    }
}

/// Where the saw turns in its place, the table does it instead, and the saw's own axis stands still.
TEST(headandtableTest, TurnsTheTableInsteadOfTheSaw)
{
    using enum RotaryAxis::Position;
    const RotaryAxis c = {.direction = {0, 0, 1}};
    const vx6axCSMachDef machine(
        {Table, Head, Head}, {1, 0, 0}, {c, {.direction = {0, 1, 0}}, c}, {.mode = vxMachDef::Contour});
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    setup.parameters.poleHandling = vxQDLParam::ForceHeadAndTableRotation;
    cadcam::vxToolPath toolpath;
    toolpath.SetUnits(machine.GetUnits());
    const auto add = [&](const Point& position, const Point& saw)
    { toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx6axMove>(cadcam::vxCNCMove(position, {0, 0, 1}, 800), saw)); };
    add({100, -40, 0}, {0, 1, 0});
    add({100, 20, 0}, {0, 1, 0});
    add({100, 20, 0}, {-1, 0, 0});
    add({60, 20, 0}, {-1, 0, 0});
    const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
    ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
    std::optional<double> angle;
    double turn = 0;
    for (std::size_t index = 1; index < steps.size(); ++index)
        if (steps[index].GetSource() == 2)
        {
            EXPECT_NEAR(steps[index].GetAngles()[2], angle.value_or(steps[index].GetAngles()[2]), 1e-9);
            angle = steps[index].GetAngles()[2];
            turn += steps[index].GetAngles()[0] - steps[index - 1].GetAngles()[0];
        }
    EXPECT_NEAR(std::abs(turn), 90, 1e-9);
}

/// A head holds its tool beside its axis, and turns where a slide comes to its end. It has to turn past the place where
/// the tool is furthest out.
TEST(headandtableTest, DrawsTheToolBackToChangeSides)
{
    vx4axMachDef machine(RotaryAxis::Position::Head, {.direction = {0, 0, 1}, .point = {20, 0, 0}});
    machine.SetTranslationLimits({-500, 0, -500}, {500, 500, 500});
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    setup.parameters.machineLimits = vxQDLParam::AllLimits;
    setup.parameters.poleHandling = vxQDLParam::ForceHeadAndTableRotation;
    setup.parameters.startRotationAngleEnable = true;
    setup.parameters.preferredStartAngle = 120;
    cadcam::vxToolPath toolpath;
    for (int index = 0; index < 10; ++index)
        toolpath.AddMove(tests::MakeMove(machine, {{1.0 * index, -10.0 - index, 0}, {0, 0, 1}, {}}));
    const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
    EXPECT_EQ(std::ranges::count(steps, vxPostedMove::Retract, &PostedStep::GetMoveType), 1);
    ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
}

/// The table turns by half a turn while the tip passes its axis, and takes it nowhere else.
TEST(headandtableTest, PassesTheAxisWithoutRetracts)
{
    const vx4axMachDef machine(RotaryAxis::Position::Table, {.direction = {0, 0, 1}});
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits()), .toolLength = 80};
    setup.parameters.poleHandling = vxQDLParam::ForceHeadAndTableRotation;
    cadcam::vxToolPath toolpath;
    for (const double x : {-30.0, 30.0})
        toolpath.AddMove(tests::MakeMove(machine, {{x, 0.002, 0}, {0, 0, 1}, {}}));
    const PostedSteps steps = PostToolpath(toolpath, *MakePoseSolver(machine, setup), {});
    EXPECT_EQ(std::ranges::count(steps, vxPostedMove::Retract, &PostedStep::GetMoveType), 0);
    ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, machine, setup));
}

} // namespace
