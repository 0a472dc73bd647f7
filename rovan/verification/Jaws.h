#pragma once

namespace rovan
{

/// The jaws of a machine, in the move after the current one, and in the current one where that begins an operation.
class Jaws
{
public:
    /// Writes into the moves where the jaws close on the part, or where they stand when they have let it go.
    virtual void ComputeClampingPositions(bool clamps) = 0;
    /// Finds out who holds what, and leaves the moves alone.
    virtual void EvaluateNextMoveClamping() = 0;
    virtual void ClearClampRecords() = 0;
    /// Later operations hold what this one has clamped.
    virtual void PropagateClampRecords() = 0;

protected:
    ~Jaws() = default;
};

} // namespace rovan
