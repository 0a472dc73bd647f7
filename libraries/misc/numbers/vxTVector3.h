#pragma once

#include <platform/export.h>

#include <cmath>
#include <utility>

namespace mathdef
{

/// A direction or a place in space.
template <class T>
struct ROVAN_API vxTVector3
{
    T x = 0;
    T y = 0;
    T z = 0;

    [[nodiscard]] T GetLength() const { return std::sqrt(Dot(*this, *this)); }

    /// The same direction with length 1. A vector no longer than 1e-12 has none and gives the zero vector.
    [[nodiscard]] vxTVector3 GetNormalized() const
    {
        const T length = GetLength();
        return length > T(1e-12) ? 1 / length * *this : vxTVector3();
    }

    [[nodiscard]] friend T Dot(const vxTVector3& a, const vxTVector3& b)
    {
        return 0 + a.x * b.x + a.y * b.y + a.z * b.z;
    }
    [[nodiscard]] friend vxTVector3 Cross(const vxTVector3& a, const vxTVector3& b)
    {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }

    friend vxTVector3 operator+(const vxTVector3& a, const vxTVector3& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend vxTVector3 operator-(const vxTVector3& a, const vxTVector3& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend vxTVector3 operator-(const vxTVector3& a) { return {-a.x, -a.y, -a.z}; }
    friend vxTVector3 operator*(const T& factor, const vxTVector3& a)
    {
        return {factor * a.x, factor * a.y, factor * a.z};
    }
    friend vxTVector3 operator*(const vxTVector3& a, const T& factor) { return factor * a; }
};

/// Two unit vectors u and w = direction x u, at right angles to the direction and to each other. The direction must
/// have length 1.
template <class T>
[[nodiscard]] std::pair<vxTVector3<T>, vxTVector3<T>> GetOrthonormalPair(const vxTVector3<T>& direction)
{
    const auto& [x, y, z] = direction;
    const vxTVector3<T> u = std::abs(x) >= std::abs(y) ? 1 / std::sqrt(x * x + z * z) * vxTVector3<T>{-z, 0, x}
                                                       : 1 / std::sqrt(y * y + z * z) * vxTVector3<T>{0, z, -y};
    return {u, Cross(direction, u)};
}

} // namespace mathdef
