#include <tests/post/toolpaths/ToolpathJudge.h>

#include <post/vxPostException.h>

#include <algorithm>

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
        if (angles.size() == 3 && test.machine->GetMachineType() == vxMachDef::ChainSaw)
            angles[2] += 20 * pick(random);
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
        setup.parameters.machineLimits = vxQDLParam::TranslationalLimits;
        const auto solver = MakePoseSolver(*test.machine, setup);
        for (int count = 0; count < 20; ++count)
        {
            const auto toolpath = MakeToolpath(test, setup, random);
            PostedSteps steps;
            ASSERT_NO_THROW(steps = PostToolpath(toolpath, *solver, {}));
            ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, *test.machine, setup));
        }
    }
}

} // namespace
