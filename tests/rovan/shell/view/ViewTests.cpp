/*
 * Checks what a view shows of a machine: the objects and their shapes, colours and states, and
 * which object it follows. A Picture is handed to the view, the shell is driven through moves,
 * loads or settings, and the picture's text or single states are compared. The main principle is
 * that a picture which has followed all changes must describe the same as one that is attached
 * late and learns everything at once. ShownMill provides a mill with additional mountings and
 * three operations that look different from one another. Further tests cover groups, focus,
 * separate views, delayed drawing, drawing errors and frozen views.
 */
#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/machine/model/mkdGeometry.h>
#include <rovan/settings/stockvisibility.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/rovan/shell/Simulation.h>
#include <tests/rovan/shell/view/Picture.h>

#include <gtest/gtest.h>

#include <random>
#include <set>

namespace
{

using namespace tests;
using misc::vxstring;
using Group = ObjectGroupType;
using State = ObjectGroupVisualState;
using Mounting = vxRovanOperationDefines::Mounting;
using Point = vxRovanOperationDefines::WorkCoordinatePoint;

/// A mill whose operations have different tools, parts, shapes and work coordinate points.
struct ShownMill : testing::Test
{
    ShownMill()
    {
        // The machine is put into edit mode just for adding these objects. The last argument of
        // each call is the name by which a Mounting chooses the set later.
        simulation.shell.SetEditMode(true);
        AddObjects(GetMachine(), "workpiece:plate stock:raw toolpath:way part:mh_guard", u"first");
        AddObjects(GetMachine(), "transform:nest ( workpiece:cube toolpath:path ) fixture:claw", u"second");
        AddObjects(GetMachine(), "fixture:left fixture:right", u"vices");
        AddObjects(GetMachine(), "tool:probe", u"head");
        simulation.shell.SetEditMode(false);
    }

    [[nodiscard]] rovan::vxRovanMachDef& GetMachine()
    {
        return *simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition();
    }

    // Gives three operations of four moves each, so NCI numbers 1 to 12. They all go to the same
    // places and differ only in tool, mounting, point and mesh.
    static vxRovanOperationsProgramme::Operations MakeOperations()
    {
        const SampleJob::Moves moves = {{0, 0, 0}, {50, 0, -50}, {50, 40, -50}, {50, 40, 0}};
        auto operations = tests::MakeOperations({"mill3", {u"X", u"Y", u"Z"}, {moves, moves, moves}});
        const vxstring setups[] = {u"first", u"second", u""};
        double diameter = 4;
        for (const vxstring& setup : setups)
        {
            // The distance of the reference from the start of the array is the index, which leads
            // to the operation of the same position.
            auto& operation = *std::next(operations.begin(), &setup - setups);
            if (!setup.empty())
                operation.SetMountings({Mounting(u"workpiece_transform", setup, false)});
            // The diameter is tripled while the braces are read, and they are evaluated from left
            // to right, so holder and arbor already get the new value. The operations have 12, 36
            // and 108.
            const auto mill = misc::MakeAutoPointer<cadcam::vxEndMill>(
                cadcam::MillBody{.diameter = diameter *= 3,
                                 .fluteLength = 20,
                                 .shoulderLength = 20,
                                 .holder = cadcam::vxHolderDefinition(diameter, 10, Metric),
                                 .arbor = cadcam::vxArborDefinition(diameter, 10, Metric),
                                 .units = Metric});
            operation.SetTools({cadcam::vxEnrichedTool(mill, u"tool", 1)});
            const Point point(setup == u"second" ? u"cube" : u"plate");
            // The second and the fourth move of each operation get a point of their own: in the
            // first one, with diameter 12, element 3 is 24 and then 48. So moves at which the axes
            // alone might look alike differ as well.
            for (const std::uint64_t move : {2U, 4U})
                (*point.GetTransforms())[move][3] = static_cast<double>(move) * diameter;
            operation.SetWorkCoordinatePoint(point);
        }
        // Only the last operation replaces the table, so going back from it has to bring the
        // former shape back.
        operations.back().SetMeshReplacements(
            {{u"table", misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>())}});
        return operations;
    }

    Simulation simulation{"mill3"};
    // Refers into the simulation, which therefore has to be declared before it.
    shell::View& view = simulation.shell.GetView();
    Picture picture;
};

// First describes each move with a fresh picture, then keeps a single picture through 150 random
// commands and expects the same texts.
TEST_F(ShownMill, IsSeenAsItStandsHoweverOneComesThere)
{
    // These settings are made before anything is described, so points, centre, focus and a changed
    // group are part of all the texts compared.
    view.ShowWorkCoordinatePoint(true);
    view.ShowMachineCenterPoint(true);
    view.EnableWorkAreaFocus(true);
    view.SetObjectGroupVisualState(Group::Fixture, State::Transparent);
    const auto operations = MakeOperations();
    simulation.Load(operations);
    const auto goTo = [&](std::uint32_t nciNr)
    { simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(nciNr)); };

    const std::uint32_t count = simulation.shell.GetProgramme()->GetOverallMoveCount();
    // Entry 0 stays empty, so that the NCI number can serve as index.
    std::vector<std::string> seen(1);
    for (std::uint32_t nciNr = 1; nciNr <= count; ++nciNr)
    {
        goTo(nciNr);
        // A new picture knows nothing, so the view has to tell it all that is to be seen at this
        // move.
        Picture late;
        view.SetGraphRepresentation(&late);
        seen.push_back(late.Describe());
        // The picture ends with this pass of the loop, so the view has to let go of it first.
        view.SetGraphRepresentation(nullptr);
    }
    // All the texts must differ, from the empty one too. Otherwise a picture of the wrong move
    // could pass below.
    EXPECT_EQ(std::set(seen.begin(), seen.end()).size(), seen.size());

    view.SetGraphRepresentation(&picture);
    std::mt19937 random(1);
    // Loading is among the ways, so objects that come with a job are also removed and created anew
    // while the picture watches.
    const std::function<void()> ways[] = {
        [&] { simulation.Load(operations); },
        [&] { simulation.shell.RestartSimulation(); },
        [&] { goTo(static_cast<std::uint32_t>(random()) % count + 1); },
        [&] { simulation.shell.GoNStepsBk(1); },
        [&] { simulation.shell.GoToNextOperation(); },
        [&] { simulation.shell.GoNStepsFw(2); },
        [&] { simulation.Run(); },
    };
    for (int step = 0; step < 150; ++step)
    {
        {
            // Ends with the inner block, before the picture is described, so that the changes held
            // back have reached it by then.
            const vxRovanAutomaticRenderingGuard changesWait(simulation.shell, false); // as hosts go
            ways[random() % std::size(ways)]();
        }
        // Whatever the command was, the shell's own NCI number chooses the text to expect.
        ASSERT_EQ(picture.Describe(), seen[simulation.GetNciNr()]) << simulation.GetNciNr();
    }
}

TEST(View, SecondRunsLookLikeTheFirst)
{
    for (const SampleJob& job : sampleJobs)
    {
        SCOPED_TRACE(job);
        Simulation simulation(job.machine);
        shell::View& view = simulation.shell.GetView();
        Picture picture;
        view.SetGraphRepresentation(&picture);
        view.EnableToolFocus(true);
        simulation.Load(job);
        const std::string start = picture.Describe();
        const auto lookAtThirdMove = [&]
        {
            simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(3));
            return picture.Describe();
        };
        const std::string middle = lookAtThirdMove();
        // If the third move looked like the start, the comparisons after the run would prove
        // little.
        EXPECT_NE(middle, start);
        // Goes to the end and back, so that anything which the run leaves behind in the picture
        // shows in the next two comparisons.
        simulation.Run();
        simulation.shell.RestartSimulation();
        EXPECT_EQ(picture.Describe(), start);
        EXPECT_EQ(lookAtThirdMove(), middle);
        simulation.shell.UnloadSimulation();
        // Hands over the changes of the unloading, so that the first picture is up to date before
        // it is compared with a new one.
        view.FlushGraphUpdates();

        Picture late;
        // Takes the place of the first picture, which keeps its record and gets no more calls. Its
        // objects still exist, so it can be described.
        view.SetGraphRepresentation(&late);
        EXPECT_EQ(picture.Describe(), late.Describe());
    }
}

/// The spindle is in the part at the second move and at the fourth.
TEST(View, CollisionsAreColouredWhereTheyAre)
{
    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    Simulation simulation("mill3", params);
    Picture picture;
    simulation.shell.GetView().SetGraphRepresentation(&picture);
    // Two operations of three moves, so NCI numbers 1 to 6. The low places are move 2 at Z -340
    // and move 4 at Z -350.
    simulation.Load(
        {"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {0, 0, -340}, {0, 0, 0}}, {{0, 0, -350}, {100, 0, 0}, {0, 0, 0}}}});
    const auto look = [&](std::uint32_t nciNr)
    {
        simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(nciNr));
        return picture.Describe();
    };
    std::vector<std::string> seen(1);
    for (std::uint32_t nciNr = 1; nciNr <= 6; ++nciNr)
        seen.push_back(look(nciNr));
    // 1/0/0 is how Picture writes pure red. It has to be there at the second move and gone again
    // at the third.
    EXPECT_NE(seen[2].find("1/0/0"), std::string::npos);
    EXPECT_EQ(seen[3].find("1/0/0"), std::string::npos);

    std::mt19937 random(1);
    for (int count = 0; count < 40; ++count)
    {
        const std::uint32_t nciNr = static_cast<std::uint32_t>(random()) % 6 + 1;
        ASSERT_EQ(look(nciNr), seen[nciNr]) << nciNr;
        // Steps forward and back from a move reached by a jump, so that colours have to come and
        // go by both ways. On the last move the step forward is left out, and the one back leads
        // to move 5.
        if (simulation.shell.IsNextMoveAvailable())
            simulation.shell.GoToNextMove();
        ASSERT_EQ(picture.Describe(), seen[simulation.GetNciNr()]) << simulation.GetNciNr();
        if (simulation.shell.IsPrevMoveAvailable())
            simulation.shell.GoToPrevMove();
        ASSERT_EQ(picture.Describe(), seen[simulation.GetNciNr()]) << simulation.GetNciNr();
    }
    simulation.shell.RestartSimulation();
    EXPECT_EQ(picture.Describe(), seen[1]);
}

TEST_F(ShownMill, OtherMachinesAreSeenWhole)
{
    // The last machine is loaded twice, so that one with the same object names also replaces
    // another.
    for (const char* machine : {"millturn", "wireedm", "wireedm"})
    {
        // Made anew in each round, while the machine of the round before is still loaded. After
        // loading, the bed is expected to be Visible again, whereas the housing stays Hidden.
        view.SetObjectGroupVisualState(Group::Geometries, State::Transparent);
        view.SetObjectGroupVisualState(Group::MachineHousing, State::Hidden);
        // Attached while one machine replaces the other. It throws if it is told to remove an
        // object that it doesn't know or to create one twice.
        Picture early;
        view.SetGraphRepresentation(&early);
        const auto file = DataFile("../samples/machines/" + std::string(machine) + "/" + machine + ".xml");
        vxIMachineStream stream(misc::vxFileName(file.string(), false).GetFullPath());
        vxRovanProcLoadMachineDefinition loading(stream);
        simulation.shell.LoadMachineDefinition(loading);
        EXPECT_EQ(early.GetState(u"bed"), State::Visible);
        // The housing has another name in each machine, so the object to look at depends on which
        // was loaded.
        EXPECT_EQ(early.GetState(machine == std::string_view("wireedm") ? u"mh_column" : u"mh_headstock"),
                  State::Hidden);
        Picture late;
        view.SetGraphRepresentation(&late);
        EXPECT_EQ(late.Describe(), early.Describe());
        // Both pictures are local to the loop, so the view must not keep the last one.
        view.SetGraphRepresentation(nullptr);
    }
}

TEST_F(ShownMill, GroupsDecideHowObjectsAreShown)
{
    view.SetGraphRepresentation(&picture);
    // The rows build on one another, since the same view goes through all of them. The column
    // belongs to Geometries and to MachineHousing, and the group set last wins: Hidden by the
    // housing in the third row, Transparent by the geometries in the fourth. The last group
    // remembers its state but leaves the vice Transparent, as the row before it made it.
    const struct
    {
        Group group;
        State state;
        const char16_t* object;
        State shown;
    } cases[] = {
        {Group::Geometries, State::Opaque, u"bed", State::Opaque},
        {Group::Geometries, State::Opaque, u"mh_column", State::Opaque},
        {Group::MachineHousing, State::Hidden, u"mh_column", State::Hidden},
        {Group::Geometries, State::Transparent, u"mh_column", State::Transparent},
        {Group::MachineHousing, State::Opaque, u"mh_column", State::Opaque},
        {Group::Geometries, State::Hidden, u"mh_column", State::Hidden},
        {Group::MachineHousing, State::Visible, u"mh_column", State::Visible},
        {Group::Tools, State::TransparentOpaque, u"tool", State::TransparentOpaque},
        {Group::Workpiece, State::Transparent, u"workpiece", State::Transparent},
        {Group::Stock, State::Hidden, u"stock", State::Hidden},
        {Group::InitialStock, State::Hidden, u"initialstock", State::Hidden},
        {Group::Fixture, State::Transparent, u"vice", State::Transparent},
        {static_cast<Group>(12), State::Hidden, u"vice", State::Transparent},
    };
    for (const auto& each : cases)
    {
        SCOPED_TRACE(vxstring(each.object).ToAscii());
        view.SetObjectGroupVisualState(each.group, each.state);
        EXPECT_EQ(view.GetObjectGroupVisualState(each.group), each.state);
        EXPECT_EQ(picture.GetState(each.object), each.shown);
    }
    // The table has left the stock Hidden. This answer comes from a setting outside the view,
    // which has to follow when the state of the group changes.
    EXPECT_FALSE(rovan::IsStockShownAtStart());
    view.SetObjectGroupVisualState(Group::Stock, State::Transparent);
    EXPECT_TRUE(rovan::IsStockShownAtStart());
}

TEST_F(ShownMill, EachViewHasItsOwnChoices)
{
    view.SetGraphRepresentation(&picture);
    // Makes the picture one of several views. The choices that follow are meant for view 2 alone.
    picture.FocusView(2);
    view.SetObjectGroupVisualState(Group::Workpiece, State::Hidden);
    view.EnableToolFocus(true);
    view.SetNodeHighlightFlag(true);
    EXPECT_EQ(picture.GetFollowed(2), "tool");
    // The focus on the tool hides the bed in this view, while view 0 still shows it below.
    EXPECT_EQ(picture.GetState(u"bed", 2), State::Hidden);
    EXPECT_TRUE(view.GetNodeHighlightFlag());
    // The getters answer for the focused view, so from here on they must show nothing of what was
    // chosen for view 2.
    picture.FocusView(0);
    EXPECT_FALSE(view.GetNodeHighlightFlag());
    EXPECT_TRUE(view.IsObjectGroupEnabled(Group::Workpiece));
    EXPECT_FALSE(view.IsToolFocusEnabled());
    EXPECT_EQ(picture.GetFollowed(0), "");
    EXPECT_EQ(picture.GetState(u"bed", 0), State::Visible);
}

TEST_F(ShownMill, FocusHidesTheMachineAround)
{
    view.SetGraphRepresentation(&picture);
    // A tool that was hidden before has to appear when the view focuses on it.
    view.SetObjectGroupVisualState(Group::Tools, State::Hidden);
    view.EnableToolFocus(true);
    EXPECT_EQ(picture.GetFollowed(), "tool");
    EXPECT_EQ(picture.GetState(u"tool"), State::Visible);
    EXPECT_EQ(picture.GetState(u"vice"), State::Hidden);

    view.EnableWorkAreaFocus(false); // isn't on
    EXPECT_EQ(picture.GetFollowed(), "tool");
    // Takes over from the focus on the tool, so the view now follows the workpiece.
    view.EnableWorkAreaFocus(true);
    EXPECT_EQ(picture.GetFollowed(), "workpiece");
    // Changed while the focus is on. The repeated call below must not reset it.
    view.SetObjectGroupVisualState(Group::Fixture, State::Transparent);
    view.EnableWorkAreaFocus(true); // changes nothing
    EXPECT_EQ(picture.GetState(u"vice"), State::Transparent);

    // Without a focus nothing is followed and the bed is back. The vice keeps the state that was
    // chosen during the focus.
    view.EnableWorkAreaFocus(false);
    EXPECT_EQ(picture.GetFollowed(), "");
    EXPECT_EQ(picture.GetState(u"vice"), State::Transparent);
    EXPECT_EQ(picture.GetState(u"bed"), State::Visible);
}

TEST_F(ShownMill, StaysInThePictureWhileThereIsNoWorkToFocusOn)
{
    // Leaves a machine without a workpiece that the view could follow.
    simulation.shell.NewMachineDefinition();
    view.SetGraphRepresentation(&picture);
    // Drops the marks of attaching the picture, so that only those of the focus would count.
    picture.heard.clear();
    view.EnableWorkAreaFocus(true);
    EXPECT_TRUE(view.IsWorkAreaFocusEnabled());
    // With work to focus on, the machine around would be hidden. Here it has to stay, or nothing
    // would be left to see.
    EXPECT_TRUE(view.IsObjectGroupEnabled(Group::Geometries));
    EXPECT_EQ(picture.heard, "");
}

TEST_F(ShownMill, NewJobsAreSeenAsAWhole)
{
    view.SetGraphRepresentation(&picture);
    // Returns just the marks of this load, since those of earlier ones are cleared first.
    const auto load = [&]
    {
        picture.heard.clear();
        simulation.Load(MakeOperations());
        return picture.heard;
    };
    EXPECT_NE(load().find("fit"), std::string::npos);
    // A value here makes the picture say that it has several views, and this decides between
    // fitting and resetting.
    picture.focusedView = 1; // of several, each with a camera that the user has set
    const std::string heard = load();
    EXPECT_EQ(heard.find("fit"), std::string::npos);
    EXPECT_NE(heard.find("reset"), std::string::npos);
}

/// With two tools, it depends on the operation which of them a view follows.
TEST_F(ShownMill, FocusFollowsTheToolOfTheOperation)
{
    view.SetGraphRepresentation(&picture);
    view.EnableToolFocus(true);
    auto operations = MakeOperations();
    // All three operations mount the head, so the probe is there throughout the job, next to the
    // tool that the machine has already.
    for (auto& operation : operations)
        operation.SetMountings({Mounting(u"tool_mount", u"head", false)});
    const auto& tool = operations.front().GetTools().front();
    // Only the last operation works with the probe. Its cutter is the one of the first operation,
    // so just the place that holds it differs.
    operations.back().SetTools({cadcam::vxEnrichedTool(tool.GetTool(), u"probe", 2)});
    simulation.Load(operations);
    EXPECT_EQ(picture.GetFollowed(), "tool");

    // Tells whether the jump has fitted the view. With four moves in an operation, move 6 is in
    // the second one and move 10 in the third.
    const auto goTo = [&](std::uint32_t nciNr)
    {
        picture.heard.clear();
        simulation.shell.GetWalk().SetCurrentMove(simulation.shell.GetProgramme()->GetMoveByNciNumber(nciNr));
        return picture.heard.find("fit") != std::string::npos;
    };
    EXPECT_FALSE(goTo(6)); // the same tool in another operation: the user's view stays
    EXPECT_TRUE(goTo(10));
    EXPECT_EQ(picture.GetFollowed(), "probe");
    simulation.shell.UnloadSimulation();
    // The changes of the unloading wait until they are flushed, and only then does the view turn
    // to the other tool.
    view.FlushGraphUpdates();
    EXPECT_EQ(picture.GetFollowed(), "tool"); // the other one has gone with the job
}

TEST_F(ShownMill, GroupsFollowTheirObjects)
{
    view.SetGraphRepresentation(&picture);
    const auto vice = GetMachine().GetKinematicObject(u"vice");
    // The vice is the only fixture so far, so its own state becomes that of the group.
    view.SetObjectVisualState(*vice, State::Hidden);
    EXPECT_EQ(view.GetObjectGroupVisualState(Group::Fixture), State::Hidden);

    // Each operation mounts the vices, which adds the fixtures left and right to the group when
    // the job is loaded.
    auto operations = MakeOperations();
    for (auto& operation : operations)
        operation.SetMountings({Mounting(u"tool_mount", u"vices", false)});
    simulation.Load(operations);
    EXPECT_EQ(picture.GetState(u"left"), State::Hidden); // as the others were when it came
    // Changes a single object and returns what its group makes of it.
    const auto show = [&](const char16_t* name, State state)
    {
        view.SetObjectVisualState(*GetMachine().GetKinematicObject(name), state);
        return view.GetObjectGroupVisualState(Group::Fixture);
    };
    // While left is the only fixture that isn't Hidden, the group has its state, Transparent. Once
    // right is Opaque, those that are shown differ, and the group counts as Visible. The hidden
    // vice has no say in either case.
    EXPECT_EQ(show(u"left", State::Transparent), State::Transparent);
    EXPECT_EQ(show(u"right", State::Opaque), State::Visible);
    EXPECT_EQ(picture.GetState(u"left"), State::Transparent);
    EXPECT_EQ(picture.GetState(u"vice"), State::Hidden);
    // Setting the group overrides what was chosen for its single objects.
    view.SetObjectGroupVisualState(Group::Fixture, State::Opaque);
    EXPECT_EQ(picture.GetState(u"vice"), State::Opaque);
}

/// Who edits a machine sees what he works on, but for what is wholly transparent.
TEST_F(ShownMill, EditedObjectsAreShownAsTheyAre)
{
    view.SetGraphRepresentation(&picture);
    view.SetObjectGroupVisualState(Group::Fixture, State::Hidden);
    simulation.shell.SetEditMode(true);
    auto& vice = dynamic_cast<rovan::mkdGeometry&>(*GetMachine().GetKinematicObject(u"vice"));
    // In edit mode the Hidden state of the group doesn't count when an object is updated, so the
    // vice appears.
    view.UpdateObjectGraphics(vice);
    EXPECT_EQ(picture.GetState(u"vice"), State::Visible);
    // A transparency of 1 lets nothing of the object be seen, and this is the case in which edit
    // mode hides it too.
    mmedia::vxAppearance glass = vice.GetAppearance();
    glass.SetTransparency(1);
    vice.SetAppearance(glass);
    view.UpdateObjectGraphics(vice);
    EXPECT_EQ(picture.GetState(u"vice"), State::Hidden);
    // Chosen during editing, and in force once it ends. The vice is then Opaque by its group,
    // although its appearance still has a transparency of 1.
    view.SetObjectGroupVisualState(Group::Fixture, State::Opaque);
    simulation.shell.SetEditMode(false);
    EXPECT_EQ(picture.GetState(u"vice"), State::Opaque);
}

TEST_F(ShownMill, ChangesWaitUntilTheyAreWanted)
{
    // Returns the former state, which is off at the start. The first row of the table therefore
    // finds it on.
    EXPECT_FALSE(view.SetAutomaticRendering(true, false, false));
    EXPECT_TRUE(view.GetAutomaticRendering());
    view.SetGraphRepresentation(&picture);
    // The rows build on one another: before is always isOn of the row above. Drawing comes only
    // with the change from off to on, as the third row shows. keepsWaiting holds it back, as in
    // the sixth, unless it is forced, as in the last. Forcing while it is on already, or while
    // switching off, draws nothing.
    const struct
    {
        bool isOn, keepsWaiting, isForced;
        bool before;
        const char* drawn;
    } cases[] = {
        {false, false, false, true, ""},
        {false, false, true, false, ""},
        {true, false, false, false, "."},
        {true, false, true, true, ""},
        {false, false, true, true, ""},
        {true, true, false, false, ""},
        {false, true, false, true, ""},
        {true, true, true, false, "!"},
    };
    for (const auto& each : cases)
    {
        // The distance from the start of the table is the row, counted from 0, which a failure
        // then prints.
        SCOPED_TRACE(&each - cases);
        picture.heard.clear();
        EXPECT_EQ(view.SetAutomaticRendering(each.isOn, each.keepsWaiting, each.isForced), each.before);
        EXPECT_EQ(picture.heard, each.drawn);
    }

    // Drops earlier messages, so that only the errors from drawing are compared.
    simulation.listener.Take();
    // An exception from the picture must not reach whoever switches the rendering on. It goes to
    // the listener as an error, and the rendering is on all the same.
    for (const auto& [draw, heard] : {std::pair<std::function<void()>, const char*>{
                                          [] { throw misc::vxException(0, u"No picture"); }, "error: No picture"},
                                      {[] { throw std::bad_alloc(); }, "error: Not enough memory exception!"}})
    {
        picture.draw = draw;
        // Switching off and on again causes a flush, and this calls draw.
        view.SetAutomaticRendering(false, false, false);
        view.SetAutomaticRendering(true, false, false);
        EXPECT_EQ(simulation.listener.Take(), heard);
        EXPECT_TRUE(view.GetAutomaticRendering());
    }
}

/// However it ends, and whoever else has frozen the views.
TEST_F(ShownMill, KeepsItsPictureWhileTheVerificationCatchesUp)
{
    view.SetGraphRepresentation(&picture);
    // The state from before has to come back, so both are tried. A fixed value at the end would
    // fail one of them.
    for (const bool isFrozen : {false, true})
    {
        picture.SetViewsFrozen(isFrozen);
        // Looks at the views while the catching up is under way, then ends it with an exception,
        // as when a user stops it.
        const auto walk = [this]
        {
            EXPECT_TRUE(picture.AreViewsFrozen());
            throw misc::vxException(0, u"Ended by the user");
        };
        // The exception has to get through to the caller, and the views must be restored
        // nevertheless.
        EXPECT_THROW(simulation.shell.MakeCatchUp(walk), misc::vxException);
        EXPECT_EQ(picture.AreViewsFrozen(), isFrozen);
    }
}

/// However slow it is to draw.
TEST(View, LeavesTimeForTheSimulation)
{
    constexpr std::size_t MoveCount = 200;
    // Declared before the simulation, which is given its address, so that it is destroyed after
    // it.
    Picture picture;
    Simulation simulation("mill3");
    simulation.shell.AttachGUI(nullptr, &picture, nullptr);
    simulation.Load({"mill3", {u"X", u"Y", u"Z"}, {SampleJob::Moves(MoveCount, {0, 0, 0})}});
    // Drawing only moves the simulated clock, so the test itself doesn't wait.
    picture.draw = [&] { simulation.now += std::chrono::milliseconds(20); }; // longer than between frames
    // Removes the marks of loading, so that the length counts what happens during the run.
    picture.heard.clear();
    simulation.Run();
    // A flush leaves one character, so fewer than 100 marks for 200 moves means that fewer than
    // every second move was drawn.
    EXPECT_LT(picture.heard.size(), MoveCount / 2);
}

} // namespace
