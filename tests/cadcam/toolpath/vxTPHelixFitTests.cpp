/*
 * Checks that a helix fit takes moves that lie on its helix and turns others away, and that
 * CompareMoves tells moves apart by place and direction. GetMove computes points of a known helix,
 * GetSweep turns a bulge into the matching sweep angle, and MakeFit builds from both a fit that
 * holds two moves near the end of the helix. The tests then add further moves and compare the
 * order of the list or the error text. Bulges of both signs run through the same checks, which
 * covers both senses of rotation.
 */
#include <cadcam/toolpath/comparing.h>
#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vx6axMove.h>
#include <cadcam/toolpath/vxTPHelixFit.h>

#include <tests/support/Exceptions.h>

#include <cmath>
#include <numbers>

namespace
{

using namespace cadcam;
using Move = vxTPHelixFit::Move;
using Point = vxCNCMove::Point;

constexpr double pi = std::numbers::pi;
constexpr double Radius = 20;
// The angle counts in degrees: RefusesOthers tilts a move by 2 degrees, which is just 0.035 in
// radians, and expects a refusal.
constexpr vxTPHelixFit::Tolerances Tolerances{.distance = 0.01, .angle = 1};

const Point Centre{100, -50, 7};

/// On a helix about the z axis that rises by 3 from part 0 to 1, and on which the tool tilts by 60 degrees.
Move GetMove(double sweep, double part, double tilt = 0, double radius = Radius)
{
    const double angle = part * sweep + 0.3;
    // Blends the two end directions in a straight line and takes the angle of the result, which is
    // not an even share of the 60 degrees: part 0.5 gives 30, but part 0.25 gives atan2(0.217,
    // 0.875), about 13.9 and not 15.
    const double tilted = std::atan2(part * std::sin(pi / 3), 1 - part + part * std::cos(pi / 3)) + tilt;
    return misc::MakeAutoPointer<vx3axMove>(Centre +
                                                Point{radius * std::cos(angle), radius * std::sin(angle), 3 * part},
                                            Point{std::sin(tilted), 0, std::cos(tilted)});
}

/// The moves are so near to each other that the straight way between them stays on the helix.
vxTPHelixFit MakeFit(double bulge, double sweep)
{
    // Keeps the two moves 0.05 radians apart whatever the sweep. At radius 20 the chord then
    // strays from the arc by 20 * (1 - cos(0.025)), about 0.006, which is below the tolerance of
    // 0.01.
    const double step = 0.05 / std::abs(sweep);
    return vxTPHelixFit(GetMove(sweep, 0), {0, 0, 1}, bulge, Tolerances, {GetMove(sweep, 1 - step), GetMove(sweep, 1)});
}

constexpr double Bulges[] = {0.2, 1.0, 2.0, -0.5, -1.0, -2.0};

double GetSweep(double bulge)
{
    // A bulge is the tangent of a quarter of the sweep, so 1 gives pi. A negative one gives the
    // rest of the circle the other way round: -0.5 gives 1.85 - 6.28 = -4.43.
    return bulge > 0 ? 4 * std::atan(bulge) : 4 * std::atan(-bulge) - 2 * pi;
}

TEST(vxTPHelixFitTest, TakesMovesThatLieOnIt)
{
    for (const double bulge : Bulges)
    {
        const double sweep = GetSweep(bulge);
        vxTPHelixFit fit = MakeFit(bulge, sweep);
        EXPECT_NEAR(fit.GetHelix().GetBase().sweepAngle, sweep, 1e-12) << bulge;
        EXPECT_NEAR(fit.GetHelix().GetBase().radius, Radius, 1e-9) << bulge;

        const double step = 0.05 / std::abs(sweep);
        const Move second = GetMove(sweep, 1 - 0.8 * step);
        const Move third = GetMove(sweep, 1 - 0.4 * step);
        const Move first = fit.GetMoves()[0];
        const Move last = fit.GetMoves()[1];
        // The place on the helix decides the order, not the method: the move added at the end
        // lands before the last one, and the one added at the begin lands after the first.
        fit.AddMove(third);
        fit.AddMoveAtBegin(second);
        EXPECT_EQ(fit.GetMoves(), (vxTPHelixFit::Moves{first, second, third, last})) << bulge;
    }
}

TEST(vxTPHelixFitTest, RefusesOthers)
{
    constexpr auto OffHelix = u"cadcam::vxTPHelixFit::InsertMove: Move insertion does not approximate anymore to the "
                              u"helix parameters";
    for (const double bulge : Bulges)
    {
        const double sweep = GetSweep(bulge);
        vxTPHelixFit fit = MakeFit(bulge, sweep);
        const double part = 1 - 0.02 / std::abs(sweep);
        // In turn: 0.02 too far out for a tolerance of 0.01, tilted by 2 degrees where 1 is
        // allowed, on the helix but far from its neighbours, and a whole sweep past the end.
        for (const Move& move : {GetMove(sweep, part, 0, Radius + 0.02),
                                 GetMove(sweep, part, 2 * pi / 180),
                                 GetMove(sweep, 0.5),
                                 GetMove(sweep, part + 1)})
            EXPECT_THAT([&] { fit.AddMove(move); }, tests::Raises(0, OffHelix)) << bulge;
        // The move lies on the helix, but index 2 would put it behind the move that ends the
        // helix.
        EXPECT_THAT([&] { fit.InsertMove(2, GetMove(sweep, part)); }, tests::Raises(0, OffHelix)) << bulge;
        EXPECT_EQ(fit.GetMoveCount(), 2U);
    }

    const Move start = GetMove(pi, 0);
    const Move end = GetMove(pi, 1);
    vxTPHelixFit single(start, {0, 0, 1}, 1, Tolerances, {end});
    for (const auto add : {&vxTPHelixFit::AddMove, &vxTPHelixFit::AddMoveAtBegin})
        EXPECT_THAT([&] { (single.*add)(end); },
                    tests::Raises(0,
                                  u"cadcam::vxTPHelixFit::InsertMove: Moves can not be inserted before the first move "
                                  u"of the helix"));
    EXPECT_THAT([&] { return vxTPHelixFit(start, {0, 0, 1}, 1, Tolerances, {}); },
                tests::Raises(0,
                              u"cadcam::vxTPHelixFit::vxTPHelixFit: Invalid helix fit parameters, empty list of points "
                              u"is not allowed"));
}

TEST(CompareMovesTest, LooksAtPlaceAndDirections)
{
    // CompareMoves takes the angle tolerance as a cosine, here of 1 degree, so 0.9 degrees pass
    // and 1.1 do not. The remaining constructor arguments, such as 500 and true, make no
    // difference to it.
    const double cosine = std::cos(pi / 180);
    const auto tilted = [](double degrees)
    { return Point{std::sin(degrees * pi / 180), 0, std::cos(degrees * pi / 180)}; };
    const vx3axMove move({1, 2, 3}, {0, 0, 1});
    EXPECT_TRUE(CompareMoves(move, vx3axMove({1, 2, 3.0099}, tilted(0.9), 500, true, 3, 4), 0.01, cosine));
    EXPECT_FALSE(CompareMoves(move, vx3axMove({1, 2, 3.0101}, {0, 0, 1}), 0.01, cosine));
    EXPECT_FALSE(CompareMoves(move, vx3axMove({1, 2, 3}, tilted(1.1)), 0.01, cosine));
    EXPECT_FALSE(CompareMoves(move, vxCNCMove({1, 2, 3}, {0, 0, 1}), 0.01, cosine)) << "another kind";

    const vx6axMove saw(move, Point{1, 0, 0});
    EXPECT_TRUE(CompareMoves(saw, vx6axMove(move, Point{1, 0, 0}), 0.01, cosine));
    EXPECT_FALSE(CompareMoves(saw, vx6axMove(move, Point{-1, 0, 0}), 0.01, cosine));
}

} // namespace
