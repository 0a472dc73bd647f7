#include <rovan/shell/material/GeometryReplay.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void GeometryReplay::ReplayMoveGeometry()
{
    ThrowNotBuilt();
}

void GeometryReplay::OnOperationChanged()
{
    ThrowNotBuilt();
}

void GeometryReplay::Forget()
{
    ThrowNotBuilt();
}

} // namespace shell
