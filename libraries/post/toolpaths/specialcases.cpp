#include <post/toolpaths/specialcases.h>

#include <post/toolpaths/headandtable.h>

#include <misc/core/vxException.h>

namespace post
{
namespace
{

/// A saw that another machine guides says itself how the free axis stands.
bool SharesTurns(const SourceMoves& sources, const PoseSolver& solver)
{
    const vxMachDef& machine = solver.GetMachine();
    return solver.GetParameters().poleHandling == vxQDLParam::ForceHeadAndTableRotation &&
           !machine.GetDynamicDirection() &&
           (machine.GetMachineType() == vxMachDef::ChainSaw || !GetSawDirection(*sources.moves.front().move));
}

} // namespace

std::optional<PostedSteps> PostSpecially(const SourceMoves& sources, const PoseSolver& solver,
                                         const ToolpathOptions& options)
{
    if (options.hasLatheTool)
        throw misc::vxException(0, u"Toolpaths of lathe tools can't be posted yet.");
    if (SharesTurns(sources, solver))
        return PostAlongFreeAxis(sources, solver);
    return {};
}

} // namespace post
