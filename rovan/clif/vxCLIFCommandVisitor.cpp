#include <rovan/clif/vxCLIFCommandVisitor.h>

#include <misc/core/vxException.h>

void vxCLIFCommandVisitor::Visit(const vxCLIFArcMoveCommand& /*command*/)
{
    throw misc::vxException(0, u"Can't visit abstract vxCLIFArcMoveCommand class");
}

void vxCLIFCommandVisitor::Visit(const vxCLIFMoveCommand& /*command*/)
{
    throw misc::vxException(0, u"Can't visit abstract vxCLIFMoveCommand class");
}

void vxCLIFCommandVisitor::Visit(const vxCLIFCommand& /*command*/)
{
    throw misc::vxException(0, u"Can't visit abstract vxCLIFCommand class");
}
