/*
 * Checks how boxes grow, shrink, meet and are transformed, in two dimensions with doubles and in
 * three with floats. The uninitialized box runs through these tests as the empty set: it adds
 * nothing, meets nothing and has no size.
 */
#include <cadcam/values/BoundingBox.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

using Box2d = cadcam::vx2dBoundingBox<double>;
using Box3d = cadcam::vx3dBoundingBox<float>;

TEST(BoundingBox, GrowsAndShrinks)
{
    Box2d box{{0, 0}, {2, 1}};
    // A negative amount moves each side inwards, so the width goes from 2 to 1.5.
    box.Inflate({-0.25, -0.25});
    EXPECT_EQ(box, (Box2d{{0.25, 0.25}, {1.75, 0.75}}));
    // Taking 0.5 off both sides of a height of 0.5 would put the minimum above the maximum, which
    // leaves the box uninitialized.
    box.Inflate({0, -0.5});
    EXPECT_FALSE(box.IsInitialized());
    EXPECT_THAT([&] { box.Inflate({1, 1}); }, tests::Raises(0, u"Uninitialized bounding box used"));

    // Extending is allowed where inflating raises: the first point becomes the whole box.
    box.Extend(cadcam::vxTPoint2d<double>{3, 4});
    box.Extend(Box2d{{1, 6}, {2, 7}});
    box.Extend(Box2d());
    EXPECT_EQ(box, (Box2d{{1, 4}, {3, 7}}));
}

TEST(BoundingBox, HasADiagonal)
{
    // The segment's ends are not sorted by coordinate; the box must sort them to get sides of 3
    // and 4.
    EXPECT_EQ(GetBoundingBoxDiagonal(cadcam::GetSegmentBoundingBox<cadcam::vxTPoint2d<double>>({4, 1}, {1, 5})), 5);
    EXPECT_EQ(GetBoundingBoxDiagonal(Box2d()), 0);
    EXPECT_EQ(GetBoundingBoxDiagonal(Box3d({0, 0, 0}, {1, 2, 2})), 3);
}

TEST(BoundingBox, MeetsOthers)
{
    const Box2d unit{{0, 0}, {1, 1}};
    // A shared edge meets at tolerance 0, and a gap of 0.5 is bridged by a tolerance of exactly
    // 0.5.
    const struct
    {
        Box2d other;
        double tolerance = 0;
        bool meets = false;
    } cases[] = {
        {{{1, 0}, {2, 1}}, 0, true},
        {{{1.5, 0}, {2, 1}}, 0.25, false},
        {{{1.5, 0}, {2, 1}}, 0.5, true},
        {{{0, -3}, {1, -2}}, 0.5, false},
        {{{-9, -9}, {9, 9}}, 0, true},
        {Box2d(), 1000, false},
    };
    for (const auto& [other, tolerance, meets] : cases)
    {
        SCOPED_TRACE(::testing::Message() << other.min.x << "," << other.min.y << " tolerance " << tolerance);
        EXPECT_EQ(unit.Intersects(other, tolerance), meets);
        EXPECT_EQ(other.Intersects(unit, tolerance), meets);
    }
}

TEST(BoundingBox, EnclosesItsTransformedCorners)
{
    // Rows come first, so x becomes 10 - y and y becomes x: the y range 2 to 4 turns into the x
    // range 8 to 6, which has to be sorted again.
    const cadcam::vxMatrix<float, 4, 4> quarterTurnAndMove({0, -1, 0, 10, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1});
    Box3d box{{1, 2, 3}, {2, 4, 6}};
    box.Transform(quarterTurnAndMove);
    EXPECT_EQ(box, (Box3d{{6, 1, 3}, {8, 2, 6}}));
    EXPECT_EQ(box.GetVolume(), 6);

    constexpr float Infinity = std::numeric_limits<float>::infinity();
    // Multiplying the infinite z by the matrix's zeros would give NaN in x and y, so the finite
    // sides must come out untouched by it.
    Box3d endless{{-1, -2, -Infinity}, {1, 2, Infinity}};
    endless.Transform(quarterTurnAndMove);
    EXPECT_EQ(endless, (Box3d{{8, -1, -Infinity}, {12, 1, Infinity}}));

    Box3d empty;
    empty.Transform(quarterTurnAndMove);
    EXPECT_FALSE(empty.IsInitialized());
    EXPECT_EQ(empty.GetSizeY(), 0);
    EXPECT_EQ(empty.GetVolume(), 0);
}

} // namespace
