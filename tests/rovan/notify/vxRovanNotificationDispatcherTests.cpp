/*
 * Checks who hears a notification and in what order, above all when handlers change the dispatcher
 * while it is notifying. Listeners append their letters to one shared text, so "avc" tells both
 * who heard and in which order. A NotificationLevel puts a level with a chosen audience on top of
 * the dispatcher and, when it goes out of scope, takes it away with whatever was pushed above it.
 * The tests then look at what the levels below have kept.
 */
#include <rovan/notify/NotificationLevel.h>

#include <tests/support/Exceptions.h>

#include <string>

namespace
{

using Dispatcher = vxRovanNotificationDispatcher;
using Handler = Dispatcher::Handler;
using Audience = NotificationLevel::Audience;
using Action = std::function<void(Dispatcher&)>;

/// Writes its letter whenever the tool changes.
struct Listener : vxRovanPluginNotificationHandler
{
    Listener(std::string& text, char name) : written(text), letter(name) {}

    void OnChangedTools() override
    {
        written += letter;
        // The action is taken out before it runs; a nested NotifyChangedTools would otherwise
        // start it again without end.
        if (const Action now = std::exchange(action, nullptr))
            now(*dispatcher);
        written += letter == 'b' ? "." : ""; // still there, whatever it has done
    }

    std::string& written;
    char letter;
    Action action; ///< once
    Dispatcher* dispatcher = nullptr;
};

struct vxRovanNotificationDispatcherTest : testing::Test
{
    Handler Add(char letter)
    {
        const Handler handler = misc::MakeAutoPointer<Listener>(written, letter);
        dispatcher.AddHandler(handler);
        return handler;
    }

    /// Who hears when the tool changes.
    std::string Change()
    {
        written.clear();
        dispatcher.NotifyChangedTools();
        return written;
    }

    std::string written;
    Dispatcher dispatcher;
};

// Gives the handler at a place of the level on top, counted from 0 in order of registration: in
// the cases below 0 is a, 1 is b and 2 is c. It is returned by value, so RemoveHandler is not
// given a reference into the list it changes.
Handler Get(const Dispatcher& dispatcher, std::size_t place)
{
    return dispatcher.GetActiveLevel()->at(place);
}

TEST_F(vxRovanNotificationDispatcherTest, LetsHandlersDoWhatTheyWant)
{
    struct Case
    {
        const char* what;
        Action action; ///< of b, while a, b and c hear of something
        std::string heard;
        std::string heardNextTime;
    };
    // A removal counts at once, so c is not heard after b removes it, while a newcomer waits for
    // the next round. Removing a moves the others up one place, and c must not be skipped for it.
    // A nested step runs whole within b: "ab", then "ab.c", then the rest, ".c". An error ends the
    // round at b, so neither its full stop nor c follows.
    const Case cases[] = {
        {"removes itself", [](Dispatcher& all) { all.RemoveHandler(Get(all, 1)); }, "ab.c", "ac"},
        {"removes the next", [](Dispatcher& all) { all.RemoveHandler(Get(all, 2)); }, "ab.", "ab."},
        {"removes the one before", [](Dispatcher& all) { all.RemoveHandler(Get(all, 0)); }, "ab.c", "b.c"},
        {"registers another", [](Dispatcher& all) { all.AddHandler(Get(all, 0)); }, "ab.c", "ab.ca"},
        {"steps", [](Dispatcher& all) { all.NotifyChangedTools(); }, "abab.c.c", "ab.c"},
        {"steps unheard",
         [](Dispatcher& all)
         {
             const NotificationLevel level(all, Audience::Nobody);
             all.NotifyChangedTools();
         },
         "ab.c",
         "ab.c"},
        {"leaves a level on top", [](Dispatcher& all) { all.PushSilentLevel(); }, "ab.c", ""},
        {"throws", [](Dispatcher&) { throw misc::vxException(7, u"no"); }, "ab", "ab.c"}};
    for (const Case& test : cases)
    {
        SCOPED_TRACE(test.what);
        // A dispatcher for each case, since one of them leaves a silent level behind.
        Dispatcher all;
        written.clear();
        for (const char letter : {'a', 'b', 'c'})
        {
            // This pointer is gone after the loop, so once b has removed itself it lives on only
            // if the running notification holds it.
            const auto listener = misc::MakeAutoPointer<Listener>(written, letter);
            listener->dispatcher = &all;
            if (letter == 'b')
                listener->action = test.action;
            all.AddHandler(listener);
        }
        const auto codes = tests::GetErrorCodes([&] { all.NotifyChangedTools(); });
        EXPECT_EQ(codes.size(), test.what == std::string("throws") ? 1 : 0);
        EXPECT_EQ(written, test.heard);
        written.clear();
        all.NotifyChangedTools();
        EXPECT_EQ(written, test.heardNextTime);
    }
}

TEST_F(vxRovanNotificationDispatcherTest, ChoosesItsAudience)
{
    Add('a');
    dispatcher.SetVerificationHandler(misc::MakeAutoPointer<Listener>(written, 'v'));
    Add('c');
    // The order matters: a level for all but the verification leaves its x registered when it
    // ends, so that case comes last and the others find a, v and c alone.
    const std::pair<Audience, std::string> cases[] = {
        {Audience::Nobody, ""}, {Audience::Verification, "v"}, {Audience::AllButVerification, "ac"}};
    for (const auto& [audience, heard] : cases)
    {
        {
            const NotificationLevel level(dispatcher, audience);
            EXPECT_EQ(Change(), heard);
            // A verification alone does not count as an active handler.
            EXPECT_EQ(dispatcher.HasActiveHandlers(), audience == Audience::AllButVerification);
            Add('x');
            EXPECT_EQ(Change(), heard + "x");
            // Nobody pops this second level here; the end of the outer one has to take both away.
            dispatcher.PushSilentLevel(); // and forgets it
        }
        // A host that hears of a step may register somebody else, and then goes on with him.
        EXPECT_EQ(Change(), audience == Audience::AllButVerification ? "avcx" : "avc");
    }
}

/// A handler may run the whole simulation, and each step has levels of its own.
TEST_F(vxRovanNotificationDispatcherTest, ForgetsLevelsAlsoWithinANotification)
{
    struct Guest final : vxRovanPluginNotificationHandler
    {
        explicit Guest(bool& there) : isThere(there) { isThere = true; }
        ~Guest() override { isThere = false; }

        bool& isThere;
    };
    bool isGuestThere = false;
    const auto listener = misc::MakeAutoPointer<Listener>(written, 'a');
    listener->dispatcher = &dispatcher;
    listener->action = [&](Dispatcher& all)
    {
        {
            // Ending this level must destroy the guest at once, although the notification around
            // it is still running.
            const NotificationLevel level(all, Audience::Nobody);
            all.AddHandler(misc::MakeAutoPointer<Guest>(isGuestThere));
            EXPECT_TRUE(isGuestThere);
        }
        EXPECT_FALSE(isGuestThere);
    };
    dispatcher.AddHandler(listener);
    EXPECT_EQ(Change(), "a");
}

TEST_F(vxRovanNotificationDispatcherTest, DoesWithoutAVerification)
{
    Add('a');
    EXPECT_TRUE(dispatcher.HasActiveHandlers());
    for (const bool wasThere : {false, true})
    {
        if (wasThere)
        {
            const Handler verification = misc::MakeAutoPointer<Listener>(written, 'v');
            dispatcher.SetVerificationHandler(verification);
            const NotificationLevel level(dispatcher, Audience::Verification);
            // Removed on the upper level, it must be gone from the one below too, or the next
            // change would read "av".
            dispatcher.RemoveHandler(verification);
        }
        EXPECT_EQ(Change(), "a");
        {
            const NotificationLevel level(dispatcher, Audience::AllButVerification);
            EXPECT_EQ(Change(), "a");
        }
        const NotificationLevel level(dispatcher, Audience::Verification);
        // An audience made of a missing verification is nobody, not everybody.
        EXPECT_EQ(Change(), "");
    }
}

TEST_F(vxRovanNotificationDispatcherTest, ReplacesTheVerificationAndTheController)
{
    EXPECT_THAT([&] { (void)dispatcher.GetControllerHandler(); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
    for (const char letter : {'v', 'w'})
        dispatcher.SetVerificationHandler(misc::MakeAutoPointer<Listener>(written, letter));
    EXPECT_FALSE(dispatcher.HasActiveHandlers());
    for (const char letter : {'c', 'd'})
        dispatcher.SetControllerHandler(misc::MakeAutoPointer<Listener>(written, letter));
    EXPECT_EQ(Change(), "wd");
    // Calls the controller past the dispatcher. The text is not cleared, so one more d follows
    // "wd".
    dispatcher.GetControllerHandler().OnChangedTools();
    EXPECT_EQ(written, "wdd");
    dispatcher.SetVerificationHandler(nullptr);
    EXPECT_EQ(Change(), "d");
}

/// As when the user switches the verification on while a report is made.
TEST_F(vxRovanNotificationDispatcherTest, KeepsAVerificationThatBeginsOnALevel)
{
    Add('a');
    for (const char letter : {'v', 'w'})
    {
        const NotificationLevel unheard(dispatcher, Audience::Nobody);
        const NotificationLevel level(dispatcher, Audience::Verification);
        dispatcher.SetVerificationHandler(misc::MakeAutoPointer<Listener>(written, letter));
        EXPECT_EQ(Change(), std::string(1, letter));
        // Pops the level that the second object above stands for, so its destructor has to cope
        // with finding it gone.
        dispatcher.PopLevel();
        EXPECT_EQ(Change(), "");
    }
    // In the second round w has replaced v below the levels as well, so this is not "avw".
    EXPECT_EQ(Change(), "aw");
}

TEST_F(vxRovanNotificationDispatcherTest, HearsTwiceWhoIsRegisteredTwice)
{
    const Handler handler = Add('a');
    dispatcher.AddHandler(handler);
    EXPECT_EQ(Change(), "aa");
    // Takes away one registration, not both.
    dispatcher.RemoveHandler(handler);
    EXPECT_EQ(Change(), "a");
    dispatcher.PopLevel(); // the first one stays
    EXPECT_EQ(Change(), "a");
}

TEST_F(vxRovanNotificationDispatcherTest, TellsEachHandlerAWarningAndItsText)
{
    struct Reader final : vxRovanPluginNotificationHandler
    {
        explicit Reader(misc::vxstring& text) : read(text) {}
        void OnWarningMessage(const misc::vxWarningMessage& warning) override
        {
            read += (warning.kind == 0 ? u"line " : u"warning ") + warning.message;
        }
        void OnLog(const misc::vxstring& text) override { read += u", log " + text + u"; "; }

        misc::vxstring& read;
    };
    misc::vxstring read;
    for (int count = 0; count < 2; ++count)
        dispatcher.AddHandler(misc::MakeAutoPointer<Reader>(read));
    dispatcher.NotifyWarningMessage({1000, u"x"});
    dispatcher.NotifyLog(u"y");
    // Each handler gets the warning and then its text as a log before the next handler hears
    // anything. A plain log goes the same way as a warning of kind 0, hence "line y, log y".
    EXPECT_EQ(read, u"warning x, log x; warning x, log x; line y, log y; line y, log y; ");
}

} // namespace
