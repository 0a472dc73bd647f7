/*
 * Checks conversions of polylines and contours into other forms, how lines and arcs are told
 * apart, and the scaling of points. The copies are tested by reversing them and looking at the
 * contour they came from.
 */
#include <cadcam/curves/conversions.h>
#include <cadcam/curves/vxGeometryUtils.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Points = std::vector<Point>;

TEST(ToContour, MakesLinesOnly)
{
    EXPECT_TRUE(cadcam::ToContour(PolyLine()).GetElements().empty());
    EXPECT_TRUE(cadcam::ToContour(PolyLine(Points{{1, 2}})).GetElements().empty());
    // The repeated point still yields a line, one without length, so three points give two
    // elements.
    EXPECT_EQ(cadcam::ToContour(PolyLine({{1, 2}, {1, 2}, {3, 4}})).GetElements().size(), 2);
}

TEST(GetElementCopies, LeavesTheContourToItself)
{
    const std::vector<Contour> contours = {
        Contour(Points{{0, 0}, {1, 0}, {2, 0}}), Contour(), Contour(Points{{3, 0}, {4, 0}})};
    const auto copies = cadcam::GetElementCopies(contours[0]);
    const auto shared = cadcam::GetSharedElementCopies(contours);
    ASSERT_EQ(copies.size(), 2);
    ASSERT_EQ(cadcam::GetSharedElementCopies(contours[0]).size(), 2);
    ASSERT_EQ(shared.size(), 3);
    copies[1]->Reverse();
    shared[1]->Reverse();
    EXPECT_EQ(copies[1]->GetStartPoint(), (Point{2, 0}));
    // The empty contour adds nothing, so index 2 is the first line of the third contour, untouched
    // by the reversal at index 1.
    EXPECT_EQ(shared[2]->GetStartPoint(), (Point{3, 0}));
    EXPECT_EQ(contours[0].GetElements()[1]->GetStartPoint(), (Point{1, 0}));
}

TEST(vxGeometryUtils, TellsArcsFromLines)
{
    using namespace cadcam::vxGeometryUtils;
    const Line line;
    const cadcam::vx2dArc<double> arc;
    Contour contour;
    contour.PushBack(line);
    contour.PushBack(arc);
    EXPECT_TRUE(IsLine(line) && IsArc(arc));
    // A contour is neither kind, even though it holds one of each.
    EXPECT_FALSE(IsLine(arc) || IsArc(line) || IsLine(contour) || IsArc(contour));
}

TEST(vx2dPoint, IsScaled)
{
    const cadcam::vx2dPoint<double> point(3, 4);
    EXPECT_EQ((point / 2).GetPoint(), (Point{1.5, 2}));
    // The vector has length 5, hence (3 / 5, 4 / 5). The zero vector has no direction and raises
    // an error instead.
    EXPECT_EQ(GetUnitVector(point).GetPoint(), (Point{0.6, 0.8}));
    EXPECT_THAT([] { return GetUnitVector(cadcam::vx2dPoint<double>()); }, tests::Raises(cadcam::codes::NullVector));
}

} // namespace
