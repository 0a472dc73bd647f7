#include <platform/clock.h>

#include <gtest/gtest.h>

namespace platform
{

using namespace std::chrono_literals;

/// Near to the time, it has to be as exact as the clock.
TEST(clock, TellsWhenATimeHasPassed)
{
    EXPECT_FALSE(IsPast(std::chrono::steady_clock::time_point::max()));
    EXPECT_TRUE(IsPast(std::chrono::steady_clock::time_point()));
    for (const auto ahead : {0us, 500us, 7000us, 30000us})
    {
        const auto time = std::chrono::steady_clock::now() + ahead;
        while (!IsPast(time))
            ASSERT_LT(std::chrono::steady_clock::now() - time, 10s) << ahead.count();
        EXPECT_GT(std::chrono::steady_clock::now(), time) << ahead.count();
    }
}

} // namespace platform
