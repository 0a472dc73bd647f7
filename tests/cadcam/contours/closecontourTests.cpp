/*
 * Checks how a contour's end is brought to its start. Tiny gaps are closed by moving ends, wider
 * ones by another line. Arcs must keep their size and direction meanwhile, and a contour that
 * can't be closed must raise an error.
 */
#include <cadcam/contours/closecontour.h>
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Points = std::vector<Point>;

// With a gap of 1e-9 both ends move to the middle, 0.5e-9; with one of 0.01 they stay, and a line
// back to the start is added. A line as short as the noise shrinks to a point.
TEST(CloseContour, JoinsEndsOrBridgesThem)
{
    const struct
    {
        const char* name;
        Points points;
        Points closed;
    } cases[] = {
        {"closed", {{0, 0}, {1, 0}, {1, 1}, {0, 0}}, {{0, 0}, {1, 0}, {1, 1}, {0, 0}}},
        {"noise", {{0, 0}, {1, 0}, {1, 1}, {0, 1e-9}}, {{0, 0.5e-9}, {1, 0}, {1, 1}, {0, 0.5e-9}}},
        {"gap", {{0, 0}, {1, 0}, {1, 1}, {0, 0.01}}, {{0, 0}, {1, 0}, {1, 1}, {0, 0.01}, {0, 0}}},
        {"short line", {{0, 0}, {0, 1e-9}}, {{0, 0.5e-9}, {0, 0.5e-9}}},
    };
    for (const auto& c : cases)
    {
        Contour contour(c.points);
        cadcam::CloseContour(contour);
        EXPECT_TRUE(cadcam::IsEqual(contour, Contour(c.closed))) << c.name;
    }
}

TEST(CloseContour, KeepsArcsInShape)
{
    // At radius 10, 1e-6 degrees leave a gap of about 1.7e-7. The sweep must become exactly a full
    // turn with its old sign.
    for (const double sweep : {360 - 1e-6, 360 - 1e-9, 1e-6 - 360, 1e-9 - 360})
    {
        Contour contour;
        contour.PushBack(Arc({100, 0}, 10, 90, sweep));
        cadcam::CloseContour(contour);
        ASSERT_EQ(contour.GetElements().size(), 1);
        EXPECT_TRUE(contour.IsClosed());
        const auto& circle = dynamic_cast<const Arc&>(*contour.GetElements()[0]);
        EXPECT_EQ(circle.GetSweepAngle(), sweep > 0 ? 360 : -360);
        EXPECT_LT(GetLength(circle.GetStartPoint() - Point{100, 10}), 1e-6);
    }

    Contour halves;
    halves.PushBack(Arc({0, 0}, 1, 0, 180));
    halves.PushBack(Arc({0, 0}, 1, 180, 180 - 1e-6));
    cadcam::CloseContour(halves);
    EXPECT_TRUE(halves.IsClosed());
    // The length of a full unit circle: neither half may turn into another arc on the way.
    EXPECT_NEAR(halves.GetLength(), 6.283185307, 1e-7);

    // A circle through its start, its far side and another end would be a wrong one.
    Contour withCircle;
    withCircle.PushBack(Line({0, 0}, {0, 5}));
    withCircle.PushBack(Line({0, 5}, {0, 5e-7}));
    withCircle.PushBack(Arc({-1, 5e-7}, 1, 0, 360));
    cadcam::CloseContour(withCircle);
    EXPECT_TRUE(withCircle.IsClosed());
    // Two lines of about 5 and the whole circle, which must not be lost or grow although the gap
    // at its end is 5e-7.
    EXPECT_NEAR(withCircle.GetLength(), 10 + 6.283185307, 2e-6);

    // The last arc is no longer than the gap, and its middle lies behind where it has to end.
    Contour withTinyArc;
    withTinyArc.PushBack(Line({0, 0}, {1, 0}));
    withTinyArc.PushBack(Line({1, 0}, {0, 6e-7}));
    // Runs from (0, 6e-7) to (2e-7, 6e-7), about 3.1e-7 long, and ends 6.3e-7 away from the
    // contour's start.
    withTinyArc.PushBack(Arc({1e-7, 6e-7}, 1e-7, 180, 180));
    cadcam::CloseContour(withTinyArc);
    EXPECT_TRUE(withTinyArc.IsClosed());
}

TEST(CloseContour, LeavesWhatItCannotClose)
{
    Contour contour;
    EXPECT_THAT([&] { cadcam::CloseContour(contour); }, tests::Raises(cadcam::codes::NoContourEnds));

    contour.PushBack(Line({0, 0}, {1, 0}));
    contour.PushBack(PolyLine({{1, 0}, {0, 1e-9}}));
    // Kept to show that the failed call leaves the contour as it was, with neither end moved.
    const Contour before = contour;
    EXPECT_THAT([&] { cadcam::CloseContour(contour); }, tests::Raises(0, u"Not implemented"));
    EXPECT_TRUE(cadcam::IsEqual(contour, before));
}

} // namespace
