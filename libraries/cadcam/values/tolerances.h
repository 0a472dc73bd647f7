#pragma once

#include <concepts>

/// The tolerances that several rooms share, one for each meaning. What only one algorithm knows stands beside it.
namespace cadcam
{

/// What computing may leave of a number that should be 0: a length, an area, an angle in degrees, a sine, a parameter.
/// Points no further apart are in the same place, and a curve no longer has no length.
template <std::floating_point T>
inline constexpr T RoundingOf = std::same_as<T, float> ? T(1e-6) : T(1e-12);
inline constexpr double Rounding = RoundingOf<double>;

/// The same where it grows with the numbers that were computed with: a part of GetScale(curve), say.
inline constexpr double RelativeRounding = 1e-12;

/// The sine up to which directions are parallel: below it, a cross product tells more of rounding than of an axis.
inline constexpr double ParallelSine = 1e-8;

/// Outlines of revolved parts that come so close to each other or to the axis touch there.
inline constexpr double ProfileGap = 1e-5;

/// By how much the dimensions of a tool may miss what they have to fit. Files give them with some six decimals.
inline constexpr double DimensionSlack = 1e-6;

/// What converting a tool to other units leaves between a dimension and those from which it follows.
inline constexpr double ConversionRounding = 1e-9;

/// Coordinates of meshes beyond it mean that something went wrong on the way.
template <std::floating_point T>
inline constexpr T LargestCoordinate = T(3e38);

} // namespace cadcam
