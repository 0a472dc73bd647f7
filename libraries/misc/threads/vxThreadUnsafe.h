#pragma once

#include <platform/Completion.h>

#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <thread>

namespace misc
{

/// Owns a thread and is used by one other thread only, hence the name.
///
/// A thread can't be stopped from outside: Suspend and the end of the object are requests. Run heeds them by asking
/// MayGoOn wherever it can stop.
class vxThreadUnsafe
{
public:
    /// Suspended once: the first Resume lets Run begin.
    vxThreadUnsafe() = default;
    vxThreadUnsafe(const vxThreadUnsafe&) = delete;
    vxThreadUnsafe& operator=(const vxThreadUnsafe&) = delete;
    virtual ~vxThreadUnsafe();

    /// Lifts all suspensions, however many there are.
    /// @throws vxException when the system has no thread left
    void Resume();

    /// Returns at once.
    /// @returns how many suspensions there were already
    std::uint32_t Suspend();

protected:
    /// The thread's work. Must not throw.
    virtual void Run() = 0;

    /// Serves Run: waits as long as the thread is suspended. False means that Run has to return.
    [[nodiscard]] bool MayGoOn();

    /// Waits until Run has returned, and handles meanwhile what is sent to the calling thread's windows. The destructor
    /// of the class that implements Run calls this first, or Run would go on in a half destroyed object.
    void End();

private:
    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::uint32_t m_suspensions = 1;
    bool m_ending = false;
    platform::Completion m_ended;
    std::thread m_thread;
};

} // namespace misc
