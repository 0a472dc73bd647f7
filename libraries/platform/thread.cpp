#include <platform/thread.h>

#include <platform/systemerror.h>

#include <sched.h>

namespace platform
{
namespace
{

void Check(int error, const char* what)
{
    if (error != 0)
        ThrowError(error, what);
}

} // namespace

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

RecursiveMutex::RecursiveMutex()
{
    pthread_mutexattr_t kind;
    Check(pthread_mutexattr_init(&kind), "pthread_mutexattr_init");
    pthread_mutexattr_settype(&kind, PTHREAD_MUTEX_RECURSIVE);
    pthread_mutexattr_setrobust(&kind, PTHREAD_MUTEX_ROBUST);
    const int error = pthread_mutex_init(&m_mutex, &kind);
    pthread_mutexattr_destroy(&kind);
    Check(error, "pthread_mutex_init");
}

RecursiveMutex::~RecursiveMutex()
{
    pthread_mutex_destroy(&m_mutex);
}

void RecursiveMutex::Lock()
{
    const int error = pthread_mutex_lock(&m_mutex);
    if (error == EOWNERDEAD)
    {
        pthread_mutex_consistent(&m_mutex);
        pthread_mutex_unlock(&m_mutex);
    }
    Check(error, "pthread_mutex_lock");
}

bool RecursiveMutex::Unlock() noexcept
{
    return pthread_mutex_unlock(&m_mutex) == 0;
}

} // namespace platform
