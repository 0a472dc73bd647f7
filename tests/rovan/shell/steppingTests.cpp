#include "Simulation.h"

#include <gtest/gtest.h>

namespace
{

using tests::SampleJob;
using tests::Simulation;
using Metrics = rovan::SharedSettings::vxSimulationMetrics;

class EachWay : public testing::TestWithParam<std::tuple<SampleJob, Metrics>>
{
protected:
    [[nodiscard]] static const SampleJob& GetJob() { return std::get<0>(GetParam()); }

    /// Where the axes of the job stand.
    [[nodiscard]] static std::vector<float> GetAxes(Simulation& simulation)
    {
        std::vector<float> values;
        for (const misc::vxstring& axis : GetJob().axes)
            values.push_back(static_cast<float>(simulation.GetAxisValue(axis)));
        return values;
    }

    /// Of all operations, one after the other.
    [[nodiscard]] static SampleJob::Moves GetMoves()
    {
        SampleJob::Moves moves;
        for (const SampleJob::Moves& operation : GetJob().operations)
            moves.insert(moves.end(), operation.begin(), operation.end());
        return moves;
    }
};

std::string Name(const testing::TestParamInfo<std::tuple<SampleJob, Metrics>>& way)
{
    constexpr const char* Names[] = {"Moves", "Time", "Length"};
    return std::string(std::get<0>(way.param).machine) + "By" + Names[std::get<1>(way.param) - 1];
}

INSTANTIATE_TEST_SUITE_P(Samples, EachWay,
                         testing::Combine(testing::ValuesIn(tests::sampleJobs),
                                          testing::Values(Metrics::MoveBased, Metrics::TimeBased,
                                                          Metrics::LengthBased)),
                         Name);

TEST_P(EachWay, LeadsToTheSamePlaces)
{
    Simulation simulation(GetJob().machine);
    simulation.Load(GetJob());
    simulation.shell.SetSimulationMetrics(std::get<1>(GetParam()));
    const SampleJob::Moves moves = GetMoves();

    const auto expectAt = [&](std::size_t index)
    {
        SCOPED_TRACE(index);
        EXPECT_EQ(simulation.GetNciNr(), index + 1);
        EXPECT_EQ(simulation.shell.GetModeStatus(), 1);
        EXPECT_EQ(GetAxes(simulation), moves[index]);
    };
    expectAt(0);
    for (std::size_t index = 1; index < moves.size(); ++index)
    {
        EXPECT_TRUE(simulation.shell.IsNextMoveAvailable());
        simulation.shell.GoToNextMove();
        expectAt(index);
    }
    EXPECT_FALSE(simulation.shell.IsNextMoveAvailable());
    for (std::size_t index = moves.size() - 1; index-- > 0;)
    {
        simulation.shell.GoToPrevMove();
        expectAt(index);
    }
    EXPECT_FALSE(simulation.shell.IsPrevMoveAvailable());

    simulation.shell.GoNStepsFw(static_cast<int>(moves.size()) - 1);
    expectAt(moves.size() - 1);
    simulation.shell.GoNStepsBk(2);
    expectAt(moves.size() - 3);
    simulation.shell.GoToNextOperation();
    expectAt(GetJob().operations.front().size());
    simulation.shell.GoToPrevOperation();
    expectAt(0);
    for (std::size_t from = 0; from < moves.size(); ++from)
        for (std::size_t to = 0; to < moves.size(); ++to)
        {
            const auto programme = simulation.shell.GetProgramme();
            simulation.shell.SetCurrentMove(programme->GetMoveByNciNumber(static_cast<std::uint32_t>(from) + 1));
            simulation.shell.SetCurrentMove(programme->GetMoveByNciNumber(static_cast<std::uint32_t>(to) + 1));
            expectAt(to);
        }

    simulation.shell.RestartSimulation();
    expectAt(0);
    // Others would take seconds where the simulation follows the clock.
    for (const std::int16_t speed : std::initializer_list<std::int16_t>{7, 12})
    {
        simulation.shell.SetSimulationSpeed(speed);
        simulation.Run();
        expectAt(moves.size() - 1);
        EXPECT_EQ(simulation.shell.GetSimulationProgression(), 1);
        simulation.shell.RestartSimulation();
        expectAt(0);
    }
}

} // namespace
