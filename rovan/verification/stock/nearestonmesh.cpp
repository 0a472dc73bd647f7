/*
 * Searches a mesh by brute force for the point closest to a given one. A triangle offers the foot
 * of the perpendicular or, when that falls outside, the nearest point of each edge, and the
 * closest candidate so far is kept. The work is done in double; the result is rounded to float at
 * the end.
 */
#include <rovan/verification/stock/nearestonmesh.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

#include <array>

namespace rovan
{
namespace
{

using Vector = cadcam::vxTPoint3d<double>;

/// The foot of the point on the plane of the triangle, if it lies within.
std::optional<Vector> FindFoot(const std::array<Vector, 3>& corners, const Vector& point)
{
    const Vector normal = Cross(corners[1] - corners[0], corners[2] - corners[0]);
    const double area = GetSquaredLength(normal);
    for (std::size_t i = 0; i < 3; ++i)
        if (!(Dot(Cross(corners[(i + 1) % 3] - corners[i], point - corners[i]), normal) >= 0))
            return {};
    // Without area the normal is 0 and passes the tests above as 0 >= 0; the division below would
    // fail, so the edges decide.
    if (!(area > 0))
        return {};
    // The normal isn't of length 1, hence the division by its squared length: with normal (0, 0,
    // 4) and a point 3 above, 12 / 16 * 4 = 3.
    return point - Dot(point - corners[0], normal) / area * normal;
}

} // namespace

std::optional<cadcam::vxTPoint3d<float>> FindNearestOnMesh(const cadcam::vxTMesh<float>& mesh,
                                                           const cadcam::vxTPoint3d<float>& point)
{
    const Vector place(point);
    std::optional<Vector> nearest;
    const auto consider = [&](const Vector& candidate)
    {
        if (!nearest || GetSquaredLength(candidate - place) < GetSquaredLength(*nearest - place))
            nearest = candidate;
    };
    const auto& points = mesh.GetPoints();
    for (const auto& triangle : mesh.GetTriangles())
    {
        const std::array corners = {
            Vector(points[triangle.points[0]]), Vector(points[triangle.points[1]]), Vector(points[triangle.points[2]])};
        if (const std::optional<Vector> foot = FindFoot(corners, place))
            consider(*foot);
        else
            for (std::size_t i = 0; i < 3; ++i)
                consider(cadcam::vxMinSquaredDistance::Calculate(place, corners[i], corners[(i + 1) % 3]).point);
    }
    return nearest ? std::optional(cadcam::vxTPoint3d<float>(*nearest)) : std::nullopt;
}

} // namespace rovan
