/*
 * Keeps the throw for unmatched tool kinds out of the VisitTool template.
 */
#include <cadcam/tools/queries/visittool.h>
#include <cadcam/errors/vxcadcamException.h>

namespace cadcam
{

void ThrowToolNotHandled()
{
    throw vxcadcamException(codes::VisitNotImplemented);
}

} // namespace cadcam
