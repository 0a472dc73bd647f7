#pragma once

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <limits>
#include <map>
#include <tuple>
#include <utility>

/// What the points of a toolpath are like, told once for each run of equal points: an entry holds from its key up to
/// the next one.
namespace rovan::runs
{

/// The entry that holds at the index, or the end when all entries begin later.
template <class Value>
[[nodiscard]] auto Find(const std::map<std::size_t, Value>& runs, std::size_t index)
{
    const auto next = runs.upper_bound(index);
    return next != runs.begin() ? std::prev(next) : runs.end();
}

template <class Value>
[[nodiscard]] Value Get(const std::map<std::size_t, Value>& runs, std::size_t index, const Value& otherwise)
{
    const auto run = Find(runs, index);
    return run != runs.end() ? run->second : otherwise;
}

/// Goes through the entries from one index on.
template <class Value>
class Cursor
{
public:
    Cursor(const std::map<std::size_t, Value>& runs, std::size_t index)
        : m_next(runs.upper_bound(index)), m_end(runs.end()), m_value(Get(runs, index))
    {
    }

    /// What holds here; null before the first entry.
    [[nodiscard]] const Value* GetValue() const noexcept { return m_value; }
    /// The run holds up to there.
    [[nodiscard]] std::size_t GetEnd() const noexcept
    {
        return m_next != m_end ? m_next->first : std::numeric_limits<std::size_t>::max();
    }
    void MoveTo(std::size_t index)
    {
        for (; GetEnd() <= index; ++m_next)
            m_value = &m_next->second;
    }

private:
    using Entry = std::map<std::size_t, Value>::const_iterator;

    static const Value* Get(const std::map<std::size_t, Value>& runs, std::size_t index)
    {
        const auto run = Find(runs, index);
        return run != runs.end() ? &run->second : nullptr;
    }

    Entry m_next;
    Entry m_end;
    const Value* m_value;
};

/// Calls for each stretch of points throughout which all maps say the same, with pointers to what they say; null where
/// they say nothing.
template <class Function, class... Values>
void ForEachStretch(std::size_t begin, std::size_t end, const Function& function,
                    const std::map<std::size_t, Values>&... maps)
{
    std::tuple<Cursor<Values>...> cursors(Cursor<Values>(maps, begin)...);
    while (begin < end)
        begin = std::apply(
            [&](auto&... cursor)
            {
                const std::size_t next = std::min({end, cursor.GetEnd()...});
                function(begin, next, cursor.GetValue()...);
                (cursor.MoveTo(next), ...);
                return next;
            },
            cursors);
}

/// Sets one point where a run begins, else all from the point to the end of its run.
/// @returns whether an entry had to be added, or was the last one
template <class Value>
bool Set(std::map<std::size_t, Value>& runs, std::size_t pointCount, std::size_t index, const Value& value)
{
    const auto run = runs.find(index);
    if (run == runs.end())
    {
        runs.emplace(index, value);
        return true;
    }
    const Value old = std::exchange(run->second, value);
    const auto next = std::next(run);
    if (next != runs.end())
        return runs.emplace(index + 1, old).second;
    if (index + 2 < pointCount)
        runs.emplace(index + 1, old);
    return true;
}

/// Sets exactly the points from one index up to another. Every run of several points has an entry for its last one,
/// too, so that going on from point to point changes few entries.
/// @param otherwise what holds before the first entry
/// @returns false when all entries end before the last of them
template <class Value>
bool Mark(std::map<std::size_t, Value>& runs, std::size_t begin, std::size_t end, const Value& value,
          const Value& otherwise)
{
    if (runs.empty() || runs.rbegin()->first < end - 1)
        return false;
    if (begin > runs.begin()->first)
        runs.emplace(begin - 1, Get(runs, begin - 1, otherwise));
    if (end <= runs.rbegin()->first)
        runs.emplace(end, Get(runs, end, otherwise));
    runs.erase(runs.lower_bound(begin), runs.lower_bound(end));
    runs.emplace(begin, value);
    runs.emplace(end - 1, value);

    for (const std::size_t neighbour : {begin - 1, begin, end - 1, end})
    {
        const auto entry = runs.find(neighbour);
        if (entry == runs.end() || entry == runs.begin() || std::next(entry) == runs.end())
            continue;
        if (std::prev(entry)->second == entry->second && std::next(entry)->second == entry->second)
            runs.erase(entry); // it stands within a run
    }
    return true;
}

/// The same for one point.
template <class Value>
bool Mark(std::map<std::size_t, Value>& runs, std::size_t index, const Value& value, const Value& otherwise)
{
    return Mark(runs, index, index + 1, value, otherwise);
}

} // namespace rovan::runs
