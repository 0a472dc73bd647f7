#include <engines/collision/core/sidebyside.h>

#include <misc/threads/vxMTCommandPool.h>

#include <atomic>
#include <future>
#include <memory>

namespace collision
{
namespace
{

using CoreCount = std::atomic<int>;

/// Of those that this process may use. It falls below 0 for a moment when a thread goes on that has waited.
CoreCount& GetFreeCores()
{
    static CoreCount count = GetProcessorCoreCount() - 1;
    return count;
}

struct CoreReturn
{
    void operator()(CoreCount* count) const noexcept { ++*count; }
};
using Core = std::unique_ptr<CoreCount, CoreReturn>;

/// Empty when none is free.
Core TakeCore()
{
    Core core(&GetFreeCores());
    return --*core >= 0 ? std::move(core) : nullptr;
}

} // namespace

void DoBoth(const std::function<void()>& first, const std::function<void()>& second)
{
    Core core = TakeCore();
    if (!core)
    {
        first();
        second();
        return;
    }
    std::future<void> other = std::async(
        [&first, core = std::move(core)]() mutable
        {
            const Core own = std::move(core); // until the work is done
            first();
        });
    second();
    ++GetFreeCores(); // this thread only waits
    other.wait();
    --GetFreeCores();
    other.get();
}

} // namespace collision
