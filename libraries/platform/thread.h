#pragma once

#include <pthread.h>

namespace platform
{

enum class ThreadPriority
{
    Low, ///< gives way to others; also stands for an order of scheduling that the host has chosen itself
    Normal
};

/// Of the calling thread. Any user may lower it, and raise it again.
[[nodiscard]] ThreadPriority GetThreadPriority();
void SetThreadPriority(ThreadPriority priority);

/// May be locked several times by the thread that holds it.
class RecursiveMutex
{
public:
    RecursiveMutex();
    RecursiveMutex(const RecursiveMutex&) = delete;
    RecursiveMutex& operator=(const RecursiveMutex&) = delete;
    ~RecursiveMutex();

    /// Throws std::errc::owner_dead when the thread that held it has ended, once, and leaves the mutex free: what it
    /// guards may be half done, but nobody has to wait for ever.
    void Lock();

    /// False when the calling thread doesn't hold it.
    bool Unlock() noexcept;

private:
    pthread_mutex_t m_mutex;
};

} // namespace platform
