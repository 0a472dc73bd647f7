/*
 * Checks how moves are blended and how the side direction of a six-axis move is stored as an angle
 * around the tool axis. Blending is tried halfway between two five-axis moves, then with pairs
 * that have no valid result. SideVector and SideAngle are tested as inverses of each other, and
 * the six-axis tests then use them to read a move's side back after its orientation has changed.
 */
#include <cadcam/toolpath/blending.h>
#include <cadcam/toolpath/sideangles.h>
#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vx6axMove.h>

#include <cadcam/values/vectors.h>

#include <tests/support/Exceptions.h>

#include <numbers>
#include <random>

namespace
{

using namespace cadcam;
using Point = vxTPoint3d<double>;

TEST(vxCNCMoveTest, BlendsWithItsLike)
{
    const vxCNCMove start({0, 0, 0}, {0, 0, 1}, 100, true, 1, 2);
    const vxCNCMove end({10, 20, 0}, {1, 0, 0}, 200, false, 5, 4);
    const auto between = BlendAt(vx5axMove(start, {.firstPoint = {1, 0, 0}, .value = 7, .hasPoints = true}),
                                 vx5axMove(end, {.firstPoint = {3, 0, 0}, .value = 7, .hasPoints = true}),
                                 0.5);
    // Must stop the test on failure, because the static_cast below is valid only for a five-axis
    // move.
    ASSERT_EQ(between->GetKind(), vxCNCMove::Kind::FiveAxis);
    EXPECT_EQ(between->GetPosition(), (Point{5, 10, 0}));
    // Halfway between z and x lies their normalized sum, so the blended orientation keeps length
    // one.
    EXPECT_LT(GetLength(between->GetOrientation() - GetNormalized(Point{1, 0, 1})), 1e-12);
    // The feed rate is that of the end move, not the average of 150.
    EXPECT_EQ(between->GetFeedRate(), 200);
    EXPECT_EQ(between->GetParameter(), 3);
    const auto& extension = static_cast<const vx5axMove&>(*between).GetExtension();
    EXPECT_EQ(extension.firstPoint, (Point{2, 0, 0}));
    EXPECT_EQ(extension.value, 7);

    EXPECT_THAT([&] { return BlendAt(vx3axMove(), vx5axMove(), 0.5); }, tests::Raises(0, u"Mixed move type defined"));
    EXPECT_THAT([&] { return BlendAt(vx6axMove(), vx6axMove(), 0.5); }, tests::Raises(0, u"Undefined move type"));
    // Opposite orientations cancel to a zero vector halfway, which leaves no direction to
    // normalize.
    EXPECT_THAT([&] { return BlendAt(start, vxCNCMove({}, {0, 0, -1}), 0.5); }, tests::Raises(codes::NullVector));
}

TEST(sideanglesTest, GiveTheSideAgain)
{
    std::mt19937 random(1);
    std::uniform_real_distribution<double> pick(-1, 1);
    for (int count = 0; count < 1000; ++count)
    {
        // The first round takes the axis straight down, a special direction that random draws
        // would hardly ever hit.
        const Point toolAxis =
            count == 0 ? Point{0, 0, -1} : GetNormalized(Point{pick(random), pick(random), pick(random)});
        // Stays just inside plus or minus pi, as SideVector refuses larger angles and both ends of
        // the range mean the same side.
        const double angle = 3.14 * pick(random);
        const Point side = SideVector(toolAxis, angle);
        ASSERT_NEAR(Dot(side, toolAxis), 0, 1e-12);
        ASSERT_NEAR(SideAngle(toolAxis, side).value(), angle, 1e-9);
    }
    // The round trip would pass with any consistent zero direction. This fixes the convention:
    // around z, the y direction lies at plus a quarter turn.
    EXPECT_NEAR(SideAngle({0, 0, 1}, {0, 1, 0}).value(), std::numbers::pi / 2, 1e-15);
    // Zero vectors give an empty result, whereas other vectors of wrong length raise an exception.
    EXPECT_FALSE(SideAngle({}, {}));
}

TEST(sideanglesTest, RefuseCrookedDirections)
{
    EXPECT_THAT([] { return SideAngle({0, 0, 2}, {1, 0, 0}); }, tests::Raises(0, u"up not normalized"));
    EXPECT_THAT([] { return SideAngle({0, 0, 1}, {2, 0, 0}); }, tests::Raises(0, u"side not normalized"));
    // Both vectors have length one here, so only the angle between them is wrong: their dot
    // product is 0.8 instead of 0.
    EXPECT_THAT([] { return SideAngle({0, 0, 1}, {0, 0.6, 0.8}); },
                tests::Raises(0, u"up and side don't have right angle"));
    EXPECT_THAT([] { return SideVector({0, 0, 1}, 3.15); }, tests::Raises(0, u"angle bigger than pi"));
    EXPECT_THAT([] { return SideVector({0, 0, 1}, -3.15); }, tests::Raises(0, u"angle smaller than -pi"));
}

TEST(vx6axMoveTest, KeepsItsSideWhenItTilts)
{
    vx6axMove move(vx5axMove(vxCNCMove({}, {0, 0, 1})), {1, 0, 0});
    // The new orientation need not have length one. It is still perpendicular to x, so the side
    // stays exactly as it was.
    move.SetOrientation({0, 3, 3});
    EXPECT_LT(GetLength(SideVector(move.GetOrientation(), move.GetSideAngle().value()) - Point{1, 0, 0}), 1e-12);
    move.SetOrientation({1, 0, 1});
    const Point side = SideVector(move.GetOrientation(), move.GetSideAngle().value());
    // Now x is no longer perpendicular to the tool. Removing its part along (1, 0, 1) leaves (0.5,
    // 0, -0.5), which is then normalized.
    EXPECT_LT(GetLength(side - GetNormalized(Point{1, 0, -1})), 1e-12);

    const vx6axMove fromPlain(vxCNCMove({4, 5, 6}, {0, 1, 0}), {1, 0, 0});
    // A plain move has no points of its own, so its position and orientation fill the two fields
    // while hasPoints stays false.
    EXPECT_EQ(fromPlain.GetExtension().firstPoint, (Point{4, 5, 6}));
    EXPECT_EQ(fromPlain.GetExtension().secondPoint, (Point{0, 1, 0}));
    EXPECT_FALSE(fromPlain.GetExtension().hasPoints);

    // A move without a side must accept a new orientation and still report none.
    vx6axMove sideless;
    sideless.SetOrientation({0, 1, 0});
    EXPECT_FALSE(sideless.GetSideAngle());
}

} // namespace
