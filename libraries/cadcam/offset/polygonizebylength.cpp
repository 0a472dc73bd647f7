/*
 * Thins a chain of short curves to a polyline. It walks along their end points and keeps one only
 * if it is further than the length from the last one kept, then makes room before the end of the
 * contour.
 */
#include <cadcam/offset/polygonizebylength.h>

#include <cadcam/errors/raising.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <vector>

namespace cadcam::vx2dContourOffsetterImpl
{

vx2dContour<double> PolygonizeByLength(const vx2dContour<double>& contour, double length)
{
    constexpr std::u16string_view Operation = u"cadcam::vx2dContourOffsetterImpl::PolygonizeByLength";
    using Point = vxTPoint2d<double>;

    const auto& elements = contour.GetElements();
    if (elements.empty())
        ThrowAt(Operation, u"Contour must not be empty.");
    if (!contour.IsValid(0))
        ThrowAt(Operation, u"Contour must be continuous.");
    if (contour.GetLength() <= length + Rounding)
        return contour;
    if (!std::ranges::all_of(elements, [&](const auto& element) { return element->GetLength() < length - Rounding; }))
        ThrowAt(Operation, u"Geometry must be shorter than threshold");

    const auto isFar = [&](const Point& a, const Point& b) { return GetLength(b - a) > length + Rounding; };
    std::vector<Point> points = {contour.GetStartPoint()};
    for (const auto& element : elements)
        if (isFar(points.back(), element->GetEndPoint()))
            points.push_back(element->GetEndPoint());

    // Points too near the end would leave a short last line, so they are dropped. With a length of
    // 1, kept points at 0, 1.2 and 2.4 and the end at 2.9, the point at 2.4 goes and the last line
    // runs from 1.2 to 2.9.
    const Point end = contour.GetEndPoint();
    while (!points.empty() && points.back() != end && !isFar(points.back(), end))
        points.pop_back();
    if (points.empty() || points.back() != end)
        points.push_back(end);
    return points.size() < 2 ? vx2dContour<double>() : vx2dContour<double>(points);
}

} // namespace cadcam::vx2dContourOffsetterImpl
