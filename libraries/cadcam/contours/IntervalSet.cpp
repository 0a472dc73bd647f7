/*
 * Keeps a set of numbers as a sorted list of intervals that neither overlap nor touch. Adding
 * melts whatever meets the new interval into one, and uniting is repeated adding; subtracting and
 * intersecting build a new list and swap it in. The searches in Add rely on the ascending order,
 * so every change has to keep it.
 */
#include <cadcam/contours/IntervalSet.h>

#include <algorithm>
#include <iterator>

namespace cadcam
{
namespace
{

/// Whether some number lies between the two, or is left out by both where they meet.
bool IsApartBefore(const Interval& first, const Interval& second) noexcept
{
    return first.upper < second.lower || (first.upper == second.lower && !first.hasUpper && !second.hasLower);
}

/// Whether all of the first one lies before the second.
bool IsBefore(const Interval& first, const Interval& second) noexcept
{
    // Looser than IsApartBefore: [0, 1) is before [1, 2] but not apart from it, as no number is
    // missing between them.
    return first.upper < second.lower || (first.upper == second.lower && !(first.hasUpper && second.hasLower));
}

void ExtendTo(Interval& interval, const Interval& other) noexcept
{
    if (other.lower < interval.lower)
    {
        interval.lower = other.lower;
        interval.hasLower = other.hasLower;
    }
    else if (other.lower == interval.lower)
        interval.hasLower |= other.hasLower;

    if (other.upper > interval.upper)
    {
        interval.upper = other.upper;
        interval.hasUpper = other.hasUpper;
    }
    else if (other.upper == interval.upper)
        interval.hasUpper |= other.hasUpper;
}

Interval GetCommonPart(const Interval& a, const Interval& b) noexcept
{
    // Of two equal ends, the one that leaves the number out wins. Without a common number the ends
    // cross: [0, 2] and [3, 5] give lower 3 and upper 2, which counts as empty.
    const Interval& lower = a.lower > b.lower || (a.lower == b.lower && !a.hasLower) ? a : b;
    const Interval& upper = a.upper < b.upper || (a.upper == b.upper && !a.hasUpper) ? a : b;
    return {lower.lower, upper.upper, lower.hasLower, upper.hasUpper};
}

} // namespace

void IntervalSet::Add(const Interval& added)
{
    if (added.IsEmpty())
        return;
    const auto first =
        std::ranges::find_if_not(m_intervals, [&](const Interval& i) { return IsApartBefore(i, added); });
    // All from first up to last overlap or touch the new interval: (1, 3) joins [0, 1] and [3, 4]
    // into [0, 4]. An empty range marks the place to insert.
    const auto last =
        std::find_if(first, m_intervals.end(), [&](const Interval& i) { return IsApartBefore(added, i); });
    Interval hull = added;
    std::for_each(first, last, [&](const Interval& joined) { ExtendTo(hull, joined); });
    m_intervals.insert(m_intervals.erase(first, last), hull);
}

void IntervalSet::Subtract(const Interval& removed)
{
    if (removed.IsEmpty())
        return;
    std::vector<Interval> left;
    const auto keep = [&left](const Interval& rest)
    {
        if (!rest.IsEmpty())
            left.push_back(rest);
    };
    for (const Interval& interval : m_intervals)
    {
        if (IsBefore(interval, removed) || IsBefore(removed, interval))
        {
            left.push_back(interval);
            continue;
        }
        // [0, 10] without [3, 5] leaves [0, 3) and (5, 10], so the flags of the removed ends are
        // inverted. A side that is removed entirely comes out empty and is dropped.
        keep({interval.lower, removed.lower, interval.hasLower, !removed.hasLower});
        keep({removed.upper, interval.upper, !removed.hasUpper, interval.hasUpper});
    }
    m_intervals = std::move(left);
}

void IntervalSet::Unite(const IntervalSet& other)
{
    for (const Interval& interval : other.m_intervals)
        Add(interval);
}

void IntervalSet::Intersect(const IntervalSet& other)
{
    // Both lists ascend, so the parts are found in ascending order, and a gap in either list
    // remains a gap.
    std::vector<Interval> common;
    for (const Interval& a : m_intervals)
        for (const Interval& b : other.m_intervals)
            if (const Interval part = GetCommonPart(a, b); !part.IsEmpty())
                common.push_back(part);
    m_intervals = std::move(common);
}

} // namespace cadcam
