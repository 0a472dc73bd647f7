/*
 * Checks how loose elements are put together into chains, as contours or as polylines. A table
 * covers the rules one by one. Random curves are then cut up, shuffled and partly reversed, and
 * must come back as a single chain whose ends have moved by no more than the noise that was added
 * to them.
 */
#include <cadcam/contours/connectcontours.h>
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using Points = std::vector<Point>;

// Gaps of 0.0625 in the tables lie below it and those of 0.125 above. Such binary fractions and
// their middles are exact in a double, so the expected points have no rounding in them.
constexpr double Tolerance = 0.1;

// Takes the lines as they come; they need not meet, which is how the tests hand over elements in
// disorder.
Contour MakeContour(const std::vector<Line>& lines)
{
    Contour contour;
    for (const Line& line : lines)
        contour.PushBack(line);
    return contour;
}

TEST(ConnectContours, FindsChains)
{
    const struct
    {
        const char* name;
        std::vector<Line> lines;
        std::vector<Points> chains;
    } cases[] = {
        {"empty", {}, {}},
        {"closed, with an element without length",
         {{{0, 0}, {1, 0}}, {{1, 0}, {1, 0}}, {{1, 0}, {0, 1}}, {{0, 1}, {0, 0}}},
         {{{0, 0}, {1, 0}, {1, 0}, {0, 1}, {0, 0}}}},
        {"any order and direction",
         {{{3, 0}, {2, 0}}, {{0, 0}, {1, 0}}, {{3, 0}, {4, 0}}, {{2, 0}, {1, 0}}},
         {{{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}}}},
        {"seed in the middle",
         {{{0, 0}, {1, 0}}, {{2, 5}, {1, 0}}, {{5, 9}, {0, 0}}},
         {{{5, 9}, {0, 0}, {1, 0}, {2, 5}}}},
        {"gap", {{{0, 0}, {1, 0}}, {{1.0625, 0}, {2, 0}}}, {{{0, 0}, {1.03125, 0}, {2, 0}}}},
        {"gap that is too wide", {{{0, 0}, {1, 0}}, {{1.125, 0}, {2, 0}}}, {{{0, 0}, {1, 0}}, {{1.125, 0}, {2, 0}}}},
        {"loop whose elements follow each other comes first",
         {{{0, 0}, {5, 0}}, {{5, 0}, {6, 0}}, {{7, 7}, {8, 7}}, {{8, 7}, {7, 8}}, {{7, 8}, {7, 7}}, {{6, 0}, {7, 7}}},
         {{{7, 7}, {8, 7}, {7, 8}, {7, 7}}, {{0, 0}, {5, 0}, {6, 0}, {7, 7}}}},
        {"loop in disorder starts with the seed",
         {{{1, 0}, {0, 1}}, {{0, 0}, {1, 0}}, {{0, 0}, {0, 1}}},
         {{{0, 0}, {1, 0}, {0, 1}, {0, 0}}}},
        {"short chain", {{{0, 0}, {0.0625, 0}}, {{1, 0}, {2, 0}}}, {{{1, 0}, {2, 0}}}},
        {"nearest end",
         {{{0, 0}, {1, 0}}, {{1.0625, 0}, {2, 2}}, {{1.03125, 0}, {3, 0}}},
         {{{0, 0}, {1.015625, 0}, {3, 0}}, {{1.0625, 0}, {2, 2}}}},
        {"the end to the left among equally near ones",
         {{{-1, 0}, {1, 0}}, {{1.0625, 0}, {2, 2}}, {{0.9375, 0}, {0.9375, 2}}},
         {{{-1, 0}, {0.96875, 0}, {0.9375, 2}}, {{1.0625, 0}, {2, 2}}}},
    };
    for (const auto& c : cases)
    {
        const Contour contour = MakeContour(c.lines);
        const std::vector<Contour> chains = cadcam::ConnectContours(contour, Tolerance);
        // Compares the chains in order, and their number as well: a chain too many or too few
        // fails.
        EXPECT_TRUE(std::ranges::equal(chains,
                                       c.chains,
                                       [](const Contour& chain, const Points& points)
                                       { return cadcam::IsEqual(chain, Contour(points)); }))
            << c.name;
        // The input is built anew for comparison, as joining and reversing must not reach the
        // caller's elements.
        EXPECT_TRUE(cadcam::IsEqual(contour, MakeContour(c.lines))) << c.name;
    }
}

TEST(ConnectContours, SurvivesWhatIsNoNumber)
{
    constexpr double Nan = std::numeric_limits<double>::quiet_NaN();
    std::vector<Line> lines;
    // Every third start and every fifth end has no valid x, so both are missing at 0, 15, 30 and
    // so on. Comparisons with NaN are false, which can upset sorting and searching; the test asks
    // only that the call returns with some chain.
    for (int index = 0; index < 100; ++index)
        lines.push_back({{index % 3 == 0 ? Nan : 100 - index, 0}, {index % 5 == 0 ? Nan : index, 7}});
    EXPECT_FALSE(cadcam::ConnectContours(MakeContour(lines), Tolerance).empty());
}

/// Cuts a curve that doesn't come near itself into its elements, mixes them up, and expects it back.
TEST(ConnectContours, FindsShuffledCurves)
{
    for (const double scale : {1e-6, 1.0, 1e5})
    {
        tests::PlaneCurves curves(2, scale);
        // Neighbouring elements miss each other by up to this in x and in y, so by at most 1.42
        // gaps. Joints that don't belong together are at least one scale apart in height, a
        // million gaps.
        const double gap = scale * 1e-6;
        for (int turn = 0; turn < 1000; ++turn)
        {
            // Each element climbs to a height of its own.
            Contour curve;
            Point start{curves.MakeNumber(-scale, scale), 0};
            const int count = 1 + turn % 30;
            for (int height = 1; height <= count; ++height)
            {
                const Point end{curves.MakeNumber(-scale, scale), height * scale};
                const Point near = start + Point{curves.MakeNumber(-gap, gap), curves.MakeNumber(-gap, gap)};
                if (curves.Choose(2) == 0)
                    curve.PushBack(Line(near, end));
                else
                    curve.PushBack(Arc(0.5 * (near + end), near, end, curves.Choose(2) == 0));
                start = end;
            }

            // Taken from a copy, because the elements are reversed through pointers below and the
            // curve itself has to stay as the reference.
            auto elements = Contour(curve).GetElements();
            // A Fisher-Yates shuffle from the back: after the swap, the place index - 1 is final,
            // and its element may be reversed.
            for (std::size_t index = elements.size(); index > 1; --index)
            {
                std::swap(elements[index - 1], elements[curves.Choose(index)]);
                if (curves.Choose(2) == 0)
                    elements[index - 1]->Reverse();
            }
            const auto chains = cadcam::ConnectContours(Contour(elements), 3 * gap);
            ASSERT_EQ(chains.size(), 1) << scale << ' ' << turn;
            Contour chain = chains.front();
            ASSERT_TRUE(chain.IsValid(0));
            // A chain may come back in either direction. The curve starts at the bottom, so the
            // lower end has to be the start before elements are compared by index.
            if (chain.GetStartPoint().y > chain.GetEndPoint().y)
                chain.Reverse();
            ASSERT_EQ(chain.GetElements().size(), curve.GetElements().size());
            for (std::size_t index = 0; index < chain.GetElements().size(); ++index)
            {
                const auto& before = *curve.GetElements()[index];
                const auto& after = *chain.GetElements()[index];
                // Meeting half way moves an end by at most 0.71 gaps.
                ASSERT_LE(GetLength(before.GetStartPoint() - after.GetStartPoint()), gap);
                ASSERT_LE(GetLength(before.GetEndPoint() - after.GetEndPoint()), gap);
                ASSERT_NEAR(before.GetLength(), after.GetLength(), 10 * gap);
            }
        }
    }
}

// The first two lines share their start, so one of them is reversed. The doubled short line at (9,
// 9) leaves no polyline.
TEST(ConnectContours, GivesPolyLines)
{
    const Contour contour = MakeContour(
        {{{1, 0}, {0, 0}}, {{1, 0}, {1, 1}}, {{5, 5}, {6, 5}}, {{9, 9}, {9.0625, 9}}, {{9, 9}, {9.0625, 9}}});
    const auto polyLines = cadcam::ConnectContoursToPolyLines(contour, 0.01, Tolerance);
    ASSERT_EQ(polyLines.size(), 2);
    EXPECT_EQ(polyLines[0].GetPoints(), (Points{{5, 5}, {6, 5}}));
    EXPECT_EQ(polyLines[1].GetPoints(), (Points{{1, 1}, {1, 0}, {0, 0}}));

    const auto connect = [](const Contour& elements)
    { return cadcam::ConnectContoursToPolyLine(elements, 0.01, Tolerance); };
    // A single polyline is given only if there is exactly one: two of them raise the same error as
    // none.
    EXPECT_THAT([&] { return connect(contour); }, tests::Raises(cadcam::codes::CantConnectContours));
    EXPECT_THAT([&] { return connect(Contour()); }, tests::Raises(cadcam::codes::CantConnectContours));
    EXPECT_EQ(connect(MakeContour({{{1, 0}, {0, 0}}})).GetPoints(), (Points{{1, 0}, {0, 0}}));
}

} // namespace
