/*
 * Finds where two lines meet when both are extended without end, as a parameter on each and a
 * point. Intersect solves this with cross products and turns to IntersectUpright when the product
 * of the directions is tiny but not 0; at exactly 0 it gives a result only when the second line
 * starts on the first. The point is calculated from the first line's parameter alone.
 */
#include <cadcam/curves/meeting/segments.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/values/matrices.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <cmath>
#include <numbers>

namespace cadcam::vxIsIntersect
{
namespace
{

struct Parameters
{
    double param1;
    double param2;
};

/// For lines that are nearly parallel. With the first one upright, what is left of their angle is the difference of two
/// coordinates and doesn't drown in a product.
std::optional<Parameters> IntersectUpright(const vx2dLine<double>& first, const vx2dLine<double>& second)
{
    const Point centre = first.GetStartPoint();
    const Point direction = first.GetEndPoint() - centre;
    if (direction == Point())
        throw vxcadcamException(codes::NullVector);
    const double angle = GetSignedAngle(direction, {0, 1}) * misc::DegreesPerRadian;
    const vxMatrix<double, 3, 3> rotation = RotationMatrixAroundPoint(centre, angle);
    const auto turn = [&rotation](const Point& point)
    {
        return Point{rotation(0, 0) * point.x + rotation(0, 1) * point.y + rotation(0, 2),
                     rotation(1, 0) * point.x + rotation(1, 1) * point.y + rotation(1, 2)};
    };

    const Point a = turn(first.GetStartPoint());
    const Point b = turn(first.GetEndPoint());
    const Point c = turn(second.GetStartPoint());
    const Point d = turn(second.GetEndPoint());
    // Equal x after the turn means that both lines are upright, and the division below would be by
    // 0.
    if (c.x == d.x)
        return std::nullopt;
    // The first line is upright now, so its x, averaged over both ends because the turn rounds,
    // fixes the place on the second. The y found there then gives the place on the first.
    const double param2 = ((a.x + b.x) * 0.5 - c.x) / (d.x - c.x);
    return Parameters{((d.y - c.y) * param2 + c.y - a.y) / (b.y - a.y), param2};
}

std::optional<Parameters> Intersect(const vx2dLine<double>& first, const vx2dLine<double>& second)
{
    const Point d1 = first.GetEndPoint() - first.GetStartPoint();
    const Point d2 = second.GetEndPoint() - second.GetStartPoint();
    const double cross = Cross(d2, d1);
    if (std::abs(cross) > 1e-11)
    {
        const Point between = first.GetStartPoint() - second.GetStartPoint();
        // For (0, 0) to (2, 0) and (1, -1) to (1, 1), cross is -4 and both other products are 2,
        // so both parameters are 0.5.
        return Parameters{-(Cross(d2, between) / cross), -(Cross(d1, between) / cross)};
    }
    if (cross != 0)
        return IntersectUpright(first, second);
    // Lines on one another share every point; the start of the first one stands for them.
    if (Cross(d1, second.GetStartPoint() - first.GetStartPoint()) == 0)
        return Parameters{0, 0};
    return std::nullopt;
}

} // namespace

std::optional<LineCrossing> IntersectInfiniteLines(const vx2dLine<double>& first, const vx2dLine<double>& second)
{
    const std::optional<Parameters> found = Intersect(first, second);
    if (!found)
        return std::nullopt;
    const Point start = first.GetStartPoint();
    return LineCrossing{found->param1, found->param2, start + found->param1 * (first.GetEndPoint() - start)};
}

} // namespace cadcam::vxIsIntersect
