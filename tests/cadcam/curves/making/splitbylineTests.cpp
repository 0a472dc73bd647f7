/*
 * Checks how arcs and lines are divided into pieces to the left and right of a directed line.
 * Tables give the exact pieces for crossings, touches, ends on the line and lines that stop short.
 * A random test then cuts many curves at three scales and checks that no piece reaches over to the
 * wrong side and that the lengths add up.
 */
#include <cadcam/curves/making/splitbyline.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>

#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

namespace
{

using intersect::SplitArcByLine;
using intersect::SplitLineByLine;
using Arc = cadcam::vx2dArc<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;

// Runs along the y axis, so left means negative x.
const Line Upwards({0, -10}, {0, 10});

/// Start and sweep angles.
using Angles = std::vector<std::pair<double, double>>;

void ExpectAngles(const std::vector<Arc>& arcs, const Angles& angles, const char* name)
{
    // Leaves this helper on a mismatch, which keeps the index below within both lists.
    ASSERT_EQ(arcs.size(), angles.size()) << name;
    for (std::size_t i = 0; i < arcs.size(); ++i)
    {
        EXPECT_NEAR(arcs[i].GetStartAngle(), angles[i].first, 1e-12) << name;
        EXPECT_NEAR(arcs[i].GetSweepAngle(), angles[i].second, 1e-12) << name;
    }
}

TEST(SplitByLine, GivesEachSideItsArcs)
{
    const struct
    {
        const char* name;
        Arc arc;
        Line line;
        // Pieces stand in running order, with start angles brought back below 360. The arc from
        // 225 by 270 gives 225 to 270 on the left, 270 to 90 on the right, then 90 to 135 on the
        // left again. A circle starting at 0 gets one right piece, 270 by 180, joined across its
        // start.
        Angles left;
        // An arc that isn't cut goes whole to one side. That includes arcs that touch the line,
        // and those whose crossing lies beyond its end: a line up to {0, 0.5} doesn't reach the
        // arc at {0, 1}.
        Angles right;
    } cases[] = {
        {"crossed once", {{0, 0}, 1, 0, 180}, Upwards, {{90, 90}}, {{0, 90}}},
        {"clockwise", {{0, 0}, 1, 180, -180}, Upwards, {{180, -90}}, {{90, -90}}},
        {"crossed twice", {{0, 0}, 1, 225, 270}, Upwards, {{225, 45}, {90, 45}}, {{270, 180}}},
        {"crossed twice, clockwise", {{0, 0}, 1, 45, -330}, Upwards, {{270, -180}}, {{45, -135}, {90, -15}}},
        {"touched", {{1, 0}, 1, 90, 180}, Upwards, {}, {{90, 180}}},
        {"touched from the left", {{-1, 0}, 1, 300, 120}, Upwards, {{300, 120}}, {}},
        {"missed", {{2, 0}, 1, 90, 180}, Upwards, {}, {{90, 180}}},
        {"ends on the line", {{0, 0}, 1, 0, 90}, Upwards, {}, {{0, 90}}},
        {"both ends on the line", {{0, 0}, 1, 90, 180}, Upwards, {{90, 180}}, {}},
        {"starts on the line and crosses it", {{0, 0}, 1, 270, 300}, Upwards, {{90, 120}}, {{270, 180}}},
        {"circle", {{0, 0}, 1, 0, 360}, Upwards, {{90, 180}}, {{270, 180}}},
        {"clockwise circle", {{0, 0}, 1, 0, -360}, Upwards, {{270, -180}}, {{90, -180}}},
        {"circle from the line", {{0, 0}, 1, 270, 360}, Upwards, {{90, 180}}, {{270, 180}}},
        {"line ends before the arc", {{0, 0}, 1, 0, 180}, {{0, -10}, {0, 0.5}}, {{0, 180}}, {}},
        {"line without length", {{0, 0}, 1, 0, 180}, {{0, 1}, {0, 1}}, {{0, 180}}, {}},
        {"arc without length", {{1, 0}, 0, 0, 180}, Upwards, {}, {{0, 180}}},
    };
    for (const auto& c : cases)
    {
        const auto [left, right] = SplitArcByLine(c.arc, c.line);
        ExpectAngles(left, c.left, c.name);
        ExpectAngles(right, c.right, c.name);
    }
}

TEST(SplitByLine, GivesEachSideItsLines)
{
    using Lines = std::vector<std::pair<Point, Point>>;
    const struct
    {
        const char* name;
        Line line;
        // Cuts need a real crossing: the end at x = -1e-7 is too close behind the line to be cut
        // off, and at y = 11 the cutting line has already ended, so the curve stays whole though
        // it reaches both sides.
        Lines left;
        Lines right;
    } cases[] = {
        {"crossed", {{-1, 0}, {1, 2}}, {{{-1, 0}, {0, 1}}}, {{{0, 1}, {1, 2}}}},
        {"crossed from the right", {{1, 2}, {-1, 0}}, {{{0, 1}, {-1, 0}}}, {{{1, 2}, {0, 1}}}},
        {"ends on the line", {{1, 2}, {0, 0}}, {}, {{{1, 2}, {0, 0}}}},
        {"ends just behind it", {{1, 0}, {-1e-7, 0}}, {}, {{{1, 0}, {-1e-7, 0}}}},
        {"beyond the line's end", {{-1, 11}, {2, 11}}, {}, {{{-1, 11}, {2, 11}}}},
        {"beside it", {{-1, 1}, {-1, 2}}, {{{-1, 1}, {-1, 2}}}, {}},
    };
    const auto getEnds = [](const std::vector<Line>& lines)
    {
        Lines ends;
        for (const Line& line : lines)
            ends.emplace_back(line.GetStartPoint(), line.GetEndPoint());
        return ends;
    };
    for (const auto& c : cases)
    {
        const auto pieces = SplitLineByLine(c.line, Upwards);
        ASSERT_TRUE(pieces) << c.name;
        EXPECT_EQ(getEnds(pieces->left), c.left) << c.name;
        EXPECT_EQ(getEnds(pieces->right), c.right) << c.name;
    }
    // A line running along the cutting line has no side, so there is no result, even when it lies
    // beyond the end.
    EXPECT_FALSE(SplitLineByLine({{0, 0}, {0, 1}}, Upwards));
    EXPECT_FALSE(SplitLineByLine({{0, 20}, {0, 30}}, Upwards));
}

/// How far the farthest point of the pieces lies on the other side of the line.
template <class Kind>
double GetDepth(const std::vector<Kind>& pieces, const Line& line, double side)
{
    const Point start = line.GetStartPoint();
    // With length 1, the cross product below is the distance from the line, positive to the left.
    // The line must not have zero length.
    const Point direction = (1 / line.GetLength()) * (line.GetEndPoint() - start);
    double depth = 0;
    // 1/64 is exact in binary, so the steps reach 1 exactly and the end point is tested too.
    for (const Kind& piece : pieces)
        for (double parameter = 0; parameter <= 1; parameter += 1.0 / 64)
        {
            const Point point = cadcam::vxGeometryEvaluator::GetPointFromParameter(piece, parameter);
            depth = std::max(depth, side * Cross(direction, point - start));
        }
    return depth;
}

// Left pieces are tested with side -1, so that points to the right count as depth. The sum of
// lengths shows parts that got lost or came out twice. Both bounds grow with the scale, as
// rounding does.
template <class Kind>
void ExpectSoundPieces(const Kind& curve, const intersect::SplitPieces<Kind>& pieces, const Line& line, double scale)
{
    EXPECT_LE(GetDepth(pieces.left, line, -1), 1e-6 + 1e-12 * scale);
    EXPECT_LE(GetDepth(pieces.right, line, 1), 1e-6 + 1e-12 * scale);
    double length = 0;
    for (const auto* side : {&pieces.left, &pieces.right})
        for (const Kind& piece : *side)
            length += piece.GetLength();
    EXPECT_NEAR(length, curve.GetLength(), 1e-10 * scale);
}

TEST(SplitByLine, LeavesNothingOnTheWrongSide)
{
    for (const double scale : {1e-3, 1.0, 1e5})
    {
        tests::PlaneCurves curves(7, scale);
        // Stops at the first failure instead of reporting thousands.
        for (int i = 0; i < 20000 && !HasFailure(); ++i)
        {
            SCOPED_TRACE(testing::Message() << "scale " << scale << ", number " << i);
            Line line = curves.MakeLine();
            // Stretches the cutting line to 20 * scale on both sides of its start. If it ended
            // within a curve, that curve would stay whole and reach over to the wrong side, as in
            // the table above.
            const Point way = (20 * scale / line.GetLength()) * (line.GetEndPoint() - line.GetStartPoint());
            line = Line(line.GetStartPoint() - way, line.GetStartPoint() + way);

            const Arc arc = curves.MakeArc();
            ExpectSoundPieces(arc, SplitArcByLine(arc, line), line, scale);
            const Line other = curves.MakeLine();
            if (const auto pieces = SplitLineByLine(other, line))
                ExpectSoundPieces(other, *pieces, line, scale);
        }
    }
}

} // namespace
