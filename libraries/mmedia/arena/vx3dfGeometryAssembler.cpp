#include <mmedia/arena/vx3dfGeometryAssembler.h>

#include <mmedia/objects/vx3dCustomGraphic.h>

namespace mmedia
{

void vx3dfGeometryAssembler::Visit(vx3dCustomGraphic& custom)
{
    // The parts of a machine draw themselves, too, but what they carry is a mesh.
    auto polyline = misc::DynamicPointerCast<cadcam::vx3dPolyLine<float>>(custom.GetGeometryObject());
    if (polyline)
        m_polylines.push_back(std::move(polyline));
}

} // namespace mmedia
