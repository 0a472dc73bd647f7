/*
 * Checks in which order a vxMTCommandPool executes commands, what it reports and how it stops. A
 * pool without workers does everything inside WaitAll on the calling thread, which makes the order
 * predictable. The tests with workers check only what must hold for any timing.
 */
#include <misc/core/vxException.h>
#include <misc/threads/vxMTCommandPool.h>

#include <gmock/gmock.h>

#include <atomic>
#include <future>
#include <stdexcept>
#include <thread>

namespace
{

using testing::ElementsAre;

// Lets a test give the work of a command as a lambda, with a group fixed at construction.
struct Command final : vxMTCommand
{
    Command(std::function<void()> work, int group) : m_work(std::move(work)), m_group(group) {}
    int GetGroup() const override { return m_group; }
    void Execute() override { m_work(); }

private:
    std::function<void()> m_work;
    int m_group;
};

bool Add(vxMTCommandPool& pool, std::function<void()> work, int group = vxMTCommand::NoGroup)
{
    return pool.AddCommand(std::make_unique<Command>(std::move(work), group));
}

TEST(vxMTCommandPoolTest, HasAWorkerForEachCore)
{
    EXPECT_GE(GetProcessorCoreCount(), 1);
    // May be lower, where one core runs several hardware threads.
    EXPECT_LE(GetProcessorCoreCount(), static_cast<int>(std::thread::hardware_concurrency()));
}

TEST(vxMTCommandPoolTest, DoesAllOnTheWaitingThreadWithoutWorkers)
{
    vxMTCommandPool pool(0);
    EXPECT_FALSE(pool.WaitAll());

    std::vector<int> order;
    const std::pair<int, int> commandsAndGroups[] = {{1, vxMTCommand::NoGroup}, {2, 7}, {3, 4}, {4, 7}, {5, 7}};
    for (const auto& [command, group] : commandsAndGroups)
        Add(pool, [&order, number = command] { order.push_back(number); }, group);
    std::vector<std::uint32_t> done;
    EXPECT_FALSE(pool.WaitAll(
        [&](vxMTCommandPool::Progress progress)
        {
            EXPECT_EQ(progress.added, 5u);
            done.push_back(progress.done);
        }));
    // Group 7 keeps its order 2, 4, 5, with the command of group 4 in between. Command 1 was added
    // first but has no group and comes last.
    EXPECT_THAT(order, ElementsAre(2, 4, 3, 5, 1));
    EXPECT_THAT(done, ElementsAre(1, 2, 3, 4, 5));
}

TEST(vxMTCommandPoolTest, KeepsTheOrderOfAGroup)
{
    constexpr int GroupCount = 3;
    constexpr int CommandCount = 3000;

    std::vector<int> byGroup[GroupCount]; // without a lock: one command of a group runs at a time
    std::atomic<int> ungrouped = 0;
    vxMTCommandPool pool(4);
    for (int i = 0; i < CommandCount; ++i)
    {
        // Group 0 gets 0, 3, 6 and so on. Each group ends up with 1000 numbers, sorted only if its
        // order was kept.
        Add(pool, [&group = byGroup[i % GroupCount], i] { group.push_back(i); }, i % GroupCount);
        // The inner command is added by a running one, so WaitAll must also wait for work that
        // appears during the wait.
        Add(pool, [&] { Add(pool, [&] { ++ungrouped; }); });
    }
    EXPECT_FALSE(pool.WaitAll());
    EXPECT_EQ(ungrouped, CommandCount);
    for (const std::vector<int>& group : byGroup)
    {
        EXPECT_EQ(group.size(), CommandCount / GroupCount);
        EXPECT_TRUE(std::ranges::is_sorted(group));
    }
}

TEST(vxMTCommandPoolTest, StopsAtTheFirstFailure)
{
    const struct
    {
        std::function<void()> fail;
        const char16_t* text;
    } cases[] = {
        {[] { throw misc::vxException(3, u"No such mesh."); }, u"No such mesh."},
        {[] { throw std::runtime_error("No memory."); }, u"No memory."},
        {[] { throw 5; }, u"Unknown exception occurred during command thread execution"},
    };
    for (const auto& each : cases)
    {
        vxMTCommandPool pool(0);
        int count = 0;
        Add(pool, [&] { ++count; });
        Add(pool, each.fail);
        Add(pool, [&] { ++count; });
        Add(pool, [&] { ++count; });
        EXPECT_TRUE(pool.WaitAll());
        EXPECT_EQ(pool.GetErrorText(), each.text);
        // After the failure Add returns true and the new command is not run. Only the command
        // before the failing one has counted.
        EXPECT_TRUE(Add(pool, [&] { ++count; }));
        EXPECT_EQ(count, 1);
    }
}

TEST(vxMTCommandPoolTest, LetsRunningCommandsEndWhenItStops)
{
    std::promise<void> started;
    std::promise<void> stopped;
    std::atomic<bool> hasEnded = false;
    {
        vxMTCommandPool pool(1);
        const auto run = [&]
        {
            started.set_value();
            stopped.get_future().wait();
            hasEnded = true;
        };
        // Both commands share a group, so the second cannot start while the first is running.
        Add(pool, run, 0);
        started.get_future().wait();
        Add(pool, [] { ADD_FAILURE() << "dropped"; }, 0);
        // Must return without waiting for the running command, which ends only after the next
        // line. The destructor of the pool then waits for it.
        pool.Stop();
        stopped.set_value();
    }
    EXPECT_TRUE(hasEnded);
}

} // namespace
