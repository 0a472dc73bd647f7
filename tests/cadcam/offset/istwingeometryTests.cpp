#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPoint.h>
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/offset/istwingeometry.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using cadcam::IsTwinGeometry;
using Arc = cadcam::vx2dArc<double>;
using Line = cadcam::vx2dLine<double>;

TEST(TwinGeometry, IsTheSameCurveTheSameWay)
{
    const Line line({1000, 0}, {1000, 1});
    const Arc arc({0, 0}, 1, 0, 90);
    Arc reversedArc = arc;
    reversedArc.Reverse();
    const cadcam::vx2dPoint<double> point(1, 2);
    const cadcam::vx2dContour<double> empty;
    const struct
    {
        const char* name;
        const cadcam::vx2dGeometry<double>& a;
        const cadcam::vx2dGeometry<double>& b;
        bool areTwins;
    } cases[] = {
        {"rounding", line, Line({1000, 1e-10}, {1000, 1}), true},
        {"more than rounding", line, Line({1000, 1e-8}, {1000, 1}), false},
        {"line and its way back", line, Line({1000, 1}, {1000, 0}), false},
        {"arcs", arc, Arc({0, 0}, 1 + 1e-14, 0, 90), true},
        {"arc and its way back", arc, reversedArc, false},
        {"arcs that bend differently", arc, Arc({1, 1}, {1, 0}, {0, 1}, true), false},
        {"half circles either way", Arc({0, 0}, 1, 0, 180), Arc({0, 0}, 1, 0, -180), false},
        {"arc and chord", arc, Line({1, 0}, {0, 1}), false},
        {"points", point, point, false},
        {"contours", tests::MakeContour(line, arc), tests::MakeContour(line, arc), true},
        {"contours in another order", tests::MakeContour(line, arc), tests::MakeContour(arc, line), false},
        {"longer contour", tests::MakeContour(line, arc), tests::MakeContour(line), false},
        {"empty contours", empty, empty, true},
    };
    for (const auto& [name, a, b, areTwins] : cases)
    {
        EXPECT_EQ(IsTwinGeometry(a, b), areTwins) << name;
        EXPECT_EQ(IsTwinGeometry(b, a), areTwins) << name;
    }
    EXPECT_THAT([&] { (void)IsTwinGeometry(line, cadcam::vx2dPolyLine<double>()); },
                tests::Raises(0, u"Not implemented"));
}

} // namespace
