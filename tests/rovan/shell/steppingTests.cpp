/*
 * Checks that the shell ends up at the same move number and axis values by whichever way it gets
 * there: single steps, jumps over several moves or operations, direct selection, restart or a full
 * run. The parameterised suite combines the sample jobs with three metrics and compares the axes
 * with the values that the job itself lists. The randomised test makes its own jobs for one
 * machine, records the axes on a first pass forward, and compares the state after random commands
 * with that record. In both, the NCI number, which starts at 1, ties the shell's place to the
 * expected values.
 */
#include "Simulation.h"

#include <gtest/gtest.h>

#include <random>

namespace
{

using tests::SampleJob;
using tests::Simulation;
using Metrics = rovan::SimulationMetrics::vxSimulationMetrics;

class EachWay : public testing::TestWithParam<std::tuple<SampleJob, Metrics>>
{
protected:
    [[nodiscard]] static const SampleJob& GetJob() { return std::get<0>(GetParam()); }

    /// Where the axes of the job stand.
    [[nodiscard]] static std::vector<float> GetAxes(Simulation& simulation)
    {
        // Narrowed to float, the type in which the jobs keep their values, so that the result can
        // be compared with a move without a tolerance.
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
    // Looked up with the metric less one, so this order must follow the enumerators, the first of
    // which is 1. GoogleTest wants unique names, so two sample jobs for one machine would clash
    // here.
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

    // Indices count from 0 and NCI numbers from 1, so index 0 is checked against number 1.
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
    // The index is lowered before the body runs. With 5 moves the body sees 3, 2, 1 and 0, and the
    // unsigned index never wraps within it.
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
    // The next operation begins at the size of the first one, so the two steps back must have
    // ended within the first operation.
    simulation.shell.GoToNextOperation();
    expectAt(GetJob().operations.front().size());
    simulation.shell.GoToPrevOperation();
    expectAt(0);
    // Takes each ordered pair, a move to itself included: 6 moves make 36 pairs. What is checked
    // is that the place left behind has no influence on the axes.
    for (std::size_t from = 0; from < moves.size(); ++from)
        for (std::size_t to = 0; to < moves.size(); ++to)
        {
            const auto programme = simulation.shell.GetProgramme();
            simulation.shell.GetWalk().SetCurrentMove(
                programme->GetMoveByNciNumber(static_cast<std::uint32_t>(from) + 1));
            simulation.shell.GetWalk().SetCurrentMove(
                programme->GetMoveByNciNumber(static_cast<std::uint32_t>(to) + 1));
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
        // The run ended on the last move, so the next speed needs this to have the whole programme
        // before it.
        simulation.shell.RestartSimulation();
        expectAt(0);
    }
}

/// Operations name only the axes that they move. However the simulation comes to a move, all of them must stand as when
/// the programme runs.
TEST(stepping, AxesDontDependOnTheWay)
{
    const std::vector<misc::vxstring> axes = {u"X", u"Y", u"Z", u"A", u"C"};
    std::mt19937 random{1}; // NOLINT: the same in each run
    const auto choose = [&](int lowest, int highest) { return std::uniform_int_distribution(lowest, highest)(random); };
    // One axis is drawn first, so the list is never empty, and each of the others joins it with a
    // chance of one half. One to four moves follow, with whole numbers from -20 to 20.
    const auto makeOperation = [&]
    {
        SampleJob job{"trunnion5", {axes[static_cast<std::size_t>(choose(0, 4))]}, {SampleJob::Moves()}};
        for (const misc::vxstring& axis : axes)
            if (axis != job.axes.front() && choose(0, 1) == 0)
                job.axes.push_back(axis);
        // Adds a move with a zero for each axis of the operation, then overwrites the zeros with
        // drawn values.
        for (int count = choose(1, 4); count > 0; --count)
            std::ranges::generate(job.operations.front().emplace_back(job.axes.size()),
                                  [&] { return static_cast<float>(choose(-20, 20)); });
        return tests::MakeOperations(job).front();
    };

    Simulation simulation("trunnion5");
    vxRovanShell& shell = simulation.shell;
    const auto getAxes = [&]
    {
        std::vector<double> values;
        for (const misc::vxstring& axis : axes)
            values.push_back(simulation.GetAxisValue(axis));
        return values;
    };
    // Asks the shell for the programme at each call, because each round loads another one with its
    // own number of moves.
    const auto chooseMove = [&]
    {
        const auto programme = shell.GetProgramme();
        return programme->GetMoveByNciNumber(
            static_cast<std::uint32_t>(choose(1, static_cast<int>(programme->GetTotalMoveEntryCount()))));
    };
    // A failure prints the index into this list, so way 3 is GoNStepsBk. Arguments come from the
    // same generator as the choice of the way, so adding or moving an entry changes the whole
    // sequence after it.
    const std::function<void()> ways[] = {
        [&] { shell.GoToNextMove(); },
        [&] { shell.GoToPrevMove(); },
        [&] { shell.GoNStepsFw(choose(1, 6)); },
        [&] { shell.GoNStepsBk(choose(1, 6)); },
        [&] { shell.GoToNextOperation(); },
        [&] { shell.GoToPrevOperation(); },
        [&] { shell.GetWalk().SetCurrentMove(chooseMove()); },
        [&] { shell.SetSimulationMetrics(choose(0, 1) == 0 ? Metrics::MoveBased : Metrics::LengthBased); },
        [&] { shell.RestartSimulation(); },
    };
    for (int round = 0; round < 100; ++round)
    {
        simulation.Load({makeOperation(), makeOperation(), makeOperation()});
        // Entry 0 stays empty, since NCI numbers start at 1. Entry 1 holds the axes right after
        // loading.
        std::vector<std::vector<double>> expected = {{}, getAxes()};
        // The body steps before the loop's head appends, so entry n belongs to move n. The pass
        // ends on the last move, and the random commands start from there.
        for (; shell.IsNextMoveAvailable(); expected.push_back(getAxes()))
            shell.GoToNextMove();
        for (int count = 0; count < 20; ++count)
        {
            const int way = choose(0, static_cast<int>(std::size(ways)) - 1);
            ways[way]();
            // Compares with the move at which the shell says it is, not with where the command
            // should have led. A number beyond the record makes at() throw.
            ASSERT_EQ(getAxes(), expected.at(simulation.GetNciNr())) << "way " << way << " in round " << round;
        }
    }
}

} // namespace
