#pragma once

/// Sine, cosine and tangent by polynomials of our own, for float and double.
///
/// Other results are built on them and compared exactly, so their last bits are a promise: they are the same on every
/// machine and with every version of the standard library, and lie within a few units in the last place of the truth
/// for angles of some thousand turns.
namespace misc
{

template <class T>
struct SineAndCosine
{
    T sine;
    T cosine;
};

/// Angles are in radians.
[[nodiscard]] float FastSin(float angle) noexcept;
[[nodiscard]] double FastSin(double angle) noexcept;
[[nodiscard]] float FastCos(float angle) noexcept;
[[nodiscard]] double FastCos(double angle) noexcept;
[[nodiscard]] SineAndCosine<float> FastSinCos(float angle) noexcept;
[[nodiscard]] SineAndCosine<double> FastSinCos(double angle) noexcept;
[[nodiscard]] float FastTan(float angle) noexcept;
[[nodiscard]] double FastTan(double angle) noexcept;

/// Angles are in degrees. The result is exactly 0 where it should be, up to one turn in either direction but not
/// beyond.
[[nodiscard]] float SinDeg(float angle) noexcept;
[[nodiscard]] double SinDeg(double angle) noexcept;
[[nodiscard]] float CosDeg(float angle) noexcept;
[[nodiscard]] double CosDeg(double angle) noexcept;

/// The angle is in degrees. At quarter turns the result is huge, but finite.
[[nodiscard]] double TanDeg(double angle) noexcept;

} // namespace misc
