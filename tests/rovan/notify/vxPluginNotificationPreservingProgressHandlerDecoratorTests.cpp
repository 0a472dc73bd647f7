#include <rovan/notify/vxPluginNotificationPreservingProgressHandlerDecorator.h>

#include <rovan/notify/vxRovanNotificationDispatcher.h>

#include <tests/support/Exceptions.h>

#include <optional>

namespace
{

using Decorator = rovan::vxPluginNotificationPreservingProgressHandlerDecorator;

/// The host's progress window: remembers its step and whether the work is to end.
struct Window final : vxIProgressDialogHandler
{
    bool IsAborted() override { return isAborted; }
    void SetAborted(bool aborted) override { isAborted = aborted; }
    void SetStepCount(std::uint32_t) override {}
    std::uint32_t SetPos(std::uint32_t newStep) override { return std::exchange(step, newStep); }
    std::uint32_t StepIt(std::uint32_t count) override { return step += count; }
    void Reset() override { step = 0; }
    void SetInfo(const misc::vxstring&) override {}
    void Show() override {}
    void Close() override {}
    void SetCaption(const misc::vxstring&) override {}
    void SetStyles(std::uint32_t) override {}
    void AddStyles(std::uint32_t) override {}

    std::uint32_t step = 0;
    bool isAborted = false;
};

/// Counts the processes that run, and ends one that goes beyond its fifth step.
struct Watcher final : vxRovanPluginNotificationHandler
{
    void OnInternalProcessStarted() override { ++running; }
    void OnInternalProcessProgressUpdate(vxIProgressHandlerBase* progress) override
    {
        ++updates;
        if (dynamic_cast<Window&>(*progress).step >= 5)
            progress->SetAborted(true);
    }
    void OnInternalProcessEnded() override { --running; }

    int running = 0;
    int updates = 0;
};

/// Raises an error at the start or at the end of each process.
struct Troublemaker final : vxRovanPluginNotificationHandler
{
    explicit Troublemaker(bool start) : atStart(start) {}
    void OnInternalProcessStarted() override { Raise(atStart); }
    void OnInternalProcessEnded() override { Raise(!atStart); }
    static void Raise(bool isWanted)
    {
        if (isWanted)
            throw misc::vxException(7, u"no");
    }

    bool atStart;
};

struct ProgressTest : testing::Test
{
    ProgressTest() { dispatcher.AddHandler(watcher); }

    misc::vxAutoPointer<Watcher> watcher = misc::MakeAutoPointer<Watcher>();
    vxRovanNotificationDispatcher dispatcher;
};

TEST_F(ProgressTest, LetsHandlersEndAProcess)
{
    Window window;
    {
        Decorator progress(dispatcher, &window);
        const Decorator within(dispatcher, nullptr);
        EXPECT_EQ(watcher->running, 2);
        EXPECT_EQ(progress.SetPos(5), 0);
        EXPECT_FALSE(progress.IsAborted());
        EXPECT_EQ(progress.StepIt(2), 7);
        EXPECT_EQ(watcher->updates, 1);
        EXPECT_EQ(progress.SetPos(8), 7);
        EXPECT_TRUE(progress.IsAborted());
    }
    EXPECT_EQ(watcher->running, 0);
}

TEST_F(ProgressTest, GoesOnWithoutAWindow)
{
    Decorator progress(dispatcher, nullptr);
    progress.SetAborted(true);
    progress.SetInfo(u"Loading");
    EXPECT_FALSE(progress.IsAborted());
    EXPECT_EQ(progress.SetPos(5), 0);
    EXPECT_EQ(progress.StepIt(5), 0);
    EXPECT_EQ(watcher->updates, 0);
}

TEST_F(ProgressTest, SurvivesHandlersThatFail)
{
    const auto last = misc::MakeAutoPointer<Watcher>();
    dispatcher.AddHandler(misc::MakeAutoPointer<Troublemaker>(false));
    dispatcher.AddHandler(last);
    std::optional<Decorator> progress(std::in_place, dispatcher, nullptr);
    EXPECT_EQ(last->running, 1);
    progress.reset();
    EXPECT_EQ(watcher->running, 0);
    EXPECT_EQ(last->running, 0);

    dispatcher.RemoveHandler(last);
    dispatcher.AddHandler(misc::MakeAutoPointer<Troublemaker>(true));
    dispatcher.AddHandler(last);
    EXPECT_THAT([&] { progress.emplace(dispatcher, nullptr); }, tests::Raises(7));
    EXPECT_EQ(watcher->running, 0);
    EXPECT_EQ(last->running, 0);
}

TEST_F(ProgressTest, TellsTheEndToThoseWhoHaveHeardOfTheStart)
{
    const auto late = misc::MakeAutoPointer<Watcher>();
    std::optional<Decorator> progress(std::in_place, dispatcher, nullptr);
    dispatcher.AddHandler(late);
    progress.reset();
    EXPECT_EQ(watcher->running, 0);
    EXPECT_EQ(late->running, 0);
}

} // namespace
