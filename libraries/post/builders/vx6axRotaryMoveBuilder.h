#pragma once

#include <post/builders/MoveBuilderOf.h>
#include <post/moves/vxPosted6axMove.h>

namespace post
{

/// Finds where a machine goes that guides a saw with three rotary axes, within the limits or not; see choosing.h.
class ROVAN_API vx6axRotaryMoveBuilder final : public MoveBuilderOf<vx6axCSMachDef, vxPosted6axMove>
{
public:
    using MoveBuilderOf::MoveBuilderOf;

    /// Both ways to give the saw its directions. Where the first and the third rotary axis turn about the same line,
    /// one of them takes the preferred start angle.
    /// @param prefersNearestToZero whether the way with the smaller angles comes first
    /// @throws vxPostException AbstractMove for a source of no kind, WrongKind for one of another tool,
    /// InvalidSawOrientation for a saw that doesn't say which way it cuts, NoSolutionForAngles for directions that the
    /// machine can't give it
    [[nodiscard]] std::array<vxPosted6axMove, 2> BuildCandidate(const cadcam::vxCNCMove& source, const MoveNotes& notes,
                                                                bool prefersNearestToZero) const;

    /// Leaves the third axis where the move before has it, if that is free, and lets the first one make up for it.
    void ResolveFreeAngle(const vxPosted6axMove& previous, vxPosted6axMove& move) const;

    /// Where the first and the third axis are free together: turns one of them, and the other one against it.
    /// @param axis 0 or 2
    void TurnFreeAxis(std::span<double> angles, std::size_t axis, double angle) const;

private:
    /// How the first and the third axis turn the tool while the second one stands so: 1 about the same line, -1 about
    /// the same line the other way round, and anything between about different lines.
    [[nodiscard]] double CompareOuterAxes(double secondAngle) const;
};

} // namespace post
