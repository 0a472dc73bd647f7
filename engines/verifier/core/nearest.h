#pragma once

#include <engines/collision/core/lanes.h>
#include <engines/verifier/core/Sweep.h>

/// How deep places lie below what a moving body sweeps.
///
/// At one moment, the distance to a convex body is a convex function of the place. Moved without turning, it is also a
/// convex function of place and time together. So its minimum over time can be bracketed: where the tangents at both
/// ends of the bracket meet is the least that it can be. The two tangents, mixed so that time drops out, even bound the
/// minimum for all other places, as a plane.
///
/// Everything here is inlined, so that it is compiled for the instructions of the function that uses it. Each place is
/// treated as if it were alone: the results don't depend on how many are looked at together.
namespace verifier
{

using collision::DotEach;
using collision::Max;
using collision::Min;
using collision::Sqrt;
using collision::Vectors;

/// The distance to the body at one moment. Outside it is above 0.
template <class Lanes>
struct Moment
{
    Lanes value;
    Lanes slope; ///< over time
    Vectors<Lanes> gradient;
};

template <class Lanes>
struct Nearest
{
    Lanes value;
    Vectors<Lanes> gradient;
    Lanes low; ///< the distance of any place p from here is at least low + gradient * (p - here)
};

template <class Lanes>
struct OutlineDistance
{
    Lanes value;
    Lanes outwards; ///< how it grows with the radius
    Lanes upwards;
};

template <class Lanes>
[[gnu::always_inline]] inline OutlineDistance<Lanes> Measure(const LocalSweep& sweep, const Lanes& radius,
                                                             const Lanes& height) noexcept
{
    OutlineDistance<Lanes> result = {Lanes{} - 1e30F, Lanes{}, Lanes{}};
    for (const ConvexOutline::Line& line : sweep.lines)
    {
        const Lanes value = line.normal.radius * radius + line.normal.height * height - line.offset;
        const auto isGreater = value > result.value;
        result.value = isGreater ? value : result.value;
        result.outwards = isGreater ? Lanes{} + line.normal.radius : result.outwards;
        result.upwards = isGreater ? Lanes{} + line.normal.height : result.upwards;
    }
    for (const ConvexOutline::Arc& arc : sweep.arcs)
    {
        const Lanes out = radius - arc.centre.radius;
        const Lanes up = height - arc.centre.height;
        // Between two arcs that join smoothly, rounding must leave no gap. More slack would let in what lies behind the
        // centre, which is inside the body.
        const float bend =
            arc.firstNormal.radius * arc.lastNormal.height - arc.firstNormal.height * arc.lastNormal.radius;
        const float slack = std::min(1e-4F, arc.radius * bend / 2);
        const auto isBetween = (arc.firstNormal.radius * up - arc.firstNormal.height * out >= -slack) &
                               (arc.lastNormal.height * out - arc.lastNormal.radius * up >= -slack);
        if (collision::GetBits(isBetween) == 0)
            continue;
        const Lanes length = Max(Sqrt(out * out + up * up), Lanes{} + 1e-12F);
        const Lanes value = length - arc.radius;
        const auto isGreater = isBetween & (value > result.value);
        const Lanes inverse = 1.0F / length;
        result.value = isGreater ? value : result.value;
        result.outwards = isGreater ? out * inverse : result.outwards;
        result.upwards = isGreater ? up * inverse : result.upwards;
    }
    return result;
}

/// What happens to a body on its way.
enum class Movement
{
    Straight,
    Tilting
};

/// @param place seen from the tip at the start of the way
template <Movement Kind, class Lanes>
[[gnu::always_inline]] inline Moment<Lanes> LookAt(const LocalSweep& sweep, const Vectors<Lanes>& place,
                                                   const Lanes& time) noexcept
{
    Vectors<Lanes> fromTip = {place.x - time * sweep.way[0], place.y, place.z - time * sweep.way[2]};
    if constexpr (Kind == Movement::Straight)
    {
        const Lanes radius = Sqrt(fromTip.x * fromTip.x + fromTip.y * fromTip.y);
        const OutlineDistance<Lanes> distance = Measure(sweep, radius, fromTip.z);
        const Lanes share = distance.outwards / Max(radius, Lanes{} + 1e-12F);
        const Vectors<Lanes> gradient = {share * fromTip.x, share * fromTip.y, distance.upwards};
        return {distance.value, -(gradient.x * sweep.way[0] + gradient.z * sweep.way[2]), gradient};
    }
    else
    {
        fromTip.y -= time * sweep.way[1];
        const Lanes halfway = time - 0.5F;
        const Lanes x = halfway * sweep.tilt[0];
        const Lanes y = halfway * sweep.tilt[1];
        const Lanes z = 1.0F / Sqrt(x * x + y * y + 1.0F);
        const Vectors<Lanes> axis = {x * z, y * z, z};
        const Lanes height = DotEach(fromTip, axis);
        const Vectors<Lanes> across = fromTip - height * axis;
        const Lanes radius = Sqrt(DotEach(across, across));
        const OutlineDistance<Lanes> distance = Measure(sweep, radius, height);
        const Vectors<Lanes> outwards = (1.0F / Max(radius, Lanes{} + 1e-12F)) * across;
        const Vectors<Lanes> gradient = distance.outwards * outwards + distance.upwards * axis;
        const Lanes leaning = outwards.x * sweep.tilt[0] + outwards.y * sweep.tilt[1];
        const Lanes slope = (distance.upwards * radius - distance.outwards * height) * leaning -
                            (gradient.x * sweep.way[0] + gradient.y * sweep.way[1] + gradient.z * sweep.way[2]);
        return {distance.value, slope, gradient};
    }
}

template <class Lanes>
[[gnu::always_inline]] inline Lanes Choose(const auto& condition, const Lanes& yes, const Lanes& no) noexcept
{
    return condition ? yes : no;
}

template <class Lanes>
[[gnu::always_inline]] inline void Replace(const auto& condition, Moment<Lanes>& moment,
                                           const Moment<Lanes>& other) noexcept
{
    moment.value = condition ? other.value : moment.value;
    moment.slope = condition ? other.slope : moment.slope;
    moment.gradient.x = condition ? other.gradient.x : moment.gradient.x;
    moment.gradient.y = condition ? other.gradient.y : moment.gradient.y;
    moment.gradient.z = condition ? other.gradient.z : moment.gradient.z;
}

/// Of what a flat shape passes while the stock turns: see Sweep.
template <class Lanes>
[[gnu::always_inline]] inline Nearest<Lanes> FindNearestFlat(const LocalSweep& sweep,
                                                             const Vectors<Lanes>& place) noexcept
{
    const OutlineDistance<Lanes> distance = Measure(sweep, place.x, place.z);
    return {distance.value, {distance.outwards, Lanes{}, distance.upwards}, distance.value};
}

/// The axis stays and the height, too, so the nearest moment is the one at which the axis is nearest.
template <class Lanes>
[[gnu::always_inline]] inline Nearest<Lanes> FindNearestLevel(const LocalSweep& sweep,
                                                              const Vectors<Lanes>& place) noexcept
{
    const Lanes x = place.x - Min(Max(place.x, Lanes{}), Lanes{} + sweep.way[0]);
    const Lanes radius = Sqrt(x * x + place.y * place.y);
    const OutlineDistance<Lanes> distance = Measure(sweep, radius, place.z);
    const Lanes share = distance.outwards / Max(radius, Lanes{} + 1e-12F);
    return {distance.value, {share * x, share * place.y, distance.upwards}, distance.value};
}

/// A ball with its shank sweeps all that is no further than its radius from a strip: the way of the ball's centre, and
/// what lies above it along the axis.
template <class Lanes>
[[gnu::always_inline]] inline Nearest<Lanes> FindNearestBall(const LocalSweep& sweep,
                                                             const Vectors<Lanes>& place) noexcept
{
    const ConvexOutline::Arc& ball = sweep.arcs.front();
    const float wayX = sweep.way[0];
    const float wayZ = sweep.way[2];
    const float squaredLength = wayX * wayX + wayZ * wayZ;
    const float inverse = squaredLength > 0 ? 1 / squaredLength : 0;
    const float steepness = wayX > 0 ? wayZ / wayX : 0;
    const float lowest = wayX > 0 ? 0 : std::min(wayZ, 0.0F); // of a way along the axis

    const Lanes height = place.z - ball.centre.height;
    const Lanes beside = Min(Max(place.x, Lanes{}), Lanes{} + wayX);
    const auto isAbove = height >= beside * steepness + lowest;
    const Lanes time = Min(Max((place.x * wayX + height * wayZ) * inverse, Lanes{}), Lanes{} + 1.0F);
    const Lanes x = place.x - (isAbove ? beside : time * wayX);
    const Lanes z = isAbove ? Lanes{} : height - time * wayZ;
    const Lanes length = Sqrt(x * x + place.y * place.y + z * z);
    const Lanes share = 1.0F / Max(length, Lanes{} + 1e-12F);
    const Lanes value = length - ball.radius;
    return {value, {share * x, share * place.y, share * z}, value};
}

template <class Lanes>
[[gnu::always_inline]] inline Lanes GetBestTime(const LocalSweep& sweep, const LineTiming& timing,
                                                const Vectors<Lanes>& place) noexcept
{
    if (timing.isFixed)
        return Lanes{} + timing.fixedTime;
    const Lanes beside = Max(place.y, -place.y);
    return Min(Max((place.x + beside * timing.lag) / sweep.way[0], Lanes{}), Lanes{} + 1.0F);
}

/// The least distance to both of two lines of an outline, without the arcs between and beside them: no more than the
/// true one, and exact inside bodies without round edges.
///
/// Where the nearer one decides at its best moment, that is it. Else it is the moment between both at which they are
/// equally far: when the radius has the value that the height demands.
template <class Lanes>
[[gnu::always_inline]] inline Lanes GetLineDistance(const LocalSweep& sweep, const Vectors<Lanes>& place) noexcept
{
    const ConvexOutline::Line& lower = sweep.lines[0];
    const ConvexOutline::Line& upper = sweep.lines[1];
    const float wayX = sweep.way[0];
    const float wayZ = sweep.way[2];
    const Lanes squaredY = place.y * place.y;

    struct Distances
    {
        Lanes lower;
        Lanes upper;
    };
    const auto measure = [&](const Lanes& time) [[gnu::always_inline]]
    {
        const Lanes x = place.x - time * wayX;
        const Lanes radius = Sqrt(x * x + squaredY);
        const Lanes height = place.z - time * wayZ;
        return Distances{lower.normal.radius * radius + lower.normal.height * height - lower.offset,
                         upper.normal.radius * radius + upper.normal.height * height - upper.offset};
    };
    const Lanes lowerTime = GetBestTime(sweep, sweep.timings[0], place);
    const Lanes upperTime = GetBestTime(sweep, sweep.timings[1], place);
    const Distances atLower = measure(lowerTime);
    const Distances atUpper = measure(upperTime);

    // radius = start + growth * time
    const float share = 1 / (upper.normal.radius - lower.normal.radius);
    const float steepness = (lower.normal.height - upper.normal.height) * share;
    const Lanes start = place.z * steepness + (upper.offset - lower.offset) * share;
    const float growth = -wayZ * steepness;
    const float a = wayX * wayX - growth * growth;
    const Lanes b = place.x * wayX + start * growth;
    const Lanes c = place.x * place.x + squaredY - start * start;
    const Lanes root = Sqrt(Max(b * b - a * c, Lanes{}));
    const Lanes sum = b + (b >= 0.0F ? root : -root);
    const Lanes first = sum / (a != 0 ? a : 1e-30F);
    const Lanes second = c / (sum != 0.0F ? sum : Lanes{} + 1e-30F);
    const Lanes earliest = Min(lowerTime, upperTime);
    const Lanes latest = Max(lowerTime, upperTime);
    const auto clamp = [&](const Lanes& time) [[gnu::always_inline]] { return Min(Max(time, earliest), latest); };
    const Distances atFirst = measure(clamp(first));
    const Distances atSecond = measure(clamp(second));
    const Lanes between = Min(Max(atFirst.lower, atFirst.upper), Max(atSecond.lower, atSecond.upper));

    const Lanes atEnds = atLower.lower >= atLower.upper ? atLower.lower : atUpper.upper;
    return (atLower.lower >= atLower.upper) | (atUpper.upper >= atUpper.lower) ? atEnds : between;
}

/// The way of a flat or bull-nosed mill that climbs or plunges while it moves sideways.
///
/// Such a mill is all that is no further than the radius of its edge from a core, a cylinder without end upwards. Let u
/// be how far a place is beside the core, and v how far below it. Both are convex over time, and so is the greater one.
/// Its least value is found directly: where u is least, where v is, or in between where both are equal. When that is
/// below 0, the place gets into the core. Else u and v count together where both are above 0, and the least of
/// (u * u + v * v) / 2, which is smooth, is near.
template <class Lanes>
class CylinderWay
{
public:
    using Comparison = decltype(Lanes() < Lanes());

    [[gnu::always_inline]] inline CylinderWay(const LocalSweep& sweep, const Vectors<Lanes>& place) noexcept
        : m_wayX(sweep.way[0]),
          m_wayZ(sweep.way[2]),
          m_core(sweep.arcs.front().centre.radius),
          m_edge(sweep.arcs.front().radius),
          m_x(place.x),
          m_squaredY(place.y * place.y),
          m_below(sweep.arcs.front().centre.height - place.z)
    {
        const Lanes besideTime = Min(Max(m_x * (1 / m_wayX), Lanes{}), Lanes{} + 1.0F);
        const Lanes belowTime = Lanes{} + (m_wayZ > 0 ? 0.0F : 1.0F);
        const Lanes beside = GetRadius(besideTime) - m_core;
        const Lanes below = m_below + belowTime * m_wayZ;
        const auto isBeside = beside >= m_below + besideTime * m_wayZ;
        const auto isBelow = below >= GetRadius(belowTime) - m_core;

        m_time = isBeside ? besideTime : belowTime;
        m_greater = isBeside ? beside : below;
        m_isEqual = ~(isBeside | isBelow);
        m_isBeside = isBeside;
        if (collision::GetBits(m_isEqual) == 0)
            return;

        // (x - wayX * time)² + y² = (start + wayZ * time)². Of its two solutions, one may have a radius below 0. The
        // true one lies where the side begins to count for more, on a way down, or the end, on a way up.
        const Lanes start = m_below + m_core;
        const float a = (m_wayX - m_wayZ) * (m_wayX + m_wayZ);
        const Lanes b = m_x * m_wayX + start * m_wayZ;
        const Lanes c = m_x * m_x + m_squaredY - start * start;
        const Lanes root = Sqrt(Max(b * b - a * c, Lanes{}));
        const Lanes sum = b + (b >= 0.0F ? root : -root);
        const Lanes first = sum * (1 / (a != 0 ? a : 1e-30F));
        const Lanes second = c / (sum != 0.0F ? sum : Lanes{} + 1e-30F);
        const Lanes solution = (m_wayZ < 0 ? b >= 0.0F : b < 0.0F) ? first : second;
        const Lanes equal = Min(Max(solution, Min(besideTime, belowTime)), Max(besideTime, belowTime));
        m_time = m_isEqual ? equal : m_time;
        m_greater = m_isEqual ? m_below + equal * m_wayZ : m_greater;
    }

    /// No more than the true distance.
    [[nodiscard, gnu::always_inline]] inline Lanes GetLeast() const noexcept { return m_greater - m_edge; }

    /// @param tolerance how much the value may lie above the true one
    /// @param matters the places whose value is wanted
    [[nodiscard, gnu::always_inline]] inline Lanes GetValue(float tolerance, const Comparison& matters) noexcept
    {
        const Comparison isOutside = matters & (m_greater > 0.0F);
        if (collision::GetBits(isOutside) == 0)
            return GetLeast();
        const Look look = Approach(tolerance, isOutside);
        return isOutside ? look.distance - m_edge : GetLeast();
    }

    /// @param y of the place
    [[nodiscard, gnu::always_inline]] inline Nearest<Lanes> GetNearest(float tolerance, const Lanes& y) noexcept
    {
        const Nearest<Lanes> nearest = GetNearest(LookAt(m_time), y);
        if (collision::GetBits(nearest.value - nearest.low > tolerance) == 0)
            return nearest;
        return GetNearest(Approach(tolerance, m_greater > 0.0F), y);
    }

private:
    struct Look
    {
        Lanes x;
        Lanes radius;
        Lanes beside; ///< the core, or 0
        Lanes below;
        Lanes distance; ///< from the core
    };

    [[nodiscard, gnu::always_inline]] inline Lanes GetRadius(const Lanes& time) const noexcept
    {
        const Lanes x = m_x - time * m_wayX;
        return Sqrt(x * x + m_squaredY);
    }

    [[nodiscard, gnu::always_inline]] inline Look LookAt(const Lanes& time) const noexcept
    {
        const Lanes x = m_x - time * m_wayX;
        const Lanes radius = Max(Sqrt(x * x + m_squaredY), Lanes{} + 1e-12F);
        const Lanes beside = Max(radius - m_core, Lanes{});
        const Lanes below = Max(m_below + time * m_wayZ, Lanes{});
        return {x, radius, beside, below, Max(Sqrt(beside * beside + below * below), Lanes{} + 1e-12F)};
    }

    [[nodiscard, gnu::always_inline]] inline Nearest<Lanes> GetNearest(const Look& look, const Lanes& y) const noexcept
    {
        const auto isOutside = m_greater > 0.0F;
        const Lanes inverse = 1.0F / look.radius;
        const Lanes besideSlope = -m_wayX * look.x * inverse;
        // Inside the core, the shares leave no slope when both are equal.
        const Lanes bend = m_wayZ - besideSlope;
        const Lanes equalShare = m_wayZ / (bend != 0.0F ? bend : Lanes{} + 1.0F);
        const Lanes innerShare = m_isEqual ? equalShare : m_isBeside ? Lanes{} + 1.0F : Lanes{};
        const Lanes part = 1.0F / look.distance;
        const Lanes share = isOutside ? look.beside * part : innerShare;
        const Lanes belowShare = isOutside ? look.below * part : 1.0F - innerShare;
        const Lanes slope = share * besideSlope + belowShare * m_wayZ;
        const Lanes left = slope > 0.0F ? m_time : 1.0F - m_time;
        const Lanes value = (isOutside ? look.distance : m_greater) - m_edge;
        const Lanes low = isOutside ? value - Max(slope, -slope) * left : value;
        const Lanes outwards = share * inverse;
        return {value, {outwards * look.x, outwards * y, -belowShare}, low};
    }

    /// Newton's steps, kept between the times that are known to lie on both sides.
    /// @param isOpen the places for which they are done
    [[nodiscard, gnu::always_inline]] inline Look Approach(float tolerance, Comparison isOpen) noexcept
    {
        constexpr int mostSteps = 12;
        Lanes first = {};
        Lanes last = Lanes{} + 1.0F;
        Look look = LookAt(m_time);
        for (int step = 0; step < mostSteps; ++step)
        {
            const Lanes inverse = 1.0F / look.radius;
            const Lanes besideSlope = -m_wayX * look.x * inverse;
            const Lanes slope = look.beside * besideSlope + look.below * m_wayZ;
            const Lanes bend = (look.beside > 0.0F ? besideSlope * besideSlope : Lanes{}) +
                               look.beside * m_squaredY * (m_wayX * m_wayX) * inverse * inverse * inverse +
                               (look.below > 0.0F ? Lanes{} + m_wayZ * m_wayZ : Lanes{});
            first = slope < 0.0F ? m_time : first;
            last = slope > 0.0F ? m_time : last;
            const Lanes wanted = m_time - slope / Max(bend, Lanes{} + 1e-30F);
            const Lanes time = Min(Max(wanted, first), last);
            isOpen = isOpen & (Max(slope, -slope) * Max(time - m_time, m_time - time) > tolerance * look.distance);
            if (collision::GetBits(isOpen) == 0)
                break;
            m_time = isOpen ? time : m_time;
            look = LookAt(m_time);
        }
        return look;
    }

    float m_wayX;
    float m_wayZ;
    float m_core; ///< its radius
    float m_edge; ///< the radius of the edge around it
    Lanes m_x;
    Lanes m_squaredY;
    Lanes m_below; ///< how far the place lies below the core at the start
    Lanes m_time;
    Lanes m_greater;
    Comparison m_isEqual;
    Comparison m_isBeside;
};

/// @param tolerance how much the value may lie above the true one
template <Movement Kind, class Lanes>
[[gnu::always_inline]] inline Nearest<Lanes> FindNearestMoving(const LocalSweep& sweep, const Vectors<Lanes>& place,
                                                               float tolerance) noexcept
{
    constexpr int mostSteps = 24;
    Lanes firstTime = {};
    Lanes lastTime = Lanes{} + 1.0F;
    if (sweep.hasTwoLines)
    {
        // What faces between two directions has its best moment between theirs.
        const Lanes lower = GetBestTime(sweep, sweep.endTimings[0], place);
        const Lanes upper = GetBestTime(sweep, sweep.endTimings[1], place);
        firstTime = Min(lower, upper);
        lastTime = Max(lower, upper);
        if (collision::GetBits(firstTime < lastTime) == 0)
        {
            const Moment<Lanes> only = LookAt<Kind>(sweep, place, firstTime);
            return {only.value, only.gradient, only.value};
        }
    }
    Moment<Lanes> first = LookAt<Kind>(sweep, place, firstTime);
    Moment<Lanes> last = LookAt<Kind>(sweep, place, lastTime);
    Lanes value = Min(first.value, last.value);

    const auto isAtStart = first.slope >= 0.0F;
    const auto isAtEnd = (last.slope <= 0.0F) & ~isAtStart;
    auto isOpen = ~(isAtStart | isAtEnd);
    Lanes low = isAtStart ? first.value : last.value;
    for (int step = 0;; ++step)
    {
        const Lanes bend = isOpen ? last.slope - first.slope : Lanes{} + 1.0F;
        const Lanes meeting =
            (first.value - last.value + last.slope * lastTime - first.slope * firstTime) / bend; // of the tangents
        const Lanes meetingValue = first.value + first.slope * (meeting - firstTime);
        low = isOpen ? meetingValue : low;
        isOpen = isOpen & (value - meetingValue > tolerance);
        if (step == mostSteps || collision::GetBits(isOpen) == 0)
            break;

        // Where the slope would be 0 if it changed evenly: exact on round surfaces, as the tangents are at corners.
        const Lanes even = firstTime - first.slope * (lastTime - firstTime) / bend;
        const Lanes width = lastTime - firstTime;
        const Lanes time =
            Min(Max(step % 2 == 0 ? even : meeting, firstTime + 0.01F * width), lastTime - 0.01F * width);
        const Moment<Lanes> between = LookAt<Kind>(sweep, place, time);
        const auto isRising = between.slope >= 0.0F;
        const auto isNewLast = isOpen & isRising;
        const auto isNewFirst = isOpen & ~isRising;
        Replace(isNewLast, last, between);
        Replace(isNewFirst, first, between);
        lastTime = isNewLast ? time : lastTime;
        firstTime = isNewFirst ? time : firstTime;
        value = isOpen ? Min(value, between.value) : value;
    }

    // The share of each tangent in the plane: the one that leaves no slope.
    const Lanes bend = last.slope - first.slope;
    const Lanes inner = last.slope / (bend > 0.0F ? bend : Lanes{} + 1.0F);
    const Lanes share = isAtStart ? Lanes{} + 1.0F : (isAtEnd ? Lanes{} : inner);
    const Vectors<Lanes> gradient = share * first.gradient + (1.0F - share) * last.gradient;
    return {value, gradient, Min(low, value)};
}

template <class Lanes>
[[gnu::always_inline]] inline Nearest<Lanes> FindNearest(const LocalSweep& sweep, const Vectors<Lanes>& place,
                                                         float tolerance) noexcept
{
    if (sweep.isBall)
        return FindNearestBall(sweep, place);
    if (sweep.isLevel)
        return FindNearestLevel(sweep, place);
    if (sweep.isCylinder)
        return CylinderWay<Lanes>(sweep, place).GetNearest(tolerance, place.y);
    if (sweep.isTilting)
        return FindNearestMoving<Movement::Tilting>(sweep, place, tolerance);
    if (sweep.turningAxis != TurningAxis::None)
        return FindNearestFlat(sweep, place);
    return FindNearestMoving<Movement::Straight>(sweep, place, tolerance);
}

template <class Lanes>
[[gnu::always_inline]] inline Lanes& GetPart(Vectors<Lanes>& vectors, std::size_t axis) noexcept
{
    return axis % 3 == 0 ? vectors.x : axis % 3 == 1 ? vectors.y : vectors.z;
}

/// From the turning axis to the place, along the next two axes.
template <class Lanes>
struct Spoke
{
    Lanes first;
    Lanes second;
    Lanes length;

    [[gnu::always_inline]] Spoke(const LocalSweep& sweep, Vectors<Lanes> offset) noexcept
        : first(GetPart(offset, static_cast<std::size_t>(sweep.turningAxis) + 1) + sweep.fromAxis[0]),
          second(GetPart(offset, static_cast<std::size_t>(sweep.turningAxis) + 2) + sweep.fromAxis[1]),
          length(Sqrt(first * first + second * second))
    {
    }
};

/// Places near the one that the sweep is seen from, turned into its frame.
template <class Lanes>
[[gnu::always_inline]] inline Vectors<Lanes> ToSweep(const LocalSweep& sweep, Vectors<Lanes> offset) noexcept
{
    if (sweep.turningAxis != TurningAxis::None)
        offset = {
            GetPart(offset, static_cast<std::size_t>(sweep.turningAxis)), Spoke<Lanes>(sweep, offset).length, Lanes{}};
    const auto turn = [&](std::size_t i)
    {
        return sweep.axes[i][0] * offset.x + sweep.axes[i][1] * offset.y + sweep.axes[i][2] * offset.z +
               sweep.origin[i];
    };
    return {turn(0), turn(1), turn(2)};
}

/// The gradient in the frame of the sweep, as it is for the place itself.
template <class Lanes>
[[gnu::always_inline]] inline Vectors<Lanes> FromSweep(const LocalSweep& sweep, const Vectors<Lanes>& gradient,
                                                       const Vectors<Lanes>& offset) noexcept
{
    const auto turn = [&](std::size_t i)
    { return sweep.axes[0][i] * gradient.x + sweep.axes[1][i] * gradient.y + sweep.axes[2][i] * gradient.z; };
    if (sweep.turningAxis == TurningAxis::None)
        return {turn(0), turn(1), turn(2)};
    const Spoke<Lanes> spoke(sweep, offset);
    const Lanes share = turn(1) / Max(spoke.length, Lanes{} + 1e-12F);
    const auto axis = static_cast<std::size_t>(sweep.turningAxis);
    Vectors<Lanes> unfolded = {};
    GetPart(unfolded, axis) = turn(0);
    GetPart(unfolded, axis + 1) = share * spoke.first;
    GetPart(unfolded, axis + 2) = share * spoke.second;
    return unfolded;
}

}
