#pragma once

#include <rovan/operations/store/vxRovanOperationListImpl.h>

#include <cstdint>

namespace rovan
{

/// A simulation as its verification sees it, which follows the position and has jaws, cut-offs and contacts seen to.
class VerifiedSimulation
{
public:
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
