/*
 * Checks the lengths by which the way through a programme is measured, first as worked out from a
 * machine and then as summed up by the cache. The fixture builds a machine with two tools and a
 * turning part; Measure loads a programme of X, U and C values and compares the length of each
 * move. The last test hands its own ends to the cache to see how they are shared out among rapid,
 * feed and phantom moves.
 */
#include <rovan/control/measures/vxRovanSimulationMovesCache.h>

#include <gtest/gtest.h>

#include <tests/rovan/control/SmallSimulation.h>
#include <tests/rovan/machine/query/Machines.h>

#include <numbers>

namespace
{

/// What a point this far from the axis travels, in steps of 3 degrees.
double GetRoundWay(double radius, double angle)
{
    // The way is a chain of straight chords. For a radius of 27 and 90 degrees there are 30 of
    // them, about 42.407 in all, while the true arc is about 42.412; the tolerance of 1e-4 in
    // Measure tells the two apart.
    return angle / 3 * 2 * radius * std::sin(1.5 * std::numbers::pi / 180);
}

/// Two slides with a tool each, one carried by the other, and a turning part.
struct PathLengthsTest : testing::Test
{
    PathLengthsTest()
    {
        simulation.machine = misc::MakeAutoPointer<rovan::vxRovanMachDef>(tests::Metric, false);
        // T2 hangs on U, which hangs on X, so it goes by the sum of both, while T goes by X alone.
        tests::AddObjects(*simulation.machine, "turn:C ( workpiece:W ) slide:X ( tool:T slide:U ( tool:T2 ) )");
        simulation.processor.SetMachineDefinition(*simulation.machine);
    }

    struct Step
    {
        std::array<float, 3> values; ///< of X, U and C
        double length;
    };

    void Measure(const std::vector<vxRovanOperationDefines::ToolJob>& jobs, const std::vector<Step>& steps)
    {
        auto programme = std::make_shared<opCollection::vxRovanOperationListImpl>();
        opCollection::vxRovanCoreOperation& operation = programme->AppendOperation();
        operation.axisNames = opCollection::AxisNames({misc::MakeAutoPointer<misc::vxstring>(u"X"),
                                                       misc::MakeAutoPointer<misc::vxstring>(u"U"),
                                                       misc::MakeAutoPointer<misc::vxstring>(u"C")});
        operation.toolJobs = jobs;
        for (const Step& step : steps)
        {
            opCollection::vxRovanCoreMove move(vxEnrichedPostedMove(3));
            for (std::size_t axis = 0; axis < 3; ++axis)
                move.SetAxisValue(axis, step.values[axis]);
            operation.moves.push_back(move);
        }
        programme->Build();
        // MeasurePathLengths works on what the simulation has loaded, so Load comes first.
        simulation.Load(programme);
        const vxRovanSimulationMovesCache lengths(*programme, MeasurePathLengths(simulation));
        for (std::uint32_t nciNr = 1; nciNr <= steps.size(); ++nciNr)
            EXPECT_NEAR(lengths.GetMoveLength(nciNr), steps[nciNr - 1].length, 1e-4) << "move " << nciNr;
        angle = lengths.GetMaxAngleChange(static_cast<std::uint32_t>(steps.size()));
    }

    tests::SmallSimulation simulation;
    double angle = 0; ///< of the last move
};

TEST_F(PathLengthsTest, FollowTheToolThatGoesFarthest)
{
    // In the third move X and U together take T2 from 15 to 27, which is 12 against the 10 of T.
    // In the last one T2 is 27 from the axis and T only 25, so T2 has the longer way round.
    Measure({{u"T", u"W"}, {u"T2", u"W"}},
            {
                {{5, 0, 0}, 0},
                {{15, 0, 0}, 10},
                {{25, 2, 0}, 12},
                {{25, 2, 90}, GetRoundWay(27, 90)},
            });
    EXPECT_EQ(angle, 90);
}

TEST_F(PathLengthsTest, CountAxesWhereNoToolMoves)
{
    // T stands on the axis of C, so a turn by 90 doesn't move it, and the angle counts as 90 / 3 =
    // 30. U doesn't carry T either, so its own 7 is taken.
    Measure({{u"T", u"W"}},
            {
                {{0, 0, 0}, 0},
                {{0, 0, 90}, 30}, // about the tool
                {{0, 7, 90}, 7},
                {{10, 7, 90}, 10},
            });
    // X goes on by 10, U by 20 and C by 30 degrees; the length is the 20 of U.
    Measure({{u"T", u""}}, {{{0, 0, 0}, 0}, {{10, 20, 30}, 20}});
}

TEST(vxRovanSimulationMovesCache, KeepsFeedAndRapidMovesApart)
{
    const tests::SmallSimulation simulation("mmmm|mm");
    simulation.programme->GetMoveByNciNumber(2).move->SetRapid(true);
    simulation.programme->GetMoveByNciNumber(3).move->SetPhantom(true);
    PathLengths lengths;
    lengths.ends.Resize(7);
    lengths.angles.Resize(7);
    // Entry 0 belongs to no move. Moves 2, 3 and 4 are 1, 2 and 4 long, and move 5 begins the next
    // operation without a length.
    for (std::size_t number = 1; number < 7; ++number)
        lengths.ends[number] = std::array{0, 0, 1, 3, 7, 7, 15}[number];
    const vxRovanSimulationMovesCache cache(*simulation.programme, lengths);
    const auto& operation = *simulation.programme->GetOperationAt(0);
    EXPECT_EQ(cache.GetTotalLength(), 15);
    EXPECT_EQ(cache.GetOperationLength(operation), 7);
    EXPECT_EQ(cache.GetOperationRapidLength(operation), 1);
    // The 2 of the phantom move are part of the 7 of the operation but count neither as rapid nor
    // as feed.
    EXPECT_EQ(cache.GetOperationFeedLength(operation), 4);
}

} // namespace
