#include <rovan/engine/vxDemsaPlugin.h>

#include <gtest/gtest.h>

#include <samples/simulate/Programme.cpp> // reads what lies beside the sample machines
#include <tests/rovan/shell/Simulation.h>

#include <set>

namespace
{

using Contacts = std::set<std::string>;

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

Contacts ListContacts(const demsa::vxCollisionReport& report)
{
    Contacts contacts;
    for (const vxRovCollisionEvent& event : report)
        contacts.insert(event.GetFirstObjectId().ToAscii() + "/" + event.GetSecondObjectId().ToAscii());
    return contacts;
}

/// An engine that follows the simulation beside its own.
class Engine
{
public:
    explicit Engine(tests::Simulation& simulation)
        : m_processor(simulation.shell.GetKinematicsProcessor()),
          m_plugin(misc::MakeAutoPointer<rovan::vxDemsaPlugin>(m_processor, false))
    {
        m_processor.AddPlugin(m_plugin);
    }

    /// It has the same parts in the same places.
    void ExpectSameMachine()
    {
        m_plugin->Synchronize();
        for (const auto& [name, entry] : m_processor.GetObjectMap())
        {
            const rovan::vxDemsaPlugin::Node node = m_plugin->GetNode(*entry.position->GetValue());
            ASSERT_NE(node, nullptr) << name.ToAscii();
            EXPECT_EQ(node->name, name);
            for (std::size_t element = 0; element < 16; ++element)
                EXPECT_NEAR(node->GetGlobalMatrix()[element], m_processor.GetObjectTransform(name)[element], 1e-3)
                    << name.ToAscii();
        }
    }

    /// It finds what one finds that has just come.
    void ExpectSameShapes(const std::vector<demsa::vxEngine::NamePair>& pairs)
    {
        rovan::vxDemsaPlugin fresh(m_processor, false);
        EXPECT_EQ(ListContacts(m_plugin->CheckCollisions(pairs, 0)), ListContacts(fresh.CheckCollisions(pairs, 0)));
    }

    rovan::vxDemsaPlugin* operator->() const { return m_plugin.Get(); }

private:
    rovan::vxMachineKinematicsProcessor& m_processor;
    misc::vxAutoPointer<rovan::vxDemsaPlugin> m_plugin;
};

class EngineOnSamples : public testing::TestWithParam<const char*>
{
};

INSTANTIATE_TEST_SUITE_P(Samples, EngineOnSamples,
                         testing::Values("mill3", "trunnion5", "gantry5", "millturn", "wireedm", "hood3"),
                         [](const auto& info) { return std::string(info.param); });

TEST_P(EngineOnSamples, MovesAndTouchesAsInTheSimulation)
{
    for (const char* const programme : {"clean.txt", "crash.txt"})
    {
        SCOPED_TRACE(programme);
        tests::Simulation simulation(GetParam(), CheckedWherePartsStand());
        Contacts heard;
        simulation.listener.react = [&](const std::string& words)
        {
            if (words.starts_with("collision "))
                heard.insert(words.substr(words.find(' ') + 1));
        };
        Engine engine(simulation);
        simulation.Load(ReadSample(GetParam(), programme));
        Contacts found;
        const auto look = [&]
        {
            engine.ExpectSameMachine();
            found.merge(ListContacts(engine->CheckCollisions(
                ListPairs(simulation), simulation.shell.GetCollisionControl().GetCollisionDetectionTolerance())));
        };
        for (look(); simulation.shell.IsNextMoveAvailable(); look())
            simulation.shell.GoToNextMove();
        EXPECT_EQ(found, heard);
        const std::string machine = GetParam();
        const bool touchesOnTheWayOnly = machine == "wireedm" || machine == "hood3";
        EXPECT_EQ(heard.empty(), touchesOnTheWayOnly || programme == std::string_view("clean.txt"));
    }
}

TEST_P(EngineOnSamples, HasTheMachineAsItIsEdited)
{
    tests::Simulation simulation(GetParam());
    vxRovanShell& shell = simulation.shell;
    rovan::vxMachineKinematicsProcessor& processor = shell.GetKinematicsProcessor();
    Engine engine(simulation);
    const auto pairs = ListPairs(simulation);
    for (const auto units : {measures::vxUnitsFactory::Metric, measures::vxUnitsFactory::Inch})
    {
        shell.LoadOperations(ReadSample(GetParam(), "clean.txt"), units, {}, nullptr);
        shell.GoToNextMove();
        engine.ExpectSameMachine();
        engine.ExpectSameShapes(pairs);
    }
    shell.UnloadSimulation();
    engine.ExpectSameMachine();
    engine.ExpectSameShapes(pairs);

    const rovan::mkdKinematicObject& last = *processor.GetObjectsTopDown().back().object;
    processor.RemoveObject(last.GetName());
    engine.ExpectSameMachine();
    EXPECT_EQ(engine->GetNode(last), nullptr);

    for (const char* const next : {"millturn", "mill3"})
    {
        vxIMachineStream stream(
            misc::vxFileName(tests::DataFile(std::string("../samples/machines/") + next + "/" + next + ".xml").string(),
                             false)
                .GetFullPath());
        shell.GetMachineDefinitionHolder().SetDisplayUnits(measures::vxUnitsFactory::Inch);
        shell.LoadMachineDefinition(stream, nullptr);
        shell.ApplyAxisValue(u"X", 1);
        engine.ExpectSameMachine();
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
            vxRovanStartUpParams params = CheckedWherePartsStand();
            vxRovanCollisionDetectionParameters checks = params.GetCollisionDetectionParameters();
            checks.SetMode(mode);
            params.SetCollisionDetectionParameters(checks);
            tests::Simulation simulation(GetParam(), params);
            if (hasEngine)
                simulation.shell.PowerOnEngine();
            simulation.Load(ReadSample(GetParam(), "crash.txt"));
            simulation.Run();
            heard[hasEngine] = simulation.listener.Take();
        }
        EXPECT_EQ(heard[1], heard[0]);
    }
}

} // namespace
