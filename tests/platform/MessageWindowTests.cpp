/*
 * Runs windows, their handles and threads against each other to check how messages travel between
 * threads. Send waits for the handler's answer and gives nullopt when the window is gone; Post
 * only queues. Messages are handled on the thread that made the window, by HandleMessages or while
 * that thread itself waits in Send. Several tests call WaitForMessages without handling anything,
 * to be sure that a sender is already waiting before the next step.
 */
#include <platform/MessageWindow.h>

#include <tests/support/IsReadable.h>
#include <tests/support/MessageThread.h>

#include <gmock/gmock.h>

#include <atomic>
#include <memory>
#include <stdexcept>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace
{

using namespace platform;
using tests::IsReadable;
using namespace std::chrono_literals;

std::int64_t Ignore(const Message&)
{
    return 0;
}

TEST(MessageWindow, AnswersOnTheThreadThatMadeIt)
{
    std::thread::id handledOn;
    const MessageWindow window(
        [&](const Message& message)
        {
            handledOn = std::this_thread::get_id();
            return static_cast<std::int64_t>(message.number + message.first * message.second);
        });
    const Message message{.number = 1, .first = 6, .second = 7};

    // The handler gives 1 + 6 * 7 = 43.
    EXPECT_EQ(window.GetHandle().Send(message), 43) << "from its own thread, at once";

    std::optional<std::int64_t> answer;
    std::atomic<bool> answered = false;
    std::thread sender(
        [&]
        {
            answer = window.GetHandle().Send(message);
            answered = true;
        });
    EXPECT_TRUE(WaitForMessages());
    EXPECT_FALSE(answered) << "before anybody handled it";
    HandleMessages();
    sender.join();
    EXPECT_EQ(answer, 43);
    EXPECT_EQ(handledOn, std::this_thread::get_id());
}

TEST(MessageWindow, HandlesPostsInOrderAndLaterOnesLater)
{
    std::vector<std::uint32_t> handled;
    std::unique_ptr<MessageWindow> window;
    window = std::make_unique<MessageWindow>(
        [&](const Message& message)
        {
            handled.push_back(message.number);
            // Each message posts another, yet HandleMessages comes back: what is posted during a
            // round waits for the next one. The second round leaves 20, 21 and 22 behind, which go
            // with the window.
            window->GetHandle().Post({message.number + 10});
            return 0;
        });
    for (std::uint32_t number = 0; number < 3; ++number)
        window->GetHandle().Post({number});
    EXPECT_THAT(handled, testing::IsEmpty());
    HandleMessages();
    EXPECT_THAT(handled, testing::ElementsAre(0, 1, 2));
    HandleMessages();
    EXPECT_THAT(handled, testing::ElementsAre(0, 1, 2, 10, 11, 12));
}

// Two threads send to each other's windows at the same time. Each must serve the messages that
// reach it while it waits for its own answer, else both would wait forever.
TEST(MessageWindow, SendersOfTwoThreadsDontWaitForEachOther)
{
    constexpr int Sends = 2000;
    std::atomic<int> handled = 0;
    const auto count = [&](const Message&) { return ++handled; };
    const MessageWindow here(count);

    tests::MessageThread other;
    std::unique_ptr<MessageWindow> there;
    other.Run([&] { there = std::make_unique<MessageWindow>(count); });

    std::thread third(
        [&]
        {
            other.Run(
                [&]
                {
                    for (int sent = 0; sent < Sends; ++sent)
                        here.GetHandle().Send({});
                });
        });
    for (int sent = 0; sent < Sends; ++sent)
        there->GetHandle().Send({});
    // This thread's sends are all answered by now, but the other thread may still need the window
    // here. Both windows share the counter, so it must reach 4000.
    while (handled < 2 * Sends)
    {
        WaitForMessages(1ms);
        HandleMessages();
    }
    third.join();
    other.Run([&] { there.reset(); });
}

TEST(MessageWindow, ReleasesItsSendersWhenItGoes)
{
    EXPECT_EQ(WindowHandle().Send({}), std::nullopt);

    const std::vector<std::pair<const char*, std::function<void(std::unique_ptr<MessageWindow>&)>>> cases{
        {"destroyed before it handles the message", [](auto& window) { window.reset(); }},
        {"left behind by its thread", [](auto&) {}},
    };
    for (const auto& [name, end] : cases)
    {
        SCOPED_TRACE(name);
        std::unique_ptr<MessageWindow> window;
        std::promise<WindowHandle> made;
        std::thread owner(
            [&]
            {
                window = std::make_unique<MessageWindow>(Ignore);
                made.set_value(window->GetHandle());
                // The owner waits until the message is there but never handles it, so the sender
                // can only be released by the end of the window or of the thread.
                WaitForMessages();
                end(window);
            });
        const WindowHandle handle = made.get_future().get();
        EXPECT_EQ(handle.Send({}), std::nullopt);
        owner.join();
        EXPECT_EQ(handle.Send({}), std::nullopt);
        handle.Post({});
    }
}

// While the main thread waits for the answer to 7, it serves a message that empties the very
// handle it is sending through. The inner thread is joined before 7 is handled, so the handle is
// empty before the answer comes.
TEST(MessageWindow, LetsItsSenderForgetItMeanwhile)
{
    WindowHandle handle;
    const MessageWindow here(
        [&](const Message&)
        {
            handle = {};
            return 0;
        });
    std::promise<WindowHandle> made;
    std::thread owner(
        [&]
        {
            const MessageWindow there([](const Message& message) { return message.number; });
            made.set_value(there.GetHandle());
            WaitForMessages();
            std::thread([&] { here.GetHandle().Send({}); }).join();
            HandleMessages();
        });
    handle = made.get_future().get();
    EXPECT_EQ(handle.Send({7}), 7);
    owner.join();
}

TEST(MessageWindow, MayBeDestroyedByItsHandler)
{
    std::unique_ptr<MessageWindow> window;
    auto held = std::make_shared<int>(5);
    const std::weak_ptr<int> watched = held;
    // The move leaves the handler as the only owner of the 5. It reads it after the window has
    // gone, so the running handler must be kept alive until it returns, and freed then.
    window = std::make_unique<MessageWindow>(
        [&window, held = std::move(held)](const Message&)
        {
            window.reset();
            return *held;
        });
    const WindowHandle handle = window->GetHandle();
    EXPECT_EQ(handle.Send({}), 5);
    EXPECT_TRUE(watched.expired()) << "the handler outlives its window";
    EXPECT_EQ(handle.Send({}), std::nullopt);
}

TEST(MessageWindow, GivesExceptionsToWhoeverCalls)
{
    const MessageWindow window(
        [](const Message& message) -> std::int64_t
        {
            if (message.number == 1)
                throw std::runtime_error("one");
            return message.number;
        });

    std::thread sender([&] { EXPECT_THROW(window.GetHandle().Send({1}), std::runtime_error); });
    WaitForMessages();
    EXPECT_NO_THROW(HandleMessages()) << "it belongs to the sender";
    sender.join();

    window.GetHandle().Post({1});
    window.GetHandle().Post({2});
    // An exception ends the round: message 2 stays queued, and the next HandleMessages takes it.
    EXPECT_THROW(HandleMessages(), std::runtime_error);
    EXPECT_TRUE(WaitForMessages(0ms)) << "the second message is still to come";
    HandleMessages();
    EXPECT_FALSE(WaitForMessages(0ms));
}

TEST(MessageWindow, MakesTheDescriptorReadableAsLongAsSomethingWaits)
{
    const int descriptor = GetMessageDescriptor();
    EXPECT_FALSE(IsReadable(descriptor));
    {
        const MessageWindow window([&](const Message&) { return IsReadable(descriptor); });
        window.GetHandle().Post({});
        window.GetHandle().Post({});
        EXPECT_TRUE(IsReadable(descriptor));
        HandleMessages();
        EXPECT_FALSE(IsReadable(descriptor)) << "all is handled";

        window.GetHandle().Post({});
        EXPECT_TRUE(IsReadable(descriptor));
    }
    EXPECT_FALSE(IsReadable(descriptor)) << "the window has gone, with its message";
}

TEST(MessageWindow, KeepsItsDescriptorFromForkedChildren)
{
    const MessageWindow window(Ignore);
    window.GetHandle().Post({});
    EXPECT_TRUE(IsReadable(GetMessageDescriptor()));
    const pid_t child = fork();
    if (child == 0)
    {
        const bool waiting = IsReadable(GetMessageDescriptor());
        HandleMessages();
        // The child reports through its exit code, 0 when its copy of the message was waiting and
        // could be handled. _exit leaves without running the exit handlers inherited from the test
        // program.
        _exit(waiting && !IsReadable(GetMessageDescriptor()) ? 0 : 1);
    }
    int result = -1;
    EXPECT_EQ(waitpid(child, &result, 0), child);
    EXPECT_EQ(result, 0) << "the child goes on with a descriptor of its own";
    EXPECT_TRUE(IsReadable(GetMessageDescriptor())) << "the parent's message still waits";
    HandleMessages();
    EXPECT_FALSE(IsReadable(GetMessageDescriptor()));
}

TEST(MessageWindow, SurvivesManySendersWhileItComesAndGoes)
{
    constexpr int Windows = 3000;
    std::mutex mutex;
    WindowHandle current;
    std::atomic<bool> ended = false;
    std::atomic<int> answered = 0;
    std::vector<std::thread> senders;
    for (int index = 0; index < 3; ++index)
        senders.emplace_back(
            [&]
            {
                while (!ended)
                {
                    // The lock covers only the copy of the handle. Send waits outside it, so all
                    // three senders can wait for one window at once.
                    std::unique_lock lock(mutex);
                    const WindowHandle window = current;
                    lock.unlock();
                    window.Post({});
                    answered += window.Send({}).has_value();
                }
            });
    // Goes on past 3000 windows until at least one Send has been answered, so the test can't pass
    // with refusals alone.
    for (int index = 0; index < Windows || answered == 0; ++index)
    {
        const MessageWindow window(Ignore);
        {
            const std::lock_guard lock(mutex);
            current = window.GetHandle();
        }
        WaitForMessages(1ms);
        // Every other window goes without handling its messages; senders that still wait must be
        // released with nullopt.
        if (index % 2 == 0)
            HandleMessages();
    }
    ended = true;
    for (std::thread& sender : senders)
        sender.join();
}

} // namespace
