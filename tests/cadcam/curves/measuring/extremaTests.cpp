/*
 * Checks the question whether a curve, or a list of curves, stays within the box spanned by its
 * end points.
 */
#include <cadcam/curves/measuring/extrema.h>

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPolyLine.h>

#include <boost/shared_ptr.hpp>
#include <gtest/gtest.h>

#include <vector>

namespace
{

using namespace cadcam::vxGeometryUtils;

using Arc = cadcam::vx2dArc<double>;
using Line = cadcam::vx2dLine<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Geometry = cadcam::vx2dGeometry<double>;

TEST(vxGeometryUtils, FindsCurvesThatReachBeyondTheirEnds)
{
    EXPECT_TRUE(AreExtremaAtEndPoints(Line({3, 1}, {0, 2})));
    EXPECT_TRUE(AreExtremaAtEndPoints(Line()));
    EXPECT_TRUE(AreExtremaAtEndPoints(Arc({0, 0}, 1, 0, 90)));
    // The half circle rises to {0, 1}, while both ends lie at y = 0.
    EXPECT_FALSE(AreExtremaAtEndPoints(Arc({0, 0}, 1, 0, 180)));

    // The tolerance is a fraction of the coordinates.
    EXPECT_TRUE(AreExtremaAtEndPoints(PolyLine({{0, 0}, {1e6 + 5e-7, 0}, {1e6, 0}})));
    // The overshoot is 2e-12 of the coordinate and counts; the 5e-13 above is ignored.
    EXPECT_FALSE(AreExtremaAtEndPoints(PolyLine({{0, 0}, {1e6 + 2e-6, 0}, {1e6, 0}})));
}

TEST(vxGeometryUtils, AsksListsOfAnyPointers)
{
    std::vector<boost::shared_ptr<Geometry>> curves;
    // An empty list has no curve that reaches beyond its ends; later, the half circle alone turns
    // the answer.
    EXPECT_TRUE(AreExtremaAtEndPoints(curves));
    curves.emplace_back(new Line({0, 0}, {1, 1}));
    EXPECT_TRUE(AreExtremaAtEndPoints(curves));
    curves.emplace_back(new Arc({0, 0}, 1, 0, 180));
    EXPECT_FALSE(AreExtremaAtEndPoints(curves));

    const std::vector<misc::vxAutoPointer<Geometry>> missing(1);
    // An entry without a curve must raise an exception, not pass as harmless.
    EXPECT_THROW((void)AreExtremaAtEndPoints(missing), misc::vxException);
}

} // namespace
