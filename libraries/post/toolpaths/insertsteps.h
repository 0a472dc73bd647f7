#pragma once

#include <post/moves/PostedStep.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <iterator>
#include <utility>

namespace post
{

/// The number of steps between two moves.
/// @throws misc::vxException for more than anybody can want: the toolpath or the parameters hold a wrong number then
[[nodiscard]] inline std::size_t CheckStepCount(double count)
{
    constexpr double Most = 1e6;
    if (!(count <= Most))
        throw misc::vxException(0, u"Too many steps between two moves of the toolpath.");
    return static_cast<std::size_t>(count);
}

/// Steps that are to stand before another one.
struct Insertion
{
    std::size_t before = 0; ///< its index as long as nothing is inserted
    PostedSteps steps;
};

/// However many there are, each step is moved only once.
/// @param insertions in their order
inline void InsertSteps(PostedSteps& steps, std::vector<Insertion> insertions)
{
    if (insertions.empty())
        return;
    std::size_t count = steps.size();
    for (const Insertion& insertion : insertions)
        count += insertion.steps.size();
    PostedSteps result;
    result.reserve(count);
    auto rest = steps.begin();
    for (Insertion& insertion : insertions)
    {
        const auto next = steps.begin() + static_cast<std::ptrdiff_t>(insertion.before);
        std::move(rest, next, std::back_inserter(result));
        std::ranges::move(insertion.steps, std::back_inserter(result));
        rest = next;
    }
    std::move(rest, steps.end(), std::back_inserter(result));
    steps = std::move(result);
}

/// Asks for each step but the first what has to stand before it.
/// @param addBefore a function of the step before, the step, and a list that it may add to
template <class AddBefore>
void InsertSteps(PostedSteps& steps, const AddBefore& addBefore)
{
    std::vector<Insertion> insertions;
    PostedSteps inserted;
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        addBefore(std::as_const(steps[index - 1]), std::as_const(steps[index]), inserted);
        if (!inserted.empty())
            insertions.push_back({index, std::exchange(inserted, {})});
    }
    InsertSteps(steps, std::move(insertions));
}

} // namespace post
