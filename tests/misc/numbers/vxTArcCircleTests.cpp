/*
 * Checks arcs built from three points or from a bulge, the sweep angle between points, helices and
 * the coordinate systems beneath them. Most tests work backwards: they choose a circle, take
 * points from it, build the arc and compare the points it gives back. Angles are in radians and
 * count from the start of the arc. Tolerances grow with the radius or the coordinates, because
 * rounding errors do so too.
 */
#include <misc/numbers/vxTHelix.h>

#include <misc/core/vxException.h>
#include <misc/numbers/vxTijkCoordSystem3d.h>

#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

#include <cmath>
#include <numbers>
#include <random>

namespace
{

using geoDef::Vector;
using std::numbers::pi;

// A helix without rise is the arc itself, so its GetPoint serves to evaluate arcs.
Vector PointAt(const geoDef::vxTArcCircle<double>& arc, double angle)
{
    return geoDef::MakeHelixFromArc(arc, 0).GetPoint(angle);
}

double Distance(const Vector& a, const Vector& b)
{
    return (a - b).GetLength();
}

/// Random places, directions and sizes.
class RandomArcs : public testing::Test
{
protected:
    double Between(double low, double high) { return std::uniform_real_distribution<double>(low, high)(random); }

    // Short vectors are drawn again, because dividing by a tiny length would magnify their
    // rounding errors. The directions are not evenly spread, as the corners of the cube get more
    // of them.
    Vector UnitVector()
    {
        Vector vector;
        while (vector.GetLength() < 0.1)
            vector = {Between(-1, 1), Between(-1, 1), Between(-1, 1)};
        return vector.GetNormalized();
    }

    // Draws the power of ten, so that 1e-6 to 1e6 are covered evenly by magnitude. An even draw of
    // the size itself would hardly give small ones.
    double Size() { return std::pow(10, Between(-6, 6)); }

private:
    // Each test gets its own fixture and so starts the same sequence, whatever ran before it.
    std::mt19937 random{1};
};

TEST_F(RandomArcs, PassThroughTheirThreePoints)
{
    for (int count = 0; count < 2000; ++count)
    {
        const double radius = Size();
        const auto [u, w] = GetOrthonormalPair(UnitVector());
        // The centre is one radius from the origin, which keeps the coordinates in proportion to
        // the radius and lets the tolerance below scale with it.
        const Vector centre = radius * UnitVector();
        const auto onCircle = [&, &i = u, &j = w](double angle)
        { return centre + radius * std::cos(angle) * i + radius * std::sin(angle) * j; };
        // The sweep stays below a full turn of about 6.283, and the inner point keeps at least 5 %
        // of the sweep from either end, so the three points remain distinct.
        const double sweep = Between(0.2, 6.2);
        const double toInner = Between(0.05, 0.95) * sweep;

        const auto arc = geoDef::MakeArcCircleFrom3Points(onCircle(0), onCircle(toInner), onCircle(sweep));
        const double tolerance = 1e-11 * radius;
        ASSERT_NEAR(arc.GetBase().radius, radius, tolerance);
        ASSERT_NEAR(arc.GetBase().sweepAngle, sweep, 1e-11);
        ASSERT_LT(Distance(PointAt(arc, 0), onCircle(0)), tolerance);
        ASSERT_LT(Distance(PointAt(arc, toInner), onCircle(toInner)), tolerance);
        ASSERT_LT(Distance(PointAt(arc, sweep), onCircle(sweep)), tolerance);
    }
}

TEST_F(RandomArcs, BulgeToTheirSide)
{
    for (int count = 0; count < 2000; ++count)
    {
        const Vector normal = UnitVector();
        const auto [along, across] = GetOrthonormalPair(normal); // across lies to the left of the way from start to end
        const double chord = std::pow(10, Between(-4, 2));
        const Vector start = 10 * UnitVector();
        const Vector end = start + chord * along;
        const double magnitude = std::pow(10, Between(-3, 3));
        for (const double bulge : {magnitude, -magnitude})
        {
            const auto arc = geoDef::MakeArcCircleFromBulge(start, end, normal, bulge);
            const double sweep = arc.GetBase().sweepAngle;
            // A positive bulge arches to the right by bulge * chord / 2. A negative one takes the
            // rest of the same circle on the left. The two heights add up to the diameter: for 0.5
            // and a chord of 2 they are 0.5 and 2, and the radius is 1.25.
            const double height = bulge > 0 ? -magnitude * chord / 2 : chord / (2 * magnitude);
            const Vector top = start + chord / 2 * along + height * across;
            // The 10 stands for the distance of the start from the origin, which limits the digits
            // when the radius is small.
            const double tolerance = 1e-12 * (10 + arc.GetBase().radius);
            ASSERT_EQ(std::signbit(sweep), std::signbit(bulge));
            ASSERT_LT(Distance(PointAt(arc, 0), start), tolerance) << bulge;
            ASSERT_LT(Distance(PointAt(arc, sweep / 2), top), tolerance) << bulge;
            ASSERT_LT(Distance(PointAt(arc, sweep), end), tolerance) << bulge;
        }
    }
}

TEST(MakeArcCircleFromBulge, GivesTheSameCircleForBothSigns)
{
    // The sweep is 4 * atan(bulge) for a positive bulge. For a negative one 2 * pi is taken from
    // the sweep of its positive twin, which gives the other arc, run the other way. So 0.5 and
    // -0.5 share the centre (1, 0.75) and have their tops at -0.5 and 2.
    const struct
    {
        double bulge, radius, centreY, sweep, topY;
    } cases[] = {
        {1, 1, 0, pi, -1},
        {-1, 1, 0, -pi, 1},
        {0.5, 1.25, 0.75, 4 * std::atan(0.5), -0.5},
        {-0.5, 1.25, 0.75, 4 * std::atan(0.5) - 2 * pi, 2},
        {-2, 1.25, -0.75, 4 * std::atan(2) - 2 * pi, 0.5},
    };
    for (const auto& [bulge, radius, centreY, sweep, topY] : cases)
    {
        const auto arc = geoDef::MakeArcCircleFromBulge({0, 0, 0}, {2, 0, 0}, {0, 0, 1}, bulge);
        EXPECT_DOUBLE_EQ(arc.GetBase().radius, radius);
        EXPECT_DOUBLE_EQ(arc.GetBase().sweepAngle, sweep);
        EXPECT_LT(Distance(arc.GetCoordSystem().GetOrigin(), {1, centreY, 0}), 1e-15);
        EXPECT_LT(Distance(PointAt(arc, sweep / 2), {1, topY, 0}), 1e-15) << bulge;
    }
}

TEST(MakeArcCircleFromBulge, RefusesWhatIsNoArc)
{
    const Vector up = {0, 0, 1};
    EXPECT_THAT([&] { (void)geoDef::MakeArcCircleFromBulge({0, 0, 0}, {2, 0, 1}, up, 1); },
                tests::Raises(0, u"start and end point must be in the same plane defined by normalToPlane"));
    // A bulge this small counts as zero, which would be a straight line.
    EXPECT_THAT([&] { (void)geoDef::MakeArcCircleFromBulge({0, 0, 0}, {2, 0, 0}, up, 1e-13); },
                tests::Raises(0, u"Zero bulge factor not allowed"));
    // Equal points give no direction for the chord, and the error comes from building the vector
    // across it.
    EXPECT_THAT([&] { (void)geoDef::MakeArcCircleFromBulge({1, 0, 0}, {1, 0, 0}, up, 1); },
                tests::Raises(0, u"Can not build orthogonal vector on base, base and direction are colinear"));
}

TEST(MakeArcCircleFrom3Points, KeepsTheDigitsOfAFlatArc)
{
    constexpr double Radius = 1e6; // a move of 1 mm on a circle of 1 km
    const auto onCircle = [](double angle)
    {
        // Uses 1 - cos(a) = 2 * sin²(a / 2). For an angle of 1e-6 the left side is about 5e-13 and
        // would lose most of its digits in the subtraction.
        const double half = std::sin(angle / 2);
        return Vector{500 + Radius * std::sin(angle), -300 + 2 * Radius * half * half, 20};
    };
    const auto arc = geoDef::MakeArcCircleFrom3Points(onCircle(0), onCircle(4e-7), onCircle(1e-6));
    // The arc rises by just 5e-7 over a length of 1, so the radius is held loosely, but the length
    // and the end point must be good to 1e-9.
    EXPECT_NEAR(arc.GetBase().radius / Radius, 1, 1e-3);
    EXPECT_NEAR(arc.GetBase().sweepAngle * arc.GetBase().radius, 1, 1e-9);
    EXPECT_LT(Distance(PointAt(arc, arc.GetBase().sweepAngle), onCircle(1e-6)), 1e-9);
}

TEST(MakeArcCircleFrom3Points, RefusesPointsWithoutACircle)
{
    EXPECT_THAT([] { (void)geoDef::MakeArcCircleFrom3Points({0, 0, 0}, {1, 1, 1}, {3, 3, 3}); },
                tests::Raises(0, u"Passed points does not define an circle."));
    // These points lie on a line as well, yet the error names the coincidence, which is more
    // precise.
    EXPECT_THAT([] { (void)geoDef::MakeArcCircleFrom3Points({0, 0, 0}, {0, 0, 0}, {3, 3, 3}); },
                tests::Raises(0, u"Inner point is equal with start point or end point."));
}

TEST(GetArcSweepAngle, LeadsThroughTheInnerPoint)
{
    const auto at = [](double angle) { return Vector{std::cos(angle), std::sin(angle)}; };
    // The sweep is positive and taken in the direction that meets the inner point before the end:
    // with the inner point at -pi / 2 and the end at pi / 2 it is 3 * pi / 2. An end equal to the
    // start means the full circle. An end at 1e-6 counts as the start when the inner point is at
    // 3, but stays a tiny arc when the inner point lies before it, at 4e-7.
    const struct
    {
        double inner, end, sweep;
    } cases[] = {
        {pi / 2, pi, pi},
        {-pi / 2, pi / 2, 3 * pi / 2},
        {pi, 0, 2 * pi},
        {1, 0, 2 * pi},
        {4e-7, 1e-6, 1e-6},
        {3, 1e-6, 2 * pi},
        {2, 1, 2 * pi - 1},
        {5, 1, 2 * pi - 1},
        {pi + 0.5, 1, 2 * pi - 1},
        {2, 4, 4},
    };
    for (const auto& [inner, end, sweep] : cases)
        EXPECT_NEAR(geoDef::GetArcSweepAngle(at(0), at(inner), at(end)), sweep, 1e-15 + 1e-15 * sweep)
            << inner << " " << end;
    // The third coordinates differ on purpose, as this version must ignore them.
    EXPECT_NEAR(geoDef::GetArcSweepAngle2d({1, 0, 5}, {0, 1, -7}, {0, -1, 3}), 1.5 * pi, 1e-15) << "in the plane";
    EXPECT_THAT([&] { (void)geoDef::GetArcSweepAngle(at(0), at(1), at(1)); },
                tests::Raises(0, u"Inner point is equal with start point or end point."));
}

TEST(vxTHelix, RisesAboutItsOwnCopyOfTheSystem)
{
    geoDef::vxTijCoordSystem3d<double> system({1, 2, 3}, {0, 1, 0}, {0, 0, 1});
    const geoDef::vxTArcCircle<double> arc({2, 0, pi}, system);
    // Moving the system afterwards must not move the arc. A quarter turn leads from the origin (1,
    // 2, 3) by the radius 2 along the second axis to z = 5, and 0.5 per radian lifts it by pi / 4
    // along x, the cross product of the axes.
    system.SetOrigin({9, 9, 9});
    const auto helix = geoDef::MakeHelixFromArc(arc, 0.5);
    EXPECT_LT(Distance(helix.GetPoint(pi / 2), {1 + pi / 4, 2, 5}), 1e-15);
    EXPECT_EQ(helix.GetBase().sweepAngle, pi);
}

TEST(vxTijCoordSystem3d, IgnoresTheThirdDirection)
{
    const geoDef::vxTijCoordSystem3d<double> plane({1, 2, 3}, {1, 0, 0}, {0, 1, 0});
    EXPECT_EQ(Distance(plane.ToGlobal({1, 2, 3}), {2, 4, 3}), 0);
    // The third result is -3 here and for (5, 5, 5): the point's own z drops out and minus the z
    // of the origin remains. With three axes, as below, it is 5 - 3 = 2.
    EXPECT_EQ(Distance(plane.ProjectOnAxes({0, 0, 0}), {-1, -2, -3}), 0);
    EXPECT_EQ(Distance(plane.ProjectOnAxes({5, 5, 5}), {4, 3, -3}), 0);

    const geoDef::vxTijkCoordSystem3d<double> space({1, 2, 3}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    EXPECT_EQ(Distance(space.ToGlobal({1, 2, 3}), {2, 4, 6}), 0);
    EXPECT_EQ(Distance(space.ProjectOnAxes({5, 5, 5}), {4, 3, 2}), 0);
}

TEST(vxTVector3, HasNoDirectionWhenItIsTiny)
{
    // A vector this short yields the zero vector instead of a direction made of rounding errors,
    // so callers can meet a normalized vector of length 0. At 1e-11 the direction is still given.
    EXPECT_EQ(Vector({1e-13, 0, 0}).GetNormalized().GetLength(), 0);
    EXPECT_DOUBLE_EQ(Vector({0, 1e-11, 0}).GetNormalized().y, 1);
}
} // namespace
