/*
 * Checks the directions that saws get along a path, first on short hand-made moves and then by
 * posting whole toolpaths. MakeMoves builds the sources, AddSawDirections changes them in place,
 * and GetSawDirection reads the results back. The second test takes the saw directions out of
 * random toolpaths before it posts them and has the steps judged.
 */
#include <post/toolpaths/sawdirections.h>

#include <tests/post/toolpaths/ToolpathJudge.h>

#include <limits>
#include <numbers>

namespace
{

using namespace post;
using Point = vxMachDef::Point;

// The last field marks the first move and the first cut; with firstCut 0 these are one move.
SourceMoves MakeMoves(const std::vector<Point>& points, const Point& orientation, std::size_t firstCut = 0)
{
    SourceMoves sources;
    for (const Point& point : points)
    {
        const std::size_t index = sources.moves.size();
        const MoveNotes notes{.type = index < firstCut ? vxPostedMove::Approach : vxPostedMove::Contour};
        sources.moves.push_back(
            {misc::MakeAutoPointer<cadcam::vx3axMove>(point, orientation), notes, index == 0 || index == firstCut});
    }
    return sources;
}

TEST(sawdirectionsTest, FollowThePath)
{
    constexpr double Half = std::numbers::sqrt2 / 2;
    const Point up{0, 0, 1};
    const Point x{1, 0, 0};
    const Point y{0, 1, 0};
    const Point between{Half, Half, 0};
    // At the corner, x and y meet and the middle move gets their mean, (0.707, 0.707, 0). A plunge
    // has no part across the tool, so the direction before it goes on. Where the path turns right
    // back, both ways cancel out and the arriving one is kept. The mark on the first cut keeps the
    // approach along y out of the cut along x.
    const struct
    {
        const char* name;
        std::vector<Point> points;
        std::vector<Point> directions;
        Point orientation{0, 0, 1};
        std::size_t firstCut = 0; ///< moves before it only lead there
    } cases[] = {
        {"far from the zero point", {{100, 900, 0}, {110, 900, 0}, {120, 900, 0}}, {x, x, x}},
        {"a corner", {{0, 0, 0}, {10, 0, 0}, {10, 10, 0}}, {x, between, y}},
        {"a plunge", {{0, 0, 0}, {10, 0, 0}, {10, 0, -5}, {20, 0, -5}}, {x, x, x, x}},
        {"there and back", {{0, 0, 0}, {10, 0, 0}, {0, 0, 0}}, {x, x, -x}},
        {"a rough orientation", {{0, 0, 0}, {0, 10, 0}}, {y, y}, {0, 0, 1.000002}},
        {"a slope", {{0, 0, 0}, {10, 0, 5}, {20, 0, 10}}, {x, x, x}},
        {"a way there", {{0, -20, 0}, {0, -10, 0}, {0, 0, 0}, {10, 0, 0}}, {y, y, x, x}, up, 2},
    };
    for (const auto& test : cases)
    {
        SCOPED_TRACE(test.name);
        SourceMoves sources = MakeMoves(test.points, test.orientation, test.firstCut);
        AddSawDirections(sources);
        for (std::size_t index = 0; index < sources.moves.size(); ++index)
        {
            const auto direction = GetSawDirection(*sources.moves[index].move);
            ASSERT_TRUE(direction);
            EXPECT_LT(GetLength(*direction - test.directions[index]), 1e-9)
                << "move " << index << " " << direction->x << " " << direction->y;
        }
    }
    // The points differ along the tool alone, so there is no way across it to take a direction
    // from.
    SourceMoves standing = MakeMoves({{0, 0, 0}, {0, 0, 5}}, up);
    EXPECT_THROW(AddSawDirections(standing), misc::vxException);
}

/// A saw needs no toolpath that was made for it.
TEST(sawdirectionsTest, GuideSawsAlongPlainToolpaths)
{
    std::mt19937 random{4};
    for (const auto& [name, machine] : tests::MakeMachines())
    {
        const bool reachesAll = name != "saw, awkward";
        if (machine->GetMachineType() != vxMachDef::ChainSaw || !reachesAll)
            continue;
        SCOPED_TRACE(name);
        const PostingSetup setup{.parameters = vxQDLParam(machine->GetUnits()), .toolLength = 80};
        const auto sawn = tests::MakeRandomToolpath(*machine, setup, 30, 1, random);
        cadcam::vxToolPath plain;
        plain.SetUnits(machine->GetUnits());
        // Going through a plain vxCNCMove leaves the saw direction behind, so posting has to find
        // one from the path.
        for (const auto& move : sawn)
            plain.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(cadcam::vxCNCMove(*move)));
        PostedSteps steps;
        ASSERT_NO_THROW(steps = PostToolpath(plain, *MakePoseSolver(*machine, setup), {}));
        tests::ExpectToolpath(plain, steps, *machine, setup, {.path = std::numeric_limits<double>::infinity()});
    }
}

} // namespace
