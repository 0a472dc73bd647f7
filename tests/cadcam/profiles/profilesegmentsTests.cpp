/*
 * Runs the single steps that tidy a contour: points become corners, elements are turned to follow
 * one another, what continues in a line is merged, and gaps are judged. Tables give small contours
 * with the result expected for each, and the row's name is printed on failure. Merging is also
 * tried on a finely sampled circle and on random chains, where the result is measured against the
 * input instead of being written out.
 */
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/vx2dPoint.h>
#include <cadcam/errors/codes.h>
#include <cadcam/profiles/profilesegments.h>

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
using Vertex = cadcam::vx2dPoint<double>;
namespace normalization = cadcam::vxRevolvedProfileNormalization;
using tests::MakeContour;

constexpr double Tolerance = 0.001;

// Joins each point to the next with a line. A closed contour needs its first point again at the
// end.
Contour MakeLines(const std::vector<Point>& points)
{
    return Contour(points);
}

// A point pulls its neighbours together with lines: (0, 0) before a line that starts at (1, 0)
// yields a line between the two. Where the neighbours already meet at the point, nothing of zero
// length may be left, and a point without neighbours leaves an empty contour. Without a point,
// gaps stay: in "none" the first line ends at (5, 0), the second starts at (1, 0), and no bridge
// appears.
TEST(RemovePoints, MakesCorners)
{
    const Line line({1, 0}, {5, 0});
    const struct
    {
        const char* name;
        Contour contour;
        Contour expected;
    } cases[] = {
        {"between lines",
         MakeContour(Vertex(0, 0), line, Vertex(6, 0), Line({6, 1}, {6, 5})),
         MakeLines({{0, 0}, {1, 0}, {5, 0}, {6, 0}, {6, 1}, {6, 5}})},
        {"two in a row", MakeContour(Vertex(0, 0), Vertex(1, 0)), MakeLines({{0, 0}, {1, 0}})},
        {"where lines join",
         MakeContour(Line({1, 0}, {5, 0}), Vertex(5, 0), Line({5, 0}, {5, 5})),
         MakeLines({{1, 0}, {5, 0}, {5, 5}})},
        {"nothing else", MakeContour(Vertex(0, 0)), {}},
        {"none", MakeContour(line, line), MakeContour(line, line)},
        {"in a contour inside",
         MakeContour(Vertex(0, 0), MakeContour(line, Vertex(6, 0)), Arc({8, 0}, 1, 180, 90)),
         MakeContour(
             Line({0, 0}, {1, 0}), MakeLines({{1, 0}, {5, 0}, {6, 0}}), Line({6, 0}, {7, 0}), Arc({8, 0}, 1, 180, 90))},
        {"alone in a contour inside",
         MakeContour(line, MakeContour(Vertex(6, 0))),
         MakeLines({{1, 0}, {5, 0}, {6, 0}})},
    };
    for (const auto& c : cases)
        EXPECT_TRUE(cadcam::IsEqual(normalization::RemovePoints(c.contour), c.expected)) << c.name;
}

// The first element sets the direction and is not turned itself, even if that would join it to the
// next. After (0, 0) to (5, 0), a line from (5, 10) to (5, 0) touches with its end, so it is
// reversed; the one at (7, 7) touches with neither end and stays. A contour inside is turned as a
// whole, which also swaps the order of its elements.
TEST(AlignSegments, ReversesWhatJoinsWithItsEnd)
{
    const Line first({0, 0}, {5, 0});
    const Line second({5, 0}, {5, 10});
    const Line reversed({5, 10}, {5, 0});
    const Line apart({7, 7}, {8, 8});
    const struct
    {
        const char* name;
        Contour contour;
        Contour expected;
    } cases[] = {
        {"second", MakeContour(first, reversed, apart), MakeContour(first, second, apart)},
        {"not the first", MakeContour(reversed, Line({5, 10}, {7, 7})), MakeContour(reversed, Line({5, 10}, {7, 7}))},
        {"contour inside",
         MakeContour(first, MakeContour(Line({7, 7}, {5, 10}), reversed), apart),
         MakeContour(first, MakeContour(second, Line({5, 10}, {7, 7})), apart)},
        {"in a contour inside",
         MakeContour(first, MakeContour(second, Line({7, 7}, {5, 10}))),
         MakeContour(first, MakeContour(second, Line({5, 10}, {7, 7})))},
    };
    for (const auto& c : cases)
    {
        const Contour before = c.contour;
        EXPECT_TRUE(cadcam::IsEqual(normalization::AlignSegments(c.contour, Tolerance), c.expected)) << c.name;
        // Turned elements must belong to the result, so the caller's contour is compared as well.
        EXPECT_TRUE(cadcam::IsEqual(c.contour, before)) << c.name;
    }
}

// Lines merge if they go on in the same direction, and a step of 0.0001 between them is swallowed.
// The way back from 5 to 2 lies on the same line but must stay, or the contour would no longer
// reach 5. Beside an arc, it is the line that gives way: its end moves from (5, 0.0005) to (5, 0).
// At (5, -0.002) the gap exceeds the tolerance, so a bridge is added instead.
TEST(MergeSegments, MergesWhatContinues)
{
    const Arc arc({5, 5}, 5, 270, 90); // from (5, 0) to (10, 5)
    // About 0.0087 long, yet it leaves its chord by only about 1e-8. It is thus too long to be
    // dropped but too flat to be told from a line.
    const Arc flat({5, 1000}, 1000, 270, 0.0005);
    // Taken from the arc, so that the expected corners carry the same rounding as the input.
    const Point flatEnd = flat.GetEndPoint();
    const struct
    {
        const char* name;
        Contour contour;
        Contour expected;
    } cases[] = {
        {"empty", {}, {}},
        {"one line", MakeLines({{0, 0}, {5, 0}, {8, 0}}), MakeLines({{0, 0}, {8, 0}})},
        {"short line between", MakeLines({{0, 0}, {5, 0}, {5, 0.0001}, {8, 0}}), MakeLines({{0, 0}, {8, 0}})},
        {"corner", MakeLines({{0, 0}, {5, 0}, {5, 3}}), MakeLines({{0, 0}, {5, 0}, {5, 3}})},
        {"way back", MakeLines({{0, 0}, {5, 0}, {2, 0}}), MakeLines({{0, 0}, {5, 0}, {2, 0}})},
        {"polyline and contour inside",
         MakeContour(PolyLine({{0, 0}, {5, 0}}), MakeLines({{5, 0}, {8, 0}, {8, 3}})),
         MakeLines({{0, 0}, {8, 0}, {8, 3}})},
        {"contour inside that ends with a line", MakeContour(MakeLines({{0, 0}, {5, 0}})), MakeLines({{0, 0}, {5, 0}})},
        {"point", MakeContour(Line({0, 0}, {5, 0}), Vertex(5, 3)), MakeLines({{0, 0}, {5, 0}, {5, 3}})},
        {"line moves to an arc", MakeContour(Line({0, 0}, {5, 0.0005}), arc), MakeContour(Line({0, 0}, {5, 0}), arc)},
        {"bridge to an arc",
         MakeContour(Line({0, 0}, {5, -0.002}), arc),
         MakeContour(Line({0, 0}, {5, -0.002}), Line({5, -0.002}, {5, 0}), arc)},
        {"flat arc", MakeContour(flat), MakeLines({{5, 0}, flatEnd})},
        {"flat arc after a round one",
         MakeContour(Arc({0, 5}, 5, 0, -90), Arc({0, 1e9}, 1e9, 270, 1e-6), Line({10, 0}, {10, -5})),
         MakeContour(Arc({0, 5}, 5, 0, -90),
                     Line({0, 0}, Arc({0, 1e9}, 1e9, 270, 1e-6).GetEndPoint()),
                     Line({10, 0}, {10, -5}))},
        {"flat arc at a corner",
         MakeContour(Line({5, -5}, {5, 0}), flat, Line(flatEnd, {9, -9})),
         MakeLines({{5, -5}, {5, 0}, flatEnd, {9, -9}})},
        {"tiny arc at a corner",
         MakeContour(Line({0, 0}, {5, 0}),
                     Arc({5, 0.0005}, 0.0005, 270, 90), // rounds it off
                     Line({5.0005, 0.0005}, {5.0005, 9})),
         MakeLines({{0, 0}, {5.0005, 0.0005}, {5.0005, 9}})},
        {"nearly closed",
         MakeLines({{0, 0}, {5, 0}, {5, 5}, {0, 0.0005}}),
         MakeLines({{0, 0}, {5, 0}, {5, 5}, {0, 0}})},
        {"closed at an arc after a short line",
         MakeContour(Line({4.9995, 0}, {5, 0}), arc, Line({10, 5}, {4.9995, 0})),
         MakeContour(arc, Line({10, 5}, {5, 0}))},
        {"closed, all too short", MakeLines({{0, 0}, {0.0005, 0}, {0, 0.0005}, {0, 0}}), {}},
        {"way out and back at the end",
         MakeContour(Line({5, -5}, {5, 0}),
                     arc,
                     Line({10, 5}, {10.0009, 5}),
                     Line({10.0009, 5}, {9.9998, 5}),
                     Line({9.9998, 5}, {10, 5})),
         MakeContour(Line({5, -5}, {5, 0}), arc)},
    };
    // The closed rows check the seam between last and first element: an end at (0, 0.0005) moves
    // to the start (0, 0), and a loop whose corners all lie within the tolerance vanishes. In "way
    // out and back at the end" the middle line is 0.0011 long, more than the tolerance, but it
    // strays at most 0.0009 from the arc's end, so it must go too.
    for (const auto& c : cases)
        EXPECT_TRUE(cadcam::IsEqual(normalization::MergeSegments(c.contour, Tolerance), c.expected)) << c.name;
}

TEST(MergeSegments, KeepsFinelySampledCurvesRound)
{
    // Neighbouring lines turn by just 1e-4 radians, so a merge that compares only neighbours could
    // creep round the whole curve. At the tolerance of 1e-2 each line is also shorter than the
    // tolerance and could be dropped one after another.
    constexpr double Radius = 10;
    std::vector<Point> points;
    for (int index = 0; index <= 10000; ++index)
        points.push_back({Radius * std::cos(index * 1e-4), Radius * std::sin(index * 1e-4)});

    for (const double tolerance : {1e-4, 1e-2}) // the lines are 1e-3 long
        for (const bool isAfterArc : {false, true})
        {
            Contour contour = MakeLines(points);
            // This half circle ends at (10, 0), where the samples begin, so merging has to start
            // from a fixed end.
            if (isAfterArc)
                contour.GetElements().insert(contour.GetElements().begin(),
                                             misc::MakeAutoPointer<Arc>(Point{5, 0}, 5, 180, 180));
            const Contour merged = normalization::MergeSegments(contour, tolerance);
            // A chord that strays by 1e-4 from a circle of radius 10 spans about 0.009 radians, so
            // some 112 lines would do at the finer tolerance. The limit leaves room but rules out
            // keeping the 10,000.
            EXPECT_LT(merged.GetElements().size(), 600);
            for (const Point& point : points)
                EXPECT_LE(cadcam::vxMinSquaredDistance::Calculate(point, merged).squaredDistance, tolerance * tolerance)
                    << tolerance;
        }
}

TEST(MergeSegments, KeepsTheShapeOfChains)
{
    // The turns share one generator, so a failing turn comes up again only after those before it.
    tests::PlaneCurves curves(3);
    for (int turn = 0; turn < 3000; ++turn)
    {
        // Cut the lines, so that there is something to merge.
        Contour contour;
        for (const auto& element : curves.MakeContour(1 + curves.Choose(6)).GetElements())
            if (!cadcam::vxGeometryUtils::IsLine(*element))
                contour.PushBack(*element);
            else
            {
                // Both halves lie on the old line, so merging may join them again without changing
                // the shape.
                const double cut = curves.MakeNumber(0, 1);
                const Point middle = cut * element->GetStartPoint() + (1 - cut) * element->GetEndPoint();
                contour.PushBack(Line(element->GetStartPoint(), middle));
                contour.PushBack(Line(middle, element->GetEndPoint()));
            }
        // Every other chain gets a closing line, so that the seam is tried as well.
        if (turn % 2 == 0)
            contour.PushBack(Line(contour.GetEndPoint(), contour.GetStartPoint()));

        const Contour merged = normalization::MergeSegments(contour, 1e-6);
        ASSERT_TRUE(merged.IsValid(0)) << turn;
        ASSERT_EQ(merged.IsClosed(), contour.IsClosed()) << turn;
        ASSERT_LE(merged.GetElements().size(), contour.GetElements().size()) << turn;
        ASSERT_NEAR(merged.GetLength(), contour.GetLength(), 1e-4) << turn;
        // The distance is squared: 1e-10 allows 1e-5, ten times the tolerance given to the merge.
        for (const auto& element : contour.GetElements())
            ASSERT_LE(cadcam::vxMinSquaredDistance::Calculate(element->GetEndPoint(), merged).squaredDistance, 1e-10);
    }
}

TEST(IsClosedWithinTolerance, ToleratesGaps)
{
    const auto isClosed = [](const Contour& contour)
    { return normalization::IsClosedWithinTolerance(contour, Tolerance); };
    // Both gaps count, the one between the lines and the one from the last end back to the start.
    // Here each is 0.0005; the next two checks widen one of them to 0.002, which is enough to
    // fail.
    EXPECT_TRUE(isClosed(MakeContour(Line({0, 0}, {5, 0}), Line({5, 0.0005}, {0, 0.0005}))));
    EXPECT_FALSE(isClosed(MakeContour(Line({0, 0}, {5, 0}), Line({5, 0.002}, {0, 0}))));
    EXPECT_FALSE(isClosed(MakeContour(Line({0, 0}, {5, 0}), Line({5, 0}, {0, 0.002}))));
    // Without elements there is no start or end to compare, so this is an error and not a plain
    // no.
    EXPECT_THAT([&] { return isClosed(Contour()); }, tests::Raises(cadcam::codes::EmptyContour));
}

} // namespace
