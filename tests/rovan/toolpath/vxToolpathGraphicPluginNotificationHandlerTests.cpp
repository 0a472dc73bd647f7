/*
 * Checks that toolpath graphics show the collisions found by the simulation and the operation it
 * stands in. A host with collision control switched on loads a job and is driven through its
 * facade. The manager then hands out its graphic, whose marks are compared, as letters or as sets
 * of move numbers, with fixed expectations or with what a registered handler heard. Marks belong
 * to lines, which lead to the ends of moves, so the first point of an operation has none.
 */
#include <rovan/toolpath/vxToolpathBaseManager.h>

#include <samples/handover/HandOver.h>

#include <gtest/gtest.h>

#include <tests/rovan/host/Host.h>

#include <random>
#include <set>

namespace
{

using tests::Host;
using Graphic = tpgraphic::vxToolpathBaseManager::Graphic;
using Scheme = tpgraphic::vxToolpathColorScheme;

/// The second move of each operation takes the spindle into the part.
const tests::SampleJob crash = {
    "mill3",
    {u"X", u"Y", u"Z"},
    {{{0, 0, 0}, {0, 0, -340}, {0, 0, 0}, {50, 0, 0}}, {{100, 0, 0}, {0, 0, -340}, {0, 0, 0}}}};

/// A letter for each line, at the point where it begins, and a blank after each operation.
std::string WriteMarks(const rovan::vxToolPathGraphic<float>& graphic)
{
    std::string letters;
    for (const auto& operation : *graphic.GetOperationsVectorPtr())
    {
        // Four points make three lines, so the first operation of the crash job gets three
        // letters. Adding 1 on the left, not taking it from the size, keeps an operation without
        // points from wrapping round. The interference type is the index into the letters, which
        // therefore depend on the order of its values.
        for (std::size_t point = 0; point + 1 < operation.GetPointsPtr()->size(); ++point)
            letters += "?--CFP"[static_cast<int>(operation.GetObjectInterferenceType(point))];
        letters += " ";
    }
    return letters;
}

/// A host that has shown no toolpath yet.
struct FollowedToolpaths : testing::Test
{
    static vxRovanStartUpParams MakeParams()
    {
        vxRovanStartUpParams params;
        params.SetCollControlEnabled(true);
        return params;
    }

    Graphic GetGraphic() const
    {
        // Has to come first, so that there is a graphic when the first entry of the map is taken.
        host.facade.GetToolpathManager()->EnsureToolpathGraphic();
        return host.facade.GetToolpathManager()->GetGraphicsByAssociation().begin()->second;
    }

    // The qualified name reaches the free function, which this member would hide.
    std::string WriteMarks() const { return ::WriteMarks(*GetGraphic()); }

    Host host{"mill3", MakeParams()};
};

TEST_F(FollowedToolpaths, KnowWhatWasFoundBeforeTheyWereShown)
{
    host.Load(crash);
    static_cast<void>(host.facade.SimulateAllAndCreateReport(nullptr)); // handlers of hosts hear nothing of it
    EXPECT_EQ(WriteMarks(), "CFF CF ");
    // The marks of the next graphic have to come from what the simulation still knows.
    host.facade.GetToolpathManager()->InvalidateToolpathGraphics();
    EXPECT_EQ(WriteMarks(), "CFF CF ");

    host.facade.RestartSimulation();
    EXPECT_EQ(WriteMarks(), "--- -- ");
    host.facade.GoToNextMove();
    EXPECT_EQ(WriteMarks(), "C-- -- ");
    // Skips the two remaining lines of the first operation, which keep their dashes.
    host.facade.GoToNextOperation();
    host.facade.GoToNextMove();
    EXPECT_EQ(WriteMarks(), "C-- C- ");

    host.Load(crash);
    EXPECT_EQ(WriteMarks(), "--- -- ");
}

/// Writes down the moves in which something touches.
struct ContactListener final : vxRovanPluginNotificationHandler
{
    void OnCollisionEvent(const vxRovCollisionEvent&, OperationIterator, MoveIterator move, const double&) override
    {
        moves.insert(move->GetNciNr());
    }
    std::set<std::uint32_t> moves;
};

/// With a stock that is cut, too, whose contacts are found later than others.
TEST_F(FollowedToolpaths, HaveTheContactsThatHandlersHearOf)
{
    // A fixed seed gives the same job on each run of one build.
    std::mt19937 random(11);
    const auto choose = [&](float from, float to) { return std::uniform_real_distribution(from, to)(random); };
    tests::SampleJob job{"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}}, {{0, 0, 0}}}};
    // Makes six moves per operation, whose Z may reach a little below the -340 at which the crash
    // job collides.
    for (auto& moves : job.operations)
        for (int move = 0; move < 5; ++move)
            moves.push_back({choose(-60, 60), choose(-60, 60), choose(-345, -270)});
    const auto contacts = misc::MakeAutoPointer<ContactListener>();
    ContactListener& listener = *contacts;
    host.facade.RegisterNotificationHandler(contacts);
    host.facade.EnableVerification(true);
    host.Load(job);
    using Metrics = rovan::SimulationMetrics;
    for (const auto metrics : {Metrics::MoveBased, Metrics::TimeBased, Metrics::LengthBased})
    {
        SCOPED_TRACE(metrics);
        host.facade.SetSimulationMetrics(metrics);
        host.facade.RestartSimulation();
        listener.moves.clear();
        host.facade.SetSimulationSpeed(20);
        host.facade.RunSimulation(false);
        ASSERT_TRUE(host.HandleMessages());
        std::set<std::uint32_t> marked;
        std::uint32_t number = 0;
        for (const auto& operation : *GetGraphic()->GetOperationsVectorPtr())
            for (std::size_t move = 0; move < operation.GetPointsPtr()->size(); ++move)
                if (++number;
                    move > 0 && operation.GetObjectInterferenceType(move - 1) ==
                                    rovan::vxToolpathGraphicOpKeeper<float>::ObjectInterferenceType::Collision)
                    marked.insert(number);
        EXPECT_EQ(marked, listener.moves);
        // Wants 3 to 9 of the 10 lines marked, so that the comparison doesn't pass with hardly any
        // contacts or with contacts everywhere.
        EXPECT_GT(marked.size(), 2U);
        EXPECT_LT(marked.size(), 10U);
    }
}

TEST_F(FollowedToolpaths, ShowTheCurrentOperation)
{
    host.Load(crash);
    auto& manager = *host.facade.GetToolpathManager();
    manager.GetIniParams().SetDrawMode(Scheme::OperationHighlight);
    manager.RefreshColoring();
    const auto isHighlighted = [&](std::size_t operation)
    {
        return GetGraphic()->GetOperationByIndex(operation).GetColor(1) ==
               manager.GetIniParams().GetCurrentOperationHighlightColor();
    };
    EXPECT_TRUE(isHighlighted(0));
    EXPECT_FALSE(isHighlighted(1));
    host.facade.GoToNextOperation();
    EXPECT_FALSE(isHighlighted(0));
    EXPECT_TRUE(isHighlighted(1));
}

/// Whatever hosts do with toolpaths.
TEST_F(FollowedToolpaths, KeepNobodyFromHearingOfContacts)
{
    host.Load(crash);
    auto& manager = *host.facade.GetToolpathManager();
    manager.GetIniParams().SetDrawMode(Scheme::OperationHighlight);
    manager.RefreshColoring();
    GetGraphic()->Init();
    // Drops what was heard until now, so that the collision found below belongs to the next move.
    host.listener.Take();
    host.facade.GoToNextMove();
    EXPECT_NE(host.listener.Take().find("collision"), std::string::npos);
    host.facade.GoToNextOperation();
    EXPECT_NE(host.listener.Take().find("operation"), std::string::npos);
}

/// The turret goes on with the second part meanwhile.
TEST(FollowedToolpathsOfTwoChannels, ShowWhichToolCollides)
{
    Host host("millturn", FollowedToolpaths::MakeParams());
    const vxRovanOperationsProgramme programme = handover::MakeProgramme();
    // The programme is const, but its moves are reached through a pointer and can still be
    // changed, here before the host loads them.
    for (vxEnrichedPostedMove& move : *programme.GetOperations().back().GetEnrichedPostedTP())
        if (move.GetAxisValue(0) == 15 && move.GetAxisValue(2) == 209)
            move.SetAxisValue(0, -80); // the other tool runs into its chuck
    host.facade.LoadOperationsProgramme(programme, nullptr);
    static_cast<void>(host.facade.SimulateAllAndCreateReport(nullptr));
    auto& manager = *host.facade.GetToolpathManager();
    manager.EnsureToolpathGraphic();
    std::vector<std::string> marks;
    for (const auto& [job, graphic] : manager.GetGraphicsByAssociation())
        marks.push_back(job.toolName.ToAscii() + " on " + job.objectName.ToAscii() + ": " + WriteMarks(*graphic));
    // A blank closes each operation, even one in which a tool has no line on the part: back_tool
    // begins with two of these. Its third line has the only C in the job.
    EXPECT_EQ(marks,
              (std::vector<std::string>{"back_tool on first_workpiece:   FFCFFFFFFF ",
                                        "tool on first_workpiece: FFFFFFFFFFF FF  ",
                                        "tool on second_workpiece:   FFFFFFFFFF "}));
}

} // namespace
