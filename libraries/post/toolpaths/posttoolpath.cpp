#include <post/toolpaths/posttoolpath.h>

#include <post/kinematics/checknumbers.h>
#include <post/moves/limits.h>
#include <post/toolpaths/alignment.h>
#include <post/toolpaths/closedturns.h>
#include <post/toolpaths/finishing.h>
#include <post/toolpaths/keeplimits.h>
#include <post/toolpaths/movetimes.h>
#include <post/toolpaths/poles.h>
#include <post/toolpaths/sawdirections.h>
#include <post/toolpaths/sawturns.h>
#include <post/toolpaths/sequence.h>
#include <post/toolpaths/specialcases.h>
#include <post/toolpaths/turning.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <optional>

namespace post
{
namespace
{

using Matrix = vxMachDef::Matrix;

void CheckUnits(const cadcam::vxToolPath& toolpath, const vxMachDef& machine)
{
    if (toolpath.GetUnits() == machine.GetUnits())
        return;
    const bool isMetric = toolpath.GetUnits() == measures::vxUnitsFactory::Metric;
    throw vxPostException(isMetric ? codes::MetricToolpath : codes::InchToolpath);
}

/// Machines with one rotary axis or none would lose the direction of the saw.
void CheckKind(const cadcam::vxToolPath& toolpath, const vxMachDef& machine)
{
    if (machine.GetRotaryAxes().size() < 2 && (*toolpath.begin())->GetKind() == cadcam::vxCNCMove::Kind::SixAxis)
        throw vxPostException(codes::SixAxisToolpath);
}

/// Where the frame of a toolpath lies on the machine.
std::optional<Matrix> GetPlaceOnMachine(const vxMachDef& machine, const ToolpathOptions& options)
{
    const auto& workpiece = machine.GetTransforms().workpiece;
    if (workpiece && options.transform)
        return Matrix::Multiply(*workpiece, *options.transform);
    const auto& place = workpiece ? workpiece : options.transform;
    return place ? std::optional(*place) : std::nullopt;
}

/// As the workpiece transform puts it on the machine, and turned for that where a lathe tool needs it or the parameters
/// ask for it.
SourceMoves PlaceOnMachine(const cadcam::vxToolPath& toolpath, const PoseSolver& solver, const ToolpathOptions& options)
{
    if (toolpath.IsEmpty())
        return {};
    CheckKind(toolpath, solver.GetMachine());
    CheckUnits(toolpath, solver.GetMachine());
    const auto place = GetPlaceOnMachine(solver.GetMachine(), options);
    SourceMoves sources = CollectSourceMoves(toolpath, place, options.hasExtendedData);
    if (options.hasLatheTool)
    {
        const auto turn = FindTurningAlignment(sources, solver);
        if (!turn)
            return sources;
        const Matrix turned = place ? Matrix::Multiply(*turn, *place) : *turn;
        return CollectSourceMoves(toolpath, turned, options.hasExtendedData);
    }
    if (!solver.GetParameters().toolpathAlignmentEnable)
        return sources;
    const auto turn = FindAlignment(sources, solver);
    if (!turn)
        return sources;
    // It turns about the zero point of the toolpath, which stays where the workpiece transform has it.
    Matrix turned = place ? Matrix::Multiply(*turn, *place) : *turn;
    turned.SetTranslation(place ? place->GetTranslation() : vxMachDef::Point());
    return CollectSourceMoves(toolpath, turned, options.hasExtendedData);
}

/// A machine without rotary axes can't tilt the tool.
void CheckOrientations(const SourceMoves& sources, const PoseSolver& solver)
{
    if (solver.GetMachine().GetMachineType() != vxMachDef::ThreeAxis)
        return;
    const auto& spindle = solver.GetMachine().GetSpindleDirection();
    constexpr double SmallestTolerance = 1e-6; // the places of a simulated machine are floats
    const double tolerance = std::max(solver.GetParameters().toolpathTolerance, SmallestTolerance);
    const auto isUpright = [&](const SourceMove& source)
    { return GetLength(cadcam::GetNormalized(source.move->GetOrientation()) - spindle) <= tolerance; };
    if (!std::ranges::all_of(sources.moves, isUpright))
        throw vxPostException(codes::ToolTilts);
}

/// The workpiece transform, under which the posted moves lie, stays.
void UndoTransform(PostedSteps& steps, const vxMachDef& machine, const Matrix& transform)
{
    const auto& workpiece = machine.GetTransforms().workpiece;
    const Matrix inverse = transform.GetInverse();
    PlaceOnPart(steps,
                workpiece ? Matrix::Multiply(Matrix::Multiply(*workpiece, inverse), workpiece->GetInverse()) : inverse);
}

/// For a machine with one rotary axis it is the toolpath that is wrong when a direction can't be reached.
PostedSteps PostSources(const SourceMoves& sources, const PoseSolver& solver)
try
{
    return PostInOrder(sources, solver);
}
catch (const vxPostException& error)
{
    const bool is4ax = solver.GetMachine().GetMachineType() == vxMachDef::FourAxis;
    if (is4ax && error.GetErrorCode() == codes::UnsupportedMovement)
        throw vxPostException(codes::Not4axToolpath, &error);
    throw;
}

PostedSteps PostMoves(const SourceMoves& sources, const PoseSolver& solver)
{
    PostedSteps steps = PostSources(sources, solver);
    if (!GetSawDirection(*sources.moves.front().move))
        TurnPathToSaw(steps, solver);
    SmoothPoles(steps, solver, sources.arcs);
    UnwindAngles(steps);
    RetractAtLargeTurns(steps, solver);
    return steps;
}

/// Another way to begin a toolpath.
struct Start
{
    bool takesOtherSolution;
    bool isAutomatic; ///< whether the solution may change on the way
};

PostingSetup Change(PostingSetup setup, const Start& start) noexcept
{
    vxQDLParam& parameters = setup.parameters;
    if (start.takesOtherSolution)
        parameters.solutionForStartAngleType = parameters.solutionForStartAngleType == vxQDLParam::UseFirstSolution
                                                   ? vxQDLParam::UseSecondSolution
                                                   : vxQDLParam::UseFirstSolution;
    parameters.autoAnglePair = parameters.autoAnglePair && start.isAutomatic;
    return setup;
}

/// Steps between two moves may leave the limits although no move does: near a pole, a table that turns half round takes
/// the part far aside.
bool KeepsLinearLimits(const PostedSteps& steps, const PoseSolver& solver)
{
    const auto isOutside = [&solver](const PostedStep& step)
    { return ExceedsLinearLimits(step, solver.GetMachine(), cadcam::Rounding); };
    return !solver.GetParameters().KeepsLinearLimits() || std::ranges::none_of(steps, isOutside);
}

struct Attempt
{
    std::optional<PostedSteps> steps = {};
    bool isWithinLimits = false;
};

Attempt TryPosting(const SourceMoves& sources, const PoseSolver& solver)
{
    Attempt attempt;
    try
    {
        attempt.steps = PostMoves(sources, solver);
        attempt.isWithinLimits =
            (!solver.GetParameters().KeepsRotaryLimits() || KeepRotaryLimits(*attempt.steps, solver)) &&
            KeepsLinearLimits(*attempt.steps, solver);
    }
    catch (const vxPostException& error)
    {
        if (error.GetErrorCode() != codes::NoRewinding)
            throw;
    }
    return attempt;
}

/// Begins otherwise before it gives up on the limits, or on room to turn.
Attempt TryStarts(const SourceMoves& sources, const PoseSolver& solver)
{
    Attempt first = TryPosting(sources, solver);
    if (first.isWithinLimits || !solver.GetParameters().retractAndRewindEnable ||
        solver.GetMachine().GetRotaryAxes().size() < 2)
        return first;
    for (const Start& start : {Start{true, true}, Start{false, false}, Start{true, false}})
    {
        const auto other = MakePoseSolver(solver.GetMachine(), Change(solver.GetSetup(), start));
        Attempt attempt = TryPosting(sources, *other);
        if (attempt.isWithinLimits)
            return attempt;
    }
    return first;
}

PostedSteps PostWithinLimits(const SourceMoves& sources, const PoseSolver& solver)
{
    Attempt attempt = TryStarts(sources, solver);
    if (!attempt.steps)
        throw vxPostException(codes::NoRewinding);
    return std::move(*attempt.steps);
}

/// Whether a tool goes back along its own axis, and so out of the part.
bool IsWithdrawn(const PostedStep& from, const PostedStep& to)
{
    constexpr double Cosine = 0.999;
    const vxMachDef::Point way = to.GetToolpathPoint() - from.GetToolpathPoint();
    return Dot(way, from.GetToolOrientation()) >= Cosine * GetLength(way);
}

/// Each way back to a move is gone as that says, all of it. But what was cut on the way there is cut now, so it isn't
/// gone rapidly.
void SetSpeedsOfWayBack(PostedSteps& steps)
{
    PostedStep start = steps.front();
    for (auto next = steps.begin() + 1; next != steps.end();)
    {
        const auto end = std::ranges::find(next, steps.end(), false, &PostedStep::IsInserted);
        if (end == steps.end())
            return;
        const PostedStep move = *end;
        const bool isCut = !start.IsRapid() && !IsWithdrawn(start, move);
        const PostedStep& speed = move.IsRapid() && isCut ? start : move;
        for (; next <= end; ++next)
            if (!next->IsDrawnBack())
            {
                next->SetRapid(speed.IsRapid());
                next->SetFeedRate(speed.GetFeedRate());
            }
        start = move;
    }
}

void Reverse(PostedSteps& steps)
{
    std::ranges::reverse(steps);
    SetSpeedsOfWayBack(steps);
}

PostedSteps PostPlaced(SourceMoves sources, const PoseSolver& solver, const ToolpathOptions& options,
                       const PostedStep* last)
{
    if (sources.moves.empty())
        return {};
    for (const SourceMove& source : sources.moves)
        CheckPlace(source.move->GetPosition());
    const bool needsSaw = solver.GetMachine().GetMachineType() == vxMachDef::ChainSaw;
    if (needsSaw && sources.moves.front().move->GetKind() != cadcam::vxCNCMove::Kind::SixAxis)
        AddSawDirections(sources);
    const auto closed = CloseTurns(solver);
    const PoseSolver& planner = closed ? *closed : solver;
    auto special = PostSpecially(sources, planner, options);
    if (!special)
        CheckOrientations(sources, solver);
    PostedSteps steps = special ? std::move(*special) : PostWithinLimits(sources, planner);
    if (closed)
        LeaveGaps(steps, solver);
    AttachArcs(steps, sources, solver);
    if (options.isReversed)
        Reverse(steps);
    else if (last != nullptr)
        ContinueFrom(*last, steps, solver);
    if (options.isAdditive)
        ReturnRapidly(steps);
    ApplyAngleModes(steps, solver.GetSetup());
    CheckLimits(steps, solver);
    ComputeMoveTimes(steps, solver);
    if (solver.GetParameters().filterDuplicateMoves)
        RemoveDuplicates(steps);
    if (!options.isReversed && last != nullptr)
        steps.erase(steps.begin());
    if (options.transform && options.undoesTransform)
        UndoTransform(steps, solver.GetMachine(), *options.transform);
    return steps;
}

} // namespace

PostedSteps PostToolpath(const cadcam::vxToolPath& toolpath, const PoseSolver& solver, const ToolpathOptions& options,
                         const PostedStep* last)
{
    return PostPlaced(PlaceOnMachine(toolpath, solver, options), solver, options, last);
}

PostedSteps PostToolpath(cadcam::vxToolPath&& toolpath, const PoseSolver& solver, const ToolpathOptions& options,
                         const PostedStep* last)
{
    SourceMoves sources = PlaceOnMachine(toolpath, solver, options);
    toolpath.ReleaseMoves();
    return PostPlaced(std::move(sources), solver, options, last);
}

} // namespace post
