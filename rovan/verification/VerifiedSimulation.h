#pragma once

#include <rovan/control/SteppedSimulation.h>
#include <rovan/operations/moves/ReferenceStreamLocation.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>
#include <rovan/settings/vxRovanProximityDetectionParameters.h>
#include <rovan/verification/Jaws.h>
#include <rovan/verification/ShownStocks.h>

#include <cstdint>
#include <functional>
#include <set>

class vxIProgressProcess;
class vxRovanSimulationTimings;

namespace rovan
{

/// A simulation as its verification sees it, which follows the position and has jaws, cut-offs and contacts seen to.
class VerifiedSimulation : public SteppedSimulation
{
public:
    using Point = cadcam::vxTPoint3d<float>;

    /// The tolerances are in the machine's unit.
    struct Tolerances
    {
        double stl = 0; ///< how far meshes run from the true shapes
        double target = 0;
        double targetOffset = 0;
        double collision = 0; ///< how deep a contact may be before it is one; may be below 0
    };

    // What the host has chosen

    [[nodiscard]] virtual Tolerances GetTolerances() const = 0;
    [[nodiscard]] virtual bool IsProximityDetectionEnabled() const = 0;
    /// The distances are in the machine's unit.
    [[nodiscard]] virtual vxRovanProximityDetectionParameters GetToolPartsSafetyDistances() const = 0;
    /// Whether moves are followed by checks of the machine's parts, stocks among them.
    [[nodiscard]] virtual bool LooksForCollisions() const = 0;

    // What the programme says beside its moves

    /// What the streams do at each NCI number, counted from 0 here. Empty unless there are several.
    [[nodiscard]] virtual const std::vector<opCollection::MultiplexedMoveDescriptor>& GetStreamMoves() const = 0;
    /// The offset by which the current operation moves the tool in its holder.
    [[nodiscard]] virtual Point GetToolOffset(const misc::vxstring& tool) const = 0;

    // Moving

    /// Lets the verification walk to where the simulation stands. Meanwhile nobody else hears of that, nothing is
    /// checked, and the picture waits. All is put back also when the walk throws.
    virtual void MakeCatchUp(const std::function<void()>& walk) = 0;
    /// Runs a long process as the host wants that. It has ended when this returns.
    virtual void RunInternalProcess(vxIProgressProcess& process) = 0;

    // What is left of the stocks

    /// Fresh stocks come: nothing has been handed over or clamped. Call it within a catch-up that goes on to the start.
    virtual void RewindMaterial() = 0;
    [[nodiscard]] virtual ShownStocks& GetShownStocks() = 0;
    [[nodiscard]] virtual Jaws& GetJaws() = 0;

    /// Counts what cutting takes.
    [[nodiscard]] virtual vxRovanSimulationTimings& GetTimings() = 0;

    /// Takes parts that nobody holds any more off their stocks.
    virtual void CutOffReleasedComponents() = 0;
    /// For each move that has been cut: a chuck that goes away from a part which another one holds, too, loses it.
    /// @param executeCuts makes those that wait
    /// @returns false when a handler has gone elsewhere
    [[nodiscard]] virtual bool WatchHeldParts(const std::function<void()>& executeCuts) = 0;

    /// A part of the tool has touched the stock, or has come too near.
    /// @param completion of the move
    /// @param flags which part it was, and which of both
    virtual void ReportVerifierToolCollision(const opCollection::MovePlace& place, const misc::vxstring& toolName,
                                             const misc::vxstring& otherName, double completion,
                                             std::uint32_t flags) = 0;

protected:
    ~VerifiedSimulation() = default;
};

} // namespace rovan
