/*
 * Builds the polyline in space for float and double, as its header announces.
 */
#include <cadcam/curves/vx3dPolyLine.h>

namespace cadcam
{

template class vx3dPolyLine<float>;
template class vx3dPolyLine<double>;

} // namespace cadcam
