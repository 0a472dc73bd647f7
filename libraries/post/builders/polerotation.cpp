#include <post/builders/polerotation.h>

#include <post/moves/limits.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace post
{
namespace
{

using Point = vxMachDef::Point;
using GetPoint = std::function<Point(double)>;

constexpr std::array Coordinates = {&Point::x, &Point::y, &Point::z};

bool IsInside(const LinearAxes& axes, const Point& point)
{
    return std::ranges::all_of(Coordinates,
                               [&](auto coordinate)
                               {
                                   return point.*coordinate >= axes.minimum.*coordinate - LinearLimitTolerance &&
                                          point.*coordinate <= axes.maximum.*coordinate + LinearLimitTolerance;
                               });
}

/// On the left, on the right, in front of or behind an upright axis: there X or Y is as far out as it gets.
std::optional<double> SolveInPlane(const LinearAxes& axes, const RotaryAxis& table, const GetPoint& getPoint)
{
    if (std::abs(table.direction.z) != 1)
        return {};
    const Point arm = getPoint(0) - table.point;
    const double start = std::atan2(arm.y, arm.x) * misc::DegreesPerRadian;
    for (const double side : {180.0, 0.0, -90.0, 90.0})
        if (const double angle = (side - start) * table.direction.z; IsInside(axes, getPoint(angle)))
            return angle;
    return {};
}

/// Where a linear axis reaches one of its limits between two angles.
std::optional<double> FindLimit(const LinearAxes& axes, const GetPoint& getPoint, double from, double to)
{
    constexpr int MostTrials = 60; // halve the way down to rounding
    for (const auto coordinate : Coordinates)
        for (const double limit : {axes.minimum.*coordinate, axes.maximum.*coordinate})
        {
            const auto isBelow = [&](double angle) { return getPoint(angle).*coordinate < limit; };
            if (isBelow(from) == isBelow(to))
                continue;
            double low = from;
            double high = to;
            for (int trial = 0; trial < MostTrials; ++trial)
            {
                const double middle = (low + high) / 2;
                (isBelow(middle) == isBelow(from) ? low : high) = middle;
            }
            if (IsInside(axes, getPoint(high)))
                return high;
        }
    return {};
}

} // namespace

std::optional<double> FindPoleRotation(const vxMachDef& machine, const RotaryAxis& table, const GetPoint& getPoint,
                                       double previousAngle)
{
    constexpr double Step = 2;
    const LinearAxes& axes = machine.GetLinearAxes();
    if (const auto angle = SolveInPlane(axes, table, getPoint))
        return angle;
    if (IsInside(axes, getPoint(previousAngle)))
        return previousAngle;
    // It may have made room for the last step, too, and goes on from there.
    for (const double next : {previousAngle - Step, previousAngle + Step})
        if (const auto limit = FindLimit(axes, getPoint, previousAngle, next))
            return limit;
    const double start = std::trunc(previousAngle) - 60;
    for (double angle = start; angle < start + 360; angle += Step)
    {
        if (IsInside(axes, getPoint(angle)))
            return angle;
        if (const auto limit = FindLimit(axes, getPoint, angle, angle + Step))
            return limit;
    }
    return {};
}

} // namespace post
