#pragma once

#include <cmath>

/// Functions of angles in degrees.
namespace cadcam::degrees
{

constexpr double Radians = 0.017453292519943295;

[[nodiscard]] inline double Sin(double angle)
{
    return std::sin(angle * Radians);
}
[[nodiscard]] inline double Cos(double angle)
{
    return std::cos(angle * Radians);
}
[[nodiscard]] inline double Tan(double angle)
{
    return std::tan(angle * Radians);
}

} // namespace cadcam::degrees
