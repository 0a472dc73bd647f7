#pragma once

#include <cstddef>
#include <functional>

/// Work on all cores that are free. Threads are started for it, and none waits for more: bodies are prepared seldom.
namespace collision
{

/// It takes much longer to prepare as many triangles than to start a thread.
constexpr std::size_t WorthAThread = 10000;

/// Does both. The first one is done on a thread of its own when a core is free, and raises its error in the end.
void DoBoth(const std::function<void()>& first, const std::function<void()>& second);

/// Calls back with each number below the count, in any order.
/// @param triangles to be worked on altogether. Few are done on this thread.
template <class Work>
void DoEach(std::size_t triangles, std::size_t count, const Work& work, std::size_t start = 0)
{
    if (triangles < WorthAThread || count < 2)
    {
        for (std::size_t i = start; i < start + count; ++i)
            work(i);
        return;
    }
    const std::size_t half = count / 2;
    DoBoth([&] { DoEach(triangles, half, work, start); }, [&] { DoEach(triangles, count - half, work, start + half); });
}

}
