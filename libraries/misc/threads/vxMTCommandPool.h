#pragma once

#include <misc/core/vxstring.h>
#include <misc/threads/vxMTCommand.h>

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

/// Determined once, for all pools: how many cores this process may use.
[[nodiscard]] std::int32_t GetProcessorCoreCount();

/// Does commands on several threads at a time.
///
/// The first one that fails stops the pool: what is running comes to its end, and what waits is dropped.
class vxMTCommandPool
{
public:
    struct Progress
    {
        std::uint32_t added = 0;
        std::uint32_t done = 0; ///< or dropped
    };

    /// The thread that calls WaitAll works, too, so the pool also does with fewer workers, or none.
    explicit vxMTCommandPool(unsigned workerCount = static_cast<unsigned>(GetProcessorCoreCount()));
    vxMTCommandPool(const vxMTCommandPool&) = delete;
    vxMTCommandPool& operator=(const vxMTCommandPool&) = delete;

    /// Drops what waits, and waits for what is running.
    ~vxMTCommandPool();

    /// True when the pool has stopped; the command is dropped then. Commands may add others.
    bool AddCommand(std::unique_ptr<vxMTCommand> command);

    /// Works until no command is left.
    /// @param report is called on this thread, after each command that it has done and while it waits for others
    /// @returns whether the pool has stopped
    bool WaitAll(const std::function<void(Progress)>& report = {});

    void Stop();

    /// What the first failed command had to say. Empty when none has failed.
    [[nodiscard]] misc::vxstring GetErrorText() const;

private:
    using Commands = std::deque<std::unique_ptr<vxMTCommand>>;
    using Lock = std::unique_lock<std::mutex>;

    struct Group
    {
        Commands waiting;
        bool isRunning = false;
    };

    void Work();
    bool RunNext(Lock& lock);
    void Fail(const misc::vxstring& errorText);
    [[nodiscard]] Group* FindLongestReadyGroup();

    mutable std::mutex m_mutex;
    std::condition_variable m_changed;
    Commands m_waiting; ///< those of no group
    std::map<int, Group> m_groups;
    Progress m_progress;
    unsigned m_runningCount = 0;
    bool m_hasStopped = false;
    bool m_isClosing = false;
    misc::vxstring m_errorText;
    std::vector<std::thread> m_workers;
};
