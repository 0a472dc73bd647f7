/*
 * Compares the tip position that vxRovanRTCPProcessor calculates with the one that the simulated
 * machine takes for the same axis values. The reverse way is tested too: axis values are sought
 * for a target, put on the machine, and the tip must arrive there. Both sides use the kinematics
 * of one simulation, which TipTest owns.
 */
#include <rovan/shell/motion/vxRovanRTCPProcessor.h>

#include <gtest/gtest.h>

#include <tests/rovan/shell/Simulation.h>

#include <random>

namespace
{

using Point = vxRovanRTCPProcessor::Point;

constexpr double Tolerance = 0.01; // places come as floats

/// A sample machine, and where it would take the tip.
struct TipTest
{
    explicit TipTest(const tests::SampleJob& job) : axes(job.axes), simulation(job.machine) {}

    Point GetTip(const std::vector<float>& values)
    {
        auto& machine = simulation.shell.GetKinematicsProcessor();
        // This moves the machine itself, so each call leaves it standing at the values that were
        // asked for last.
        machine.ApplyAllAxesValues(axes, values, true);
        return static_cast<Point>(machine.GetRelativeObjectTransform(u"tool", u"workpiece").GetTranslation());
    }

    std::vector<misc::vxstring> axes;
    tests::Simulation simulation;
};

TEST(vxRovanRTCPProcessor, TakesTheTipAnywhere)
{
    std::mt19937 random{7}; // NOLINT: the same in each run
    std::uniform_real_distribution<float> choose(-90, 90);
    for (const tests::SampleJob& job : std::span(tests::sampleJobs).first(3))
    {
        TipTest test(job);
        const vxRovanRTCPProcessor rtcp(
            test.simulation.shell.GetKinematicsProcessor(), job.axes, {u"tool", u"workpiece"});
        // The comparison from the fourth value on, further down, relies on the linear axes being
        // the first three.
        ASSERT_EQ(rtcp.GetLinearAxes(), (vxRovanRTCPProcessor::Axes{0, 1, 2}));
        for (int round = 0; round < 20; ++round)
        {
            std::vector<float> values(job.axes.size());
            std::ranges::generate(values, [&] { return choose(random); });
            const Point tip = test.GetTip(values);
            EXPECT_LT(GetLength(rtcp.GetToolPoint(values) - tip), Tolerance) << job;

            // The target lies up to 90 away from the tip in each direction.
            const Point target = tip + Point{choose(random), choose(random), choose(random)};
            const auto found = rtcp.FindAxisValues(target, Tolerance, values, rtcp.GetLinearAxes());
            ASSERT_TRUE(found) << job;
            EXPECT_LT(GetLength(test.GetTip(*found) - target), Tolerance) << job;
            // The rotary values must come back exactly as they were given, since just the linear
            // axes were free to move.
            EXPECT_TRUE(std::equal(values.begin() + 3, values.end(), found->begin() + 3)) << job;
        }
    }
}

TEST(vxRovanRTCPProcessor, FindsNothingWhereAxesCannotDoIt)
{
    TipTest test(tests::sampleJobs[3]); // a lathe
    const vxRovanRTCPProcessor rtcp(test.simulation.shell.GetKinematicsProcessor(), test.axes, {u"tool", u"workpiece"});
    const std::vector<float> values = {-50, 200, 0};
    const Point tip = rtcp.GetToolPoint(values);
    const auto isThere = [&](const Point& way)
    { return rtcp.FindAxisValues(tip + way, Tolerance, values, rtcp.GetLinearAxes()).has_value(); };
    EXPECT_TRUE(isThere({10, 0, -20}));
    // No linear axis of the lathe leads along Y. The way of 1 is a hundred times the tolerance, so
    // staying where it is can't pass for arriving.
    EXPECT_FALSE(isThere({0, 1, 0}));
}

} // namespace
