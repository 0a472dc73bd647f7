#pragma once

#include <platform/export.h>

/// Arithmetic of rotary axes, beside that in misc/numbers/angles.h. Angles are in degrees.
namespace post
{

/// Takes away whole turns, but for those that bring the angle between the limits. Where none do, it stays outside.
[[nodiscard]] ROVAN_API double BringAngleIntoRange(double angle, double minimum, double maximum) noexcept;

/// The weighted sum of two angles. Those nearer to half a turn than to 0 are blended across it: half way from -170 to
/// 170 is 180.
[[nodiscard]] ROVAN_API double BlendAngles(double first, double firstWeight, double second,
                                           double secondWeight) noexcept;

/// How far along the straight line between the tips of two directions is the one that is turned by a part of the angle.
/// @param part from 0 to 1
/// @param angle between the directions in radians, not 0
[[nodiscard]] ROVAN_API double ChordParameterForAngleFraction(double part, double angle) noexcept;

} // namespace post
