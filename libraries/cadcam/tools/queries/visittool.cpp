#include <cadcam/tools/queries/visittool.h>
#include <cadcam/errors/vxcadcamException.h>

namespace cadcam
{

void ThrowToolNotHandled()
{
    throw vxcadcamException(2020);
}

} // namespace cadcam
