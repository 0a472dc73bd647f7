/*
 * Calculates with angles in degrees by first taking away whole turns and then comparing what is
 * left. PositiveModulo does this for NormalizeAngle360, AngleDistance and IsAngleInRange, while
 * NormalizeAngle180 and GetTurnsToNearest count turns in their own way.
 */
#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace misc
{

template <std::floating_point T>
T PositiveModulo(T value, std::type_identity_t<T> modulus) noexcept
{
    if (modulus == 0)
        return value;
    const T rest = std::fmod(value, modulus) + T(0); // exact, and 0 rather than -0
    if (rest == 0 || (rest < 0) == (modulus < 0))
        return rest;
    // The rest has the sign of the value, so one step of the modulus brings it to the other side:
    // -30 becomes 330 for 360. A rest like -1e-20 is rounded away by the sum, which would give 360
    // itself.
    const T turned = rest + modulus;
    return turned == modulus ? 0 : turned; // after a rest too small to tell
}

template <std::floating_point T>
void NormalizeAngle360(T& angle) noexcept
{
    angle = PositiveModulo(angle, 360);
}

void NormalizeAngle180(double& angle) noexcept
{
    if ((angle > -180 && angle <= 180) || !std::isfinite(angle))
        return;
    // The remainder lies in [-180, 180], so only the lower end has to move: 540 gives -180 and
    // then 180.
    const double rest = std::remainder(angle, 360.0);
    angle = rest <= -180 ? rest + 360 : rest + 0.0; // adding 0 turns -0 into 0
}

template <std::floating_point T>
T AngleDistance(T left, T right) noexcept
{
    // The braces select the overload of minmax that returns values; the one for two references
    // would dangle here. For 350 and 10 the ways are 340 and 20.
    const auto [low, high] = std::minmax({PositiveModulo(left, 360), PositiveModulo(right, 360)});
    return std::min(high - low, low + 360 - high);
}

float AngleDistanceLong(float left, float right) noexcept
{
    const auto [low, high] = std::minmax({left, right});
    return std::max(high - low, low + 360 - high);
}

std::int32_t GetTurnsToNearest(double target, double angle) noexcept
{
    constexpr double Most = std::numeric_limits<std::int32_t>::max();
    const double distance = angle - target;
    if (!(std::abs(distance) > 180))
        return 0;
    // An angle of 540 with target 0 gives 360 / 360 + 1 = 2, so -2 turns lead to -180. The limit
    // keeps the cast defined for huge and infinite distances.
    const double turns = std::min(std::trunc((std::abs(distance) - 180) / 360) + 1, Most);
    return static_cast<std::int32_t>(distance < 0 ? turns : -turns);
}

bool IsAngleInRange(double start, double end, double angle, double tolerance) noexcept
{
    // Has to come before the reduction, after which a way from 10 to 380 would look like 10 to 20.
    if (end - start >= 360 - tolerance)
        return true;
    const double s = PositiveModulo(start, 360);
    const double e = PositiveModulo(end, 360);
    const double a = PositiveModulo(angle, 360);
    const bool isAfterStart = a + tolerance >= s;
    const bool isBeforeEnd = e + tolerance >= a;
    // From 350 to 10 an angle of 5 is only before the end, which is enough when the way leads past
    // 0; 180 is neither.
    const bool leadsPastZero = s + tolerance >= e;
    return (isAfterStart && isBeforeEnd) || (leadsPastZero && (isAfterStart || isBeforeEnd));
}

template <std::floating_point T>
T SafeAcos(T cosine, std::type_identity_t<T> tolerance) noexcept
{
    if (cosine > 1 - tolerance)
        return 0;
    return cosine < tolerance - 1 ? std::numbers::pi_v<T> : std::acos(cosine);
}

template <std::floating_point T>
T SafeAtan2(T y, T x) noexcept
{
    return std::atan2(y, x);
}

// The templates are defined here and not in the header, so another type needs its own line to
// link.
template float PositiveModulo(float, float) noexcept;
template double PositiveModulo(double, double) noexcept;
template void NormalizeAngle360(float&) noexcept;
template void NormalizeAngle360(double&) noexcept;
template float AngleDistance(float, float) noexcept;
template double AngleDistance(double, double) noexcept;
template float SafeAcos(float, float) noexcept;
template double SafeAcos(double, double) noexcept;
template float SafeAtan2(float, float) noexcept;
template double SafeAtan2(double, double) noexcept;

} // namespace misc
