#pragma once

#include <post/machines/RotaryAxis.h>

/// Where indexing axes can stand. Angles are in degrees.
namespace post
{

/// How near to a stop an angle is as good as there: toolpaths give directions with few digits.
inline constexpr double StopTolerance = FinestIndexing / 10;

/// The nearest one of the axis's stops; the angle itself where any will do.
[[nodiscard]] ROVAN_API double FindStop(const RotaryAxis& axis, double angle);

/// The same, whole turns further where the angle is: that may be beyond the limits until the axis is turned back.
[[nodiscard]] ROVAN_API double FindStopInAnyTurn(const RotaryAxis& axis, double angle);

/// Whether the angle is that of a stop, but for the tolerance. Whole turns don't count.
[[nodiscard]] ROVAN_API bool HasStopAt(const RotaryAxis& axis, double angle);

} // namespace post
