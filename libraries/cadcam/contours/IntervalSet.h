#pragma once

#include <vector>

namespace cadcam
{

/// A stretch of the real line whose ends belong to it or not.
struct Interval
{
    double lower;
    double upper;
    bool hasLower = true;
    bool hasUpper = true;

    bool operator==(const Interval&) const = default;

    [[nodiscard]] bool IsEmpty() const noexcept { return !(lower < upper || (lower == upper && hasLower && hasUpper)); }
};

/// Stands for all real numbers.
inline constexpr Interval WholeLine{-5e307, 5e307};

/// Numbers that meet a condition. Unlike the parts of curves in cutters, single numbers count.
class IntervalSet
{
public:
    IntervalSet() = default;
    IntervalSet(const Interval& interval) { Add(interval); }

    /// Ascending. Between two of them lies at least one number that belongs to neither.
    [[nodiscard]] const std::vector<Interval>& GetIntervals() const noexcept { return m_intervals; }
    [[nodiscard]] bool IsEmpty() const noexcept { return m_intervals.empty(); }

    void Add(const Interval& added);
    void Subtract(const Interval& removed);
    void Unite(const IntervalSet& other);
    void Intersect(const IntervalSet& other);

    bool operator==(const IntervalSet&) const = default;

private:
    std::vector<Interval> m_intervals;
};

} // namespace cadcam
