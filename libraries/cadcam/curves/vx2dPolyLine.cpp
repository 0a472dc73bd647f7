/*
 * Lets a polyline take up the ends of another curve.
 */
#include <cadcam/curves/vx2dPolyLine.h>

#include <cadcam/curves/appenddistinct.h>

namespace cadcam
{

template <class T>
void vx2dPolyLine<T>::AppendGeometryEnds(const vx2dGeometry<T>& curve)
{
    // The start goes first, so that the end of a closed curve is compared with it and left out.
    AppendDistinct(this->GetPoints(), curve.GetStartPoint());
    AppendDistinct(this->GetPoints(), curve.GetEndPoint());
}

template class vx2dPolyLine<float>;
template class vx2dPolyLine<double>;

} // namespace cadcam
