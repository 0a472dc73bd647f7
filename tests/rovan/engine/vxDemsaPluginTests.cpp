/*
 * Runs the shell with its engine switched on and checks that the engine follows the machine, finds
 * the same contacts and cuts the same stock as the simulation does. The sample tests are repeated
 * for six machines; ExpectSameMachine compares every part that has a node, and ListPairs feeds the
 * engine's own collision checks. CuttingTwice keeps two stocks, one cut by the verification and
 * one by the engine, whose volumes are measured against each other after runs and jumps. The last
 * two tests use a plugin without a shell, to show what it does before PowerOn and how suspended
 * picture updates are counted.
 */
#include <rovan/engine/vxDemsaPlugin.h>
#include <rovan/host/HostedSimulation.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>

#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <gtest/gtest.h>

#include <samples/handover/HandOver.h>
#include <samples/simulate/Programme.cpp> // reads what lies beside the sample machines
#include <tests/rovan/machine/scripts/ScriptFolder.h>
#include <tests/rovan/verification/stock/CutStock.h>
#include <tests/support/Solids.h>

#include <set>

namespace
{

using rovan::mkdObjectType;
using Contacts = std::set<std::string>;
using NamePairs = std::vector<std::pair<misc::vxstring, misc::vxstring>>;

vxRovanOperationsProgramme::Operations ReadSample(const std::string& machine, const std::string& programme)
{
    const std::string folder = tests::DataFile("../samples/machines/" + machine).string() + "/";
    return ReadProgramme((folder + programme).c_str(), (folder + machine + ".xml").c_str()).GetOperations();
}

vxRovanStartUpParams MakeParams(bool hasEngine, vxRovanCollisionDetectionParameters::CollisionDetectionMode mode =
                                                    vxRovanCollisionDetectionParameters::Discrete)
{
    vxRovanCollisionDetectionParameters parameters;
    parameters.SetMode(mode);
    vxRovanStartUpParams params;
    params.SetCollisionDetectionParameters(parameters);
    params.SetCollControlEnabled(true);
    params.SetCoreEngine(hasEngine ? 1 : 0);
    return params;
}

/// Gathers what the engine finds.
class Listener final : public vxRovCollisionCheckerNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        contacts.insert(event.GetFirstObjectId().ToAscii() + "/" + event.GetSecondObjectId().ToAscii());
    }

    Contacts contacts;
};

/// The machine's own pairs of which the engine has both parts. Tools are there to cut stocks.
NamePairs ListPairs(vxRovanShell& shell)
{
    const auto isKnown = [&](const misc::vxstring& name)
    { return shell.GetEngine()->GetKinematicTreeAdapter().FindNodeByName(name).IsValidHandle(); };
    NamePairs pairs;
    for (const auto& [name, group] : shell.GetMachineDefinitionHolder().GetMachineDefinition()->GetCollisionGroups())
        for (const misc::vxstring& first : group.firstSide.GetNames())
            for (const misc::vxstring& second : group.secondSide.GetNames())
                if (isKnown(first) && isKnown(second))
                    pairs.emplace_back(first, second);
    return pairs;
}

/// The engine has the parts of the machine where these are.
void ExpectSameMachine(vxRovanShell& shell)
{
    const rovan::vxDemsaPlugin& engine = *shell.GetEngine();
    engine.Synchronize();
    for (const auto& [name, entry] : shell.GetKinematicsProcessor().GetObjectMap())
    {
        const rovan::vxDemsaPlugin::Node node = engine.GetNode(*entry.position->GetValue());
        // Some objects have no node in the engine, and those are passed over. For the others both
        // the name and all 16 matrix elements are compared, the latter within 1e-3.
        if (!node.IsValidHandle())
            continue;
        EXPECT_EQ(node.GetName(), name);
        for (std::size_t element = 0; element < 16; ++element)
            EXPECT_NEAR(
                node.GetGlobalMatrix()[element], shell.GetKinematicsProcessor().GetObjectTransform(name)[element], 1e-3)
                << name.ToAscii();
    }
}

class EngineOnSamples : public testing::TestWithParam<const char*>
{
protected:
    void SetUp() override
    {
        // GetParam() is a C string, so one side is made a std::string to compare the text and not
        // the pointers. A skip raised in SetUp keeps the test body from running.
        if (GetParam() == std::string("hood3")) // its scripts lift the hood
            tests::SkipWithoutPython();
    }
};

INSTANTIATE_TEST_SUITE_P(Samples, EngineOnSamples,
                         testing::Values("mill3", "trunnion5", "gantry5", "millturn", "wireedm", "hood3"),
                         [](const auto& info) { return std::string(info.param); });

TEST_P(EngineOnSamples, MovesAndTouchesByItselfAsTheSimulation)
{
    for (const char* const programme : {"clean.txt", "crash.txt"})
    {
        SCOPED_TRACE(programme);
        tests::Simulation simulation(GetParam(), MakeParams(true));
        rovan::vxDemsaPlugin& engine = *simulation.shell.GetEngine();
        Contacts heard;
        simulation.listener.react = [&](const std::string& words)
        {
            if (words.starts_with("collision "))
                heard.insert(words.substr(words.find(' ') + 1));
        };
        simulation.Load(ReadSample(GetParam(), programme));
        Listener found;
        Contacts known;
        const auto look = [&]
        {
            ExpectSameMachine(simulation.shell);
            // The pairs are listed anew at each look, since the parts that the engine holds may
            // change with a move. known collects all pairs asked for during the run, so that the
            // simulation's contacts can be narrowed to them later.
            engine.RemoveCollisionPairs();
            for (const auto& [first, second] : ListPairs(simulation.shell))
            {
                engine.AddCollisionPair(first, second);
                known.insert(first.ToAscii() + "/" + second.ToAscii());
            }
            // The handler is set just for this check, so found holds what the check itself tells
            // and nothing from the moves in between.
            engine.SetCollisionHandler(&found);
            engine.CheckCollisions();
            engine.SetCollisionHandler(nullptr);
        };
        for (look(); simulation.shell.IsNextMoveAvailable(); look())
            simulation.shell.GoToNextMove();
        const auto isUnknown = [&](const std::string& pair)
        {
            // The simulation may name a pair in the other order. "vice/tool" splits at 4 and is
            // also sought as "tool/vice".
            const std::size_t middle = pair.find('/');
            return !known.contains(pair) && !known.contains(pair.substr(middle + 1) + "/" + pair.substr(0, middle));
        };
        std::erase_if(heard, isUnknown);
        const auto sort = [](const Contacts& contacts)
        {
            Contacts sorted;
            for (const std::string& pair : contacts)
            {
                const std::size_t middle = pair.find('/');
                // Of the two spellings the alphabetically smaller one is kept: "vice/tool" and
                // "tool/vice" both become "tool/vice", and the order of the parts no longer
                // matters.
                sorted.insert(std::min(pair, pair.substr(middle + 1) + "/" + pair.substr(0, middle)));
            }
            return sorted;
        };
        EXPECT_EQ(sort(found.contacts), sort(heard));
        // The clean programme must leave no contact. The crash programme may be without one too,
        // since its contacts can all lie in pairs unknown to the engine.
        EXPECT_TRUE(heard.empty() || programme == std::string_view("crash.txt"));
    }
}

TEST_P(EngineOnSamples, HasTheMachineAsItIsEdited)
{
    tests::Simulation simulation(GetParam(), MakeParams(true));
    vxRovanShell& shell = simulation.shell;
    rovan::vxMachineKinematicsProcessor& processor = shell.GetKinematicsProcessor();
    for (const auto units : {measures::vxUnitsFactory::Metric, measures::vxUnitsFactory::Inch})
    {
        shell.LoadOperations(ReadSample(GetParam(), "clean.txt"), units, {}, nullptr);
        shell.GoToNextMove();
        ExpectSameMachine(shell);
    }
    shell.UnloadSimulation();
    ExpectSameMachine(shell);

    const rovan::mkdKinematicObject& last = *processor.GetObjectsTopDown().back().object;
    // Taken as a copy, because last refers to an object that the removal may destroy.
    const misc::vxstring name = last.GetName();
    processor.RemoveObject(name);
    ExpectSameMachine(shell);
    EXPECT_FALSE(shell.GetEngine()->GetKinematicTreeAdapter().FindNodeByName(name).IsValidHandle());

    // Two definitions follow each other in the same shell, so the engine has to drop the old parts
    // and take up the new ones both times. Moving X afterwards shows that the new nodes are linked
    // to the new axes.
    for (const char* const next : {"millturn", "mill3"})
    {
        vxIMachineStream stream(
            misc::vxFileName(tests::DataFile(std::string("../samples/machines/") + next + "/" + next + ".xml").string(),
                             false)
                .GetFullPath());
        shell.GetMachineDefinitionHolder().SetDisplayUnits(measures::vxUnitsFactory::Inch);
        shell.LoadMachineDefinition(stream, nullptr);
        shell.ApplyAxisValue(u"X", 1);
        ExpectSameMachine(shell);
    }
}

/// What both find is told once.
TEST_P(EngineOnSamples, IsHeardOfTheSameWithTheEngine)
{
    for (const auto mode : {vxRovanCollisionDetectionParameters::Discrete,
                            vxRovanCollisionDetectionParameters::Dynamic,
                            vxRovanCollisionDetectionParameters::Interpolated})
    {
        std::string heard[2];
        for (const bool hasEngine : {false, true})
        {
            tests::Simulation simulation(GetParam(), MakeParams(hasEngine, mode));
            simulation.Load(ReadSample(GetParam(), "crash.txt"));
            simulation.Run();
            heard[hasEngine] = simulation.listener.Take();
        }
        EXPECT_EQ(heard[1], heard[0]);
    }
}

/// A simulation that cuts its stocks, with an engine that has stocks of its own.
struct CuttingTwice
{
    explicit CuttingTwice(const std::string& machine)
    {
        const std::string file = "../samples/machines/" + machine + "/" + machine + ".xml";
        vxIMachineStream stream(misc::vxFileName(tests::DataFile(file).string(), false).GetFullPath());
        shell.LoadMachineDefinition(stream, nullptr);
        shell.EnableVerification(true);
    }

    // This and GoToEnd are const although they change the simulation: shell is a reference member,
    // and const does not reach what it refers to.
    void Load(const vxRovanOperationsProgramme& programme) const
    {
        // After loading the engine's stock is still uncut, which is why the tests read the whole
        // volume right after Load.
        shell.LoadOperationsProgramme(programme, nullptr, {}, false);
        shell.BroadcastToolPathLoadedSignal(nullptr);
    }
    void GoToEnd() const
    {
        while (shell.IsNextMoveAvailable())
            shell.GoToNextMove();
    }

    [[nodiscard]] double GetVolumeInEngine(const misc::vxstring& stock) const
    {
        const demsa::vxStockNode node = shell.GetEngine()->GetKinematicTreeAdapter().FindNodeByName(stock);
        return tests::GetVolume(*node.GetStockMesh());
    }
    void ExpectSameStock(const misc::vxstring& stock, double whole) const
    {
        // Here left is the volume that the verification has kept. The engine may differ by 2
        // percent of what was removed, not of the whole: with 1000 before and 900 left, 100 are
        // gone and the tolerance is 2. EXPECT_GT comes first, because with nothing removed the
        // comparison would say nothing about cutting.
        const double left = tests::GetVolume(*shell.GetVerification()->FindStock(stock)->GetMesh());
        EXPECT_GT(whole - left, 0);
        EXPECT_NEAR(GetVolumeInEngine(stock), left, 0.02 * (whole - left)) << stock.ToAscii();
    }

    // Must stand before shell, whose reference is bound from it in the order of declaration.
    std::shared_ptr<HostedSimulation> simulation = std::make_shared<HostedSimulation>(MakeParams(true), 0, false);
    vxRovanShell& shell = simulation->shell;
};

TEST_P(EngineOnSamples, CutsTheSameStock)
{
    const CuttingTwice cutting(GetParam());
    cutting.Load(vxRovanOperationsProgramme(ReadSample(GetParam(), "clean.txt")));
    const double whole = cutting.GetVolumeInEngine(u"stock");
    cutting.GoToEnd();
    cutting.ExpectSameStock(u"stock", whole);
    cutting.shell.RestartSimulation();
    EXPECT_EQ(cutting.GetVolumeInEngine(u"stock"), whole);
}

TEST(EnginePlugin, CutsWhatLiesBetweenJumps)
{
    const CuttingTwice cutting("gantry5");
    cutting.Load(vxRovanOperationsProgramme(ReadSample("gantry5", "clean.txt")));
    const double whole = cutting.GetVolumeInEngine(u"stock");
    // The jumps go forward to 0.6, back to 0.3 and forward to 0.9. On the way back the engine has
    // to regain the material that was cut after 0.3, and on a jump forward it has to cut along the
    // moves skipped over.
    for (const double place : {0.6, 0.3, 0.9})
    {
        cutting.shell.SetCurrentMoveBySimulationProgression(place);
        cutting.ExpectSameStock(u"stock", whole);
    }
    cutting.shell.GoToNextOperation(); // or to the last move
    cutting.ExpectSameStock(u"stock", whole);

    cutting.shell.RestartSimulation();
    const auto programme = cutting.shell.GetProgramme();
    // Goes to moves 2, 4, 6 and so on, so one move is jumped over each time. The tolerance is a
    // thousandth of the whole stock here, as the first moves may have removed nothing yet and a
    // share of that would be zero.
    for (std::uint32_t number = 2; number <= programme->GetTotalMoveEntryCount(); number += 2)
    {
        cutting.shell.GetWalk().SetCurrentMove(programme->GetMoveByNciNumber(number));
        EXPECT_NEAR(cutting.GetVolumeInEngine(u"stock"),
                    tests::GetVolume(*cutting.shell.GetVerification()->FindStock(u"stock")->GetMesh()),
                    0.001 * whole)
            << number;
    }
}

/// Somebody has moved the tool into the material, where no move of the programme has taken it.
TEST(EnginePlugin, CutsNothingOnTheWayBack)
{
    // The sum is -322, a value for Z. The programme itself names just X and Y, so none of its
    // moves asks for this depth.
    constexpr float Deep = 108 - 420 - 10; // below the top of the stock
    const CuttingTwice cutting("mill3");
    vxRovanShell& shell = cutting.shell;
    cutting.Load(vxRovanOperationsProgramme(
        {tests::MakeOperation({u"X", u"Y"}, {{{-30, -20}}, {{0, -20}}, {{30, -20}}}, tests::MakeEndMill(10))}));
    const double whole = cutting.GetVolumeInEngine(u"stock");
    shell.GoToNextMove();
    ProgrammeWalk& walk = shell.GetWalk();
    const auto& operation = shell.GetProgramme()->GetOperations().front();
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"a look at the start", [&] { walk.MakeDetour([&] { walk.GoToStart(); }); }},
        {"a look along the toolpath",
         [&]
         {
             walk.MakeDetour(
                 [&]
                 {
                     // Inside the detour the axes are also driven to X 30 at the deep Z; neither
                     // this nor the return from it may cut.
                     walk.SetCurrentOperation(*operation, false);
                     shell.GetKinematicsProcessor().ApplyAllAxesValues(
                         std::array<misc::vxstring, 3>{u"X", u"Y", u"Z"}, std::array{30.0F, -20.0F, Deep}, true);
                 });
         }},
        {"to the first move", [&] { walk.SetCurrentMove(shell.GetProgramme()->GetMoveByNciNumber(1)); }},
        {"to the first move once more", [&] { walk.SetCurrentMove(shell.GetProgramme()->GetMoveByNciNumber(1)); }},
        {"a restart", [&] { shell.RestartSimulation(); }},
    };
    for (const auto& [name, go] : ways)
    {
        // The tool is put at X 10 and deep in Z before each way. The second trip to the first move
        // starts with the walk already at that move, so only the axes have to come back.
        shell.ApplyAxisValue(u"X", 10);
        shell.ApplyAxisValue(u"Z", Deep);
        go();
        EXPECT_NEAR(cutting.GetVolumeInEngine(u"stock"), whole, 1) << name;
    }
}

/// While the sub spindle goes on with it.
TEST(EnginePlugin, KeepsWhatIsCutOfAPartThatIsHandedOver)
{
    const CuttingTwice cutting("millturn");
    cutting.Load(handover::MakeProgramme());
    const double whole = cutting.GetVolumeInEngine(u"first_stock");
    cutting.GoToEnd();
    cutting.ExpectSameStock(u"first_stock", whole);
    // The second stock is measured against the first one's whole volume, so the two must start out
    // equally large.
    cutting.ExpectSameStock(u"second_stock", whole);
    cutting.shell.RestartSimulation();
    EXPECT_EQ(cutting.GetVolumeInEngine(u"first_stock"), whole);
}

TEST(EnginePlugin, DoesNothingWhileItIsOff)
{
    rovan::vxDemsaPlugin plugin;
    {
        const rovan::vxDemsaVisualSyncGuard guard(plugin);
        EXPECT_FALSE(plugin.IsVisualAxisSyncSuspended());
    }
    plugin.SetCuttingDisabled(false);
    plugin.EnableCutting(true);
    plugin.ResetStockToInitial();
    plugin.AddCollisionPair(u"a", u"b");
    plugin.CheckCollisions();
    plugin.Synchronize();
    EXPECT_FALSE(plugin.IsPoweredOnWithoutVisualization());
    EXPECT_EQ(plugin.GetKinematicsProcessor(), nullptr);
    EXPECT_THROW(static_cast<void>(plugin.GetKinematicTreeAdapter()), misc::vxException);

    plugin.PowerOn(false);
    EXPECT_TRUE(plugin.IsPoweredOnWithoutVisualization());
    try
    {
        // A second PowerOn fails even with the other argument, and the first choice stays in
        // force. ADD_FAILURE is reached just when nothing is thrown.
        plugin.PowerOn(true);
        ADD_FAILURE();
    }
    catch (const misc::vxException& error)
    {
        EXPECT_EQ(error.GetMessage(), u"rovan::vxDemsaPlugin::PowerOn: DemsaInstance was already powered on");
    }
    EXPECT_TRUE(plugin.IsPoweredOnWithoutVisualization());
}

TEST(EnginePlugin, HoldsItsPictureBackUntilTheLastGuardHasGone)
{
    rovan::vxDemsaPlugin plugin;
    plugin.PowerOn(true);
    EXPECT_FALSE(plugin.IsPoweredOnWithoutVisualization());
    rovan::vxMachineKinematicsProcessor& processor = *plugin.GetKinematicsProcessor();
    const auto axis = misc::MakeAutoPointer<rovan::mkdTranslationalAxis>(
        u"X", rovan::mkdAxis::Point{1, 0, 0}, measures::vxUnitsFactory::Metric);
    const auto transform =
        misc::MakeAutoPointer<rovan::mkdCoordinateTransform>(u"table", measures::vxUnitsFactory::Metric);
    processor.AddObject(axis, nullptr);
    processor.AddObject(transform, axis);
    const auto move = [&](float value)
    {
        // The visual matrix has to follow the axis within the step itself, as no Synchronize is
        // called here.
        processor.UpdateAxesValues(std::array<misc::vxstring, 1>{u"X"}, std::array{value}, true);
        return plugin.GetNode(*transform).GetGlobalVisualMatrix().GetTranslation().x;
    };
    EXPECT_EQ(move(1), 1);
    // This resume without a suspension must not count below zero, or the guards that follow would
    // fail to suspend.
    plugin.ResumeVisualAxisSync(); // nothing to resume
    {
        const rovan::vxDemsaVisualSyncGuard outer(plugin);
        {
            const rovan::vxDemsaVisualSyncGuard inner(plugin);
            EXPECT_EQ(plugin.GetNode(*transform).GetGlobalVisualMatrix().GetTranslation().x, 1);
        }
        // The inner guard has gone but the outer one still holds, so suspensions are counted and
        // not just switched on and off.
        EXPECT_TRUE(plugin.IsVisualAxisSyncSuspended());
        EXPECT_EQ(plugin.GetNode(*transform).GetGlobalMatrix().GetTranslation().x, 1);
    }
    EXPECT_FALSE(plugin.IsVisualAxisSyncSuspended());
    EXPECT_EQ(move(2), 2);
}

} // namespace
