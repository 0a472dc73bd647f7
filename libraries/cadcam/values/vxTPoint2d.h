#pragma once

#include <platform/export.h>

#include <cmath>

namespace cadcam
{

/// A place or a direction in the plane, of float or double.
template <class T>
struct ROVAN_API vxTPoint2d
{
    T x = 0;
    T y = 0;

    /// Exactly the same coordinates.
    bool operator==(const vxTPoint2d&) const = default;

    [[nodiscard]] friend T Dot(const vxTPoint2d& a, const vxTPoint2d& b) noexcept { return a.x * b.x + a.y * b.y; }

    /// Positive when b points to the left of a.
    [[nodiscard]] friend T Cross(const vxTPoint2d& a, const vxTPoint2d& b) noexcept { return a.x * b.y - a.y * b.x; }

    [[nodiscard]] friend T GetSquaredLength(const vxTPoint2d& a) noexcept { return Dot(a, a); }
    [[nodiscard]] friend T GetLength(const vxTPoint2d& a) noexcept { return std::sqrt(Dot(a, a)); }

    friend vxTPoint2d operator+(const vxTPoint2d& a, const vxTPoint2d& b) noexcept { return {a.x + b.x, a.y + b.y}; }
    friend vxTPoint2d operator-(const vxTPoint2d& a, const vxTPoint2d& b) noexcept { return {a.x - b.x, a.y - b.y}; }
    friend vxTPoint2d operator-(const vxTPoint2d& a) noexcept { return {-a.x, -a.y}; }
    friend vxTPoint2d operator*(const T& factor, const vxTPoint2d& a) noexcept { return {factor * a.x, factor * a.y}; }
};

} // namespace cadcam
