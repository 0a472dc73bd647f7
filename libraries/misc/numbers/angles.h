#pragma once

#include <concepts>
#include <cstdint>
#include <numbers>
#include <type_traits>

/// Arithmetic of angles in degrees, and the inverse functions that forgive arguments a little beyond their range.
///
/// Templates exist for float and double; a float is calculated as float.
namespace misc
{

inline constexpr double RadiansPerDegree = std::numbers::pi / 180;
inline constexpr double DegreesPerRadian = 180 / std::numbers::pi;

/// The value without its whole multiples of the modulus: in [0, modulus), or in (modulus, 0] for a negative modulus.
/// A modulus of 0 gives the value itself.
template <std::floating_point T>
[[nodiscard]] T PositiveModulo(T value, std::type_identity_t<T> modulus) noexcept;

/// Brings the angle into [0, 360).
template <std::floating_point T>
void NormalizeAngle360(T& angle) noexcept;

/// Brings the angle into (-180, 180]. Infinity and what is no number stay as they are.
void NormalizeAngle180(double& angle) noexcept;

/// The shorter way round from one direction to the other, in [0, 180].
template <std::floating_point T>
[[nodiscard]] T AngleDistance(T left, T right) noexcept;

/// The longer way round, for angles that lie within one turn.
[[nodiscard]] float AngleDistanceLong(float left, float right) noexcept;

/// The full turns to add to the angle so that it comes within 180 degrees of the target.
[[nodiscard]] std::int32_t GetTurnsToNearest(double target, double angle) noexcept;

/// Whether the angle lies on the counter-clockwise way from start to end, which may lead past 0. A way of 360 degrees
/// holds every angle, and so does one that is no longer than the tolerance: an axis without limits says 0 to 0.
[[nodiscard]] bool IsAngleInRange(double start, double end, double angle, double tolerance) noexcept;

/// The arc cosine in radians; above 1 - tolerance it is 0, below tolerance - 1 it is pi.
template <std::floating_point T>
[[nodiscard]] T SafeAcos(T cosine, std::type_identity_t<T> tolerance = 0) noexcept;

/// The standard arc tangent, in radians. It leaves the floating-point state of the thread as it is.
template <std::floating_point T>
[[nodiscard]] T SafeAtan2(T y, T x) noexcept;

} // namespace misc
