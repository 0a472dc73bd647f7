#include <cadcam/curves/isequal.h>
#include <cadcam/offset/polygonizebylength.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <vector>

namespace
{

using cadcam::vx2dContourOffsetterImpl::PolygonizeByLength;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Points = std::vector<cadcam::vxTPoint2d<double>>;

TEST(PolygonizeByLength, LeavesOutPointsThatAreTooClose)
{
    const struct
    {
        const char* name;
        Points points;
        Points left;
    } cases[] = {
        {"no longer than the length", {{0, 0}, {0.5, 0}, {1, 0}}, {{0, 0}, {0.5, 0}, {1, 0}}},
        {"every other point", {{0, 0}, {0.8, 0}, {1.6, 0}, {2.4, 0}, {3.2, 0}}, {{0, 0}, {1.6, 0}, {3.2, 0}}},
        {"the end comes too soon", {{0, 0}, {0.8, 0}, {1.6, 0}, {2.4, 0}}, {{0, 0}, {2.4, 0}}},
        {"hardly away from its start", {{0, 0}, {0.8, 0}, {0.8, 0.5}, {0, 0}}, {}},
    };
    for (const auto& [name, points, left] : cases)
        EXPECT_TRUE(cadcam::IsEqual(PolygonizeByLength(Contour(points), 1), Contour(left))) << name;
}

TEST(PolygonizeByLength, RefusesOtherContours)
{
    const struct
    {
        Contour contour;
        misc::vxstring message;
    } cases[] = {
        {Contour(), u"Contour must not be empty."},
        {tests::MakeContour(Line({0, 0}, {0.8, 0}), Line({0.9, 0}, {1.5, 0})), u"Contour must be continuous."},
        {tests::MakeContour(Line({0, 0}, {0.8, 0}), Line({0.8, 0}, {2, 0})),
         u"Geometry must be shorter than threshold"},
    };
    for (const auto& [contour, message] : cases)
        EXPECT_THAT([&contour = contour] { (void)PolygonizeByLength(contour, 1); },
                    tests::Raises(0, u"cadcam::vx2dContourOffsetterImpl::PolygonizeByLength: " + message));
}

} // namespace
