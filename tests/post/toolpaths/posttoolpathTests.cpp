#include <tests/post/toolpaths/ToolpathJudge.h>

#include <limits>

namespace
{

using namespace post;

/// Each machine wanders about; what it did is posted, and put back through the machine.
TEST(posttoolpathTest, BringsToolsWhereTheyHaveBeen)
{
    std::mt19937 random{7};
    for (const auto& [name, machine] : tests::MakeMachines())
    {
        SCOPED_TRACE(name);
        const PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .offset = {1, 2, -3}, .toolLength = 80};
        const auto solver = MakePoseSolver(*machine, setup);
        // Slides that turn with a table may come to lie in one plane, and go any way near that.
        const auto& carriers = machine->GetLinearAxes().carriers;
        const bool hasTurnedSlides = std::ranges::any_of(carriers, [](const auto& axes) { return axes.any(); });
        const tests::Exactness exactness{.path = hasTurnedSlides ? std::numeric_limits<double>::infinity() : 0.5};
        for (int count = 0; count < 20; ++count)
        {
            const auto toolpath = tests::MakeRandomToolpath(*machine, setup, 50, 2, random);
            PostedSteps steps;
            ASSERT_NO_THROW(steps = PostToolpath(toolpath, *solver, {}));
            ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, *machine, setup, exactness));
        }
    }
}

/// A machine with axes in any directions, at any places.
misc::vxAutoPointer<vxMachDef> MakeRandomMachine(std::mt19937& random)
{
    using enum RotaryAxis::Position;
    std::uniform_real_distribution<double> pick(-1, 1);
    const auto pickPoint = [&](double size)
    { return tests::Point{size * pick(random), size * pick(random), size * pick(random)}; };
    const auto pickDirection = [&] { return cadcam::GetNormalized(pickPoint(1)); };
    const auto pickPosition = [&] { return pick(random) < 0 ? Head : Table; };
    const auto pickAxis = [&] { return RotaryAxis{.direction = pickDirection(), .point = pickPoint(300)}; };
    const vxMachDef::Basics basics{.spindleDirection = pickDirection(),
                                   .linearAxes = {.x = pickDirection(), .y = pickDirection(), .z = pickDirection()},
                                   .transforms = {.tool = misc::MakeAutoPointer<vxMachDef::Matrix>(
                                                      vxMachDef::Matrix::CreateTranslation(pickPoint(200)))}};
    switch (random() % 4)
    {
    case 0:
        return vx3axMachDef(basics).Clone();
    case 1:
        return vx4axMachDef(pickPosition(), pickAxis(), basics).Clone();
    case 2:
        return vx5axMachDef(static_cast<vx5axMachDef::RotationType>(random() % 4), {pickAxis(), pickAxis()}, basics)
            .Clone();
    default:
        RotaryAxis fixed = pickAxis();
        fixed.minimum = fixed.maximum = 180 * pick(random);
        return vx6axMachDef({pickPosition(), pickPosition(), pickPosition()}, {pickAxis(), pickAxis(), fixed}, basics)
            .Clone();
    }
}

TEST(posttoolpathTest, KnowsMachinesOfAnyShape)
{
    std::mt19937 random{11};
    for (int count = 0; count < 1000; ++count)
    {
        SCOPED_TRACE(count);
        const auto machine = MakeRandomMachine(random);
        const PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .toolLength = 80};
        const auto toolpath = tests::MakeRandomToolpath(*machine, setup, 10, 1, random);
        PostedSteps steps;
        ASSERT_NO_THROW(steps = PostToolpath(toolpath, *MakePoseSolver(*machine, setup), {}));
        ASSERT_NO_FATAL_FAILURE(tests::ExpectToolpath(toolpath, steps, *machine, setup, {.path = 5}));
    }
}

} // namespace
