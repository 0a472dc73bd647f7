#include <post/machines/vx5axMachDef.h>
#include <post/toolpaths/posttoolpath.h>

#include <cadcam/toolpath/vx5axMove.h>

#include <benchmark/benchmark.h>
#include <kdl/chain.hpp>
#include <kdl/chainiksolverpos_lma.hpp>

#include <cmath>
#include <numbers>

/// A toolpath that winds down a dome, for a mill with a trunnion table. KDL finds the axis values of each move from
/// those before it, to a thousandth of a millimetre, and does nothing else; it knows no whole turns, limits or times.
namespace
{

using Point = post::vxMachDef::Point;

constexpr double ToolLength = 120;
const Point Centre{0, 0, 50};

/// Where the tool is on the part.
struct Location
{
    Point tip;
    Point direction;
};

/// @param windings from near the top of the dome to 60 degrees below
Location GetLocation(double part, double windings)
{
    const double turn = 2 * std::numbers::pi * windings * part;
    const double lean = (2 + 58 * part) * std::numbers::pi / 180;
    const Point direction{std::sin(lean) * std::cos(turn), std::sin(lean) * std::sin(turn), std::cos(lean)};
    return {60 * direction, direction};
}

cadcam::vxToolPath MakeToolpath(std::size_t count, double windings)
{
    cadcam::vxToolPath toolpath;
    for (std::size_t index = 0; index < count; ++index)
    {
        const auto [tip, direction] = GetLocation(static_cast<double>(index) / static_cast<double>(count), windings);
        toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(cadcam::vxCNCMove(tip, direction, 800)));
    }
    return toolpath;
}

post::PostingSetup MakeSetup()
{
    return {.parameters = post::vxQDLParam(measures::vxUnitsFactory::Metric), .toolLength = ToolLength};
}

post::vx5axMachDef MakeTrunnion(double turns)
{
    return {post::vx5axMachDef::TableTable,
            {{{.direction = {0, 0, -1}, .point = Centre, .minimum = -360 * turns, .maximum = 360 * turns},
              {.direction = {-1, 0, 0}, .point = Centre, .minimum = -110, .maximum = 30}}}};
}

/// With 1000 windings the table has to be turned back now and then.
void PostToolpath(benchmark::State& state, double windings, bool insertsMoves)
{
    const auto count = static_cast<std::size_t>(state.range(0));
    const cadcam::vxToolPath toolpath = MakeToolpath(count, windings);
    post::PostingSetup setup = MakeSetup();
    setup.parameters.machineLimits = post::vxQDLParam::RotationalLimits;
    setup.parameters.interpolationStepEnable = insertsMoves;
    setup.parameters.interpolationDistEnable = insertsMoves;
    setup.parameters.interpolationDist = 0.005;
    const auto solver = post::MakePoseSolver(MakeTrunnion(10), setup);
    std::size_t posted = 0;
    for (auto _ : state)
        posted = PostToolpath(toolpath, *solver, {.hasExtendedData = false}).size();
    state.SetItemsProcessed(state.iterations() * state.range(0));
    state.counters["posted"] = static_cast<double>(posted);
}
BENCHMARK_CAPTURE(PostToolpath, FewWindings, 5.0, false)->Arg(1'000'000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PostToolpath, InsertedMoves, 5.0, true)->Arg(100'000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PostToolpath, ManyWindings, 1000.0, false)
    ->Arg(100'000)
    ->Arg(1'000'000)
    ->Unit(benchmark::kMillisecond);

/// From the part to the tool. KDL has no joints that turn what lies before them, so the table turns the other way.
KDL::Chain MakeChain()
{
    using KDL::Joint;
    const KDL::Vector centre(Centre.x, Centre.y, Centre.z);
    KDL::Chain chain;
    chain.addSegment(KDL::Segment(Joint(centre, {0, 0, 1}, Joint::RotAxis)));
    chain.addSegment(KDL::Segment(Joint(centre, {1, 0, 0}, Joint::RotAxis)));
    chain.addSegment(KDL::Segment(Joint(Joint::TransX)));
    chain.addSegment(KDL::Segment(Joint(Joint::TransY)));
    chain.addSegment(KDL::Segment(Joint(Joint::TransZ)));
    return chain;
}

void KDLInverseSolver(benchmark::State& state)
{
    const auto count = static_cast<std::size_t>(state.range(0));
    const KDL::Chain chain = MakeChain();
    Eigen::Matrix<double, 6, 1> weights;
    weights << 1, 1, 1, 100, 100, 0; // however the tool turns about itself
    KDL::ChainIkSolverPos_LMA solver(chain, weights, 1e-3);
    std::size_t failures = 0;
    for (auto _ : state)
    {
        KDL::JntArray axes(5);
        axes(1) = 0.03;
        for (std::size_t index = 0; index < count; ++index)
        {
            const auto [tip, direction] = GetLocation(static_cast<double>(index) / static_cast<double>(count), 5);
            const KDL::Vector z(direction.x, direction.y, direction.z);
            KDL::Vector x = KDL::Vector(0, 0, 1) * z;
            x.Normalize();
            const KDL::Frame goal(KDL::Rotation(x, z * x, z), KDL::Vector(tip.x, tip.y, tip.z));
            KDL::JntArray found(5);
            failures += solver.CartToJnt(axes, goal, found) == 0 ? 0 : 1;
            axes = found;
        }
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
    state.counters["failures"] = static_cast<double>(failures);
}
BENCHMARK(KDLInverseSolver)->Arg(10'000)->Unit(benchmark::kMillisecond);

} // namespace
