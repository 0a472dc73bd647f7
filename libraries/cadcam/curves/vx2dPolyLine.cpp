#include <cadcam/curves/vx2dPolyLine.h>

namespace cadcam
{

template class vx2dPolyLine<float>;
template class vx2dPolyLine<double>;

} // namespace cadcam
