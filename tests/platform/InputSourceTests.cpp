/*
 * Checks that the message loop serves input sources and keeps its descriptor readable while one of
 * them holds input that has already left its own descriptor. A pipe plays the source: Type writes
 * a byte, HasInput moves it into a counter, and HandleInput turns that counter into handled keys.
 * The tests mix this source with posted messages and timers on one thread and compare what the
 * loop says before and after HandleMessages.
 */
#include <platform/InputSource.h>

#include <platform/WindowTimer.h>
#include <platform/messages.h>

#include <tests/support/IsReadable.h>

#include <gtest/gtest.h>

#include <fcntl.h>
#include <stdexcept>
#include <unistd.h>

namespace
{

using namespace platform;
using namespace std::chrono_literals;

/// Like a connection to a screen, it takes what arrives into its own memory as soon as it is asked for it.
class Pipe final : public InputSource
{
public:
    Pipe() : Pipe(Open()) {}
    ~Pipe() override
    {
        close(m_ends.read);
        close(m_ends.write);
    }

    void Type() const { EXPECT_EQ(write(m_ends.write, "k", 1), 1); }
    [[nodiscard]] int GetHandled() const { return m_handled; }
    [[nodiscard]] int GetLooks() const { return m_looks; }

    // Takes at most one byte from the pipe for each call, whatever kinds are asked for. A key can
    // therefore leave the pipe while the answer is false, and from then on only m_waiting tells of
    // it.
    bool HasInput(std::uint32_t kinds) override
    {
        ++m_looks;
        char key = 0;
        m_waiting += read(m_ends.read, &key, 1) == 1;
        return m_waiting > 0 && (kinds & InputKeysAndButtons) != 0;
    }
    void HandleInput() override
    {
        // Each look also fetches the next byte, so two bytes in the pipe take three looks: two
        // that find a key and one that ends the loop.
        while (HasInput(InputKeysAndButtons))
        {
            --m_waiting;
            ++m_handled;
        }
    }

private:
    struct Ends
    {
        int read;
        int write;
    };
    static Ends Open()
    {
        int ends[2];
        // Without O_NONBLOCK, a look at the empty pipe would stop the thread instead of adding
        // nothing to m_waiting.
        EXPECT_EQ(pipe2(ends, O_NONBLOCK), 0);
        return {ends[0], ends[1]};
    }
    // The base class needs the descriptor before m_ends exists, so the pipe is opened first and
    // handed in.
    explicit Pipe(Ends ends) : InputSource(ends.read), m_ends(ends) {}

    const Ends m_ends;
    int m_waiting = 0;
    int m_handled = 0;
    int m_looks = 0;
};

TEST(InputSource, IsServedAndToldOf)
{
    EXPECT_FALSE(IsInputWaiting()) << "nobody is there";
    {
        Pipe keyboard;
        EXPECT_FALSE(WaitForMessages(0ms));
        keyboard.Type();
        EXPECT_TRUE(WaitForMessages(0ms));
        EXPECT_FALSE(IsInputWaiting(InputMouseMovement | InputPainting));
        EXPECT_TRUE(IsInputWaiting());
        EXPECT_TRUE(WaitForMessages(0ms)) << "asking must not hide it";

        HandleMessages();
        EXPECT_EQ(keyboard.GetHandled(), 1);
        EXPECT_FALSE(IsInputWaiting());
        EXPECT_FALSE(WaitForMessages(0ms));

        keyboard.Type();
        EXPECT_TRUE(IsInputWaiting());
    }
    EXPECT_FALSE(WaitForMessages(0ms)) << "it took its input with it";
}

TEST(InputSource, IsServedThoughItHasEmptiedItsDescriptor)
{
    Pipe keyboard;
    const int descriptor = GetMessageDescriptor();

    keyboard.Type();
    EXPECT_FALSE(IsInputWaiting(InputPainting)) << "asked for that, it has found a key";
    EXPECT_TRUE(tests::IsReadable(descriptor));
    HandleMessages();
    EXPECT_FALSE(tests::IsReadable(descriptor));

    // Each message leaves a key that is already out of the pipe. Message 0 returns and message 1
    // throws, so the key has to be served after either.
    const MessageWindow window(
        [&](const Message& message)
        {
            keyboard.Type();
            EXPECT_TRUE(keyboard.HasInput(InputAny)) << "as when drawing waits for an answer of the screen";
            return message.number == 0 ? 0 : throw std::runtime_error("after that");
        });
    window.GetHandle().Post({0});
    HandleMessages();
    EXPECT_EQ(keyboard.GetHandled(), 2);

    WindowTimer timer(window.GetHandle(), {0}, 0ms, WindowTimer::Overlap::None);
    timer.Start();
    HandleMessages();
    timer.Stop();
    EXPECT_TRUE(tests::IsReadable(descriptor)) << "timers come after input";
    HandleMessages();

    window.GetHandle().Post({1});
    EXPECT_THROW(HandleMessages(), std::runtime_error);
    EXPECT_TRUE(tests::IsReadable(descriptor));
    HandleMessages();
    EXPECT_EQ(keyboard.GetHandled(), 4);
}

/// As in a run with a window: looking for input takes longer than a move.
TEST(InputSource, IsAskedOnceAMillisecondWhileMessagesFollowEachOther)
{
    Pipe keyboard;
    const int descriptor = GetMessageDescriptor();
    const MessageWindow window([](const Message&) { return 0; });
    WindowTimer timer(window.GetHandle(), {0}, 0ms, WindowTimer::Overlap::None);
    timer.Start();
    HandleMessages();
    const int looksBefore = keyboard.GetLooks();
    const auto start = std::chrono::steady_clock::now();
    for (int message = 0; message < 10'000 && WaitForMessages(); ++message)
        HandleMessages();
    const auto duration = std::chrono::steady_clock::now() - start;
    // The whole milliseconds count, and one more for a look at the start: 12.5 ms allow 13 looks.
    EXPECT_LE(keyboard.GetLooks() - looksBefore, duration / 1ms + 1);

    keyboard.Type();
    while (keyboard.GetHandled() == 0)
        HandleMessages();

    keyboard.Type();
    EXPECT_TRUE(keyboard.HasInput(InputAny)) << "as when drawing waits for an answer of the screen";
    HandleMessages();
    timer.Stop();
    // Whether this round looked at the source depends on the clock. Either the key still waits and
    // the descriptor is readable, or it was handled and the descriptor is quiet.
    EXPECT_EQ(tests::IsReadable(descriptor), keyboard.GetHandled() == 1);
    HandleMessages();
    EXPECT_EQ(keyboard.GetHandled(), 2);
    EXPECT_FALSE(tests::IsReadable(descriptor));
}

TEST(InputSource, TimersCountWhereTheyAreAskedFor)
{
    const MessageWindow window([](const Message&) { return 0; });
    for (const auto overlap : {WindowTimer::Overlap::None, WindowTimer::Overlap::Allowed})
    {
        WindowTimer timer(window.GetHandle(), {1}, 0ms, overlap);
        timer.Start();
        // A timer that allows no overlap doesn't count as waiting input; the other does, but only
        // while InputTimers is among the kinds.
        EXPECT_EQ(IsInputWaiting(), overlap == WindowTimer::Overlap::Allowed);
        EXPECT_FALSE(IsInputWaiting(InputAny & ~InputTimers));
    }
}

} // namespace
