#include <post/toolpaths/posttoolpath.h>

#include <post/toolpaths/alignment.h>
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

/// Turned into the plane of a lathe tool, or as machines with few axes need it.
std::optional<Matrix> FindTurn(const SourceMoves& sources, const PoseSolver& solver, const ToolpathOptions& options)
{
    if (options.hasLatheTool)
        return FindTurningAlignment(sources, solver);
    return solver.GetParameters().toolpathAlignmentEnable ? FindAlignment(sources, solver) : std::nullopt;
}

/// As the workpiece transform puts it on the machine, and aligned there.
SourceMoves PlaceOnMachine(const cadcam::vxToolPath& toolpath, const PoseSolver& solver, const ToolpathOptions& options)
{
    if (toolpath.IsEmpty())
        return {};
    CheckKind(toolpath, solver.GetMachine());
    CheckUnits(toolpath, solver.GetMachine());
    const auto place = GetPlaceOnMachine(solver.GetMachine(), options);
    SourceMoves sources = CollectSourceMoves(toolpath, place, options.hasExtendedData);
    const auto turn = FindTurn(sources, solver, options);
    if (!turn)
        return sources;
    Matrix turned = place ? Matrix::Multiply(*turn, *place) : *turn;
    if (!options.hasLatheTool) // the zero point of the toolpath stays
        turned.SetTranslation(place ? place->GetTranslation() : vxMachDef::Point());
    return CollectSourceMoves(toolpath, turned, options.hasExtendedData);
}

/// A machine without rotary axes can't tilt the tool.
void CheckOrientations(const SourceMoves& sources, const PoseSolver& solver)
{
    const vxMachDef& machine = solver.GetMachine();
    constexpr double SmallestTolerance = 1e-6; // the places of a simulated machine are floats
    const double tolerance = std::max(solver.GetParameters().toolpathTolerance, SmallestTolerance);
    const auto isUpright = [&](const SourceMove& source)
    {
        return GetLength(cadcam::GetNormalized(source.move->GetOrientation()) - machine.GetSpindleDirection()) <=
               tolerance;
    };
    if (machine.GetMachineType() == vxMachDef::ThreeAxis && !std::ranges::all_of(sources.moves, isUpright))
        throw vxPostException(codes::ToolTilts);
}

/// Machines that guide a saw need its direction.
void AddMissingSawDirections(SourceMoves& sources, const vxMachDef& machine)
{
    if (machine.GetMachineType() == vxMachDef::ChainSaw &&
        sources.moves.front().move->GetKind() != cadcam::vxCNCMove::Kind::SixAxis)
        AddSawDirections(sources);
}

/// For a machine with one rotary axis it is the toolpath that is wrong when a direction can't be reached.
PostedSteps ChooseSolutions(const SourceMoves& sources, const PoseSolver& solver)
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
    PostedSteps steps = ChooseSolutions(sources, solver);
    if (!GetSawDirection(*sources.moves.front().move))
        TurnPathToSaw(steps, solver);
    SmoothPoles(steps, solver, sources.arcs);
    UnwindAngles(steps);
    RetractAtLargeTurns(steps, solver);
    return steps;
}

/// Begins otherwise before it gives up on the limits of the rotary axes: with the other way to hold the tool, and then
/// without turning over on the way.
PostedSteps PostWithinLimits(const SourceMoves& sources, const PoseSolver& solver)
{
    PostedSteps first = PostMoves(sources, solver);
    const vxQDLParam& parameters = solver.GetParameters();
    if (KeepRotaryLimits(first, solver) || !parameters.retractAndRewindEnable ||
        solver.GetMachine().GetRotaryAxes().size() < 2)
        return first;
    PostingSetup otherStart = solver.GetSetup();
    otherStart.parameters.solutionForStartAngleType =
        parameters.solutionForStartAngleType == vxQDLParam::UseFirstSolution ? vxQDLParam::UseSecondSolution
                                                                             : vxQDLParam::UseFirstSolution;
    PostingSetup oneWay = solver.GetSetup();
    oneWay.parameters.autoAnglePair = false;
    for (const PostingSetup& setup : {otherStart, oneWay})
    {
        const auto other = MakePoseSolver(solver.GetMachine(), setup);
        PostedSteps steps = PostMoves(sources, *other);
        if (KeepRotaryLimits(steps, *other))
            return steps;
    }
    return first; // with which it will be told what is exceeded
}

/// The workpiece transform, under which the posted moves lie, stays.
void UndoTransform(PostedSteps& steps, const vxMachDef& machine, const Matrix& transform)
{
    const auto& workpiece = machine.GetTransforms().workpiece;
    const Matrix inverse = transform.GetInverse();
    PlaceOnPart(steps,
                workpiece ? Matrix::Multiply(Matrix::Multiply(*workpiece, inverse), workpiece->GetInverse()) : inverse);
}

/// All stages after the moves have been placed on the machine.
PostedSteps PostPlaced(SourceMoves sources, const PoseSolver& solver, const ToolpathOptions& options,
                       const PostedStep* last)
{
    if (sources.moves.empty())
        return {};
    CheckOrientations(sources, solver);
    AddMissingSawDirections(sources, solver.GetMachine());
    auto special = PostSpecially(sources, solver, options);
    PostedSteps steps = special ? std::move(*special) : PostWithinLimits(sources, solver);
    AttachArcs(steps, sources, solver);
    const bool goesOn = last != nullptr && !options.isReversed;
    if (options.isReversed)
        Reverse(steps);
    if (goesOn)
        ContinueFrom(*last, steps, solver);
    ApplyAngleModes(steps, solver.GetSetup());
    CheckLimits(steps, solver);
    ComputeMoveTimes(steps, solver);
    if (solver.GetParameters().filterDuplicateMoves)
        RemoveDuplicates(steps);
    if (goesOn)
        steps.erase(steps.begin()); // which belongs to the toolpath before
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
