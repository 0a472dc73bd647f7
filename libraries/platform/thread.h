#pragma once

#include <atomic>
#include <cstdint>
#include <pthread.h>

namespace platform
{

/// How many processor cores this process may use. Threads that share a core count once.
[[nodiscard]] int GetProcessorCoreCount();

enum class ThreadPriority
{
    Low, ///< gives way to others; also stands for an order of scheduling that the host has chosen itself
    Normal
};

/// The priority of the calling thread. Any user may lower it, and raise it again.
[[nodiscard]] ThreadPriority GetThreadPriority();
void SetThreadPriority(ThreadPriority priority);

/// For threads of our own, which never have another one: they get somewhat less time than those for which they work, as
/// long as there are fewer cores than threads. Nothing where the system refuses.
void GiveWayForGood() noexcept;

/// Threads of our own call it: signals belong to the host's. A screen that goes away would also send one, and end the
/// process.
void IgnoreSignals() noexcept;

/// May be locked several times by the thread that holds it.
class RecursiveMutex
{
public:
    RecursiveMutex();
    RecursiveMutex(const RecursiveMutex&) = delete;
    RecursiveMutex& operator=(const RecursiveMutex&) = delete;

    /// The thread that holds it may destroy it, too.
    ~RecursiveMutex();

    /// Throws std::errc::owner_dead when the thread that held it has ended, once, and leaves the mutex free: what it
    /// guards may be half done, but nobody has to wait for ever.
    void Lock();

    /// False when the calling thread doesn't hold it.
    bool Unlock() noexcept;

private:
    [[nodiscard]] bool IsMine() const noexcept;

    pthread_mutex_t m_mutex;
    std::atomic<std::uint64_t> m_owner = 0; ///< a thread's number, 0 while it is free
    unsigned m_depth = 0;                   ///< how often the owner has locked it
};

} // namespace platform
