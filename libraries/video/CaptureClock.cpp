/*
 * Waits on a condition that nobody ever signals, so that only the time or a request to stop can
 * end it.
 */
#include <video/CaptureClock.h>

#include <condition_variable>
#include <mutex>

namespace vxVideo
{

CaptureClock::Time CaptureClock::Now() const
{
    return std::chrono::steady_clock::now();
}

void CaptureClock::WaitUntil(Time time, const std::stop_token& stop) const
{
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any condition;
    condition.wait_until(lock, stop, time, [] { return false; });
}

} // namespace vxVideo
