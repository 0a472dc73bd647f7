/*
 * Checks how contacts of the tool are marked on the moves of toolpaths. A Marker registered with
 * the shell turns collisions, changes of position and restarts into marks, and its Write puts them
 * into letters to compare. The programme has to be loaded before Follow, because the marks are
 * laid out for its operations, and Follow has to come before the run, because the marks go to the
 * toolpaths it makes. Other tests call MarkContact or ContactMarks directly, without a run, and
 * the last one compares ContactMarks with a plain vector through random steps.
 */
#include <rovan/toolpath/markmoves.h>

#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/toolpath/moveplaces.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <tests/rovan/control/SmallSimulation.h>
#include <tests/rovan/shell/Simulation.h>

#include <gtest/gtest.h>

#include <numeric>
#include <random>

namespace
{

using tests::SampleJob;
using tests::Simulation;
using tpgraphic::ContactMarks;
using tpgraphic::JobToolpath;
using Metrics = rovan::SimulationMetrics::vxSimulationMetrics;

/// Marks as toolpaths are marked that are drawn.
class Marker final : public vxRovanPluginNotificationHandler
{
public:
    explicit Marker(vxRovanShell& shell) : m_shell(shell)
    {
        m_shell.GetNotificationDispatcher().AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(this));
    }

    // The contact is offered to the whole list of toolpaths. MarkContact decides which moves it
    // concerns by the objects touched, the fraction and the metrics, as the tests below show.
    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator, MoveIterator move,
                          const double& fraction) override
    {
        MarkContact(toolpaths, m_shell, event, move.GetPosition(), fraction, ContactMarks::Mark::Collision);
    }
    // A move that was checked without a contact becomes free here, 'F' in Write. Without collision
    // control it stays '-', see AreMissingWhereNobodyLooks.
    void OnChangedToolPathPosition() override { MarkCheckedMove(toolpaths, m_shell); }
    void OnRestart() override { ClearMarks(toolpaths); }

    /// @param operations that each of the tools works in
    void Follow(const std::vector<std::vector<std::size_t>>& operations)
    {
        // Starts anew, so a toolpath has the index of its list: after Follow({{0, 1}, {1}}),
        // Write(0) tells about both operations and Write(1) about the second alone.
        toolpaths.clear();
        // The job is that of the operation where the shell stands, so a programme must be loaded.
        // The toolpaths share it and differ just in their operations.
        const auto job = vxRovanToolAssociation::GetToolJob(
            *m_shell.GetPosition().operation, *m_shell.GetProgramme(), m_shell.GetMachineDefinition());
        for (const auto& list : operations)
        {
            JobToolpath& toolpath = toolpaths.emplace_back();
            toolpath.job = job;
            toolpath.operations = list;
            toolpath.marks = ContactMarks(*m_shell.GetProgramme(), list);
        }
    }

    /// A letter for each move, and a blank between operations: '-' for unchecked.
    [[nodiscard]] std::string Write(std::size_t toolpath = 0) const
    {
        std::string letters;
        for (const auto& operation : m_shell.GetProgramme()->GetOperations())
        {
            letters += operation->index == 0 ? "" : " ";
            // The number of a mark is the index of its letter: 1 and 2 both give '-', 3 to 5 give
            // 'C' for a collision, 'F' for free and 'P' for proximity. The string has to follow
            // the enumeration when that changes.
            for (std::size_t point = 0; point < operation->moves.size(); ++point)
                letters += "?--CFP"[static_cast<int>(toolpaths[toolpath].marks.Get({operation->index, point}))];
        }
        return letters;
    }

    std::vector<JobToolpath> toolpaths;

private:
    vxRovanShell& m_shell;
};

vxRovanStartUpParams WithChecks()
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    return params;
}

/// The second move of each operation takes the spindle into the part.
const SampleJob crash = {"mill3",
                         {u"X", u"Y", u"Z"},
                         {{{0, 0, 0}, {0, 0, -340}, {0, 0, 0}, {50, 0, 0}}, {{100, 0, 0}, {0, 0, -340}, {0, 0, 0}}}};

// The parameter decides whether progress is measured by moves, time or length. The marks must not
// depend on it.
class MarksBy : public testing::TestWithParam<Metrics>
{
};

INSTANTIATE_TEST_SUITE_P(Metrics, MarksBy,
                         testing::Values(Metrics::MoveBased, Metrics::TimeBased, Metrics::LengthBased));

TEST_P(MarksBy, AreWhereTheMachineCollides)
{
    Simulation simulation("mill3", WithChecks());
    Marker marker(simulation.shell);
    simulation.Load(crash);
    marker.Follow({{0, 1}, {1}});
    simulation.shell.SetSimulationMetrics(GetParam());
    EXPECT_EQ(marker.Write(), "---- ---");

    // Only the move at which the jump ends is checked, which is the last one of the second
    // operation.
    simulation.shell.SetCurrentMoveBySimulationProgression(1);
    EXPECT_EQ(marker.Write(), "---- --F"); // nobody looks at what is jumped over
    simulation.shell.RestartSimulation();
    EXPECT_EQ(marker.Write(), "---- ---");

    simulation.shell.SetSimulationSpeed(8);
    simulation.Run();
    // The first point of each operation stays '-', as no line leads to it. The second move
    // collides at Z -340, and the moves after it are free.
    EXPECT_EQ(marker.Write(), "-CFF -CF");
    // This toolpath has operation 1 alone, so the collision in operation 0 leaves no mark in it.
    EXPECT_EQ(marker.Write(1), "---- -CF");

    // A later look without a contact doesn't turn a collision into a free move, whichever place
    // 0.6 means in the metrics.
    simulation.shell.SetCurrentMoveBySimulationProgression(0.6); // which is clean when nothing is in the way there
    EXPECT_EQ(marker.Write(), "-CFF -CF");
}

TEST(Marks, AreMissingWhereNobodyLooks)
{
    Simulation simulation("mill3");
    Marker marker(simulation.shell);
    simulation.Load(crash);
    marker.Follow({{0, 1}});
    simulation.Run();
    EXPECT_EQ(marker.Write(), "---- ---");
}

/// A stock is cut when an arc is done, so the contact may have been anywhere on it.
TEST(Marks, HoldForWholeArcsOfStocks)
{
    const SampleJob job = {"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {4, 0, 0}}}};
    // Each case after the first changes one thing: the fraction, the metrics or the object
    // touched. Only the first one spreads the mark over the arc.
    const struct
    {
        const char* name;
        const char16_t* touched;
        double fraction;
        Metrics metrics;
        const char* marks;
    } cases[] = {
        {"all of it", u"stock", 1, Metrics::MoveBased, "--CCC"},
        {"known to be here", u"stock", 0.5, Metrics::MoveBased, "----C"},
        {"by length", u"stock", 1, Metrics::LengthBased, "----C"},
        {"no stock", u"workpiece", 1, Metrics::MoveBased, "----C"},
        {"another part of the machine", u"saddle", 1, Metrics::MoveBased, "----C"},
    };
    for (const auto& [name, touched, fraction, metrics, expected] : cases)
    {
        SCOPED_TRACE(name);
        Simulation simulation("mill3");
        Marker marker(simulation.shell);
        simulation.Load(job);
        marker.Follow({{0}});
        simulation.shell.SetSimulationMetrics(metrics);
        // Moves 2 and 3 become pieces of the arc that ends with move 4. A contact at move 4 may
        // thus go to 2 and 3 as well, but not to move 1, which gives "--CCC".
        const opCollection::CoreMoves& moves = simulation.shell.GetProgramme()->GetOperationAt(0)->moves;
        moves[2].SetSubMove(true);
        moves[3].SetSubMove(true);
        moves[4].AddAttribute(misc::MakeAutoPointer<vxArcAttribute>());
        // Handed over directly, so that no run is needed and the fraction can be chosen.
        MarkContact(marker.toolpaths,
                    simulation.shell,
                    vxRovCollisionEvent(u"tool", touched, 0, 0),
                    moves.GetPosition(4),
                    fraction,
                    ContactMarks::Mark::Collision);
        EXPECT_EQ(marker.Write(), expected);
    }
}

TEST(Marks, AreLeftOutForWhatHasNothingToDoWithTheTool)
{
    Simulation simulation("mill3");
    Marker marker(simulation.shell);
    simulation.Load(crash);
    marker.Follow({{0, 1}});
    const auto touch = [&](const char16_t* first, const char16_t* second, std::size_t move)
    {
        MarkContact(marker.toolpaths,
                    simulation.shell,
                    vxRovProximityEvent(first, second, 1),
                    simulation.shell.GetProgramme()->GetOperationAt(0)->moves.GetPosition(move),
                    1,
                    ContactMarks::Mark::Proximity);
    };
    touch(u"bed", u"saddle", 1);
    touch(u"table", u"bed", 2);   // on which the part is
    touch(u"bed", u"spindle", 3); // which holds the tool
    // One object that carries the part or the tool is enough. The bed is in all three pairs, and
    // just its pair with the saddle leaves no mark.
    EXPECT_EQ(marker.Write(), "--PP ---");
}

/// Toolpaths may be worked out late, and again.
TEST(Marks, ShowInEachGraphic)
{
    using Graphic = ContactMarks::Graphic;
    using enum ContactMarks::Mark;
    Simulation simulation("mill3");
    simulation.Load(crash);
    const auto makeGraphic = [&]
    {
        auto graphic = misc::MakeAutoPointer<Graphic>(measures::vxUnitsFactory::Metric);
        for (const auto& operation : simulation.shell.GetProgramme()->GetOperations())
        {
            Graphic::OpKeeper keeper;
            keeper.SetPoints(misc::MakeAutoPointer<std::vector<Graphic::OpKeeper::Point>>(operation->moves.size()));
            graphic->AddOperation(keeper);
        }
        return graphic;
    };
    ContactMarks marks(*simulation.shell.GetProgramme(), std::vector<std::size_t>{0, 1});
    EXPECT_TRUE(marks.Set({0, 2}, Proximity));
    for (int round = 0; round < 2; ++round)
    {
        // The first graphic takes over the Proximity that was set before it existed, the second
        // one the Collision from the first round.
        const auto graphic = makeGraphic();
        marks.ShowIn(*graphic);
        // A mark belongs to the line that leads to a point, so the mark of move 2 is found at
        // index 1 in the graphic.
        EXPECT_EQ(graphic->GetOperationByIndex(0).GetObjectInterferenceType(1), round == 0 ? Proximity : Collision);
        // Reaches the graphic that is already shown, without another ShowIn.
        marks.Set({0, 2}, Collision);
        EXPECT_EQ(graphic->GetOperationByIndex(0).GetObjectInterferenceType(1), Collision);
        EXPECT_EQ(graphic->GetOperationByIndex(0).GetObjectInterferenceType(2), Unchecked);
    }
    // Set tells whether it has changed anything: neither Proximity nor Free replaces a Collision.
    EXPECT_FALSE(marks.Set({0, 2}, Proximity));
    EXPECT_FALSE(marks.Set({0, 2}, Free));
    EXPECT_FALSE(marks.Set({0, 0}, Collision)); // no line leads to the first point
    // Operation 0 has moves 0 to 3, and there are operations 0 and 1, so this place and the next
    // one are refused.
    EXPECT_FALSE(marks.Set({0, 4}, Collision));
    EXPECT_FALSE(marks.Set({2, 1}, Collision));
}

TEST(Marks, HaveTheirPlacesInTheProgramme)
{
    Simulation simulation("mill3");
    simulation.Load(crash);
    const auto& programme = *simulation.shell.GetProgramme();
    // Numbers count from 1 through all operations. The first has four moves, so number 5 begins
    // the second, and 4 + 3 = 7 is the last.
    EXPECT_EQ(tpgraphic::GetPlaceOfMove(programme, 1), (tpgraphic::ToolpathPlace{0, 0}));
    EXPECT_EQ(tpgraphic::GetPlaceOfMove(programme, 5), (tpgraphic::ToolpathPlace{1, 0}));
    for (std::uint32_t number = 1; number <= 7; ++number)
        EXPECT_EQ(tpgraphic::GetMoveAtPlace(programme, tpgraphic::GetPlaceOfMove(programme, number)), number);
    // 0 means that there is no such move, which is clear because numbers start with 1.
    EXPECT_EQ(tpgraphic::GetMoveAtPlace(programme, {0, 4}), 0U);
    EXPECT_EQ(tpgraphic::GetMoveAtPlace(programme, {2, 0}), 0U);
}

// Moves without contacts are marked together, but nobody sees that.
TEST(ContactMarks, AreThoseOfAPlainListWhetherOrNotTheyAreShown)
{
    constexpr std::size_t MoveCount = 40;
    using Mark = ContactMarks::Mark;
    const auto programme = tests::LoadProgramme(std::string(MoveCount, 'm'));
    // A fixed seed and remainders instead of distributions give the same steps with each standard
    // library.
    std::mt19937 random(3);
    for (int run = 0; run < 100; ++run)
    {
        ContactMarks marks(*programme, std::vector<std::size_t>{0});
        ContactMarks::Graphic graphic(measures::vxUnitsFactory::Metric);
        ContactMarks::Graphic::OpKeeper keeper;
        keeper.GetPointsPtr()->resize(MoveCount);
        ASSERT_TRUE(graphic.AddOperation(keeper));
        const auto& shown = graphic.GetOperationByIndex(0);
        std::vector<Mark> plain(MoveCount, Mark::Unchecked);
        std::size_t move = 0;
        // There are 150 steps, so with a value from 150 to 199 the marks aren't shown in any
        // graphic during this run.
        const int shownFrom = static_cast<int>(random() % 200);
        for (int step = 0; step < 150; ++step)
        {
            if (step == shownFrom)
                marks.ShowIn(graphic);
            // Mostly goes on to the next move, as a simulation does, so that long stretches of
            // free moves come about. About one step in twenty jumps, and after move 39 comes 0.
            move = random() % 20 == 0 ? random() % MoveCount : (move + 1) % MoveCount;
            const Mark mark = random() % 20 == 0 ? Mark::Collision : Mark::Free;
            // The rules of Set, written for a plain list: the first point takes no mark, a
            // collision stays, and the same mark again is no news.
            const bool isNews = move > 0 && plain[move] != Mark::Collision && plain[move] != mark;
            EXPECT_EQ(marks.Set({0, move}, mark), isNews);
            if (isNews)
                plain[move] = mark;
            // Looks at the whole list after each step, since a mistake with moves marked together
            // may show at others than the one just set.
            for (std::size_t other = 1; other < MoveCount; ++other)
            {
                ASSERT_EQ(marks.Get({0, other}), plain[other]) << other << " after " << move;
                // Before ShowIn nothing is drawn, and the comparison holds by itself. Afterwards
                // index other - 1 must have the mark of move other.
                const Mark drawn = step < shownFrom ? plain[other] : shown.GetObjectInterferenceType(other - 1);
                ASSERT_EQ(drawn, plain[other]) << other << " after " << move;
            }
        }
    }
}

} // namespace
