/*
 * Plays sample programmes through the simulation and holds a bare collision engine against it, so
 * that both agree on where the parts stand and which of them touch. Follow rebuilds the engine's
 * nodes from the kinematics processor and compares the matrices; ListPairs then supplies the pairs
 * that the engine checks. Contacts from both sides are gathered as "first/second" strings, which
 * makes the two sets directly comparable. The last test runs the crash programme with either
 * engine setting and compares what the simulation's listener has taken down.
 */
#include <rovan/engine/describemachine.h>

#include <engines/simulation/vxEngine.h>

#include <gtest/gtest.h>

#include <samples/simulate/Programme.cpp> // reads what lies beside the sample machines
#include <tests/rovan/shell/Simulation.h>

#include <set>

namespace
{

using Contacts = std::set<std::string>;

struct Listener final : vxRovCollisionCheckerNotificationHandler
{
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        // The ids are joined just as the simulation's listener writes them, for instance
        // "tool/vice", because the two sets are compared without any sorting.
        heard.insert(event.GetFirstObjectId().ToAscii() + "/" + event.GetSecondObjectId().ToAscii());
    }

    Contacts heard;
};

vxRovanOperationsProgramme::Operations ReadSample(const std::string& machine, const std::string& programme)
{
    const std::string folder = tests::DataFile("../samples/machines/" + machine).string() + "/";
    return ReadProgramme((folder + programme).c_str(), (folder + machine + ".xml").c_str());
}

vxRovanStartUpParams CheckedWherePartsStand()
{
    vxRovanCollisionDetectionParameters parameters;
    parameters.SetMode(vxRovanCollisionDetectionParameters::Discrete);
    vxRovanStartUpParams params;
    params.SetCollisionDetectionParameters(parameters);
    params.SetCollControlEnabled(true);
    return params;
}

/// The machine's own pairs. Tools are there to cut stocks.
std::vector<demsa::vxEngine::NamePair> ListPairs(tests::Simulation& simulation)
{
    using rovan::mkdObjectType;
    const auto getType = [&](const misc::vxstring& name)
    { return simulation.shell.GetKinematicsProcessor().GetObjectMap().at(name).type; };
    // A pair may name the tool on either side, so this is asked twice below, with the names
    // swapped.
    const auto isCut = [&](const misc::vxstring& tool, const misc::vxstring& stock)
    { return getType(tool) == mkdObjectType::HeldTool && getType(stock) == mkdObjectType::StockGeometry; };
    std::vector<demsa::vxEngine::NamePair> pairs;
    for (const auto& [name, group] :
         simulation.shell.GetMachineDefinitionHolder().GetMachineDefinition()->GetCollisionGroups())
        for (const misc::vxstring& first : group.firstSide.GetNames())
            for (const misc::vxstring& second : group.secondSide.GetNames())
                if (!isCut(first, second) && !isCut(second, first))
                    pairs.emplace_back(first, second);
    return pairs;
}

// The nodes are described afresh on each call, since moves, unloading and removal change the
// machine between calls. All 16 matrix elements have to agree within 1e-3.
void Follow(demsa::vxEngine& engine, tests::Simulation& simulation)
{
    const rovan::vxMachineKinematicsProcessor& processor = simulation.shell.GetKinematicsProcessor();
    engine.SetNodes(rovan::DescribeMachine(processor));
    for (const auto& [name, entry] : processor.GetObjectMap())
        for (std::size_t element = 0; element < 16; ++element)
            EXPECT_NEAR(engine.GetGlobalMatrix(name)[element], processor.GetObjectTransform(name)[element], 1e-3)
                << name.ToAscii();
}

class DescribedMachine : public testing::TestWithParam<const char*>
{
};

INSTANTIATE_TEST_SUITE_P(Samples, DescribedMachine,
                         testing::Values("mill3", "trunnion5", "gantry5", "millturn", "wireedm", "hood3"),
                         [](const auto& info) { return std::string(info.param); });

TEST_P(DescribedMachine, MovesAndTouchesInTheEngineAsInTheSimulation)
{
    for (const char* const programme : {"clean.txt", "crash.txt"})
    {
        SCOPED_TRACE(programme);
        tests::Simulation simulation(GetParam(), CheckedWherePartsStand());
        Contacts heard;
        simulation.listener.react = [&](const std::string& words)
        {
            // "collision tool/vice" becomes "tool/vice"; other messages are passed over.
            if (words.starts_with("collision "))
                heard.insert(words.substr(words.find(' ') + 1));
        };
        const auto listener = misc::MakeAutoPointer<Listener>();
        demsa::vxEngine engine(listener, false);
        simulation.Load(ReadSample(GetParam(), programme));
        const auto look = [&]
        {
            Follow(engine, simulation);
            engine.CheckCollisions(ListPairs(simulation),
                                   simulation.shell.GetCollisionControl().GetCollisionDetectionTolerance());
        };
        // The start position is looked at before the first move and every later one after its
        // move, so contacts at both ends of the programme count.
        for (look(); simulation.shell.IsNextMoveAvailable(); look())
            simulation.shell.GoToNextMove();
        EXPECT_EQ(listener->heard, heard);
        const std::string machine = GetParam();
        // These two machines must report no contact at the checked positions even in the crash
        // programme; the others must report some there.
        const bool touchesOnTheWayOnly = machine == "wireedm" || machine == "hood3";
        EXPECT_EQ(heard.empty(), touchesOnTheWayOnly || programme == std::string_view("clean.txt"));

        simulation.shell.UnloadSimulation();
        Follow(engine, simulation);
        rovan::vxMachineKinematicsProcessor& processor = simulation.shell.GetKinematicsProcessor();
        const misc::vxstring last = processor.GetObjectsTopDown().back().object->GetName();
        processor.RemoveObject(last);
        Follow(engine, simulation);
        // The engine has to forget the removed object: its name now yields the default matrix.
        EXPECT_EQ(engine.GetGlobalMatrix(last), demsa::Matrix());
    }
}

/// What both find is told once.
TEST_P(DescribedMachine, IsHeardOfTheSameWithTheEngine)
{
    std::string heard[2];
    for (const std::int32_t engine : {0, 1})
    {
        tests::Simulation simulation(GetParam(), CheckedWherePartsStand());
        simulation.shell.GetSettings().coreEngine = engine;
        simulation.Load(ReadSample(GetParam(), "crash.txt"));
        simulation.Run();
        // The setting doubles as the index, so heard[0] belongs to setting 0 and heard[1] to
        // setting 1.
        heard[engine] = simulation.listener.Take();
    }
    EXPECT_EQ(heard[1], heard[0]);
}

} // namespace
