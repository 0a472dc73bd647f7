/*
 * Turns one view into another about their common center and checks where the turn ends and what it
 * shows halfway. Three half turns and a turn to the same view come first, then 200 random pairs.
 */
#include <mmedia/arena/ViewTurn.h>

#include <tests/mmedia/arena/SeenView.h>

#include <gtest/gtest.h>

namespace
{

using tests::Point;
using LookAt = mmedia::vxOpenGLCamera::LookAt;

TEST(ViewTurnTest, TakesTheShortestWayToAnotherView)
{
    std::vector<std::array<LookAt, 2>> ways = {
        // Half turns have no shortest way, but must arrive.
        {{{{0, 0, 10}, {}, {0, 1, 0}}, {{0, 0, -10}, {}, {0, 1, 0}}}},
        {{{{0, 0, 10}, {}, {0, 1, 0}}, {{0, 0, -10}, {}, {0, -1, 0}}}},
        {{{{7, 7, 7}, {}, {0, 0, 1}}, {{-7, -7, 7}, {}, {0, 0, 1}}}},
        {{{{7, 7, 7}, {}, {0, 0, 1}}, {{7, 7, 7}, {}, {0, 0, 1}}}},
    };
    tests::RandomViews random;
    for (int repetition = 0; repetition < 200; ++repetition)
    {
        std::array<LookAt, 2> way = {random.GetCamera(10).GetLookAt(), random.GetCamera(10).GetLookAt()};
        // The turn expects one center for both views, so the second is shifted to the first one's:
        // eye (5, 0, 0) about (2, 0, 0) becomes (4, 0, 0) about (1, 0, 0). The eye comes first, as
        // it needs the old center.
        way[1].eye = way[0].center + (way[1].eye - way[1].center);
        way[1].center = way[0].center;
        ways.push_back(way);
    }

    constexpr float rounding = 1e-4f;
    for (const auto& [from, to] : ways)
    {
        const mmedia::ViewTurn turn(from, to);
        const LookAt end = turn.GetView(1);
        const mmedia::ScreenAxes reached(end);
        const mmedia::ScreenAxes wanted(to);
        const float distance = GetLength(to.eye - to.center);
        EXPECT_LE(GetLength(end.eye - to.eye), rounding * distance);
        EXPECT_LE(GetLength(reached.right - wanted.right), 10 * rounding);
        EXPECT_LE(GetLength(reached.up - wanted.up), 10 * rounding);

        const LookAt middle = turn.GetView(0.5f);
        EXPECT_EQ(middle.center, from.center);
        // Halfway the distance is the mean of both: 4 and 10 give 7.
        EXPECT_NEAR(GetLength(middle.eye - middle.center),
                    (distance + GetLength(from.eye - from.center)) / 2,
                    rounding * distance);
    }
}

} // namespace
