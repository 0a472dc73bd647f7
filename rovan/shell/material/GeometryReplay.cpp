#include <rovan/shell/material/GeometryReplay.h>

namespace shell
{

/// Nothing gives moves such meshes yet.
void GeometryReplay::ReplayMoveGeometry() {}

void GeometryReplay::OnOperationChanged() {}

void GeometryReplay::Forget()
{
    m_isEnabled = false;
}

} // namespace shell
