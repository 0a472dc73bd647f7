/*
 * Checks the location of points against a boundary made of lines and arcs, and the count of
 * crossings by a ray to the right on which it can be based. MakeSlot supplies a boundary whose
 * distance from a point has a simple formula, so that a grid of points can be judged
 * independently. The curves are passed as a list and as a tree of bounding boxes, and both must
 * agree.
 */
#include <cadcam/curves/meeting/rayintersections.h>

#include <cadcam/curves/vx2dArc.h>

#include <tests/support/Exceptions.h>

#include <boost/make_shared.hpp>
#include <boost/shared_ptr.hpp>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <tuple>

namespace
{

using cadcam::PointLocation;
using enum cadcam::PointLocation;
using Arc = cadcam::vx2dArc<double>;
using Geometry = cadcam::vx2dGeometry<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using Curves = std::vector<boost::shared_ptr<Geometry>>;
using Tree = cadcam::vxBoundingBoxesTree<Geometry, boost::shared_ptr>;

/// Two half circles of radius 1 about (-2, 0) and (2, 0), joined by level lines.
Curves MakeSlot()
{
    // Each half circle is cut at (3, 0) or (-3, 0), its extremum in x, because counting needs arcs
    // with their extrema at the ends. The curves needn't follow one another in order or direction.
    return {boost::make_shared<Line>(Point{-2, -1}, Point{2, -1}),
            boost::make_shared<Line>(Point{2, 1}, Point{-2, 1}),
            boost::make_shared<Arc>(Point{2, 0}, 1, 0, 90),
            boost::make_shared<Arc>(Point{2, 0}, 1, 0, -90),
            boost::make_shared<Arc>(Point{-2, 0}, 1, 90, 90),
            boost::make_shared<Arc>(Point{-2, 0}, 1, 270, -90)};
}

TEST(GetPointLocation, TakesABoundaryWithArcs)
{
    constexpr double Tolerance = 1e-9;
    const Curves slot = MakeSlot();
    const Tree tree(slot);
    for (int column = -32; column <= 32; ++column)
        for (int row = -12; row <= 12; ++row)
        {
            const Point point{column / 10.0, row / 10.0};
            // The slot is all that lies within 1 of the line from (-2, 0) to (2, 0). For (2.6,
            // 0.8) this gives hypot(0.6, 0.8) - 1, which is 0 apart from rounding, so the point is
            // on the boundary.
            const double distance = std::hypot(std::max(std::abs(point.x) - 2, 0.0), point.y) - 1;
            const PointLocation expected = std::abs(distance) <= Tolerance ? OnBoundary
                                           : distance < 0                  ? Inside
                                                                           : Outside;
            EXPECT_EQ(GetPointLocation(point, slot, Tolerance), expected) << testing::PrintToString(point);
            EXPECT_EQ(GetPointLocation(point, tree, Tolerance), expected) << testing::PrintToString(point);
        }
}

TEST(GetPointLocation, NeedsArcsThatAreCutAtTheirExtrema)
{
    const std::string operation = "`anonymous-namespace'::CountRightRayIntersectionCalculate: ";
    // One arc for the whole circle has extrema at 90, 180 and 270 degrees, away from its ends.
    const Curves circle = {boost::make_shared<Arc>(Point{0, 0}, 1, 0, 360)};
    EXPECT_THAT([&] { std::ignore = GetPointLocation({0, 0}, circle, 0.0); },
                tests::Raises(0,
                              misc::vxstring(operation + "Bad input geomteries. Extremum points of every geometry "
                                                         "must be in the endpoints.")));
    // The list holds a single null pointer.
    EXPECT_THAT([&] { std::ignore = GetPointLocation({0, 0}, Curves(1), 0.0); },
                tests::Raises(0, "Accessing VX_NULL pointer"));
}

TEST(CountRightRayIntersections, CountsCurvesAndNotTheirParts)
{
    const Tree slot(MakeSlot());
    const struct
    {
        Point point;
        std::uint64_t crossings;
        // Counts each curve that the point lies on: two quarter arcs meet at (-3, 0), so it is hit
        // twice. The ray from there passes (3, 0), where two arcs meet as well, yet only one
        // crossing is expected.
        std::uint64_t boundaryHits;
    } cases[] = {{{-5, 0.5}, 2, 0}, {{0, 0.5}, 1, 0}, {{-3, 0}, 1, 2}, {{0, 1}, 1, 1}, {{5, 0}, 0, 0}};
    for (const auto& [point, crossings, boundaryHits] : cases)
    {
        const auto checker = CountRightRayIntersections(point, slot, 1e-9);
        EXPECT_EQ(checker.GetCrossings(), crossings) << testing::PrintToString(point);
        EXPECT_EQ(checker.GetBoundaryHits(), boundaryHits) << testing::PrintToString(point);
    }
    // A tree without curves is valid input and has nothing to cross.
    EXPECT_EQ(CountRightRayIntersections({0, 0}, Tree(), 1e-9).GetCrossings(), 0U);
}

} // namespace
