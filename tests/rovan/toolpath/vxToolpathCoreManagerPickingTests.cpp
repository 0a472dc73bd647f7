/*
 * Checks that pointing at a drawn toolpath takes the simulation to the move that ends there, and
 * that a point beside it, or a path that isn't drawn, changes nothing. The fixture hangs a
 * toolpath manager on the shell of a simulation, once per sample job. A pick goes from the manager
 * to the scene, which sets the current move in the shell, and the tests read the result back as an
 * NCI number.
 */
#include <rovan/toolpath/vxToolpathCoreManager.h>

#include <gmock/gmock.h>

#include <tests/rovan/shell/Simulation.h>

#include <limits>

namespace
{

using tests::Simulation;
using tpgraphic::vxToolpathCoreManager;
using Point = vxToolpathCoreManager::Point;

/// A simulation whose toolpaths are shown to nobody.
class Scene final : public tpgraphic::ToolpathScene
{
public:
    explicit Scene(vxRovanShell& shell) : m_shell(shell) {}

    [[nodiscard]] const rovan::vxRovanMachDef* GetMachine() const override { return &m_shell.GetMachineDefinition(); }
    [[nodiscard]] bool HasPicture() const override { return false; }
    [[nodiscard]] bool AreToolpathsShown() const override { return areShown; }
    [[nodiscard]] bool AreToolpathsHighlighted() const override { return false; }
    [[nodiscard]] bool HasStocks() const override { return false; }
    [[nodiscard]] vxRovanShell::Metrics GetMetrics() const override { return m_shell.GetSimulationMetrics(); }
    void UpdateObject(const rovan::mkdKinematicObject&) override {}
    void RedrawToolpaths() override {}
    void GoToMove(std::uint32_t nciNr) override
    {
        m_shell.GetWalk().SetCurrentMove(m_shell.GetProgramme()->GetMoveByNciNumber(nciNr));
    }

    bool areShown = true;

private:
    vxRovanShell& m_shell;
};

/// Toolpaths that users point at, on each machine.
struct PickedToolpaths : testing::TestWithParam<tests::SampleJob>
{
    PickedToolpaths()
    {
        // Attached before the job is loaded, so that the manager is there when the loading
        // happens; the graphic comes last, because it is made from the loaded job.
        simulation.shell.AttachToolpaths(&toolpaths);
        simulation.Load(GetParam());
        toolpaths.EnsureToolpathGraphic();
    }
    ~PickedToolpaths() override
    {
        // The manager is destroyed before the simulation, being declared after it, so the shell
        // has to let go of its pointer first.
        simulation.shell.AttachToolpaths(nullptr);
        toolpaths.Disconnect();
    }

    /// Where the end of a move lies in the machine as it stands now. All moves have their places.
    Point GetPlace(std::size_t move)
    {
        const tpgraphic::JobToolpath& toolpath = toolpaths.GetToolpaths().front();
        std::vector<Point> points;
        // Strings the points of the operations together, so that a move's index counts on from one
        // operation to the next, starting at 0.
        for (const auto& operation : *toolpath.graphic->GetOperationsVectorPtr())
            points.insert(points.end(), operation.GetPointsPtr()->begin(), operation.GetPointsPtr()->end());
        Point point = points.at(move);
        point.Transform(
            simulation.shell.GetKinematicsProcessor().GetObjectTransform(toolpaths.GetTargetName(toolpath)));
        return point;
    }

    Simulation simulation{GetParam().machine};
    Scene scene{simulation.shell};
    vxToolpathCoreManager toolpaths{simulation.shell, scene, {}};
};

INSTANTIATE_TEST_SUITE_P(Samples, PickedToolpaths, testing::ValuesIn(tests::sampleJobs));

/// While the part stands turned, too.
TEST_P(PickedToolpaths, LeadToTheirMoves)
{
    // Indexes count from 0 and NCI numbers from 1: the first row stands on number 1, points at
    // index 1 and expects number 2. The neighbour may lie on either side of the point.
    for (const auto& [from, to, neighbour] : {std::array<std::size_t, 3>{0, 1, 2}, {1, 2, 1}, {2, 1, 0}, {1, 4, 3}})
    {
        SCOPED_TRACE(to);
        // Comes before the places are asked for, since the part may turn with the move and take
        // its toolpath along.
        scene.GoToMove(static_cast<std::uint32_t>(from + 1));
        ASSERT_TRUE(toolpaths.PickToolpathPoint(GetPlace(to), GetPlace(neighbour)));
        EXPECT_EQ(simulation.GetNciNr(), to + 1);
    }
}

TEST_P(PickedToolpaths, AreLeftAloneBesideThem)
{
    constexpr float Lowest = std::numeric_limits<float>::lowest();
    const Point point = GetPlace(1);
    const Point next = GetPlace(2);
    static_cast<void>(simulation.log.TakeLines());
    EXPECT_FALSE(toolpaths.PickToolpathPoint({Lowest, Lowest, Lowest}, next));
    // Beside the path by 0.1 in both Y and Z, which makes about 0.14.
    EXPECT_FALSE(toolpaths.PickToolpathPoint(point + Point{0, 0.1F, 0.1F}, next));
    scene.areShown = false;
    EXPECT_FALSE(toolpaths.PickToolpathPoint(point, next));
    scene.areShown = true;
    toolpaths.GetIniParams().SetComplRenderingMode(tpgraphic::ToolpathSettings::ComplMode::Follow);
    EXPECT_FALSE(toolpaths.PickToolpathPoint(GetPlace(2), GetPlace(1))) << "it isn't drawn yet";
    EXPECT_EQ(simulation.GetNciNr(), 1U);
    EXPECT_THAT(simulation.log.TakeLines(), testing::IsEmpty());
    simulation.shell.UnloadSimulation();
    EXPECT_FALSE(toolpaths.PickToolpathPoint(point, next));
    EXPECT_THAT(simulation.log.TakeLines(),
                testing::Contains(testing::HasSubstr("Dynamic toolpath not available in simulation unloaded state")));
    toolpaths.GetIniParams().SetDrawMode(tpgraphic::vxToolpathColorScheme::None);
    EXPECT_FALSE(toolpaths.PickToolpathPoint(point, next));
    EXPECT_THAT(simulation.log.TakeLines(), testing::IsEmpty()) << "nothing was to be seen anyway";
}

} // namespace
