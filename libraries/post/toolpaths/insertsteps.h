#pragma once

#include <post/moves/PostedStep.h>

#include <algorithm>
#include <iterator>
#include <utility>

namespace post
{

/// Asks for each step but the first what has to stand before it, and puts all of that in its place at once: however
/// many there are, each step is moved only once.
/// @param addBefore a function of the step before, the step, and a list that it may add to
template <class AddBefore>
void InsertSteps(PostedSteps& steps, const AddBefore& addBefore)
{
    PostedSteps result;
    PostedSteps inserted;
    std::size_t moved = 0; // all before it are in the result, if anything has been inserted
    const auto moveUpTo = [&](std::size_t end)
    {
        const auto begin = steps.begin();
        std::move(begin + static_cast<std::ptrdiff_t>(moved),
                  begin + static_cast<std::ptrdiff_t>(end),
                  std::back_inserter(result));
        moved = end;
    };
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        addBefore(std::as_const(steps[index - 1]), std::as_const(steps[index]), inserted);
        if (inserted.empty())
            continue;
        moveUpTo(index);
        std::ranges::move(inserted, std::back_inserter(result));
        inserted.clear();
    }
    if (moved == 0)
        return;
    moveUpTo(steps.size());
    steps = std::move(result);
}

/// Steps that are to stand before another one.
struct Insertion
{
    std::size_t before = 0; ///< its index as long as nothing is inserted
    PostedSteps steps;
};

/// @param insertions in their order
inline void InsertSteps(PostedSteps& steps, std::vector<Insertion> insertions)
{
    std::size_t index = 0;
    auto next = insertions.begin();
    InsertSteps(steps,
                [&](const PostedStep&, const PostedStep&, PostedSteps& inserted)
                {
                    ++index;
                    for (; next != insertions.end() && next->before == index; ++next)
                        std::ranges::move(next->steps, std::back_inserter(inserted));
                });
}

} // namespace post
