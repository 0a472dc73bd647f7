/*
 * Checks interval sets against a simple model, a bit mask of sample numbers. Random operations go
 * to the set and to the mask alike, and after each turn the two must agree and the set's intervals
 * must be in order and apart.
 */
#include <cadcam/contours/IntervalSet.h>

#include <gtest/gtest.h>

#include <bitset>
#include <random>

namespace cadcam
{
namespace
{

/// Whole numbers from 0 to 7 and the gaps between them: enough to hold any set with whole bounds.
using Members = std::bitset<15>;

// Bit i stands for i / 2, so even bits are whole numbers and odd ones the gaps. From 2 to 3 with
// only the lower bound included, bits 4 and 5 are set (2 and 2.5).
Members GetMembers(const Interval& interval)
{
    Members members;
    for (std::size_t i = 0; i < members.size(); ++i)
    {
        const double number = static_cast<double>(i) / 2;
        members[i] = (number > interval.lower || (number == interval.lower && interval.hasLower)) &&
                     (number < interval.upper || (number == interval.upper && interval.hasUpper));
    }
    return members;
}

Members GetMembers(const IntervalSet& set)
{
    Members members;
    for (const Interval& interval : set.GetIntervals())
        members |= GetMembers(interval);
    return members;
}

TEST(IntervalSet, HoldsWhatEveryOperationLeaves)
{
    std::mt19937 random(3);
    const auto makeInterval = [&random]
    {
        // The lower bound may exceed the upper one, so empty intervals are drawn, too.
        return Interval{
            static_cast<double>(random() % 8), static_cast<double>(random() % 8), random() % 2 == 0, random() % 2 == 0};
    };
    IntervalSet set;
    Members expected;
    for (int turn = 0; turn < 20000; ++turn)
    {
        const Interval interval = makeInterval();
        IntervalSet other = interval;
        other.Add(makeInterval());
        switch (random() % 4)
        {
        case 0:
            set.Add(interval);
            expected |= GetMembers(interval);
            break;
        case 1:
            set.Subtract(interval);
            expected &= ~GetMembers(interval);
            break;
        case 2:
            set.Unite(other);
            expected |= GetMembers(other);
            break;
        default:
            set.Intersect(other);
            expected &= GetMembers(other);
        }
        ASSERT_EQ(GetMembers(set), expected) << turn;

        const auto& intervals = set.GetIntervals();
        for (std::size_t i = 1; i < intervals.size(); ++i)
        {
            const Interval& a = intervals[i - 1];
            const Interval& b = intervals[i];
            // Neighbours may share a bound only if neither includes it: [1, 2) and (2, 3] stay
            // apart, whereas [1, 2) and [2, 3] must have become one.
            ASSERT_TRUE(a.upper < b.lower || (a.upper == b.lower && !a.hasUpper && !b.hasLower)) << turn;
        }
    }
}

} // namespace
} // namespace cadcam
