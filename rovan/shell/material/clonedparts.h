#pragma once

#include <rovan/clif/vxCLIFCloneCommand.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/vxRovanMachDef.h>

#include <vector>

namespace shell
{

struct ClonedPart
{
    using Part = misc::vxAutoPointer<rovan::mkdPolygonalGeometry>;

    Part source;
    Part destination;
};

/// What the command means on this machine. Nothing when it means nothing; the user is told why.
[[nodiscard]] std::vector<ClonedPart> FindClonedParts(const rovan::vxRovanMachDef& machine,
                                                      const vxCLIFCloneCommand& command);

} // namespace shell
