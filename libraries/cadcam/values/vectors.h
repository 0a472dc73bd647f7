#pragma once

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/values/vxTPoint2d.h>
#include <cadcam/values/vxTPoint3d.h>

#include <cmath>
#include <type_traits>

/// Directions, the angles between them, and planes. A plane is a unit normal n and an offset d: the points p with
/// Dot(n, p) = d.
namespace cadcam
{

/// The same direction with length 1, however short or long the vector is. The length is worked out in double.
/// @throws vxcadcamException NullVector when all coordinates are exactly 0
template <class T>
[[nodiscard]] vxTPoint3d<T> GetNormalized(const vxTPoint3d<T>& vector)
{
    const vxTPoint3d<double> exact{vector.x, vector.y, vector.z};
    T length = static_cast<T>(GetLength(exact));
    if (!std::isnormal(GetSquaredLength(exact)))
    {
        if (vector == vxTPoint3d<T>())
            throw vxcadcamException(codes::NullVector);
        length = std::hypot(vector.x, vector.y, vector.z); // the squares had left the range of the numbers
    }
    return {vector.x / length, vector.y / length, vector.z / length};
}
template <class T>
[[nodiscard]] vxTPoint2d<T> GetNormalized(const vxTPoint2d<T>& vector)
{
    const vxTPoint3d<T> normalized = GetNormalized(vxTPoint3d<T>{vector.x, vector.y, 0});
    return {normalized.x, normalized.y};
}

/// For vectors that may be rounding errors: one no longer than 1e-12 has no direction, and gives (0, 0).
[[nodiscard]] ROVAN_API vxTPoint2d<double> Normalized2d(const vxTPoint2d<double>& vector) noexcept;

/// Whether the squared length of the cross product is at most the tolerance. The vectors are not normalised first.
template <class T>
[[nodiscard]] bool AreParallel(const vxTPoint3d<T>& a, const std::type_identity_t<vxTPoint3d<T>>& b,
                               std::type_identity_t<T> tolerance) noexcept
{
    return GetSquaredLength(Cross(a, b)) <= tolerance;
}

/// Whether the cosine of the angle between the vectors is greater than this one.
/// @throws vxcadcamException NullVector when all coordinates of either are exactly 0
[[nodiscard]] ROVAN_API bool IsSameDirection(const vxTPoint3d<double>& a, const vxTPoint3d<double>& b, double cosine);

/// The angle between the vectors in radians, from 0 to pi; 0 when either has no length.
[[nodiscard]] ROVAN_API float GetVectorAngle(const vxTPoint3d<float>& a, const vxTPoint3d<float>& b) noexcept;

/// The same by the arc cosine, which is less exact near 0 and pi.
/// @throws vxcadcamException NullVector when all coordinates of either are exactly 0
[[nodiscard]] ROVAN_API float GetVectorAngleAcos(const vxTPoint3d<float>& a, const vxTPoint3d<float>& b);

/// The counter-clockwise angle from a to b in radians, in (-pi, pi].
[[nodiscard]] ROVAN_API double GetSignedAngle(const vxTPoint2d<double>& a, const vxTPoint2d<double>& b) noexcept;

/// The clockwise angle from a to b in degrees, in [0, 360).
[[nodiscard]] ROVAN_API double GetClockwiseAngleDeg(const vxTPoint2d<double>& a, const vxTPoint2d<double>& b) noexcept;

/// The counter-clockwise angle from the x axis to the vector in degrees, in [0, 360).
template <class T = double>
[[nodiscard]] ROVAN_API T GetAngleDeg(const vxTPoint2d<T>& vector) noexcept;

/// The point of the plane that is nearest.
template <class T>
[[nodiscard]] vxTPoint3d<T> ProjectPointToPlane(const vxTPoint3d<T>& point,
                                                const std::type_identity_t<vxTPoint3d<T>>& normal,
                                                std::type_identity_t<T> offset) noexcept
{
    return point - (Dot(normal, point) - offset) * normal;
}

[[nodiscard]] inline vxTPoint3d<double> ToPoint3d(const vxTPoint2d<double>& point, double z) noexcept
{
    return {point.x, point.y, z};
}

} // namespace cadcam
