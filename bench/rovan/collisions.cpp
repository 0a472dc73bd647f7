/*
 * Drives a machine built from a shared scene through a fixed run of moves, with and without
 * collision checking, and then feeds the same motion straight to the collision checker. Machine
 * turns the scene into a kinematic tree, collision groups and one operation, and Step takes it one
 * move further. In a checked machine the plugin callback passes each change on to the collision
 * control, and the events end up in a counter. EngineAlone uses an unchecked machine beforehand
 * only to record where the parts are at each step. Steps have to be taken in order from 0, and
 * there are scene::StepCount of them.
 */
#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>
#include <rovan/operations/moves/vxRovanMoveNumbering.h>
#include <rovan/shell/vxRovanShell.h>

#include <bench/engines/collision/Scene.h>

#include <misc/core/numbertext.h>

#include <benchmark/benchmark.h>

// A step of a simulation that looks for collisions of 60 pairs all the way, beside what the collision engine takes when
// it gets the places of the parts for nothing.

namespace
{

using misc::vxstring;
using Matrix = rovan::mkdKinematicObject::Matrix;

constexpr auto Metric = measures::vxMeasurable::Units::Metric;

const scene::Scene& GetScene()
{
    // Built at the first call and kept until the program ends, so references into it stay valid
    // and all benchmarks work on the same parts.
    static const scene::Scene scene = scene::Build();
    return scene;
}

vxstring GetName(std::size_t part)
{
    // The index keeps names apart when parts share one: part 3 called "jaw" becomes "jaw 3". The
    // tree, the collision groups and the checker all find parts by this text, so it has to be made
    // here for each of them.
    return vxstring(GetScene().parts[part].name) + u" " + misc::ToString(part);
}

// Requests to pause, run or stop are dropped, so the loop of the benchmark alone decides when the
// next step comes.
struct NoFacade final : vxRovanFacadeLink
{
    void PauseSimulation() override {}
    void RunSimulation(bool) override {}
    void StopSimulation(bool) override {}
};

class Counter final : public vxRovanPluginNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& /*event*/) override { ++count; }

    std::size_t count = 0;
};

/// The machine of the scene, with axes that take its parts where the scene has them.
class Machine final : private rovan::vxMachineKinematicsProcessorPlugin
{
public:
    // The tree and the moves are complete before the processor gets the definition. An unchecked
    // machine leaves early: it is not added as a plugin and the control never takes its machine,
    // so a step costs only the move of the axes.
    explicit Machine(bool isChecked) : m_control(m_core, m_view, GetParameters(), false, {})
    {
        m_core.machine.SetMachineDefinition(m_definition);
        m_core.dispatcher.AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&counter));
        AddParts();
        AddMoves();
        m_core.processor.SetMachineDefinition(*m_definition);
        if (!isChecked)
            return;
        m_core.processor.AddPlugin(misc::Borrow<rovan::vxMachineKinematicsProcessorPlugin>(this));
        m_control.TakeMachine(m_definition);
    }
    // The processor only borrowed this object as a plugin, so it has to let go before the members
    // are destroyed.
    ~Machine() override { m_core.processor.RemoveAllPlugins(); }

    // The number only tells the first step from the others; it is no position. Step(5) after
    // Step(2) goes to move 3, so callers count up from 0 and stop before StepCount, or the
    // iterator leaves the list.
    void Step(std::size_t number)
    {
        if (number == 0)
            m_core.position.move = m_core.position.operation->moves.begin();
        else
            ++m_core.position.move;
        m_core.processor.UpdateAxesValues(m_axisNames, m_core.position.move->GetAxisValues(), false);
    }

    [[nodiscard]] const Matrix& GetPlace(const vxstring& part) const
    {
        return m_core.processor.GetObjectTransform(part);
    }

    // Declared before the shell's members and therefore destroyed after them, since the dispatcher
    // in m_core borrows it.
    Counter counter;

private:
    static vxRovanCollisionDetectionParameters GetParameters()
    {
        vxRovanCollisionDetectionParameters parameters;
        parameters.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
        return parameters;
    }

    // The only link from the moving axes to the collision control, and it works only if the
    // constructor added this object as a plugin.
    void OnAfterApply() override { m_control.RecheckCollisions(); }
    void OnObjectAdded(rovan::mkdKinematicObject*, rovan::mkdKinematicObject*) override {}
    void OnObjectRemoved(rovan::mkdKinematicObject*) override {}

    void AddParts()
    {
        using Object = rovan::vxRovanMachDef::Object;
        const auto addLinear = [&](const char16_t* name, const scene::Point& direction, const Object& carrier) -> Object
        {
            const auto axis = misc::MakeAutoPointer<rovan::mkdTranslationalAxis>(name, direction, Metric);
            axis->SetMinValue(-1e4);
            axis->SetMaxValue(1e4);
            m_definition->AddObjectToMainTree(axis, carrier);
            return axis;
        };
        const auto addRotary = [&](const char16_t* name, const scene::Point& direction, const Object& carrier) -> Object
        {
            const auto axis = misc::MakeAutoPointer<rovan::mkdRotationalAxis>(name, direction, scene::Point(), Metric);
            // Far beyond what the moves ask for: C turns by 0.3 a step and would come to 10000
            // only after step 33333.
            axis->SetMinValue(-1e4);
            axis->SetMaxValue(1e4);
            m_definition->AddObjectToMainTree(axis, carrier);
            return axis;
        };
        // Read from the inside out: X hangs on the root, Y on X and Z on Y, so whatever Z carries
        // follows all three. In the same way the table on C also tilts with A.
        const Object head = addLinear(u"Z", {0, 0, 1}, addLinear(u"Y", {0, 1, 0}, addLinear(u"X", {1, 0, 0}, {})));
        const Object cradle = addRotary(u"A", {1, 0, 0}, {});
        const Object table = addRotary(u"C", {0, 0, 1}, cradle);
        const scene::Scene& scene = GetScene();
        for (std::size_t i = 0; i < scene.parts.size(); ++i)
        {
            // A pointer to a member of scene::Step, which tells what carries the part. Anything
            // but head, cradle and table gets an empty carrier and so hangs on the root, where no
            // axis moves it.
            const auto place = scene.parts[i].place;
            const Object carrier = place == &scene::Step::head     ? head
                                   : place == &scene::Step::cradle ? cradle
                                   : place == &scene::Step::table  ? table
                                                                   : Object();
            m_definition->AddObjectToMainTree(
                misc::MakeAutoPointer<rovan::mkdPolygonalGeometry>(
                    GetName(i), misc::MakeAutoPointer<scene::Mesh>(scene.parts[i].mesh), vxstring(), Metric),
                carrier);
        }
        rovan::vxRovanMachDef::CollisionGroups groups;
        for (const auto& [first, second] : scene.pairs)
        {
            // One group for each pair, with one part on either side. Its name is the number of
            // groups so far, so no two are the same.
            rovan::CollisionGroup group{misc::ToString(groups.size()), {}, {}};
            group.firstSide.AddName(GetName(first));
            group.secondSide.AddName(GetName(second));
            groups.emplace(group.name, group);
        }
        m_definition->SetCollisionGroups(groups);
    }

    void AddMoves()
    {
        cadcam::vxEnrichedPostedTP toolpath;
        for (std::size_t i = 0; i < scene::StepCount; ++i)
        {
            const auto t = static_cast<double>(i);
            const collision::Vector& head = GetScene().steps[i].head.position;
            vxEnrichedPostedMove move(m_axisNames.size());
            // The values follow the order of m_axisNames. A swings by 0.25 radians, turned into
            // degrees: at step 224 it is about 14.3, and C is 67.2. A whole swing takes about 898
            // steps, a turn of C 1200.
            for (std::size_t axis = 0;
                 const double value :
                 {head.x, head.y, head.z, 0.25 * std::sin(t * 0.007) * 180 / std::numbers::pi, t * 0.3})
                move.SetAxisValue(axis++, static_cast<float>(value));
            toolpath.push_back(move);
        }
        opCollection::vxRovanMoveNumbering numbering;
        auto& operation = m_core.programme->operations->AppendOperation();
        operation.moves = numbering.CreateMoves(toolpath, false);
        m_core.programme->operations->Build();
        m_core.position.operation = &operation;
    }

    // The order matters: the host needs the facade, the core needs both, the view needs the core,
    // and the control needs the core and the view.
    NoFacade m_facade;
    vxRovanShell m_host{m_facade, {}, false, {}, {}};
    shell::Core m_core{m_host, m_facade, nullptr};
    shell::View m_view{m_core};
    misc::vxAutoPointer<rovan::vxRovanMachDef> m_definition =
        misc::MakeAutoPointer<rovan::vxRovanMachDef>(Metric, false);
    vxRovanShellCollisionControl m_control;
    const std::vector<vxstring> m_axisNames = {u"X", u"Y", u"Z", u"A", u"C"};
};

void Run(benchmark::State& state, bool isChecked)
{
    Machine machine(isChecked);
    std::size_t step = 0;
    for (auto _ : state)
        machine.Step(step++);
    state.counters["collisions"] = static_cast<double>(machine.counter.count);
}

void CheckedStep(benchmark::State& state)
{
    Run(state, true);
}
// The number of iterations is fixed because the operation has just this many moves. Left to choose
// for itself, the library would step past the last one.
BENCHMARK(CheckedStep)->Iterations(scene::StepCount)->Unit(benchmark::kMicrosecond);

void UncheckedStep(benchmark::State& state)
{
    Run(state, false);
}
BENCHMARK(UncheckedStep)->Iterations(scene::StepCount)->Unit(benchmark::kMicrosecond);

class EngineCounter final : public vxRovCollisionCheckerNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& /*event*/, const std::uint32_t& /*level*/) override { ++count; }

    std::size_t count = 0;
};

void EngineAlone(benchmark::State& state)
{
    const scene::Scene& scene = GetScene();
    vxRovCollisionChecker checker(0, {0}, true, true, 0, false, {});
    const auto counter = misc::MakeAutoPointer<EngineCounter>();
    checker.RegisterNotificationHandler(counter, true);
    std::vector<vxstring> names;
    for (std::size_t i = 0; i < scene.parts.size(); ++i)
    {
        names.push_back(GetName(i));
        checker.AddObject(names.back(), misc::MakeAutoPointer<scene::Mesh>(scene.parts[i].mesh));
    }
    for (const auto& [first, second] : scene.pairs)
        checker.AddCollisionPair(names[first], names[second], {});
    // First by step, then by part in the order of names. All of it is worked out before the loop,
    // so the time holds no kinematics.
    std::vector<std::vector<Matrix>> places;
    Machine machine(false);
    for (std::size_t i = 0; i < scene::StepCount; ++i)
    {
        machine.Step(i);
        for (auto& own = places.emplace_back(); const vxstring& name : names)
            own.push_back(machine.GetPlace(name));
    }

    std::size_t step = 0;
    for (auto _ : state)
    {
        // Step 0 has nothing before it, so its parts go from places[0] to places[0]. This line has
        // to come before the next, which moves step on: at step 3 it takes 2, and the next takes 3
        // and leaves 4.
        const std::vector<Matrix>& from = places[step == 0 ? 0 : step - 1];
        const std::vector<Matrix>& to = places[step++];
        // Parts fixed to the machine have the same place throughout, so the checker is not told of
        // them.
        for (std::size_t i = 0; i < names.size(); ++i)
            if (scene.parts[i].place != &scene::Step::machine)
                checker.ObjectChanged(names[i], from[i], to[i]);
        checker.CheckCollision(false);
    }
    state.counters["collisions"] = static_cast<double>(counter->count);
}
BENCHMARK(EngineAlone)->Iterations(scene::StepCount)->Unit(benchmark::kMicrosecond);

} // namespace
