#pragma once

#include <rovan/control/RenderedSimulation.h>
#include <rovan/control/SimulationPosition.h>
#include <rovan/notify/vxRovanSimulationStatus.h>

#include <cstdint>
#include <functional>
#include <memory>

namespace opCollection
{
class vxRovanOperationAxisCache;
}
namespace rovan
{
class vxMachineKinematicsProcessor;
class vxRovanMachDef;
}
class vxRovanCollisionDetectionParameters;
class vxRovanDynamicMoveInfo;
class vxRovanFacadeLink;
class vxRovanNotificationDispatcher;
class vxRovanSimulationController;
class vxRovanSimulationMovesCache;

/// A simulation as those see it who take it through its programme: its controller, and whoever walks the programme for
/// ends of their own.
///
/// Whatever tells handlers may come back to another position, another programme or none: they may do anything.
class SteppedSimulation : public RenderedSimulation
{
public:
    using Operation = opCollection::vxRovanCoreOperation;
    using Move = opCollection::vxRovanCoreMove;
    using MovePlace = opCollection::MovePlace;

    // Where it stands

    /// An empty one when nothing is loaded, never null. Whoever walks it keeps this share: unloading puts another one
    /// in its place.
    [[nodiscard]] virtual std::shared_ptr<const opCollection::vxRovanOperationListImpl> GetProgramme() const = 0;
    /// The one place where this is kept. Only the controller and the jumps below write it.
    [[nodiscard]] virtual SimulationPosition& GetPosition() = 0;
    /// The controller writes it.
    [[nodiscard]] virtual vxRovanSimulationStatus& GetStatus() = 0;
    /// Whether the host moves the axes itself. The simulation can't be stopped then.
    [[nodiscard]] virtual bool IsInManualMode() const = 0;

    // Moving

    /// Poses the machine as the move of the current operation says, and looks for collisions there. It takes the move's
    /// completion over into the position, tells nobody of the new position, and leaves the current move as it is.
    virtual void ApplyMove(const Move& move) = 0;
    /// The same without looking for collisions.
    virtual void ApplyMoveUnchecked(const Move& move) = 0;
    /// Tells the handlers that the position is another one. A stop of the programme may pause the simulation here.
    virtual void OnCurrentMoveChanged() = 0;

    /// Equips the machine for the operation and stands at its first move, or after it when that is a sub-move to step
    /// over. Tells the handlers.
    virtual void SetCurrentOperation(Operation& operation, bool stepsOverLeadingSubMove) = 0;
    /// Jumps to just before the move, and has the controller make the last step. The handlers hear of the move only.
    virtual void SetCurrentMove(const MovePlace& place) = 0;

    /// Pauses, if the host wants that at stops of the programme, and tells the handlers of the stop.
    virtual void HandleProgramStop() = 0;

    /// Lets somebody walk the programme while nobody hears or sees it and nothing is checked. Then all is as before,
    /// also when the walk throws: the position, the status, the machine.
    virtual void MakeDetour(const std::function<void()>& walk) = 0;

    /// Corrects a move that ends on the way between two others, so that the tool's tip follows its arc or, where the
    /// programme asks for that (RTCP), goes straight. Where it can't be done, the axis values stay, and the setting
    /// counts as invalid.
    virtual void KeepToolPoint(const MovePlace& previous, const MovePlace& next, Move& partialMove) = 0;

    // Checks

    /// Whether anybody looks at what the moves do: collision control, or the verifier.
    [[nodiscard]] virtual bool ChecksMoves() const = 0;
    [[nodiscard]] virtual const vxRovanCollisionDetectionParameters& GetCollisionDetectionParameters() const = 0;
    /// Has the verification work off what the moves of a step have left for it.
    /// @param mayWait for further steps, unless a tool may have touched a stock
    virtual void FlushVerificationAfterStep(bool mayWait) = 0;
    /// Keeps the number of cuts for the report of a run that nobody watches.
    virtual void StoreSimulatedCuts() = 0;

    // The clock

    /// Whether ticks come. None begins after they have been switched off.
    virtual void SetTicking(bool isTicking) = 0;
    /// In milliseconds between two ticks.
    virtual void SetStepTimerPeriod(std::uint32_t period) = 0;

    // The picture

    /// Whether its changes wait, so that nobody would see the moves on the way; never without a picture.
    [[nodiscard]] virtual bool IsPictureHeld() const = 0;
    /// Shows the changes that wait, unless it is held.
    virtual void FlushGraphUpdates() = 0;
    /// In pictures a second; 0 or less for no limit.
    [[nodiscard]] virtual int GetMaxFrameRate() const = 0;

    // What the way is measured by. Both are worked out when they are first asked for, and go with the programme.

    /// When moves end.
    /// @throws exceptions::vxRovanTimeBasedException when the moves have no usable times
    [[nodiscard]] virtual misc::vxAutoPointer<const vxRovanDynamicMoveInfo> GetTimeInfoPointer() = 0;
    /// How long moves are; null without a programme.
    [[nodiscard]] virtual misc::vxAutoPointer<const vxRovanSimulationMovesCache> GetSimulationMovesCache() = 0;
    /// Whether the lengths have been worked out.
    [[nodiscard]] virtual bool HasLengthModeInfo() const = 0;

    // Others

    /// Makes one when there is none.
    [[nodiscard]] virtual std::shared_ptr<vxRovanSimulationController> GetSimulationController() = 0;
    [[nodiscard]] virtual rovan::vxMachineKinematicsProcessor& GetKinematicsProcessor() = 0;
    /// Only with a machine.
    [[nodiscard]] virtual const rovan::vxRovanMachDef& GetMachineDefinition() const = 0;
    [[nodiscard]] virtual opCollection::vxRovanOperationAxisCache& GetAxisCache() = 0;
    [[nodiscard]] virtual vxRovanNotificationDispatcher& GetNotificationDispatcher() = 0;
    /// The way to stop as if the host had asked for it.
    [[nodiscard]] virtual vxRovanFacadeLink& GetFacadeLink() = 0;

protected:
    ~SteppedSimulation() = default;
};
