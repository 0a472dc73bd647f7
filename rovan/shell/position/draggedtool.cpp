#include <rovan/shell/position/draggedtool.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

cadcam::vxTPoint3d<float> GetToolTip(const Core& /*core*/)
{
    ThrowNotBuilt();
}

cadcam::vxTPoint3d<float> GetToolAxisDirection(const Core& /*core*/)
{
    ThrowNotBuilt();
}

void MoveToolTo(Core& /*core*/, Navigation& /*navigation*/, const cadcam::vxTPoint3d<float>& /*tip*/,
                const cadcam::vxTPoint3d<float>& /*direction*/)
{
    ThrowNotBuilt();
}

} // namespace shell
