/*
 * Builds the plane point for float and double, as its header announces.
 */
#include <cadcam/curves/vx2dPoint.h>

namespace cadcam
{

template class vx2dPoint<float>;
template class vx2dPoint<double>;

} // namespace cadcam
