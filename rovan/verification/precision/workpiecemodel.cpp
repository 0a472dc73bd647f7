/*
 * Decides whether a stock can be kept in the simpler model that is cut from above only. Each
 * operation is first checked by itself: no turning, only tools that leave nothing standing above
 * their cut, and no rotary axis that moves. Then the machine is taken to the start of each
 * operation to compare the directions of tools and stocks. The first objection settles the matter
 * for the general model.
 */
#include <rovan/verification/precision/workpiecemodel.h>

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/messages/LogErrors.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>

#include <cadcam/toolprofiles/istoolprofilemonotonic.h>
#include <cadcam/tools/queries/vxToolTypes.h>

#include <algorithm>

namespace rovan
{
namespace
{

using Operation = opCollection::vxRovanCoreOperation;
using Operations = opCollection::vxRovanOperationListImpl::Operations;

// Only the first spindle is asked; an operation without spindles is no turning.
bool IsTurning(const Operation& operation)
{
    using Mode = vxRovanOperationDefines::TurningSpindleMode;
    if (operation.spindles.empty())
        return false;
    const Mode mode = operation.spindles.front().GetMode();
    return mode == Mode::Turning || mode == Mode::TurningClockwise || mode == Mode::TurningCounterClockwise;
}

/// Whether it leaves nothing standing above what it cuts, when it stands upright.
bool CutsOnlyBelowItself(const vxRovanToolData& tool)
{
    // The order matters: the tool is known to be there before it is dereferenced, and to be
    // revolved before its profile is examined.
    return !tool.isAdditive && tool.tool &&
           cadcam::vxToolTypes(*tool.tool).GetFamily() == cadcam::vxToolTypes::Family::Revolved &&
           cadcam::IsToolProfileMonotonic(*tool.tool, tool.tolerance);
}

/// Millions of moves may have to be looked at.
bool KeepsRotaryAxes(const Operation& operation, VerifiedSimulation& simulation)
{
    const auto& axes = simulation.GetAxisCache().GetRotaryAxisIndices(
        operation, *misc::Borrow(simulation.GetPosition().operation), simulation.GetMachineDefinition());
    if (axes.empty())
        return true;
    // Holds the values of the first move that has some, and all later moves are compared with
    // them. A rotary axis that reads 0, 0, 90 fails at the third move.
    std::span<const float> first;
    for (const opCollection::vxRovanCoreMove& move : operation.moves)
    {
        const std::span<const float> values = move.GetAxisValues();
        if (values.empty()) // the machine stands still
            continue;
        if (first.empty())
            first = values;
        // The values must be exactly equal, without a tolerance. An axis that either move has no
        // value for counts as moved, which also keeps the access within bounds.
        const auto isKept = [&](std::size_t axis)
        { return axis < values.size() && axis < first.size() && values[axis] == first[axis]; };
        if (!std::ranges::all_of(axes, isKept))
            return false;
    }
    return true;
}

// Looking at the start of each operation is enough only because KeepsRotaryAxes has already ruled
// out turns within one.
bool AreToolsAligned(VerifiedSimulation& simulation, const Operations& operations,
                     std::span<const mkdStockGeometry* const> stocks, std::span<const mkdHeldTool* const> heldTools)
{
    const auto isAligned = [&](const mkdHeldTool* tool)
    {
        return tool->IsExcluded() ||
               std::ranges::all_of(
                   stocks,
                   [&](const mkdStockGeometry* stock)
                   { return tool->GetTransform().GetRotation() == stock->GetTransform().GetRotation(); });
    };
    // Also ends the loop: after the first tool that leans, no further operation is set up.
    bool areAligned = true;
    simulation.GetWalk().MakeDetour(
        [&]
        {
            for (auto operation = operations.begin(); areAligned && operation != operations.end(); ++operation)
            {
                simulation.GetWalk().SetCurrentOperation(**operation, false);
                areAligned = std::ranges::all_of(heldTools, isAligned);
            }
        });
    return areAligned;
}

} // namespace

WorkpieceModel ChooseWorkpieceModel(VerifiedSimulation& simulation, std::span<const mkdStockGeometry* const> stocks,
                                    std::span<const mkdHeldTool* const> heldTools)
{
    const auto programme = simulation.GetProgramme();
    const Operations& operations = programme->GetOperations();
    // Without this, a programme that has no tools at all would pass, since all_of is true for an
    // empty range.
    const bool hasTools = std::ranges::any_of(operations, [](const auto& each) { return !each->tools.empty(); });
    const auto isSimple = [&](const auto& each)
    {
        return !IsTurning(*each) && std::ranges::all_of(each->tools, CutsOnlyBelowItself) &&
               KeepsRotaryAxes(*each, simulation);
    };
    // Stays false when a check raises, because the assignment below is then never reached.
    bool areCutsFromAbove = false;
    LogErrors( // whatever goes wrong, the general model is right
        [&]
        {
            // The costly walk through the machine comes last and is skipped when an earlier check
            // fails.
            areCutsFromAbove = hasTools && std::ranges::all_of(operations, isSimple) &&
                               AreToolsAligned(simulation, operations, stocks, heldTools);
        });
    return areCutsFromAbove ? WorkpieceModel::FromAbove : WorkpieceModel::FromAllSides;
}

} // namespace rovan
