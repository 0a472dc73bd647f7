#include <misc/threads/vxMTCommandPool.h>

#include <misc/core/vxException.h>

#include <platform/thread.h>

#include <chrono>
#include <optional>
#include <system_error>

namespace
{

/// What went wrong, if anything did.
std::optional<misc::vxstring> Try(vxMTCommand& command)
{
    try
    {
        command.Execute();
        return std::nullopt;
    }
    catch (const misc::vxException& error)
    {
        return error.GetMessageWithHistory();
    }
    catch (const std::exception& error)
    {
        return error.what();
    }
    catch (...)
    {
        return u"Unknown exception occurred during command thread execution";
    }
}

} // namespace

std::int32_t GetProcessorCoreCount()
{
    return platform::GetProcessorCoreCount();
}

vxMTCommandPool::vxMTCommandPool(unsigned workerCount)
{
    m_workers.reserve(workerCount);
    try
    {
        while (m_workers.size() < workerCount)
            m_workers.emplace_back([this] { Work(); });
    }
    catch (const std::system_error&) // the system has no more threads; those that are there do the work
    {
    }
}

vxMTCommandPool::~vxMTCommandPool()
{
    Stop();
    {
        const Lock lock(m_mutex);
        m_isClosing = true;
    }
    m_changed.notify_all();
    for (std::thread& worker : m_workers)
        worker.join();
}

bool vxMTCommandPool::AddCommand(std::unique_ptr<vxMTCommand> command)
{
    const int group = command->GetGroup();
    {
        const Lock lock(m_mutex);
        if (m_hasStopped)
            return true;
        Commands& waiting = group == vxMTCommand::NoGroup ? m_waiting : m_groups[group].waiting;
        waiting.push_back(std::move(command));
        ++m_progress.added;
    }
    m_changed.notify_all();
    return false;
}

bool vxMTCommandPool::WaitAll(const std::function<void(Progress)>& report)
{
    constexpr std::chrono::milliseconds ReportInterval(500);

    Lock lock(m_mutex);
    for (;;)
    {
        if (!RunNext(lock))
        {
            if (m_runningCount == 0)
                return m_hasStopped;
            m_changed.wait_for(lock, ReportInterval);
        }
        if (!report)
            continue;
        const Progress progress = m_progress;
        lock.unlock();
        report(progress);
        lock.lock();
    }
}

void vxMTCommandPool::Stop()
{
    std::vector<Commands> dropped; // deleted without the lock, since commands may ask the pool
    const Lock lock(m_mutex);
    m_hasStopped = true;
    dropped.push_back(std::exchange(m_waiting, {}));
    for (auto& [number, group] : m_groups)
        dropped.push_back(std::exchange(group.waiting, {}));
    for (const Commands& commands : dropped)
        m_progress.done += static_cast<std::uint32_t>(commands.size());
}

misc::vxstring vxMTCommandPool::GetErrorText() const
{
    const Lock lock(m_mutex);
    return m_errorText;
}

void vxMTCommandPool::Work()
{
    Lock lock(m_mutex);
    while (!m_isClosing)
        if (!RunNext(lock))
            m_changed.wait(lock);
}

/// False when nothing can run now. The lock is free while the command runs.
bool vxMTCommandPool::RunNext(Lock& lock)
{
    Group* const group = FindLongestReadyGroup();
    Commands& waiting = group != nullptr ? group->waiting : m_waiting;
    if (waiting.empty())
        return false;
    std::unique_ptr<vxMTCommand> command = std::move(waiting.front());
    waiting.pop_front();
    if (group != nullptr)
        group->isRunning = true;
    ++m_runningCount;

    lock.unlock();
    if (const std::optional<misc::vxstring> error = Try(*command))
        Fail(*error);
    command.reset();
    lock.lock();

    if (group != nullptr)
        group->isRunning = false;
    --m_runningCount;
    ++m_progress.done;
    m_changed.notify_all();
    return true;
}

void vxMTCommandPool::Fail(const misc::vxstring& errorText)
{
    {
        const Lock lock(m_mutex);
        if (m_errorText.empty())
            m_errorText = errorText;
    }
    Stop();
}

/// Where most has to be done in a row, a start comes first.
vxMTCommandPool::Group* vxMTCommandPool::FindLongestReadyGroup()
{
    Group* longest = nullptr;
    for (auto& [number, group] : m_groups)
        if (!group.isRunning && group.waiting.size() > (longest != nullptr ? longest->waiting.size() : 0))
            longest = &group;
    return longest;
}
