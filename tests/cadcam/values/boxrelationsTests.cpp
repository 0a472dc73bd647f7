/*
 * Checks how two boxes are sorted into disjoint, touching and overlapping, and whether a point
 * lies within a distance of a box. Uninitialized boxes are disjoint from others and near no point.
 */
#include <cadcam/values/boxrelations.h>

#include <gtest/gtest.h>

namespace
{

using cadcam::BoxRelation;
using cadcam::IsPointNearBox;

TEST(ClassifyBoxesOverlap, TellsHowBoxesMeet)
{
    const cadcam::vx2dBoundingBox<double> box{{0, 0}, {2, 2}};
    // Touching in one direction is not enough: the second box begins at x = 2, where this one
    // ends, but its y starts at 3, above 2.
    const struct
    {
        cadcam::vx2dBoundingBox<double> other;
        BoxRelation relation;
    } cases[] = {
        {{{3, 0}, {4, 2}}, BoxRelation::Disjoint},
        {{{2, 3}, {4, 4}}, BoxRelation::Disjoint},
        {{{2, 2}, {4, 4}}, BoxRelation::TouchingAtCorner},
        {{{2, 0}, {4, 2}}, BoxRelation::TouchingAlongEdge},
        {{{1, -1}, {3, 0}}, BoxRelation::TouchingAlongEdge},
        {{{1, 1}, {3, 3}}, BoxRelation::Overlapping},
        {{}, BoxRelation::Disjoint},
    };
    for (const auto& [other, relation] : cases)
    {
        EXPECT_EQ(ClassifyBoxesOverlap(box, other), relation) << testing::PrintToString(other.min);
        // The relation must not depend on the order of the boxes.
        EXPECT_EQ(ClassifyBoxesOverlap(other, box), relation) << testing::PrintToString(other.min);
    }
}

TEST(IsPointNearBox, ComparesWithTheNearestPointOfTheBox)
{
    const cadcam::vx2dBoundingBox<float> box{{0, 0}, {2, 2}};
    // The nearest point is the corner (2, 2), at a distance of about 1.414, between the two limits
    // tried.
    EXPECT_TRUE(IsPointNearBox({3, 3}, 1.5F, box));
    EXPECT_FALSE(IsPointNearBox({3, 3}, 1.4F, box));
    // A distance equal to the limit counts as near.
    EXPECT_TRUE(IsPointNearBox({1, 3}, 1, box));
    EXPECT_FALSE(IsPointNearBox({1, 3}, 0.9F, box));
    EXPECT_TRUE(IsPointNearBox({1, 1}, 0, box));
    EXPECT_TRUE(IsPointNearBox({1, 3}, 1, {{1, 0}, {1, 2}}));
    EXPECT_FALSE(IsPointNearBox({1, 3}, 100, {}));
}

} // namespace
