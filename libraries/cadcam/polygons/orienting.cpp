#include <cadcam/polygons/orienting.h>

#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/polygons/chordtolerance.h>

#include <algorithm>

namespace cadcam
{
namespace
{

/// @param area the signed one; when it is not a number, the outline counts as clockwise
template <class Outline>
void ReverseUnless(Outline& outline, double area, bool clockwise)
{
    const bool isClockwise = !(area >= 0);
    if (isClockwise != clockwise)
        outline.Reverse();
}

template <class Outline>
void CheckClosed(const Outline& outline)
{
    if (!outline.IsClosed())
        throw misc::vxException(0, u"Can't orient open contour.");
}

} // namespace

double GetSignedArea(const vx2dPolyLine<double>& closedPolyLine)
{
    const auto& points = closedPolyLine.GetPoints();
    if (points.size() < 2)
        return 0;
    if (!closedPolyLine.IsClosed())
        throw vxcadcamException(codes::OpenPolyLine);
    double doubledArea = 0;
    for (std::size_t i = 1; i < points.size(); ++i)
        doubledArea += points[i - 1].x * points[i].y - points[i].x * points[i - 1].y;
    return doubledArea * 0.5;
}

void Orient(vx2dPolyLine<double>& closedPolyLine, bool clockwise)
{
    CheckClosed(closedPolyLine);
    ReverseUnless(closedPolyLine, GetSignedArea(closedPolyLine), clockwise);
}

void Orient(vx2dContour<double>& closedContour, bool clockwise)
{
    CheckClosed(closedContour);
    // Small arcs would become single lines, without any area, if the tolerance didn't follow them.
    const vx2dBoundingBox<double> box = closedContour.GetBoundingBox();
    const double tolerance =
        LimitChordTolerance(std::min(static_cast<double>(0.01F), GetBoundingBoxDiagonal(box) * 0.001), box);
    ReverseUnless(closedContour, GetSignedArea(PolygonizeGeometry(closedContour, tolerance)), clockwise);
}

} // namespace cadcam
