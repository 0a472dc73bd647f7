/*
 * Checks that short stretches of work add up.
 */
#include <rovan/control/vxRovanSimulationTimings.h>

#include <gtest/gtest.h>

#include <thread>

namespace
{

TEST(vxRovanSimulationTimings, CountsWorkThatTakesLessThanAMillisecond)
{
    vxRovanSimulationTimings timings;
    for (int cut = 0; cut < 10; ++cut)
    {
        timings.StartCutting();
        std::this_thread::sleep_for(std::chrono::microseconds(300));
        timings.StopCutting();
    }
    EXPECT_EQ(timings.GetCuttingCallCount(), 10);
    // Ten sleeps of at least 300 microseconds make 3 milliseconds; rounding each down first would
    // give 0.
    EXPECT_GE(timings.GetCuttingTime(), 3);
    EXPECT_EQ(timings.GetCollCheckCallCount(), 0);
}

} // namespace
