/*
 * Times how fast a five-axis machine is posed, by the kinematics processor and by KDL, for the
 * same 1024 random steps. Machine builds a tree with two branches, one that carries the tool and
 * one that carries the workpiece, while KDLChain describes the same axes as one chain from the
 * workpiece to the tool. IsSameMachine compares the two models at one step before the clock
 * starts, so a change to an axis, a centre or their order has to be made in both.
 */
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>

#include <benchmark/benchmark.h>

#include <array>
#include <cmath>
#include <numbers>
#include <random>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wconversion" // within the library
#include <kdl/chain.hpp>
#include <kdl/chainfksolverpos_recursive.hpp>
#pragma GCC diagnostic pop

/// Steps of a simulated mill with a trunnion table, to random places: all its 25 objects are placed. KDL goes through
/// the same five axes from the workpiece to the tool, and gives a place for each.

namespace
{

using rovan::vxRovanMachDef;
using Units = measures::vxMeasurable::Units;
using Point = cadcam::vxTPoint3d<float>;

constexpr Point CentreOfA = {0, 250, 120};
constexpr Point CentreOfC = {310, 250, 0};
// The order of the values in a Step. KDLChain adds its joints in the same order, and Convert
// relies on the two rotary axes coming first.
const std::array<misc::vxstring, 5> AxisNames = {u"C", u"A", u"X", u"Y", u"Z"};
using Step = std::array<float, 5>;

std::vector<Step> PickSteps()
{
    // The fixed seed makes each call return the same steps, so both benchmarks pose the machine at
    // the same places.
    std::mt19937 random(1);
    std::uniform_real_distribution<float> pick(-1, 1);
    std::vector<Step> steps(1024);
    for (Step& step : steps)
        step = {360 * pick(random), 120 * pick(random), 500 * pick(random), 400 * pick(random), 300 * pick(random)};
    return steps;
}

class Machine
{
public:
    // The tool's branch has 5 + 4 + 5 + 2 = 16 objects and the workpiece's 4 + 3 + 2 = 9, which
    // makes the 25 that PoseMachine checks for.
    Machine()
    {
        Add<rovan::mkdTranslationalAxis>(u"X", Point{1, 0, 0});
        AddParts({u"column", u"left cover", u"right cover", u"cable chain"});
        Add<rovan::mkdTranslationalAxis>(u"Y", Point{0, 1, 0});
        AddParts({u"slide", u"bellows", u"motor"});
        Add<rovan::mkdTranslationalAxis>(u"Z", Point{0, 0, 1});
        AddParts({u"head", u"coolant pipe", u"lamp", u"spindle"});
        Add<rovan::mkdMountAdapter>(u"tool adapter");
        AddParts({u"tool"});

        // Starts the second branch. Without this, A would be carried by the tool adapter, and the
        // table would move along with X, Y and Z.
        m_carrier = nullptr;
        Add<rovan::mkdRotationalAxis>(u"A", Point{1, 0, 0}, CentreOfA);
        AddParts({u"trunnion", u"left bearing", u"right bearing"});
        Add<rovan::mkdRotationalAxis>(u"C", Point{0, 0, 1}, CentreOfC);
        AddParts({u"table", u"clamp"});
        Add<rovan::mkdCoordinateTransform>(u"pallet");
        AddParts({u"workpiece"});
    }

    [[nodiscard]] const misc::vxAutoPointer<vxRovanMachDef>& GetDefinition() const { return m_definition; }

private:
    /// The object carries what comes next.
    template <class Kind, class... Arguments>
    void Add(const misc::vxstring& name, Arguments... arguments)
    {
        const auto object = misc::MakeAutoPointer<Kind>(name, arguments..., Units::Metric);
        m_definition->AddObject(object, m_carrier);
        m_carrier = object;
    }

    void AddParts(std::initializer_list<misc::vxstring> names)
    {
        // The parts leave m_carrier as it is, so they hang side by side on the last object from
        // Add and don't carry each other.
        for (const misc::vxstring& name : names)
            m_definition->AddObject(
                misc::MakeAutoPointer<rovan::mkdPolygonalGeometry>(name, nullptr, u"", Units::Metric), m_carrier);
    }

    misc::vxAutoPointer<vxRovanMachDef> m_definition = misc::MakeAutoPointer<vxRovanMachDef>(Units::Metric, false);
    vxRovanMachDef::Object m_carrier;
};

/// The frame behind each joint, from the workpiece on.
class KDLChain
{
public:
    KDLChain()
    {
        const auto turn = [](const Point& centre, const KDL::Vector& direction)
        { return KDL::Joint(KDL::Vector(centre.x, centre.y, centre.z), direction, KDL::Joint::RotAxis); };
        // C comes first, being next to the workpiece. Both rotary directions are reversed, because
        // a table that turns by 30 degrees makes the tool turn by -30 degrees as seen from the
        // workpiece. X, Y and Z move the tool itself and keep their sign.
        for (const KDL::Joint& joint : {turn(CentreOfC, KDL::Vector(0, 0, -1)),
                                        turn(CentreOfA, KDL::Vector(-1, 0, 0)),
                                        KDL::Joint(KDL::Joint::TransX),
                                        KDL::Joint(KDL::Joint::TransY),
                                        KDL::Joint(KDL::Joint::TransZ)})
            m_chain.addSegment(KDL::Segment(joint));
    }

    static KDL::JntArray Convert(const Step& step)
    {
        KDL::JntArray values(5);
        // C and A come in degrees and KDL wants radians, so 90 becomes about 1.571; the three
        // lengths stay as they are.
        for (unsigned i = 0; i < 5; ++i)
            values(i) = i < 2 ? step[i] * std::numbers::pi / 180 : step[i];
        return values;
    }

    const std::vector<KDL::Frame>& Place(const KDL::JntArray& values)
    {
        m_solver.JntToCart(values, m_frames);
        return m_frames;
    }

private:
    // The solver keeps a reference to the chain, so the chain has to be declared before it, and a
    // copied KDLChain would still refer to the chain of the first. The segments may follow in the
    // constructor, since the solver reads the chain at each call.
    KDL::Chain m_chain;
    KDL::ChainFkSolverPos_recursive m_solver{m_chain};
    // One frame for each segment: KDL refuses to calculate when the sizes differ.
    std::vector<KDL::Frame> m_frames = std::vector<KDL::Frame>(5);
};

/// Whether both put the tool in the same place.
bool IsSameMachine(rovan::vxMachineKinematicsProcessor& processor, const Step& step)
{
    processor.UpdateAxesValues(AxisNames, step, true);
    const auto place = processor.GetRelativeObjectTransform(u"tool", u"workpiece").GetTranslation();
    KDLChain chain;
    const KDL::Vector expected = chain.Place(KDLChain::Convert(step)).back().p;
    // Only the tool's position is compared. It still shows a wrong turn or centre, because both
    // centres lie away from the origin. The tolerance leaves room for rounding in float.
    return std::hypot(place.x - expected.x(), place.y - expected.y(), place.z - expected.z()) < 0.001;
}

void PoseMachine(benchmark::State& state)
{
    rovan::vxMachineKinematicsProcessor processor(Machine().GetDefinition(), nullptr);
    const std::vector<Step> steps = PickSteps();
    if (processor.GetObjectMap().size() != 25 || !IsSameMachine(processor, steps.front()))
        return state.SkipWithError("this isn't the machine that KDL calculates");
    std::size_t next = 0;
    for (auto _ : state)
    {
        processor.UpdateAxesValues(AxisNames, steps[next++ % steps.size()], false);
        benchmark::ClobberMemory();
    }
}

void PoseChainByKDL(benchmark::State& state)
{
    KDLChain chain;
    std::vector<KDL::JntArray> steps;
    for (const Step& step : PickSteps())
        steps.push_back(KDLChain::Convert(step));
    // Runs through the converted steps and starts again after 1024. Converting them ahead of the
    // loop keeps that work out of the time.
    std::size_t next = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(chain.Place(steps[next++ % steps.size()]).data());
}

BENCHMARK(PoseMachine);
BENCHMARK(PoseChainByKDL);

} // namespace
