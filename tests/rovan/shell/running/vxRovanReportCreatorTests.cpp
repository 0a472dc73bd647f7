/*
 * Makes simulation reports and checks both their contents and that making them leaves no trace.
 * SimulateAllAndCreateReport runs the whole programme for itself and then puts back place, speed
 * and metrics, while the ordinary listener hears nothing of the run. With automation enabled, an
 * ordinary run writes the report instead, and moves that were jumped over or made without checks
 * must appear in it as warnings.
 */
#include <rovan/messages/vxRovanUtilsForAutomation.h>
#include <rovan/report/vxRovanSimulationReport.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <gtest/gtest.h>

#include <tests/rovan/shell/Simulation.h>

namespace
{

using tests::Simulation;

const tests::SampleJob& job = tests::sampleJobs[0];

/// What hears the simulation also while a report is made.
struct Verification
{
    // The listener is lent to the dispatcher and not handed over, so this object has to live as
    // long as reports are made with it.
    explicit Verification(Simulation& simulation)
    {
        simulation.shell.GetNotificationDispatcher().SetVerificationHandler(
            misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
    }

    tests::Listener listener;
};

TEST(ReportRun, IsHeardByNobodyElse)
{
    Simulation simulation(job.machine);
    simulation.Load(job);
    simulation.shell.SetSimulationMetrics(shell::Metrics::Kind::TimeBased);
    simulation.listener.Take();
    const std::size_t levels = simulation.shell.GetNotificationDispatcher().GetLevelCount();
    simulation.shell.SimulateAllAndCreateReport(nullptr);
    // There is no running, end or stopped in it: the run itself stays hidden from the ordinary
    // listener.
    EXPECT_EQ(simulation.listener.Take(), "tools, operation, move, move, metrics");
    // Whatever the run adds to the dispatcher must be taken off again, or later notifications
    // would go astray.
    EXPECT_EQ(simulation.shell.GetNotificationDispatcher().GetLevelCount(), levels);
    EXPECT_EQ(simulation.shell.GetSimulationMetrics(), shell::Metrics::Kind::TimeBased);
}

TEST(ReportRun, LeavesSpeedAndPlaceAsTheyWere)
{
    Simulation simulation(job.machine);
    simulation.Load(job);
    simulation.shell.SetSimulationMetrics(shell::Metrics::Kind::TimeBased);
    simulation.shell.SetSimulationSpeed(4);
    // A place within a move needs more than its number to be found again, and the end must not
    // turn into a beginning.
    for (const double place : {0.4, 1.0}) // within a move, and at the end
    {
        simulation.shell.SetCurrentMoveBySimulationProgression(place);
        const double x = simulation.GetAxisValue(u"X");
        simulation.shell.SimulateAllAndCreateReport(nullptr);
        EXPECT_DOUBLE_EQ(simulation.shell.GetSimulationProgression(), place);
        EXPECT_EQ(simulation.GetAxisValue(u"X"), x);
        EXPECT_EQ(simulation.shell.GetSimulationController()->GetSimulationSpeed(), 4);
    }
}

TEST(ReportRun, GoesOnAfterAStop)
{
    Simulation simulation(job.machine);
    auto operations = tests::MakeOperations(job);
    // The programme asks for a stop in its first operation.
    operations.front().SetStopPositions({2});
    simulation.Load(operations);
    Verification verification(simulation);
    const auto report = simulation.shell.SimulateAllAndCreateReport(nullptr);
    EXPECT_NE(verification.listener.Take().find("stop, "), std::string::npos);
    // The stop is told, but nobody is there to continue, so the report run goes on by itself
    // through all five moves.
    EXPECT_EQ(report->GetNumberOfSimulatedMoves(), 5U);

    simulation.Run();
    // The same stop does hold up an ordinary run.
    EXPECT_EQ(simulation.shell.GetSimulationStatus(), vxRovanSimulationStatus::Paused);
}

TEST(ReportRun, GoesOnAfterAStepThatFailsButNotForEver)
{
    const struct
    {
        const char* failure;
        // Tells whether the run gets through the programme in spite of the failure.
        bool isWhole;
    } cases[] = {{"operation", true}, {"end", false}};
    for (const auto& [failure, isWhole] : cases)
    {
        Simulation simulation(job.machine);
        simulation.Load(job);
        Verification verification(simulation);
        verification.listener.react = [&, failure](const std::string& words)
        {
            // Throws just while the simulation is running, so that finding the way back after the
            // run is not disturbed.
            if (words == failure && simulation.shell.GetSimulationStatus() == vxRovanSimulationStatus::Running)
                throw misc::vxException(7, u"broken");
        };
        const auto report = simulation.shell.SimulateAllAndCreateReport(nullptr);
        // A failure at the operation is passed once and the run goes on. One at the end would come
        // back with each new try, so the run is given up and no running time is written.
        EXPECT_EQ(report->GetRunningTime() > 0, isWhole) << failure;
        // The first warning holds the failure itself. When the run goes on, a second one tells of
        // the move that was spoilt by it.
        ASSERT_EQ(report->GetWarningsList().size(), isWhole ? 2U : 1U)
            << failure << ", and the move that it has spoilt";
        EXPECT_NE(report->GetWarningsList().front().message.find(u"broken"), misc::vxstring::npos);
        EXPECT_EQ(simulation.shell.GetSimulationStatus(), vxRovanSimulationStatus::Stopped);
    }
}

TEST(ReportRun, TellsDiametersInItsOwnUnits)
{
    const auto tool = misc::MakeAutoPointer<cadcam::vxEndMill>(); // 10 mm wide
    tool->SetUnits(measures::vxUnitsFactory::Inch);
    auto operations = tests::MakeOperations(job);
    operations.front().SetTools({cadcam::vxEnrichedTool(tool, u"tool", 1)});
    Simulation simulation(job.machine);
    simulation.Load(operations);
    // The tool is 10 mm wide but keeps its sizes in inches. Taken over as it is, the diameter
    // would be 10 / 25.4, about 0.39.
    EXPECT_NEAR(simulation.shell.SimulateAllAndCreateReport(nullptr)->GetTools().at(1).diameter, 10, 1e-5);
}

TEST(ReportRun, CountsTheTimeOfAnArcOnce)
{
    Simulation simulation(job.machine);
    const auto operations = tests::MakeOperations(job);
    // Makes all moves of the first operation pieces of one arc, and the last of them completes it.
    // Each piece carries the time of the whole arc, 2 seconds.
    for (vxEnrichedPostedMove& move : *operations.front().GetEnrichedPostedTP())
    {
        const auto arc = misc::MakeAutoPointer<vxArcAttribute>();
        arc->SetSubMove(&move != &operations.front().GetEnrichedPostedTP()->back());
        arc->SetTotalTime(2);
        move.AddAttribute(arc);
    }
    simulation.Load(operations);
    const auto report = simulation.shell.SimulateAllAndCreateReport(nullptr);
    // The arc counts 2 seconds and the second operation 1. Adding up the time of each of the three
    // pieces would give 7 instead of 3.
    EXPECT_EQ(report->GetOverallCuttingTime(), u"0h:00m:03,0s");
    EXPECT_EQ(report->GetOverallWorkingTime(), u"0h:00m:03,0s");
    // The second operation begins when the arc is over.
    EXPECT_EQ(report->GetOperations().at(2).startTime, 2);
}

TEST(ReportRun, FollowsTheFirstRunThatAnotherProgramDrives)
{
    Simulation simulation(job.machine);
    simulation.Load(job);
    // Moves on before automation is enabled, so the run doesn't begin at the start of the
    // programme.
    simulation.shell.GetSimulationController()->GoNStepsForward(2, false, true);
    vxRovanUtilsForAutomation::SetAutomationEnabled(true);
    // The setting is shared by the whole test program. The scope takes it back also when an ASSERT
    // leaves the test early.
    const shell::Scope end([](bool) { vxRovanUtilsForAutomation::SetAutomationEnabled(false); });
    simulation.listener.Take();
    simulation.Run();
    // The run goes back to the beginning by itself, because the report is to cover all moves and
    // not just those after the third.
    EXPECT_NE(simulation.listener.Take().find("restarted"), std::string::npos);
    const auto report = simulation.shell.GetLastSimulationReport();
    ASSERT_NE(report, nullptr);
    EXPECT_GT(report->GetRunningTime(), 0);
    EXPECT_EQ(report->GetNumberOfSimulatedMoves(), 5U);

    simulation.shell.RestartSimulation();
    simulation.Run();
    // Just the first run is followed. The second one neither makes a new report nor adds its moves
    // to the old one.
    EXPECT_EQ(simulation.shell.GetLastSimulationReport(), report);
    EXPECT_EQ(report->GetNumberOfSimulatedMoves(), 5U);
    EXPECT_TRUE(report->GetWarningsList().empty());
}

/// Nobody may take them for clean, also when the host goes back to them later.
TEST(ReportRun, TellsOfMovesThatTheHostJumpsOver)
{
    Simulation simulation(job.machine);
    simulation.Load(job);
    vxRovanUtilsForAutomation::SetAutomationEnabled(true);
    const shell::Scope end([](bool) { vxRovanUtilsForAutomation::SetAutomationEnabled(false); });
    simulation.shell.RunSimulation(false);
    // Jumping from move 1 to move 4 passes over 2 and 3 while the run is being followed.
    simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(4));
    simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(1));
    simulation.Run();
    const auto& warnings = simulation.shell.GetLastSimulationReport()->GetWarningsList();
    // The run that comes afterwards does make moves 2 and 3, but the warning about them has to
    // stay.
    ASSERT_EQ(warnings.size(), 1U);
    EXPECT_NE(warnings[0].message.ToAscii().find(": 2 to 3"), std::string::npos) << warnings[0].message.ToAscii();
}

/// The report still says that there were checks.
TEST(ReportRun, TellsOfMovesThatTheHostMakesWithoutChecks)
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    Simulation simulation(job.machine, params);
    simulation.Load(job);
    vxRovanUtilsForAutomation::SetAutomationEnabled(true);
    const shell::Scope end([](bool) { vxRovanUtilsForAutomation::SetAutomationEnabled(false); });
    // Switches the checks off on hearing move 3 and on again with move 4, as a host might do
    // during a run.
    simulation.listener.react = [&](const std::string& words)
    {
        if (words == "move" && simulation.GetNciNr() >= 3)
            simulation.shell.GetCollisionControl().SetCollisionControlEnabled(simulation.GetNciNr() != 3);
    };
    simulation.Run();
    const auto report = simulation.shell.GetLastSimulationReport();
    // The checks were on at the start and are on at the end, so this alone would hide the gap. The
    // warning names the moves that it touches, 3 to 4.
    EXPECT_TRUE(report->IsCollCheckingEnabled());
    ASSERT_EQ(report->GetWarningsList().size(), 1U);
    const std::string text = report->GetWarningsList()[0].message.ToAscii();
    EXPECT_NE(text.find(": 3 to 4"), std::string::npos) << text;
}

} // namespace
