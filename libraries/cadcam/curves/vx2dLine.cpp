/*
 * Builds the plane line for float and double, as its header announces.
 */
#include <cadcam/curves/vx2dLine.h>

namespace cadcam
{

template class vx2dLine<float>;
template class vx2dLine<double>;

} // namespace cadcam
