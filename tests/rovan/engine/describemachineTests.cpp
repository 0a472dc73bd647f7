#include <rovan/engine/describemachine.h>

#include <engines/simulation/vxEngine.h>

#include <gtest/gtest.h>

#include <tests/rovan/shell/Simulation.h>

#include <fstream>
#include <set>
#include <sstream>

namespace
{

using Contacts = std::set<std::string>;

struct Listener final : vxRovCollisionCheckerNotificationHandler
{
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& /*depthLevel*/) override
    {
        heard.insert(event.GetFirstObjectId().ToAscii() + "/" + event.GetSecondObjectId().ToAscii());
    }

    Contacts heard;
};

/// Where a sample programme takes the axes. Its tools are left out.
tests::SampleJob ReadProgramme(const char* machine, const char* name)
{
    std::ifstream file(tests::DataFile("../samples/machines/" + std::string(machine) + "/" + name));
    tests::SampleJob job{machine, {}, {}};
    for (std::string text; std::getline(file, text);)
    {
        std::istringstream line(text.substr(0, text.find('#')));
        std::string word;
        line >> word;
        if (word == "operation")
            job.operations.emplace_back();
        else if (word == "axes")
            for (job.axes.clear(); line >> word;)
                job.axes.emplace_back(word.c_str());
        else if (word == "rapid" || word == "feed")
        {
            float value = 0;
            line >> value; // the seconds
            for (auto& values = job.operations.back().emplace_back(); line >> value;)
                values.push_back(value);
        }
    }
    return job;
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
                         testing::Values("mill3", "trunnion5", "gantry5", "millturn", "wireedm"),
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
            if (words.starts_with("collision "))
                heard.insert(words.substr(words.find(' ') + 1));
        };
        const auto listener = misc::MakeAutoPointer<Listener>();
        demsa::vxEngine engine(listener, false);
        simulation.Load(ReadProgramme(GetParam(), programme));
        const auto look = [&]
        {
            Follow(engine, simulation);
            engine.CheckCollisions(ListPairs(simulation),
                                   simulation.shell.GetCollisionControl().GetCollisionDetectionTolerance());
        };
        for (look(); simulation.shell.IsNextMoveAvailable(); look())
            simulation.shell.GoToNextMove();
        EXPECT_EQ(listener->heard, heard);

        simulation.shell.UnloadSimulation();
        Follow(engine, simulation);
        rovan::vxMachineKinematicsProcessor& processor = simulation.shell.GetKinematicsProcessor();
        const misc::vxstring last = processor.GetObjectsTopDown().back().object->GetName();
        processor.RemoveObject(last);
        Follow(engine, simulation);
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
        simulation.Load(ReadProgramme(GetParam(), "crash.txt"));
        simulation.Run();
        heard[engine] = simulation.listener.Take();
    }
    EXPECT_EQ(heard[1], heard[0]);
}

} // namespace
