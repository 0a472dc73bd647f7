#include <rovan/toolpath/markmoves.h>

#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/toolpath/moveplaces.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <tests/rovan/shell/Simulation.h>

#include <gtest/gtest.h>

#include <numeric>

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

    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator, MoveIterator move,
                          const double& fraction) override
    {
        MarkContact(toolpaths, m_shell, event, move.GetPosition(), fraction, ContactMarks::Mark::Collision);
    }
    void OnChangedToolPathPosition() override { MarkCheckedMove(toolpaths, m_shell); }
    void OnRestart() override { ClearMarks(toolpaths); }

    /// @param operations that each of the tools works in
    void Follow(const std::vector<std::vector<std::size_t>>& operations)
    {
        toolpaths.clear();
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

    simulation.shell.SetCurrentMoveBySimulationProgression(1);
    EXPECT_EQ(marker.Write(), "---- --F"); // nobody looks at what is jumped over
    simulation.shell.RestartSimulation();
    EXPECT_EQ(marker.Write(), "---- ---");

    simulation.shell.SetSimulationSpeed(8);
    simulation.Run();
    EXPECT_EQ(marker.Write(), "-CFF -CF");
    EXPECT_EQ(marker.Write(1), "---- -CF");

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
        const auto graphic = makeGraphic();
        marks.ShowIn(*graphic);
        EXPECT_EQ(graphic->GetOperationByIndex(0).GetObjectInterferenceType(1), round == 0 ? Proximity : Collision);
        marks.Set({0, 2}, Collision);
        EXPECT_EQ(graphic->GetOperationByIndex(0).GetObjectInterferenceType(1), Collision);
        EXPECT_EQ(graphic->GetOperationByIndex(0).GetObjectInterferenceType(2), Unchecked);
    }
    EXPECT_FALSE(marks.Set({0, 2}, Proximity));
    EXPECT_FALSE(marks.Set({0, 2}, Free));
    EXPECT_FALSE(marks.Set({0, 0}, Collision)); // no line leads to the first point
    EXPECT_FALSE(marks.Set({0, 4}, Collision));
    EXPECT_FALSE(marks.Set({2, 1}, Collision));
}

TEST(Marks, HaveTheirPlacesInTheProgramme)
{
    Simulation simulation("mill3");
    simulation.Load(crash);
    const auto& programme = *simulation.shell.GetProgramme();
    EXPECT_EQ(tpgraphic::GetPlaceOfMove(programme, 1), (tpgraphic::ToolpathPlace{0, 0}));
    EXPECT_EQ(tpgraphic::GetPlaceOfMove(programme, 5), (tpgraphic::ToolpathPlace{1, 0}));
    for (std::uint32_t number = 1; number <= 7; ++number)
        EXPECT_EQ(tpgraphic::GetMoveAtPlace(programme, tpgraphic::GetPlaceOfMove(programme, number)), number);
    EXPECT_EQ(tpgraphic::GetMoveAtPlace(programme, {0, 4}), 0U);
    EXPECT_EQ(tpgraphic::GetMoveAtPlace(programme, {2, 0}), 0U);
}

} // namespace
