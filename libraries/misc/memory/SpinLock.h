#pragma once

#include <atomic>
#include <thread>

namespace misc
{

/// For work of a few instructions that threads rarely do at the same time: half the price of a std::mutex then.
class SpinLock
{
public:
    void lock() noexcept
    {
        while (m_taken.exchange(true, std::memory_order_acquire))
            std::this_thread::yield();
    }
    void unlock() noexcept { m_taken.store(false, std::memory_order_release); }

private:
    std::atomic<bool> m_taken = false;
};

} // namespace misc
