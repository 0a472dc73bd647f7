/*
 * Merges nearly equal coordinates and checks which points remain, how a point is looked up and
 * which points a box holds. Each axis is grouped on its own: a group starts at its smallest value
 * and takes in what lies at most the tolerance above that.
 */
#include <cadcam/contours/vxUniquePointsSet.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using cadcam::vxUniquePointsSet;
using Points = std::vector<cadcam::vxTPoint2d<double>>;

TEST(UniquePointsSet, MovesCoordinatesDownToTheSmallestOfTheirGroup)
{
    // The coordinates are exact in binary, so distances equal to the tolerance are tested without
    // rounding. With 0.5, 0.375 joins 0, but 0.75 starts a new group although it is only 0.375
    // further on. Grouping by axis can also make points that weren't given: (0.25, 1) becomes (0,
    // 1).
    const struct
    {
        const char* name;
        Points points;
        Points unique;
    } cases[] = {
        {"none", {}, {}},
        {"as far as the tolerance", {{1.5, 0}, {0.75, 0}, {0, 0}, {1.25, 0}}, {{0, 0}, {0.75, 0}, {1.5, 0}}},
        {"groups don't chain", {{0, 0}, {0.375, 0}, {0.75, 0}, {1.125, 0}}, {{0, 0}, {0.75, 0}}},
        {"both axes", {{0.25, 0.375}, {0, 0}}, {{0, 0}}},
        {"each axis for itself", {{0.25, 1}, {0, 0}}, {{0, 0}, {0, 1}}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(vxUniquePointsSet(c.points, 0.5).GetPoints(), c.unique) << c.name;
}

TEST(UniquePointsSet, FindsWhatPointsHaveBecome)
{
    const vxUniquePointsSet set({{0, 0}, {0.75, 2}}, 0.5);
    EXPECT_EQ(set.Find({0.25, 0.5}), (cadcam::vxTPoint2d<double>{0, 0}));

    const auto noValue = u"cadcam::vxUniquePointsSet<double>::UnifyValue: not existing value in unique array";
    // 0.625 is close to 0.75 but below it, and too far above 0. Values only move down, so neither
    // group takes it.
    EXPECT_THAT([&] { (void)set.Find({0.625, 0}); }, tests::Raises(0, noValue));
    EXPECT_THAT([&] { (void)set.Find({-0.125, 0}); }, tests::Raises(0, noValue));
    // Both coordinates are known here, but no point combines them.
    EXPECT_THAT([&] { (void)set.Find({0, 2}); },
                tests::Raises(0,
                              u"cadcam::vxUniquePointsSet<double>::Find: a point near the provided point doesn't "
                              u"appear in the set."));
}

TEST(UniquePointsSet, LeavesOutTheBorderOfABox)
{
    const vxUniquePointsSet set({{0, 0}, {1, 0}, {1, 1}, {2, 1}, {1, 2}, {1.5, 1.5}}, 0.1);
    EXPECT_EQ(set.GetPointsInBox({{0, 0}, {2, 2}}), (Points{{1, 1}, {1.5, 1.5}}));
}

} // namespace
