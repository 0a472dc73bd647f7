#pragma once

#include <post/builders/MoveBuilderOf.h>
#include <post/moves/vxPosted3axMove.h>

namespace post
{

/// Finds where a machine without rotary axes goes. The direction of the tool doesn't count.
class ROVAN_API vx3axMoveBuilder final : public MoveBuilderOf<vx3axMachDef, vxPosted3axMove>
{
public:
    using MoveBuilderOf::MoveBuilderOf;

    /// @throws vxPostException AbstractMove for a source of no kind, SixAxisToolpath for a move of a saw
    [[nodiscard]] vxPosted3axMove CastToPostedMove(const cadcam::vxCNCMove& source, const MoveNotes& notes) const;
};

} // namespace post
