/*
 * Checks the toolpath as a host meets it: its colours, its points, its extent, its settings and
 * units, and how long it lives. Most tests share a fixture that loads the first sample into a
 * three-axis mill and talks both to the facade and to the toolpath manager behind it. Changes made
 * through one are read back through the other, often as one string that holds the whole state. The
 * order of calls matters, since a toolpath appears when it is enabled or rendered, and wishes and
 * settings outlast the job.
 */
#include "FrameCounter.h"
#include "Host.h"

#include <rovan/machine/editing/vxRovanMDef.h>
#include <rovan/settings/vxRovanIniParams.h>
#include <rovan/toolpath/vxRovanToolpathGraphicIf.h>
#include <rovan/toolpath/vxToolpathBaseManager.h>

#include <misc/core/numbertext.h>

#include <tests/support/Exceptions.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <cmath>

namespace
{

using tests::Host;
using Manager = tpgraphic::vxToolpathBaseManager;
using Scheme = tpgraphic::vxToolpathColorScheme;
using Settings = tpgraphic::ToolpathSettings;

struct Toolpaths : testing::Test
{
    Toolpaths() { host.Load(tests::sampleJobs[0]); }

    // Sets the mode and applies it to the graphic. Some tests set the mode alone, because
    // GetMoveColor follows the settings even without a refresh.
    void Colour(Scheme::ToolpathDrawModes mode)
    {
        manager.GetIniParams().SetDrawMode(mode);
        manager.RefreshColoring();
    }

    /// The greens of all moves, in percent.
    std::string WriteColours()
    {
        // Makes one number for each move, rounded to whole percent so that small errors of
        // floating point do not show: a green of 0.57 becomes "57 ".
        std::string text;
        for (std::uint32_t move = 1; move <= host.facade.GetTheLastMove()->GetNciNr(); ++move)
            text += std::to_string(std::lround(manager.GetMoveColor(nullptr, move).GetGreen() * 100)) + " ";
        return text;
    }

    Host host{"mill3"}; ///< three moves, then two in another operation
    // Holds the manager for as long as the fixture lives, so that the reference below stays valid.
    // The order of these three members is the order in which they are made.
    const misc::vxAutoPointer<Manager> kept = host.facade.GetToolpathManager();
    Manager& manager = *kept;
};

TEST_F(Toolpaths, HaveColoursWithoutAPicture)
{
    EXPECT_EQ(WriteColours(), "0 0 0 0 0 ") << "nobody has chosen any";
    EXPECT_EQ(manager.GetIniParams().GetDrawMode(), Scheme::None);
    manager.GetIniParams().SetDrawMode(Scheme::Operationnumber);
    EXPECT_EQ(WriteColours(), "57 57 57 56 56 ");
    Colour(Scheme::Feed);
    EXPECT_EQ(WriteColours(), "50 50 50 50 50 ");
    // There is no refresh here, yet the next line already reads 0.1 as 10 percent.
    manager.GetIniParams().SetFeedRateColor({0, 0.1F, 0});
    EXPECT_EQ(WriteColours(), "10 10 10 10 10 ");
}

TEST_F(Toolpaths, ChangedColoursAreSeenAtOnce)
{
    host.facade.EnableToolpath(true);
    const auto scheme = host.facade.GetToolpathColorScheme(Scheme::Operationnumber);
    EXPECT_EQ(scheme->Size(), 2U) << "one for each operation";
    // The key names the second operation, as moves 4 and 5 turn green once the edited copy is
    // handed back.
    scheme->EditRGB(u"20", 0, 1, 0);
    EXPECT_EQ(WriteColours(), "57 57 57 56 56 ") << "it is a copy";
    host.facade.SetOperationColorScheme(*scheme);
    EXPECT_EQ(WriteColours(), "57 57 57 100 100 ");
}

TEST_F(Toolpaths, HaveAsManyColoursAsOperationsWithOtherMaterial)
{
    const auto scheme = host.facade.GetToolpathColorScheme(Scheme::Operationnumber);
    // Nobody has enabled the toolpath yet, and the scheme still holds more colours than the job
    // has operations. The update below brings it down to two, even with empty arguments.
    ASSERT_GT(scheme->Size(), 2U);
    host.facade.UpdateCuttingMaterial({}, {}, {});
    EXPECT_EQ(host.facade.GetToolpathColorScheme(Scheme::Operationnumber)->Size(), 2U);
}

TEST(WantedToolpaths, AreThereWithTheFirstJob)
{
    Host host;
    // The wish comes before there is a machine or a job, and has to be remembered until both are
    // loaded.
    host.facade.EnableToolpath(true);
    host.facade.LoadMachineDefinition(Host::GetMachineFile("mill3"), nullptr);
    host.Load(tests::sampleJobs[0]);
    EXPECT_TRUE(host.facade.IsToolpathDisplayed());
}

/// Where the host sees the tool, move by move.
TEST(ToolpathPoints, AreWhereTheToolIs)
{
    constexpr float Tolerance = 1e-3F; // mm
    for (const tests::SampleJob& job : tests::sampleJobs)
        for (const bool isAtCenter : {false, true})
        {
            SCOPED_TRACE(std::string(job.machine) + (isAtCenter ? ", centre" : ", tip"));
            Host host(job.machine);
            host.Load(job);
            host.facade.EnableToolpath(true);
            // Has to come before the points are read, since it decides whether they follow the tip
            // or the centre of the tool.
            host.facade.GetToolpathGraphicInterface()->RenderOnToolCenter(isAtCenter);
            const auto graphics = host.facade.GetToolpathManager()->GetGraphicsByAssociation();
            ASSERT_EQ(graphics.size(), 1U);
            std::vector<Manager::Point> points;
            // Joins the points of both operations, three and two, into one list whose index runs
            // along with the moves.
            for (const auto& operation : *graphics.begin()->second->GetOperationsVectorPtr())
                points.insert(points.end(), operation.GetPointsPtr()->begin(), operation.GetPointsPtr()->end());
            ASSERT_EQ(points.size(), 5U);
            EXPECT_EQ(host.facade.GetCurrentMove()->GetNciNr(), 1U) << "it stands as before";
            for (std::size_t index = 0; index < points.size(); ++index)
            {
                const auto tool = isAtCenter ? host.facade.GetToolCenterInWorkpieceCoordinates()
                                             : host.facade.GetToolTipInWorkpieceCoordinates();
                EXPECT_LT(GetLength(points[index] - tool), Tolerance) << index;
                host.facade.GoToNextMove();
            }
        }
}

TEST_F(Toolpaths, AreSwitchedByTheirInterface)
{
    const auto toolpaths = host.facade.GetToolpathGraphicInterface();
    // Writes three digits and five signs. "142--++-" means rendering mode 1, complementary mode 4
    // and position 2, with tool axes and points off, leads and links on, and thick lines off.
    const auto write = [&]
    {
        const auto& settings = manager.GetIniParams();
        std::string text = std::to_string(static_cast<int>(settings.GetRenderingMode())) +
                           std::to_string(static_cast<int>(settings.GetComplRenderingMode())) +
                           std::to_string(static_cast<int>(settings.GetToolpathPosition()));
        for (const bool isOn : {settings.IsToolAxisEnabled(),
                                settings.GetToolTipPointsEnabled(),
                                settings.IsLeadEnabled(),
                                settings.IsLinkEnabled(),
                                settings.GetThickenOperationEnabled()})
            text += isOn ? '+' : '-';
        return text;
    };
    // The cases build on one another, so their order counts: each result carries what the earlier
    // ones have set. RenderTrace works as a switch, turning the second digit to 3 and, when called
    // again, back to 1.
    const struct
    {
        const char* name;
        std::function<void()> change;
        const char* result;
    } cases[] = {
        {"single", [&] { toolpaths->RenderSingleOperation(); }, "211--++-"},
        {"all", [&] { toolpaths->RenderAllOperations(); }, "111--++-"},
        {"follow", [&] { toolpaths->RenderFollow(); }, "121--++-"},
        {"trace instead", [&] { toolpaths->RenderTrace(); }, "131--++-"},
        {"trace again", [&] { toolpaths->RenderTrace(); }, "111--++-"},
        {"segment", [&] { toolpaths->RenderSegment(); }, "141--++-"},
        {"centre", [&] { toolpaths->RenderOnToolCenter(true); }, "142--++-"},
        {"tip", [&] { toolpaths->RenderOnToolCenter(false); }, "141--++-"},
        {"vectors", [&] { toolpaths->RenderToolVector(true); }, "141+-++-"},
        {"points", [&] { toolpaths->RenderToolpathPoints(true); }, "141++++-"},
        {"leads", [&] { toolpaths->RenderLeads(false); }, "141++-+-"},
        {"links", [&] { toolpaths->RenderLinks(false); }, "141++---"},
        {"thick", [&] { toolpaths->RenderThickenOperation(true); }, "141++--+"},
    };
    for (const auto& [name, change, result] : cases)
    {
        change();
        EXPECT_EQ(write(), result) << name;
    }
    // No case sets a draw mode, so the calls above must have chosen one in place of None.
    EXPECT_EQ(manager.GetIniParams().GetDrawMode(), Scheme::Operationnumber) << "so that there is something to be seen";
    EXPECT_TRUE(host.facade.IsToolpathDisplayed());
}

TEST_F(Toolpaths, FollowTheProgramme)
{
    EXPECT_FALSE(host.facade.IsToolpathDisplayed()) << "nobody has asked for them";
    host.facade.EnableToolpath(true);
    EXPECT_TRUE(host.facade.IsToolpathDisplayed());
    // Unloading takes the toolpath away but not the wish for it, so the next job shows it without
    // a further call.
    host.facade.UnloadSimulation();
    EXPECT_FALSE(host.facade.IsToolpathDisplayed());
    host.Load(tests::sampleJobs[0]);
    EXPECT_TRUE(host.facade.IsToolpathDisplayed());

    host.facade.EnableToolpath(false);
    host.Load(tests::sampleJobs[0]);
    EXPECT_FALSE(manager.IsToolpathGraphicAvailable()) << "nobody would see them";
    // While this is off, EnableToolpath makes no graphic. The calls are static and not tied to
    // this host, so the test turns it on again before it ends.
    vxRovanFacade::DeactivateToolpathGraphic();
    host.facade.EnableToolpath(true);
    EXPECT_FALSE(manager.IsToolpathGraphicAvailable());
    vxRovanFacade::ActivateToolpathGraphic();
    host.facade.EnableToolpath(true);
    EXPECT_TRUE(manager.IsToolpathGraphicAvailable());
}

TEST_F(Toolpaths, GoWhereTheToolGoesWhenTheMachineIsEdited)
{
    host.facade.EnableToolpath(true);
    // Asks the manager anew at each call, because an edit of the machine may replace the graphic.
    const auto getStart = [&]
    { return manager.GetGraphicsByAssociation().begin()->second->GetOperationByIndex(0).GetPoint(0); };
    const Manager::Point before = getStart();
    vxRovanMDefNode node;
    node.Name = u"workpiece_transform";
    host.facade.GetMDef()->GetNodeData(node);
    // Entry 11 is the shift along z, the last in the third row of four. Raising the workpiece by
    // 25 lowers the path by 25 as seen from it.
    node.Transform[11] += 25;
    host.facade.GetMDef()->SetNodeData(node);
    EXPECT_FLOAT_EQ(getStart().z, before.z - 25);
    // The simulation still stands at its first move, so the tip of the tool must be where the path
    // starts.
    EXPECT_EQ(getStart(), host.facade.GetToolTipInWorkpieceCoordinates());
    host.facade.UpdateCuttingMaterial({}, {}, {});
    EXPECT_TRUE(host.facade.IsToolpathDisplayed());
    EXPECT_EQ(getStart(), host.facade.GetToolTipInWorkpieceCoordinates());
}

TEST_F(Toolpaths, TellWhetherLinesStandOut)
{
    host.facade.GetViewService().SetSceneSize(300, 200);
    host.facade.EnableToolpath(true);
    for (const auto& [mode, standsOut] : {std::pair{Scheme::Feed, false}, {Scheme::Height, true}})
    {
        Colour(mode);
        // The flags are read after a frame has been rendered with the new mode.
        host.facade.GetViewService().RenderScene();
        EXPECT_EQ(manager.GetIniParams().GetCreateThickLines(), standsOut);
        EXPECT_EQ(manager.GetIniParams().GetCreateThickPoints(), standsOut);
    }
}

TEST_F(Toolpaths, AreGoneAtOnce)
{
    const auto frames = misc::MakeAutoPointer<tests::FrameCounter>();
    host.facade.GetViewService().SetSceneSize(300, 200);
    host.facade.EnableToolpath(true);
    // Registered after the toolpath has been enabled, so that the one frame counted is that of the
    // clearing.
    host.facade.RegisterNotificationHandler(frames);
    manager.ClearToolpathGraphics();
    EXPECT_EQ(frames->count, 1);
    EXPECT_FALSE(host.facade.IsToolpathDisplayed());
}

TEST_F(Toolpaths, TellHowFarTheyReach)
{
    Manager::Point min;
    Manager::Point max;
    // Without a graphic there is nothing to measure, and the call throws instead of returning an
    // empty box.
    EXPECT_THROW(manager.GetMinMaxCoordinates(min, max), misc::vxException);
    host.facade.EnableToolpath(true);
    manager.GetMinMaxCoordinates(min, max);
    EXPECT_FLOAT_EQ(max.x - min.x, 100);
    EXPECT_FLOAT_EQ(max.y - min.y, 40);
    EXPECT_FLOAT_EQ(max.z - min.z, 50);
    const auto checkFirstOperation = [&]
    {
        manager.GetOperationMinMaxCoordinates(host.facade.GetOperationsBegin(), min, max);
        EXPECT_FLOAT_EQ(max.x - min.x, 50);
    };
    checkFirstOperation();
    // Set to zero so that a call which writes nothing can be told apart. The end iterator and an
    // empty one must leave both points alone, and the check after the invalidation passes only if
    // they are filled again.
    min = max = {};
    manager.GetOperationMinMaxCoordinates(host.facade.GetOperationsEnd(), min, max);
    manager.GetOperationMinMaxCoordinates({}, min, max);
    EXPECT_EQ(max.x - min.x, 0) << "these are no operations";
    manager.InvalidateToolpathGraphics();
    checkFirstOperation();
}

TEST_F(Toolpaths, OfferWhatTheMachineHas)
{
    const auto list = [&]
    {
        std::string modes;
        // Walks through the modes by number, so a mode added to the enumeration after
        // RemovedMaterial would not be listed.
        for (int mode = 0; mode <= Scheme::RemovedMaterial; ++mode)
            if (manager.IsDrawModeAvailable(static_cast<Scheme::ToolpathDrawModes>(mode)))
                modes += std::to_string(mode) + " ";
        return modes;
    };
    // Modes 5 to 13 and 20 are missing on this mill, while the machine with two rotary axes below
    // offers them. Mode 0 is offered just while there is no programme.
    EXPECT_EQ(list(), "1 2 3 4 14 15 16 17 18 19 21 ");
    host.facade.LoadMachineDefinition(Host::GetMachineFile("trunnion5"), nullptr);
    EXPECT_EQ(list(), "0 ") << "no programme";
    host.Load(tests::sampleJobs[1]);
    EXPECT_EQ(list(), "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 18 19 20 21 ");
    EXPECT_EQ(manager.GetDrawModeCaption(Scheme::ToolAxisChange), u"Change of A + C by length of path");
    EXPECT_EQ(manager.GetDrawModeCaption(Scheme::AxisPole), u"Angle from the pole");
    EXPECT_EQ(manager.GetRotaryAxisName(2), u"C");
    EXPECT_EQ(manager.GetRotaryAxisName(3), u"");
}

TEST_F(Toolpaths, StayWhenTheyCannotBeColoured)
{
    struct Reader final : vxRovanPluginNotificationHandler
    {
        void OnLog(const misc::vxstring& text) override
        {
            count += text.ToAscii().find("failed to retrieve machine's rotary axis!") != std::string::npos ? 1 : 0;
        }
        int count = 0;
    } reader;
    // The reader is a local object that is merely borrowed, and the host outlives it. It must be
    // removed before the test ends, or the host would be left with a dangling handler.
    host.facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&reader));
    // This mill has no rotary axis, so the mode cannot be applied. The colours stay what they
    // were, here those of a path for which nobody has chosen any.
    Colour(Scheme::FirstRotaryAxis);
    EXPECT_TRUE(host.facade.IsToolpathDisplayed());
    EXPECT_EQ(WriteColours(), "0 0 0 0 0 ");
    EXPECT_EQ(reader.count, 1);
    Colour(Scheme::Operationnumber);
    Colour(Scheme::FirstRotaryAxis);
    EXPECT_EQ(WriteColours(), "57 57 57 56 56 ") << "as before";
    EXPECT_EQ(reader.count, 2) << "each time";
    host.facade.RemoveNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&reader));
}

/// What a host's own scheme has to check its values.
TEST(ToolpathColours, KeepWithinTheLimitsOfAnAxis)
{
    // The using declarations make the checks callable from the test.
    struct HostScheme : Scheme
    {
        using Scheme::CheckForAngle;
        using Scheme::CheckForFloating;
    };
    // With no values taken, 10 becomes the upper limit 30; with 30 taken it becomes the lower
    // limit -110. Once both are there, a taken value gives way in steps of one degree: 30 goes to
    // 29, -5 passes over -4 to -3, and 0 passes over -1 to -2. A value that is left alone keeps
    // its text, one that is changed gets six decimals.
    const struct
    {
        std::vector<misc::vxstring> taken;
        misc::vxstring angle;
        std::string_view checked;
    } cases[] = {
        {{}, u"10", "30.000000"},
        {{u"30"}, u"10", "-110.000000"},
        {{u"-110"}, u"-200", "-200"},
        {{u"30", u"-110"}, u"10", "10"},
        {{u"30", u"-110"}, u"30", "29.000000"},
        {{u"30", u"-110", u"-5", u"-4"}, u"-5", "-3.000000"},
        {{u"30", u"-110", u"0", u"-1"}, u"0", "-2.000000"}, // and not to and fro
        {{u"30", u"-110"}, u"400", "400"},
        {{u"30", u"-110", u"60"}, u"400", "60.000000"},
    };
    const Host host("trunnion5"); // whose axis A goes from -110 to 30 degrees
    for (const auto& [taken, angle, checked] : cases)
    {
        HostScheme scheme;
        scheme.SetDrawMode(Scheme::FirstRotaryAxis);
        for (misc::vxstring value : taken)
            scheme.AddRGB(value, 0, 0, 0);
        // The checks rewrite their argument, so they get a copy and the angle stays as it was for
        // the message.
        misc::vxstring value = angle;
        scheme.CheckForFloating(value);
        scheme.CheckForAngle(value);
        EXPECT_EQ(value.ToAscii(), checked) << angle.ToAscii() << " beside " << taken.size();
    }
    misc::vxstring value = u"1";
    // A new scheme has no draw mode that would name an axis, so there are no limits to look up,
    // even with a machine loaded.
    EXPECT_THAT([&] { HostScheme().CheckForAngle(value); },
                tests::Raises(121, u"Could not retrieve the specified axis!"));
}

/// Lengths stay as long as they are, also in files and in settings that the host has made himself. So do those by which
/// turns are measured: 5 degrees a millimetre are 127 an inch.
TEST_F(Toolpaths, GoWithTheUnitsOfTheJob)
{
    // Gives five values in a fixed order: the last entry of the current and of the default scheme
    // for segment lengths, that of the scheme for axis changes, the length of the tool axis and
    // the layer thickness.
    const auto writeLengths = [&]
    {
        const tpgraphic::vxToolpathGraphicIniParams& settings = manager.GetIniParams();
        const auto write = [](double length) { return misc::ToString(length, 3) + u" "; };
        const auto getLongest = [](const Scheme& scheme)
        { return misc::FromString<double>(scheme.GetColorList().back().first); };
        return write(getLongest(*host.facade.GetToolpathColorScheme(Scheme::SegmentLength))) +
               write(getLongest(*manager.GetDefaultColorScheme(Scheme::SegmentLength))) +
               write(getLongest(*host.facade.GetToolpathColorScheme(Scheme::ToolAxisChange))) +
               write(settings.GetToolAxisLength()) + write(settings.GetManualLayerThickness());
    };
    const misc::vxstring inMillimetres = u"3.000 3.000 5.000 10.000 1.000 ";
    // Lengths are divided by 25.4: 3 becomes 0.118, 10 becomes 0.394 and 1 becomes 0.039.
    const misc::vxstring inInches = u"0.118 0.118 127.000 0.394 0.039 ";
    const tests::TemporaryFolder folder;
    const misc::vxstring file = misc::vxFileName((folder.Path() / "toolpaths.ini").string(), false).GetFullPath();
    const tpgraphic::vxToolpathGraphicIniParams builtIn;

    EXPECT_EQ(writeLengths(), inMillimetres);
    host.facade.LoadOperations(
        tests::MakeOperations(tests::sampleJobs[0]), measures::vxUnitsFactory::Inch, nullptr, nullptr);
    EXPECT_EQ(writeLengths(), inInches);
    manager.GetIniParams().WriteIni(u"startup", file);
    // These settings were made in millimetres and are converted when they are handed over,
    // although the job was loaded before.
    manager.SetIniParams(builtIn);
    EXPECT_EQ(writeLengths(), inInches);
    manager.ResetColorSchemeList();
    EXPECT_EQ(writeLengths(), inInches);
    manager.GetIniParams().ReadIni(u"startup", file);
    EXPECT_FLOAT_EQ(manager.GetIniParams().GetToolAxisLength(), 10 / 25.4F);
    manager.SetIniParams(builtIn);

    host.Load(tests::sampleJobs[0]);
    EXPECT_EQ(writeLengths(), inMillimetres);
    // The file was written during the job in inches and is now read during one in millimetres, so
    // the length has to come back as 10 and not as 0.394.
    manager.GetIniParams().ReadIni(u"startup", file);
    EXPECT_NEAR(manager.GetIniParams().GetToolAxisLength(), 10, 1e-4);
    EXPECT_EQ(builtIn.GetColorSchemeList().GetToolpathColorScheme(Scheme::SegmentLength)->GetColorList().back().first,
              u"3.000000")
        << "the host's own stay as they are";
}

TEST(ToolpathSettings, ComeFromTheFileOfTheHost)
{
    const tests::TemporaryFolder folder;
    const misc::vxstring file = misc::vxFileName((folder.Path() / "toolpaths.ini").string(), false).GetFullPath();
    tpgraphic::vxToolpathGraphicIniParams settings;
    settings.SetDrawMode(Scheme::Height);
    settings.SetSegmentsAfterTool(7);
    // Must be written before the host is made, under the key from which the host reads its
    // settings at the start.
    settings.WriteIni(vxRovanIniParams::GetCurrentSettingsKey(), file);

    vxRovanStartUpParams params = tests::WithoutChecks();
    params.SetToolpathGraphicIniFileName(file);
    const Host host("mill3", params);
    EXPECT_EQ(host.facade.GetToolpathManager()->GetIniParams().GetDrawMode(), Scheme::Height);
    EXPECT_EQ(host.facade.GetToolpathManager()->GetIniParams().GetSegmentsAfterTool(), 7U);
}

/// A handler may end the simulation, and with it the toolpaths of which it hears.
TEST(ToolpathInterface, MayEndWhileItWorks)
{
    struct Ending final : vxRovanPluginNotificationHandler
    {
        void OnChangedToolpathGraphic() override { vxRovanFacade::Destroy(); }
    };
    Host host("mill3");
    host.Load(tests::sampleJobs[0]);
    host.facade.RegisterNotificationHandler(misc::MakeAutoPointer<Ending>());
    // The pointer returned here is gone at the end of the line, so unlike in the fixture nothing
    // in this test keeps the manager alive while RefreshColoring calls the handler.
    Manager& manager = *host.facade.GetToolpathManager();
    manager.GetIniParams().SetDrawMode(Scheme::Feed);
    manager.RefreshColoring();
    EXPECT_FALSE(host.facade.GetToolpathManager());
}

TEST(ToolpathInterface, OutlivesTheSimulation)
{
    // Declared outside the block so that both pointers outlast the host, which ends with it.
    misc::vxAutoPointer<vxRovanToolpathGraphicIf> toolpaths;
    misc::vxAutoPointer<Manager> manager;
    {
        Host host("mill3");
        host.Load(tests::sampleJobs[0]);
        manager = host.facade.GetToolpathManager();
        toolpaths = host.facade.GetToolpathGraphicInterface();
        toolpaths->RenderSingleOperation();
    }
    // Calls after the end must do no harm and change nothing: the mode read at the end is still
    // the one set while the host lived.
    toolpaths->RenderAllOperations();
    toolpaths->RenderLeads(false);
    manager->RefreshColoring();
    EXPECT_FALSE(manager->EnsureToolpathGraphic());
    EXPECT_EQ(manager->GetMoveColor(nullptr, 1), misc::vxColor());
    EXPECT_EQ(manager->GetIniParams().GetRenderingMode(), Settings::Mode::SingleOperation);
}

} // namespace
