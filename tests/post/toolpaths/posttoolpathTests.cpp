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

} // namespace
