/*
 * Adds, removes and intersects stretches of a curve in lists without overlaps. The lists come in
 * sorted and leave sorted, so a result can go straight into the next call.
 */
#include <cadcam/cutters/parameterintervals.h>

#include <algorithm>
#include <utility>

namespace intersect
{

void AddParameterInterval(ParameterIntervals& intervals, ParameterInterval added, double tolerance)
{
    if (added.start >= added.end)
        return;
    // First the new interval grows to the far ends of its neighbours, then those it has swallowed
    // are erased. With tolerance 0, adding {0.3, 0.5} to {0, 0.3} and {0.5, 0.8} gives {0, 0.8}.
    for (const auto& [start, end] : intervals)
    {
        if (added.start > start && end + tolerance >= added.start)
            added.start = start;
        if (end > added.end && added.end + tolerance >= start)
            added.end = end;
    }
    std::erase_if(intervals,
                  [&](const ParameterInterval& interval)
                  { return interval.start <= added.end && interval.end >= added.start; });
    intervals.insert(std::ranges::lower_bound(intervals, added.start, {}, &ParameterInterval::start), added);
}

void RemoveParameterInterval(ParameterIntervals& intervals, const ParameterInterval& removed)
{
    if (removed.start >= removed.end)
        return;
    ParameterIntervals left;
    // From {0, 1}, removing {0.4, 0.6} leaves {0, 0.4} and {0.6, 1}. An interval clear of the
    // removed one passes just one of the tests, at full length.
    for (const auto& [start, end] : intervals)
    {
        if (start < std::min(end, removed.start))
            left.push_back({start, std::min(end, removed.start)});
        if (std::max(start, removed.end) < end)
            left.push_back({std::max(start, removed.end), end});
    }
    intervals = std::move(left);
}

ParameterIntervals IntersectParameterIntervals(const ParameterIntervals& first, const ParameterIntervals& second,
                                               double tolerance)
{
    ParameterIntervals common;
    for (const ParameterInterval& a : second)
        for (const ParameterInterval& b : first)
        {
            // The intervals of first ascend, so the later ones begin beyond a as well.
            if (b.start > a.end)
                break;
            const ParameterInterval piece{std::max(a.start, b.start), std::min(a.end, b.end)};
            // The difference is negative when b ends before a starts, so with a tolerance of 0 or
            // more such pairs are dropped too.
            if (piece.end - piece.start > tolerance)
                common.push_back(piece);
        }
    return common;
}

} // namespace intersect
