#pragma once

#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

/// Flutes whose length follows from the shape of the mill.
namespace cadcam
{

/// The given length if the calculated one only differs by rounding, as it does once a tool has been converted to other
/// units: saved and loaded again, such a tool must still fit its shoulder.
[[nodiscard]] inline double KeepIfClose(double given, double calculated)
{
    return std::abs(given - calculated) <= ConversionRounding ? given : calculated;
}

/// The body with flutes that reach at least this high.
[[nodiscard]] inline MillBody WithFlutesUpTo(double height, MillBody body)
{
    body.fluteLength = std::max(body.fluteLength, KeepIfClose(body.fluteLength, height));
    return body;
}

} // namespace cadcam
