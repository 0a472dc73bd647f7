/*
 * Drives a simulation through a command file that grows while it is watched. The tests append
 * text, then handle platform messages until the simulation shows the effect, because the watcher
 * works from a timer and does nothing while the thread is blocked. They cover half-written lines,
 * commands that fail and commands that arrive during a long process. The last test calls the
 * notification handler directly, without a file.
 */
#include <rovan/automation/vxCommandFileWatcherBasedSimulationController.h>

#include <rovan/automation/vxSimulationCommandsBasedNotificationHandler.h>
#include <rovan/messages/vxIProgressDialogHandler.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <fstream>

namespace
{

using namespace std::chrono_literals;
using rovan::vxCommandFileWatcherBasedSimulationController;

struct WatcherTest : testing::Test
{
    // The stream is a temporary, so the text is written out and the file closed before the call
    // returns.
    void Append(std::string_view text) { std::ofstream(file, std::ios::app) << text; }

    /// @returns false when it doesn't come true for a while
    template <class Condition>
    bool WaitFor(const Condition& condition, std::chrono::milliseconds limit = 10s)
    {
        // The condition is tested before the time, so one that is already true returns at once and
        // one that comes true in the last wait still counts.
        for (const auto end = std::chrono::steady_clock::now() + limit; !condition();)
        {
            if (std::chrono::steady_clock::now() > end)
                return false;
            // Waits for at most a short while, so that the condition is looked at again even when
            // no message arrives.
            platform::WaitForMessages(100ms);
            platform::HandleMessages();
        }
        return true;
    }
    bool WaitForX(double value)
    {
        return WaitFor([&] { return host.facade.GetAxisValue(u"X") == value; });
    }

    const tests::TemporaryFolder folder;
    // Is built from the folder, which has to be declared first. The file itself doesn't exist
    // until the first Append.
    const std::string file = (folder.Path() / "commands.txt").string();
    tests::Host host{"mill3"};
};

struct Log final : vxRovanPluginNotificationHandler
{
    // Gathers what is logged, so that a message is found even if others follow it before the test
    // looks.
    void OnLog(const misc::vxstring& added) override { text += added.ToAscii(); }

    std::string text;
};

TEST_F(WatcherTest, CarriesOutWhatIsWritten)
{
    // There is no file yet, and the watcher refuses to start without one.
    EXPECT_THROW(vxCommandFileWatcherBasedSimulationController(file, host.facade), misc::vxException);
    Append("setaxisvalue X 1\n");
    vxCommandFileWatcherBasedSimulationController watcher(file, host.facade);
    EXPECT_TRUE(watcher.IsTimerEnabled());
    EXPECT_TRUE(WaitForX(1));

    // The line has no end yet. Carried out now, it would set X to 2, while the finished line says
    // 25.
    Append("setaxisvalue X 2"); // somebody writes slowly
    std::vector<double> values;
    for (const auto end = std::chrono::steady_clock::now() + 600ms; std::chrono::steady_clock::now() < end;)
    {
        platform::WaitForMessages(50ms);
        platform::HandleMessages();
        // X is sampled the whole time, since a wrong 2 could be gone again by the end.
        values.push_back(host.facade.GetAxisValue(u"X"));
    }
    Append("5\nsetaxisvalue X 3"); // and leaves out the last end of line
    EXPECT_EQ(std::ranges::count(values, 2), 0);
    EXPECT_TRUE(WaitForX(25));
    // The last line never gets its end here, so an unfinished line is carried out after all once
    // it has rested for longer than the 600 ms above.
    EXPECT_TRUE(WaitForX(3));

    const auto log = misc::MakeAutoPointer<Log>();
    host.facade.RegisterNotificationHandler(log);
    // The leading line end closes the previous command. The axis Q then fails, and the command
    // behind it is held back.
    Append("\nsetaxisvalue Q 1\nsetaxisvalue X 4\n");
    EXPECT_TRUE(WaitFor([&] { return log->text.find('Q') != std::string::npos; })) << "there is no such axis";
    EXPECT_EQ(host.facade.GetAxisValue(u"X"), 3) << "what follows waits";
    // Even a comment changes the file, and this is enough to make the watcher go on with the
    // command that was held back.
    Append("(go on\n");
    EXPECT_TRUE(WaitForX(4));
}

/// Does something as soon as a long process has begun.
struct Starter final : vxRovanPluginNotificationHandler
{
    void OnInternalProcessStarted() override
    {
        // The work is taken out before it is called, so it runs once, even if it or a later load
        // starts another process.
        if (const auto work = std::exchange(atStart, nullptr))
            work();
    }

    std::function<void()> atStart;
};

// Only the abort flag has an effect, the rest merely fills the interface.
struct Progress final : vxIProgressDialogHandler
{
    bool IsAborted() override { return isAborted; }
    void SetAborted(bool aborted) override { isAborted = aborted; }
    void SetStepCount(std::uint32_t) override {}
    std::uint32_t SetPos(std::uint32_t) override { return 0; }
    std::uint32_t StepIt(std::uint32_t) override { return 0; }
    void Reset() override {}
    void SetInfo(const misc::vxstring&) override {}
    void Show() override {}
    void Close() override {}
    void SetCaption(const misc::vxstring&) override {}
    void SetStyles(std::uint32_t) override {}
    void AddStyles(std::uint32_t) override {}

    bool isAborted = false;
};

TEST_F(WatcherTest, CommandsWaitForLongProcesses)
{
    Append("setaxisvalue X 1\n");
    const vxCommandFileWatcherBasedSimulationController watcher(file, host.facade);
    ASSERT_TRUE(WaitForX(1));
    host.facade.SetManualMode(false);

    const auto starter = misc::MakeAutoPointer<Starter>();
    host.facade.RegisterNotificationHandler(starter);
    // Runs inside the load of the first machine. It writes a command and then handles messages,
    // which gives the watcher its chance to act too early.
    starter->atStart = [this]
    {
        Append("loadmachine " + tests::Host::GetMachineFile("trunnion5").ToAscii() + "\n");
        // The condition can't come true, so this just keeps messages going for 800 ms.
        EXPECT_FALSE(WaitFor([] { return false; }, 800ms));
    };
    host.facade.LoadMachineDefinition(tests::Host::GetMachineFile("mill3"), nullptr);
    // Three axes belong to the machine loaded here. Five would mean that the command had been
    // carried out in the middle of this load or right after it, before messages were handled
    // again.
    EXPECT_EQ(host.facade.GetAvailableAxes().size(), 3U);
    EXPECT_TRUE(WaitFor([this] { return host.facade.GetAvailableAxes().size() == 5; }));
}

TEST(vxSimulationCommandsBasedNotificationHandler, AsksTheProcessesThatRunToEnd)
{
    rovan::vxSimulationCommandsBasedNotificationHandler handler;
    // An end without a start must not upset the count, or the start that follows would not be
    // noticed.
    handler.OnInternalProcessEnded(); // it began before anybody listened
    EXPECT_FALSE(handler.IsProcessRunning());
    handler.OnInternalProcessStarted();
    EXPECT_TRUE(handler.IsProcessRunning());

    Progress progress;
    handler.OnInternalProcessProgressUpdate(&progress);
    EXPECT_FALSE(progress.isAborted);
    // The request is only stored, and reaches the dialog with the next progress update. The update
    // without a dialog in between must not use it up.
    handler.RequestAbort(true);
    handler.OnInternalProcessProgressUpdate(nullptr);
    handler.OnInternalProcessProgressUpdate(&progress);
    EXPECT_TRUE(progress.isAborted);

    // The end of the process drops the request, so the next one runs undisturbed.
    handler.OnInternalProcessEnded();
    handler.OnInternalProcessStarted();
    Progress next;
    handler.OnInternalProcessProgressUpdate(&next);
    EXPECT_FALSE(next.isAborted) << "the request was for another one";
}

} // namespace
