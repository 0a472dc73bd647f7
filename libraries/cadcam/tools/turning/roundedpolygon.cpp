/*
 * Turns a list of corners into a closed contour, sharp or with an arc at each corner. MakePolygon
 * first drops repeated corners and closes the line; then MakeFillet works out each arc from a
 * corner and its two neighbours, and lines join the arcs where there is a distance left between
 * them.
 */
#include <cadcam/tools/turning/roundedpolygon.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/errors/raising.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

namespace cadcam
{

namespace
{

using Point = vxTPoint2d<double>;

struct Fillet
{
    Point start;
    Point end;
    Point centre;
    bool isClockwise;
};

Fillet MakeFillet(const Point& before, const Point& corner, const Point& after, double radius)
{
    const Point back = GetNormalized(before - corner);
    const Point on = GetNormalized(after - corner);
    if (std::abs(Cross(back, on)) <= Rounding)
        ThrowAt(u"Polyline2dCornerSmoother::Build", u"Unexpected arc found.");

    // With half the angle between the sides, the arc touches them at radius / tan(half) from the
    // corner and has its centre at radius / sin(half) along the bisector: 1 and 1.41 for a right
    // angle and radius 1. The sign of the sine tells which way the outline turns here.
    const Point bisector = GetNormalized(back + on);
    const double sine = Cross(bisector, back); // of half the angle between the sides
    const double tangentLength = radius * Dot(bisector, back) / std::abs(sine);
    return {corner + tangentLength * back,
            corner + tangentLength * on,
            corner + radius / std::abs(sine) * bisector,
            sine < 0};
}

vx2dPolyLine<double> MakePolygon(std::span<const Point> corners)
{
    vx2dPolyLine<double> polygon;
    for (const Point& corner : corners)
        AppendDistinct(polygon.GetPoints(), corner);
    polygon.Close();
    return polygon;
}

} // namespace

vx2dContour<double> MakeRoundedPolygon(std::span<const Point> corners, double radius)
{
    const vx2dPolyLine<double> polygon = MakePolygon(corners);
    // Returns before any fillet is made, so sharp outlines may have corners on a straight line, at
    // which MakeFillet would throw.
    if (std::abs(radius) <= Rounding)
        return vx2dContour<double>(polygon);

    const std::vector<Point>& points = polygon.GetPoints();
    // The closed line repeats its first point at the end, so points[i + 1] exists for the last
    // corner too; a triangle has four points and a count of 3.
    const std::size_t count = points.size() - 1;
    std::vector<Fillet> fillets;
    for (std::size_t i = 0; i < count; ++i)
        fillets.push_back(MakeFillet(points[i == 0 ? count - 1 : i - 1], points[i], points[i + 1], radius));
    for (std::size_t i = 0; i < count; ++i)
        if (Fillet& next = fillets[(i + 1) % count]; IsSamePlace(fillets[i].end, next.start))
            next.start = fillets[i].end; // so that the outline has no gap where there is no line between them

    vx2dContour<double> outline;
    for (std::size_t i = 0; i < count; ++i)
    {
        const Fillet& fillet = fillets[i];
        const Point& next = fillets[(i + 1) % count].start;
        outline.PushBack(vx2dArc<double>(fillet.centre, fillet.start, fillet.end, fillet.isClockwise));
        if (fillet.end != next)
            outline.PushBack(vx2dLine<double>(fillet.end, next));
    }
    return outline;
}

} // namespace cadcam
