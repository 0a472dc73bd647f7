/*
 * Builds a matrix without translation whose columns are the three axis directions.
 */
#include <post/machines/LinearAxes.h>

namespace post
{

cadcam::vxMatrix<double, 4, 4> LinearAxes::GetMatrix() const noexcept
{
    return cadcam::vxMatrix<double, 4, 4>({x.x, y.x, z.x, 0, x.y, y.y, z.y, 0, x.z, y.z, z.z, 0, 0, 0, 0, 1});
}

} // namespace post
