/*
 * Turns a flat plate about an axis and returns the covered area of the half-plane as convex
 * pieces. FoldPlate clips the plate to each side of the axis, has Slicer measure distances at
 * ascending places, and joins runs of slices that IsConvex accepts into hulls. A point at height h
 * and t beside the plate's plane lies hypot(h, t) from the axis, so straight edges become curves
 * and need slices between the corners. GetCorners is separate: it makes a polygon of an outline
 * with arcs.
 */
#include <engines/verifier/core/foldplate.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace verifier
{
namespace
{

using Point = cadcam::vxTPoint2d<double>;

/// What a line across the axis meets, by the distance from the axis.
struct Slice
{
    double place; ///< along the axis
    double low;
    double high;
};
using Slices = std::vector<Slice>;

/// The part on one side of the axis, seen from there.
Area TakeSide(const Area& plate, double side)
{
    // Mirroring lets the one test y >= 0 serve both halves. For side -1 it also reverses the order
    // of the corners, which matters neither to CutAt, which takes edges singly, nor to FindHull,
    // which sorts.
    Area taken;
    for (std::size_t i = 0; i < plate.size(); ++i)
    {
        const Point a = {plate[i].x, side * plate[i].y};
        const Point& next = plate[(i + 1) % plate.size()];
        const Point b = {next.x, side * next.y};
        if (a.y >= 0)
            taken.push_back(a);
        // The signs differ here, so the divisor is not 0. From y = 3 to y = -1 the new corner lies
        // 3 / 4 of the way along.
        if ((a.y >= 0) != (b.y >= 0))
            taken.push_back({a.x + a.y / (a.y - b.y) * (b.x - a.x), 0});
    }
    return taken;
}

class Slicer
{
public:
    // The nearest distance is 0 when the thickness spans the plane; from must not exceed to. From
    // -2 to 3 gives 0 and 3, from 2 to 5 gives 2 and 5.
    Slicer(const Area& area, const ConvexOutline::Thickness& thickness)
        : m_area(area),
          m_nearest(std::clamp(0.0, thickness.from, thickness.to)),
          m_furthest(std::max(std::abs(thickness.from), std::abs(thickness.to))),
          m_tolerance(thickness.tolerance)
    {
    }

    /// They stand so close that the area is as good as straight between them.
    [[nodiscard]] Slices Cut() const
    {
        std::vector<double> places;
        for (const Point& corner : m_area)
            places.push_back(corner.x);
        std::ranges::sort(places);
        const auto repeated = std::ranges::unique(places);
        places.erase(repeated.begin(), repeated.end());

        Slices slices;
        for (const double place : places)
        {
            const Slice next = CutAt(place);
            // The last slice is copied because CutBetween appends to the same vector, which may
            // move its elements.
            if (!slices.empty())
                CutBetween(Slice(slices.back()), next, MostHalvings, slices);
            slices.push_back(next);
        }
        return slices;
    }

private:
    [[nodiscard]] Slice CutAt(double place) const
    {
        double low = std::numeric_limits<double>::max();
        double high = 0;
        const auto add = [&](double height)
        {
            low = std::min(low, height);
            high = std::max(high, height);
        };
        for (std::size_t i = 0; i < m_area.size(); ++i)
        {
            const Point& a = m_area[i];
            const Point& b = m_area[(i + 1) % m_area.size()];
            if (a.x == place)
                add(a.y);
            else if ((a.x < place) != (b.x < place) && b.x != place)
                add(a.y + (place - a.x) / (b.x - a.x) * (b.y - a.y));
        }
        // At height 4, a thickness from -2 to 3 gives hypot(4, 0) = 4 and hypot(4, 3) = 5.
        return {place, std::hypot(low, m_nearest), std::hypot(high, m_furthest)};
    }

    // Allows at most 2^12 - 1 = 4095 slices between two neighbouring corners.
    static constexpr int MostHalvings = 12;

    void CutBetween(const Slice& first, const Slice& last, int halvings, Slices& slices) const
    {
        const Slice middle = CutAt((first.place + last.place) / 2);
        const bool isStraight = std::abs(middle.low - (first.low + last.low) / 2) <= m_tolerance / 2 &&
                                std::abs(middle.high - (first.high + last.high) / 2) <= m_tolerance / 2;
        const bool isBetween = first.place < middle.place && middle.place < last.place; // else they are too close
        if (isStraight || !isBetween || halvings == 0)
            return;
        // First half, middle, second half: this order keeps the places ascending, as IsConvex
        // needs them.
        CutBetween(first, middle, halvings - 1, slices);
        slices.push_back(middle);
        CutBetween(middle, last, halvings - 1, slices);
    }

    const Area& m_area;
    double m_nearest;
    double m_furthest;
    double m_tolerance;
};

/// Whether the upper ends of the slices are as good as those of a convex area. The lower ones always are.
bool IsConvex(std::span<const Slice> slices, double tolerance)
{
    const auto getHeight = [](const Slice& a, const Slice& b, double place)
    { return a.high + (place - a.place) / (b.place - a.place) * (b.high - a.high); };
    // The rim is the upper hull of the slices. Heights 0, 4 and 8 with a furthest distance of 3
    // give 3, 5 and 8.54; the line between the outer two passes at 5.77, so the middle one leaves
    // the rim and lies 0.77 below it.
    std::vector<Slice> rim;
    for (const Slice& slice : slices)
    {
        while (rim.size() >= 2 && getHeight(rim[rim.size() - 2], slice, rim.back().place) >= rim.back().high)
            rim.pop_back();
        rim.push_back(slice);
    }
    std::size_t next = 1;
    for (const Slice& slice : slices.subspan(1))
    {
        if (getHeight(rim[next - 1], rim[next], slice.place) - slice.high > tolerance)
            return false;
        next += slice.place == rim[next].place ? 1 : 0;
    }
    return true;
}

} // namespace

Area FindHull(std::vector<Point> points)
{
    std::ranges::sort(points, {}, [](const Point& point) { return std::pair(point.x, point.y); });
    const auto isHollow = [](const Point& a, const Point& b, const Point& c)
    { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x) <= 0; };
    Area hull;
    for (int side = 0; side < 2; ++side)
    {
        const std::size_t first = hull.size();
        for (const Point& point : points)
        {
            // Points on a straight line go, too. The bound first + 2 keeps the second pass from
            // removing corners that the first one found.
            while (hull.size() >= first + 2 && isHollow(hull[hull.size() - 2], hull.back(), point))
                hull.pop_back();
            hull.push_back(point);
        }
        hull.pop_back(); // begins the other side
        std::ranges::reverse(points);
    }
    return hull;
}

Area GetCorners(const ConvexOutline& shape, double tolerance)
{
    constexpr double finest = 1e-4; // of a radius
    Area corners;
    for (const auto& [centre, radius, first, last] : shape.arcs)
    {
        const double start = std::atan2(first.height, first.radius);
        const double turn = std::atan2(first.radius * last.height - first.height * last.radius,
                                       first.radius * last.radius + first.height * last.height);
        // A chord over the angle 2 * acos(1 - part) strays from its arc by part of the radius.
        // With radius 10 and tolerance 0.05, part is 0.005 and the step 0.2, so a quarter turn
        // takes 8 chords. A radius of 0 leaves a single point.
        const double part = std::clamp(tolerance / std::max<double>(radius, 1e-12), finest, 0.5);
        const int count = radius > 0 ? std::max(1, static_cast<int>(std::ceil(turn / (2 * std::acos(1 - part))))) : 0;
        for (int i = 0; i <= count; ++i)
        {
            const double angle = start + turn * i / std::max(count, 1);
            corners.push_back({centre.radius + radius * std::cos(angle), centre.height + radius * std::sin(angle)});
        }
    }
    return corners;
}

std::vector<Area> FoldPlate(const Area& plate, const ConvexOutline::Thickness& thickness)
{
    std::vector<Area> folded;
    for (const double side : {1.0, -1.0})
    {
        const Area area = TakeSide(plate, side);
        if (area.size() < 3)
            continue;
        const Slices slices = Slicer(area, thickness).Cut();
        for (std::size_t first = 0; first + 1 < slices.size();)
        {
            // Two slices are always convex, so each piece advances by at least one and the loop
            // ends. The next piece starts with the slice at which this one stops.
            std::size_t last = first + 1;
            while (last + 1 < slices.size() &&
                   IsConvex(std::span(slices).subspan(first, last + 2 - first), thickness.tolerance))
                ++last;
            std::vector<Point> points;
            for (std::size_t i = first; i <= last; ++i)
            {
                // Only ends shared with a neighbour are moved outwards; the true ends of the area
                // stay in place.
                const double overlap = i == first && first > 0                 ? -thickness.tolerance
                                       : i == last && last + 1 < slices.size() ? thickness.tolerance
                                                                               : 0;
                for (const double height : {slices[i].low, slices[i].high})
                    points.push_back({slices[i].place + overlap, height});
            }
            if (Area hull = FindHull(std::move(points)); hull.size() >= 3)
                folded.push_back(std::move(hull));
            first = last;
        }
    }
    return folded;
}

}
