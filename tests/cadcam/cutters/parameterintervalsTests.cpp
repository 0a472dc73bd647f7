/*
 * Checks adding to, removing from and intersecting lists of parameter intervals. The lists are in
 * ascending order without overlaps, and intervals without length don't appear in the results.
 */
#include <cadcam/cutters/parameterintervals.h>

#include <gtest/gtest.h>

namespace intersect
{
namespace
{

TEST(AddParameterInterval, JoinsWhatTouches)
{
    struct Case
    {
        ParameterIntervals intervals;
        ParameterInterval added;
        double tolerance;
        ParameterIntervals expected;
    };
    // With tolerance 0, intervals join if they share an end, as at 0.4 and 0.6. The gaps of 0.05
    // on either side of 0.45 to 0.55 stay open at 0 but close at 0.1, which makes one interval of
    // three. An added interval without length leaves the list alone.
    const Case cases[] = {
        {{}, {0, 1}, 0, {{0, 1}}},
        {{{0.1, 0.4}, {0.6, 0.9}}, {0.4, 0.6}, 0, {{0.1, 0.9}}},
        {{{0.1, 0.4}, {0.6, 0.9}}, {0.45, 0.55}, 0, {{0.1, 0.4}, {0.45, 0.55}, {0.6, 0.9}}},
        {{{0.1, 0.4}, {0.6, 0.9}}, {0.45, 0.55}, 0.1, {{0.1, 0.9}}},
        {{{0.1, 0.4}, {0.6, 0.9}}, {0, 1}, 0, {{0, 1}}},
        {{{0.1, 0.4}}, {0.2, 0.3}, 0, {{0.1, 0.4}}},
        {{{0.1, 0.4}}, {0.5, 0.5}, 0, {{0.1, 0.4}}},
    };
    for (const Case& tested : cases)
    {
        ParameterIntervals intervals = tested.intervals;
        AddParameterInterval(intervals, tested.added, tested.tolerance);
        EXPECT_EQ(intervals, tested.expected) << tested.added.start << " to " << tested.added.end;
    }
}

TEST(RemoveParameterInterval, LeavesWhatLiesOnEitherSide)
{
    const ParameterIntervals pieces = {{0.1, 0.4}, {0.6, 0.9}};
    // Sharing an end removes nothing, and removing 0.1 to 0.6 leaves no empty rest of the first
    // piece. An interval without length doesn't split the piece it lies in.
    const std::pair<ParameterInterval, ParameterIntervals> cases[] = {
        {{0.2, 0.3}, {{0.1, 0.2}, {0.3, 0.4}, {0.6, 0.9}}},
        {{0.3, 0.7}, {{0.1, 0.3}, {0.7, 0.9}}},
        {{0.4, 0.6}, pieces},
        {{0.1, 0.6}, {{0.6, 0.9}}},
        {{0, 1}, {}},
        {{0.2, 0.2}, pieces},
    };
    for (const auto& [removed, expected] : cases)
    {
        ParameterIntervals intervals = pieces;
        RemoveParameterInterval(intervals, removed);
        EXPECT_EQ(intervals, expected) << removed.start << " to " << removed.end;
    }
}

TEST(IntersectParameterIntervals, LeavesOutPiecesWithinTheTolerance)
{
    const ParameterIntervals pieces = {{0.2, 0.3}, {0.5, 0.8}};
    EXPECT_EQ(IntersectParameterIntervals({{0, 1}}, pieces, 0), pieces);
    // Both lists contain 0.2, but as a mere point it is left out.
    EXPECT_EQ(IntersectParameterIntervals(pieces, {{0, 0.2}, {0.25, 0.6}}, 0),
              (ParameterIntervals{{0.25, 0.3}, {0.5, 0.6}}));
    // The piece of length 0.1 is dropped, the one of 0.3 stays.
    EXPECT_EQ(IntersectParameterIntervals({{0, 1}}, pieces, 0.15), (ParameterIntervals{{0.5, 0.8}}));
    EXPECT_TRUE(IntersectParameterIntervals({{0, 1}}, {}, 0).empty());
}

} // namespace
} // namespace intersect
