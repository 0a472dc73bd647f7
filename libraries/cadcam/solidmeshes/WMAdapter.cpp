/*
 * Answers geometric questions by turning the program's own points, lines, planes and boxes into
 * Wild Magic objects, letting the library search, and turning its answer back. Segments in the
 * plane are the exception and go to vxIsIntersect. Both box queries end in FindPoints, which reads
 * finished points, while the plane query reads a parameter along the line. Hulls come back as
 * indices into the caller's points.
 */
#include <cadcam/solidmeshes/WMAdapter.h>

#include <cadcam/curves/meeting/segments.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/mesh/checkcoordinates.h>

// The only file that knows the library.
#include <libwildmagic/Wm5ConvexHull3.h>
#include <libwildmagic/Wm5IntrLine3Box3.h>
#include <libwildmagic/Wm5IntrLine3Plane3.h>
#include <libwildmagic/Wm5IntrSegment3Box3.h>
#include <libwildmagic/Wm5Memory.h>

#include <algorithm>
#include <array>

namespace WMAdapter
{
namespace
{

using Box = cadcam::vx3dBoundingBox<float>;
using Line = cadcam::vx3dLine<float>;
using Point = cadcam::vxTPoint3d<float>;
using WMVector = Wm5::Vector3<float>;

WMVector ToVector(const Point& point)
{
    return {point.x, point.y, point.z};
}

Point ToPoint(const WMVector& vector)
{
    return {vector.X(), vector.Y(), vector.Z()};
}

/// With the length 1.
/// @throws vxcadcamException NullVector for a line without length
Point GetDirection(const Line& line)
{
    // The length is taken in double, because the square of a short way would vanish in float:
    // 1e-30 squared is 1e-60. So only a way of exactly zero is refused.
    const cadcam::vxTPoint3d<double> way(line.GetEndPoint() - line.GetStartPoint());
    const double length = GetLength(way);
    if (length == 0)
        throw vxcadcamException(cadcam::codes::NullVector);
    return Point((1 / length) * way);
}

Wm5::Line3<float> ToLine(const Line& line)
{
    return {ToVector(line.GetStartPoint()), ToVector(GetDirection(line))};
}

// The library wants a centre, axes and half sizes: a side from 2 to 6 becomes the centre 4 and the
// extent 2.
Wm5::Box3<float> ToBox(const Box& box)
{
    return {ToVector(0.5F * (box.min + box.max)),
            WMVector::UNIT_X,
            WMVector::UNIT_Y,
            WMVector::UNIT_Z,
            0.5F * box.GetSizeX(),
            0.5F * box.GetSizeY(),
            0.5F * box.GetSizeZ()};
}

[[noreturn]] void ThrowInvalidType()
{
    throw misc::vxException(0, u"Internal Error : Invalid intersection type!!!");
}

IntersectionType ToIntersectionType(int libraryType)
{
    using Types = Wm5::Intersector3f;
    // Translated case by case, since the library has a ray between its segment and its line, so
    // the numbers of the two enums part after the segment.
    switch (libraryType)
    {
    case Types::IT_EMPTY:
        return IntersectionType::None;
    case Types::IT_POINT:
        return IntersectionType::Point;
    case Types::IT_SEGMENT:
        return IntersectionType::Segment;
    case Types::IT_LINE:
        return IntersectionType::Line;
    default:
        ThrowInvalidType();
    }
}

template <class Intersector>
IntersectionResult3d FindPoints(Intersector intersector)
{
    intersector.Find();
    if (intersector.GetIntersectionType() > Wm5::Intersector3f::IT_SEGMENT)
        ThrowInvalidType();
    // A quantity of 0, 1 or 2 is taken for the type itself, which works only as long as None,
    // Point and Segment keep these values.
    IntersectionResult3d result{static_cast<IntersectionType>(intersector.GetQuantity()), {}};
    for (int i = 0; i < intersector.GetQuantity(); ++i)
        result.points.push_back(ToPoint(intersector.GetPoint(i)));
    return result;
}

/// For an object of the library that deletes it.
Wm5::Vector3d* MakeArray(const std::vector<Point>& points)
{
    // Has to come from new1, the library's own allocator, because the hull frees it with the
    // matching delete1.
    Wm5::Vector3d* const array = new1<Wm5::Vector3d>(points.size());
    std::ranges::transform(points, array, [](const Point& point) { return Wm5::Vector3d(point.x, point.y, point.z); });
    return array;
}

} // namespace

SegmentIntersection2d IntersectSegments2d(const cadcam::vx2dLine<double>& first, const cadcam::vx2dLine<double>& second)
{
    const auto [kind, point] = cadcam::vxIsIntersect::MeetSegments(first, second);
    if (kind == cadcam::vxIsIntersect::Meeting::AtPoint)
        return {true, {point}};
    // The points are filled although isCrossing stays false, so callers can tell this case from
    // segments that miss each other.
    if (kind == cadcam::vxIsIntersect::Meeting::OnOneLine)
        return {false, {first.GetStartPoint(), first.GetEndPoint()}};
    return {};
}

IntersectionResult3d IntersectLinePlane(const Line& line, const cadcam::vxPlane<float>& plane)
{
    const Wm5::Line3<float> libraryLine = ToLine(line);
    const Wm5::Plane3<float> libraryPlane(ToVector(plane.GetNormal()), plane.GetOffset());
    Wm5::IntrLine3Plane3<float> intersector(libraryLine, libraryPlane);
    const bool isFound = intersector.Find();
    IntersectionResult3d result{ToIntersectionType(intersector.GetIntersectionType()), {}};
    // The parameter counts from the start along the same unit direction that ToLine used, so it is
    // a distance: 5 for a line that starts 5 above the plane and goes straight down.
    if (isFound)
        result.points.push_back(line.GetStartPoint() + intersector.GetLineParameter() * GetDirection(line));
    return result;
}

IntersectionResult3d IntersectLineBox(const Line& line, const Box& box, LineExtent extent)
{
    const Wm5::Box3<float> libraryBox = ToBox(box);
    if (extent == LineExtent::Endless)
        return FindPoints(Wm5::IntrLine3Box3<float>(ToLine(line), libraryBox));
    const Wm5::Segment3<float> segment(ToVector(line.GetStartPoint()), ToVector(line.GetEndPoint()));
    return FindPoints(Wm5::IntrSegment3Box3<float>(segment, libraryBox, true));
}

std::vector<Point> ComputeConvexHull(const std::vector<Point>& points, float epsilon, HullArithmetic arithmetic)
{
    cadcam::CheckCoordinates(points);
    if (points.size() < 4)
        return {};
    const auto query = arithmetic == HullArithmetic::Exact ? Wm5::Query::QT_RATIONAL : Wm5::Query::QT_INT64;
    // The true hands the array over to the hull, which then deletes it.
    const Wm5::ConvexHull3<double> hull(static_cast<int>(points.size()), MakeArray(points), epsilon, true, query);
    if (hull.GetDimension() != 3)
        return {};

    std::vector<std::array<int, 3>> triangles;
    for (int i = 0; i < hull.GetNumSimplices(); ++i)
        triangles.push_back({hull.GetIndices()[3 * i], hull.GetIndices()[3 * i + 1], hull.GetIndices()[3 * i + 2]});
    // Puts the triangles in an order that depends on their indices alone, not on how the library
    // lists them. The corners inside a triangle stay as they are, which keeps the side it faces.
    std::ranges::sort(triangles);

    std::vector<Point> corners;
    corners.reserve(3 * triangles.size());
    for (const std::array<int, 3>& triangle : triangles)
        for (const int corner : triangle)
            corners.push_back(points[static_cast<std::size_t>(corner)]);
    return corners;
}

} // namespace WMAdapter
