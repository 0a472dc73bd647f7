/*
 * Checks that a polyline takes its lines, length and box from its points at the time of asking, so
 * edits through GetPoints show at once. The lines are a view over neighbouring points, whose
 * iterators throw when dereferenced outside it. Closing and appending change the points themselves
 * and treat two that are a rounding error apart as one. The 3D polyline in float is tried beside
 * the 2D one in double.
 */
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/curves/vx3dPolyLine.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <ranges>
#include <vector>

namespace
{

using PolyLine = cadcam::vx2dPolyLine<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;

const PolyLine Sample(std::vector<Point>{{0, 0}, {1, 0}, {3, 0}});

TEST(vx2dPolyLine, ShowsItsLines)
{
    std::vector<Point> ends;
    for (const Line& line : Sample.GetLines())
        ends.push_back(line.GetEndPoint());
    EXPECT_EQ(ends, (std::vector<Point>{{1, 0}, {3, 0}}));

    ends.clear();
    for (const Line& line : Sample.GetLines() | std::views::reverse)
        ends.push_back(line.GetEndPoint());
    EXPECT_EQ(ends, (std::vector<Point>{{3, 0}, {1, 0}}));

    EXPECT_EQ(Sample.GetLines().size(), 2);
    // A line needs two points, so one point gives as few lines as none.
    for (const PolyLine& withoutLines : {PolyLine({{1, 2}}), PolyLine()})
        EXPECT_TRUE(withoutLines.GetLines().empty());
}

TEST(vx2dPolyLine, HasNoLineAtItsEnd)
{
    // The message is compared whole, type names included, which stand in the form MSVC gives them,
    // with struct and class.
    EXPECT_THAT([] { (void)*Sample.GetLinesEnd(); },
                tests::Raises(0,
                              u"cadcam::vxLineContainerConstIteratorConvertor<struct cadcam::vxTPoint2d<double>,"
                              u"class cadcam::vx2dLine<double> >::operator *: Dereference of bad pointer"));
    // Without points the beginning is also the end.
    EXPECT_THAT([] { (void)*cadcam::vx3dPolyLine<float>().GetLinesBegin(); },
                tests::Raises(0,
                              u"cadcam::vxLineContainerConstIteratorConvertor<struct cadcam::vxTPoint3d<float>,"
                              u"class cadcam::vx3dLine<float> >::operator *: Dereference of bad pointer"));
    EXPECT_THROW((void)*PolyLine::LineIterator(), misc::vxException);
    EXPECT_THROW((void)*--Sample.GetLinesBegin(), misc::vxException);
}

TEST(vx2dPolyLine, RunsThroughItsPoints)
{
    PolyLine polyLine = Sample;
    EXPECT_EQ(polyLine.GetLength(), 3);
    polyLine.Reverse();
    EXPECT_EQ(polyLine.GetStartPoint(), (Point{3, 0}));
    EXPECT_EQ(polyLine.GetEndPoint(), (Point{0, 0}));
    EXPECT_EQ(polyLine.GetLength(), 3);

    polyLine.GetPoints().push_back({-1, 7});
    // The points are now (3, 0), (1, 0), (0, 0) and (-1, 7).
    EXPECT_EQ(polyLine.GetBoundingBox(), (cadcam::vx2dBoundingBox<double>{{-1, 0}, {3, 7}}));
}

TEST(vx2dPolyLine, MayBeEmpty)
{
    const PolyLine flat;
    EXPECT_FALSE(flat.IsValid(0));
    EXPECT_EQ(flat.GetLength(), 0);
    EXPECT_FALSE(flat.GetBoundingBox().IsInitialized());
    EXPECT_THAT([&] { (void)flat.GetStartPoint(); }, tests::Raises(cadcam::codes::NoPolyLineEnds));

    const cadcam::vx3dPolyLine<float> spatial;
    EXPECT_FALSE(spatial.IsValid());
    EXPECT_FALSE(spatial.GetBoundingBox().IsInitialized());
    EXPECT_THAT([&] { (void)spatial.GetEndPoint(); }, tests::Raises(cadcam::codes::NoPolyLineEnds));
}

TEST(vx2dPolyLine, ClosesAtItsFirstPoint)
{
    // Close appends the first point unless the last already equals it. In the second case (1e-13,
    // 0) and (0, 1e-13) are dropped first, so no tiny lines remain at the seam. In the third the
    // last point matches, so the near one before it stays.
    const struct
    {
        std::vector<Point> open;
        std::vector<Point> closed;
    } cases[] = {
        {{{0, 0}, {1, 0}, {1, 1}}, {{0, 0}, {1, 0}, {1, 1}, {0, 0}}},
        {{{0, 0}, {1, 0}, {1, 1}, {1e-13, 0}, {0, 1e-13}}, {{0, 0}, {1, 0}, {1, 1}, {0, 0}}}, // nearly there already
        {{{0, 0}, {1, 0}, {1e-13, 0}, {0, 0}}, {{0, 0}, {1, 0}, {1e-13, 0}, {0, 0}}},
        {{{0, 0}, {0, 0}}, {{0, 0}, {0, 0}}},
    };
    for (const auto& [open, closed] : cases)
    {
        PolyLine polyLine(open);
        polyLine.Close();
        EXPECT_EQ(polyLine.GetPoints(), closed);
        EXPECT_TRUE(polyLine.IsClosed());
    }

    // A last point 1e-7 away isn't closed for IsClosed, yet near enough for Close to put the first
    // point in its place, so the count stays 4.
    cadcam::vx3dPolyLine<float> spatial({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1e-7F, 0}});
    EXPECT_FALSE(spatial.IsClosed());
    spatial.Close();
    EXPECT_EQ(spatial.GetPoints().size(), 4);
    EXPECT_TRUE(spatial.IsClosed());
}

TEST(vx2dPolyLine, NeedsTwoPlacesToClose)
{
    // The third list has two points, but too near each other to be two places. The failure leaves
    // the points as they were.
    for (const std::vector<Point>& points : {std::vector<Point>{}, {{1, 2}}, {{0, 0}, {1e-13, 0}}})
    {
        PolyLine polyLine(points);
        EXPECT_THAT([&] { polyLine.Close(); }, tests::Raises(cadcam::codes::CantClosePolyLine));
        EXPECT_EQ(polyLine.GetPoints(), points);
    }
    // Start and end are the same point here, though Close refuses it.
    EXPECT_TRUE(PolyLine({{1, 2}}).IsClosed());
    EXPECT_THAT([] { (void)PolyLine().IsClosed(); }, tests::Raises(cadcam::codes::EmptyContour));
}

TEST(vx2dPolyLine, LosesAPoint)
{
    PolyLine polyLine = Sample;
    // As with std::vector::erase, the iterator returned stands on the point after the removed one.
    const auto next = polyLine.RemovePoint(polyLine.GetPoints().begin() + 1);
    EXPECT_EQ(*next, (Point{3, 0}));
    EXPECT_EQ(polyLine.GetPoints(), (std::vector<Point>{{0, 0}, {3, 0}}));

    EXPECT_THAT([&] { polyLine.RemovePoint(polyLine.GetPoints().end()); },
                tests::Raises(0, u"cadcam::vx2dPolyLine<double>::RemovePoint: End point can't be removed"));
    cadcam::vx3dPolyLine<float> spatial;
    EXPECT_THAT([&] { spatial.RemovePoint(spatial.GetPoints().end()); },
                tests::Raises(0, u"PolyLine::RemovePoint(). Bad Argument."));
}

TEST(vx2dPolyLine, TakesTheEndsOfCurvesOnce)
{
    PolyLine polyLine;
    polyLine.AppendGeometryEnds(Line({0, 0}, {1, 0}));
    polyLine.AppendGeometryEnds(Line({1 + 1e-13, 0}, {2, 0}));
    // Both ends coincide, so this line adds one point. The line before added just its end, as its
    // start was within tolerance of (1, 0).
    polyLine.AppendGeometryEnds(Line({3, 0}, {3, 0}));
    EXPECT_EQ(polyLine.GetPoints(), (std::vector<Point>{{0, 0}, {1, 0}, {2, 0}, {3, 0}}));
}

} // namespace
