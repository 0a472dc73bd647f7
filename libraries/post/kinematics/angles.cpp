/*
 * Does arithmetic on angles that repeat after a whole turn: bringing one between limits, blending
 * two across half a turn, and turning a share of an angle into a share of the chord.
 */
#include <post/kinematics/angles.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/fasttrigonometry.h>

#include <cmath>

namespace post
{

// Adds or takes the fewest turns that reach the nearer limit: 350 becomes -10 for -180 to 180. For
// 0 to 90, 270 would become -90, which misses too, so 270 is returned. Callers must therefore
// check the result. Subtracting Rounding keeps a tiny excess from costing another turn.
double BringAngleIntoRange(double angle, double minimum, double maximum) noexcept
{
    const double rest = std::fmod(angle, 360);
    const auto countTurns = [](double way) { return std::ceil(way / 360 - cadcam::Rounding); };
    const double turned = rest < minimum   ? rest + 360 * countTurns(minimum - rest)
                          : rest > maximum ? rest - 360 * countTurns(rest - maximum)
                                           : rest;
    const bool isReached = turned >= minimum - cadcam::Rounding && turned <= maximum + cadcam::Rounding;
    return isReached ? turned : rest;
}

double BlendAngles(double first, double firstWeight, double second, double secondWeight) noexcept
{
    const bool hasOppositeSigns = (first < 0 && second > 0) || (first > 0 && second < 0);
    const bool isNearHalfTurn =
        std::abs(180 - std::abs(first)) + std::abs(180 - std::abs(second)) <= std::abs(first) + std::abs(second);
    if (!hasOppositeSigns || !isNearHalfTurn)
        return first * firstWeight + second * secondWeight;

    // Equal weights turn -170 and 170 into 190 and 170, hence 180; weights of 0.75 and 0.25 give
    // 185, returned as -175.
    const auto makePositive = [](double angle) { return angle < 0 ? angle + 360 : angle; };
    const double blended = makePositive(first) * firstWeight + makePositive(second) * secondWeight;
    return blended > 180 ? blended - 360 : blended;
}

double ChordParameterForAngleFraction(double part, double angle) noexcept
{
    // By the law of sines, in the triangle of the first direction, the turned one and the chord.
    return misc::FastCos(angle / 2) * misc::FastSin(part * angle) /
           (misc::FastCos(part * angle - angle / 2) * misc::FastSin(angle));
}

} // namespace post
