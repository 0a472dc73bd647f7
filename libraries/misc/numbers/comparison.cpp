/*
 * Compares by absolute difference near 0 and by relative difference elsewhere, where a fixed
 * tolerance would lose its meaning.
 */
#include <misc/numbers/comparison.h>

#include <cmath>

namespace misc
{

template <std::floating_point T>
bool IsClose(const T& left, const T& right, const std::type_identity_t<T>& tolerance) noexcept
{
    constexpr T Fraction = std::same_as<T, float> ? T(1e-4) : T(1e-12);
    const T difference = std::abs(left - right);
    if (std::abs(left) <= 2 && std::abs(right) <= 2)
        return difference <= tolerance;
    // As floats, 1000 and 1000.05 are close, at about 5e-5 of either. Equal infinities are not,
    // because their difference is NaN.
    return difference / std::abs(left) <= Fraction && difference / std::abs(right) <= Fraction;
}

template bool IsClose(const float&, const float&, const float&) noexcept;
template bool IsClose(const double&, const double&, const double&) noexcept;

} // namespace misc
