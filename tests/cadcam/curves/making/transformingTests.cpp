/*
 * Checks moving, turning, scaling and mirroring curves by a matrix, moving them by a vector, and
 * turning polylines in place. Small cases compare exact results for several kinds of curve and for
 * input that is refused. Random arcs far from the origin then show how the rounding of large
 * coordinates is carried along when they are brought back to it.
 */
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/making/transforming.h>
#include <cadcam/curves/making/vx2dTranslator.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/values/matrices.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <random>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Matrix = cadcam::vxMatrix<double, 3, 3>;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Points = std::vector<Point>;

using cadcam::vx2dTranslator::Translate;

// Wraps the curve in a contour, as TransformContour works on those, and takes the single element
// out again. The cast throws if the curve came back as another kind. The result is a copy, since
// the transformed contour is gone after this statement.
template <class Kind>
Kind Transform(const Kind& curve, const Matrix& matrix)
{
    Contour contour;
    contour.PushBack(curve);
    return dynamic_cast<const Kind&>(*cadcam::TransformContour(contour, matrix).GetElements().at(0));
}

Arc GetReversed(Arc arc)
{
    arc.Reverse();
    return arc;
}

void ExpectNear(const Point& actual, const Point& expected, double tolerance)
{
    EXPECT_NEAR(actual.x, expected.x, tolerance);
    EXPECT_NEAR(actual.y, expected.y, tolerance);
}

TEST(TransformContour, PlacesEveryKind)
{
    // A quarter turn to the left, then a move by {10, 20}: x' = 10 - y and y' = 20 + x, so {1, 0}
    // goes to {10, 21}.
    const Matrix turnAndMove({0, -1, 10, 1, 0, 20, 7, 7, 7}); // the last row doesn't count
    EXPECT_TRUE(cadcam::IsEqual(Transform(Line({1, 0}, {2, 0}), turnAndMove), Line({10, 21}, {10, 22})));
    EXPECT_TRUE(cadcam::IsEqual(Transform(Arc({1, 0}, 2, 0, 45), turnAndMove), Arc({10, 21}, 2, 90, 45)));
    // The second point is too close to the first and is dropped on the way.
    EXPECT_EQ(Transform(PolyLine({{1, 0}, {1, 1e-13}, {2, 0}}), turnAndMove).GetPoints(),
              (std::vector<Point>{{10, 21}, {10, 22}}));
    EXPECT_TRUE(Transform(PolyLine(), turnAndMove).GetPoints().empty());

    Contour nested;
    nested.PushBack(Line({1, 0}, {2, 0}));
    EXPECT_EQ(Transform(nested, turnAndMove).GetStartPoint(), (Point{10, 21}));
}

TEST(TransformContour, LetsArcsRunTheOtherWayWhenItMirrors)
{
    // Doubles lengths and flips x. The arc's start {3, 0} goes to {-6, 0}, at 180 degrees from the
    // new centre {-2, 0}, and its end {1, 2} to {-2, 4}, at 90 degrees; hence the sweep of -90.
    const Matrix mirror({-2, 0, 0, 0, 2, 0, 0, 0, 1});
    EXPECT_TRUE(cadcam::IsEqual(Transform(Arc({1, 0}, 2, 0, 90), mirror), Arc({-2, 0}, 4, 180, -90)));
    EXPECT_TRUE(cadcam::IsEqual(Transform(GetReversed(Arc({1, 0}, 2, 0, 90)), mirror), Arc({-2, 0}, 4, 90, 90)));
}

TEST(TransformContour, RefusesWhatItCannotDo)
{
    // Stretches x alone. The arc's ends would land on {2, 0} and {0, 1}, at distances 2 and 1 from
    // the centre, which no circle allows.
    const Matrix stretching({2, 0, 0, 0, 1, 0, 0, 0, 1});
    EXPECT_THAT([&] { Transform(Arc({0, 0}, 1, 0, 90), stretching); },
                tests::Raises(0, u"cadcam::vx2dArc<double>::vx2dArc: Arc end points are in conflict with other data."));
    EXPECT_THAT([&] { Transform(PolyLine(std::vector<Point>{{1, 2}}), stretching); },
                tests::Raises(0, u"Not implemented"));
    EXPECT_THAT([&] { return Translate(Contour(std::vector<Point>{{1, 2}}), {1, 1}); },
                tests::Raises(0, u"Not implemented"));
}

TEST(Translate, MovesEveryKind)
{
    const Point vector{10, 20};
    Contour contour;
    contour.PushBack(Line({1, 0}, {2, 0}));
    contour.PushBack(PolyLine({{2, 0}, {2, 1e-13}, {3, 0}}));
    // An empty contour has nothing to move but keeps its place among the elements.
    contour.PushBack(Contour());
    contour.PushBack(GetReversed(Arc({3, 1}, 1, 0, -90)));

    Contour moved;
    moved.PushBack(Line({11, 20}, {12, 20}));
    moved.PushBack(PolyLine({{12, 20}, {13, 20}}));
    moved.PushBack(Contour());
    // Before the move, the reversed arc runs from {3, 0} at 270 degrees to {4, 1} at 0, so its
    // sweep is 90.
    moved.PushBack(Arc({13, 21}, 1, 270, 90));
    EXPECT_TRUE(cadcam::IsEqual(Translate(contour, vector), moved));
    EXPECT_EQ(contour.GetStartPoint(), (Point{1, 0}));
}

// End points are only as exact as numbers are where the arc was drawn. At the origin the arc has to take them still.
TEST(Translate, BringsArcsFromFarOut)
{
    std::mt19937_64 random(1);
    const auto get = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    for (int turn = 0; turn < 1000; ++turn)
    {
        const Point far{get(-1e6, 1e6), get(-1e6, 1e6)};
        const Arc angles(far, get(0.1, 10), get(0, 360), get(-360, 360));
        // Built again from the end points of the first arc, which are rounded to about 1e-10 at
        // coordinates near 1e6. They therefore fit the centre and radius less exactly than points
        // near the origin would.
        const Arc arc(far, angles.GetStartPoint(), angles.GetEndPoint(), angles.IsClockwise());

        const Arc translated = Translate(arc, -far);
        EXPECT_EQ(translated.GetStartPoint(), arc.GetStartPoint() - far);
        EXPECT_EQ(translated.GetEndPoint(), arc.GetEndPoint() - far);
        // The sweep must be carried over unchanged; working it out again from the moved points
        // could alter its last digits.
        EXPECT_EQ(translated.GetSweepAngle(), arc.GetSweepAngle());

        const Matrix matrix = cadcam::RotationMatrixAroundPoint(far, get(-180, 180));
        // The right-hand matrix acts first: turning around far leaves the centre in place, and the
        // shift then takes it to the origin. The other way round it would end up elsewhere.
        const Arc turned = Transform(arc, Matrix::Multiply(Matrix({1, 0, -far.x, 0, 1, -far.y, 0, 0, 1}), matrix));
        EXPECT_NEAR(GetLength(turned.GetStartPoint() - turned.GetCenter()), arc.GetRadius(), 1e-8);
        ExpectNear(turned.GetCenter(), {0, 0}, 1e-8);
    }
}

TEST(RotatePolyline, TurnsCounterClockwise)
{
    PolyLine polyLine(Points{{1, 0}, {1, 2}});
    cadcam::RotatePolyline(polyLine, 1e-13);
    EXPECT_EQ(polyLine.GetPoints(), (Points{{1, 0}, {1, 2}}));
    cadcam::RotatePolyline(polyLine, 90);
    // The cosine of 90 degrees isn't exactly zero in floating point, hence a bound instead of
    // equality.
    EXPECT_LT(GetLength(polyLine.GetPoints()[0] - Point{0, 1}), 1e-15);
    EXPECT_LT(GetLength(polyLine.GetPoints()[1] - Point{-2, 1}), 1e-15);
}

} // namespace
