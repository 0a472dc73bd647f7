#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/revolved/millchecks.h>

namespace cadcam::millchecks
{

void CheckDiameter(double diameter)
{
    if (diameter == 0.0)
        throw vxcadcamException(2105);
}

} // namespace cadcam::millchecks
