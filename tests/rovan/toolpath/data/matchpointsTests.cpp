/*
 * Checks how the points of two graphics are matched and what is carried over with the help of the
 * matches. If both have points, MatchPoints gives for each point of its first graphic the number
 * of a point in the second, counted through all operations. CopyMoveTypes takes the matches from
 * source to target and CopyTools those from target to source, so the arguments of MatchPoints
 * change places between their tests.
 */
#include <rovan/toolpath/data/matchpoints.h>

#include <gmock/gmock.h>

#include <cmath>

namespace
{

using Graphic = rovan::vxToolPathGraphic<float>;
using Keeper = Graphic::OpKeeper;
using Point = Keeper::Point;
using Points = std::vector<Point>;
using rovan::PointMatches;
using enum vxEnrichedPostedMoveN::Types;

Graphic MakeGraphic(const std::vector<Points>& operations)
{
    Graphic graphic(measures::vxUnitsFactory::Metric);
    for (const Points& points : operations)
    {
        Keeper keeper;
        keeper.SetPoints(misc::MakeAutoPointer<Points>(points));
        graphic.AddOperation(keeper);
    }
    return graphic;
}

/// Along a line.
Points MakeLine(const std::vector<float>& places)
{
    Points points;
    for (const float place : places)
        points.emplace_back(place, 0.0F, 0.0F);
    return points;
}

TEST(MatchPointsTest, FollowsBothWays)
{
    // A point halfway between two others goes with the later one: 1 lies between 0 and 2 and gets
    // the number of 2. A single point that meets a stop of three takes the first of them, and the
    // next point then jumps from 1 to 4. The order counts as well as the place: there and back,
    // the second 0 has the number 4 and not 0 again.
    const struct
    {
        std::vector<Points> from;
        std::vector<Points> to;
        // one number for each point of from, or none at all if either side has no points;
        // operations without points don't shift the count
        PointMatches matches;
    } cases[] = {
        {{MakeLine({0, 1, 2, 3})}, {MakeLine({0, 1, 2, 3})}, {0, 1, 2, 3}},
        {{MakeLine({0, 1, 2, 3, 4})}, {MakeLine({0, 2, 4})}, {0, 1, 1, 2, 2}},
        {{MakeLine({0, 2, 4})}, {MakeLine({0, 1, 2, 3, 4})}, {0, 2, 4}},
        // there and back
        {{MakeLine({0, 4, 0, 4})}, {MakeLine({0, 2, 4, 2, 0, 2, 4})}, {0, 2, 4, 6}},
        // stops on the way
        {{MakeLine({0, 1, 1, 1, 2})}, {MakeLine({0, 1, 1, 1, 2})}, {0, 1, 2, 3, 4}},
        {{MakeLine({0, 1, 1, 1, 2})}, {MakeLine({0, 1, 2})}, {0, 1, 1, 1, 2}},
        {{MakeLine({0, 1, 2})}, {MakeLine({0, 1, 1, 1, 2})}, {0, 1, 4}},
        // operations where another tool works
        {{{}, MakeLine({0, 1}), {}, MakeLine({2, 3})}, {MakeLine({0, 1, 2, 3})}, {0, 1, 2, 3}},
        // one of them has a way to the part
        {{MakeLine({-5, -4, -3, -2, -1, 0, 1, 2})}, {MakeLine({0, 1, 2})}, {0, 0, 0, 0, 0, 0, 1, 2}},
        {{MakeLine({0, 1, 2})}, {MakeLine({-3, -2, -1, 0, 1, 2})}, {0, 4, 5}},
        {{MakeLine({0})}, {MakeLine({7, 8})}, {0}},
        {{MakeLine({0, 1})}, {{}}, {}},
        {{}, {MakeLine({0, 1})}, {}},
    };
    for (const auto& [from, to, matches] : cases)
        EXPECT_EQ(MatchPoints(MakeGraphic(from), MakeGraphic(to)), matches) << testing::PrintToString(matches);
}

/// Steps of other lengths mustn't add up.
TEST(MatchPointsTest, StaysNearOnManyArcs)
{
    const auto makeArcs = [](int steps)
    {
        Points points;
        // An arc ends where the next one starts, up to rounding: arc 0 ends at x = 1, and arc 1
        // starts at 2 - 1 = 1. Each joint is thus a double point in both ways.
        for (int arc = 0; arc < 200; ++arc)
            for (int step = 0; step <= steps; ++step)
            {
                const float angle = 3.1415927F * static_cast<float>(step) / static_cast<float>(steps);
                points.emplace_back(2.0F * static_cast<float>(arc) - std::cos(angle), std::sin(angle), 0.0F);
            }
        return points;
    };
    const Points coarse = makeArcs(7);
    const Points fine = makeArcs(30);
    const PointMatches matches = MatchPoints(MakeGraphic({coarse}), MakeGraphic({fine}));
    // Fine points lie about 0.1 apart and coarse ones about 0.45, so 0.2 allows for less than two
    // fine steps. A lag of one step with each arc would exceed that after a few of the 200 arcs.
    for (std::size_t i = 0; i < coarse.size(); ++i)
        ASSERT_LT(GetLength(coarse[i] - fine[matches[i]]), 0.2F) << i;
}

TEST(MatchPointsTest, CopiesWhatMovesAreThereFor)
{
    // A type holds from the point of its entry on, so the source has an approach at 0, an entry at
    // 1, contours from 2 to 4 and a retract at 5 and 6.
    Graphic source = MakeGraphic({MakeLine({0, 1, 2, 3}), MakeLine({4, 5, 6})});
    *source.GetOperationByIndex(0).GetMoveMapPtr() = {{0, APPROACH_MOVE}, {1, ENTRY_MACRO_MOVE}, {2, CONTOUR_MOVE}};
    *source.GetOperationByIndex(1).GetMoveMapPtr() = {{0, CONTOUR_MOVE}, {1, RETRACT_MOVE}};
    // No point lies at 1 here, so the entry move is absent from the expected types. The point at 3
    // belongs to the second operation now, so types have to cross the border between operations.
    Graphic target = MakeGraphic({MakeLine({0, 2}), MakeLine({3, 4, 5, 6})});
    CopyMoveTypes(source, MatchPoints(source, target), target);

    std::vector<vxEnrichedPostedMoveN::Types> types;
    for (const std::size_t operation : {0U, 1U})
        for (std::size_t point = 0; point < target.GetOperationByIndex(operation).GetPointsPtr()->size(); ++point)
            types.push_back(target.GetOperationByIndex(operation).GetMoveType(point));
    EXPECT_THAT(
        types,
        testing::ElementsAre(APPROACH_MOVE, CONTOUR_MOVE, CONTOUR_MOVE, CONTOUR_MOVE, RETRACT_MOVE, RETRACT_MOVE));
}

TEST(MatchPointsTest, CopiesTools)
{
    Graphic source = MakeGraphic({MakeLine({0, 1}), MakeLine({2})});
    // Vectors with lengths other than 1 show that they arrive unchanged.
    source.GetOperationByIndex(0).SetToolAx(misc::MakeAutoPointer<Points>(Points{{0, 0, 5}, {1, 5, 0}}));
    source.GetOperationByIndex(1).SetToolAx(misc::MakeAutoPointer<Points>(Points{{7, 0, 0}}));
    // The last operation takes its points from both operations of the source, and the empty one
    // before it must not shift the matches.
    Graphic target = MakeGraphic({MakeLine({0}), {}, MakeLine({1, 2})});
    CopyTools(source, MatchPoints(target, source), target);
    EXPECT_EQ(target.GetOperationByIndex(0).GetToolAxis(0), Point(0, 0, 5));
    EXPECT_EQ(target.GetOperationByIndex(2).GetToolAxis(0), Point(1, 5, 0));
    EXPECT_EQ(target.GetOperationByIndex(2).GetToolAxis(1), Point(7, 0, 0));
}

} // namespace
