/*
 * Checks that RestoreArcs puts arcs of the source contours back in the place of the lines that
 * approximate them. The tests turn contours into lines, restore them, and compare the kinds of
 * elements or, for random contours, points, lengths and distances. They also cover how elements
 * with gaps are joined and which lines must stay lines although a source arc is near.
 */
#include <cadcam/polygons/restorearcs.h>

#include <cadcam/curves/isequal.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/vx2dArc.h>

#include <tests/support/Contours.h>
#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <cmath>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using tests::GetKinds;
using tests::MakeContour;

const Arc Quarter({0, 0}, 10, 0, 90);
// Uses Quarter, which must stay defined above it, as globals of one file are initialised in order.
const Contour Sector = MakeContour(Line({0, 0}, {10, 0}), Quarter, Line({0, 10}, {0, 0}));
const Contour Circle = MakeContour(Arc({0, 0}, 10, 0, 360));

Contour GetReversed(Contour contour)
{
    contour.Reverse();
    return contour;
}

TEST(RestoreArcs, PutsArcsInThePlaceOfTheirLines)
{
    constexpr double Tolerance = 1e-3;
    const auto toLines = [](const Contour& contour) { return Contour(cadcam::PolygonizeGeometry(contour, Tolerance)); };
    // The chord spans one degree of a circle with radius 10, so its middle is 10 * (1 - cos 0.5°)
    // = 3.8e-4 inside the arc, within the tolerance.
    const Point chord[] = {Quarter.GetPointAtAngle(10), Quarter.GetPointAtAngle(11)}; // 4e-4 from the arc

    const struct
    {
        const char* name;
        Contour source;
        Contour lines;
        // The kinds expected in order, or null if the lines must come back unchanged. The same
        // chord stays a line at the start of a contour, "LL", but becomes an arc at its end, "LA".
        // The edge from (10, 0) to (0, 10) has both ends on the arc, but its middle is about 2.9
        // away, so it stays a line.
        const char* restored;
    } cases[] = {
        {"along the arc", Sector, toLines(Sector), "LAL"},
        {"against it, but for the lines at its ends", Sector, toLines(GetReversed(Sector)), "LLALL"},
        {"circle, but for the lines at its start", Circle, toLines(Circle), "LAL"},
        {"one line", Sector, Contour(std::vector<Point>{chord[0], chord[1], {0, 0}}), "LL"},
        {"one line at the end", Sector, Contour(std::vector<Point>{{0, 0}, chord[0], chord[1]}), "LA"},
        {"edge from end to end", Sector, Contour(std::vector<Point>{{0, 0}, {10, 0}, {0, 10}, {0, 0}}), "LLL"},
        {"there and back", Circle, Contour(std::vector<Point>{chord[0], chord[1], chord[0], chord[1]}), "LLA"},
        {"no arcs", MakeContour(Line()), toLines(Circle), nullptr},
        {"no lines", Circle, Contour(), ""},
    };
    for (const auto& c : cases)
    {
        const std::vector<Contour> restored = cadcam::RestoreArcs({c.lines}, {c.source}, Tolerance);
        ASSERT_EQ(restored.size(), 1);
        if (c.restored != nullptr)
            EXPECT_EQ(GetKinds(restored[0]), c.restored) << c.name;
        else
            EXPECT_TRUE(cadcam::IsEqual(restored[0], c.lines)) << c.name;
    }
}

TEST(RestoreArcs, JoinsElements)
{
    // The second line starts at (10, 1), a whole unit from the end of the first and far beyond the
    // tolerance of 0.1, yet the result must run on from (10, 0).
    const Contour gaps = MakeContour(Line({0, 0}, {10, 0}), Line({10, 1}, {5, 5}), Line({5, 5}, {1e-13, 0}));
    const Contour joined(std::vector<Point>{{0, 0}, {10, 0}, {5, 5}, {0, 0}});
    EXPECT_TRUE(cadcam::IsEqual(cadcam::RestoreArcs({gaps}, {}, 0.1).at(0), joined));

    // A polyline as an element of a contour is refused, even with no source to restore from.
    const Contour other = MakeContour(Line({0, 0}, {10, 0}), PolyLine({{10, 0}, {0, 0}}));
    EXPECT_THAT([&] { return cadcam::RestoreArcs({other}, {}, 0.1); }, tests::Raises(0, u"Not implemented"));
}

/// The contour passes some of the points, all in their order, and its first and last ones.
bool PassesInOrder(const Contour& contour, const std::vector<Point>& points)
{
    if (contour.GetStartPoint() != points.front() || contour.GetEndPoint() != points.back())
        return false;
    auto next = points.begin();
    for (const auto& curve : contour.GetElements())
    {
        // The search goes on from the last match and never back, so points may be skipped but not
        // visited out of order. A curve that starts where the previous one ended matches the same
        // point again. Once a point isn't found, next stays at the end and the result is false.
        next = std::find(next, points.end(), curve->GetStartPoint());
        next = std::find(next, points.end(), curve->GetEndPoint());
    }
    return next != points.end();
}

TEST(RestoreArcs, StaysNearTheLines)
{
    int arcCount = 0;
    for (const double scale : {1e-6, 1.0, 1e5})
    {
        tests::PlaneCurves curves(1, scale);
        // Grows with the size of the curves, so that each scale poses the same task.
        const double tolerance = 1e-4 * scale;
        for (int turn = 0; turn < 300; ++turn)
        {
            const std::vector<Contour> sources = {curves.MakeContour(4), curves.MakeContour(2)};
            const std::vector<PolyLine> lines = cadcam::PolygonizeContours(sources, tolerance);
            const std::vector<Contour> restored =
                cadcam::RestoreArcs(cadcam::PolyLinesToContours(lines), sources, tolerance);
            ASSERT_EQ(restored.size(), 2);
            for (std::size_t index = 0; index < 2; ++index)
            {
                const Contour& contour = restored[index];
                EXPECT_TRUE(contour.IsValid(0));
                EXPECT_TRUE(PassesInOrder(contour, lines[index].GetPoints()));
                // An arc is never shorter than the chords between its ends, so restoring can only
                // add length; the factor allows for rounding.
                EXPECT_GE(contour.GetLength(), lines[index].GetLength() * (1 - 1e-12));
                EXPECT_LE(contour.GetLength(), sources[index].GetLength() + tolerance);
                for (const auto& curve : contour.GetElements())
                {
                    // An arc over a single chord is farthest from it in the middle, so this point
                    // shows the largest deviation.
                    const Point middle = cadcam::vxGeometryEvaluator::GetPointFromParameter(*curve, 0.5);
                    const auto nearest = cadcam::vxMinSquaredDistance::Calculate(middle, lines[index]);
                    EXPECT_LE(std::sqrt(nearest.squaredDistance), 1.01 * tolerance);
                    arcCount += cadcam::vxGeometryUtils::IsArc(*curve) ? 1 : 0;
                }
            }
        }
    }
    // Asks for more than one arc per contour on average, over 3 scales, 300 turns and 2 contours.
    // Without it the test would also pass if all lines came back unchanged.
    EXPECT_GT(arcCount, 3 * 300 * 2);
}

} // namespace
