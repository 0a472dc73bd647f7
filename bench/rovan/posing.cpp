#include <rovan/machine/model/mkdKinematicTree.h>
#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>

#include <benchmark/benchmark.h>

#include <array>
#include <string>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wconversion" // within the library
#include <kdl/chain.hpp>
#include <kdl/chainfksolverpos_recursive.hpp>
#pragma GCC diagnostic pop

/// One step of a simulated five-axis machine: all 25 of its objects get their places. KDL only finds the end of the
/// same chain of five joints.

namespace
{

using rovan::mkdKinematicTree;
using Units = measures::vxMeasurable::Units;

struct Machine
{
    mkdKinematicTree tree{true};
    std::array<misc::vxAutoPointer<rovan::mkdAxis>, 5> axes = {
        misc::MakeAutoPointer<rovan::mkdTranslationalAxis>(u"X", rovan::mkdAxis::Point{1, 0, 0}, Units::Metric),
        misc::MakeAutoPointer<rovan::mkdTranslationalAxis>(u"Y", rovan::mkdAxis::Point{0, 1, 0}, Units::Metric),
        misc::MakeAutoPointer<rovan::mkdTranslationalAxis>(u"Z", rovan::mkdAxis::Point{0, 0, 1}, Units::Metric),
        misc::MakeAutoPointer<rovan::mkdRotationalAxis>(u"A", rovan::mkdAxis::Point{1, 0, 0},
                                                        rovan::mkdAxis::Point{0, 0, 100}, Units::Metric),
        misc::MakeAutoPointer<rovan::mkdRotationalAxis>(u"C", rovan::mkdAxis::Point{0, 0, 1},
                                                        rovan::mkdAxis::Point{0, 50, 0}, Units::Metric)};

    /// Each axis carries three parts with a mesh, the place for a further one, and the next axis.
    Machine()
    {
        mkdKinematicTree::Position carrier;
        for (const auto& axis : axes)
        {
            carrier = tree.AddObject(axis, carrier);
            tree.AddObject(misc::MakeAutoPointer<rovan::mkdMountAdapter>(u"adapter", Units::Metric), carrier);
            for (int i = 0; i < 3; ++i)
                tree.AddObject(misc::MakeAutoPointer<rovan::mkdPolygonalGeometry>(u"part", nullptr, u"", Units::Metric),
                               carrier);
        }
    }
};

void PoseMachine(benchmark::State& state)
{
    Machine machine;
    double value = 0;
    for (auto _ : state)
    {
        machine.tree.ForgetChanges();
        {
            const mkdKinematicTree::Posing posing(machine.tree);
            for (const auto& axis : machine.axes)
                axis->SetValue(value);
        }
        benchmark::ClobberMemory();
        value = value < 90 ? value + 0.01 : 0;
    }
}

void FindEndOfChainByKDL(benchmark::State& state)
{
    KDL::Chain chain;
    chain.addSegment(KDL::Segment(KDL::Joint(KDL::Joint::TransX)));
    chain.addSegment(KDL::Segment(KDL::Joint(KDL::Joint::TransY)));
    chain.addSegment(KDL::Segment(KDL::Joint(KDL::Joint::TransZ)));
    chain.addSegment(KDL::Segment(KDL::Joint(KDL::Vector(0, 0, 100), KDL::Vector(1, 0, 0), KDL::Joint::RotAxis)));
    chain.addSegment(KDL::Segment(KDL::Joint(KDL::Vector(0, 50, 0), KDL::Vector(0, 0, 1), KDL::Joint::RotAxis)));
    KDL::ChainFkSolverPos_recursive solver(chain);
    KDL::JntArray values(5);
    double value = 0;
    for (auto _ : state)
    {
        for (unsigned i = 0; i < 5; ++i)
            values(i) = i < 3 ? value : value * 0.017453292519943295;
        KDL::Frame end;
        solver.JntToCart(values, end);
        benchmark::DoNotOptimize(end);
        value = value < 90 ? value + 0.01 : 0;
    }
}

BENCHMARK(PoseMachine);
BENCHMARK(FindEndOfChainByKDL);

} // namespace
