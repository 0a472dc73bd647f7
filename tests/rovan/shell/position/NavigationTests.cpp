/*
 * Moves a simulated machine through small programmes by steps, jumps, progress values, runs and
 * dragging, and checks where it stands and what the listener has heard. Most checks follow one
 * pattern: Take empties the listener, one action follows, and the next Take must give exactly the
 * notifications of that action. The later tests compare whole poses, because a place must look the
 * same whichever way led to it. Moves are counted from 1 through all operations.
 */
#include <rovan/shell/position/Navigation.h>

#include <rovan/errors/vxRovanException.h>

#include <post/vxPostException.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <tests/rovan/shell/Simulation.h>
#include <tests/support/Exceptions.h>

#include <limits>

namespace
{

using tests::Simulation;
using Kind = shell::Metrics::Kind;

/// One operation: X goes to 0, 10, 20, 30 and 40.
struct NavigationTest : testing::Test
{
    NavigationTest()
    {
        simulation.Place({"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {10, 0, 0}, {20, 0, 0}, {30, 0, 0}, {40, 0, 0}}}});
        // Placing the programme is heard as well, so this is thrown away and each test begins with
        // an empty listener.
        simulation.listener.Take();
    }

    [[nodiscard]] opCollection::MovePlace GetPlace(std::uint32_t nciNr) const
    {
        return simulation.shell.GetProgramme()->GetMoveByNciNumber(nciNr);
    }

    Simulation simulation{"mill3"};
};

TEST_F(NavigationTest, JumpsAreHeardOnceAndPoseTheMachine)
{
    // Counting begins at 1, so the fourth move is the one that ends at X 30.
    simulation.shell.GetWalk().SetCurrentMove(GetPlace(4));
    EXPECT_EQ(simulation.GetAxisValue(u"X"), 30);
    EXPECT_EQ(simulation.listener.Take(), "move");
    simulation.shell.GoToPrevMove();
    EXPECT_EQ(simulation.GetAxisValue(u"X"), 20);
    EXPECT_EQ(simulation.listener.Take(), "move");
    simulation.shell.GoToNextMove();
    EXPECT_EQ(simulation.GetNciNr(), 4U);
    EXPECT_EQ(simulation.listener.Take(), "move");

    simulation.shell.GetWalk().SetCurrentMove(GetPlace(2));
    simulation.listener.Take();
    // The step back to the very first move is heard as a plain move too, with no restart or
    // operation.
    simulation.shell.GoToPrevMove();
    EXPECT_EQ(simulation.GetNciNr(), 1U);
    EXPECT_EQ(simulation.listener.Take(), "move");

    EXPECT_TRUE(simulation.shell.IsNextMoveAvailable());
    simulation.shell.GoToNextOperation(); // to the end of the last one
    EXPECT_EQ(simulation.GetAxisValue(u"X"), 40);
    EXPECT_FALSE(simulation.shell.IsNextMoveAvailable());
    EXPECT_TRUE(simulation.shell.IsPrevMoveAvailable());
    EXPECT_FALSE(simulation.shell.IsPrevOpAvailable());
}

TEST_F(NavigationTest, ProgressGoesByTheMetrics)
{
    for (const Kind kind : {Kind::MoveBased, Kind::TimeBased, Kind::LengthBased})
    {
        simulation.shell.SetSimulationMetrics(kind);
        EXPECT_EQ(simulation.shell.GetView().IsShowSimulationModeDisplay(), kind == Kind::TimeBased);
        // By moves, 0.6 of five is the end of the third, at X 20. By time and by length it is 24
        // of 40, which lies within the fourth move.
        simulation.shell.SetCurrentMoveBySimulationProgression(0.6);
        const bool isMoveBased = kind == Kind::MoveBased;
        EXPECT_NEAR(simulation.GetAxisValue(u"X"), isMoveBased ? 20 : 24, 1e-5) << kind;
        EXPECT_NEAR(simulation.shell.GetSimulationProgression(), 0.6, 1e-9) << kind;
        // A value that is no number leads to the first move, and one above 1 is cut to the end.
        simulation.shell.SetCurrentMoveBySimulationProgression(std::numeric_limits<double>::quiet_NaN());
        EXPECT_EQ(simulation.GetNciNr(), 1U) << kind;
        simulation.shell.SetCurrentMoveBySimulationProgression(7);
        EXPECT_EQ(simulation.GetNciNr(), 5U) << kind;
    }
    // The first move starts where it ends and adds nothing, so four moves of 10 make up the
    // length.
    EXPECT_NEAR(simulation.shell.GetSimulationLength(), 40, 1e-9);
}

TEST_F(NavigationTest, ProgressLeadsBackToEachMove)
{
    tests::SampleJob job{"mill3", {u"X", u"Y", u"Z"}, {{}}};
    // X swings by about 190.4 each time, between values that a float can't hold exactly. The
    // lengths add up with rounding errors, and these must not push a progress value into the
    // neighbouring move.
    for (int number = 0; number < 50; ++number)
        job.operations[0].push_back({number % 2 == 0 ? 0.1F : -190.3F, static_cast<float>(number), 0});
    simulation.Place(job);
    for (const Kind kind : {Kind::MoveBased, Kind::TimeBased, Kind::LengthBased})
    {
        simulation.shell.SetSimulationMetrics(kind);
        for (std::uint32_t number = 1; number <= 50; ++number)
        {
            // The progress at the full end of a move is turned back into a place, which must be
            // that same move and not the beginning of the next.
            simulation.shell.SetCurrentMoveBySimulationProgression(
                simulation.shell.GetSimulationProgression(number, 1, kind));
            EXPECT_EQ(simulation.GetNciNr(), number) << kind;
        }
    }
}

TEST_F(NavigationTest, OtherMetricsFinishTheMoveAndGoOnRunning)
{
    simulation.shell.SetSimulationMetrics(Kind::LengthBased);
    // This stops at X 24, four tenths into the move from 20 to 30.
    simulation.shell.SetCurrentMoveBySimulationProgression(0.6);
    simulation.shell.RunSimulation(true);
    simulation.listener.Take();
    simulation.shell.SetSimulationMetrics(Kind::MoveBased);
    // A place within a move can't be kept when progress goes by whole moves, so the move is
    // finished first. The run is paused for the change and taken up again after it.
    EXPECT_EQ(simulation.GetAxisValue(u"X"), 30);
    EXPECT_EQ(simulation.listener.Take(), "paused, move, metrics, running");

    // A kind that doesn't exist is refused before anything is changed: the metrics stay, the run
    // goes on and nothing is heard.
    EXPECT_THROW(simulation.shell.SetSimulationMetrics(static_cast<Kind>(7)), exceptions::vxRovanException);
    EXPECT_EQ(simulation.shell.GetSimulationMetrics(), Kind::MoveBased);
    EXPECT_EQ(simulation.shell.GetSimulationStatus(), vxRovanSimulationStatus::Running);
    EXPECT_EQ(simulation.listener.Take(), "");
}

TEST_F(NavigationTest, RunsToTheEndInAllMetrics)
{
    for (const Kind kind : {Kind::MoveBased, Kind::TimeBased, Kind::LengthBased})
    {
        simulation.shell.SetSimulationMetrics(kind);
        simulation.shell.GetWalk().SetCurrentMove(GetPlace(1));
        simulation.shell.GetSimulationController()->SetSimulationSpeed(kind == Kind::TimeBased ? 15 : 0);
        simulation.Run(1'000'000);
        EXPECT_EQ(simulation.GetNciNr(), 5U) << kind;
        // Just the ending is compared, because the change of metrics and the jump to the first
        // move were made without a Take and may be heard before it.
        EXPECT_TRUE(simulation.listener.Take().ends_with("move, end, stopped")) << kind;
    }
}

TEST_F(NavigationTest, NobodyNoticesADetour)
{
    simulation.shell.SetSimulationMetrics(Kind::LengthBased);
    simulation.shell.SetCurrentMoveBySimulationProgression(0.6);
    simulation.shell.RunSimulation(true);
    simulation.listener.Take();
    // Both jumps would move the machine and be heard if they were made outside a detour.
    const auto walk = [&]
    {
        simulation.shell.GetWalk().SetCurrentMove(GetPlace(5));
        simulation.shell.GetWalk().SetCurrentMove(GetPlace(2));
    };
    simulation.shell.GetWalk().MakeDetour(walk);
    // A detour that throws must bring the machine back just the same, and let the exception
    // through with its own type.
    EXPECT_THROW(simulation.shell.GetWalk().MakeDetour(
                     [&]
                     {
                         walk();
                         throw 5;
                     }),
                 int);
    EXPECT_NEAR(simulation.GetAxisValue(u"X"), 24, 1e-5);
    // X 24 is four tenths of the way from 20 to 30, so the place within the move has been restored
    // and not just its number.
    EXPECT_NEAR(simulation.shell.GetModeStatus(), 0.4, 1e-9);
    EXPECT_EQ(simulation.GetNciNr(), 4U);
    EXPECT_EQ(simulation.shell.GetSimulationStatus(), vxRovanSimulationStatus::Running);
    EXPECT_EQ(simulation.listener.Take(), "");
}

TEST_F(NavigationTest, HostsFeedMovesOfTheirOwn)
{
    vxEnrichedPostedMove move(3);
    // Axes are counted from 0 here, so 1 is Y.
    move.SetAxisValue(1, 25);
    simulation.shell.ApplyMove(move);
    EXPECT_EQ(simulation.GetAxisValue(u"Y"), 25);
    EXPECT_EQ(simulation.listener.Take(), "move");
    // The machine was set up with three axes, so a move with four values is refused.
    EXPECT_THROW(simulation.shell.ApplyMove(vxEnrichedPostedMove(4)), exceptions::vxRovanException);
    simulation.shell.UnloadSimulation();
    // The same move was accepted above, but without a programme it is refused.
    EXPECT_THROW(simulation.shell.ApplyMove(move), misc::vxException);
}

TEST(Navigation, SimulatesNothingWithoutTheRightTools)
{
    const tests::SampleJob& job = tests::sampleJobs[0];
    Simulation simulation(job.machine);
    simulation.Load(job);
    // Operations are counted from 0 here, so this is the first move of the second operation, the
    // one that needs its tools set.
    const std::uint32_t first = simulation.shell.GetProgramme()->GetOperationAt(1)->moves.front().GetNciNr();
    // A host that throws on hearing about the tools makes the step into the second operation fail.
    simulation.listener.react = [&](const std::string& words)
    {
        if (words == "tools")
            throw misc::vxException(0, u"no tool");
    };
    simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(first - 1));
    EXPECT_THROW(simulation.shell.GoToNextMove(), misc::vxException);
    simulation.listener.react = nullptr;
    // The host no longer objects, but the tools were not set the first time. A plain step must go
    // on failing, or the operation would be simulated with the tools of the one before.
    EXPECT_THROW(simulation.shell.GoToNextMove(), misc::vxException);

    // A jump sets the operation up anew, and after it steps within the operation work again.
    simulation.shell.GetWalk().SetCurrentMove(
        simulation.shell.GetProgramme()->GetMoveByNciNumber(first + 1)); // tries again
    EXPECT_EQ(simulation.GetNciNr(), first + 1);
    simulation.shell.GoToPrevMove();
    EXPECT_EQ(simulation.GetNciNr(), first);
}

using Poses = std::map<misc::vxstring, cadcam::vxMatrix<float, 4, 4>>;

// Copies the transform of each object in the kinematics by name, so that a pose can be kept and
// compared after the machine has moved on.
Poses GetPoses(Simulation& simulation)
{
    Poses poses;
    for (const auto& [name, entry] : simulation.shell.GetKinematicsProcessor().GetObjectMap())
        poses[name] = entry.position->GetValue()->GetTransform();
    return poses;
}

// Runs its tests once for each of the sample jobs.
class Ways : public testing::TestWithParam<tests::SampleJob>
{
};

// The machine names become part of the test names, so they must be unique among the samples and
// consist of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Samples, Ways, testing::ValuesIn(tests::sampleJobs),
                         [](const auto& job) { return std::string(job.param.machine); });

/// Wherever it comes from, the machine stands at a move as it does when the programme runs.
TEST_P(Ways, LeadToTheSamePlace)
{
    Simulation simulation(GetParam().machine);
    simulation.Load(GetParam());
    const auto programme = simulation.shell.GetProgramme();
    const std::uint32_t count = programme->GetTotalMoveEntryCount();

    // The empty first entry lets the move number serve as the index, since counting begins at 1.
    // The pose after loading belongs to move 1.
    std::vector<Poses> expected = {{}, GetPoses(simulation)};
    for (std::uint32_t nciNr = 2; nciNr <= count; ++nciNr)
    {
        simulation.shell.GoToNextMove();
        ASSERT_EQ(simulation.GetNciNr(), nciNr);
        expected.push_back(GetPoses(simulation));
    }
    // Poses are compared without a tolerance: each way must end in the same calculation, not just
    // near the same place.
    const auto expectPose = [&](const char* way)
    { EXPECT_EQ(GetPoses(simulation), expected[simulation.GetNciNr()]) << way << " to " << simulation.GetNciNr(); };
    for (std::uint32_t nciNr = count; nciNr > 1; --nciNr)
    {
        simulation.shell.GoToPrevMove();
        ASSERT_EQ(simulation.GetNciNr(), nciNr - 1);
        expectPose("back");
    }
    // Tries each pair of moves, also a jump to the move where the machine already stands. A
    // programme of 5 moves gives 25 pairs.
    for (std::uint32_t from = 1; from <= count; ++from)
        for (std::uint32_t to = 1; to <= count; ++to)
        {
            simulation.shell.GetWalk().SetCurrentMove(programme->GetMoveByNciNumber(from));
            simulation.shell.GetWalk().SetCurrentMove(programme->GetMoveByNciNumber(to));
            ASSERT_EQ(simulation.GetNciNr(), to);
            expectPose("jump");
        }
    simulation.shell.RestartSimulation();
    ASSERT_EQ(simulation.GetNciNr(), 1U);
    expectPose("restart");
    // This is one step more than there are left: with 5 moves, 5 steps are asked for from move 1
    // and 4 can be made. The machine must stop at the last move.
    simulation.shell.GoNStepsFw(static_cast<std::int32_t>(count));
    ASSERT_EQ(simulation.GetNciNr(), count);
    expectPose("steps");
}

/// A sub spindle that only the second operation brings to the front stands in the way of the first one otherwise.
TEST(Navigation, LeavesAxesOfLaterOperationsWhereTheProgrammeBegan)
{
    Simulation simulation("millturn");
    // Z2 is moved before loading, so the programme begins with it at a place that no operation
    // mentions.
    simulation.shell.ApplyAxisValue(u"Z2", -20.3);
    auto operations = tests::MakeOperations({"millturn", {u"X", u"Z"}, {{{0, 300}, {0, 200}}}});
    operations.splice(operations.end(), tests::MakeOperations({"millturn", {u"X", u"Z2"}, {{{0, -100}, {0, -400}}}}));
    operations.back().SetNumber(20);
    simulation.Load(operations);
    // The value is read back because a float can't hold -20.3 exactly. The checks below can then
    // ask for equality.
    const double start = simulation.GetAxisValue(u"Z2");
    EXPECT_NEAR(start, -20.3, 1e-5);

    // Three ways from the second operation back into the first: a jump to move 2, two steps back
    // to move 2, and a restart to move 1. None of the moves there names Z2, so its place has to be
    // restored from what it was before the programme.
    const std::function<void()> waysBack[] = {
        [&] { simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(2)); },
        [&] { simulation.shell.GoNStepsBk(2); },
        [&] { simulation.shell.RestartSimulation(); },
    };
    for (const auto& goBack : waysBack)
    {
        // Three steps from move 1 lead to move 4, the second of the later operation, where Z2 is
        // at -400.
        simulation.shell.GoNStepsFw(3);
        ASSERT_EQ(simulation.GetAxisValue(u"Z2"), -400);
        goBack();
        EXPECT_EQ(simulation.GetAxisValue(u"Z2"), start);
        // Brings the next round to move 1 as well, since two of the ways end at move 2.
        simulation.shell.RestartSimulation();
    }

    // Measuring the way leads through the whole programme.
    simulation.shell.SetSimulationMetrics(Kind::LengthBased);
    EXPECT_EQ(simulation.GetAxisValue(u"Z2"), start);
}

/// The transform takes the place of what the axis does, in its own operation only.
TEST(Navigation, EndsTransformsOfAxesWithTheirOperation)
{
    for (const char* const machine : {"mill3", "trunnion5"}) // whose Z is carried by X and Y
    {
        SCOPED_TRACE(machine);
        Simulation simulation(machine);
        const tests::SampleJob job = {machine, {u"X", u"Y"}, {{{0, 0}, {10, 0}, {10, 5}}, {{10, 0}, {20, 0}}}};
        auto operations = tests::MakeOperations(job);
        // Lowers Z by 35 during the first operation, which has moves 1 to 3. Moves 4 and 5 belong
        // to the second one, which has no transform.
        operations.front().SetTransforms({{u"Z", cadcam::vxMatrix<double, 4, 4>::CreateTranslation({0, 0, -35})}});
        simulation.Load(operations);
        const auto getHeight = [&]
        { return simulation.shell.GetKinematicsProcessor().GetObjectTransform(u"tool").GetTranslation().z; };
        const float low = getHeight();
        // Leads to move 3, still within the first operation, so the height must not change.
        simulation.shell.GoNStepsFw(2);
        EXPECT_FLOAT_EQ(getHeight(), low);
        simulation.shell.GoNStepsFw(2);
        ASSERT_EQ(simulation.GetNciNr(), 5U);
        // In the second operation the transform no longer applies, and the tool is back up by 35.
        EXPECT_FLOAT_EQ(getHeight(), low + 35);
        // Going back into the first operation must apply the transform again.
        simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(2));
        EXPECT_FLOAT_EQ(getHeight(), low);
        // The detour goes from move 2 to move 4 and so leaves the first operation. Coming back
        // must restore the transform along with the axis values.
        simulation.shell.GetWalk().MakeDetour([&] { simulation.shell.GoNStepsFw(2); });
        EXPECT_FLOAT_EQ(getHeight(), low);
        simulation.shell.RestartSimulation();
        EXPECT_FLOAT_EQ(getHeight(), low);
    }
}

/// Hosts see whole moves only, here an arc of two pieces.
TEST(Navigation, HostsJumpOverLeadingSubMoves)
{
    Simulation simulation("mill3");
    const auto operations = tests::MakeOperations(tests::sampleJobs[0]);
    const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
    // Marks the first move of the last operation as a piece of an arc, and the move after it
    // completes the arc.
    arc->SetSubMove(true);
    operations.back().GetEnrichedPostedTP()->front().AddAttribute(arc);
    simulation.Load(operations);
    // The end of the list is no operation, so one step back from it gives the last.
    const auto last = --simulation.shell.GetOperations().GetOperationListEnd();
    simulation.listener.Take();
    simulation.shell.SetCurrentMoveFromIterators(last, last->GetComplexMoveListBegin());
    // The jump is asked for at move 4, a mere piece, and goes on to move 5 where the arc is
    // complete. Both are heard as moves.
    EXPECT_EQ(simulation.GetNciNr(), 5U);
    EXPECT_EQ(simulation.listener.Take(), "tools, operation, move, move");
}

/// However it leans, it keeps its direction on the part. No axis turns unless it has to, and where the machine can't
/// take the tool, it stays.
TEST(draggedtool, GoesWhereItIsPulled)
{
    using Point = cadcam::vxTPoint3d<float>;
    const struct
    {
        const char* machine;
        // These are set before the tool is dragged, and must be found there again within the turn
        // that is allowed.
        std::vector<std::pair<misc::vxstring, double>> angles;
        Point way{20, -10, 5};
        double turn = 0;                       ///< the largest that is taken
        std::vector<misc::vxstring> axes = {}; ///< of an operation, if there is one
    } cases[] = {{"mill3", {}},
                 {"trunnion5", {}},
                 {"trunnion5", {{u"A", -40}, {u"C", 70}}},
                 {"trunnion5", {{u"A", 0}, {u"C", 720}}, {320, 0, 0}, 21}, // X goes to 300
                 {"trunnion5", {{u"A", 0}, {u"C", 720}, {u"Z", 80}}, {320, 0, 0}, 21},
                 {"trunnion5", {{u"C", 720}}, {320, 0, 0}, 21, {u"X", u"Y", u"Z", u"C"}},
                 {"gantry5", {}},
                 {"gantry5", {{u"A", 30}, {u"C", 45}}},
                 {"millturn", {{u"C1", 20}}}};
    for (const auto& [machine, angles, way, turn, axes] : cases)
    {
        SCOPED_TRACE(testing::Message() << machine << ", " << angles.size() << " axes turned");
        Simulation simulation(machine);
        // Without an operation the drag may use what the machine has. With one it is held to the
        // axes listed, here without A.
        if (!axes.empty())
            simulation.Place({machine, axes, {{std::vector<float>(axes.size())}}});
        for (const auto& [name, angle] : angles)
            simulation.shell.ApplyAxisValue(name, angle);
        const auto& processor = simulation.shell.GetKinematicsProcessor();
        const auto place = processor.GetRelativeObjectTransform(u"tool", u"workpiece");
        // This must be taken before the drag: the goal is given in the space of the machine, and
        // the workpiece may move with its table on the way there.
        const auto toPart = processor.GetObjectTransform(u"workpiece").GetInverse();
        Point goal = simulation.shell.GetToolPosition() + way;
        // It holds the goal by reference, so the second call below uses the new value.
        const auto drag = [&] { simulation.shell.MoveToolTo(goal, simulation.shell.GetToolAxisDirection()); };
        simulation.listener.Take();
        EXPECT_NO_THROW(drag());
        EXPECT_EQ(simulation.listener.Take(), "move");
        // From here on the goal is a place on the part, to be compared with where the tool now
        // stands relative to the workpiece.
        goal.Transform(toPart);
        const auto moved = processor.GetRelativeObjectTransform(u"tool", u"workpiece");
        EXPECT_LT(GetLength(moved.GetTranslation() - goal), 2e-3); // places come as floats
        // Elements 2, 6 and 10 lie four apart in the matrix and are taken together as the axis of
        // the tool seen from the part.
        const auto getAxis = [](const auto& tool) { return Point{tool[2], tool[6], tool[10]}; };
        EXPECT_LT(GetLength(getAxis(moved) - getAxis(place)), 1e-5F);

        for (const auto& [name, angle] : angles)
            EXPECT_NEAR(simulation.GetAxisValue(name), angle, turn);

        // No machine here reaches that far. The refusal must come before anything is moved, so the
        // pose afterwards is compared for equality.
        goal = {0, 0, 1e5};
        EXPECT_THROW(drag(), post::vxPostException);
        EXPECT_EQ(processor.GetRelativeObjectTransform(u"tool", u"workpiece"), moved);
    }
}

} // namespace
