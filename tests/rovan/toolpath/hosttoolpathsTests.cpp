/*
 * Hands operations to the simulation together with a toolpath that the host has drawn itself, and
 * checks how the toolpath manager relates the two. The fixture loads a job once to learn where
 * each move ends, builds a finer drawing with those ends and loads the job again with it. The
 * tests then go from moves to points through the table of ends, for colours, ranges, picking and
 * following the simulation. The manager works on its own copy and leaves the host's drawing as it
 * is. The last tests cover several tools, a part that changes spindles, units and toolpath files
 * named by a machine.
 */
#include <rovan/toolpath/vxToolpathCoreManager.h>

#include <rovan/toolpath/vxRovanToolpathGraphicIf.h>

#include <samples/handover/HandOver.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <algorithm>
#include <fstream>
#include <sstream>

namespace
{

using namespace tests;
using Graphic = misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>;
using Keeper = rovan::vxToolpathGraphicOpKeeper<float>;
using Manager = tpgraphic::vxToolpathCoreManager;
using Point = Keeper::Point;
using Points = std::vector<Point>;
using Scheme = tpgraphic::vxToolpathColorScheme;

/// A host that draws toolpaths itself: all operations as one, and each line in three steps.
struct HostToolpaths : testing::TestWithParam<SampleJob>
{
    // The order matters: the ends of the moves are read while there is no drawing of the host yet,
    // and the job is loaded a second time once the drawing is made from them.
    HostToolpaths()
    {
        host.Load(GetParam());
        Colour(Scheme::Operationnumber);
        tips = GetPoints(*toolpaths.GetToolpaths().front().graphic);
        Points points{tips.front()};
        for (std::size_t i = 1; i < tips.size(); ++i)
        {
            // A move without a way gets no points in between, so that the ends are not evenly
            // spaced. Tips at x = 0, 9 and 9 give the points 0, 3, 6, 9, 9 and the ends 0, 3, 4.
            if (tips[i] != tips[i - 1])
                for (const float share : {1 / 3.0F, 2 / 3.0F})
                    points.push_back(tips[i - 1] + share * (tips[i] - tips[i - 1]));
            // The size before the tip is added is the index that the tip is about to get.
            ends.push_back(points.size());
            points.push_back(tips[i]);
        }
        const auto colors = misc::MakeAutoPointer<std::map<std::size_t, Keeper::vxColor>>();
        // The green part tells the index of the point, 0.05 for point 5, so a test can see from a
        // colour which point it was taken from.
        for (std::size_t i = 0; i < points.size(); ++i)
            (*colors)[i] = {{0, static_cast<float>(i) / 100, 0}};
        drawn = misc::MakeAutoPointer<rovan::vxToolPathGraphic<float>>(
            misc::MakeAutoPointer<Points>(points), colors, measures::vxUnitsFactory::Metric);
        // In this mode the manager shows the drawing of the host instead of a toolpath coloured by
        // its own scheme.
        Colour(Scheme::None);
        host.facade.LoadOperations(MakeOperations(GetParam()), measures::vxUnitsFactory::Metric, drawn, nullptr);
    }

    // Joins the points of all operations in order, so that an index counts through the whole
    // toolpath as the one in ends does.
    static Points GetPoints(const rovan::vxToolPathGraphic<float>& graphic)
    {
        Points points;
        for (const Keeper& operation : *graphic.GetOperationsVectorPtr())
            points.insert(points.end(), operation.GetPointsPtr()->begin(), operation.GetPointsPtr()->end());
        return points;
    }

    void Colour(Scheme::ToolpathDrawModes mode)
    {
        toolpaths.GetIniParams().SetDrawMode(mode);
        // Brings the new mode to a toolpath that is already loaded. Tests that choose the mode
        // before loading do without this.
        toolpaths.RefreshColoring();
    }

    [[nodiscard]] Graphic GetShown() const
    {
        // Asked anew for each use, because loading, refreshing or a change of mode may put another
        // graphic in its place. There must be an active one, as front is called without a check.
        return toolpaths.GetActiveToolpathGraphics(toolpaths.GetDefaultTargetName()).front();
    }

    Host host{GetParam().machine};
    // Must come after host, from which it is initialised. The cast throws if the facade has
    // another kind of manager.
    Manager& toolpaths = dynamic_cast<Manager&>(*host.facade.GetToolpathManager());
    Points tips;                      ///< after each move
    std::vector<std::size_t> ends{0}; ///< the same in what the host has drawn
    Graphic drawn;
};

// The machine names become part of the test names, so they have to be unique among the jobs and
// made of characters that GoogleTest accepts.
INSTANTIATE_TEST_SUITE_P(Machines, HostToolpaths, testing::ValuesIn(sampleJobs),
                         [](const auto& info) { return std::string(info.param.machine); });

TEST_P(HostToolpaths, AreShownAsTheyAre)
{
    EXPECT_TRUE(toolpaths.IsToolpathGraphicAvailable());
    EXPECT_TRUE(toolpaths.HasLoadedToolpathGraphic());
    EXPECT_EQ(GetPoints(*GetShown()), GetPoints(*drawn));
    // Moves count from 1, and the first has no line. Move 3 begins where move 2 ended, at ends[1],
    // and has the colour of that point: with ends 0, 3, 6 its green is 0.03.
    for (std::uint32_t move = 2; move <= tips.size(); ++move)
        EXPECT_FLOAT_EQ(toolpaths.GetMoveColor(nullptr, move).GetGreen(), static_cast<float>(ends[move - 2]) / 100);
    // The manager adds a tool direction for each point, but to its own copy. The host's drawing
    // must not grow.
    EXPECT_TRUE(drawn->GetOperationByIndex(0).GetToolAxVecPtr()->empty()) << "it belongs to the host";
    EXPECT_EQ(GetShown()->GetOperationByIndex(0).GetToolAxVecPtr()->size(), drawn->GetPointsCounter());

    const auto graphics = toolpaths.GetGraphicsByAssociation();
    ASSERT_EQ(graphics.size(), 1U);
    EXPECT_EQ(GetPoints(*graphics.begin()->second), GetPoints(*drawn));

    host.facade.UnloadSimulation();
    EXPECT_FALSE(toolpaths.IsToolpathGraphicAvailable());
}

/// From the end of its first move to that of its last one.
TEST_P(HostToolpaths, TellWhichPartBelongsToTheOperation)
{
    host.facade.GetToolpathGraphicInterface()->RenderSingleOperation();
    // Indices into ends, for moves 0 to 2 and 3 to 4.
    for (const auto& [firstMove, lastMove] : {std::pair{0, 2}, {3, 4}}) // see SampleJob
    {
        bool isSingle = false;
        bool isNoneMode = false;
        std::uint32_t first = 0;
        std::uint32_t last = 0;
        toolpaths.GetSingleOperationInfo(isSingle, isNoneMode, first, last);
        EXPECT_TRUE(isSingle && isNoneMode);
        // The numbers reported count points from 1. If each move has a way, ends is 0, 3, 6, 9,
        // 12, and the operations reach from 1 to 7 and from 10 to 13.
        EXPECT_EQ(first, ends[firstMove] + 1);
        EXPECT_EQ(last, ends[lastMove] + 1);
        host.facade.GoToNextOperation();
    }
}

TEST_P(HostToolpaths, GoAlongWithTheSimulation)
{
    host.facade.GetToolpathGraphicInterface()->RenderFollow();
    EXPECT_EQ(toolpaths.GetIniParams().GetDrawMode(), Scheme::None);
    const misc::vxstring target = toolpaths.GetDefaultTargetName();
    const auto& objects = toolpaths.GetSimulation()->GetKinematicsProcessor().GetObjectMap();
    const auto place = objects.at(target).position->GetValue();
    // The simulation advances after each check, so move is the index of the one it has reached.
    for (std::size_t move = 0; move < tips.size(); ++move, host.facade.GoToNextMove())
    {
        // Following shows the way up to the current move, so the picked lines together have all
        // points to its end: 7 if that is at index 6. At the first move there is no line yet.
        std::size_t count = 0;
        for (const auto& line : toolpaths.GetPickedLines(*place))
            count += line->GetPoints().size();
        EXPECT_EQ(count, move == 0 ? 0 : ends[move] + 1) << move;
    }
    host.facade.GetToolpathGraphicInterface()->RenderFollow();

    // Goes forwards and then back, so that picking is not tested in the order of the programme
    // alone.
    for (const std::size_t move : {1U, 4U, 2U})
    {
        const auto getPlace = [&](std::size_t index)
        {
            Point point = GetPoints(*GetShown())[index];
            // Toolpath points belong to the target, which may move with the machine. The transform
            // is therefore fetched for each point, after the previous pick has changed the current
            // move.
            point.Transform(toolpaths.GetSimulation()->GetKinematicsProcessor().GetObjectTransform(target));
            return point;
        };
        // The end of the move and the point before it lie on the same line. The simulation must go
        // to the whole move, although that line is only a third of it.
        EXPECT_TRUE(toolpaths.PickToolpathPoint(getPlace(ends[move]), getPlace(ends[move] - 1)));
        // Move numbers count from 1, the indices in ends from 0.
        EXPECT_EQ(host.facade.GetCurrentMove()->GetNciNr(), move + 1);
    }
}

TEST_P(HostToolpaths, KeepWhatTheHostHasMarked)
{
    using enum Keeper::ObjectInterferenceType;
    // Looks up the shown graphic each time, since the one marked below is replaced when the next
    // is added.
    const auto getMark = [&](std::size_t point)
    { return GetShown()->GetOperationByIndex(0).GetObjectInterferenceType(point); };
    // Copied before the marks are made, so whatever marks are found later can't have come with
    // this copy.
    const auto next = misc::MakeAutoPointer<rovan::vxToolPathGraphic<float>>(*drawn);
    *GetShown()->GetOperationByIndex(0).GetObjectInterferenceMapPtr() = {{0, Free}, {2, Collision}, {3, Free}};
    toolpaths.AddLoadedToolpathGraphic(next);
    // The marks move on to the new graphic, including the one at point 3 that ends the collision.
    EXPECT_EQ(getMark(2), Collision);
    EXPECT_EQ(getMark(3), Free);
    EXPECT_TRUE(next->GetOperationByIndex(0).GetObjectInterferenceMapPtr()->empty()) << "it belongs to the host";
}

TEST_P(HostToolpaths, HaveTheColoursThatAnybodyGivesThem)
{
    const misc::vxColor red(1, 0, 0);
    const misc::vxColor blue(0, 0, 1);
    // The host may still change its own drawing after handing it over; the refresh brings the
    // colour to the copy that is shown. Point ends[1] is where move 3 begins.
    drawn->GetOperationByIndex(0).SetColor(ends[1], red);
    toolpaths.RefreshColoring();
    EXPECT_EQ(toolpaths.GetMoveColor(nullptr, 3), red);
    // A colour given to the shown copy survives the refresh, even though the host's drawing still
    // has red at this point.
    GetShown()->GetOperationByIndex(0).SetColor(ends[1], blue);
    toolpaths.RefreshColoring();
    EXPECT_EQ(toolpaths.GetMoveColor(nullptr, 3), blue);
}

TEST_P(HostToolpaths, GoToTheCentresOfTools)
{
    host.facade.GetToolpathGraphicInterface()->RenderOnToolCenter(true);
    // Must be read before the mode changes, as the manager then shows its own toolpath, which the
    // next lines use for comparison.
    const Points shown = GetPoints(*GetShown());
    Colour(Scheme::Operationnumber);
    const Points centres = GetPoints(*toolpaths.GetToolpaths().front().graphic);
    // Only the ends of moves have a counterpart among the centres; the points in between are
    // passed over by way of ends. The tolerance allows for rounding in float.
    for (std::size_t move = 0; move < centres.size(); ++move)
        EXPECT_LT(GetLength(shown[ends[move]] - centres[move]), 1e-3F) << move;
}

/// Then nobody knows whose way the host has drawn.
TEST(HostToolpathsOfSeveralTools, AreOnlyShown)
{
    Host host("millturn");
    auto operations = MakeOperations(sampleJobs[3]);
    // Gives the last operation a tool of its own, so that the single drawing can't be assigned to
    // one tool.
    operations.back().SetTools({cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxEndMill>(), u"back_tool", 2)});
    const auto points = misc::MakeAutoPointer<Points>(Points{{0, 0, 0}, {10, 0, 0}});
    const auto colors = misc::MakeAutoPointer<std::map<std::size_t, Keeper::vxColor>>();
    const auto drawn =
        misc::MakeAutoPointer<rovan::vxToolPathGraphic<float>>(points, colors, measures::vxUnitsFactory::Metric);
    auto& toolpaths = *host.facade.GetToolpathManager();
    toolpaths.GetIniParams().SetDrawMode(Scheme::None);
    host.facade.LoadOperations(operations, measures::vxUnitsFactory::Metric, drawn, nullptr);
    EXPECT_TRUE(toolpaths.IsToolpathGraphicAvailable());
    host.facade.GetToolpathGraphicInterface()->RenderFollow();
    // Following needs to know which points belong to a move. Without that the manager leaves the
    // mode None and goes over to its own toolpath, coloured by operation.
    EXPECT_EQ(toolpaths.GetIniParams().GetDrawMode(), Scheme::Operationnumber);
}

/// The part that the tool has worked on goes to the other spindle. What the user has chosen to see stays.
TEST(HostToolpathsOfPartsThatGoOn, AreShownAsBefore)
{
    const handover::Mounting first(u"workpiece_transform", u"first_part", false);
    handover::Mounting taken(u"sub_workpiece_transform", u"first_part", true);
    // The part on the second spindle takes its stock from the first one, where it has been worked
    // on.
    taken.stockSource = u"workpiece_transform";
    std::list<vxRovanCADCAMInputOperation> operations = {
        handover::MillFlats(1, "first"), handover::GoToPart(2), handover::TakePart(3)};
    // Has no tool jobs, and the other operations get their mountings below: the part is first held
    // by the main spindle, then taken over.
    operations.front().SetToolJobs({});
    std::next(operations.begin())->SetMountings({first});
    operations.back().SetMountings({taken});

    Host host("millturn");
    auto& toolpaths = *host.facade.GetToolpathManager();
    toolpaths.GetIniParams().SetDrawMode(Scheme::None);
    const auto drawn = misc::MakeAutoPointer<rovan::vxToolPathGraphic<float>>(
        misc::MakeAutoPointer<Points>(Points{{0, 0, 0}, {10, 0, 0}}),
        misc::MakeAutoPointer<std::map<std::size_t, Keeper::vxColor>>(),
        measures::vxUnitsFactory::Metric);
    host.facade.LoadOperations(operations, measures::vxUnitsFactory::Metric, drawn, nullptr);
    host.facade.GetToolpathGraphicInterface()->RenderFollow();
    // The following has to stay on in each operation, also after the part has changed spindles.
    for (int operation = 0; operation < 3; ++operation, host.facade.GoToNextOperation())
        EXPECT_EQ(toolpaths.GetIniParams().GetComplRenderingMode(), tpgraphic::ToolpathSettings::ComplMode::Follow)
            << operation;
    // Unlike with several tools, the drawing can still be followed here, so the mode None is kept.
    EXPECT_EQ(toolpaths.GetIniParams().GetDrawMode(), Scheme::None);
}

/// The machine takes the units of the programme, whichever the host draws in.
TEST(HostToolpathsInOtherUnits, AreShownInThoseOfTheProgramme)
{
    Host host("mill3");
    // The drawing is in millimetres and the programme in inches, so the end at 25.4 has to be
    // shown at 1, while the host's own points keep their value.
    const auto drawn = misc::MakeAutoPointer<rovan::vxToolPathGraphic<float>>(
        misc::MakeAutoPointer<Points>(Points{{0, 0, 0}, {25.4F, 0, 0}}),
        misc::MakeAutoPointer<std::map<std::size_t, Keeper::vxColor>>(),
        measures::vxUnitsFactory::Metric);
    auto& toolpaths = *host.facade.GetToolpathManager();
    toolpaths.GetIniParams().SetDrawMode(Scheme::None);
    host.facade.LoadOperations(MakeOperations(sampleJobs[0]), measures::vxUnitsFactory::Inch, drawn, nullptr);
    const auto shown = toolpaths.GetActiveToolpathGraphics(u"toolpath");
    ASSERT_EQ(shown.size(), 1U);
    EXPECT_FLOAT_EQ(HostToolpaths::GetPoints(*shown.front()).back().x, 1);
    EXPECT_FLOAT_EQ(HostToolpaths::GetPoints(*drawn).back().x, 25.4F);
}

/// A mill that names a file with a toolpath.
misc::vxstring WriteMachine(const TemporaryFolder& folder, const std::string& toolpath)
{
    // Works on a copy of the machine's folder, as its definition is changed below.
    const std::filesystem::path source = DataFile("../samples/machines/mill3");
    std::filesystem::copy(source, folder.Path(), std::filesystem::copy_options::recursive);
    std::stringstream text;
    text << std::ifstream(source / "mill3.xml").rdbuf();
    std::string machine = text.str();
    // Puts the new geometry in front of the vice, and so at the same level. If the machine had no
    // vice, find would give npos and insert would throw.
    machine.insert(machine.find("<geometry name=\"vice\""),
                   R"(<geometry name="way" objtype="toolpath" geo="way.txt" clrr="0" clrg="0" clrb="0" alpha="0"/>)");
    // Both streams are temporaries that close at the end of their statement, so the files are
    // complete before the path is returned.
    std::ofstream(folder.Path() / "mill3.xml") << machine;
    std::ofstream(folder.Path() / "way.txt") << toolpath;
    return misc::vxFileName((folder.Path() / "mill3.xml").string(), false).GetFullPath();
}

TEST(ToolpathFiles, KeepNoJobFromBeingSimulated)
{
    // Declared before the host and so removed after it, which leaves the files in place as long as
    // the machine is loaded.
    const TemporaryFolder folder;
    Host host;
    // The second line has a word where a coordinate is expected, so the file can't be read as a
    // toolpath.
    host.facade.LoadMachineDefinition(WriteMachine(folder, "PA 1 2 3\nPE 4 here 6\n"), nullptr);
    // Set up after the machine is loaded but before the job, since it is with the job that the
    // message about the file is expected.
    ApplicationLog log;
    host.Load(sampleJobs[0]);
    EXPECT_THAT(log.TakeLines(), testing::Contains(testing::HasSubstr("way.txt")));
    host.facade.GoToNextMove();
    // The simulation still goes on to the second move.
    EXPECT_EQ(host.facade.GetCurrentMove()->GetNciNr(), 2U);
}

TEST(ToolpathFiles, AreShownWhereTheMachineNamesThem)
{
    const TemporaryFolder folder;
    Host host;
    host.facade.LoadMachineDefinition(WriteMachine(folder, "RGB 255 0 0\nPA 1 2 3\nPE 4 5 6\nPE 7 8 9\n"), nullptr);
    auto& toolpaths = *host.facade.GetToolpathManager();
    toolpaths.GetIniParams().SetDrawMode(Scheme::None);
    host.Load(sampleJobs[0]);
    // Toolpaths from files are counted apart from those that a host has loaded, so only the first
    // of these two is true.
    EXPECT_TRUE(toolpaths.HasToolpathFiles());
    EXPECT_FALSE(toolpaths.HasLoadedToolpathGraphic());
    // The name of the geometry in the machine definition is also the name under which its toolpath
    // is found.
    const auto graphics = toolpaths.GetActiveToolpathGraphics(u"way");
    ASSERT_EQ(graphics.size(), 1U);
    EXPECT_EQ(HostToolpaths::GetPoints(*graphics.front()), (Points{{1, 2, 3}, {4, 5, 6}, {7, 8, 9}}));
    // The moves are those of the job, not of the three points in the file. The cast shows that the
    // result is left unused on purpose.
    EXPECT_THROW(static_cast<void>(toolpaths.GetMoveColor(nullptr, 6)), misc::vxException) << "there are five moves";

    toolpaths.ReleaseLoadedToolpathGraphics();
    // After the release a move has the default colour instead of causing an exception, and no
    // toolpath can be provided any more.
    EXPECT_EQ(toolpaths.GetMoveColor(nullptr, 2), misc::vxColor());
    EXPECT_FALSE(toolpaths.EnsureToolpathGraphic());
}

} // namespace
