/*
 * Checks how a progress window and the dispatcher's handlers act on each other while a process
 * runs. Constructing the decorator tells the handlers of a start, destroying it tells them of the
 * end, and setting a position lets them end the work if there is a window. Watcher keeps the
 * balance of starts and ends, so the tests expect its count to be back at zero once the decorators
 * are gone.
 */
#include <rovan/notify/vxPluginNotificationPreservingProgressHandlerDecorator.h>

#include <rovan/notify/NotificationLevel.h>

#include <tests/rovan/notify/ProgressWindow.h>
#include <tests/support/Exceptions.h>

#include <optional>

namespace
{

using Decorator = rovan::vxPluginNotificationPreservingProgressHandlerDecorator;

/// Counts the processes that run, and ends one that goes beyond its fifth step.
struct Watcher final : vxRovanPluginNotificationHandler
{
    void OnInternalProcessStarted() override { ++running; }
    void OnInternalProcessProgressUpdate(vxIProgressHandlerBase* progress) override
    {
        ++updates;
        // The cast needs the window itself, so the decorator has to hand over what it decorates
        // and not itself.
        if (dynamic_cast<tests::ProgressWindow&>(*progress).step >= 5)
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
    tests::ProgressWindow window;
    {
        Decorator progress(dispatcher, &window);
        const Decorator within(dispatcher, nullptr);
        EXPECT_EQ(watcher->running, 2);
        // Handlers are asked before the window moves: at 0 here, so nothing is ended. StepIt to 7
        // asks nobody, and SetPos(8) asks while the window stands at 7, past the limit of 5.
        EXPECT_EQ(progress.SetPos(5), 0);
        EXPECT_FALSE(progress.IsAborted());
        EXPECT_EQ(progress.StepIt(2), 7);
        EXPECT_EQ(watcher->updates, 1);
        EXPECT_EQ(progress.SetPos(8), 7);
        EXPECT_TRUE(progress.IsAborted());
    }
    EXPECT_EQ(watcher->running, 0);
}

/// As while a report is made.
TEST_F(ProgressTest, LetsHandlersEndWhatTheyDontHear)
{
    tests::ProgressWindow window;
    Decorator progress(dispatcher, &window);
    // The process began before the silence, so the watcher is still asked: at 0 for the first
    // position and at 5 for the second, which ends the work.
    const NotificationLevel silence(dispatcher, NotificationLevel::Audience::Nobody);
    progress.SetPos(5);
    progress.SetPos(6);
    EXPECT_TRUE(progress.IsAborted());
}

// Without a window nothing remembers an abort or a step, and Watcher must not be asked, as it
// dereferences what it is given.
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
    // Stands between the two watchers and raises at the end. The last one must still hear of that
    // end, and the destructor must let no error out.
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
    // The constructor raises, so no destructor runs, and a start that was heard must already have
    // been matched by an end.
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
    // An end without a start would make this -1.
    EXPECT_EQ(late->running, 0);
}

} // namespace
