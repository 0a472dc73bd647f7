/*
 * Checks the arcs of barrel-shaped mills by their geometry and not against stored results: points
 * must lie on their circles, and touching circles must have centres as far apart as the difference
 * of their radii. Random barrels cover the cases that have a solution, and a short table covers
 * those that must be refused with the code of the mill concerned.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/tools/revolved/barrelgeometry.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <random>

namespace
{

using namespace cadcam;
using Point = vxTPoint2d<double>;

constexpr double Tolerance = 1e-9; // of lengths up to a thousand

double GetDistance(const Point& a, const Point& b)
{
    return GetLength(a - b);
}

class Random
{
public:
    // Gives a number from smallest up to, but not including, largest.
    double operator()(double smallest, double largest)
    {
        return std::uniform_real_distribution(smallest, largest)(m_engine);
    }

private:
    // Keeps its default seed, so each test starts from the same sequence and a failure can be
    // repeated.
    std::mt19937 m_engine;
};

TEST(BarrelFillet, TouchesTheTipAndTheBarrel)
{
    Random random;
    for (int i = 0; i < 1000; ++i)
    {
        const double radius = random(5, 500);
        // These ranges always leave room for a fillet. With barrel radius R, centre height c and
        // corner radius r, the centres lie sqrt((R - r)² - (c - r)²) apart in x, which is real
        // because r <= c <= R.
        const BarrelArc barrel = {radius, {random(-radius, 5), random(0, radius)}};
        const double cornerRadius = random(0, barrel.centre.y);
        for (const auto& compute : {ComputeBarrelFillet, ComputeBarrelMillFillet})
        {
            const BarrelFillet fillet = compute(barrel, cornerRadius);
            EXPECT_NEAR(GetDistance(fillet.endOnBarrel, barrel.centre), radius, Tolerance);
            EXPECT_NEAR(GetDistance(fillet.endOnBarrel, fillet.centre), cornerRadius, Tolerance);
            EXPECT_NEAR(GetDistance(fillet.centre, barrel.centre), radius - cornerRadius, Tolerance);
            // Exact on purpose: the fillet stands on the tip at y = 0, so its centre is straight
            // above the start and exactly one corner radius high.
            EXPECT_EQ(fillet.startOnTip, Point(fillet.centre.x, 0));
            EXPECT_EQ(fillet.centre.y, cornerRadius);
            // Two circles fit, one on either side of the barrel's centre; the one further out is
            // wanted.
            EXPECT_GE(fillet.centre.x, barrel.centre.x);
        }
    }
}

TEST(BarrelFillet, IsRefusedWhereThereIsNone)
{
    struct Case
    {
        const char* name;
        BarrelArc barrel;
        double cornerRadius;
    };
    // A centre at 12.1 puts the lowest point of the arc 0.1 above the tip. A centre at -11 puts
    // its highest point at 1, and a corner of radius 1 would need centres 12 apart where only 12 -
    // 1 = 11 is possible.
    for (const Case& tested : {Case{"as large as the barrel", {12, {-2, 8}}, 12},
                               Case{"larger", {12, {-2, 8}}, 13},
                               Case{"the barrel ends above the tip", {12, {-2, 12.1}}, 1},
                               Case{"the barrel ends below the corner", {12, {-2, -11}}, 1}})
    {
        EXPECT_THAT([&] { (void)ComputeBarrelFillet(tested.barrel, tested.cornerRadius); },
                    tests::Raises(codes::CantFilletBarrelAdvancedMill))
            << tested.name;
        EXPECT_THAT([&] { (void)ComputeBarrelMillFillet(tested.barrel, tested.cornerRadius); },
                    tests::Raises(codes::CantFilletBarrelMill))
            << tested.name;
    }
}

TEST(BarrelTaper, LeadsFromTheBallToTheWidestPlace)
{
    Random random;
    int count = 0;
    for (int i = 0; i < 1000; ++i)
    {
        BarrelTaper taper{};
        taper.diameter = random(5, 40);
        taper.taperAngle = random(5, 60);
        // Stays below half the diameter, so that the ball is narrower than the mill.
        taper.cornerRadius = random(0.05, 0.45) * taper.diameter;
        taper.profileRadius = random(3, 100) * taper.diameter;
        taper.upperFilletRadius = random(0.01, 0.5) * taper.diameter;
        BarrelTaperGeometry found;
        try
        {
            found = ComputeBarrelTaperGeometry(taper);
        }
        catch (const misc::vxException&) // flat arcs can't lead everywhere
        {
            continue;
        }
        ++count;
        const Point ball(0, taper.cornerRadius);
        const Point centre = found.barrel.centre;
        EXPECT_EQ(found.barrel.radius, taper.profileRadius);
        EXPECT_NEAR(GetDistance(found.startOnBall, ball), taper.cornerRadius, Tolerance);
        EXPECT_NEAR(GetDistance(found.startOnBall, centre), taper.profileRadius, Tolerance);
        // The ball touches the arc from inside, hence the difference of the radii and not their
        // sum.
        EXPECT_NEAR(GetDistance(ball, centre), taper.profileRadius - taper.cornerRadius, Tolerance);
        EXPECT_NEAR(GetDistance(found.endOnFillet, found.upperFilletCentre), taper.upperFilletRadius, Tolerance);
        EXPECT_NEAR(GetDistance(found.endOnFillet, centre), taper.profileRadius, Tolerance);
        // The upper fillet, not the barrel arc, reaches the full radius of the mill.
        EXPECT_NEAR(found.upperFilletCentre.x + taper.upperFilletRadius, taper.diameter / 2, Tolerance);
    }
    // Refused tapers are skipped above, so without this the test would pass even if every one of
    // them were refused.
    EXPECT_GT(count, 500);
}

} // namespace
