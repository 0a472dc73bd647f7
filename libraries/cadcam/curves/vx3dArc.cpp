#include <cadcam/curves/vx3dArc.h>

#include <cadcam/curves/vx3dPoint.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace cadcam
{
namespace
{

} // namespace

template <class T>
T vx3dArc<T>::GetSweepAngle() const noexcept
{
    const Point cross = Cross(m_startVector, m_endVector);
    const T cosine = Dot(m_startVector, m_endVector);
    const T angle =
        cosine == 0 ? T(90) : misc::SafeAtan2(std::sqrt(GetSquaredLength(cross)), cosine) * T(misc::DegreesPerRadian);
    return Dot(m_normal, cross) < 0 ? 360 - angle : angle;
}

template <class T>
T vx3dArc<T>::GetLength() const
{
    return GetSweepAngle() * std::sqrt(GetSquaredLength(m_startVector)) * T(misc::RadiansPerDegree);
}

/// Seen from the centre, the arc is s cos t + w sin t for t from 0 to its sweep, with w at right angles to s. Along an
/// axis this is greatest and smallest where t is the direction of (s, w) or its opposite.
template <class T>
vx3dBoundingBox<T> vx3dArc<T>::ComputeBoundingBox() const
{
    constexpr T HalfTurn = std::numbers::pi_v<T>;
    const T sweep = GetSweepAngle() * T(misc::RadiansPerDegree);
    const Point& s = m_startVector;
    const Point w = Cross(vx3dPoint<T>(m_normal).Normalize().GetPoint(), s);

    vx3dBoundingBox<T> box{s, s};
    box.Extend(m_endVector);
    for (const auto axis : Axes<Point>)
    {
        const T direction = misc::SafeAtan2(w.*axis, s.*axis);
        const T first = direction < 0 ? direction + HalfTurn : direction;
        const T second = first >= HalfTurn ? first - HalfTurn : first + HalfTurn;
        const T extreme = s.*axis * misc::FastCos(first) + w.*axis * misc::FastSin(first);
        for (const auto& [angle, value] : {std::pair(first, extreme), std::pair(second, -extreme)})
        {
            if (angle > sweep)
                continue;
            box.min.*axis = std::min(box.min.*axis, value);
            box.max.*axis = std::max(box.max.*axis, value);
        }
    }
    return {m_centre + box.min, m_centre + box.max};
}

template class vx3dArc<float>;
template class vx3dArc<double>;

} // namespace cadcam
