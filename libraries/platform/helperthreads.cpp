#include <platform/helperthreads.h>

#include <platform/lasting.h>
#include <platform/thread.h>

#include <atomic>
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
    bool isAside = false; ///< its thread does something else meanwhile
};

/// Nobody waits for them when the process ends.
class HelperThreads
{
public:
    HelperThreads()
    {
        pthread_atfork([] { GetLasting<HelperThreads>().PrepareFork(); },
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
    /// @returns how many more were wanted
    std::size_t Dismiss(SharedTask& task)
    {
        std::unique_lock lock(m_mutex);
        const std::size_t missingCount = std::exchange(task.wantedCount, 0);
        m_wantedCount -= missingCount;
        std::erase(m_tasks, &task);
        task.isLeft.wait(lock, [&] { return task.helperCount == 0; });
        return missingCount;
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
            m_asideCount += task.isAside ? 1 : 0;
            lock.unlock();
            task.work();
            lock.lock();
            ++m_freeCount;
            if (task.isAside && --m_asideCount == 0)
                m_isQuiet.notify_all();
            if (--task.helperCount == 0)
                task.isLeft.notify_one();
        }
    }

    /// A child could never finish what is half done aside.
    void PrepareFork()
    {
        std::unique_lock lock(m_mutex);
        m_isQuiet.wait(lock, [this] { return m_asideCount == 0; });
        static_cast<void>(lock.release());
    }

    /// Of all threads, a forked child has only the one that forked. Those that have waited here are still counted.
    void BeginInChild()
    {
        std::construct_at(&m_called);
        std::construct_at(&m_isQuiet);
        std::erase_if(m_tasks, [](const SharedTask* task) { return !task->isAside; });
        m_wantedCount = m_tasks.size(); // one for each of the others
        m_freeCount = 0;
        m_mutex.unlock();
    }

    std::mutex m_mutex;
    std::condition_variable m_called;
    std::vector<SharedTask*> m_tasks;
    std::size_t m_wantedCount = 0; ///< by all tasks
    std::size_t m_freeCount = 0;
    std::size_t m_asideCount = 0; ///< of helpers at work for somebody who goes on meanwhile
    std::condition_variable m_isQuiet;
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

struct SideWork::Task
{
    explicit Task(std::function<void()> theWork)
        : work(
              [this, doWork = std::move(theWork)]
              {
                  doWork();
                  isDone = true;
              })
    {
    }

    std::atomic<bool> isDone = false;
    const std::function<void()> work;
    SharedTask shared{.work = work, .wantedCount = 1, .isLeft = {}, .isAside = true};
};

SideWork::SideWork() = default;

SideWork::~SideWork()
{
    Wait();
}

void SideWork::Start(std::function<void()> work)
{
    Wait();
    auto task = std::make_unique<Task>(std::move(work));
    GetLasting<HelperThreads>().Call(task->shared); // may raise an error, and nobody knows the task then
    m_task = std::move(task);
}

bool SideWork::IsUnderWay() const noexcept
{
    return m_task != nullptr && !m_task->isDone;
}

void SideWork::Wait() noexcept
{
    if (m_task == nullptr)
        return;
    if (GetLasting<HelperThreads>().Dismiss(m_task->shared) > 0)
        m_task->work();
    m_task.reset();
}

} // namespace platform
