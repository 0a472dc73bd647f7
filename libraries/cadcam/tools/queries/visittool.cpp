#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/queries/visittool.h>

namespace cadcam
{

void ThrowToolNotHandled()
{
    throw vxcadcamException(2020);
}

} // namespace cadcam
