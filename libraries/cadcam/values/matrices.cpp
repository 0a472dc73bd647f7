/*
 * Builds the matrices that turn and mirror, and tests what a given matrix does. Points are taken
 * as columns, so a translation stands in the last column. Turning one vector onto another goes
 * through RotateOnto in double; this and the version by degrees both end in the header's overload
 * that takes sine and cosine.
 */
#include <cadcam/values/matrices.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <type_traits>

namespace cadcam
{

namespace
{

/// Up to a sign the same for a vector and its opposite.
vxTPoint3d<double> GetPerpendicular(const vxTPoint3d<double>& unitVector)
{
    const vxTPoint3d<double>& v = unitVector;
    // Keeps the larger of x and z in the result, which is then at least about 0.7 long. For (1, 0,
    // 0) the other formula would give a null vector, on which GetNormalized throws.
    const bool isSteep = std::abs(v.z) > std::abs(v.x);
    return GetNormalized(isSteep ? vxTPoint3d<double>{0, v.z, -v.y} : vxTPoint3d<double>{-v.y, v.x, 0});
}

// Both vectors must have length 1: only then are the lengths of the products below the sine and
// cosine of the angle.
vxMatrix<double, 4, 4> RotateOnto(const vxTPoint3d<double>& from, const vxTPoint3d<double>& to)
{
    const vxTPoint3d<double> axis = Cross(from, to);
    const double sine = GetLength(axis);
    const double cosine = Dot(from, to);
    if (sine > ParallelSine)
        return RotationMatrixAroundAxis(GetNormalized(axis), {sine, cosine});
    // The cross product is too short here to give an axis. From (0, 0, 1) to (0, 0, -1) the half
    // turn goes about (0, 1, 0).
    return cosine > 0 ? vxMatrix<double, 4, 4>() : RotationMatrixAroundAxis(GetPerpendicular(from), {0, -1});
}

} // namespace

template <class T>
vxMatrix<T, 4, 4> RotationMatrixAroundAxis(const vxTPoint3d<T>& axis, double degrees) noexcept
{
    // A pair in braces can't become a double, so this calls the overload for sine and cosine and
    // not itself.
    return RotationMatrixAroundAxis<T>(axis,
                                       {static_cast<T>(misc::SinDeg(degrees)), static_cast<T>(misc::CosDeg(degrees))});
}

template <class T>
vxMatrix<T, 4, 4> RotationMatrixBetweenVectors(const vxTPoint3d<T>& from, const vxTPoint3d<T>& to,
                                               const vxTPoint3d<T>& translation)
{
    using Exact = vxTPoint3d<double>;
    // Double even for float: rounding in float unit vectors can leave a cross product above
    // ParallelSine, and parallel directions would get an accidental axis.
    vxMatrix<T, 4, 4> matrix(RotateOnto(GetNormalized(Exact(from)), GetNormalized(Exact(to))));
    matrix.SetTranslation(translation);
    return matrix;
}

// clang-format off

vxMatrix<double, 3, 3> RotationMatrixAroundPoint(const vxTPoint2d<double>& centre, double degrees) noexcept
{
    // The last column is the centre minus the turned centre, which keeps the centre in place. With
    // centre (1, 0) and 90 degrees it is (1, -1), and (2, 0) goes to (1, 1).
    const double s = misc::SinDeg(degrees);
    const double c = misc::CosDeg(degrees);
    return vxMatrix<double, 3, 3>({c, -s, centre.y * s - centre.x * c + centre.x,
                                   s, c,  centre.y - (centre.x * s + centre.y * c),
                                   0, 0,  1});
}

vxMatrix<float, 4, 4> CreateMirrorMatrix(const vxTPoint3d<float>& normal, const vxTPoint3d<float>& point) noexcept
{
    const auto [x, y, z] = normal;
    // How far the plane lies from the origin along the normal. With normal (0, 0, 1) and offset 5,
    // z becomes 10 - z: 7 goes to 3, and 5 stays.
    const float offset = Dot(normal, point);
    return vxMatrix<float, 4, 4>({1 - 2 * x * x, -2 * x * y,    -2 * x * z,    2 * x * offset,
                                  -2 * x * y,    1 - 2 * y * y, -2 * y * z,    2 * y * offset,
                                  -2 * x * z,    -2 * y * z,    1 - 2 * z * z, 2 * z * offset,
                                  0,             0,             0,             1});
}

// clang-format on

template <class T>
bool IsOrthonormal(const vxMatrix<T, 4, 4>& matrix) noexcept
{
    for (std::size_t column = 0; column < 3; ++column)
        if (!(std::abs(matrix(3, column)) <= RoundingOf<T>)) // also when it is not a number
            return false;

    // The columns and rows have length 1 and are perpendicular when this part times its transpose
    // is the identity. The translation isn't looked at.
    const vxMatrix<T, 3, 3> rotation = matrix.GetMinor(3, 3);
    vxMatrix<T, 3, 3> transposed = rotation;
    transposed.Transpose();
    return vxMatrix<T, 3, 3>::Multiply(rotation, transposed).IsIdentity(T(1e-5));
}

template <class T>
bool IsRigidMotion(const vxMatrix<T, 4, 4>& matrix) noexcept
{
    return IsOrthonormal(matrix) && std::abs(matrix.GetMinor(3, 3).GetDeterminant() + 1) > RoundingOf<T>;
}

bool CompareAffine(const vxMatrix<double, 4, 4>& left, const vxMatrix<double, 4, 4>& right) noexcept
{
    constexpr std::size_t AllButLastRow = 12;
    // An element that is not a number makes the matrices differ, as its comparison is false.
    return std::equal(left.GetData(),
                      left.GetData() + AllButLastRow,
                      right.GetData(),
                      [](double a, double b) { return std::abs(a - b) <= 1e-6; });
}

// The bodies stand in this source file, so other files can link only to the types listed here.
template vxMatrix<float, 4, 4> RotationMatrixAroundAxis(const vxTPoint3d<float>&, double) noexcept;
template vxMatrix<double, 4, 4> RotationMatrixAroundAxis(const vxTPoint3d<double>&, double) noexcept;
template vxMatrix<float, 4, 4> RotationMatrixBetweenVectors(const vxTPoint3d<float>&, const vxTPoint3d<float>&,
                                                            const vxTPoint3d<float>&);
template vxMatrix<double, 4, 4> RotationMatrixBetweenVectors(const vxTPoint3d<double>&, const vxTPoint3d<double>&,
                                                             const vxTPoint3d<double>&);
template bool IsOrthonormal(const vxMatrix<float, 4, 4>&) noexcept;
template bool IsOrthonormal(const vxMatrix<double, 4, 4>&) noexcept;
template bool IsRigidMotion(const vxMatrix<float, 4, 4>&) noexcept;
template bool IsRigidMotion(const vxMatrix<double, 4, 4>&) noexcept;

} // namespace cadcam
