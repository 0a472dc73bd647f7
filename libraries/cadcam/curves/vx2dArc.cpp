/*
 * Keeps an arc as angles and radius together with its two end points, which are stored so that
 * exact values given by the caller survive. Changes to radius or angles go through
 * UpdateEndPoints, which works the ends out anew, while Translate, Offset and Reverse carry the
 * stored ends along. Reverse leaves the stored angles alone and flips m_isReversed; code that
 * needs the direction of travel must therefore use GetStartAngle and GetSweepAngle instead of the
 * fields.
 */
#include <cadcam/curves/vx2dArc.h>

#include <cadcam/errors/raising.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/core/vxRangeException.h>
#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace cadcam
{
namespace
{

template <class T>
constexpr T LargestRadius = T(1e308);
template <>
constexpr float LargestRadius<float> = 3e38F;

template <class T>
constexpr std::u16string_view Constructor = u"cadcam::vx2dArc<double>::vx2dArc";
template <>
constexpr std::u16string_view Constructor<float> = u"cadcam::vx2dArc<float>::vx2dArc";

// NaN fails both comparisons and so raises the exception, as values beyond the limits do.
template <class T>
T GetChecked(T value, T minimum, T maximum)
{
    if (value >= minimum && value <= maximum)
        return value;
    throw misc::vxRangeException<T>(minimum, maximum, value, 0);
}

template <class T>
T GetDistance(const vxTPoint2d<T>& a, const vxTPoint2d<T>& b) noexcept
{
    return GetLength(b - a);
}

/// How far end points may lie from where the rest of the arc has them.
template <class T>
T GetTolerance(const vx2dArc<T>& arc, const vxTPoint2d<T>& start, const vxTPoint2d<T>& end) noexcept
{
    // Rounding errors grow with the size of the numbers, and so does this tolerance. The 1 keeps
    // it above zero when all the lengths are 0.
    return (GetLength(arc.GetCenter()) + GetLength(start) + 2 * arc.GetRadius() + GetLength(end) + 1) * RoundingOf<T>;
}

} // namespace

template <class T>
vx2dArc<T>::vx2dArc(const Point& centre, T radius, T startAngle, T sweepAngle)
    : m_centre(centre), m_radius(GetChecked<T>(radius, 0, LargestRadius<T>))
{
    SetAngles(startAngle, sweepAngle);
}

template <class T>
vx2dArc<T>::vx2dArc(const Point& centre, T radius, T startAngle, T sweepAngle, const Point& start, const Point& end)
    : vx2dArc(centre, radius, startAngle, sweepAngle)
{
    const T tolerance = GetTolerance(*this, start, end);
    // Negated rather than written with >, so that NaN in an end point counts as a conflict.
    if (!(GetDistance(m_start, start) <= tolerance && GetDistance(m_end, end) <= tolerance))
        ThrowAt(Constructor<T>, u"Arc end points are in conflict with other data.");
    m_start = start;
    m_end = end;
}

template <class T>
vx2dArc<T>::vx2dArc(const Point& centre, const Point& start, const Point& end, bool isClockwise)
{
    const T startAngle = GetAngleDeg(start - centre);
    // The plain difference may run the wrong way round; a full turn corrects it. From 270 to 90
    // degrees it is -180: right for clockwise, while counter-clockwise gives -180 + 360 = 180.
    // With equal ends it is 0, which becomes -360 for clockwise and stays 0 otherwise.
    T sweepAngle = GetAngleDeg(end - centre) - startAngle;
    if ((sweepAngle < 0) != isClockwise)
        sweepAngle += isClockwise ? T(-360) : T(360);

    const T toStart = GetDistance(centre, start);
    const T toEnd = GetDistance(centre, end);
    *this = vx2dArc(centre, (toStart + toEnd) / 2, startAngle, sweepAngle);

    const T tolerance = GetTolerance(*this, start, end);
    if (!(std::abs(toStart - m_radius) <= tolerance && std::abs(toEnd - m_radius) <= tolerance))
        throw misc::vxException(0,
                                u"Provided start/end points to Arc constructor are in different distance from center.");
    // Replaces the ends worked out from the angles, which may be off by rounding, with the given
    // ones.
    m_start = start;
    m_end = end;
}

template <class T>
T vx2dArc<T>::GetStartAngle() const noexcept
{
    if (!m_isReversed || IsFullCircle())
        return m_startAngle;
    // A reversed arc starts where the stored angles end: 300 with a sweep of 90 gives 390,
    // normalized to 30. A full circle needs none of this, since it ends where it starts.
    T angle = m_startAngle + m_sweepAngle;
    misc::NormalizeAngle360(angle);
    return angle;
}

template <class T>
void vx2dArc<T>::SetRadius(T radius)
{
    m_radius = GetChecked<T>(radius, 0, LargestRadius<T>);
    UpdateEndPoints();
}

template <class T>
void vx2dArc<T>::SetStartAngle(T angle)
{
    // The sweep is read in the direction of travel before SetAngles clears m_isReversed, so a
    // reversed arc goes on running the same way.
    SetAngles(angle, GetSweepAngle());
}

template <class T>
void vx2dArc<T>::SetSweepAngle(T angle)
{
    SetAngles(GetStartAngle(), angle);
}

template <class T>
void vx2dArc<T>::Translate(const Point& vector) noexcept
{
    m_centre = m_centre + vector;
    m_start = m_start + vector;
    m_end = m_end + vector;
}

template <class T>
void vx2dArc<T>::Offset(T distance)
{

    // The left side of a counter-clockwise arc faces the centre, so moving there shrinks the
    // radius. It becomes negative once the arc passes the centre.
    T radius = GetSweepAngle() > 0 ? m_radius - distance : m_radius + distance;
    if (std::abs(radius) <= RoundingOf<T>)
        radius = 0;
    const auto move = [&](const Point& end)
    { return radius == 0 ? m_centre : m_centre + radius * GetNormalized(end - m_centre); };
    // Both ends are worked out before a field changes, because normalizing throws for an end that
    // lies on the centre. The range check below comes before the first assignment, too.
    const Point start = move(m_start);
    const Point end = move(m_end);

    m_radius = GetChecked<T>(std::abs(radius), 0, LargestRadius<T>);
    // Past the centre the arc lies on the opposite side. With radius 2, start angle 0, sweep 90
    // and distance 5, the radius is -3: it is stored as 3 and the start angle becomes 180.
    // Choosing the sign this way keeps the angle within 0 to 360.
    if (radius < 0)
        m_startAngle += m_startAngle < 180 ? 180 : -180;
    m_start = start;
    m_end = end;
}

template <class T>
void vx2dArc<T>::SetAngles(T startAngle, T sweepAngle)
{
    // Both values are checked before either is stored, so a refused one leaves the arc unchanged.
    const T checkedStart = GetChecked<T>(startAngle, 0, 360);
    m_sweepAngle = GetChecked<T>(sweepAngle, -360, 360);
    m_startAngle = checkedStart;
    m_isReversed = false;
    UpdateEndPoints();
}

template <class T>
bool vx2dArc<T>::IsFullCircle() const noexcept
{
    return std::abs(m_sweepAngle) == 360;
}

template <class T>
void vx2dArc<T>::UpdateEndPoints() noexcept
{
    m_start = GetPointAtAngle(m_startAngle);
    // Copied for a full circle, so that both ends are equal to the last bit.
    m_end = IsFullCircle() ? m_start : GetPointAtAngle(m_startAngle + m_sweepAngle);
    if (m_isReversed)
        std::swap(m_start, m_end);
}

template <class T>
auto vx2dArc<T>::GetPointAtAngle(T angle) const noexcept -> Point
{
    if (angle > 360) // where the sines of quarter turns aren't exactly 0 any more
        angle -= 360;
    return m_centre + m_radius * Point{misc::CosDeg(angle), misc::SinDeg(angle)};
}

template <class T>
vx2dBoundingBox<T> vx2dArc<T>::GetBoundingBox() const
{
    constexpr std::array<Point, 4> QuarterTurns = {{{1, 0}, {0, 1}, {-1, 0}, {0, -1}}};
    vx2dBoundingBox<T> box = GetSegmentBoundingBox(m_start, m_end);

    const T from = GetStartAngle();
    // The braces matter: this form of minmax returns values, while the one with two arguments
    // would return references, one of them to a temporary that is already gone.
    const auto [low, high] = std::minmax({from, from + GetSweepAngle()});
    // The box of the two ends grows by each quarter turn strictly between them. From 350 to 370
    // degrees that is quarter 4, at 360, and 4 & 3 = 0 selects {1, 0}. Negative quarters work as
    // well: -1 & 3 = 3 selects {0, -1}, the point at 270.
    for (int quarter = -3; quarter < 8; ++quarter) // 360 degrees either way from a start in 0 to 360
        if (low < T(90 * quarter) && T(90 * quarter) < high)
            box.Extend(m_centre + m_radius * QuarterTurns[quarter & 3]);
    return box;
}

template <class T>
T vx2dArc<T>::GetLength() const
{
    return std::abs(m_sweepAngle) * (m_radius * T(misc::RadiansPerDegree));
}

template <class T>
void vx2dArc<T>::Reverse()
{
    // Leaving the angles untouched avoids rounding: reversing twice restores the arc exactly.
    m_isReversed = !m_isReversed;
    std::swap(m_start, m_end);
}

template class vx2dArc<float>;
template class vx2dArc<double>;

} // namespace cadcam
