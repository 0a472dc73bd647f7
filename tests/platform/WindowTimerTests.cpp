#include <platform/WindowTimer.h>

#include <platform/messages.h>

#include <gtest/gtest.h>

#include <stdexcept>
#include <thread>

namespace
{

using namespace platform;
using namespace std::chrono_literals;

TEST(WindowTimer, LeavesOutWhatWasMissed)
{
    int messages = 0;
    const MessageWindow window([&](const Message&) { return ++messages; });
    WindowTimer timer(window.GetHandle(), {1}, 5ms, WindowTimer::Overlap::Allowed);
    EXPECT_FALSE(WaitForMessages(20ms)) << "not started yet";

    timer.Start();
    EXPECT_TRUE(WaitForMessages()) << "the descriptor knows of timers";
    std::this_thread::sleep_for(50ms);
    HandleMessages();
    EXPECT_EQ(messages, 1);

    EXPECT_TRUE(WaitForMessages());
    timer.Stop();
    EXPECT_FALSE(WaitForMessages(20ms)) << "a message that was due goes, too";
    HandleMessages();
    EXPECT_EQ(messages, 1);
}

TEST(WindowTimer, ComesAgainInsideItsHandlerOnlyWhereAllowed)
{
    for (const auto overlap : {WindowTimer::Overlap::None, WindowTimer::Overlap::Allowed})
    {
        int running = 0;
        int most = 0;
        const MessageWindow window(
            [&](const Message&)
            {
                most = std::max(most, ++running);
                if (running == 1 && WaitForMessages(20ms))
                    HandleMessages();
                return --running;
            });
        WindowTimer timer(window.GetHandle(), {1}, 1ms, overlap);
        timer.Start();
        for (int round = 0; round < 3; ++round)
        {
            EXPECT_TRUE(WaitForMessages());
            HandleMessages();
        }
        EXPECT_EQ(most, overlap == WindowTimer::Overlap::None ? 1 : 2);
    }
}

TEST(WindowTimer, GoesOnAfterAnException)
{
    const MessageWindow window([](const Message&) -> std::int64_t { throw std::runtime_error("tick"); });
    WindowTimer timer(window.GetHandle(), {1}, 0ms, WindowTimer::Overlap::None);
    timer.Start();
    for (int round = 0; round < 3; ++round)
    {
        EXPECT_TRUE(WaitForMessages());
        EXPECT_THROW(HandleMessages(), std::runtime_error);
    }
}

} // namespace
