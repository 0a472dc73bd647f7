#pragma once

#include <rovan/control/SteppedSimulation.h>
#include <rovan/control/vxRovanFacadeLink.h>
#include <rovan/control/vxRovanSimulationTimings.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/operations/store/vxRovanOperationList.h>
#include <rovan/shell/core/Programme.h>
#include <rovan/shell/core/Settings.h>
#include <rovan/shell/core/vxRovanMachineDefinitionHolder.h>

#include <functional>
#include <set>

namespace rovan
{
class MachineScripts;
class StockCutting;
class vxDemsaPlugin;
}
namespace tpgraphic
{
class ShownToolpaths;
}
class vxRovanSimulationController;

namespace shell
{

/// What all rooms of the simulation read. It does nothing itself.
///
/// Each value belongs to somebody: `loading` puts machines and programmes in place, `position`, the controller and
/// `motion` move the position.
struct Core
{
    using Operation = Programme::Operation;
    using Move = Programme::Move;

    using Engine = misc::vxAutoPointer<rovan::vxDemsaPlugin>;

    /// The first two must live as long as this object.
    /// @param self the simulation as its controller sees it
    /// @param ownEngine null for one that is off
    Core(SteppedSimulation& self, vxRovanFacadeLink& facadeLink, const Engine& ownEngine);
    Core(const Core&) = delete;
    Core& operator=(const Core&) = delete;

    /// @throws misc::vxException "Accessing VX_NULL pointer" without an operation
    [[nodiscard]] Operation& GetCurrentOperation() const;
    /// Null when the simulation stands at no move.
    [[nodiscard]] Move* GetCurrentMove() const noexcept { return position.move.Get(); }
    /// 0 when there is no current move.
    [[nodiscard]] std::uint32_t GetCurrentNciNr() const noexcept;

    // As hosts see the position.

    [[nodiscard]] opCollection::vxRovanOperationIterator GetOperationIterator(const Operation* operation) const;
    [[nodiscard]] opCollection::vxRovanComplexMoveIterator
    GetMoveIterator(const opCollection::CoreMoves::Position& move) const;

    /// The move, or those of all streams at its number. A move that hosts feed may have any number.
    [[nodiscard]] std::vector<const vxEnrichedPostedMove*> GetMovesAt(const Move& move) const;

    /// How far shapes may be off in collision checks, in the unit in which the machine has come. One that the host
    /// hasn't chosen is the same length on every machine: a tenth of an inch would hide contacts.
    [[nodiscard]] double GetTargetTolerance() const;

    /// From lengths that the host has set to those of the machine, which a job in other units converts.
    [[nodiscard]] double GetLengthFactor() const;

    /// Such machines hold their workpieces otherwise.
    [[nodiscard]] bool HasTfAxis() const;

    /// The current move takes the axis there.
    void TellOfLimit(const misc::vxstring& axis, rovan::vxAxisLimitViolation kind);

    /// Tells the handlers, with the text of this number in the section "vxRovan".
    void Warn(std::uint64_t kind, std::uint32_t text) const;

    Settings settings;

    vxRovanMachineDefinitionHolder machine;

    const Engine engine;                                                          ///< never null, but mostly off
    const misc::vxAutoPointer<rovan::vxMachineKinematicsProcessor> heldProcessor; ///< the engine's while that is on
    rovan::vxMachineKinematicsProcessor& processor = *heldProcessor;

    /// The scripts of the machine; null when it has none. Whoever calls them keeps a share: they may let handlers know.
    std::shared_ptr<rovan::MachineScripts> scripts;

    /// Never null. Whoever walks it keeps a share: unloading puts an empty one in its place.
    std::shared_ptr<Programme> programme = std::make_shared<Programme>();
    /// The same share, for those who need no more of it.
    std::shared_ptr<const opCollection::vxRovanOperationListImpl> operations{programme, programme->operations.Get()};
    opCollection::vxRovanOperationList operationList{programme->operations}; ///< for hosts

    SimulationPosition position;
    Operation* previousOperation = nullptr; ///< from which the simulation came to the current one; may be null
    vxRovanSimulationStatus status = vxRovanSimulationStatus::Stopped;
    /// Whether the host has moved the machine since the programme was loaded or started again. Contacts have no place
    /// in the programme then.
    bool hasAppliedHostMove = false;
    /// The machine stands where the host has led it itself, and not where the programme has.
    bool isMovedByHand = false;
    /// Where the host has put parts of the machine itself, by their names. It holds until another operation begins.
    Programme::NamedMatrices transformsByHand;
    /// The axis values after a share of the move that the host applies now. Null when they go evenly.
    std::function<Move(double share)> hostWay;

    /// While the machine is set up, limits and big turns go unreported. SettingUp sets it.
    bool isSettingUp = false;
    /// Has a check look at all pairs, also at those that haven't moved. FullCheck sets it.
    bool checksFully = false;

    // Neighbours

    SteppedSimulation& simulation;
    vxRovanFacadeLink& facade;
    vxRovanNotificationDispatcher dispatcher;
    vxRovanSimulationTimings timings;
    /// Null until somebody needs it: position/Metrics.h makes it.
    std::shared_ptr<vxRovanSimulationController> controller;

    // Null for those that there aren't.

    rovan::StockCutting* verification = nullptr;
    tpgraphic::ShownToolpaths* toolpaths = nullptr;
};

} // namespace shell
