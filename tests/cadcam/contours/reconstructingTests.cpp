/*
 * Checks how consecutive elements with small gaps are made to meet exactly. Lines may simply move
 * their ends, but arcs must be fitted to new ones without changing their size or direction
 * noticeably. The tests therefore compare lengths, mostly for arcs that are nearly closed, full or
 * tiny, where a small shift of an end could give quite another circle.
 */
#include <cadcam/contours/reconstructing.h>
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <cmath>
#include <random>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;

TEST(ReconstructContour, JoinsElementsHalfWay)
{
    Contour open;
    open.PushBack(Line({0, 0}, {1, 0}));
    open.PushBack(Line({1.5, 0}, {1.5, 1}));
    open.PushBack(Line({1.5, 1.5}, {0, 0.25}));
    // The inner gaps of 0.5 are closed in the middle although they exceed 0.2. The tolerance
    // decides about the ends of the contour: they are 0.25 apart and stay open here.
    const Contour joined = cadcam::ReconstructContour(open, 0.2);
    EXPECT_TRUE(cadcam::IsEqual(joined, Contour(std::vector<Point>{{0, 0}, {1.25, 0}, {1.5, 1.25}, {0, 0.25}})));

    // A gap equal to the tolerance still counts as closed, so start and end meet at 0.125.
    const Contour closed = cadcam::ReconstructContour(open, 0.25);
    EXPECT_TRUE(cadcam::IsEqual(closed, Contour(std::vector<Point>{{0, 0.125}, {1.25, 0}, {1.5, 1.25}, {0, 0.125}})));

    EXPECT_THAT([] { return cadcam::ReconstructContour(Contour(), 1); }, tests::Raises(cadcam::codes::NoContourEnds));
}

TEST(ReconstructContour, KeepsTheSizeOfCircles)
{
    for (const double sweep : {360.0, 359.99, -359.99, -360.0})
    {
        const Arc circle({0, 0}, 10, 0, sweep);
        Contour contour;
        contour.PushBack(Line({20, 0}, {10.005, 0}));
        contour.PushBack(circle);
        contour.PushBack(Line({10, 0.005}, {10, 20}));

        const Contour joined = cadcam::ReconstructContour(contour, 0.01);
        EXPECT_TRUE(joined.IsValid(0)) << sweep;
        // The circle is at index 2, no longer at 1: an element before it bridges the gap of 0.005,
        // so that the circle itself stays as it was.
        EXPECT_TRUE(cadcam::IsEqual(*joined.GetElements().at(2), circle)) << sweep;
        EXPECT_NEAR(joined.GetLength(), contour.GetLength(), 0.02) << sweep;
    }
}

/// A corner with a radius far below the gap beside it.
TEST(ReconstructContour, MakesNoLargeArcOfATinyOne)
{
    Contour contour;
    contour.PushBack(Line({0, 0}, {0.0016, 10.003}));
    // Goes from (0, 10) to (0.002, 10.002). The lines stop about 0.0034 and 0.0024 away from these
    // points, both more than the radius.
    contour.PushBack(Arc({0.002, 10}, 0.002, 180, -90));
    contour.PushBack(Line({0.0044, 10.0024}, {10, 10}));

    const Contour joined = cadcam::ReconstructContour(contour, 0.01);
    EXPECT_TRUE(joined.IsValid(0));
    // The two lines make up nearly all of the length, so an arc that had grown large would show at
    // once.
    EXPECT_NEAR(joined.GetLength(), 20, 0.02);
}

TEST(ReconstructContour, KeepsArcsThatAreNearlyClosed)
{
    const Arc arc({2, 0}, 1, 180, 354.3); // its ends are 0.1 apart
    Contour contour;
    contour.PushBack(Line({0, 0}, {0.991, 0}));
    contour.PushBack(arc);

    const Contour joined = cadcam::ReconstructContour(contour, 0.01);
    // No bridge this time: the arc's start moves to meet the line, and it must remain the long way
    // round.
    EXPECT_EQ(joined.GetElements().size(), 2);
    EXPECT_NEAR(joined.GetElements().back()->GetLength(), arc.GetLength(), 0.4);

    // An opening far below the gaps at both sides of it.
    const Arc small({0.1, 0}, 0.01, 0, 359.9);
    Contour chain;
    // The arc's ends are 1.7e-5 apart, one above the other. Half way across the gaps, the start
    // sinks and the end rises by 8.7e-6, so the opening turns from upright to level, yet the arc
    // must still go nearly all the way round.
    chain.PushBack(Line({0, 1}, small.GetStartPoint() + Point{1.4e-5, -1.74e-5}));
    chain.PushBack(small);
    chain.PushBack(Line(small.GetEndPoint() + Point{-1.4e-5, 1.74e-5}, {0, -1}));
    EXPECT_NEAR(cadcam::ReconstructContour(chain, 0.01).GetLength(), chain.GetLength(), 0.02);
}

TEST(ReconstructContour, KeepsTheShapeOfChains)
{
    constexpr double Gap = 1e-6;
    std::mt19937_64 random(1);
    const auto get = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    // Moves a point by at most 0.48 gaps, so the contour's ends lie within the tolerance and have
    // to be closed.
    const auto getNear = [&](const Point& point) { return point + Gap / 3 * Point{get(-1, 1), get(-1, 1)}; };
    for (int turn = 0; turn < 1000; ++turn)
    {
        Contour chain;
        Point start{get(-1e3, 1e3), get(-1e3, 1e3)};
        for (int count = 1 + turn % 4; count > 0; --count)
        {
            const double angle = get(0, 360);
            // Clear of 0 and 360 degrees, so that the arcs can be fitted to moved ends and the
            // number of elements stays the same.
            const double sweep = (turn % 2 != 0 ? 1 : -1) * get(5, 355);
            const double radius = std::pow(10, get(-1, 3));
            // Subtracting the start of the same arc around the origin puts the start of this one
            // at the wanted point.
            const Point centre = start - (Arc({0, 0}, radius, angle, 0).GetStartPoint());
            chain.PushBack(Arc(centre, radius, angle, sweep));
            chain.PushBack(Line(getNear(chain.GetEndPoint()), {get(-1e3, 1e3), get(-1e3, 1e3)}));
            start = getNear(chain.GetEndPoint());
        }
        chain.PushBack(Line(start, getNear(chain.GetStartPoint())));

        const Contour joined = cadcam::ReconstructContour(chain, Gap);
        EXPECT_TRUE(joined.IsClosed());
        ASSERT_EQ(joined.GetElements().size(), chain.GetElements().size());
        for (std::size_t index = 0; index < chain.GetElements().size(); ++index)
        {
            const auto& before = *chain.GetElements()[index];
            const auto& after = *joined.GetElements()[index];
            EXPECT_LE(GetLength(before.GetStartPoint() - after.GetStartPoint()), Gap);
            EXPECT_LE(GetLength(before.GetEndPoint() - after.GetEndPoint()), Gap);
            EXPECT_NEAR(before.GetLength(), after.GetLength(), 1e-3); // an arc of 5 degrees bends a good deal more
            const auto* arc = dynamic_cast<const Arc*>(&before);
            // Lines pass; for an arc the cast to a reference throws if it has become something
            // else.
            EXPECT_TRUE(arc == nullptr || arc->IsClockwise() == dynamic_cast<const Arc&>(after).IsClockwise());
        }
    }
}

} // namespace
