/*
 * Drives controllers that go by moves, by length and by time through a SmallSimulation and
 * compares what they visit, tell and leave behind. A test loads a programme, picks a mode with Use
 * and then ticks, steps or jumps, while the fixture's Listener hears the notifications and can
 * answer them with an action of its own. Random programmes are held against simple rules: a run
 * visits the moves after the first once and in order, and steps end where Walker ends. Loading
 * puts the position back on the first move, so jumps come after it.
 */
#include <rovan/control/modes/vxRovanLengthBasedMode.h>
#include <rovan/control/modes/vxRovanTimeBasedMode.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>

#include <misc/files/vxFileName.h>
#include <misc/messages/codes.h>

#include <tests/rovan/control/SmallSimulation.h>
#include <tests/support/Exceptions.h>
#include <tests/support/TemporaryFolder.h>

#include <fstream>
#include <random>
#include <utility>

namespace
{

using tests::SmallSimulation;
using tests::Visit;

/// Seconds that a tick of the time-based mode stands for don't count here: it runs as fast as it can.
constexpr short HighSpeed = 20;

/// Counts what it hears, and may do something about it.
struct Listener final : vxRovanPluginNotificationHandler
{
    void OnChangedToolPathPosition() override { Hear(); }
    void OnChangedOperation() override { Hear(); }
    void OnChangedSimulationState(vxRovanSimulationStatus& status) override
    {
        // Strings the states together as digits, 2 for running, 1 for paused and 0 for stopped: a
        // run straight to the end gives "20".
        states += std::to_string(static_cast<int>(status));
        Hear();
    }
    void OnLastSimulationStepCompleted() override
    {
        ++ends;
        Hear();
    }
    // Stops and errors are only noted, without a call to atNotification.
    void OnProgramStop() override { ++stops; }
    void OnSimulationError(misc::vxException error) override { errors.push_back(error.GetErrorCode()); }

    void Hear()
    {
        if (atNotification)
            atNotification();
    }

    std::string states;
    int ends = 0;
    int stops = 0;
    std::vector<std::uint32_t> errors;
    std::function<void()> atNotification;
};

struct vxRovanSimulationControllerTest : testing::Test
{
    vxRovanSimulationControllerTest()
    {
        // The dispatcher only borrows the listener, which is declared before simulation and so
        // outlives it.
        simulation.dispatcher.AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    }

    // Any letter but m and l gives the time-based mode. The new mode replaces the old one and
    // takes over the position as it is, even in the middle of a move.
    void Use(char mode)
    {
        if (mode == 'm')
            simulation.Use<vxRovanMoveBasedMode>();
        else if (mode == 'l')
            simulation.Use<vxRovanLengthBasedMode>();
        else
            simulation.Use<vxRovanTimeBasedMode>();
    }

    /// Up to four operations. Neither the first move of all nor the last one of an operation is a sub-move.
    std::string MakeLetters()
    {
        // The shortest result is "mm". Later operations may begin with a sub-move, as in "mm|sm",
        // because only the first one gets an "m" in front.
        std::string letters = "m";
        for (int count = Choose(0, 3); count >= 0; --count)
        {
            for (int moves = Choose(0, 6); moves > 0; --moves)
                letters += Choose(0, 2) == 0 ? 's' : 'm';
            letters += count > 0 ? "m|" : "m";
        }
        return letters;
    }
    int Choose(int lowest, int highest) { return std::uniform_int_distribution(lowest, highest)(random); }

    // One generator serves the choices of a whole test, so one more call to Choose changes the
    // cases that follow it.
    std::mt19937 random{1}; // NOLINT: the same in each run
    Listener listener;
    SmallSimulation simulation;
};

TEST_F(vxRovanSimulationControllerTest, RunsThroughEveryMoveOnceAtAnySpeed)
{
    for (int round = 0; round < 300; ++round)
        for (const char mode : {'m', 'l', 't'})
        {
            const std::string letters = MakeLetters();
            const auto speed = static_cast<short>(mode == 't' ? HighSpeed : Choose(-2, 5));
            SCOPED_TRACE(letters + " " + mode + std::to_string(speed));
            simulation.Load(tests::LoadProgramme(letters));
            Use(mode);
            simulation.controller->SetSimulationSpeed(speed);
            // Only what the run itself does is to be counted, not what loading or an earlier round
            // has left.
            simulation.visits.clear();
            listener.ends = 0;
            listener.states.clear();
            simulation.RunToEnd();

            std::vector<Visit> expected;
            // Begins at 2, because Load puts the position on move 1 without applying it.
            for (std::uint32_t nciNr = 2; nciNr <= simulation.programme->GetTotalMoveEntryCount(); ++nciNr)
                expected.push_back({nciNr});
            double way = 1;
            for (const Visit& visit : simulation.visits)
            {
                // Half of move 3 stands at 2.5 and its end at 3, so the strict comparison also
                // rules out a point that is visited twice.
                EXPECT_LT(way, visit.nciNr - 1 + visit.completion); // parts of a move come before its end
                way = visit.nciNr - 1 + visit.completion;
            }
            // The ends that remain have to be checked ones, since Visit compares that as well.
            std::erase_if(simulation.visits, [](const Visit& visit) { return visit.completion != 1; });
            ASSERT_EQ(simulation.visits, expected);
            ASSERT_EQ(listener.ends, 1);
            ASSERT_EQ(listener.states, "20");
        }
}

/// Steps as they are told, move by move.
struct Walker
{
    const opCollection::vxRovanOperationListImpl& programme;
    opCollection::MovePlace place;

    [[nodiscard]] bool IsLastOfOperation() const { return place.move == --place.operation->moves.end(); }
    [[nodiscard]] bool IsFirstOfOperation() const { return place.move == place.operation->moves.begin(); }

    // Leaves the place alone when there is no such operation, so that a walk ends where it is.
    bool GoToOperation(std::size_t index)
    {
        opCollection::vxRovanCoreOperation* const next = programme.GetOperationAt(index);
        if (next != nullptr)
            place.operation = next;
        return next != nullptr;
    }

    // A skipping step takes sub-moves along until a full move, but first comes to rest where a new
    // operation begins. If it finds a sub-move there, it isn't counted yet and goes on. In
    // "mssm|sm", one step from move 1 leads to 4, and two lead to 6.
    void GoForward(int count, bool skipsSubMoves)
    {
        while (count > 0)
        {
            bool isInNext = false;
            do
            {
                if (IsLastOfOperation())
                {
                    if (!GoToOperation(place.operation->index + 1))
                        return;
                    place.move = place.operation->moves.begin();
                    isInNext = true;
                    break;
                }
                ++place.move;
            } while (skipsSubMoves && place.move->IsSubMove());
            if (!isInNext || !skipsSubMoves || !place.move->IsSubMove())
                --count;
        }
    }

    // Goes back over sub-moves to a full move or to the first move of the operation. A leading
    // sub-move isn't counted, so the step goes on into the operation before: in "mm|smm", one step
    // back from move 4 leads to 2.
    void GoBack(int count, bool skipsSubMoves)
    {
        while (count > 0)
        {
            if (IsFirstOfOperation())
            {
                // Before the first operation there is none to be found, and the walk stays on move
                // 1.
                if (!GoToOperation(place.operation->index - 1))
                    return;
                // This is one past the last move, so the decrement below lands on the last one.
                place.move = place.operation->moves.end();
            }
            --place.move;
            while (skipsSubMoves && place.move->IsSubMove() && !IsFirstOfOperation())
                --place.move;
            if (!skipsSubMoves || !place.move->IsSubMove())
                --count;
        }
    }
};

TEST_F(vxRovanSimulationControllerTest, StepsLeadWhereTheyShould)
{
    for (int round = 0; round < 3000; ++round)
    {
        const std::string letters = MakeLetters();
        simulation.Load(tests::LoadProgramme(letters));
        Use(Choose(0, 1) == 0 ? 'm' : 'l');
        const auto& programme = *simulation.programme;
        const auto total = static_cast<int>(programme.GetTotalMoveEntryCount());
        const auto start = programme.GetMoveByNciNumber(static_cast<std::uint32_t>(Choose(1, total)));
        // Going to a move already uses steps of the controller, so the start is a test of its own
        // before the counted steps begin.
        simulation.SetCurrentMove(start);
        ASSERT_EQ(simulation.position.move, start.move);

        const int count = Choose(1, 6);
        const bool skips = Choose(0, 1) == 0;
        const bool isForward = Choose(0, 1) == 0;
        SCOPED_TRACE(letters + " from " + std::to_string(start.move->GetNciNr()) + (isForward ? " +" : " -") +
                     std::to_string(count) + (skips ? " skipping" : ""));
        Walker walker{programme, start};
        simulation.visits.clear();
        if (isForward)
        {
            walker.GoForward(count, skips);
            simulation.controller->GoNStepsForward(count, skips, true);
        }
        else
        {
            walker.GoBack(count, skips);
            simulation.controller->GoNStepsBack(count, skips);
        }
        ASSERT_EQ(simulation.GetNciNr(), walker.place.move->GetNciNr());
        ASSERT_EQ(simulation.position.operation, walker.place.operation);
        // At either end of the programme no step may be possible, and then there need not be a
        // visit.
        if (walker.place.move != start.move)
        {
            ASSERT_EQ(simulation.visits.back(), Visit{simulation.GetNciNr()}); // looked at
        }
    }
}

TEST_F(vxRovanSimulationControllerTest, LooksAtTheLastOfSeveralStepsOnly)
{
    simulation.Load(tests::LoadProgramme("mmmmmmm"));
    Use('m');
    simulation.controller->GoNStepsForward(3, true, true);
    // Of the moves on the way, only the one before the last is applied, and without a check, so
    // that the last step starts from the right place. Move 2 doesn't appear.
    EXPECT_EQ(simulation.TakeVisits(), (std::vector<Visit>{{3, 1, false}, {4}}));
    simulation.controller->GoNStepsForward(100, true, true); // fewer are left
    EXPECT_EQ(simulation.TakeVisits(), (std::vector<Visit>{{6, 1, false}, {7}}));
    // On the last move a further step applies nothing.
    simulation.controller->GoNStepsForward(1, true, true);
    EXPECT_TRUE(simulation.visits.empty());
}

TEST_F(vxRovanSimulationControllerTest, GoesFromOperationToOperation)
{
    simulation.Load(tests::LoadProgramme("mm|smm|mmm"));
    Use('m');
    EXPECT_TRUE(simulation.controller->GoToNextOperation(true));
    EXPECT_EQ(simulation.GetNciNr(), 4U); // after the sub-move
    EXPECT_TRUE(simulation.controller->GoToNextOperation(true));
    // Without a next operation the answer is false, but the position still goes to the last move.
    // In the same way, the refused step back below ends on move 1.
    EXPECT_FALSE(simulation.controller->GoToNextOperation(true));
    EXPECT_EQ(simulation.GetNciNr(), 8U);
    EXPECT_TRUE(simulation.controller->GoToPrevOperation());
    EXPECT_TRUE(simulation.controller->GoToPrevOperation());
    simulation.controller->GoNStepsForward(1, true, true);
    EXPECT_FALSE(simulation.controller->GoToPrevOperation());
    EXPECT_EQ(simulation.GetNciNr(), 1U);
}

TEST_F(vxRovanSimulationControllerTest, LooksForCollisionsOnTheWay)
{
    const auto programme = tests::LoadProgramme("mmmmm");
    // The moves after the first are 10, 0.5, 0.5 and 4 long.
    for (const auto& [nciNr, x] : {std::pair(2U, 11.0F), {3U, 11.5F}, {4U, 12.0F}, {5U, 16.0F}})
        programme->GetMoveByNciNumber(nciNr).move->SetAxisValue(0, x);
    simulation.Load(programme);
    simulation.checksMoves = true;
    simulation.parameters.SetMode(vxRovanCollisionDetectionParameters::Interpolated);
    simulation.parameters.SetInterpolatedCheckingParameters({2.5, 3});

    // With steps of 2.5, the 10 of move 2 give three parts and its end. The end of a move is
    // looked at too, and the distance counts anew from there, so the part of move 5 lies at 2.5 /
    // 4 = 0.625, whatever the short moves before it were.
    const std::vector<Visit> all = {{2, 0.25}, {2, 0.5}, {2, 0.75}, {2}, {3}, {4}, {5, 0.625}, {5}};
    Use('m');
    simulation.RunToEnd();
    EXPECT_EQ(simulation.TakeVisits(), all);

    // What the other modes show in between is only to be seen.
    Use('l');
    simulation.controller->Reset();
    // The first run has left the position on the last move. What the way back applies is thrown
    // away, as it isn't part of the second run.
    simulation.SetCurrentMove(programme->GetMoveByNciNumber(1));
    simulation.TakeVisits();
    simulation.RunToEnd();
    std::vector<Visit> seen = simulation.TakeVisits();
    // The mode has to have shown something in between, or the comparison below would say nothing
    // about unchecked visits.
    EXPECT_NE(std::erase_if(seen, [](const Visit& visit) { return !visit.isChecked; }), 0U);
    EXPECT_EQ(seen, all);
}

/// As other metrics do, when a handler asks for them at a collision.
TEST_F(vxRovanSimulationControllerTest, EndsAStepThatAHandlerHasFinished)
{
    simulation.Load(tests::LoadProgramme("mmm"));
    simulation.checksMoves = true;
    simulation.parameters.SetMode(vxRovanCollisionDetectionParameters::Interpolated);
    simulation.parameters.SetInterpolatedCheckingParameters({0.25, 3});
    Use('m');
    bool isFinished = false;
    listener.atNotification = [&]
    {
        // The flag is set before LongStep runs, whose own notifications would otherwise start it
        // again. The outer step then finds move 2 done and must not go on to 3.
        if (!std::exchange(isFinished, true))
            simulation.controller->LongStep({.nciNr = 2});
    };
    simulation.controller->GoNStepsForward(1, true, true);
    EXPECT_TRUE(isFinished);
    EXPECT_EQ(simulation.GetNciNr(), 2U);
}

TEST_F(vxRovanSimulationControllerTest, AnotherModeFinishesTheMove)
{
    simulation.Load(tests::LoadProgramme("mmm"));
    Use('l');
    // Move 2 ends at 1 and move 3 at 2, so 1.25 is a quarter of move 3.
    simulation.controller->SetCurrentMoveUsingLengthBasedModePosition(1.25);
    EXPECT_EQ(simulation.position.completion, 0.25);
    EXPECT_DOUBLE_EQ(simulation.controller->GetLengthPosition(), 1.25);
    simulation.visits.clear();
    Use('m');
    // The rest of move 3 is a single visit, and nothing before it is repeated.
    simulation.RunToEnd();
    EXPECT_EQ(simulation.visits, std::vector<Visit>{{3}});
}

TEST_F(vxRovanSimulationControllerTest, PausesAtStops)
{
    simulation.Load(tests::LoadProgramme("mm!m|m!"));
    Use('m');
    // At this speed a tick could take in the whole programme, and yet the run has to pause on move
    // 3.
    simulation.controller->SetSimulationSpeed(5);
    simulation.RunToEnd();
    EXPECT_EQ(simulation.GetNciNr(), 3U);
    EXPECT_EQ(simulation.status, vxRovanSimulationStatus::Paused);
    // The second run goes on from the stop. Move 6 carries one too, but as the last of the
    // programme it ends the run, so no second stop is told.
    simulation.RunToEnd();
    EXPECT_EQ(simulation.GetNciNr(), 6U);
    EXPECT_EQ(listener.stops, 1);
    EXPECT_EQ(listener.states, "2120");
}

TEST_F(vxRovanSimulationControllerTest, StepsOntoTheEndStopAPausedSimulation)
{
    for (const bool isInManualMode : {false, true}) // which knows no stop
    {
        simulation.Load(tests::LoadProgramme("mm"));
        Use('m');
        simulation.isInManualMode = isInManualMode;
        // Run and Pause without a tick leave the simulation paused on move 1, from where a single
        // step leads onto the last move.
        simulation.controller->Run();
        simulation.controller->Pause();
        simulation.controller->GoNStepsForward(1, true, true);
        EXPECT_EQ(simulation.status,
                  isInManualMode ? vxRovanSimulationStatus::Paused : vxRovanSimulationStatus::Stopped);
    }
    // The end is told in both rounds, even in manual mode, where the status stays Paused.
    EXPECT_EQ(listener.ends, 2);
}

TEST_F(vxRovanSimulationControllerTest, LateTicksDoNothing)
{
    simulation.Load(tests::LoadProgramme("mm"));
    Use('m');
    simulation.RunToEnd();
    // Stands for a tick that was already due when the run ended; it must not tell of the end
    // again.
    simulation.controller->Tick();
    EXPECT_EQ(listener.ends, 1);
}

TEST_F(vxRovanSimulationControllerTest, TellsOfErrorsAndGoesOn)
{
    struct Case
    {
        std::function<void()> raise;
        std::uint32_t code;
    };
    // Whatever is thrown, whether of a known type or not, reaches the handlers under the same
    // code. The 7 of the first is not passed on as the code.
    const Case cases[] = {
        {[] { throw misc::vxException(7, u"broken"); }, codes::SimulationFailed},
        {[] { throw std::bad_alloc(); }, codes::SimulationFailed},
        {[] { throw 5; }, codes::SimulationFailed},
    };
    for (const auto& [raise, code] : cases)
    {
        simulation.Load(tests::LoadProgramme("mmm"));
        Use('m');
        simulation.atMove = [&](const auto& move)
        {
            if (move.GetNciNr() == 2)
                raise();
        };
        listener.errors.clear();
        simulation.RunToEnd();
        // Move 2 fails once, and the run goes on to the end.
        EXPECT_EQ(listener.errors, std::vector{code});
        EXPECT_EQ(simulation.GetNciNr(), 3U);
        EXPECT_EQ(simulation.status, vxRovanSimulationStatus::Stopped);
    }

    // However small the steps are, a move fails a few times at most.
    for (const auto& [mode, speed] : {std::pair('l', short(-8)), std::pair('t', short(8))})
    {
        // atMove is still the one from the last case and throws on parts of move 2 as well as on
        // its end. After two failures the run leaves the move behind.
        simulation.Load(tests::LoadProgramme("mmm"));
        Use(mode);
        simulation.controller->SetSimulationSpeed(speed);
        listener.errors.clear();
        simulation.RunToEnd();
        EXPECT_EQ(listener.errors.size(), 2U) << mode;
        EXPECT_EQ(simulation.GetNciNr(), 3U) << mode;
        EXPECT_EQ(simulation.status, vxRovanSimulationStatus::Stopped) << mode;
    }

    // Where nothing leads on, the run ends.
    for (const char mode : {'m', 'l', 't'})
    {
        simulation.Load(tests::LoadProgramme("mmm"));
        Use(mode);
        // Goes back to the start before it throws, so that no tick gets any farther. start is
        // copied after Load, when the position belongs to the new programme.
        simulation.atMove = [this, start = simulation.position](const auto&)
        {
            simulation.position = start;
            throw misc::vxException(7, u"broken");
        };
        listener.errors.clear();
        // Without progress the run gives up after the second error and doesn't use up the limit of
        // RunToEnd.
        EXPECT_LT(simulation.RunToEnd(), 5) << mode;
        EXPECT_EQ(listener.errors.size(), 2U) << mode;
        EXPECT_EQ(simulation.status, vxRovanSimulationStatus::Stopped) << mode;
    }
    // Move 1 must not throw, because the jump below applies it.
    simulation.atMove = [](const auto& move)
    {
        if (move.GetNciNr() == 2)
            throw 5;
    };

    // The caller of a single step gets the error itself.
    simulation.SetCurrentMove(simulation.programme->GetMoveByNciNumber(1));
    // In a run the error is caught and told to the handlers; here it arrives as it was thrown,
    // still an int.
    EXPECT_THROW(simulation.controller->GoNStepsForward(1, true, true), int);
}

TEST_F(vxRovanSimulationControllerTest, HandlersMayDoAnything)
{
    const auto other = tests::LoadProgramme("mmsm|mm");
    for (int round = 0; round < 1500; ++round)
    {
        listener.atNotification = nullptr;
        simulation.Load(tests::LoadProgramme(MakeLetters()));
        Use("mlt"[Choose(0, 2)]);
        simulation.checksMoves = Choose(0, 1) == 0;
        simulation.parameters.SetMode(vxRovanCollisionDetectionParameters::Interpolated);
        simulation.parameters.SetInterpolatedCheckingParameters({0.4, 3});
        simulation.controller->SetSimulationSpeed(static_cast<short>(Choose(0, 8)));

        // So many notifications pass before the action. It may thus come during the run, in the
        // steps after it or not at all.
        int wait = Choose(0, 12);
        const int action = Choose(0, 7);
        SCOPED_TRACE("action " + std::to_string(action) + " after " + std::to_string(wait));
        const auto jump = [&]
        {
            const auto& programme = *simulation.programme;
            // After Unload there is no move to which it could jump.
            if (!programme.Empty())
                simulation.SetCurrentMove(programme.GetMoveByNciNumber(
                    static_cast<std::uint32_t>(Choose(1, static_cast<int>(programme.GetTotalMoveEntryCount())))));
        };
        const std::function<void()> actions[] = {
            [&] { simulation.controller->Pause(); },
            [&] { simulation.controller->Stop(true); },
            [&] { simulation.Unload(); },
            [&] { simulation.Load(tests::LoadProgramme("mmsm|mm")); },
            [&]
            {
                Use("mlt"[Choose(0, 2)]); // the one that calls goes
                simulation.controller->SetSimulationSpeed(3);
            },
            jump,
            [] { throw misc::vxException(3, u"handler"); },
            [&] { simulation.controller->GoNStepsForward(2, true, true); },
        };
        listener.atNotification = [&]
        {
            // wait is counted down before the action starts and is below 0 from then on, so
            // notifications that the action causes don't set it off again.
            if (wait-- == 0)
                actions[action]();
        };
        try
        {
            // A run still under way after 200 ticks is left as it is, and the steps below then
            // meet a running simulation.
            simulation.RunToEnd(200);
            simulation.controller->GoNStepsBack(Choose(1, 4), true);
            simulation.controller->GoNStepsForward(Choose(1, 4), true, true);
        }
        catch (const misc::vxException&)
        {
            // a handler's own
        }
        // The lambda refers to wait and actions, which end with this round, and the run below has
        // to go undisturbed.
        listener.atNotification = nullptr;
        // Whatever has cut a step short, the position must not keep pointing to the part it was
        // applying.
        ASSERT_EQ(simulation.position.partialMove, nullptr);

        // What comes next is not impaired.
        simulation.Load(tests::LoadProgramme("mmm|mm"));
        // Load has kept the controller, whichever mode the round ended with, and only reset it.
        simulation.controller->SetSimulationSpeed(HighSpeed);
        simulation.RunToEnd();
        ASSERT_EQ(simulation.GetNciNr(), 5U);
    }
}

TEST_F(vxRovanSimulationControllerTest, SpeedsChangeStepsOrPeriods)
{
    simulation.Load(tests::LoadProgramme(std::string(100, 'm')));
    struct Case
    {
        short speed;
        std::uint32_t period;
        std::uint32_t nciNr; ///< after one tick
    };
    // From 0 up, a tick takes 2^speed moves and the period is 0: speed 3 leads from move 1 to 1 +
    // 8 = 9. Below 0 a tick takes one move and the period grows. The highest speed must not
    // overflow and ends on the last move, 100.
    for (const auto& [speed, period, nciNr] :
         {Case{0, 0, 2}, {1, 0, 3}, {3, 0, 9}, {-1, 1, 2}, {-3, 4, 2}, {-10, 199, 2}, {32767, 0, 100}})
    {
        Use('m');
        // Stop(false) leaves the position where the tick took it, so each round has to go back
        // first.
        simulation.SetCurrentMove(simulation.programme->GetMoveByNciNumber(1));
        simulation.controller->SetSimulationSpeed(speed);
        simulation.controller->Run();
        simulation.controller->Tick();
        EXPECT_EQ(simulation.period, period) << speed;
        EXPECT_EQ(simulation.GetNciNr(), nciNr) << speed;
        simulation.controller->Stop(false);
    }
}

TEST_F(vxRovanSimulationControllerTest, NobodyWaitsForAPictureThatIsHeld)
{
    simulation.Load(tests::LoadProgramme("mmmm|mm"));
    simulation.isPictureHeld = true;
    for (const char mode : {'m', 't'})
    {
        Use(mode);
        simulation.SetCurrentMove(simulation.programme->GetMoveByNciNumber(1));
        // While the picture is held, one tick goes through the whole programme, whether the mode
        // counts moves or time.
        EXPECT_EQ(simulation.RunToEnd(), 1);
    }
}

TEST_F(vxRovanSimulationControllerTest, EvenStepsOnLongAndShortMoves)
{
    const auto programme = tests::LoadProgramme("mmmm");
    // The moves are 6, 1 and 1 long, which makes 8 for 4 entries and so a step of 2.
    for (const auto& [nciNr, x] : {std::pair(2U, 7.0F), {3U, 8.0F}, {4U, 9.0F}}) // on average 2 long
        programme->GetMoveByNciNumber(nciNr).move->SetAxisValue(0, x);
    simulation.Load(programme);
    Use('l');
    simulation.RunToEnd();
    // Steps of 2 cut the 6 of move 2 into thirds. The end of move 3 is visited at 7, though a full
    // step would reach 8, because ends of moves aren't passed over.
    EXPECT_EQ(simulation.visits, (std::vector<Visit>{{2, 2.0 / 6}, {2, 4.0 / 6}, {2}, {3}, {4}}));
}

TEST_F(vxRovanSimulationControllerTest, EvenStepsStartAnewAfterAJump)
{
    const auto programme = tests::LoadProgramme("mm");
    programme->GetMoveByNciNumber(2).move->SetAxisValue(0, 11); // on average 5 long
    simulation.Load(programme);
    Use('l');
    // One tick in a run of its own; the pause lets the test jump before the next.
    const auto tick = [&]
    {
        simulation.controller->Run();
        simulation.controller->Tick();
        simulation.controller->Pause();
    };
    tick();
    simulation.controller->SetCurrentMoveUsingLengthBasedModePosition(2);
    tick();
    // The step counts from where the jump led, 2 + 5. Going on from the 5 of the first tick would
    // give 10.
    EXPECT_DOUBLE_EQ(simulation.controller->GetLengthPosition(), 7);
    simulation.SetCurrentMove(programme->GetMoveByNciNumber(1));
    tick();
    // Back on move 1 the way is 0, so one step gives 5 again.
    EXPECT_DOUBLE_EQ(simulation.controller->GetLengthPosition(), 5);
}

TEST_F(vxRovanSimulationControllerTest, SlowsDownAtOnce)
{
    simulation.Load(tests::LoadProgramme("mm|" + std::string(50, 'm')));
    Use('l');
    simulation.controller->SetSimulationSpeed(5);
    simulation.controller->Run();
    simulation.controller->Tick();
    EXPECT_EQ(simulation.GetNciNr(), 2U); // the end of the operation, on the way to much farther
    // The first tick ended with the operation, short of where speed 5 was heading. The rest has to
    // be given up with the new speed, or the next ticks would still make up for it.
    simulation.controller->SetSimulationSpeed(0);
    for (int tick = 0; tick < 3; ++tick)
        simulation.controller->Tick();
    // A step is now about one move long, so three ticks stay near the beginning of the second
    // operation.
    EXPECT_LT(simulation.GetNciNr(), 6U);
}

/// Several moves may end at the same point.
TEST_F(vxRovanSimulationControllerTest, JumpsToTheNearestMoveAtAPoint)
{
    const auto programme = tests::LoadProgramme("mmmm");
    // The four moves now end at 0, 0, 4 and 4.
    for (const auto& [nciNr, x] : {std::pair(2U, 1.0F), {3U, 5.0F}, {4U, 5.0F}})
        programme->GetMoveByNciNumber(nciNr).move->SetAxisValue(0, x);
    simulation.Load(programme);
    Use('l');
    simulation.SetCurrentMove(programme->GetMoveByNciNumber(4));
    simulation.controller->SetCurrentMoveUsingLengthBasedModePosition(0);
    // Move 2 ends at 0 as well, but from move 4 the jump leads to the first.
    EXPECT_EQ(simulation.GetNciNr(), 1U);
    simulation.controller->SetCurrentMoveUsingLengthBasedModePosition(2);
    // The point 2 is halfway through move 3, which goes from 0 to 4.
    EXPECT_EQ(simulation.GetNciNr(), 3U);
    // No move lies before the start of the way, so the jump is refused.
    EXPECT_THAT([&] { simulation.controller->SetCurrentMoveUsingLengthBasedModePosition(-1); },
                tests::Raises<exceptions::vxRovanException>(codes::NoNeighbours));
}

TEST_F(vxRovanSimulationControllerTest, StopsAtTheFirstMoveOfTheNextRun)
{
    // Run and Pause come first, so that the steps end a run and don't merely move the position.
    // Reaching the last move then stops the simulation.
    const auto stepToEnd = [&]
    {
        simulation.Load(tests::LoadProgramme("!mm"));
        simulation.controller->Run();
        simulation.controller->Pause();
        simulation.controller->GoNStepsForward(2, true, true);
        ASSERT_EQ(simulation.status, vxRovanSimulationStatus::Stopped);
    };
    Use('m');
    stepToEnd();
    // The status is Stopped here, so the jump to move 1 doesn't set off its stop. The run that
    // follows pauses there at once, and only the one after it goes on to the end.
    simulation.SetCurrentMove(simulation.programme->GetMoveByNciNumber(1));
    simulation.RunToEnd();
    EXPECT_EQ(simulation.GetNciNr(), 1U);
    simulation.RunToEnd();
    EXPECT_EQ(simulation.GetNciNr(), 3U);

    stepToEnd();
    // Loading makes the simulation forget that a run has ended, and a first run isn't held up by
    // the stop on the move it starts from.
    simulation.Load(tests::LoadProgramme("!mm")); // has not run yet
    simulation.RunToEnd();
    EXPECT_EQ(simulation.GetNciNr(), 3U);
}

TEST_F(vxRovanSimulationControllerTest, PartsFollowTheirMove)
{
    simulation.Load(tests::LoadProgramme("mmmm"));
    Use('m');
    const auto apply = [&](std::uint32_t nciNr, double completion)
    { simulation.controller->ApplyPartialMove(GetMoveOnTheWay(simulation, nciNr, completion)); };
    // The second part goes on with the same move, so it is accepted while move 2 is unfinished.
    apply(2, 0.25);
    apply(2, 0.5);
    EXPECT_EQ(simulation.GetNciNr(), 2U);
    for (const std::uint32_t wrong : {3U, 4U}) // the second move isn't done
        EXPECT_THAT([&] { apply(wrong, 0.5); },
                    tests::Raises<exceptions::vxRovanException>(codes::MisplacedTemporaryMove));
}

/// Switches the automation on, with this value for the steps of the time-based mode.
struct ForcedStep
{
    explicit ForcedStep(const std::string& value)
    {
        const auto path = folder.Path() / "automation.ini";
        // The stream is a temporary and is closed at the end of this statement, so the file is
        // complete before its name is passed on.
        std::ofstream(path) << "[startup]\nTimeBasedModeForcedStep=" << value << "\n";
        vxRovanUtilsForAutomation::SetIniFileNameForAutomation(misc::vxFileName(path.string(), false).GetFullPath());
        vxRovanUtilsForAutomation::SetAutomationEnabled(true);
    }
    // The settings are static and would outlast the test, so they are put back here. The folder is
    // a member and goes only after this.
    ~ForcedStep()
    {
        vxRovanUtilsForAutomation::SetAutomationEnabled(false);
        vxRovanUtilsForAutomation::SetIniFileNameForAutomation({});
    }

    tests::TemporaryFolder folder;
};

/// Slow ones take no more than a third of a run, and one that came late delays no other.
TEST_F(vxRovanSimulationControllerTest, ShowsRunsThirtyTimesASecondAtMost)
{
    using namespace std::chrono_literals;
    struct Case
    {
        std::chrono::milliseconds drawing;
        std::vector<int> asked; ///< in milliseconds
    };
    // At 30 a second, pictures are due at 0, 33.3 and 66.7, and ticks 1 ms apart meet them at 34
    // and 67; counting from the late 34 would give 68. Drawing for 20 ms asks for 40 ms without,
    // so the next picture comes after 60, at 61, and the third another 61 later.
    for (const auto& [drawing, expected] : {Case{2ms, {0, 34, 67}}, Case{20ms, {0, 61, 122}}})
    {
        SCOPED_TRACE(testing::Message() << drawing.count() << " ms");
        simulation.Load(tests::LoadProgramme(std::string(400, 'm')));
        simulation.maxFrameRate = 30;
        // From here on, time passes only by what the test adds: 1 ms before a tick and the drawing
        // time in a picture.
        simulation.now.emplace(1h);
        Use('m');
        std::vector<StepMeasures::Clock::time_point> asked;
        simulation.atPicture = [&]
        {
            // Noted before the drawing time is added, so asked holds the beginnings of the
            // pictures.
            asked.push_back(*simulation.now);
            *simulation.now += drawing;
        };
        simulation.controller->Run();
        // One tick takes one move, so with fewer ticks than the 400 moves the run can't end before
        // the pictures have come.
        for (int tick = 0; tick < 390 && asked.size() < expected.size(); ++tick)
        {
            *simulation.now += 1ms;
            simulation.controller->Tick();
        }
        std::vector<int> times;
        for (const auto time : asked)
            times.push_back(static_cast<int>((time - asked.front()) / 1ms));
        EXPECT_EQ(times, expected);
    }
}

TEST_F(vxRovanSimulationControllerTest, TimeMayPassInForcedSteps)
{
    simulation.Load(tests::LoadProgramme("mmm"));
    {
        // Has to be in place before Use, because the mode looks at the value when it is made.
        const ForcedStep forced("0.5");
        Use('t');
        simulation.controller->SetSimulationSpeed(-1);
        simulation.controller->Run();
        simulation.controller->Tick();
        // The tick stands for 0.5, whatever time has really passed, and speed -1 divides this by
        // 1.37.
        EXPECT_DOUBLE_EQ(simulation.controller->GetTimePosition(), 0.5 / 1.37);
    }
    // The block above has ended the first ForcedStep, whose destructor would otherwise switch off
    // what this one switches on. "soon" is no number, so the mode can't be made.
    const ForcedStep broken("soon");
    EXPECT_THAT([&] { Use('t'); }, tests::Raises<misc::vxException>(2579));
}

} // namespace
