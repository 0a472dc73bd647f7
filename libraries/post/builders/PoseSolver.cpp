/*
 * Finds how a machine stands for a move, behind one interface for all kinds of machines.
 * MakePoseSolver picks the builder for the kind and wraps it; Solve asks it for two candidates and
 * may turn a free rotary axis to bring the linear ones back within their limits. An axis that is
 * still free afterwards can get the preferred start angle or the angle of the step before.
 * Whenever angles change, either the machine's point or the toolpath point is computed anew, so
 * that a step stays consistent.
 */
#include <post/builders/PoseSolver.h>

#include <post/builders/FoldedMoveBuilder.h>
#include <post/builders/polerotation.h>
#include <post/builders/vx3axMoveBuilder.h>
#include <post/builders/vx4axRotaryMoveBuilder.h>
#include <post/builders/vx6axRotaryMoveBuilder.h>
#include <post/moves/limits.h>

namespace post
{
namespace
{

/// What a builder for one kind of machine does, for steps.
template <class Builder>
class SolverOf final : public PoseSolver
{
public:
    template <class Machine>
    SolverOf(const Machine& machine, const PostingSetup& setup) : PoseSolver(setup), m_builder(machine, setup)
    {
    }

    [[nodiscard]] const vxMachDef& GetMachine() const noexcept override { return m_builder.GetMachine(); }

    // The saw's builder works on moves of its own type, so copies go in and only the angles and
    // their state come back. SetAngles then computes the point from them.
    void ResolveFreeAngle(const PostedStep& previous, PostedStep& step) const override
    {
        if constexpr (IsSaw)
        {
            vxPosted6axMove move(step);
            m_builder.ResolveFreeAngle(vxPosted6axMove(previous), move);
            SetAngles(step, move.GetAngles());
            step.SetAngleState(move.GetAngleState());
        }
        else
            PoseSolver::ResolveFreeAngle(previous, step);
    }

    void TurnFreeAxis(std::span<double> angles, std::size_t axis, double angle) const override
    {
        if constexpr (IsSaw)
            m_builder.TurnFreeAxis(angles, axis, angle);
        else
            angles[axis] = angle;
    }

protected:
    [[nodiscard]] Candidate Build(const cadcam::vxCNCMove& source, const MoveNotes& notes,
                                  bool prefersNearestToZero) const override
    {
        const auto make = [&notes](const vxPostedMove& move) { return PostedStep(move, 0, notes.isInserted); };
        // Chosen by the methods that the builder has. One that knows a single pose returns it
        // twice, so that callers can treat all kinds alike.
        if constexpr (requires { m_builder.CastToPostedMove(source, notes); })
        {
            const PostedStep step = make(m_builder.CastToPostedMove(source, notes));
            return {step, step};
        }
        else if constexpr (requires { m_builder.BuildCandidate(source, notes); })
        {
            const PostedStep step = make(m_builder.BuildCandidate(source, notes));
            return {step, step};
        }
        else
        {
            const auto [first, second] = m_builder.BuildCandidate(source, notes, prefersNearestToZero);
            return {make(first), make(second)};
        }
    }

private:
    static constexpr bool IsSaw = std::is_same_v<Builder, vx6axRotaryMoveBuilder>;

    Builder m_builder;
};

template <class Builder, class Machine>
misc::vxAutoPointer<const PoseSolver> Make(const Machine& machine, const PostingSetup& setup)
{
    return misc::MakeAutoPointer<SolverOf<Builder>>(machine, setup);
}

/// The number of the axis that may stand anywhere, or of one behind the last.
std::size_t GetFreeAxis(const PostedStep& step) noexcept
{
    switch (step.GetAngleState())
    {
    case AngleState::FirstAngleFree:
        return 0;
    case AngleState::SecondAngleFree:
        return 1;
    case AngleState::Determined:
        break;
    }
    return step.GetAngles().size();
}

} // namespace

// MoveBuilderOf drops the tool length in the same case; with a different one here, points computed
// again would not match those that the builder made.
PoseSolver::PoseSolver(const PostingSetup& setup) : m_setup(setup)
{
    if (setup.parameters.transformResetFlag)
        m_setup.toolLength = 0;
}

PoseSolver::~PoseSolver() = default;

PoseSolver::Candidate PoseSolver::Solve(const cadcam::vxCNCMove& source, const MoveNotes& notes,
                                        const SolveHints& hints) const
{
    Candidate candidate = Build(source, notes, hints.prefersNearestToZero);
    // Either candidate may lie outside the limits, and each is turned on its own.
    for (PostedStep& step : candidate)
        TurnIntoTravel(step, hints.previousAngle);
    return candidate;
}

void PoseSolver::ApplyPreferredStartAngle(PostedStep& step) const
{
    const vxQDLParam& parameters = GetParameters();
    if (GetMachine().GetMachineType() == vxMachDef::ChainSaw) // whose builder has already done it
        return;
    // The preference counts only for the axis that it names: with the first angle free,
    // FirstSolution and a preferred 90, the angles 0 and 20 become 90 and 20.
    const bool isPreferred = (step.GetAngleState() == AngleState::FirstAngleFree &&
                              parameters.startAngleType == vxQDLParam::FirstSolution) ||
                             (step.GetAngleState() == AngleState::SecondAngleFree &&
                              parameters.startAngleType == vxQDLParam::SecondSolution);
    if (!isPreferred || parameters.poleHandling == vxQDLParam::ForceHeadAndTableRotation)
        return;
    step.GetAngles()[GetFreeAxis(step)] = parameters.preferredStartAngle;
    // The angle is already in place; this makes the linear axes follow it. The state stays free,
    // so ResolveFreeAngle won't hand this angle on to the next step.
    SetAngles(step, step.GetAngles());
}

void PoseSolver::ResolveFreeAngle(const PostedStep& previous, PostedStep& step) const
{
    const std::size_t free = GetFreeAxis(step);
    // An angle of the previous step that is itself still open is no guide, and the step stays
    // free.
    if (free >= step.GetAngles().size() || previous.GetAngleState() != AngleState::Determined)
        return;
    step.GetAngles()[free] = previous.GetAngles()[free];
    SetAngles(step, step.GetAngles());
    // Needs the point that SetAngles has just computed, for the test of the limits, and the free
    // state, without which it would return at once. So the state is settled last.
    TurnIntoTravel(step, previous.GetAngles()[0]);
    step.SetAngleState(AngleState::Determined);
}

void PoseSolver::TurnIntoTravel(PostedStep& step, double previousAngle) const
{
    const std::size_t free = GetFreeAxis(step);
    const vxMachDef& machine = GetMachine();
    // Turns only an axis on the table that is really free, and only when the point is out of reach
    // as it is. The test of the limits comes last because it needs a machine and a step to which
    // the rest applies.
    if (GetParameters().poleHandling != vxQDLParam::UseRotationAngleAroundPole || free >= step.GetAngles().size() ||
        machine.GetPositions()[free] == RotaryAxis::Position::Head || machine.GetDynamicDirection() ||
        !ExceedsLinearLimits(step, machine, LinearLimitTolerance))
        return;
    // Tries angles on a copy, so that the step is unchanged when none of them fits.
    const auto getPoint = [&, turned = step](double angle) mutable
    {
        turned.GetAngles()[free] = angle;
        return vxMachDefUtils::GetMachinePoint(
            machine, m_setup.offset, m_setup.toolLength, turned.GetToolpathPoint(), std::as_const(turned).GetAngles());
    };
    const auto angle = FindPoleRotation(machine, machine.GetRotaryAxes()[free], getPoint, previousAngle);
    // The step then keeps its angle and stays free.
    if (!angle)
        return;
    step.GetAngles()[free] = *angle;
    SetAngles(step, step.GetAngles());
    // Keeps ResolveFreeAngle and ApplyPreferredStartAngle from replacing the angle that was just
    // found for the sake of the limits.
    step.SetAngleState(AngleState::Determined);
    step.SetPole(AngleState::Determined);
}

// Holds the toolpath point and moves the linear axes. The tool's orientation in the step isn't
// touched; for angles that tilt the tool there is TurnTool.
void PoseSolver::SetAngles(PostedStep& step, std::span<const double> angles) const
{
    std::ranges::copy(angles, step.GetAngles().begin());
    const vxMachDef::Point point = vxMachDefUtils::GetMachinePoint(
        GetMachine(), m_setup.offset, m_setup.toolLength, step.GetToolpathPoint(), step.GetAngles());
    step.SetPoint(SettleLockedSlides(point, GetMachine()));
}

void PoseSolver::TurnTool(PostedStep& step, std::span<const double> angles) const
{
    SetAngles(step, angles);
    UpdateDirections(step);
}

// The opposite of TurnTool: the linear axes stay where they are, and the toolpath point goes to
// wherever the turned tool now meets the part.
void PoseSolver::TurnAtRest(PostedStep& step, std::span<const double> angles) const
{
    std::ranges::copy(angles, step.GetAngles().begin());
    step.SetToolpathPoint(vxMachDefUtils::GetToolpathPoint(
        GetMachine(), m_setup.offset, m_setup.toolLength, step.GetPoint(), step.GetAngles()));
    UpdateDirections(step);
}

// Reads the angles from the step, so they must be stored before. The spindle's direction, seen
// from the part, is the tool's orientation.
void PoseSolver::UpdateDirections(PostedStep& step) const
{
    const vxMachDef& machine = GetMachine();
    step.SetToolOrientation(
        vxMachDefUtils::GetDirectionOnPart(machine, machine.GetSpindleDirection(), step.GetAngles()));
    // The type must be tested first: the cast itself checks nothing.
    if (machine.GetMachineType() == vxMachDef::ChainSaw)
        step.SetSawOrientation(vxMachDefUtils::GetDirectionOnPart(
            machine, static_cast<const vx6axCSMachDef&>(machine).GetSawDirection(), step.GetAngles()));
}

misc::vxAutoPointer<const PoseSolver> MakePoseSolver(const vxMachDef& machine, const PostingSetup& givenSetup)
{
    PostingSetup setup = givenSetup;
    // Done on the copy before a builder takes it over, so that parameters, dynamics and machine
    // share one unit.
    setup.parameters.SetUnits(machine.GetUnits());
    setup.dynamics.SetUnits(machine.GetUnits());
    if (machine.GetMachineType() == vxMachDef::SixAxis)
        setup.angleModes[2] = PostingSetup::AngleMode::AsComputed; // that axis stands at its angle
    switch (machine.GetMachineType())
    {
    case vxMachDef::ThreeAxis:
        return Make<vx3axMoveBuilder>(machine, setup);
    case vxMachDef::FourAxis:
        return Make<vx4axRotaryMoveBuilder>(machine, setup);
    case vxMachDef::FiveAxis:
        return Make<vx5axRotaryMoveBuilder>(machine, setup);
    case vxMachDef::SixAxis:
        // Cast here because FoldedMoveBuilder takes this type only, while MoveBuilderOf accepts
        // any machine and casts it itself.
        return Make<FoldedMoveBuilder>(vxMachDefUtils::CastTo<vx6axMachDef>(machine), setup);
    case vxMachDef::ChainSaw:
        // Leaves the switch for the return below, so that the function ends with one for every
        // value.
        break;
    }
    return Make<vx6axRotaryMoveBuilder>(machine, setup);
}

} // namespace post
