#pragma once

#include <post/builders/vx5axRotaryMoveBuilder.h>
#include <post/kinematics/foldthirdaxis.h>
#include <post/moves/vxPosted6axMove.h>

namespace post
{

/// Finds where a machine with three rotary axes goes whose third one stands still.
class ROVAN_API FoldedMoveBuilder
{
public:
    /// @throws vxcadcamException NullVector for a spindle or a rotary axis without a direction
    FoldedMoveBuilder(const vx6axMachDef& machine, const PostingSetup& setup);

    /// The machine's directions have the length 1.
    [[nodiscard]] const vx6axMachDef& GetMachine() const noexcept { return m_machine; }

    /// As for a machine with two rotary axes; the third angle is always the fixed one.
    [[nodiscard]] std::array<vxPosted6axMove, 2> BuildCandidate(const cadcam::vxCNCMove& source, const MoveNotes& notes,
                                                                bool prefersNearestToZero) const;

private:
    /// The move on the machine as it is.
    [[nodiscard]] vxPosted6axMove Unfold(const vxPosted5axMove& move, const cadcam::vxCNCMove& source) const;

    vx6axMachDef m_machine;
    FoldedMachine m_folded;
    vx5axRotaryMoveBuilder m_builder;
};

} // namespace post
