/*
 * Checks how vxStopClock splits an elapsed time into units, and that it shows zero while it runs.
 */
#include <misc/threads/vxStopClock.h>

#include <gtest/gtest.h>

#include <thread>

namespace
{

struct Clock final : misc::vxStopClock
{
    // Moves the end relative to the start, which gives exact times without waiting.
    void SetElapsed(std::chrono::nanoseconds elapsed) { m_stop = m_start + elapsed; }
};

TEST(vxStopClock, SplitsTheTime)
{
    Clock clock;
    // 1 h, 2 min, 5 s and 123 ms, with the rest cut off. The totals are not reduced, hence 62
    // minutes.
    clock.SetElapsed(std::chrono::nanoseconds(3'725'123'456'789));
    EXPECT_EQ(clock.GetTotalHours(), 1);
    EXPECT_EQ(clock.GetTotalMinutes(), 62);
    EXPECT_EQ(clock.GetTotalSeconds(), 3725);
    EXPECT_EQ(clock.GetTotalMilliseconds(), 3'725'123);
    EXPECT_EQ(clock.GetDays(), 0);
    EXPECT_EQ(clock.GetHoursOfDay(), 1);
    EXPECT_EQ(clock.GetMinutesOfHour(), 2);
    EXPECT_EQ(clock.GetSecondsOfMinute(), 5);
    EXPECT_EQ(clock.GetMillisecondsOfSecond(), 123);

    clock.SetElapsed(std::chrono::hours(49));
    EXPECT_EQ(clock.GetDays(), 2);
    EXPECT_EQ(clock.GetHoursOfDay(), 1);
}

TEST(vxStopClock, StandsAtZeroUntilItIsStopped)
{
    misc::vxStopClock clock;
    // The second round shows that Start also resets a clock that was stopped before.
    for (int round = 0; round < 2; ++round)
    {
        clock.Start();
        std::this_thread::sleep_for(std::chrono::milliseconds(3));
        EXPECT_EQ(clock.GetTotalMilliseconds(), 0);
        clock.Stop();
        EXPECT_GE(clock.GetTotalMilliseconds(), 3);
    }
}

} // namespace
