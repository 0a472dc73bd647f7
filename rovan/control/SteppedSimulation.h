#pragma once

#include <rovan/control/ProgrammeWalk.h>
#include <rovan/control/RenderedSimulation.h>
#include <rovan/control/StepMeasures.h>
#include <rovan/notify/vxRovanSimulationStatus.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>

#include <cstdint>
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
class vxRovanFacadeLink;
class vxRovanNotificationDispatcher;
class vxRovanSimulationController;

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

    /// An empty one when nothing is loaded, never null. Whoever walks it keeps a share: unloading puts another one in
    /// its place.
    [[nodiscard]] virtual const std::shared_ptr<const opCollection::vxRovanOperationListImpl>& GetProgramme() const = 0;
    /// The one place where this is kept. Only the controller and the walk write it.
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

    /// Corrects a move that ends on the way between two others, so that the tool's tip follows its arc or, where the
    /// programme asks for that (RTCP), goes straight. Where it can't be done, the axis values stay, and the setting
    /// counts as invalid.
    virtual void KeepToolPoint(const MovePlace& previous, const MovePlace& next, Move& partialMove) = 0;

    // Checks

    /// Whether anybody looks at what the moves do: collision control, or the verifier.
    [[nodiscard]] virtual bool ChecksMoves() const = 0;
    /// The parameters as the host has set them.
    [[nodiscard]] virtual const vxRovanCollisionDetectionParameters& GetCollisionDetectionParameters() const = 0;
    /// How far apart the places are at most at which the interpolated mode looks, in the unit of the programme.
    [[nodiscard]] virtual vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters
    GetStepsOnTheWay() const = 0;
    /// Has the verification work off what the moves of a step have left for it.
    virtual void FlushVerificationAfterStep() = 0;
    /// Keeps the number of cuts for the report of a run that nobody watches.
    virtual void StoreSimulatedCuts() = 0;

    // The picture

    /// Whether its changes wait, so that nobody would see the moves on the way; never without a picture.
    [[nodiscard]] virtual bool IsPictureHeld() const = 0;
    /// Shows the changes that wait, unless it is held.
    virtual void FlushGraphUpdates() = 0;
    /// The same in the middle of a run.
    virtual void ShowRun() = 0;
    /// The rate in pictures a second; 0 or less for no limit.
    [[nodiscard]] virtual int GetMaxFrameRate() const = 0;

    // Others

    [[nodiscard]] virtual ProgrammeWalk& GetWalk() = 0;
    [[nodiscard]] virtual StepMeasures& GetMeasures() = 0;
    /// Makes one when there is none.
    [[nodiscard]] virtual std::shared_ptr<vxRovanSimulationController> GetSimulationController() = 0;
    [[nodiscard]] virtual rovan::vxMachineKinematicsProcessor& GetKinematicsProcessor() = 0;
    /// There has to be a machine.
    [[nodiscard]] virtual const rovan::vxRovanMachDef& GetMachineDefinition() const = 0;
    [[nodiscard]] virtual opCollection::vxRovanOperationAxisCache& GetAxisCache() = 0;
    [[nodiscard]] virtual vxRovanNotificationDispatcher& GetNotificationDispatcher() = 0;
    /// The way to stop as if the host had asked for it.
    [[nodiscard]] virtual vxRovanFacadeLink& GetFacadeLink() = 0;

protected:
    ~SteppedSimulation() = default;
};
