#include <platform/thread.h>

#include <platform/systemerror.h>

#include <algorithm>
#include <fstream>
#include <set>
#include <string>
#include <thread>

#include <csignal>
#include <sched.h>
#include <sys/resource.h>
#include <unistd.h>

namespace platform
{
namespace
{

void Check(int error, const char* what)
{
    if (error != 0)
        ThrowError(error, what);
}

/// Never given to another thread, unlike the numbers of the system.
std::uint64_t GetThreadNumber() noexcept
{
    static std::atomic<std::uint64_t> last = 0;
    thread_local const std::uint64_t number = ++last;
    return number;
}

/// The processors that share a core with this one, as the system lists them. Empty when it doesn't tell.
std::string GetSiblings(int processor)
{
    std::ifstream file("/sys/devices/system/cpu/cpu" + std::to_string(processor) + "/topology/thread_siblings_list");
    std::string siblings;
    std::getline(file, siblings);
    return siblings;
}

int CountProcessorCores()
{
    cpu_set_t processors;
    CPU_ZERO(&processors);
    sched_getaffinity(0, sizeof processors, &processors); // fails only where there are more than 1024
    std::set<std::string> cores;
    for (int processor = 0; processor < CPU_SETSIZE; ++processor)
        if (CPU_ISSET(processor, &processors))
            cores.insert(GetSiblings(processor));
    cores.erase("");
    return cores.empty() ? std::max(1, static_cast<int>(std::thread::hardware_concurrency()))
                         : static_cast<int>(cores.size());
}

} // namespace

int GetProcessorCoreCount()
{
    static const int count = CountProcessorCores();
    return count;
}

ThreadPriority GetThreadPriority()
{
    const int policy = sched_getscheduler(0);
    if (policy < 0)
        ThrowLastError("sched_getscheduler");
    return policy == SCHED_OTHER ? ThreadPriority::Normal : ThreadPriority::Low;
}

void SetThreadPriority(ThreadPriority priority)
{
    // Not a nice value: an ordinary user could never lower that again.
    const sched_param none{};
    if (sched_setscheduler(0, priority == ThreadPriority::Normal ? SCHED_OTHER : SCHED_BATCH, &none) < 0)
        ThrowLastError("sched_setscheduler");
}

void GiveWayForGood() noexcept
{
    constexpr int somewhat = 2; // about two thirds: other programs may need the processor, too
    setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), somewhat);
}

void IgnoreSignals() noexcept
{
    sigset_t signals;
    sigfillset(&signals);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

RecursiveMutex::RecursiveMutex()
{
    pthread_mutexattr_t kind;
    Check(pthread_mutexattr_init(&kind), "pthread_mutexattr_init");
    pthread_mutexattr_setrobust(&kind, PTHREAD_MUTEX_ROBUST);
    const int error = pthread_mutex_init(&m_mutex, &kind);
    pthread_mutexattr_destroy(&kind);
    Check(error, "pthread_mutex_init");
}

RecursiveMutex::~RecursiveMutex()
{
    // The system keeps a list of what a thread holds, and would write to where the mutex was.
    if (IsMine())
        pthread_mutex_unlock(&m_mutex);
    pthread_mutex_destroy(&m_mutex);
}

void RecursiveMutex::Lock()
{
    if (!IsMine())
    {
        const int error = pthread_mutex_lock(&m_mutex);
        if (error == EOWNERDEAD)
        {
            m_owner = 0;
            pthread_mutex_consistent(&m_mutex);
            pthread_mutex_unlock(&m_mutex);
        }
        Check(error, "pthread_mutex_lock");
        m_owner = GetThreadNumber();
        m_depth = 0;
    }
    ++m_depth;
}

bool RecursiveMutex::Unlock() noexcept
{
    if (!IsMine())
        return false;
    if (--m_depth > 0)
        return true;
    m_owner = 0;
    return pthread_mutex_unlock(&m_mutex) == 0;
}

bool RecursiveMutex::IsMine() const noexcept
{
    return m_owner == GetThreadNumber();
}

} // namespace platform
