/*
 * Checks how PostToolpath aligns a toolpath with a machine that has at most one rotary axis.
 * Toolpaths that the machine can follow are turned as a whole by Turn, posted with
 * toolpathAlignmentEnable set, and compared with what went in. The first test judges the posted
 * axis values through the machine's own matrices, the second which of two alignments is chosen,
 * and the third which sets of tool directions are refused with NoAlignment.
 */
#include <post/vxPostException.h>

#include <tests/post/toolpaths/ToolpathJudge.h>
#include <tests/support/Exceptions.h>

#include <misc/numbers/angles.h>

namespace
{

using namespace post;
using tests::Point;

/// The toolpath of a part that has been turned by hand.
cadcam::vxToolPath Turn(const cadcam::vxToolPath& toolpath, const vxMachDef::Matrix& turn)
{
    cadcam::vxToolPath turned;
    for (const auto& move : toolpath)
        turned.AddMove(GetPlaced(*move, turn));
    return turned;
}

/// Whatever way a part lies, machines with few axes get it back into the one that they can mill.
TEST(alignmentTest, TurnsToolpathsToTheMachine)
{
    std::mt19937 random{2};
    std::uniform_real_distribution<double> pick(-1, 1);
    const Point zero{5, 6, 7};
    for (const auto& [name, machine] : tests::MakeMachines())
    {
        if (machine->GetRotaryAxes().size() > 1 || machine->GetLinearAxes().AreCarried())
            continue;
        SCOPED_TRACE(name);
        // The tool transform is handed back as it was, because both transforms are set in one
        // call.
        machine->SetTransforms(
            {.workpiece = misc::MakeAutoPointer<vxMachDef::Matrix>(vxMachDef::Matrix::CreateTranslation(zero)),
             .tool = machine->GetTransforms().tool});
        PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .toolLength = 80};
        setup.parameters.interpolationDistEnable = setup.parameters.interpolationStepEnable = false;
        setup.parameters.toolpathAlignmentEnable = true;
        const auto solver = MakePoseSolver(*machine, setup);
        for (int count = 0; count < 100; ++count)
        {
            // With 20 moves of at most 5 degrees, the walk keeps a margin of 100 degrees from the
            // limits of a rotary axis.
            const auto toolpath = tests::MakeRandomToolpath(*machine, setup, 20, 5, random);
            // The z component of 1 keeps the axis from having no length, whatever the other two
            // are.
            const auto turn = cadcam::RotationMatrixAroundAxis(
                cadcam::GetNormalized(Point{pick(random), pick(random), 1}), 100 * pick(random));
            const auto turned = Turn(toolpath, turn);
            PostedSteps steps;
            ASSERT_NO_THROW(steps = PostToolpath(turned, *solver, {}));
            // Steps and moves are paired one to one, which holds only while interpolation,
            // switched off above, puts no steps between them.
            auto move = turned.begin();
            for (const PostedStep& step : steps)
            {
                const auto pose = tests::GetPose(*machine, setup, step.GetPoint(), step.GetAngles());
                ASSERT_LT(GetLength(pose.tip - step.GetToolpathPoint()), 1e-6);
                ASSERT_LT(GetLength(pose.direction - step.GetToolOrientation()), 2e-4);
                // The part has only been turned about its zero point, so all distances and angles to it are the same.
                const Point place = step.GetToolpathPoint() - zero;
                ASSERT_NEAR(GetLength(place), GetLength((*move)->GetPosition()), 1e-6);
                // Equal distances alone would not show a tool that was turned differently from its
                // position; this product changes if the angle between them does.
                ASSERT_NEAR(Dot(place, step.GetToolOrientation()),
                            Dot((*move)->GetPosition(), (*move)->GetOrientation()),
                            1e-6);
                ++move;
            }
        }
    }
}

/// Both sides of an axis are as good; one of them is half a turn away.
TEST(alignmentTest, TurnsNoFurtherThanNeeded)
{
    const vx4axMachDef machine(RotaryAxis::Position::Table, {.direction = {1, 0, 0}});
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits())};
    setup.parameters.toolpathAlignmentEnable = true;
    for (const double degree : {1.0, -1.0})
    {
        cadcam::vxToolPath toolpath;
        // These three directions lie in the plane across the x axis, so after the turn about z
        // that plane is just 1 degree off.
        for (const double angle : {0.0, 20.0, 40.0})
            toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx3axMove>(
                Point{50, 0, 0}, tests::GetPose(machine, setup, {}, std::array{angle}).direction));
        const auto turned = Turn(toolpath, cadcam::RotationMatrixAroundAxis(Point{0, 0, 1}, degree));
        const PostedSteps steps = PostToolpath(turned, *MakePoseSolver(machine, setup), {});
        // Turning back by 1 degree returns the point to (50, 0, 0). The other alignment, 179
        // degrees away, would put it at (-50, 0, 0), a distance of 100.
        EXPECT_LT(GetLength(steps.front().GetToolpathPoint() - Point{50, 0, 0}), 1e-6) << degree;
    }
}

TEST(alignmentTest, RefusesToolpathsWithoutAnAxis)
{
    const vx4axMachDef machine(RotaryAxis::Position::Table, {.direction = {1, 0, 0}});
    PostingSetup setup{.parameters = vxQDLParam(machine.GetUnits())};
    setup.parameters.toolpathAlignmentEnable = true;
    const auto post = [&](const std::vector<Point>& orientations)
    {
        cadcam::vxToolPath toolpath;
        for (const Point& orientation : orientations)
            toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx3axMove>(Point(), orientation));
        return PostToolpath(toolpath, *MakePoseSolver(machine, setup), {}).size();
    };
    // Two directions are refused even though both have y = 0 and so share a plane.
    EXPECT_THAT([&] { return post({{0, 0, 1}, {0.6, 0, 0.8}}); }, tests::Raises<vxPostException>(codes::NoAlignment));
    // Three directions at right angles to one another have no common plane, so no single axis is
    // square to them.
    EXPECT_THAT([&] { return post({{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}); },
                tests::Raises<vxPostException>(codes::NoAlignment));
    // The third direction has y = 0 as well, and now the toolpath is accepted: its axis is y,
    // which a quarter turn brings onto the machine's x axis.
    EXPECT_GT(post({{0, 0, 1}, {0.6, 0, 0.8}, {1, 0, 0}}), 0);
}

} // namespace
