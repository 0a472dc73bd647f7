#include <rovan/shell/material/GeometryReplay.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void GeometryReplay::ReplayMoveGeometry()
{
    if (m_isEnabled)
        ThrowNotBuilt();
}

void GeometryReplay::OnOperationChanged()
{
    ThrowNotBuilt();
}

void GeometryReplay::Forget()
{
    m_isEnabled = false;
}

} // namespace shell
