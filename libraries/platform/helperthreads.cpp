#include <platform/helperthreads.h>

#include <platform/lasting.h>
#include <platform/thread.h>

#include <condition_variable>
#include <exception>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include <pthread.h>

namespace platform
{
namespace
{

/// Lives with the thread that wants it done.
struct SharedTask
{
    const std::function<void()>& work;
    std::size_t wantedCount; ///< of helpers that may still come
    std::size_t helperCount = 0;
    std::condition_variable isLeft;
};

/// Nobody waits for them when the process ends.
class HelperThreads
{
public:
    HelperThreads()
    {
        pthread_atfork([] { GetLasting<HelperThreads>().m_mutex.lock(); },
                       [] { GetLasting<HelperThreads>().m_mutex.unlock(); },
                       [] { GetLasting<HelperThreads>().BeginInChild(); });
    }

    void Call(SharedTask& task)
    {
        {
            const std::scoped_lock lock(m_mutex);
            m_tasks.push_back(&task);
            m_wantedCount += task.wantedCount;
            StartMissing();
        }
        m_called.notify_all();
    }

    /// Waits for the helpers that have come.
    void Dismiss(SharedTask& task)
    {
        std::unique_lock lock(m_mutex);
        m_wantedCount -= std::exchange(task.wantedCount, 0);
        std::erase(m_tasks, &task);
        task.isLeft.wait(lock, [&] { return task.helperCount == 0; });
    }

private:
    void StartMissing() noexcept
    {
        try
        {
            for (; m_freeCount < m_wantedCount; ++m_freeCount)
                std::thread([this] { Help(); }).detach();
        }
        catch (const std::exception&) // the system has no more threads; those that are there do the work
        {
        }
    }

    [[noreturn]] void Help()
    {
        IgnoreSignals();
        GiveWayForGood();
        std::unique_lock lock(m_mutex);
        while (true)
        {
            m_called.wait(lock, [this] { return !m_tasks.empty(); });
            SharedTask& task = *m_tasks.back();
            if (--task.wantedCount == 0)
                m_tasks.pop_back();
            ++task.helperCount;
            --m_wantedCount;
            --m_freeCount;
            lock.unlock();
            task.work();
            lock.lock();
            ++m_freeCount;
            if (--task.helperCount == 0)
                task.isLeft.notify_one();
        }
    }

    /// Of all threads, a forked child has only the one that forked. Those that have waited here are still counted.
    void BeginInChild()
    {
        std::construct_at(&m_called);
        m_tasks.clear();
        m_wantedCount = 0;
        m_freeCount = 0;
        m_mutex.unlock();
    }

    std::mutex m_mutex;
    std::condition_variable m_called;
    std::vector<SharedTask*> m_tasks;
    std::size_t m_wantedCount = 0; ///< by all tasks
    std::size_t m_freeCount = 0;
};

} // namespace

void DoWithHelpers(const std::function<void()>& work, std::size_t helperCount)
{
    if (helperCount == 0)
        return work();
    SharedTask task{.work = work, .wantedCount = helperCount, .isLeft = {}};
    auto& helpers = GetLasting<HelperThreads>();
    helpers.Call(task);
    work();
    helpers.Dismiss(task);
}

} // namespace platform
