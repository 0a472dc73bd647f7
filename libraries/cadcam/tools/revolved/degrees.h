#pragma once

#include <misc/numbers/angles.h>

#include <cmath>

/// Functions of angles in degrees for the outlines of revolved tools. They come from the standard library, and so do
/// the last bits of these outlines; all else takes misc::SinDeg and its like.
namespace cadcam::degrees
{

[[nodiscard]] inline double Sin(double angle)
{
    return std::sin(angle * misc::RadiansPerDegree);
}
[[nodiscard]] inline double Cos(double angle)
{
    return std::cos(angle * misc::RadiansPerDegree);
}
[[nodiscard]] inline double Tan(double angle)
{
    return std::tan(angle * misc::RadiansPerDegree);
}

} // namespace cadcam::degrees
