#pragma once

#include <post/builders/PostingSetup.h>
#include <post/builders/sources.h>
#include <post/kinematics/angles.h>
#include <post/kinematics/checknumbers.h>
#include <post/kinematics/machinepoints.h>
#include <post/machines/machinekinds.h>
#include <post/moves/limits.h>
#include <post/moves/toolaxis.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>

#include <algorithm>

namespace post
{

/// Makes posted moves for one kind of machine. The builder of each kind adds how it finds the angles of the rotary
/// axes.
template <class Machine, class Move>
class ROVAN_API MoveBuilderOf
{
public:
    using Point = vxMachDef::Point;
    using Angles = typename Move::Angles;

    /// @throws vxPostException WrongKind for a machine of another kind
    /// @throws vxcadcamException NullVector for a spindle or a rotary axis without a direction
    MoveBuilderOf(const vxMachDef& machine, const PostingSetup& setup)
        : m_machine(vxMachDefUtils::CastTo<Machine>(machine)), m_setup(setup)
    {
        m_machine.NormalizeDirections();
        if (!setup.parameters.transformResetFlag)
            return;
        ResetMachDefTransforms(m_machine);
        m_setup.toolLength = 0;
    }

    /// The machine's directions have the length 1.
    [[nodiscard]] const Machine& GetMachine() const noexcept { return m_machine; }

protected:
    ~MoveBuilderOf() = default;

    [[nodiscard]] const vxQDLParam& GetParameters() const noexcept { return m_setup.parameters; }

    /// @throws vxPostException AbstractMove for a source that is none of the kinds of moves, InvalidVector for one with
    /// a direction or a point that is infinite or no number
    [[nodiscard]] Move Build(const cadcam::vxCNCMove& source, const MoveNotes& notes, const Angles& angles = {},
                             AngleState state = AngleState::Determined) const
    {
        if (source.GetKind() == cadcam::vxCNCMove::Kind::Plain)
            throw vxPostException(codes::AbstractMove);
        CheckNumbers(source.GetOrientation());
        Move move({.toolpathPoint = source.GetPosition(),
                   .toolOrientation = source.GetOrientation(),
                   .feedRate = source.GetFeedRate(),
                   .isRapid = source.GetFlag(),
                   .type = notes.type},
                  angles,
                  state);
        SetAngles(move, angles);
        move.SetFlag1(notes.flag1);
        if (notes.hasExtendedData)
            move.SetExtendedData(MakeExtendedData(source, notes, Angles().empty() ? Point() : Point{0, 0, 1}));
        return move;
    }

    /// Turns the rotary axes, and takes the linear ones along, so that the tip of the tool stays where it is.
    void SetAngles(Move& move, const Angles& angles) const
    {
        std::ranges::copy(angles, move.GetAngles().begin());
        const Point point = vxMachDefUtils::GetMachinePoint(
            m_machine, m_setup.offset, m_setup.toolLength, move.GetToolpathPoint(), angles);
        move.SetPoint(SettleLockedSlides(point, m_machine));
    }

    /// Where the linear axes can't follow one of two ways, only the other one is left.
    void KeepReachable(Angles& first, Angles& second) const
    {
        if (!vxMachDefUtils::CanReachPoints(m_machine, first))
            first = second;
        else if (!vxMachDefUtils::CanReachPoints(m_machine, second))
            second = first;
    }

    /// For an axis that may stand anywhere: the angle itself, or the nearest one within the limits that count.
    [[nodiscard]] double SettleFreeAngle(double angle, std::size_t axis) const
    {
        const RotaryAxis& limits = m_machine.GetRotaryAxes()[axis];
        if (!GetParameters().KeepsRotaryLimits() && !limits.IsLocked())
            return angle;
        const double inTurn = BringAngleIntoRange(angle, limits.minimum, limits.maximum);
        return std::max(limits.minimum, std::min(inTurn, limits.maximum));
    }

private:
    Machine m_machine;
    PostingSetup m_setup;
};

} // namespace post
