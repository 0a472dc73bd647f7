/*
 * Moves each end along the normal by its own distance, so unequal distances also tilt the line.
 */
#include <cadcam/curves/making/offsetline.h>

#include <cadcam/values/vectors.h>

namespace cadcam
{

vx2dLine<double> OffsetLine(const vx2dLine<double>& line, double startDistance, double endDistance)
{
    const vxTPoint2d<double> start = line.GetStartPoint();
    const vxTPoint2d<double> end = line.GetEndPoint();
    const vxTPoint2d<double> direction = GetNormalized(end - start);
    // A quarter turn anticlockwise: (1, 0) gives (0, 1).
    const vxTPoint2d<double> left{-direction.y, direction.x};
    return {start + startDistance * left, end + endDistance * left};
}

} // namespace cadcam
