/*
 * Carries moves from the part to the axes through one solver, which holds the machine, the
 * parameters and the setup. A single move is solved, turned and checked against the limits here,
 * and its solutions go back to the caller without being stored. A toolpath goes through
 * PostToolpath, and its steps join the stored ones. Both ways use the transform that was set last,
 * unless a toolpath's options bring their own.
 */
#include <post/creators/vxPostedTPCreator.h>

#include <post/kinematics/angles.h>
#include <post/moves/limits.h>
#include <post/records/postinglog.h>
#include <post/toolpaths/finishing.h>
#include <post/toolpaths/headandtable.h>
#include <post/vxPostException.h>

#include <iterator>

namespace post
{
vxPostedTPCreator::vxPostedTPCreator(const vxMachDef& machine, const PostingSetup& setup)
    : m_solver(MakePoseSolver(machine, setup))
{
}

vxPostedTPCreator::~vxPostedTPCreator() = default;

void vxPostedTPCreator::SetToolpathTransform(const misc::vxAutoPointer<const vxMachDef::Matrix>& transform,
                                             bool isUndone)
{
    m_transform = transform;
    m_isTransformUndone = isUndone;
}

vxPostedTPCreator::Solutions vxPostedTPCreator::PostSingleMove(const cadcam::vxCNCMove& move,
                                                               vxPostedMove::Type type) const
{
    const MoveNotes notes{.type = type, .isInserted = true};
    const vxQDLParam& parameters = m_solver->GetParameters();
    auto candidate =
        m_solver->Solve(m_transform ? *GetPlaced(move, *m_transform) : move,
                        notes,
                        {.prefersNearestToZero = GetMachDef().GetMachineType() != vxMachDef::ChainSaw &&
                                                 parameters.autoAnglePair && parameters.firstSolutionCloseTo0Enable});
    // Only the first candidate needs this, since a machine with one rotary axis returns no other.
    if (GetMachDef().GetMachineType() == vxMachDef::FourAxis &&
        parameters.poleHandling == vxQDLParam::ForceHeadAndTableRotation)
        candidate[0] = TurnFreeAxis(candidate[0], *m_solver);
    const std::size_t count = GetMachDef().GetRotaryAxes().size() < 2 ? 1 : 2;
    Solutions solutions;
    for (std::size_t index = 0; index < count; ++index)
        solutions[index] = candidate[index].Clone();
    vxAxisLimitsRecord record;
    for (auto& solution : solutions)
    {
        if (!solution)
            continue;
        // Turning has to come before the check: with limits of -180 to 180, an angle of 350 can
        // become -10 and pass, where it would otherwise cost the solution.
        TurnAsAsked(*solution);
        if (CheckLimits(*solution, record))
            solution = nullptr;
    }
    // The record has gathered the excess of each rejected way by now, so the error can report on
    // both.
    if (!solutions[0] && !solutions[1])
        ThrowMachineLimitsError(record, GetMachDef());
    return solutions;
}

// A transform in the options wins together with its own undo flag; the stored pair is taken only
// as a whole.
ToolpathOptions vxPostedTPCreator::AddTransform(ToolpathOptions options) const
{
    if (options.transform)
        return options;
    options.transform = m_transform;
    options.undoesTransform = m_isTransformUndone;
    return options;
}

void vxPostedTPCreator::CreatePostedToolpath(const cadcam::vxToolPath& toolpath, const ToolpathOptions& givenOptions)
{
    const ToolpathOptions options = AddTransform(givenOptions);
    // The stored steps change only in AddSteps, after all posting and logging, so an exception
    // before it leaves them untouched. The last stored move goes in as what came before this
    // toolpath.
    PostedSteps steps = PostToolpath(toolpath, *m_solver, options, GetLastMove());
    WriteEngineDebugLog(toolpath, *m_solver, options, steps);
    AddSteps(std::move(steps), options);
}

void vxPostedTPCreator::CreatePostedToolpath(cadcam::vxToolPath&& toolpath, const ToolpathOptions& options)
{
    // The moves can be given away only without the debug log, which reads the toolpath again after
    // posting.
    if (!HasEngineDebugLog())
        return AddSteps(PostToolpath(std::move(toolpath), *m_solver, AddTransform(options), GetLastMove()), options);
    CreatePostedToolpath(std::as_const(toolpath), options); // whose moves are logged at the end
    toolpath.ReleaseMoves();
}

// The new steps keep their own order at either end, and are moved rather than copied.
void vxPostedTPCreator::AddSteps(PostedSteps steps, const ToolpathOptions& options)
{
    // A toolpath that runs backwards stands in front of those that were posted before it.
    m_postedMoves.insert(options.isReversed ? m_postedMoves.begin() : m_postedMoves.end(),
                         std::make_move_iterator(steps.begin()),
                         std::make_move_iterator(steps.end()));
}

// Writes through the view that GetAngles returns, so the move itself changes.
void vxPostedTPCreator::TurnAsAsked(vxPostedMove& move) const
{
    const double tolerance = m_solver->GetParameters().GetPoleAngleTolDegree();
    const auto angles = move.GetAngles();
    for (std::size_t index = 0; index < angles.size(); ++index)
    {
        const double minimum = GetMachDef().GetRotaryAxes()[index].minimum - tolerance;
        const double maximum = GetMachDef().GetRotaryAxes()[index].maximum + tolerance;
        double& angle = angles[index];
        // Angles within the limits must skip this call, as it takes away whole turns even there:
        // 400 between -720 and 720 would become 40.
        if (m_solver->GetParameters().KeepsRotaryLimits() && (angle < minimum || angle > maximum))
            angle = BringAngleIntoRange(angle, minimum, maximum);
        if (index < 2) // a third axis keeps its turn; only in toolpaths a saw's gets another one
            angle = ApplyAngleMode(angle, m_solver->GetSetup().angleModes[index]);
    }
}

// True means that the move has to go. Linear limits checked alone have a tolerance of their own,
// while the other checks get the one for angles in degrees.
bool vxPostedTPCreator::CheckLimits(const vxPostedMove& move, vxAxisLimitsRecord& record) const
{
    const double tolerance = m_solver->GetParameters().GetPoleAngleTolDegree();
    switch (m_solver->GetParameters().machineLimits)
    {
    case vxQDLParam::NoLimits:
        return false;
    case vxQDLParam::TranslationalLimits:
        return CheckLinearLimits(move, GetMachDef(), LinearLimitTolerance, record);
    case vxQDLParam::RotationalLimits:
        return CheckRotaryLimits(move, GetMachDef(), tolerance, record);
    case vxQDLParam::AllLimits:
        return CheckAllLimits(move, GetMachDef(), tolerance, record);
    }
    // Machines without rotary axes have always taken unknown limits for those of the linear ones.
    if (move.GetAngles().empty())
        return CheckLinearLimits(move, GetMachDef(), LinearLimitTolerance, record);
    throw vxPostException(codes::UnknownMachineLimits);
}

} // namespace post
