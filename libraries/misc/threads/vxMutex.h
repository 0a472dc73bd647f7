#pragma once

#include <platform/thread.h>

namespace misc
{

/// Lets one thread at a time go on. The thread that holds it may lock it again, and unlocks it as often.
class vxMutex
{
public:
    /// @throws vxException "Error! Mutex could not be locked", also when the thread that held it has ended; the mutex
    /// is free again then
    void Lock();

    /// False when the calling thread doesn't hold it.
    bool Unlock() noexcept { return m_mutex.Unlock(); }

    /// For std::lock_guard, which unlocks on every way out.
    void lock() { Lock(); }
    void unlock() noexcept { Unlock(); }

private:
    platform::RecursiveMutex m_mutex;
};

} // namespace misc
