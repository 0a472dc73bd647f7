/*
 * Runs CloseGaps on contours whose elements do not quite meet and compares the result with a
 * contour written out by hand, or measures how far the two stray from each other. Gaps within the
 * tolerance are closed by moving an end, wider ones are bridged by a line, and elements too short
 * to matter disappear. The later tests cover what such rules could spoil: full circles, outlines
 * made entirely of tiny elements, and shapes of very different size.
 */
#include <cadcam/contours/vx2dContourGapCloser.h>
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/making/vx2dTranslator.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/vx2dPoint.h>

#include <tests/support/Contours.h>
#include <tests/support/DebugWarnings.h>
#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using cadcam::vx2dContourGapCloser::CloseGaps;
using tests::MakeContour;

constexpr double Tolerance = 0.01;

TEST(CloseGaps, MovesEndsOrBridgesGaps)
{
    const Line first({0, 0}, {5, 0});
    const Arc bow({5, 1}, 1, 270, 90); // from (5, 0) to (6, 1)
    // About 0.157 long but only some 3e-6 off its chord, so the expected contours hold a line in
    // its place although it is far longer than the tolerance.
    const Arc flat({5, 1000}, 1000, 270, 0.009);
    // A gap of 0.005 moves the end of the line before it, while one of 0.02 gets a line of its
    // own. Three lines of 0.009 may not vanish one by one: together they span 0.027 and must leave
    // one line. At the start of a contour inside another, the inner line moves to (5, 0) instead
    // of the outer one moving to it. After an arc, too, the line gives way, from (6, 1.009) to (6,
    // 1).
    const struct
    {
        const char* name;
        Contour contour;
        Contour closed;
    } cases[] = {
        {"empty", {}, {}},
        {"end of a line moves",
         MakeContour(first, Line({5.005, 0}, {5, 5})),
         MakeContour(Line({0, 0}, {5.005, 0}), Line({5.005, 0}, {5, 5}))},
        {"wide gap",
         MakeContour(first, Line({5.02, 0}, {5, 5})),
         MakeContour(first, Line({5, 0}, {5.02, 0}), Line({5.02, 0}, {5, 5}))},
        {"short line",
         MakeContour(first, Line({5, 0}, {5, 0.009}), Line({5, 0.009}, {9, 9})),
         MakeContour(Line({0, 0}, {5, 0.009}), Line({5, 0.009}, {9, 9}))},
        {"only short lines", MakeContour(Line({0, 0}, {0.009, 0}), Line({0.009, 0}, {0, 0.001})), {}},
        {"many short lines",
         MakeContour(Line({0, 0}, {0.009, 0}), Line({0.009, 0}, {0.018, 0}), Line({0.018, 0}, {0.027, 0})),
         MakeContour(Line({0, 0}, {0.027, 0}))},
        {"nearly closed",
         MakeContour(first, Line({5, 0}, {5, 5}), Line({5, 5}, {0, 0.009})),
         MakeContour(first, Line({5, 0}, {5, 5}), Line({5, 5}, {0, 0}))},
        {"point",
         MakeContour(first, cadcam::vx2dPoint<double>(6, 0), Line({6, 1}, {7, 7})),
         MakeContour(first, Line({5, 0}, {6, 0}), Line({6, 0}, {6, 1}), Line({6, 1}, {7, 7}))},
        {"long arc that hardly turns",
         MakeContour(first, flat, Line({6, 0}, {7, 7})),
         MakeContour(first, Line({5, 0}, flat.GetEndPoint()), Line(flat.GetEndPoint(), {6, 0}), Line({6, 0}, {7, 7}))},
        {"long arc that hardly turns, at a corner between arcs",
         MakeContour(bow, Arc({6, 1001}, 1000, 270, 0.009), Arc({9, 1}, 1, 180, 90)),
         MakeContour(bow,
                     Line({6, 1}, Arc({6, 1001}, 1000, 270, 0.009).GetEndPoint()),
                     Line(Arc({6, 1001}, 1000, 270, 0.009).GetEndPoint(), {8, 1}),
                     Arc({9, 1}, 1, 180, 90))},
        {"polyline",
         MakeContour(first, PolyLine({{5.005, 0}, {5, 5}, {5, 5.009}, {4, 5}, {4.009, 5}})),
         MakeContour(Line({0, 0}, {5.005, 0}), PolyLine({{5.005, 0}, {5, 5}, {4, 5}}))},
        {"contour inside",
         MakeContour(first, MakeContour(Line({5.005, 0}, {6, 0}), Line({6.005, 0}, {6, 1})), Line({6, 1}, {7, 7})),
         MakeContour(first, MakeContour(Line({5, 0}, {6.005, 0}), Line({6.005, 0}, {6, 1})), Line({6, 1}, {7, 7}))},
        {"arc inside a contour inside",
         MakeContour(first, MakeContour(bow, Line({6, 1.009}, {9, 9}))),
         MakeContour(first, MakeContour(bow, Line({6, 1}, {9, 9})))},
        {"nothing inside",
         MakeContour(Contour(), first, MakeContour(PolyLine(), Contour()), PolyLine()),
         MakeContour(first)},
        {"nothing at all", MakeContour(MakeContour(Contour())), {}},
    };
    for (const auto& c : cases)
    {
        // The copy shows afterwards that the input was left as it was.
        const Contour before = c.contour;
        EXPECT_TRUE(cadcam::IsEqual(CloseGaps(c.contour, Tolerance, true), c.closed)) << c.name;
        EXPECT_TRUE(cadcam::IsEqual(c.contour, before)) << c.name;
    }
}

TEST(CloseGaps, AdjustsArcs)
{
    const Arc quarter({0, 0}, 10, 0, 90);
    const Line before({20, 0}, {10, 0.005});
    const Line after({0.005, 10}, {0, 20});
    const auto get = [](const Contour& contour, std::size_t index)
    { return dynamic_cast<const Arc&>(*contour.GetElements().at(index)); };

    // Seen from the old centre, the new end (0.005, 10) lies at about 89.97 degrees. A sweep that
    // stays at 90 thus means that centre and radius give way, not the angle.
    const Arc atEnd = get(CloseGaps(MakeContour(quarter, after), Tolerance, true), 0);
    EXPECT_EQ(atEnd.GetStartPoint(), quarter.GetStartPoint());
    EXPECT_EQ(atEnd.GetEndPoint(), after.GetStartPoint());
    EXPECT_NEAR(atEnd.GetSweepAngle(), 90, 1e-9);

    // Only where nothing waits to be moved must the start of an arc move.
    const Contour nested = MakeContour(MakeContour(before), quarter);
    // The line sits in a contour of its own, so its end at (10, 0.005) stays and the arc has to
    // come to it.
    const Arc atStart = get(CloseGaps(nested, Tolerance, true), 1);
    EXPECT_EQ(atStart.GetStartPoint(), before.GetEndPoint());
    EXPECT_EQ(atStart.GetEndPoint(), quarter.GetEndPoint());
    EXPECT_NEAR(atStart.GetSweepAngle(), 90, 1e-9);

    // The second quarter starts about 14.1 away from the end of the first, so both arcs stay whole
    // and a line joins them.
    const Contour rigid = CloseGaps(MakeContour(quarter, quarter), Tolerance, false);
    EXPECT_TRUE(
        cadcam::IsEqual(rigid, MakeContour(quarter, Line(quarter.GetEndPoint(), quarter.GetStartPoint()), quarter)));
}

TEST(CloseGaps, KeepsTheSizeOfCircles)
{
    // The ends of a nearly full circle almost coincide, which makes fitting it to a moved end
    // dangerous. At 359.99 degrees they are 0.0017 apart; stretching that to 0.005 with the same
    // sweep would raise the radius from 10 to nearly 29. The circle must therefore come back
    // unchanged.
    for (const double sweep : {360.0, 359.99, -359.99, -360.0})
    {
        const Arc circle({0, 0}, 10, 0, sweep);
        const Contour contour = MakeContour(circle, Line({10.005, 0}, {20, 0}));
        const Contour closed = CloseGaps(contour, Tolerance, true);
        EXPECT_TRUE(cadcam::IsEqual(*closed.GetElements().front(), circle)) << sweep;
        EXPECT_NEAR(closed.GetLength(), contour.GetLength(), 2 * Tolerance) << sweep;
    }
}

TEST(CloseGaps, WarnsWhenNothingIsLeft)
{
    const auto closeGaps = []
    {
        EXPECT_TRUE(CloseGaps(MakeContour(Line({0, 0}, {0.009, 0})), Tolerance, true).GetElements().empty());
        EXPECT_TRUE(CloseGaps(Contour(), Tolerance, true).GetElements().empty());
    };
    // Both calls return an empty contour, yet the message is expected just once.
    EXPECT_EQ(
        tests::GetDebugWarnings(closeGaps),
        "cadcam::vx2dContourGapCloser::CloseGaps:\tWarning: contour degenerated to zero: all segments were smaller "
        "than specified tolerance, returning empty contour !!\n");
}

TEST(CloseGaps, RefusesWhatIsNoNumber)
{
    // The gap before the second line is itself no number, so it compares as neither within the
    // tolerance nor beyond it. The call has to throw rather than return a contour.
    const Contour contour = MakeContour(Line({0, 0}, {1, 0}), Line({std::numeric_limits<double>::quiet_NaN(), 0}, {}));
    EXPECT_THAT([&] { return CloseGaps(contour, Tolerance, true); }, tests::Raises(0, u"Contounr gap closing failed!"));
}

double GetDistance(const Point& point, const Contour& contour)
{
    return std::sqrt(cadcam::vxMinSquaredDistance::Calculate(point, contour).squaredDistance);
}

/// How far the elements of one contour stray from the other.
double GetLargestDistance(const Contour& from, const Contour& to)
{
    double largest = 0;
    // Five places on each element are sampled, so the result may fall short of the true largest
    // distance. It also works one way: a part of the other contour with nothing near it goes
    // unnoticed unless the arguments are swapped as well.
    for (const auto& element : from.GetElements())
        if (element->GetLength() > 0)
            for (const double parameter : {0.0, 0.3, 0.5, 0.8, 1.0})
                largest = std::max(
                    largest, GetDistance(cadcam::vxGeometryEvaluator::GetPointFromParameter(*element, parameter), to));
    return largest;
}

TEST(CloseGaps, KeepsFinelySampledOutlines)
{
    const Arc arc({0, 0}, 1, 0, 360);
    Contour lines;
    Contour arcs;
    for (int index = 0; index < 1000; ++index)
    {
        // Each element runs on 0.001 degrees past the start of the next, which leaves small
        // mismatches at the joints to close.
        lines.PushBack(Line(arc.GetPointAtAngle(0.36 * index), arc.GetPointAtAngle(0.36 * (index + 1) + 1e-3)));
        arcs.PushBack(Arc({0, 0}, 1, 0.36 * index, 0.361));
    }

    // Each element is shorter than the tolerance, so dropping them one at a time without adding up
    // what was lost would erase the circle.
    for (const Contour& circle : {lines, arcs}) // whose elements are 0.006 long
    {
        const Contour closed = CloseGaps(circle, Tolerance, true);
        ASSERT_FALSE(closed.GetElements().empty());
        EXPECT_TRUE(closed.IsClosed());
        // Two neighbours together span about 0.0126, more than the tolerance, so some 500 elements
        // are enough.
        EXPECT_LT(closed.GetElements().size(), 600);
        EXPECT_LE(GetLargestDistance(circle, closed), Tolerance);
    }
}

TEST(CloseGaps, KeepsTheShape)
{
    for (const double scale : {1e-3, 1.0, 1e5})
    {
        tests::PlaneCurves curves(1, scale);
        const double tolerance = scale * 1e-5;
        for (int turn = 0; turn < 3000; ++turn)
        {
            // Shifts of up to a third of the tolerance part two ends that met by at most 2/3 of it
            // along each axis, 0.94 of it diagonally, so such gaps can be closed by moving ends.
            // With the triple shift they can reach about 8.5 tolerances and may need bridges.
            const double gap = curves.Choose(2) == 0 ? tolerance / 3 : 3 * tolerance;
            Contour contour;
            for (const auto& element : curves.MakeContour(1 + curves.Choose(6)).GetElements())
                contour.PushBack(cadcam::vx2dTranslator::Translate(
                    *element, {curves.MakeNumber(-gap, gap), curves.MakeNumber(-gap, gap)}));

            const Contour closed = CloseGaps(contour, tolerance, turn % 2 == 0);
            ASSERT_TRUE(closed.IsValid(0));
            // Measured both ways: first that nothing of the input got lost, then that nothing was
            // added far away from it.
            ASSERT_LE(GetLargestDistance(contour, closed), 11 * tolerance) << scale << ' ' << turn;
            ASSERT_LE(GetLargestDistance(closed, contour), 11 * tolerance) << scale << ' ' << turn;
        }
    }
}

} // namespace
