/*
 * Joins a kinematic machine, a small programme and a collision control, so that a test can pose
 * axes and read what was reported as text. Objects and groups go into the definition first; Start
 * then hands it to the processor and to the control. From there a pose runs through the processor,
 * whose plugin callbacks lead back to the control, and the listener's text is what the posing and
 * checking methods return.
 */
#pragma once

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdTailStock.h>
#include <rovan/machine/model/mkdWorkPiece.h>
#include <rovan/shell/collision/vxRovanShellCollisionControl.h>

#include <misc/core/numbertext.h>

#include <tests/rovan/machine/model/Objects.h>
#include <tests/rovan/shell/Simulation.h>
#include <tests/support/Meshes.h>

namespace tests
{

inline vxRovanCollisionDetectionParameters InMode(vxRovanCollisionDetectionParameters::CollisionDetectionMode mode)
{
    vxRovanCollisionDetectionParameters parameters;
    parameters.SetMode(mode);
    return parameters;
}

/// A machine that is put together in a test, with as much of a simulation as its checks need. It stands in a programme
/// of two operations with 20 moves each, which say nothing of axes.
class CheckedMachine final : private rovan::vxMachineKinematicsProcessorPlugin
{
public:
    using Control = vxRovanShellCollisionControl;
    using Parameters = vxRovanCollisionDetectionParameters;
    using Names = std::vector<misc::vxstring>;

    explicit CheckedMachine(const Parameters& parameters = InMode(Parameters::Dynamic))
        : control(core, view, parameters, false, {})
    {
        core.machine.SetMachineDefinition(definition);
        core.dispatcher.AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
        core.processor.AddPlugin(misc::Borrow<rovan::vxMachineKinematicsProcessorPlugin>(this));
        SampleJob job = {"mill3", {u"X"}, {SampleJob::Moves(20, {0}), SampleJob::Moves(20, {0})}};
        opCollection::vxRovanMoveNumbering numbering;
        for (const vxRovanCADCAMInputOperation& input : MakeOperations(job))
            core.programme->operations->AppendOperation().moves =
                numbering.CreateMoves(*input.GetEnrichedPostedTP(), false);
        core.programme->operations->Build();
        // Tests read the current move, so the position needs an operation and a move from the
        // beginning.
        GoTo(0, 0);
    }
    // The processor has this object as a plugin and lets go of it here, while all members still
    // exist.
    ~CheckedMachine() { core.processor.RemoveAllPlugins(); }

    /// @param carrier null for the bed
    template <class Object>
    Object Add(const Object& object, const rovan::vxRovanMachDef::Object& carrier = {})
    {
        // This changes the definition alone. Once the machine has started, the processor has to be
        // given the object as well.
        definition->AddObjectToMainTree(object, carrier);
        return object;
    }

    /// All of the one side against all of the other.
    void Separate(const Names& first, const Names& second)
    {
        // Groups are keyed by name, so the count so far gives each its own: "group 0", then "group
        // 1".
        rovan::CollisionGroup group{u"group " + misc::ToString(definition->GetCollisionGroups().size()), {}, {}};
        for (const misc::vxstring& name : first)
            group.firstSide.AddName(name);
        for (const misc::vxstring& name : second)
            group.secondSide.AddName(name);
        // This is a copy, so the new group counts only when the whole set is given back.
        auto groups = definition->GetCollisionGroups();
        groups.emplace(group.name, group);
        definition->SetCollisionGroups(groups);
    }

    /// Begins another machine.
    void Renew()
    {
        // The control and the processor drop the old objects before the definition that holds them
        // is replaced. Programme and position stay as they are.
        control.ForgetMachine();
        core.processor.Clear();
        definition = misc::MakeAutoPointer<rovan::vxRovanMachDef>(Metric, false);
        core.machine.SetMachineDefinition(definition);
    }

    /// To be called when the machine is whole.
    void Start()
    {
        // The text of the first check is dropped, so a test doesn't find it in its own first
        // result.
        core.processor.SetMachineDefinition(*definition);
        control.TakeMachine(definition);
        Check();
    }

    /// The simulation stands there now, and nothing has moved yet.
    void GoTo(std::size_t operation, int move)
    {
        // The move counts from 0 and must stay below the 20 of an operation. The completion of the
        // position isn't reset.
        core.position.operation = core.programme->operations->GetOperationAt(operation);
        core.position.move = core.position.operation->moves.begin();
        for (int i = 0; i < move; ++i)
            ++core.position.move;
    }

    /// Makes the next move.
    std::string Move(const Names& axes, const std::vector<float>& values)
    {
        // The position steps first, so that what the pose brings about belongs to the new move.
        core.programme->operations->StepMove(core.position, opCollection::Direction::Forward);
        return Pose(axes, values);
    }
    std::string Pose(const Names& axes, const std::vector<float>& values)
    {
        // Axes and values go together by index. The check comes from OnAfterApply, and the
        // position stays in its move, so several poses can share one.
        core.processor.UpdateAxesValues(axes, values, true);
        return listener.Take();
    }
    std::string Check()
    {
        control.RecheckCollisions();
        return listener.Take();
    }

    [[nodiscard]] ApplicationLog& GetLog() { return m_host.log; }

private:
    void OnAfterApply() override { control.RecheckCollisions(); }
    void OnObjectAdded(rovan::mkdKinematicObject* object, rovan::mkdKinematicObject* parent) override
    {
        control.OnObjectAdded(*object, parent);
    }
    void OnObjectRemoved(rovan::mkdKinematicObject* object) override { control.OnObjectRemoved(*object); }

    // Members are made in this order: core needs the host's shell, view needs core, and control
    // needs both.
    Simulation m_host{"mill3"};

public:
    Listener listener;
    shell::Core core{m_host.shell, m_host.shell.GetFacadeLink(), nullptr};
    shell::View view{core};
    misc::vxAutoPointer<rovan::vxRovanMachDef> definition = misc::MakeAutoPointer<rovan::vxRovanMachDef>(Metric, false);
    Control control;
};

// The corner comes before the size here, but after it in Block.
template <class Kind>
auto NewPart(const misc::vxstring& name, const Point& corner, const Point& size)
{
    return misc::MakeAutoPointer<Kind>(name, Block(size, corner), misc::vxstring(), Metric);
}

} // namespace tests
