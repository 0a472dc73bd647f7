/*
 * Cuts curves along a vertical line through the origin and checks which pieces land in the first
 * result, left of the line, and which in the second, right of it. It also pins what becomes of
 * curves that cannot be divided, because they lie on the cut or are points.
 */
#include <cadcam/contours/vx2dContourSplit.h>
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dPoint.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using intersect::ImpossibleSplitOption;
using intersect::SplitByLine;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;

const Line Upwards({0, -10}, {0, 10});

TEST(ContourSplit, SplitsInnerCurvesPieceByPiece)
{
    const std::vector<Point> points = {{-1, 0}, {1, 0}, {1, 1}, {-1, 1}};
    Contour inner;
    inner.PushBack(PolyLine(points));
    Contour contour;
    contour.PushBack(inner);
    // Runs from (-1, 1) through (-2, 0) to (-1, -1), wholly on the left, so it passes uncut into
    // the first result.
    contour.PushBack(cadcam::vx2dArc<double>({-1, 0}, 1, 90, 180));

    const auto [first, second] = SplitByLine(contour, Upwards, ImpossibleSplitOption::Throw);
    Contour left;
    // The pieces lose their nesting and come out as plain lines. Nothing is added along the cut,
    // so the left part jumps from (0, 0) to (0, 1).
    left.PushBack(Line({-1, 0}, {0, 0}));
    left.PushBack(Line({0, 1}, {-1, 1}));
    left.PushBack(cadcam::vx2dArc<double>({-1, 0}, 1, 90, 180));
    EXPECT_TRUE(cadcam::IsEqual(first, left));
    EXPECT_TRUE(cadcam::IsEqual(second, Contour({{0, 0}, {1, 0}, {1, 1}, {0, 1}})));
}

TEST(ContourSplit, AsksWhatToDoWithLinesOnTheCut)
{
    const Line line({0, 0}, {0, 1});
    // The line lies on the cut and belongs to neither side, so the option alone decides how many
    // elements each result gets.
    const struct
    {
        ImpossibleSplitOption option;
        std::size_t first;
        std::size_t second;
    } cases[] = {
        {ImpossibleSplitOption::ToFirst, 1, 0},
        {ImpossibleSplitOption::ToSecond, 0, 1},
        {ImpossibleSplitOption::ToBoth, 1, 1},
        {ImpossibleSplitOption::Skip, 0, 0},
    };
    for (const auto& c : cases)
    {
        const auto [first, second] = SplitByLine(line, Upwards, c.option);
        EXPECT_EQ(first.GetElements().size(), c.first);
        EXPECT_EQ(second.GetElements().size(), c.second);
    }
    EXPECT_THAT([&] { (void)SplitByLine(line, Upwards, ImpossibleSplitOption::Throw); },
                tests::Raises(0, u"Split geoemtry impossible"));
    // A zero option is none of the choices and has to be refused, not treated as one of them.
    EXPECT_THAT([&] { (void)SplitByLine(line, Upwards, ImpossibleSplitOption{}); },
                tests::Raises(0, u"Unknown type of impossible split option"));
    // Skip covers lines on the cut, but a point is refused even then.
    EXPECT_THAT([] { (void)SplitByLine(cadcam::vx2dPoint<double>(), Upwards, ImpossibleSplitOption::Skip); },
                tests::Raises(0, u"Unable to split a point"));
}

} // namespace
