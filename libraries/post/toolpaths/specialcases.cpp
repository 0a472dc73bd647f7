#include <post/toolpaths/specialcases.h>

#include <misc/core/vxException.h>

namespace post
{

std::optional<PostedSteps> PostSpecially(const SourceMoves& /*sources*/, const PoseSolver& solver,
                                         const ToolpathOptions& options)
{
    if (options.hasLatheTool)
        throw misc::vxException(0, u"Toolpaths of lathe tools can't be posted yet.");
    if (solver.GetParameters().poleHandling == vxQDLParam::ForceHeadAndTableRotation)
        throw misc::vxException(0, u"Head and table can't share a turn yet.");
    return {};
}

} // namespace post
