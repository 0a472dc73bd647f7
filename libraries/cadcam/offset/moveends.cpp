/*
 * Gives a curve new end points by one of three routes, chosen by how far the end that moves
 * further has to go: a plain copy, an arc rebuilt around its old centre, or ReconstructGeometry.
 */
#include <cadcam/offset/moveends.h>

#include <cadcam/contours/reconstructing.h>
#include <cadcam/curves/copygeometry.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>

namespace cadcam
{

vx2dContour<double>::Element MoveEnds(const vx2dGeometry<double>& curve, const vxTPoint2d<double>& start,
                                      const vxTPoint2d<double>& end)
{
    using Arc = vx2dArc<double>;

    const double shift = std::max(GetLength(start - curve.GetStartPoint()), GetLength(end - curve.GetEndPoint()));
    if (shift == 0)
        return CopyGeometry(curve);
    if (shift > Rounding)
        return ReconstructGeometry(curve, start, end);
    // An arc keeps its radius and angles here, although the new ends may lie off its circle by up
    // to Rounding.
    return VisitGeometry(
        curve,
        [&](const Arc& arc) -> vx2dContour<double>::Element
        {
            return misc::MakeAutoPointer<Arc>(
                arc.GetCenter(), arc.GetRadius(), arc.GetStartAngle(), arc.GetSweepAngle(), start, end);
        },
        [&](const vx2dGeometry<double>& other) { return ReconstructGeometry(other, start, end); });
}

} // namespace cadcam
