/*
 * Checks a timer that sends its ticks as messages to a window, where they are handled on the
 * thread that owns the window. The first tests cover suspending, resuming and the period. The
 * others stop, resume, destroy or redirect the timer at awkward moments, such as inside a tick or
 * from another thread. Most use a period of 0, so that a tick too many would show up quickly.
 */
#include <misc/threads/vxEnhancedWinTimer.h>

#include <tests/support/MessageThread.h>

#include <gtest/gtest.h>

#include <atomic>
#include <functional>
#include <future>
#include <optional>

namespace
{

using namespace misc;
using namespace platform;
using namespace std::chrono_literals;

void Pump(int rounds = 1)
{
    // A round waits at most 50 ms, so the tests can also pump where no tick may come.
    for (; rounds > 0; --rounds)
        if (WaitForMessages(50ms))
            HandleMessages();
}

TEST(vxEnhancedWinTimer, TicksFromResumeToSuspend)
{
    int ticks = 0;
    const MessageWindow window(
        [&](const Message& message)
        {
            EXPECT_EQ(message.number, 20024u);
            EXPECT_EQ(message.first, 0u);
            EXPECT_EQ(message.second, 0u);
            return ++ticks;
        });
    vxEnhancedWinTimer timer(window.GetHandle(), 0);
    // Suspend returns the earlier state, 1 for suspended and 0 for running. Suspensions do not add
    // up.
    EXPECT_EQ(timer.Suspend(), 1u) << "it is made suspended";
    Pump();
    EXPECT_EQ(ticks, 0);

    timer.Resume();
    // Even with a period of 0 each round brings one tick, hence exactly three.
    Pump(3);
    EXPECT_EQ(ticks, 3) << "one Resume lifts both suspensions";

    EXPECT_EQ(timer.Suspend(), 0u);
    Pump();
    EXPECT_EQ(ticks, 3);

    // Taken before Resume, so the measured time cannot come out shorter than the timer's real
    // wait.
    const auto start = std::chrono::steady_clock::now();
    timer.SetPeriod(100);
    timer.Resume();
    while (ticks == 3)
        Pump();
    EXPECT_GE(std::chrono::steady_clock::now() - start, 100ms);
}

TEST(vxEnhancedWinTimer, WaitsAPeriodAfterEachTick)
{
    using Clock = std::chrono::steady_clock;
    // Starts at the epoch of the clock, as the first tick has no earlier one to be measured
    // against.
    Clock::time_point handled;
    int ticks = 0;
    const MessageWindow window(
        [&](const Message&)
        {
            EXPECT_GE(Clock::now() - handled, 20ms);
            // Longer than the period of 20 ms: a timer counting from the start of a tick would be
            // overdue by now and send the next one at once.
            std::this_thread::sleep_for(30ms);
            handled = Clock::now();
            return ++ticks;
        });
    vxEnhancedWinTimer timer(window.GetHandle(), 20);
    timer.Resume();
    while (ticks < 3)
        Pump();
}

TEST(vxEnhancedWinTimer, MayBeStoppedInAnyWayFromInsideATick)
{
    // Both are optional so that a handler can destroy either of them during its own tick.
    std::optional<MessageWindow> window;
    std::optional<vxEnhancedWinTimer> timer;
    const struct
    {
        const char* name;
        std::function<void()> stop;
    } cases[] = {
        {"suspended", [&] { timer->Suspend(); }},
        {"destroyed", [&] { timer.reset(); }},
        {"without a window", [&] { timer->SetWindow({}); }},
        {"window destroyed", [&] { window.reset(); }},
    };
    for (const auto& [name, stop] : cases)
        for (const bool handlesMessages : {false, true})
        {
            SCOPED_TRACE(name);
            int ticks = 0;
            for (int round = 1; round <= 1000; ++round)
            {
                window.emplace(
                    [&, &stop = stop](const Message&)
                    {
                        ++ticks;
                        // Handling messages inside the tick must not deliver a second one.
                        if (handlesMessages)
                            HandleMessages();
                        stop();
                        HandleMessages();
                        return 0;
                    });
                timer.emplace(window->GetHandle(), 0);
                timer->Resume();
                // Gives the one expected tick, and a second chance for a wrong one after the stop.
                HandleMessages();
                HandleMessages();
                ASSERT_EQ(ticks, round);
                // Ends the timer before the next round replaces the window it sends to.
                timer.reset();
            }
        }
}

TEST(vxEnhancedWinTimer, ResumedInsideATickWaitsForItsEnd)
{
    int running = 0;
    int ticks = 0;
    std::optional<vxEnhancedWinTimer> timer;
    const MessageWindow window(
        [&](const Message&)
        {
            // Would be 2 if the Resume below let a new tick into the nested HandleMessages.
            EXPECT_EQ(++running, 1);
            timer->Suspend();
            timer->Resume();
            HandleMessages();
            --running;
            return ++ticks;
        });
    timer.emplace(window.GetHandle(), 0);
    timer->Resume();
    Pump(5);
    EXPECT_EQ(ticks, 5);
}

TEST(vxEnhancedWinTimer, MayBelongToAnotherThreadThanTheWindow)
{
    const tests::MessageThread other;
    std::atomic<int> ticks = 0;
    std::optional<MessageWindow> window;
    // The window is made on the other thread, and so its handler has to run there.
    other.Run(
        [&]
        {
            window.emplace(
                [&, owner = std::this_thread::get_id()](const Message&)
                {
                    EXPECT_EQ(std::this_thread::get_id(), owner);
                    return ++ticks;
                });
        });
    // The timer ends with each round, possibly while its tick is under way. Rounds divisible by 3
    // mix in a foreign message and even rounds suspend first, so six rounds cover all four
    // combinations.
    for (int round = 0; round < 3000 || ticks == 0; ++round)
    {
        vxEnhancedWinTimer timer(window->GetHandle(), 0);
        timer.Resume();
        if (round % 3 == 0)
            window->GetHandle().Send({});
        if (round % 2 == 0)
            timer.Suspend();
    }
    other.Run([&] { window.reset(); });
}

TEST(vxEnhancedWinTimer, WandersFromThreadToThread)
{
    constexpr int Ticks = 5000;
    const tests::MessageThread threads[2]; // they wait for ever when nobody wakes them
    std::optional<MessageWindow> windows[2];
    vxEnhancedWinTimer timer({}, 0);
    std::atomic<int> running = 0;
    // A plain int is enough only because ticks never overlap, even on different threads; "running"
    // checks exactly that.
    int ticks = 0;
    std::promise<void> done;
    const auto tick = [&](const WindowHandle& next)
    {
        EXPECT_EQ(++running, 1);
        // Redirects the timer during its tick. The other window may get the next tick only after
        // this one has ended.
        timer.SetWindow(next);
        HandleMessages();
        --running;
        if (++ticks < Ticks)
            return 0;
        // Suspended before the test thread is woken, so no tick can reach the windows while they
        // are being destroyed.
        timer.Suspend();
        done.set_value();
        return 0;
    };
    for (const int index : {0, 1})
        threads[index].Run(
            [&, index]
            { windows[index].emplace([&, index](const Message&) { return tick(windows[1 - index]->GetHandle()); }); });
    // Only now, since each handler looks up the other window and both must exist before the first
    // tick.
    timer.SetWindow(windows[0]->GetHandle());
    timer.Resume();
    done.get_future().wait();
    for (const int index : {0, 1})
        threads[index].Run([&] { windows[index].reset(); });
    EXPECT_EQ(ticks, Ticks);
}

} // namespace
