#include <platform/helperthreads.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/ScarceMemory.h>

#include <gtest/gtest.h>

#include <atomic>
#include <thread>
#include <vector>

using namespace platform;

namespace
{

/// Ends only when so many threads have come together.
void Meet(int count)
{
    std::atomic<int> present = 0;
    const auto come = [&]
    {
        ++present;
        while (present < count)
            std::this_thread::yield();
    };
    DoWithHelpers(come, static_cast<std::size_t>(count) - 1);
    EXPECT_EQ(present, count);
}

} // namespace

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
constexpr bool HasLimitedForks = true;
#else
constexpr bool HasLimitedForks = false;
#endif

TEST(DoWithHelpersTest, HasAsManyThreadsAsEachCallerWants)
{
    Meet(1);
    Meet(3);
    std::vector<std::jthread> callers;
    for (int i = 0; i < 4; ++i)
        callers.emplace_back(
            []
            {
                for (int round = 0; round < 100; ++round)
                    Meet(2 + round % 3);
            });
}

TEST(DoWithHelpersTest, HasThreadsInAForkedChild)
{
    if (HasLimitedForks)
        GTEST_SKIP() << "the sanitizer's memory may be locked for ever in a child of several threads";
    Meet(3);
    const std::jthread busy(
        [](const std::stop_token& end)
        {
            while (!end.stop_requested())
                Meet(2);
        });
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(tests::WaitFor(tests::Fork([] { Meet(3); })), 0);
}
