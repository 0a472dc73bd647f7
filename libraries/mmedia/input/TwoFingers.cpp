/*
 * Turns pairs of finger places into smoothed steps of shift and zoom. Two successive places of
 * each finger are averaged, and a step compares such an average with the one before. So the first
 * step comes with the fourth place, and then one with every second place.
 */
#include <mmedia/input/TwoFingers.h>

#include <cmath>
#include <utility>

namespace mmedia
{

namespace
{

using Point = TwoFingers::Point;

Point GetMiddle(const Point& a, const Point& b)
{
    return {(a.x + b.x) / 2, (a.y + b.y) / 2};
}

float GetDistance(const std::array<Point, 2>& fingers)
{
    return std::hypot(fingers[1].x - fingers[0].x, fingers[1].y - fingers[0].y);
}

} // namespace

std::optional<TwoFingers::Step> TwoFingers::Move(const Places& places)
{
    const auto toPoint = [](const platform::PixelPoint& place)
    { return Point{static_cast<float>(place.x), static_cast<float>(place.y)}; };
    const Fingers now{toPoint(places[0]), toPoint(places[1])};
    const std::optional<Fingers> before = std::exchange(m_waiting, std::nullopt);
    if (!before)
    {
        m_waiting = now;
        return std::nullopt;
    }
    const Fingers steady{GetMiddle((*before)[0], now[0]), GetMiddle((*before)[1], now[1])};
    const std::optional<Fingers> last = std::exchange(m_last, steady);
    if (!last)
        return std::nullopt;

    const Point from = GetMiddle((*last)[0], (*last)[1]);
    const Point to = GetMiddle(steady[0], steady[1]);
    // Fingers on one spot have no distance to divide by, so the zoom stays 1. Otherwise fingers
    // that part from 100 to 125 pixels give 100 / 125 = 0.8.
    const bool isZoom = GetDistance(*last) > 0 && GetDistance(steady) > 0;
    return Step{.middle = GetMiddle(now[0], now[1]),
                .shift = {to.x - from.x, to.y - from.y},
                .zoom = isZoom ? GetDistance(*last) / GetDistance(steady) : 1};
}

} // namespace mmedia
