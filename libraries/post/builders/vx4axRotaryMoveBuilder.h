#pragma once

#include <post/builders/MoveBuilderOf.h>
#include <post/moves/vxPosted4axMove.h>

namespace post
{

/// Finds where a machine with one rotary axis goes.
class ROVAN_API vx4axRotaryMoveBuilder final : public MoveBuilderOf<vx4axMachDef, vxPosted4axMove>
{
public:
    using MoveBuilderOf::MoveBuilderOf;

    /// An axis that may stand anywhere stays within its limits when these count.
    /// @throws vxPostException AbstractMove for a source of no kind, UnsupportedMovement for a direction that the
    /// machine can't give the tool
    [[nodiscard]] vxPosted4axMove BuildCandidate(const cadcam::vxCNCMove& source, const MoveNotes& notes) const;

private:
    /// Whether the axis lies along the spindle.
    [[nodiscard]] bool IsAnyAngleRight() const;

    /// The preferred start angle where it does as well.
    [[nodiscard]] double GetAngle(const Point& toolDirection) const;
};

} // namespace post
