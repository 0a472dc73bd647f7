/*
 * Opens nested contours and polylines by recursion until single curves are left. AppendFlat hands
 * the same result contour down through the levels and only appends to it, so the pieces keep the
 * order in which they are found.
 */
#include <cadcam/curves/making/flattening.h>

#include <cadcam/curves/visitgeometry.h>

namespace cadcam::vx2dContourUtils
{
namespace
{

void AppendFlat(vx2dContour<double>& flat, const vx2dGeometry<double>& curve)
{
    VisitGeometry(
        curve,
        [&](const vx2dContour<double>& contour)
        {
            for (const auto& element : contour.GetElements())
                AppendFlat(flat, *element);
        },
        [&](const vx2dPolyLine<double>& polyLine)
        {
            for (const vx2dLine<double>& line : polyLine.GetLines())
                flat.PushBack(line);
        },
        [&](const vx2dGeometry<double>& single) { flat.PushBack(single); });
}

} // namespace

vx2dContour<double> FlattenContour(const vx2dGeometry<double>& curve)
{
    vx2dContour<double> flat;
    AppendFlat(flat, curve);
    return flat;
}

} // namespace cadcam::vx2dContourUtils
