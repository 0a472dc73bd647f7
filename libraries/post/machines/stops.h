#pragma once

#include <post/machines/RotaryAxis.h>

/// Where indexing axes can stand. Angles are in degrees.
namespace post
{

/// The nearest one of the axis's stops; the angle itself where any will do.
[[nodiscard]] ROVAN_API double FindStop(const RotaryAxis& axis, double angle);

/// Whether the angle is that of a stop, but for a hundredth of a degree: toolpaths give directions with few digits.
/// Whole turns don't count.
[[nodiscard]] ROVAN_API bool HasStopAt(const RotaryAxis& axis, double angle);

} // namespace post
