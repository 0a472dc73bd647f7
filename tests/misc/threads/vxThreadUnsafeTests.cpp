/*
 * Checks a thread that can be suspended, resumed and ended at any moment. Counter counts its steps
 * in Run and sends a message after each, so the tests can see whether it goes on and can end it
 * while it waits for an answer.
 */
#include <misc/threads/vxThreadUnsafe.h>

#include <platform/MessageWindow.h>

#include <gtest/gtest.h>

#include <atomic>

namespace
{

using namespace std::chrono_literals;

class Counter final : public misc::vxThreadUnsafe
{
public:
    explicit Counter(const platform::WindowHandle& window = {}) : m_window(window) {}
    // Run uses the members of this class, so the thread must end before they are destroyed; the
    // base destructor would be too late.
    ~Counter() override { End(); }

    [[nodiscard]] int GetCount() const { return m_count; }

    /// Suspended, it may still end the step that it is in.
    [[nodiscard]] bool GoesOnWithin(std::chrono::milliseconds limit) const
    {
        const int before = m_count;
        const auto end = std::chrono::steady_clock::now() + limit;
        // Leaves as soon as two steps are seen, so a generous limit costs time only on failure.
        while (m_count < before + 2 && std::chrono::steady_clock::now() < end)
            std::this_thread::sleep_for(1ms);
        return m_count >= before + 2;
    }

private:
    void Run() override
    {
        while (MayGoOn())
        {
            ++m_count;
            m_window.Send({});
        }
    }

    const platform::WindowHandle m_window;
    std::atomic<int> m_count = 0;
};

TEST(vxThreadUnsafe, RunsWhileItIsNotSuspended)
{
    Counter counter;
    EXPECT_EQ(counter.Suspend(), 1u) << "it is made suspended";
    EXPECT_FALSE(counter.GoesOnWithin(20ms));
    EXPECT_EQ(counter.GetCount(), 0);
    counter.Resume();
    EXPECT_TRUE(counter.GoesOnWithin(10s)) << "one Resume lifts both suspensions";
    EXPECT_EQ(counter.Suspend(), 0u);
    EXPECT_FALSE(counter.GoesOnWithin(20ms));
    counter.Resume();
    EXPECT_TRUE(counter.GoesOnWithin(10s));
}

TEST(vxThreadUnsafe, EndsInAnyState)
{
    int answered = 0;
    const platform::MessageWindow window([&](const platform::Message&) { return ++answered; });
    // Nothing here handles messages directly, so the window can answer only while this thread
    // waits inside a call on the counter.
    for (int round = 0; round < 1000 || answered == 0; ++round)
    {
        Counter counter(window.GetHandle()); // soon waits for this thread, which waits for its end
        // By the remainder of 4, the counter is never resumed, suspended again, given some time to
        // run, or ended right after Resume.
        if (round % 4 != 0)
            counter.Resume();
        if (round % 4 == 1)
            counter.Suspend();
        if (round % 4 == 2)
            std::this_thread::yield();
    }
}

} // namespace
