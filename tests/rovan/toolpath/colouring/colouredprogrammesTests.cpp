/*
 * Takes the same random job along two paths and expects the colours of all segments to agree to
 * within OneStep. MakeRandomJob gives axis values; one path turns them into stands with
 * CalculateStand and hands these to a TestProgramme, the other loads the job into a simulation,
 * records the toolpath and colours the graphic made from it. Both colourings use the situation of
 * the calculated programme, so that can't be a source of differences.
 */
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/toolpath/recording/maketoolpathgraphic.h>
#include <rovan/toolpath/recording/recordtoolpaths.h>

#include <tests/rovan/shell/Simulation.h>
#include <tests/rovan/toolpath/colouring/TestProgramme.h>

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <random>

namespace
{

using tests::TestProgramme;
using Mode = tpgraphic::vxToolpathColorScheme::ToolpathDrawModes;
using Point = TestProgramme::Point;

/// Where the tool stands on the part of the mill with a tilting table, as a pencil and paper have it.
TestProgramme::Stand CalculateStand(const std::vector<float>& move)
{
    // A move holds X, Y, Z, A and C in this order, with angles in degrees. Z = -100 and 0 for all
    // others give a height of -100 + 490 + 10 = 400.
    constexpr float Spindle = 490;
    constexpr float Chuck = -10;
    const double a = move[3] * std::numbers::pi / 180;
    const double c = move[4] * std::numbers::pi / 180;
    // Turns about x by A first and about z by C after that; the other order gives another point in
    // general. With A = -60 and C = 0 the direction (0, 0, 1) becomes (0, 0.87, 0.5).
    const auto turnBack = [&](double x, double y, double z)
    {
        const double level = y * std::cos(a) - z * std::sin(a);
        return Point{static_cast<float>(x * std::cos(c) - level * std::sin(c)),
                     static_cast<float>(x * std::sin(c) + level * std::cos(c)),
                     static_cast<float>(z * std::cos(a) + y * std::sin(a))};
    };
    // A direction has no offset, so spindle and chuck go into the point alone. The z of the tool
    // axis is cos(A), so its angle to z is |A|, whatever C is.
    return {.point = turnBack(move[0], move[1], move[2] + Spindle) - Point{0, 0, Chuck},
            .a = move[3],
            .c = move[4],
            .toolAxis = turnBack(0, 0, 1),
            .poleAngle = std::abs(move[3])};
}

tests::SampleJob MakeRandomJob(std::uint32_t seed)
{
    std::mt19937 random(seed);
    // The braces around the rolled values below evaluate them from left to right, so a seed keeps
    // giving the same job.
    const auto roll = [&](int least, int most)
    { return static_cast<float>(std::uniform_int_distribution(least, most)(random)); };
    tests::SampleJob job{"trunnion5", {u"X", u"Y", u"Z", u"A", u"C"}, {}};
    for (int operation = 0; operation < 2; ++operation)
    {
        auto& moves = job.operations.emplace_back();
        // Steps of up to 2 degrees can add up to 98 over 50 moves, so A may rise above 0 and C may
        // leave the range from 0 to 360.
        float a = roll(-60, 0);
        float c = roll(0, 300);
        for (int move = 0; move < 50; ++move)
        {
            moves.push_back({roll(-90, 90), roll(-90, 90), roll(-100, 0), a, c});
            a += roll(-2, 2); // so little that the tool goes about straight
            c += roll(-2, 2);
        }
    }
    return job;
}

// The largest difference of a single channel, so that small deviations in several channels don't
// add up.
float GetDifference(const misc::vxColor& left, const misc::vxColor& right)
{
    return std::max({std::abs(left.GetRed() - right.GetRed()),
                     std::abs(left.GetGreen() - right.GetGreen()),
                     std::abs(left.GetBlue() - right.GetBlue())});
}

constexpr float OneStep = 0.005F; ///< between the colours of the sequence, on account of rounded lengths

TEST(ColouredProgrammes, LookAsCalculatedByHand)
{
    for (std::uint32_t seed = 1; seed <= 3; ++seed)
    {
        const tests::SampleJob job = MakeRandomJob(seed);
        std::vector<TestProgramme::Operation> operations;
        for (const auto& moves : job.operations)
        {
            TestProgramme::Operation& operation = operations.emplace_back();
            // The list already contains this operation, so the numbers are 10 and 20.
            operation.number = static_cast<std::uint32_t>(10 * operations.size());
            std::ranges::transform(moves, std::back_inserter(operation.stands), &CalculateStand);
        }
        TestProgramme calculated(operations);

        tests::Simulation simulation(job.machine);
        simulation.Load(job);
        constexpr std::size_t Both[] = {0, 1};
        // The tool is that of the operation where the simulation stands, so the job has to be
        // loaded before.
        const tpgraphic::RecordedTool tool{vxRovanToolAssociation::GetToolJob(*simulation.shell.GetPosition().operation,
                                                                              *simulation.shell.GetProgramme(),
                                                                              simulation.shell.GetMachineDefinition()),
                                           Both};
        tpgraphic::vxToolpathGraphicIniParams settings;
        const auto recorded = tpgraphic::RecordToolpaths(simulation.shell, {&tool, 1}, settings);
        const auto graphic = MakeToolpathGraphic(recorded.recordings.front());

        // Settings and graphic are kept through all modes of a seed. Each colouring works on the
        // same graphic, so its colours are compared before the next mode.
        for (std::int32_t mode = Mode::Toolnumber; mode <= Mode::RemovedMaterial; ++mode)
        {
            calculated.Colour(static_cast<Mode>(mode));
            settings.SetDrawMode(static_cast<Mode>(mode));
            const tpgraphic::ColouredToolpath toolpath{recorded.recordings.front(), *graphic};
            ColourToolpaths({&toolpath, 1}, settings, calculated.situation);
            // 50 stands have 49 segments between them. Adding 1 to the segment, and not taking 1
            // from the size, avoids a wrap below 0 for an operation without stands.
            for (std::size_t operation = 0; operation < operations.size(); ++operation)
                for (std::size_t segment = 0; segment + 1 < operations[operation].stands.size(); ++segment)
                    ASSERT_LT(GetDifference(graphic->GetOperationByIndex(operation).GetColor(segment),
                                            calculated.GetKeeper(operation).GetColor(segment)),
                              OneStep)
                        << "mode " << mode << ", operation " << operation << ", segment " << segment;
        }
    }
}

} // namespace
