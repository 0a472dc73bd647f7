#pragma once

#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx3dLine.h>
#include <cadcam/values/BoundingBox.h>
#include <cadcam/values/vxPlane.h>

#include <cstdint>
#include <vector>

/// Intersections and hulls, most of which the Wild Magic library works out.
namespace WMAdapter
{

struct SegmentIntersection2d
{
    bool isCrossing = false; ///< true also when an end of one touches the other
    std::vector<cadcam::vxTPoint2d<double>> points;
};

/// Where lines in the plane cross. When both lie on one straight line, even apart from each other, they don't, but the
/// start and the end of the first one are returned.
[[nodiscard]] SegmentIntersection2d IntersectSegments2d(const cadcam::vx2dLine<double>& first,
                                                        const cadcam::vx2dLine<double>& second);

/// What two things have in common.
enum class IntersectionType : std::int32_t
{
    None = 0,
    Point = 1,
    Segment = 2,
    Line = 3
};

struct IntersectionResult3d
{
    IntersectionType type = IntersectionType::None;
    std::vector<cadcam::vxTPoint3d<float>> points;
};

/// The line goes on beyond its ends. One that lies in the plane gives its start point.
/// @throws vxcadcamException NullVector for a line without length
[[nodiscard]] IntersectionResult3d IntersectLinePlane(const cadcam::vx3dLine<float>& line,
                                                      const cadcam::vxPlane<float>& plane);

enum class LineExtent
{
    Endless, ///< goes on beyond its ends
    Segment
};

/// The places where the line enters the solid box and leaves it, in its direction, or the end of a segment inside. An
/// empty box counts as the origin.
/// @throws vxcadcamException NullVector for an endless line that has no direction
[[nodiscard]] IntersectionResult3d IntersectLineBox(const cadcam::vx3dLine<float>& line,
                                                    const cadcam::vx3dBoundingBox<float>& box, LineExtent extent);

enum class HullArithmetic
{
    Fast, ///< places points on a grid of a millionth of their extent to decide what is outside
    Exact
};

/// The corners of the triangles around the points, three for each, counter-clockwise for who looks from outside. None
/// when all points lie in one plane.
/// @param epsilon how flat, as a fraction of its size, a cloud of points must be to count as lying in one plane
/// @throws misc::vxException InfiniteCoordinates for a coordinate beyond 3e38 or one that is no number
[[nodiscard]] std::vector<cadcam::vxTPoint3d<float>>
ComputeConvexHull(const std::vector<cadcam::vxTPoint3d<float>>& points, float epsilon,
                  HullArithmetic arithmetic = HullArithmetic::Fast);

} // namespace WMAdapter
