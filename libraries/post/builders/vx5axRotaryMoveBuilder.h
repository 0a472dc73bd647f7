#pragma once

#include <post/builders/MoveBuilderOf.h>
#include <post/moves/vxPosted5axMove.h>

namespace post
{

/// Finds where a machine with two rotary axes goes, within the limits or not; see choosing.h.
class ROVAN_API vx5axRotaryMoveBuilder final : public MoveBuilderOf<vx5axMachDef, vxPosted5axMove>
{
public:
    /// @param sawDirection in which a saw cuts while all rotary axes stand at 0
    /// @throws vxcadcamException NullVector for a spindle or a rotary axis without a direction
    vx5axRotaryMoveBuilder(const vxMachDef& machine, const PostingSetup& setup, const Point& sawDirection = {1, 0, 0})
        : MoveBuilderOf(machine, setup), m_sawDirection(sawDirection)
    {
    }

    /// Both ways to give the tool its direction. A rotary axis that may stand anywhere stands at 0, or as near to it as
    /// its limits allow when these count. One that turns a saw stands as that cuts, and isn't free then.
    /// @param prefersNearestToZero whether the way with the smaller angles comes first
    /// @throws vxPostException AbstractMove for a source of no kind, UnsupportedMovement for a direction that the
    /// machine can't give the tool
    [[nodiscard]] std::array<vxPosted5axMove, 2> BuildCandidate(const cadcam::vxCNCMove& source, const MoveNotes& notes,
                                                                bool prefersNearestToZero) const;

private:
    /// Of the first axis, for a saw that turns about it.
    [[nodiscard]] double GetSawAngle(const Point& sawDirection, double secondAngle) const;

    Point m_sawDirection;
};

} // namespace post
