/*
 * Works out in float how one rigid thing stands as seen from another. A matrix becomes a position
 * and a unit quaternion by way of its cleaned axes; the finder then turns the way between the two
 * places back by the rotation of the reference. It remembers the last axes and places: the same
 * input returns the last answer, moved places cost only the new way, and changed axes cost the
 * full conversion.
 */
#include <engines/collision/rigidframes.h>

#include <cadcam/values/vectors.h>

#include <cmath>
#include <cstring>

using Point = cadcam::vxTPoint3d<float>;

namespace
{

// Tiny parts are cleared before the length is taken: (1, 3e-6, 0) becomes (1, 0, 0). The limit is
// absolute, so an axis whose parts are all below 1e-5 ends as zero and has no direction left.
Point GetCleanDirection(const Point& axis)
{
    constexpr float Negligible = 1e-5F;
    const auto clean = [](float value) { return std::abs(value) < Negligible ? 0.0F : value; };
    return cadcam::GetNormalized(Point{clean(axis.x), clean(axis.y), clean(axis.z)});
}

vxQuaternion Normalize(const vxQuaternion& q) noexcept
{
    const float length = std::sqrt(q[0] * q[0] + q[1] * q[1] + q[2] * q[2] + q[3] * q[3]);
    return {q[0] / length, q[1] / length, q[2] / length, q[3] / length};
}

vxQuaternion GetRotation(const vxRigidFrame& frame) noexcept
{
    return {frame.qw, frame.qx, frame.qy, frame.qz};
}

Point GetColumn(const cadcam::vxMatrix<float, 4, 4>& m, std::size_t column)
{
    const float scale = m[15];
    if (scale == 1) // as nearly always
        return {m(0, column), m(1, column), m(2, column)};
    return {m(0, column) / scale, m(1, column) / scale, m(2, column) / scale};
}

vxRigidFrame MakeFrame(const Point& position, const vxQuaternion& rotation) noexcept
{
    return {position.x, position.y, position.z, rotation[0], rotation[1], rotation[2], rotation[3]};
}

/// Takes a fraction of the time that a comparison of numbers takes. What differs is found out anew, so nobody minds
/// whether a 0 has a sign.
template <class Values>
bool HaveSameBits(const Values& one, const Values& other) noexcept
{
    return std::memcmp(&one, &other, sizeof one) == 0;
}

/// From one place to another, turned.
Point GetWay(const vxQuaternion& rotation, const Point& from, const Point& to) noexcept
{
    const Point way = to - from;
    // Without a turn, both ways of calculating it give the same bits, but for the signs of zeros.
    const bool isTurned = rotation != vxQuaternion{1, 0, 0, 0};
    // An infinite coordinate times the zeros of the quaternion gives no number on the long way,
    // and a zero may differ in sign, so neither takes the short cut.
    const bool isExact = !isTurned && std::isfinite(way.x + way.y + way.z) && way.x != 0 && way.y != 0 && way.z != 0;
    return isExact ? way : RotateByQuaternion(rotation, to) - RotateByQuaternion(rotation, from);
}

} // namespace

vxRigidFrame vxRigidFrame::FromMatrix(const cadcam::vxMatrix<float, 4, 4>& m)
{
    return MakeFrame(GetColumn(m, 3), QuaternionFromAxes(GetColumn(m, 0), GetColumn(m, 1), GetColumn(m, 2)));
}

vxQuaternion QuaternionFromAxes(const Point& xAxis, const Point& yAxis, const Point& zAxis)
{
    const Point x = GetCleanDirection(xAxis);
    const Point y = GetCleanDirection(yAxis);
    const Point z = GetCleanDirection(zAxis);
    // From the largest of the four numbers, which is the safest to divide by.
    const float trace = x.x + y.y + z.z;
    // A quarter turn about z has trace 1: w is sqrt(2) / 2 = 0.707, factor is 0.354, and x.y - y.x
    // = 2 gives 0.707 for the last number.
    if (trace > 0)
    {
        const float w = std::sqrt(trace + 1) / 2;
        const float factor = 1 / (4 * w);
        return Normalize({w, (y.z - z.y) * factor, (z.x - x.z) * factor, (x.y - y.x) * factor});
    }
    // With a trace of 0 or less, w may be 0, as in a half turn about x: x.x = 1 and y.y = z.z = -1
    // give largest = 1 and the result {0, 1, 0, 0}.
    if (x.x >= y.y && x.x >= z.z)
    {
        const float largest = std::sqrt(1 + x.x - y.y - z.z) / 2;
        const float factor = 1 / (4 * largest);
        return Normalize({(y.z - z.y) * factor, largest, (y.x + x.y) * factor, (x.z + z.x) * factor});
    }
    if (y.y >= z.z)
    {
        const float largest = std::sqrt(1 - x.x + y.y - z.z) / 2;
        const float factor = 1 / (4 * largest);
        return Normalize({(z.x - x.z) * factor, (y.x + x.y) * factor, largest, (z.y + y.z) * factor});
    }
    const float largest = std::sqrt(1 - x.x - y.y + z.z) / 2;
    const float factor = 1 / (4 * largest);
    return Normalize({(x.y - y.x) * factor, (x.z + z.x) * factor, (z.y + y.z) * factor, largest});
}

// As a turn, the product applies b first and then a.
vxQuaternion MultiplyQuaternions(const vxQuaternion& a, const vxQuaternion& b) noexcept
{
    return Normalize({a[0] * b[0] - (a[1] * b[1] + a[2] * b[2] + a[3] * b[3]),
                      a[0] * b[1] + b[0] * a[1] + (a[2] * b[3] - a[3] * b[2]),
                      a[0] * b[2] + b[0] * a[2] + (a[3] * b[1] - a[1] * b[3]),
                      a[0] * b[3] + b[0] * a[3] + (a[1] * b[2] - a[2] * b[1])});
}

// Keeps lengths for unit quaternions only: {2, 0, 0, 0} would make v four times as long.
Point RotateByQuaternion(const vxQuaternion& q, const Point& v) noexcept
{
    const Point u = {q[1], q[2], q[3]};
    return (q[0] * q[0] - Dot(u, u)) * v + (2 * Dot(u, v)) * u + (2 * q[0]) * Cross(u, v);
}

vxRigidFrame FrameRelativeTo(const cadcam::vxMatrix<float, 4, 4>& reference,
                             const cadcam::vxMatrix<float, 4, 4>& object)
{
    return FrameFinder().Find(reference, object);
}

FrameFinder::Axes FrameFinder::GetAxes(const Matrix& m) noexcept
{
    return {m(0, 0), m(1, 0), m(2, 0), m(0, 1), m(1, 1), m(2, 1), m(0, 2), m(1, 2), m(2, 2), m[15]};
}

vxRigidFrame FrameFinder::Find(const Matrix& reference, const Matrix& object)
{
    const Axes referenceAxes = GetAxes(reference);
    const Axes objectAxes = GetAxes(object);
    const std::array places = {GetColumn(reference, 3), GetColumn(object, 3)};
    if (!HaveSameBits(m_reference, referenceAxes) || !HaveSameBits(m_object, objectAxes))
    {
        const vxRigidFrame from = vxRigidFrame::FromMatrix(reference);
        const vxRigidFrame to = vxRigidFrame::FromMatrix(object); // either may raise: then all stays as it was
        // For a unit quaternion, reversing the vector part gives the opposite turn.
        m_back = {from.qw, -from.qx, -from.qy, -from.qz};
        m_rotation = MultiplyQuaternions(m_back, GetRotation(to));
        m_reference = referenceAxes;
        m_object = objectAxes;
    }
    else if (places == m_places)
        return m_found;
    m_places = places;
    // A reference at (10, 0, 0) with a quarter turn about z and an object at (10, 5, 0) give the
    // position (5, 0, 0).
    m_found = MakeFrame(GetWay(m_back, places[0], places[1]), m_rotation);
    return m_found;
}

bool AreFramesEqual(const vxRigidFrame& a, const vxRigidFrame& b) noexcept
{
    // That is a distance of 1e-6. The quaternions must match number for number, so q and -q count
    // as different although they mean the same turn.
    constexpr double SquaredTolerance = 1e-12;
    const cadcam::vxTPoint3d<double> between = {
        double{a.x} - double{b.x}, double{a.y} - double{b.y}, double{a.z} - double{b.z}};
    return GetSquaredLength(between) <= SquaredTolerance && GetRotation(a) == GetRotation(b);
}
