/*
 * Checks two operations on the points of a polyline: moving the start of a closed one to another
 * of its points, and dropping points that follow too closely.
 */
#include <cadcam/curves/making/polylinepoints.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Points = std::vector<Point>;

TEST(SetBegin, TurnsTheLoop)
{
    const Points loop = {{0, 0}, {1, 0}, {1, 1}, {0, 0}};
    // The repeated closing point moves along: from index 1 the loop runs {1, 0}, {1, 1}, {0, 0}
    // and closes with {1, 0}. Index 3 is the closing point itself and changes nothing.
    const Points expected[] = {loop, {{1, 0}, {1, 1}, {0, 0}, {1, 0}}, {{1, 1}, {0, 0}, {1, 0}, {1, 1}}, loop};
    for (std::size_t index = 0; index < loop.size(); ++index)
    {
        PolyLine polyLine(loop);
        cadcam::SetBegin(polyLine, index);
        EXPECT_EQ(polyLine.GetPoints(), expected[index]);
    }
}

TEST(SetBegin, NeedsALoopAndOneOfItsPoints)
{
    const auto set = [](const Points& points, std::size_t index)
    {
        PolyLine polyLine(points);
        cadcam::SetBegin(polyLine, index);
    };
    EXPECT_THAT([&] { set({}, 0); }, tests::Raises(cadcam::codes::EmptyContour));
    // An open polyline is refused even for index 0, where nothing would have to move.
    EXPECT_THAT([&] { set({{0, 0}, {1, 0}}, 0); },
                tests::Raises(0, u"cadcam::vx2dPolyLine<double>::SetBegin: Can't cycle begin point on open polyline."));
    // The index is one past the last point.
    EXPECT_THAT([&] { set({{0, 0}, {1, 0}, {0, 0}}, 3); },
                tests::Raises(0, u"cadcam::vx2dPolyLine<double>::SetBegin: Invalid input iterator"));
}

TEST(ThinPolyline, KeepsDistancesAndTheLastPoint)
{
    const struct
    {
        Points points;
        Points thinned;
    } cases[] = {
        {{{0, 0}, {0.1, 0}, {1, 0}, {1.05, 0}, {2, 0}}, {{0, 0}, {1, 0}, {2, 0}}},
        {{{0, 0}, {1, 0}, {1.1, 0}}, {{0, 0}, {1.1, 0}}},
        {{{0, 0}, {0.1, 0}}, {{0, 0}, {0.1, 0}}},
        {{{0, 0}, {0.1, 0}, {0.2, 0}}, {{0, 0}, {0.2, 0}}},
        {{{0, 0}, {0.1, 0}, {0, 0}}, {{0, 0}}},
        {{{0, 0}, {0.5, 0}, {1, 0}}, {{0, 0}, {0.5, 0}, {1, 0}}},
        {{}, {}},
    };
    // Points nearer than 0.5 to the last one kept are dropped, while a distance of exactly 0.5 is
    // enough. The final point has to stay, so {1.1, 0} replaces {1, 0}; if it falls on the first
    // point, one point remains.
    for (const auto& [points, thinned] : cases)
        EXPECT_EQ(cadcam::ThinPolyline(PolyLine(points), 0.5).GetPoints(), thinned);
}

} // namespace
