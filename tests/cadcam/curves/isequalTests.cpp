/*
 * Compares pairs of curves through one table that says for each whether they are equal as they
 * are, equal once direction is ignored, or different. The loop derives the expected answers for
 * both modes of IsEqual from that single value. Equality is exact and needs the same kind of
 * curve: a polyline differs from the contour made of its lines.
 */
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dPoint.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vx2dPoint<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;

enum Equality
{
    Never,
    // Equal only when the third argument of IsEqual allows opposite directions.
    Backwards,
    Always
};

struct Case
{
    const char* name;
    misc::vxAutoPointer<cadcam::vx2dGeometry<double>> a;
    misc::vxAutoPointer<cadcam::vx2dGeometry<double>> b;
    Equality equality;
};

// Keeps copies of both curves behind base pointers, so the table can mix kinds and temporaries may
// be passed.
template <class A, class B>
Case MakeCase(const char* name, const A& a, const B& b, Equality equality)
{
    return {name, misc::MakeAutoPointer<A>(a), misc::MakeAutoPointer<B>(b), equality};
}

// Takes the curve by value, so the caller's one stays as it was.
template <class Kind>
Kind GetReversed(Kind curve)
{
    curve.Reverse();
    return curve;
}

TEST(IsEqual, ComparesExactlyWithinAKind)
{
    const Line line({0, 0}, {1, 0});
    const Arc arc({0, 0}, 1, 30, 90);
    const PolyLine polyLine({{0, 0}, {1, 0}, {1, 1}});
    Contour contour(polyLine);
    contour.PushBack(arc);
    Contour otherOrder(polyLine);
    // The same two lines in another order, which must count as a different contour.
    std::swap(otherOrder.GetElements()[0], otherOrder.GetElements()[1]);
    const double nan = std::numeric_limits<double>::quiet_NaN();

    // 0.1 + 0.2 differs from 0.3 in the last bits, which is enough to be unequal, and a coordinate
    // that is no number doesn't even equal itself. The arc from 90 degrees by -90 equals the
    // reversed one from 0 by 90, since both run from (0, 1) to (1, 0).
    const Case cases[] = {
        MakeCase("line", line, line, Always),
        MakeCase("line backwards", line, Line({1, 0}, {0, 0}), Backwards),
        MakeCase("no tolerance", Line({0, 0}, {0.1 + 0.2, 0}), Line({0, 0}, {0.3, 0}), Never),
        MakeCase("no number", Line({0, 0}, {nan, 0}), Line({0, 0}, {nan, 0}), Never),
        MakeCase("arc stored reversed", Arc({0, 0}, 1, 90, -90), GetReversed(Arc({0, 0}, 1, 0, 90)), Always),
        MakeCase("arc backwards", arc, GetReversed(arc), Backwards),
        MakeCase("arc with another radius", arc, Arc({0, 0}, 2, 30, 90), Never),
        MakeCase("points", Point(1, 2), Point(1, 2), Always),
        MakeCase("other points", Point(1, 2), Point(2, 1), Never),
        MakeCase("polyline backwards", polyLine, GetReversed(polyLine), Backwards),
        MakeCase("polyline with fewer points", polyLine, PolyLine({{0, 0}, {1, 0}}), Never),
        MakeCase("empty polylines", PolyLine(), PolyLine(), Always),
        MakeCase("contour", contour, contour, Always),
        MakeCase("contour backwards", contour, GetReversed(contour), Backwards),
        MakeCase("contour in another order", Contour(polyLine), otherOrder, Never),
        MakeCase("contour with a line more", Contour(polyLine), contour, Never),
        MakeCase("empty contours", Contour(), Contour(), Always),
        MakeCase("polyline and contour", polyLine, Contour(polyLine), Never),
        MakeCase("line and polyline", line, PolyLine({{0, 0}, {1, 0}}), Never),
        MakeCase("point and contour of points", Point(), Contour(std::vector<Point::Point>{{0, 0}}), Never),
    };
    for (const Case& c : cases)
    {
        EXPECT_EQ(cadcam::IsEqual(*c.a, *c.b), c.equality == Always) << c.name;
        EXPECT_EQ(cadcam::IsEqual(*c.a, *c.b, true), c.equality != Never) << c.name;
        // With directions ignored, the answer must not depend on which curve comes first.
        EXPECT_EQ(cadcam::IsEqual(*c.b, *c.a, true), c.equality != Never) << c.name;
    }
}

} // namespace
