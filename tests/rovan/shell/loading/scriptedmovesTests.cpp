/*
 * Tests what Python scripts named by a machine definition do to the moves of a job. A modifier
 * changes moves in place and an inserter returns moves to add; both can ask for axes that the host
 * doesn't name, which then appear as further values of the moves. The fixture writes a small
 * machine with such scripts, loads it, and compares the programme or the axis values with expected
 * numbers. Other tests follow the scripts through snapshots, copies, changed units, Python errors,
 * stopping by the user and a machine that replaces another during loading.
 */
#include <samples/handover/HandOver.h>

#include <tests/rovan/machine/scripts/ScriptFolder.h>
#include <tests/rovan/machine/v2xml/MachineFolder.h>
#include <tests/rovan/notify/ProgressWindow.h>
#include <tests/rovan/shell/Simulation.h>
#include <tests/rovan/verification/plugin/CuttingHost.h>

#include <cadcam/posted/vxArcAttribute.h>

#include <gmock/gmock.h>

namespace
{

using namespace tests;
using testing::ElementsAre;
using testing::HasSubstr;
using Moves = std::vector<std::vector<float>>;

constexpr auto ProcessMove = "ProcessMove(self, programme, operation, move)";
// Returns the moves to add, or None to leave the programme as it is.
constexpr auto GetNewMoves = "GetNewMoves(self, programme, operation, move, following)";

/// A machine with the axes X, Z and W, and with scripts.
struct ScriptedMoves : ScriptTest
{
    void LoadMachine(const std::string& modifier, const std::string& inserter = {})
    {
        std::string elements = R"(<geometry name="tool" objtype="tool"/>)";
        // The axes start at 4, so a 4 in the expectations below stands for an axis that nothing
        // has moved.
        for (const char* const axis : {"X", "Z", "W"})
            elements += "<axis id=\"" + std::string(axis) +
                        R"(" type="translation" x="1" y="0" z="0" minvalue="-500" maxvalue="500" initial_value="4"/>)";
        const auto add = [&](const std::string& name, const std::string& source, const std::string& type)
        {
            // An empty source leaves the script out, so LoadMachine({}) gives a machine without
            // any.
            if (source.empty())
                return;
            WriteBytes(machine.GetSystemPath(name), source);
            elements += "<preprocessor fileName=\"" + name + R"(" instance="script" type=")" + type + "\"/>";
        };
        add("modifier.py", modifier, "modifier");
        add("inserter.py", inserter, "inserter");
        machine.Write(elements);
        vxIMachineStream stream(machine.GetPath());
        simulation.shell.LoadMachineDefinition(stream, &window);
    }

    /// A copy of a sample machine, with a script.
    [[nodiscard]] misc::vxstring CopyMachine(const std::string& name, const std::string& script,
                                             const std::string& type) const
    {
        const std::filesystem::path copy = folder.Path() / name;
        // Without the recursive option only files directly in the folder are copied. Files that
        // are already there make this throw, so use each name once per test folder.
        std::filesystem::copy(DataFile("../samples/machines/" + name), copy);
        WriteBytes(copy / "script.py", script);
        std::string definition = ReadBytes(copy / (name + ".xml"));
        // The element has to go inside the root, hence before its closing tag. If the tag isn't
        // found, insert throws std::out_of_range.
        definition.insert(definition.find("</machine_definition>"),
                          R"(<preprocessor fileName="script.py" instance="script" type=")" + type + "\"/>");
        WriteBytes(copy / (name + ".xml"), definition);
        return misc::vxFileName((copy / (name + ".xml")).string(), false).GetFullPath();
    }

    // The host names X and Z only, so each move gives two values, and W is known to the machine
    // alone.
    static SampleJob MakeJob(std::vector<Moves> operations) { return {"mill3", {u"X", u"Z"}, std::move(operations)}; }

    [[nodiscard]] std::vector<Moves> GetMoves()
    {
        std::vector<Moves> all;
        for (const auto& operation : simulation.shell.GetProgramme()->GetOperations())
        {
            Moves& moves = all.emplace_back();
            // Takes all the values of a move, including those for axes that a script has added
            // behind the host's own.
            for (const auto& move : operation->moves)
                moves.emplace_back(move.GetAxisValues().begin(), move.GetAxisValues().end());
        }
        return all;
    }

    MachineFolder machine;
    ProgressWindow window;
    Simulation simulation{"mill3"};
};

TEST_F(ScriptedMoves, ChangeTheProgrammeAndAllThatIsMovedByHand)
{
    // The list names the axes that the script works with. W isn't among the host's, so it becomes
    // the third value of each move: 2 * 10 = 20 for the second one.
    LoadMachine(MakeScript("['X', 'W']", ProcessMove, "move['axisValue']['W'] = 2 * move['axisValue']['X']"));
    simulation.Load(MakeJob({{{0, 0}, {10, 5}}, {{20, 5}}}));
    const std::vector<Moves> moves{{{0, 0, 0}, {10, 5, 20}}, {{20, 5, 40}}};
    EXPECT_EQ(GetMoves(), moves);
    // Loading already puts the machine at the first move, where W is 2 * 0, and no longer at its
    // initial 4.
    EXPECT_EQ(simulation.GetAxisValue(u"W"), 0);
    simulation.Run();
    EXPECT_EQ(simulation.GetAxisValue(u"W"), 40);

    vxEnrichedPostedMove move(2); // of the axes that the host knows of
    move.SetAxisValue(0, 30);
    simulation.shell.ApplyMove(move);
    EXPECT_EQ(simulation.GetAxisValue(u"W"), 60);

    simulation.shell.ApplyAxisValue(u"X", 12.1);
    EXPECT_EQ(simulation.GetAxisValue(u"X"), 12.1);
    // X keeps the double it was given, but W went through the script as a float, so it is compared
    // as one.
    EXPECT_FLOAT_EQ(static_cast<float>(simulation.GetAxisValue(u"W")), 24.2F);
    simulation.shell.ApplyAxisValue(u"W", 3); // which the script won't have, but the user does
    EXPECT_EQ(simulation.GetAxisValue(u"W"), 3);
    simulation.shell.ApplyAxisValue(u"X", 50, true);
    // With the last argument true the script has no say: otherwise W would now be 2 * 50 = 100.
    EXPECT_EQ(simulation.GetAxisValue(u"W"), 3);
}

TEST_F(ScriptedMoves, StartTheMachineElsewhereAndHearOfItsEnd)
{
    const std::string file = (folder.Path() / "end.txt").string();
    // Start changes the axes it is given in place, and End writes the axes it gets to a file, the
    // only way to see from here that it ran.
    LoadMachine(MakeScript("[]", ProcessMove, "pass") + "def Start(axes): axes['Z'] = 10\n" + "def End(axes): open('" +
                file + "', 'w').write(repr(sorted(axes.items())))\n" +
                "script.OnMachineLoaded = Start\nscript.OnClose = End\n");
    EXPECT_EQ(simulation.GetAxisValue(u"Z"), 10);
    simulation.shell.NotifyShutdown();
    EXPECT_EQ(ReadBytes(file), "[('W', 4.0), ('X', 4.0), ('Z', 10.0)]");
}

/// Its axes keep their places when it gets other units.
TEST_F(ScriptedMoves, StartTheMachineOnce)
{
    // W tells which units the script was given: 4 for "inch" and 6 for "metric". Z goes from 4 to
    // 14 on loading; a second call of Start would make it 24.
    LoadMachine(MakeScript("['W']", ProcessMove, "move['axisValue']['W'] = len(programme['units'])") +
                "def Start(axes): axes['Z'] += 10\nscript.OnMachineLoaded = Start\n");
    const auto operations = MakeOperations({"mill3", {u"X"}, {Moves(1, {0})}});
    for (const auto& [units, factor, name] : {std::tuple(measures::vxUnitsFactory::Inch, 25.4, "inch"),
                                              std::tuple(measures::vxUnitsFactory::Metric, 1.0, "metric")})
    {
        simulation.shell.LoadOperations(operations, units, {}, nullptr);
        // In inches Z reads 14 / 25.4, about 0.551, so the factor brings both rounds back to 14.
        EXPECT_NEAR(simulation.GetAxisValue(u"Z") * factor, 14, 1e-5) << name;
        EXPECT_EQ(simulation.GetAxisValue(u"W"), std::strlen(name));
    }
}

TEST_F(ScriptedMoves, CutTheStock)
{
    const misc::vxstring deeper =
        CopyMachine("mill3", MakeScript("['Z']", ProcessMove, "move['axisValue']['Z'] -= 4"), "modifier");
    const auto cut = [](const misc::vxstring& machineFile, float depth)
    {
        const vxRovanOperationsProgramme::Operations slot{
            MakeOperation({u"X", u"Y", u"Z"},
                          {{{-70, 0, Above}, true}, {{-70, 0, Top - depth}}, {{70, 0, Top - depth}}},
                          MakeEndMill(10))};
        CuttingHost host(slot);
        // Replaces the machine that the host was made with. It has to come before the job is
        // loaded, since the scripts work on the moves at that time.
        host.host.facade.LoadMachineDefinition(machineFile, nullptr);
        host.Load(slot);
        host.Run();
        return GetVolume(*host.GetMesh());
    };
    // The script lowers Z by 4, so a slot programmed 6 deep must leave the same stock as one of 10
    // without a script.
    EXPECT_EQ(cut(deeper, 6), cut(Host::GetMachineFile("mill3"), 10));
    // Rules out that the volumes above agree merely because nothing was cut.
    EXPECT_LT(cut(deeper, 6), cut(Host::GetMachineFile("mill3"), 6));
}

/// Axes that an operation doesn't name stand where those before have left them.
TEST_F(ScriptedMoves, LeaveTheOthersAsTheyAre)
{
    vxRovanOperationsProgramme::Operations operations = MakeOperations(MakeJob({{{0, 0}, {10, 5}}}));
    // Names X only, so its Z has to come from the end of the operation before, which is 5.
    operations.push_back(MakeOperations({"mill3", {u"X"}, {Moves(1, {20})}}).front());
    const std::vector<Moves> moves{{{0, 0}, {10, 5}}, {{20, 5}}};
    // Inserts nothing, but asks for Z. That alone must give the second operation a value for it.
    LoadMachine({}, MakeScript("['Z']", GetNewMoves, "return None"));
    simulation.Load(operations);
    EXPECT_EQ(GetMoves(), moves);
    LoadMachine(MakeScript("['Z']", ProcessMove, "pass"));
    simulation.Load(operations);
    EXPECT_EQ(GetMoves(), moves);

    LoadMachine({}, MakeScript("['Z']", GetNewMoves, "return None"));
    // An operation without moves has nothing to take Z from, so the axis stays at its initial 4.
    simulation.Load({"mill3", {u"X"}, {Moves()}});
    EXPECT_EQ(simulation.GetAxisValue(u"Z"), 4);
    EXPECT_ANY_THROW(simulation.shell.ApplyAxisValue(u"Q", 1)) << "the machine has none";
}

/// What streams do together is told move by move.
TEST_F(ScriptedMoves, StandBetweenThoseOfSeveralStreams)
{
    Simulation lathe("millturn");
    const vxRovanOperationsProgramme programme = handover::MakeProgramme();
    lathe.shell.LoadOperationsProgramme(programme, nullptr, {}, false);
    const std::uint32_t moveCount = lathe.shell.GetProgramme()->GetTotalMoveEntryCount();

    // Adds one move without axis values for each move of the programme, hence twice the count
    // below.
    vxIMachineStream stream(CopyMachine(
        "millturn", MakeScript("[]", GetNewMoves, "return {'newMovesList': [{'axisValue': {}}]}"), "inserter"));
    lathe.shell.LoadMachineDefinition(stream, nullptr);
    lathe.shell.LoadOperationsProgramme(programme, nullptr, {}, false);
    lathe.shell.BroadcastToolPathLoadedSignal(nullptr);
    EXPECT_EQ(lathe.shell.GetProgramme()->GetTotalMoveEntryCount(), 2 * moveCount);
    lathe.Run();
    EXPECT_EQ(lathe.GetNciNr(), 2 * moveCount);

    const auto saved = lathe.shell.GetSimulationSnapshot();
    vxIMachineStream unscripted(Host::GetMachineFile("millturn"));
    lathe.shell.LoadMachineDefinition(unscripted, nullptr);
    // The snapshot brings the inserted moves along, so their number holds on a machine without the
    // script.
    lathe.shell.LoadSimulation(*saved, nullptr, true);
    EXPECT_EQ(lathe.shell.GetProgramme()->GetTotalMoveEntryCount(), 2 * moveCount);
}

/// What the host says of its moves still holds for them.
TEST_F(ScriptedMoves, StandBesideThoseOfTheHost)
{
    // A forwardInsertion of 0 puts the new move before the one it was asked about, here the first
    // of each operation.
    LoadMachine({},
                MakeScript("['W']",
                           GetNewMoves,
                           "return {'newMovesList': [{'axisValue': {'W': 9}}], 'forwardInsertion': 0} "
                           "if move['relativeIndex'] == 0 else None"));
    vxRovanOperationsProgramme::Operations operations =
        MakeOperations(MakeJob({{{0, 0}, {10, 5}}, {{20, 5}, {30, 5}}}));
    // Counts through the whole programme: the third move is the first of this operation, which has
    // only two.
    operations.back().SetStopPositions({3});
    operations.front().SetIndexedStopCommands({2});
    simulation.Load(operations);
    // An inserted move takes X and Z from the move it precedes, so the second one is at 20 and not
    // at 10. Its W of 9 isn't passed on: the host's moves keep 4.
    const std::vector<Moves> moves{{{0, 0, 9}, {0, 0, 4}, {10, 5, 4}}, {{20, 5, 9}, {20, 5, 4}, {30, 5, 4}}};
    EXPECT_EQ(GetMoves(), moves);

    std::vector<std::uint32_t> stops;
    for (const auto& operation : simulation.shell.GetProgramme()->GetOperations())
        for (const auto& move : operation->moves)
            if ((move.GetAdditionalInfo() & opCollection::vxRovanCoreMove::StopMark) != 0)
                stops.push_back(move.GetNciNr());
    // With the insertions the host's moves 1 to 4 become 2, 3, 5 and 6, so the stops at 2 and 3
    // move to 3 and 5.
    EXPECT_THAT(stops, ElementsAre(3, 5));
}

/// The machine has no scripts there.
TEST_F(ScriptedMoves, GoIntoPresentations)
{
    LoadMachine(MakeScript("['X']", ProcessMove, "move['axisValue']['X'] += 1"));
    simulation.Load(MakeJob({{{0, 0}, {10, 5}}}));
    const auto saved = simulation.shell.GetSimulationSnapshot();
    LoadMachine({});
    simulation.shell.LoadSimulation(*saved, nullptr, true);
    // The snapshot holds moves that the script has already changed, and they stay so without it.
    EXPECT_EQ(GetMoves(), (std::vector<Moves>{{{1, 0}, {11, 5}}}));

    LoadMachine(MakeScript("['X']", ProcessMove, "pass") +
                "def Start(axes): axes['W'] = 10\nscript.OnMachineLoaded = Start\n");
    simulation.Load(MakeJob({{{0, 0}, {10, 5}}}));
    const misc::vxstring copy((folder.Path() / "copy.xml").string());
    simulation.shell.CopyMachineDefinition(copy);

    bool& runsScripts = simulation.shell.GetSettings().runsMachineScripts;
    // The copy must then bring the W of 10 by itself, since Start doesn't run when it is loaded.
    runsScripts = false;
    vxIMachineStream stream(copy);
    simulation.shell.LoadMachineDefinition(stream, &window);
    EXPECT_EQ(simulation.GetAxisValue(u"W"), 10);
    LoadMachine(MakeScript("['X']", ProcessMove, "move['axisValue']['X'] += 1"));
    runsScripts = true; // for other machines
    // Whether scripts run is settled when the machine is loaded. Turning them on later, or loading
    // a job in other units, doesn't wake those of this machine.
    simulation.shell.LoadOperations(
        MakeOperations(MakeJob({{{0, 0}, {10, 5}}})), measures::vxUnitsFactory::Inch, {}, nullptr);
    EXPECT_EQ(GetMoves(), (std::vector<Moves>{{{0, 0}, {10, 5}}}));
}

TEST_F(ScriptedMoves, FailWithTheirLineAndLeaveTheSimulationUsable)
{
    // Divides by zero at X = 10 only: the first move gives 1 / (0 - 10), and the second one fails.
    LoadMachine(MakeScript("['X']", ProcessMove, "move['axisValue']['X'] = 1 / (move['axisValue']['X'] - 10)"));
    std::string error;
    try
    {
        simulation.Load(MakeJob({{{0, 0}, {10, 5}}}));
    }
    catch (const misc::vxException& raised)
    {
        error = raised.GetMessageWithHistory().ToAscii();
    }
    EXPECT_THAT(error, HasSubstr("Python exception: float division by zero"));
    EXPECT_THAT(error, HasSubstr("ZeroDivisionError in line 6 of modifier.py"));
    // The job is dropped as a whole, including the move that went well.
    EXPECT_FALSE(simulation.shell.IsOperationsLoaded());

    simulation.Load(MakeJob({{{0, 0}, {11, 5}}}));
    simulation.Run();
    // The same script works with the next job: 1 / (11 - 10) = 1.
    EXPECT_EQ(simulation.GetAxisValue(u"X"), 1);
}

/// Some never end, and some of these won't be stopped either.
TEST_F(ScriptedMoves, CanBeStoppedByTheUser)
{
    const auto isStopped = [](const auto& work)
    {
        EXPECT_THAT(
            work,
            testing::Throws<misc::vxException>(testing::Property(
                &misc::vxException::GetMessage,
                testing::ResultOf([](const auto& text) { return text.ToAscii(); }, HasSubstr("Stopped by the user")))));
    };
    // The bare except swallows exceptions raised inside the try, so an interruption that arrives
    // there doesn't end the loop.
    const std::string endless = "\n        while move['axisValue']['X'] > 0:"
                                "\n            try:"
                                "\n                pass"
                                "\n            except:"
                                "\n                pass";
    // Stands in for the list of axes. Either asking for its length never ends, or the length is so
    // huge that going through the items doesn't.
    const std::string axes = "class Axes(object):\n"
                             "    def __getitem__(self, index): return 'X'\n"
                             "    def __len__(self):\n        ";
    window.isAborted = true;
    for (const std::string& script : {std::string("while True: pass\n"),
                                      axes + "while True: pass\n" + MakeScript("Axes()", ProcessMove, "pass"),
                                      axes + "return 2 ** 62\n" + MakeScript("Axes()", ProcessMove, "pass")})
        isStopped([&] { LoadMachine(script); });

    // Loads even though the window still says stop, because the loop is entered only for a move
    // with X above 0.
    LoadMachine(MakeScript("['X']", ProcessMove, endless));
    isStopped(
        [&]
        {
            simulation.shell.LoadOperations(
                MakeOperations(MakeJob({{{0, 0}, {10, 5}}})), measures::vxUnitsFactory::Metric, {}, &window);
        });
    // X is 0 and -1 here, so the loop is never entered, and the job shows that the simulation
    // still works.
    simulation.Load(MakeJob({{{0, 0}, {-1, 5}}}));
    EXPECT_TRUE(simulation.shell.IsOperationsLoaded());
}

/// A user who is tired of waiting opens another one, and then the script comes to its end.
TEST_F(ScriptedMoves, BelongToTheMachineThatIsLoadedMeanwhile)
{
    const MachineFolder tardy;
    const std::string sign = (folder.Path() / "done").string();
    // Waits for a file that appears only once another machine has been loaded.
    WriteBytes(tardy.GetSystemPath("tardy.py"),
               "import os\nwhile not os.path.exists('" + sign + "'): pass\n" +
                   MakeScript("['X']", ProcessMove, "move['axisValue']['X'] = 100"));
    tardy.Write(R"(<axis id="X" type="translation" x="1" y="0" z="0" initial_value="7"/>)"
                R"(<preprocessor fileName="tardy.py" instance="script" type="modifier"/>)");
    for (const std::string& modifier : {std::string(), MakeScript("['X']", ProcessMove, "move['axisValue']['X'] += 1")})
    {
        // Left from the round before, the file would let the script end without waiting.
        std::filesystem::remove(sign);
        window.onQuestion = [&]
        {
            LoadMachine(modifier);
            // Written after the other machine is in place, so the slow script finishes last.
            WriteBytes(sign, "");
        };
        vxIMachineStream stream(tardy.GetPath());
        simulation.shell.LoadMachineDefinition(stream, &window);
        // The initial 4 of the newer machine, not the 7 of the slow one, which must not take over
        // when it is done at last.
        EXPECT_EQ(simulation.GetAxisValue(u"X"), 4);
        simulation.Load(MakeJob({{{10, 5}}}));
        // Here 10 means no script and 11 the newer one; the slow script would have made it 100.
        EXPECT_EQ(GetMoves(), (std::vector<Moves>{{{modifier.empty() ? 10.0F : 11.0F, 5}}}));
    }
}

} // namespace
