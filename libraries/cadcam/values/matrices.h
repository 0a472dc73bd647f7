#pragma once

#include <cadcam/values/vxMatrix.h>
#include <cadcam/values/vxTPoint2d.h>
#include <cadcam/values/vxTPoint3d.h>

#include <misc/numbers/fasttrigonometry.h>

/// Matrices that turn and mirror, and the questions what a matrix does. Templates exist for float and double.
namespace cadcam
{

/// Turns counter-clockwise about an axis through the origin, seen against its direction. With sine and cosine it is
/// part of each step of a simulation, and so defined here.
/// @param axis of length 1
template <class T>
[[nodiscard]] vxMatrix<T, 4, 4> RotationMatrixAroundAxis(const vxTPoint3d<T>& axis, double degrees) noexcept;
template <class T>
[[nodiscard]] vxMatrix<T, 4, 4> RotationMatrixAroundAxis(const vxTPoint3d<T>& axis,
                                                         const misc::SineAndCosine<T>& angle) noexcept
{
    const auto [x, y, z] = axis;
    const auto [s, c] = angle;
    const T t = 1 - c;
    // clang-format off
    return vxMatrix<T, 4, 4>({(1 - x * x) * c + x * x, t * x * y - s * z,       t * x * z + s * y,       0,
                              t * x * y + s * z,       (1 - y * y) * c + y * y, t * y * z - s * x,       0,
                              t * x * z - s * y,       t * y * z + s * x,       (1 - z * z) * c + z * z, 0,
                              0,                       0,                       0,                       1});
    // clang-format on
}

/// Turns one direction onto the other by the shortest way, then moves. Opposite directions are half a turn apart, about
/// some axis that is perpendicular to both; that axis is the same in the other sense.
/// @throws vxcadcamException NullVector when all coordinates of either direction are exactly 0
template <class T>
[[nodiscard]] vxMatrix<T, 4, 4> RotationMatrixBetweenVectors(const vxTPoint3d<T>& from, const vxTPoint3d<T>& to,
                                                             const vxTPoint3d<T>& translation = {});

/// Turns the plane counter-clockwise about a point.
[[nodiscard]] vxMatrix<double, 3, 3> RotationMatrixAroundPoint(const vxTPoint2d<double>& centre,
                                                               double degrees) noexcept;

/// Mirrors at the plane through the point.
/// @param normal of length 1
[[nodiscard]] vxMatrix<float, 4, 4> CreateMirrorMatrix(const vxTPoint3d<float>& normal,
                                                       const vxTPoint3d<float>& point = {}) noexcept;

/// Whether the matrix keeps all distances, as turning, moving and mirroring do. Its last element doesn't count.
template <class T>
[[nodiscard]] bool IsOrthonormal(const vxMatrix<T, 4, 4>& matrix) noexcept;

/// Whether the matrix turns and moves without mirroring.
template <class T>
[[nodiscard]] bool IsRigidMotion(const vxMatrix<T, 4, 4>& matrix) noexcept;

/// Whether the matrices are the same but for 1e-6 in each element. Their last rows are taken as (0, 0, 0, 1).
[[nodiscard]] bool CompareAffine(const vxMatrix<double, 4, 4>& left, const vxMatrix<double, 4, 4>& right) noexcept;

} // namespace cadcam
