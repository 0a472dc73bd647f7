/*
 * Tells whether a curve's bounding box is the one its end points span, within a tolerance that
 * grows with the largest coordinate. A half circle from (1, 0) to (-1, 0) fails: its box reaches 1
 * or -1 in y, the ends stay at 0.
 */
#include <cadcam/curves/measuring/extrema.h>

#include <cadcam/values/tolerances.h>

#include <cmath>

namespace cadcam::vxGeometryUtils
{

bool AreExtremaAtEndPoints(const vx2dGeometry<double>& curve)
{
    const vx2dBoundingBox<double> whole = curve.GetBoundingBox();
    const vx2dBoundingBox<double> ends = GetSegmentBoundingBox(curve.GetStartPoint(), curve.GetEndPoint());
    const double largest =
        std::max({std::abs(whole.min.x), std::abs(whole.min.y), std::abs(whole.max.x), std::abs(whole.max.y)});
    const auto isNear = [tolerance = RelativeRounding * largest](double a, double b)
    { return std::abs(a - b) <= tolerance; };
    return isNear(whole.min.x, ends.min.x) && isNear(whole.min.y, ends.min.y) && isNear(whole.max.x, ends.max.x) &&
           isNear(whole.max.y, ends.max.y);
}

} // namespace cadcam::vxGeometryUtils
