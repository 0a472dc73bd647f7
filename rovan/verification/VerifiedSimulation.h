#pragma once

#include <rovan/control/SteppedSimulation.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/operations/moves/ReferenceStreamLocation.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>
#include <rovan/settings/vxRovanProximityDetectionParameters.h>

#include <cstdint>

class vxIProgressProcess;
class vxRovanSimulationTimings;

namespace mmedia
{
class vxOpenGLSceneSheetFeeder;
}

namespace rovan
{

/// A simulation as its verification sees it, which follows the position and has jaws, cut-offs and contacts seen to.
class VerifiedSimulation : public SteppedSimulation
{
public:
    using Mesh = mkdPolygonalGeometry::Mesh;
    using Point = cadcam::vxTPoint3d<float>;

    /// In the machine's unit.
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
    /// In the machine's unit.
    [[nodiscard]] virtual vxRovanProximityDetectionParameters GetToolPartsSafetyDistances() const = 0;

    // What the programme says beside its moves

    /// What the streams do at each NCI number, counted from 0 here. Empty unless there are several.
    [[nodiscard]] virtual const std::vector<opCollection::MultiplexedMoveDescriptor>& GetStreamMoves() const = 0;
    /// By which the current operation moves the tool in its holder.
    [[nodiscard]] virtual Point GetToolOffset(const misc::vxstring& tool) const = 0;

    // Moving

    /// As the user's step does. The verification hears of it like of any other.
    virtual void StepToNextMove() = 0;
    /// Stands there, also within a move, and tells nobody.
    virtual void ReturnTo(const SimulationPosition& position) = 0;
    /// Lets the verification walk to where the simulation stands. Meanwhile nobody else hears of that, nothing is
    /// checked, and the picture waits. All is put back also when the walk throws.
    virtual void MakeCatchUp(const std::function<void()>& walk) = 0;
    /// Runs a long process as the host wants that. It has ended when this returns.
    virtual void RunInternalProcess(vxIProgressProcess& process) = 0;

    // What is left of the stocks

    /// Fresh stocks come: nothing has been handed over or clamped. Call it within a catch-up that goes on to the start.
    virtual void RewindMaterial() = 0;
    /// Gives a part another mesh for as long as the job lasts, and tells the picture and the checks of it.
    virtual void SetMesh(const misc::vxAutoPointer<mkdPolygonalGeometry>& part, const Mesh& mesh) = 0;

    /// Gives the stock this mesh, and tells the picture and the checks of it.
    virtual void ShowCutStock(const mkdStockGeometry& stock, const Mesh& mesh) = 0;
    /// What the stock looked like before that; what it shows when there was no such call. It may be null.
    [[nodiscard]] virtual Mesh GetUncutMesh(const mkdStockGeometry& stock) const = 0;
    virtual void ShowUncutStock(const mkdStockGeometry& stock) = 0;
    /// The stock is drawn in another way, or whoever cuts it is somebody else.
    virtual void UpdateStockGraphics(const mkdStockGeometry& stock) = 0;
    /// Shows a piece of a stock, in the way in which that is shown. It stands where it says.
    virtual void ShowChunk(const mkdStockGeometry& chunk, const mkdStockGeometry& stock) = 0;
    virtual void HideChunk(const mkdStockGeometry& chunk) = 0;
    /// @param feeder of a sheet over the picture; lives until it is removed, or as long as the simulation
    virtual void AddInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& feeder) = 0;
    virtual void RemoveInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& feeder) = 0;

    /// Counts what cutting takes.
    [[nodiscard]] virtual vxRovanSimulationTimings& GetTimings() = 0;

    // Jaws, for the move after the current one

    /// Writes into the moves where the jaws close on the part, or where they stand when they have let it go.
    virtual void ComputeClampingPositions(bool clamps) = 0;
    /// Finds out who holds what, and leaves the moves alone.
    virtual void EvaluateNextMoveClamping() = 0;
    virtual void ClearClampRecords() = 0;
    /// Later operations hold what this one has clamped.
    virtual void PropagateClampRecords() = 0;

    /// Takes parts that nobody holds any more off their stocks.
    virtual void CutOffReleasedComponents() = 0;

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
