/*
 * Appends the picked lines of each custom graphic it visits to one list, in visiting order.
 */
#include <mmedia/arena/vx3dfGeometryAssembler.h>

#include <mmedia/objects/vx3dCustomGraphic.h>

namespace mmedia
{

void vx3dfGeometryAssembler::Visit(vx3dCustomGraphic& custom)
{
    const PolyLines lines = custom.GetPickedLines();
    m_polylines.insert(m_polylines.end(), lines.begin(), lines.end());
}

} // namespace mmedia
