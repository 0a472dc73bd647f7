#pragma once

#include <concepts>

/// Sine, cosine and tangent by polynomials of our own, for float and double.
///
/// Other results are built on them and compared exactly, so their last bits are a promise: they are the same on every
/// machine and with every version of the standard library, and lie within a few units in the last place of the truth for
/// angles of some thousand turns.
namespace misc
{

template <std::floating_point T>
struct SineAndCosine
{
    T sine;
    T cosine;
};

/// Angles are in radians.
template <std::floating_point T>
[[nodiscard]] T FastSin(T angle) noexcept;
template <std::floating_point T>
[[nodiscard]] T FastCos(T angle) noexcept;
template <std::floating_point T>
[[nodiscard]] SineAndCosine<T> FastSinCos(T angle) noexcept;
template <std::floating_point T>
[[nodiscard]] T FastTan(T angle) noexcept;

/// Angles are in degrees; exactly 0 at the quarter turns of the first turn in either direction where the sine or cosine
/// is 0, but not beyond.
template <std::floating_point T>
[[nodiscard]] T SinDeg(T angle) noexcept;
template <std::floating_point T>
[[nodiscard]] T CosDeg(T angle) noexcept;

} // namespace misc
