/*
 * Turns a body made of triangles into slabs along a line, and tells how far from the line such a
 * slab lies once it is shifted. CutSlabs first marks the columns where the section may change,
 * then cuts each face once per slab and lets Add merge the sides, and at last measures what isn't
 * empty. FindLimits needs only these measures, while FindDistances goes through the sides. The
 * sides of a section are in no particular order, so whatever uses them has to work side by side.
 */
#include <engines/verifier/core/cutslabs.h>

#include <algorithm>
#include <cmath>

namespace verifier
{
namespace
{

using Point = Slab::Point;

constexpr double SideTolerance = 0.1;     ///< in columns
constexpr std::size_t SidesLookedAt = 16; ///< neighbours mostly come soon one after the other

/// Appends a side, or makes it one with those that it continues.
/// @param tolerance how far these may run from it
void Add(Slab::Side added, double tolerance, std::vector<Slab::Side>& section)
{
    const auto join = [&](const Slab::Side& first, const Slab::Side& second)
    {
        const Point way = second.to - first.from;
        const Point toMiddle = first.to - first.from;
        // This is the distance of the shared point from the new side, times the length of that
        // side. What the old sides already stray is added to it: with a tolerance of 0.1, strays
        // of 0.03 and 0 and a point 0.05 aside, 0.07 is left, and the joined side strays by 0.08.
        const double aside = std::abs(way.x * toMiddle.y - way.y * toMiddle.x);
        const double left = tolerance - std::max(first.stray, second.stray);
        const double squaredLength = way.x * way.x + way.y * way.y;
        if (left < 0 || aside * aside > left * left * squaredLength || squaredLength == 0)
            return false;
        added = {first.from, second.to, tolerance - left + aside / std::sqrt(squaredLength)};
        return true;
    };
    for (std::size_t back = 1; back <= std::min(section.size(), SidesLookedAt);)
    {
        Slab::Side& side = section[section.size() - back];
        if ((side.to == added.from && join(side, added)) || (side.from == added.to && join(added, side)))
        {
            // The joined side now lives in added, so its old place is filled with the last one.
            // The search starts again, since the new end may meet another side.
            side = section.back();
            section.pop_back();
            back = 1;
        }
        else
            ++back;
    }
    section.push_back(added);
}

void MeasureSection(Slab& slab)
{
    // Needs at least one side, so empty slabs must be gone before.
    Point min = slab.section.front().from;
    Point max = min;
    for (const Slab::Side& side : slab.section)
        for (const Point& end : {side.from, side.to})
        {
            min = {std::min(min.x, end.x), std::min(min.y, end.y)};
            max = {std::max(max.x, end.x), std::max(max.y, end.y)};
        }
    slab.middle = 0.5 * (min + max);
    slab.size = 0.5 * (max - min);
    for (const Slab::Side& side : slab.section)
        for (const Point& end : {side.from, side.to})
            slab.radius = std::max(slab.radius, GetLength(end - slab.middle));
}

/// A face that is cut in the middle of some columns.
struct CutFace
{
    std::array<const Vector*, 3> corners; ///< as they follow each other along the line
    Vector outwards;
    int first;
    int end;

    [[nodiscard]] Slab::Side CutAt(double place) const
    {
        // The corners are sorted by x, so the plane meets the edge from a to c and one of the two
        // others. Cutting from the lower x also gives two faces the same point on an edge they
        // share, which Add needs to join their sides.
        const auto& [a, b, c] = corners;
        const auto cut = [&](const Vector& from, const Vector& to) -> Point
        {
            const double length = to.x - from.x; // 0 where an edge stands across the line, just at this place
            const double part = length > 0 ? std::clamp((place - from.x) / length, 0.0, 1.0) : 0;
            return {from.y + part * (to.y - from.y), from.z + part * (to.z - from.z)};
        };
        Slab::Side side = {cut(*a, *c), place < b->x ? cut(*a, *b) : cut(*b, *c)};
        // Outwards has to be on the right of the side, as FindDistances counts turns by its
        // direction.
        if (const Point way = side.to - side.from; way.y * outwards.y < way.x * outwards.z)
            std::swap(side.from, side.to);
        return side;
    }

    /// Whether all cuts through it are the same, or nearly so.
    [[nodiscard]] bool IsAlong(double tolerance) const
    {
        // Over its length the line of the cut shifts by slant divided by the length on the right;
        // multiplying instead avoids dividing by 0.
        const double slant = std::abs(outwards.x) * (corners[2]->x - corners[0]->x);
        return slant <= tolerance * GetLength(Point{outwards.y, outwards.z});
    }
};

} // namespace

std::vector<Slab> CutSlabs(const std::vector<Vector>& points, const std::vector<Skin::Face>& faces, double size,
                           int first, int last)
{
    const double tolerance = SideTolerance * size;
    // With a size of 2, column 2 has its middle at 5: a place of 5 gives 2, and 5.1 gives 3.
    // Clamping comes before the cast, so that far places still fit an int.
    const auto getColumn = [&](double place) // the first whose middle isn't before
    { return static_cast<int>(std::ceil(std::clamp(place / size - 0.5, first - 1.0, last + 1.0))); };
    const auto getNumber = [&](int column) { return static_cast<std::size_t>(column - first); };
    std::vector<CutFace> cutFaces;
    std::vector<bool> isOther(getNumber(std::max(last + 2, first))); // than the section before
    for (const Skin::Face& face : faces)
    {
        std::array<const Vector*, 3> corners;
        for (std::size_t i = 0; i < 3; ++i)
            corners[i] = &points[face.corners[i]];
        // Must come before sorting, which loses the order of the corners that the direction
        // depends on.
        const Vector outwards = face.outwards * Cross(*corners[1] - *corners[0], *corners[2] - *corners[0]);
        std::ranges::sort(corners, {}, [](const Vector* corner) { return corner->x; });
        const int start = std::max(getColumn(corners[0]->x), first);
        const int end = std::min(getColumn(corners[2]->x), last + 1);
        // The face passes no middle of a column, as when it stands straight across the line.
        if (start >= end)
            continue;
        const CutFace& cut = cutFaces.emplace_back(CutFace{corners, outwards, start, end});
        // A face along the line changes the section only where it starts and ends, a slanted one
        // in each column.
        const int step = cut.IsAlong(tolerance) ? end - start : 1;
        for (int column = start; column <= end; column += step)
            isOther[getNumber(column)] = true;
    }

    std::vector<Slab> slabs;
    std::vector<std::size_t> slabNumbers; // by column
    for (int column = first; column <= last; ++column)
    {
        if (slabs.empty() || isOther[getNumber(column)])
            slabs.push_back({column, column});
        slabs.back().last = column;
        slabNumbers.push_back(slabs.size() - 1);
    }
    for (const CutFace& face : cutFaces)
        for (int column = face.first; column < face.end;)
        {
            // Slabs begin where a face starts and where it ends, so a face covers a slab wholly or
            // not at all, and one cut in its first column will do.
            Slab& slab = slabs[slabNumbers[getNumber(column)]];
            Add(face.CutAt((column + 0.5) * size), tolerance, slab.section);
            column = slab.last + 1;
        }
    std::erase_if(slabs, [](const Slab& slab) { return slab.section.empty(); });
    std::ranges::for_each(slabs, MeasureSection);
    return slabs;
}

Distances FindLimits(const Slab& slab, const Point& shift)
{
    const Point middle = slab.middle + shift;
    const Point aside = {std::abs(middle.x), std::abs(middle.y)};
    // Box and circle both hold the section, so the tighter bound of the two counts. For a middle
    // at (3, 4), a size of (1, 1) and a radius of 1.2, the box gives 3.61 to 6.40 and the circle
    // 3.8 to 6.2, hence 3.8 to 6.2.
    const Point gap = {std::max(aside.x - slab.size.x, 0.0), std::max(aside.y - slab.size.y, 0.0)};
    const double distance = GetLength(middle);
    return {std::max(GetLength(gap), distance - slab.radius),
            std::min(GetLength(aside + slab.size), distance + slab.radius)};
}

/// A circle that doesn't meet the sides lies inside or outside with any of its points.
std::vector<Distances> FindDistances(const Slab& slab, const Point& shift)
{
    std::vector<Distances> ranges;
    for (const Slab::Side& side : slab.section)
    {
        const Point from = side.from + shift;
        const Point to = side.to + shift;
        const Point way = to - from;
        const double length = way.x * way.x + way.y * way.y;
        const double part = length > 0 ? std::clamp(-(from.x * way.x + from.y * way.y) / length, 0.0, 1.0) : 0.0;
        const Point nearest = from + part * way;
        // Squares keep the order, so roots are taken only once ranges are merged. The furthest
        // place of a side is one of its ends.
        const Distances met = {nearest.x * nearest.x + nearest.y * nearest.y,
                               std::max(from.x * from.x + from.y * from.y, to.x * to.x + to.y * to.y)};
        if (!ranges.empty() && met.Touch(ranges.back())) // mostly: they hang together
            ranges.back() = {std::min(met.low, ranges.back().low), std::max(met.high, ranges.back().high)};
        else
            ranges.push_back(met);
    }
    for (Distances& range : ranges)
        range = {std::sqrt(range.low), std::sqrt(range.high)};
    const auto isInside = [&](double distance)
    {
        int turns = 0;
        for (const Slab::Side& side : slab.section)
        {
            const Point from = side.from + shift;
            const Point to = side.to + shift;
            // Counts the sides that pass above the point (0, distance), by their direction. An end
            // at x = 0 belongs to the right half, so a corner there isn't counted twice, and sides
            // with both ends at one x are left out before the division.
            if ((from.x < 0) != (to.x < 0) && from.y - from.x / (to.x - from.x) * (to.y - from.y) > distance)
                turns += from.x < 0 ? 1 : -1;
        }
        return turns != 0;
    };
    std::ranges::sort(ranges, {}, &Distances::low);
    std::vector<Distances> joined;
    double reached = 0;
    for (Distances range : ranges)
    {
        // No side lies in the gap, so its middle speaks for all of it. Of {1, 2} and {4, 5}, the
        // gaps are tested at 0.5 and 3; if only 3 is inside, {1, 5} results. The gap from 0
        // matters where the line runs within the slab.
        if (range.low > reached && isInside((reached + range.low) / 2))
            range.low = reached;
        if (joined.empty() || range.low > reached)
            joined.push_back(range);
        reached = std::max(reached, range.high);
        joined.back().high = reached;
    }
    return joined;
}

}
