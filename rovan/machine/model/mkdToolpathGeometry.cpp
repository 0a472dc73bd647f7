/*
 * A light clone gives up its file name, a full one keeps it.
 */
#include <rovan/machine/model/mkdToolpathGeometry.h>

namespace rovan
{

void mkdToolpathGeometry::BecomeIndependent(bool light)
{
    mkdGeometry::BecomeIndependent(light);
    if (light)
        m_fileName.clear();
}

} // namespace rovan
