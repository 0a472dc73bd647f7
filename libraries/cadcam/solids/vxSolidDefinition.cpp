/*
 * Gives the front view of a solid by taking x and z from its box and dropping y.
 */
#include <cadcam/solids/vxSolidDefinition.h>

namespace cadcam
{

vx2dBoundingBox<double> vxSolidDefinition::Get2dBoundingBox() const
{
    const vx3dBoundingBox<double> box = GetBoundingBox();
    return GetSegmentBoundingBox<vxTPoint2d<double>>({box.min.x, box.min.z}, {box.max.x, box.max.z});
}

} // namespace cadcam
