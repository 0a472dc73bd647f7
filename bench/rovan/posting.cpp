/*
 * Times how the axis values of a five-axis mill are found from the place and direction of the
 * tool, by the posting functions and by an iterative solver of KDL. MakeToolpath runs known axis
 * values forwards through the chain, so each place can be reached. Post calculates the way back
 * directly, and IsSamePlace sends its result through the chain again to prove that both describe
 * one machine.
 */
#include <post/kinematics/machinepoints.h>
#include <post/kinematics/rotaryangles.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <numbers>
#include <vector>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wconversion" // within the library
#include <kdl/chain.hpp>
#include <kdl/chainfksolverpos_recursive.hpp>
#include <kdl/chainiksolverpos_nr.hpp>
#include <kdl/chainiksolvervel_pinv.hpp>
#pragma GCC diagnostic pop

/// From the tool's place on the part to the five axes of a mill with a trunnion table, along a toolpath in small steps.
/// Posting works out each pose for itself, and finds both solutions. KDL's solver searches one from where the axes
/// stood before, and is told how the tool has to be turned about its own axis.

namespace
{

using Point = post::vxMachDef::Point;

constexpr Point CentreOfA = {0, 250, 120};
constexpr Point CentreOfC = {310, 250, 0};

KDL::Chain MakeChain()
{
    const auto turn = [](const Point& centre, const KDL::Vector& direction)
    { return KDL::Joint(KDL::Vector(centre.x, centre.y, centre.z), direction, KDL::Joint::RotAxis); };
    KDL::Chain chain;
    // Reversed directions for C and A, as the chain sees the tool from the turning table; PostPose
    // gives the machine the same axes with positive directions.
    for (const KDL::Joint& joint : {turn(CentreOfC, KDL::Vector(0, 0, -1)),
                                    turn(CentreOfA, KDL::Vector(-1, 0, 0)),
                                    KDL::Joint(KDL::Joint::TransX),
                                    KDL::Joint(KDL::Joint::TransY),
                                    KDL::Joint(KDL::Joint::TransZ)})
        chain.addSegment(KDL::Segment(joint));
    return chain;
}

/// Values of C, A, X, Y and Z, in radians.
KDL::JntArray GetStep(std::size_t index)
{
    // One full turn over 1024 steps, the length of the toolpath, so that going from the last place
    // back to the first is as small a step as the others.
    const double way = 2 * std::numbers::pi * static_cast<double>(index) / 1024;
    KDL::JntArray values(5);
    // A stays between -1.2 and -0.2. At 0 the tool would be parallel to the axis of C, and its
    // direction would no longer determine C. Index 0 gives C = 0, A = -0.2, X = 300, Y = 0, Z =
    // 50.
    values.data << 2 * std::sin(way), -0.7 + 0.5 * std::cos(way), 300 * std::cos(2 * way), 200 * std::sin(way), 50;
    return values;
}

std::vector<KDL::Frame> MakeToolpath(const KDL::Chain& chain)
{
    KDL::ChainFkSolverPos_recursive solver(chain);
    std::vector<KDL::Frame> toolpath(1024);
    for (std::size_t index = 0; index < toolpath.size(); ++index)
        solver.JntToCart(GetStep(index), toolpath[index]);
    return toolpath;
}

struct Pose
{
    post::RotarySolutions<2> angles;
    Point values;
};

Pose Post(const post::vx5axMachDef& machine, const KDL::Frame& tool)
{
    const KDL::Vector axis = tool.M.UnitZ();
    const auto angles = post::vxRotaryAngleUtils::Get5axAngles(machine, {axis.x(), axis.y(), axis.z()}, {}, true);
    const Point tip = {tool.p.x(), tool.p.y(), tool.p.z()};
    // The angles have to be known first, since the linear axes must make up for where the turned
    // table has taken the tip. Only the first solution gets its linear values.
    return {angles, post::vxMachDefUtils::GetMachinePoint(machine, {}, 0, tip, angles.first)};
}

bool IsSamePlace(const KDL::Chain& chain, const Pose& pose, const KDL::Frame& tool)
{
    KDL::JntArray values(5);
    // The angles come in the order of the machine's axes, C before A, and in degrees.
    const auto& [c, a] = pose.angles.first;
    values.data << c * std::numbers::pi / 180, a * std::numbers::pi / 180, pose.values.x, pose.values.y, pose.values.z;
    KDL::Frame reached;
    KDL::ChainFkSolverPos_recursive(chain).JntToCart(values, reached);
    // Compares the tip and the tool's direction, but not how the tool is turned about its own
    // axis, which Post isn't given.
    return (reached.p - tool.p).Norm() < 1e-6 && (reached.M.UnitZ() - tool.M.UnitZ()).Norm() < 1e-4;
}

void PostPose(benchmark::State& state)
{
    const post::vx5axMachDef machine(
        post::vx5axMachDef::TableTable,
        {{{.direction = {0, 0, 1}, .point = CentreOfC}, {.direction = {1, 0, 0}, .point = CentreOfA}}});
    const KDL::Chain chain = MakeChain();
    const std::vector<KDL::Frame> toolpath = MakeToolpath(chain);
    for (const KDL::Frame& tool : toolpath)
        if (!IsSamePlace(chain, Post(machine, tool), tool))
            return state.SkipWithError("this isn't the machine that KDL calculates");
    std::size_t next = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(Post(machine, toolpath[next++ % toolpath.size()]));
}

void FindPoseByKDL(benchmark::State& state)
{
    const KDL::Chain chain = MakeChain();
    const std::vector<KDL::Frame> toolpath = MakeToolpath(chain);
    KDL::ChainFkSolverPos_recursive forward(chain);
    KDL::ChainIkSolverVel_pinv velocity(chain);
    KDL::ChainIkSolverPos_NR solver(chain, forward, velocity); // the fastest of KDL's for such small steps
    // The exact solution for the first place, so the first search starts at its goal.
    KDL::JntArray values = GetStep(0);
    KDL::JntArray found(5);
    std::size_t next = 0;
    std::size_t failures = 0;
    for (auto _ : state)
    {
        // A negative result means that the search failed. The swap makes the pose just found the
        // start of the next search, which is close because neighbouring places are.
        failures += solver.CartToJnt(values, toolpath[next++ % toolpath.size()], found) < 0 ? 1 : 0;
        std::swap(values, found);
    }
    state.counters["failures"] = benchmark::Counter(static_cast<double>(failures), benchmark::Counter::kAvgIterations);
}

BENCHMARK(PostPose);
BENCHMARK(FindPoseByKDL);

} // namespace
