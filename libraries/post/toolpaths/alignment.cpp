#include <post/toolpaths/alignment.h>

#include <misc/core/vxException.h>

namespace post
{

std::optional<vxMachDef::Matrix> FindAlignment(const SourceMoves& /*sources*/, const PoseSolver& /*solver*/)
{
    throw misc::vxException(0, u"Toolpaths can't be aligned with machines yet.");
}

} // namespace post
