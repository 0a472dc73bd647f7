/*
 * Drives the simulated machine through the whole programme and records, move by move, where each
 * tool stands as seen from the stock. FollowTools sets the machine up for one operation at a time,
 * FindTools names the tools that work on the wanted part there, and FollowTool then applies the
 * axis values of the moves. They all change the one machine that the simulation owns, so the run
 * happens inside a detour of its walk.
 */
#include <rovan/verification/precision/tooltraces.h>

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/operations/tooljobs/operationjobs.h>

#include <cadcam/tools/revolved/vxRevolvedTool.h>

namespace rovan
{
namespace
{

using Trace = VerifierUtil::vxvPrecisionAutoAdjuster::Trace;
using Operation = opCollection::vxRovanCoreOperation;

/// In the units of the machine; 0 for a tool that doesn't revolve.
float GetDiameter(const misc::vxstring& toolName, const vxMachineKinematicsProcessor& machine)
{
    const auto holder = vxRovanMachDef::GetObject<const mkdHeldTool>(toolName, machine.GetObjectMap());
    // The cast yields null for a tool of another kind, and the diameter is then given as 0 instead
    // of raising an error.
    const auto* const tool = dynamic_cast<const cadcam::vxRevolvedTool*>(holder->GetTool().Get());
    if (tool == nullptr)
        return 0;
    const double diameter = tool->GetDiameter();
    // The scale factor leads from the units of the tool to those of its holder: a tool of 0.5 inch
    // in a metric holder counts as 12.7.
    return static_cast<float>(tool->GetUnits() == holder->GetUnits()
                                  ? diameter
                                  : diameter * measures::GetScaleFactor(tool->GetUnits(), holder->GetUnits()));
}

/// The machine is equipped for the operation.
Trace FollowTool(const misc::vxstring& toolName, const misc::vxstring& stockName, const Operation& operation,
                 vxMachineKinematicsProcessor& machine)
{
    const auto axisNames = opCollection::vxRovanOperationAxisCache::GetAxisNames(operation);
    Trace trace{.diameter = GetDiameter(toolName, machine), .points = {}};
    for (const opCollection::vxRovanCoreMove& move : operation.moves)
    {
        if (move.GetAxisValues().empty()) // the machine stands still
            continue;
        // The axes have to be set before the transform is asked for, since it tells where the
        // machine stands now.
        machine.ApplyAllAxesValues(axisNames, move.GetAxisValues(), true);
        trace.points.push_back({.position = machine.GetRelativeObjectTransform(toolName, stockName).GetTranslation(),
                                .isRapid = move.IsRapid()});
    }
    return trace;
}

/// By their names.
std::vector<misc::vxstring> FindTools(const Operation& operation, const misc::vxstring& workpieceName,
                                      const VerifiedSimulation& simulation)
{
    const auto programme = simulation.GetProgramme();
    // A copy, because it is replaced as a whole when the programme has no tool jobs and one has to
    // be computed from the operation.
    Operation::Input::ToolJobs jobs = operation.toolJobs;
    if (vxRovanToolAssociation::HasNoToolJobs(*programme))
        jobs = {vxRovanToolAssociation::ComputeToolJob(operation, *programme, simulation.GetMachineDefinition())};
    std::vector<misc::vxstring> tools;
    for (const auto& job : jobs)
        if (job.workpieceName == workpieceName && !job.toolName.empty())
            tools.push_back(job.toolName);
    return tools;
}

} // namespace

std::vector<Trace> FollowTools(VerifiedSimulation& simulation, const misc::vxstring& stockName,
                               const misc::vxstring& workpieceName)
{
    const auto programme = simulation.GetProgramme();
    std::vector<Trace> traces;
    simulation.GetWalk().MakeDetour(
        [&]
        {
            for (const auto& operation : programme->GetOperations())
            {
                // This has to come before FollowTool, which applies only axis values and relies on
                // the tools being in place.
                simulation.GetWalk().SetCurrentOperation(*operation, false);
                for (const misc::vxstring& tool : FindTools(*operation, workpieceName, simulation))
                    traces.push_back(FollowTool(tool, stockName, *operation, simulation.GetKinematicsProcessor()));
            }
        });
    return traces;
}

} // namespace rovan
