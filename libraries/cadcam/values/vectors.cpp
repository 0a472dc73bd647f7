/*
 * Measures angles between vectors and compares or normalises directions. Most angles come from a
 * cross and a dot product through GetDirection, in radians; the functions in degrees then bring
 * them into one full turn.
 */
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

namespace cadcam
{

namespace
{

/// The arc tangent without the meaning of -0, which would turn a direction round or leave the promised range.
template <class T>
T GetDirection(T y, T x) noexcept
{
    // Adding 0 makes +0 of -0 and changes no other number. For y = -0 and x = -1 the angle is thus
    // pi, not -pi.
    return misc::SafeAtan2(y + T(0), x + T(0));
}

} // namespace

vxTPoint2d<double> Normalized2d(const vxTPoint2d<double>& vector) noexcept
{
    constexpr double Shortest = 1e-12;
    const double length = GetLength(vector);
    // A length that is not a number fails this comparison too and gives (0, 0).
    return length > Shortest ? vxTPoint2d<double>{vector.x / length, vector.y / length} : vxTPoint2d<double>();
}

bool IsSameDirection(const vxTPoint3d<double>& a, const vxTPoint3d<double>& b, double cosine)
{
    return Dot(GetNormalized(a), GetNormalized(b)) > cosine;
}

float GetVectorAngle(const vxTPoint3d<float>& a, const vxTPoint3d<float>& b) noexcept
{
    const vxTPoint3d<double> exactA(a); // for products beyond the range of float
    const vxTPoint3d<double> exactB(b);
    // Both products carry the same factor, the two lengths multiplied, so nothing needs
    // normalising.
    return static_cast<float>(GetDirection(GetLength(Cross(exactA, exactB)), Dot(exactA, exactB)));
}

float GetVectorAngleAcos(const vxTPoint3d<float>& a, const vxTPoint3d<float>& b)
{
    return misc::SafeAcos(Dot(GetNormalized(a), GetNormalized(b)));
}

double GetSignedAngle(const vxTPoint2d<double>& a, const vxTPoint2d<double>& b) noexcept
{
    return GetDirection(Cross(a, b), Dot(a, b));
}

double GetClockwiseAngleDeg(const vxTPoint2d<double>& a, const vxTPoint2d<double>& b) noexcept
{
    // The minus turns counter-clockwise into clockwise: from (1, 0) to (0, 1) gives -90, then 270.
    double angle = GetSignedAngle(a, b) * -misc::DegreesPerRadian;
    misc::NormalizeAngle360(angle);
    return angle;
}

template <class T>
T GetAngleDeg(const vxTPoint2d<T>& vector) noexcept
{
    T angle = GetDirection(vector.y, vector.x) * T(misc::DegreesPerRadian);
    misc::NormalizeAngle360(angle);
    return angle;
}

template float GetAngleDeg(const vxTPoint2d<float>&) noexcept;
template double GetAngleDeg(const vxTPoint2d<double>&) noexcept;

} // namespace cadcam
