/*
 * Checks that nested contours are unrolled into one list of elements in running order, independent
 * of the source. A lone curve or point becomes a contour of its own, and polylines turn into
 * lines.
 */
#include <cadcam/curves/making/flattening.h>

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dPoint.h>

#include <gtest/gtest.h>

#include <vector>

namespace
{

using cadcam::vx2dContourUtils::FlattenContour;
using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Point = cadcam::vxTPoint2d<double>;

TEST(FlattenContour, PutsNestedCurvesInTheirPlace)
{
    Contour inner;
    // Four points give three lines, ending at x = 2, 3 and 4, while the one-point polyline after
    // it adds no element.
    inner.PushBack(PolyLine({{1, 0}, {2, 0}, {3, 0}, {4, 0}}));
    inner.PushBack(PolyLine({{4, 0}}));
    Contour outer;
    outer.PushBack(Line({0, 0}, {1, 0}));
    outer.PushBack(inner);
    outer.PushBack(Arc({4, 1}, 1, 270, 90));

    const Contour flat = FlattenContour(outer);
    std::vector<Point> ends;
    for (const auto& element : flat.GetElements())
        ends.push_back(element->GetEndPoint());
    EXPECT_EQ(ends, (std::vector<Point>{{1, 0}, {2, 0}, {3, 0}, {4, 0}, {5, 1}}));

    // If the first line were still shared, turning it round would make outer start at {1, 0}.
    flat.GetElements().front()->Reverse();
    EXPECT_EQ(outer.GetStartPoint(), (Point{0, 0})); // shares nothing
}

TEST(FlattenContour, TakesASingleCurve)
{
    Arc arc({0, 0}, 1, 0, 90);
    // Reversed, the arc starts at {0, 1}, so a lost direction would show.
    arc.Reverse();
    const Contour flat = FlattenContour(arc);
    ASSERT_EQ(flat.GetElements().size(), 1);
    EXPECT_EQ(flat.GetStartPoint(), arc.GetStartPoint());
    EXPECT_EQ(FlattenContour(cadcam::vx2dPoint<double>(1, 2)).GetStartPoint(), (Point{1, 2}));
    EXPECT_TRUE(FlattenContour(Contour()).GetElements().empty());
}

TEST(ToContour, MakesLinesOnly)
{
    EXPECT_TRUE(cadcam::ToContour(PolyLine()).GetElements().empty());
    EXPECT_TRUE(cadcam::ToContour(PolyLine(std::vector<Point>{{1, 2}})).GetElements().empty());
    // The repeated point still counts and gives a line without length.
    EXPECT_EQ(cadcam::ToContour(PolyLine({{1, 2}, {1, 2}, {3, 4}})).GetElements().size(), 2);
}

} // namespace
