/*
 * Builds the line in space for float and double, as its header announces.
 */
#include <cadcam/curves/vx3dLine.h>

namespace cadcam
{

template class vx3dLine<float>;
template class vx3dLine<double>;

} // namespace cadcam
