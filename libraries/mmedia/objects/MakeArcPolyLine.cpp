/*
 * Makes a polyline from an arc by turning its start vector about the normal in equal steps. The
 * tolerance and the radius set the largest step, and input that gives no usable number of steps
 * yields an empty line.
 */
#include <mmedia/objects/normals.h>
#include <mmedia/objects/vx3dArcGraphic.h>

#include <misc/core/vxException.h>
#include <misc/numbers/angles.h>

namespace mmedia
{
namespace
{

using Point = cadcam::vxTPoint3d<float>;

/// In degrees, as the sweep.
float GetStepAngle(float sweep, float radius, float tolerance) noexcept
{
    // The angle whose chord strays from the arc by just the tolerance.
    const float largestStep = 2 * std::acos(1 - tolerance / radius) * static_cast<float>(misc::DegreesPerRadian);
    // The added 1 keeps the step below the largest: 90 degrees with at most 30 give 90 / 4 = 22.5.
    return sweep / (sweep / largestStep + 1);
}

} // namespace

cadcam::vx3dPolyLine<float> MakeArcPolyLine(const cadcam::vx3dArc<float>& arc, float tolerance)
{
    const Point start = arc.GetStartVector();
    const Point axis = MakeNormal(arc.GetNormal());
    const Point side = Cross(axis, start);
    if (axis != Point() && start != Point() && side == Point())
        throw misc::vxException(0, u"The NormalVector and the StartVector must not be collinear!");

    const float sweep = arc.GetSweepAngle();
    const float step = GetStepAngle(sweep, GetLength(start), tolerance);
    const float count = sweep / step;
    constexpr float TooMany = 0x1p31f;
    // Written as a negation so that NaN fails too, as from a zero sweep, 0 / 0. The upper bound
    // keeps the cast to int32 in range.
    if (!(count >= 0 && count < TooMany))
        return {};

    constexpr float SamePlace = 1e-12f; // squared
    std::vector<Point> points;
    for (std::int32_t index = 0; index <= static_cast<std::int32_t>(count); ++index)
    {
        const double angle = misc::RadiansPerDegree * step * index;
        const Point point =
            arc.GetCenter() + static_cast<float>(std::cos(angle)) * start + static_cast<float>(std::sin(angle)) * side;
        // Points within a millionth of the last one are dropped.
        if (points.empty() || GetSquaredLength(point - points.back()) > SamePlace)
            points.push_back(point);
    }
    return cadcam::vx3dPolyLine<float>(std::move(points));
}

} // namespace mmedia
