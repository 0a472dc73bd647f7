#pragma once

#include <cadcam/values/vxMatrix.h>

#include <cmath>

namespace cadcam
{

/// A place or a direction in space, of float or double.
template <class T>
struct ROVAN_API vxTPoint3d
{
    T x = 0;
    T y = 0;
    T z = 0;

    template <class U>
    explicit operator vxTPoint3d<U>() const noexcept
    {
        return {static_cast<U>(x), static_cast<U>(y), static_cast<U>(z)};
    }

    /// Exactly the same coordinates.
    bool operator==(const vxTPoint3d&) const = default;

    /// Moves the point to where the matrix puts it. A direction is turned and scaled only; for a place the result is
    /// divided by what the last row gives, unless that is exactly 1.
    void Transform(const vxMatrix<T, 4, 4>& matrix, bool isDirection = false) noexcept
    {
        const vxMatrix<T, 4, 4>& m = matrix;
        const T w = isDirection ? T(0) : T(1);
        const T divisor = m[12] * x + m[13] * y + m[14] * z + m[15] * w;
        *this = {m[0] * x + m[1] * y + m[2] * z + m[3] * w,
                 m[4] * x + m[5] * y + m[6] * z + m[7] * w,
                 m[8] * x + m[9] * y + m[10] * z + m[11] * w};
        if (!isDirection && divisor != 1)
            *this = {x / divisor, y / divisor, z / divisor};
    }

    /// Turns and scales the point, then moves it.
    void Transform(const vxMatrix<T, 3, 3>& matrix, const vxTPoint3d& translation = {}) noexcept
    {
        const vxMatrix<T, 3, 3>& m = matrix;
        *this =
            vxTPoint3d{m[0] * x + m[1] * y + m[2] * z, m[3] * x + m[4] * y + m[5] * z, m[6] * x + m[7] * y + m[8] * z} +
            translation;
    }

    [[nodiscard]] friend T Dot(const vxTPoint3d& a, const vxTPoint3d& b) noexcept
    {
        return a.x * b.x + a.y * b.y + a.z * b.z;
    }
    [[nodiscard]] friend vxTPoint3d Cross(const vxTPoint3d& a, const vxTPoint3d& b) noexcept
    {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
    [[nodiscard]] friend T GetSquaredLength(const vxTPoint3d& a) noexcept { return Dot(a, a); }
    [[nodiscard]] friend T GetLength(const vxTPoint3d& a) noexcept { return std::sqrt(Dot(a, a)); }

    friend vxTPoint3d operator+(const vxTPoint3d& a, const vxTPoint3d& b) noexcept
    {
        return {a.x + b.x, a.y + b.y, a.z + b.z};
    }
    friend vxTPoint3d operator-(const vxTPoint3d& a, const vxTPoint3d& b) noexcept
    {
        return {a.x - b.x, a.y - b.y, a.z - b.z};
    }
    friend vxTPoint3d operator-(const vxTPoint3d& a) noexcept { return {-a.x, -a.y, -a.z}; }
    friend vxTPoint3d operator*(const T& factor, const vxTPoint3d& a) noexcept
    {
        return {factor * a.x, factor * a.y, factor * a.z};
    }
};

} // namespace cadcam
