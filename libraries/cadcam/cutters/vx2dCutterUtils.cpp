/*
 * Builds the cutters around contours and trims other contours with them. Each element is taken by
 * itself: it starts as the parameter interval 0 to 1, every cutter near it narrows that down, and
 * what remains is turned back into curves. Cutters along the elements have no round ends, so the
 * discs at the vertices have to be added to cover the corners.
 */
#include <cadcam/cutters/vx2dCutterUtils.h>

#include <cadcam/curves/making/subgeometry.h>
#include <cadcam/cutters/vx2dCircleCutter.h>
#include <cadcam/cutters/vx2dCutterFactory.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <iterator>

namespace intersect::vx2dCutterUtils
{
namespace
{

using Contour = cadcam::vx2dContour<double>;

ParameterIntervals GetKeptIntervals(const cadcam::vx2dGeometry<double>& curve, const CutterTree& cutters)
{
    // A piece has to survive all cutters, hence the intersection: 0 to 0.6 and 0.4 to 1 leave 0.4
    // to 0.6. Once nothing is left, no further cutter can bring anything back, and the returned
    // false says so.
    ParameterIntervals kept = {{0, 1}};
    cutters.Traverse(curve.GetBoundingBox(),
                     [&](const vx2dCutter& cutter)
                     {
                         kept = IntersectParameterIntervals(kept, cutter.GetKeptIntervals(curve), 0);
                         return !kept.empty();
                     });
    return kept;
}

double GetSliverLength(const Contour& contour)
{
    // Rounding errors grow with the distance from the origin, so the limit does too. A box from
    // (0, 0) to (3, 4) gives 6 times the relative rounding; the added 1 keeps the limit above zero
    // at the origin.
    const auto box = contour.GetBoundingBox();
    return (GetLength(box.min) + GetLength(box.max) + 1) * cadcam::RelativeRounding;
}

} // namespace

Cutters CreateCutters(const Contour& contour, double halfWidth)
{
    Cutters cutters;
    for (const auto& element : contour.GetElements())
        cutters.push_back(vx2dCutterFactory::CreateCutter(*element, halfWidth));
    return cutters;
}

Cutters CreateCutters(const std::vector<Contour>& contours, double halfWidth)
{
    Cutters cutters;
    for (const Contour& contour : contours)
        std::ranges::move(CreateCutters(contour, halfWidth), std::back_inserter(cutters));
    return cutters;
}

Cutters CreateVertexCutters(const std::vector<Contour>& contours, double radius)
{
    std::vector<cadcam::vxTPoint2d<double>> vertices;
    for (const Contour& contour : contours)
    {
        // Inner vertices are the start of the next element, so only the last end is missing. A
        // closed contour gets two equal discs where it begins.
        for (const auto& element : contour.GetElements())
            vertices.push_back(element->GetStartPoint());
        vertices.push_back(contour.GetEndPoint());
    }
    return CreateCircleCutters(vertices, radius);
}

Cutters CreateCircleCutters(const std::vector<cadcam::vxTPoint2d<double>>& centres, double radius)
{
    Cutters cutters;
    for (const auto& centre : centres)
        cutters.push_back(misc::MakeAutoPointer<vx2dCircleCutter>(centre, radius));
    return cutters;
}

Contour TrimContourWithCutters(const Contour& contour, const CutterTree& cutters)
{
    const double sliver = GetSliverLength(contour);
    Contour trimmed;
    for (const auto& element : contour.GetElements())
        for (const auto& [start, end] : GetKeptIntervals(*element, cutters))
        {
            // Short intervals are dropped before a curve is made of them. The length is tested as
            // well, since a short element may yield a sliver from a wide interval.
            if (end - start <= cadcam::Rounding)
                continue;
            const auto piece = GetSubGeometry(*element, start, end);
            if (piece->GetLength() > sliver)
                trimmed.PushBack(piece);
        }
    return trimmed;
}

} // namespace intersect::vx2dCutterUtils
