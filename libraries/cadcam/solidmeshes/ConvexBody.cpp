/*
 * Carves a convex solid out of a box, plane by plane. For each plane a FaceCutter trims the faces
 * one at a time, and FindMissingFace then closes the hole from the edges that have lost their
 * partner. This works because neighbouring faces run along their common edge in opposite
 * directions and name the same corners, which each step has to preserve.
 */
#include <cadcam/solidmeshes/ConvexBody.h>

#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <map>
#include <set>
#include <utility>

namespace cadcam
{
namespace
{

using Corner = std::uint32_t;
using Edge = std::pair<Corner, Corner>;
using Face = FacetedSurface::Face;
using Point = vxTPoint3d<double>;

/// Cuts faces that belong together by one plane.
class FaceCutter
{
public:
    FaceCutter(std::vector<Point>& points, const vxPlane<double>& plane, double noise) : m_points(points)
    {
        // Distances are taken once, for the points that exist now. Crossings added later have
        // none, so a cutter serves one plane and only faces from before the cut.
        for (const Point& point : points)
        {
            const double distance = Dot(plane.GetNormal(), point) - plane.GetOffset();
            // Snapping to 0 makes all faces agree that the corner is on the plane, and avoids
            // crossings right beside it.
            m_distances.push_back(std::abs(distance) <= noise ? 0 : distance);
        }
    }

    /// What is left of the face.
    [[nodiscard]] Face Cut(const Face& face)
    {
        Face left;
        for (std::size_t i = 0; i < face.size(); ++i)
        {
            const Corner corner = face[i];
            const Corner next = face[(i + 1) % face.size()];
            if (m_distances[corner] <= 0)
                left.push_back(corner);
            // Only a true change of side counts. A corner at 0 is kept above already and makes the
            // product 0, so it is not added twice.
            if (m_distances[corner] * m_distances[next] < 0)
                left.push_back(GetCrossing(corner, next));
        }
        return left;
    }

private:
    /// The same corner for both faces at this edge.
    [[nodiscard]] Corner GetCrossing(Corner a, Corner b)
    {
        // Sorted, since the two faces at an edge pass it in opposite directions and must find the
        // same entry.
        const Edge edge = std::minmax(a, b);
        const auto [crossing, isNew] = m_crossings.try_emplace(edge, static_cast<Corner>(m_points.size()));
        if (isNew)
        {
            const auto [start, end] = edge;
            // Distances of -1 and 3 give 0.25, a quarter of the way from start. The signs differ,
            // so the divisor is never 0.
            const double part = m_distances[start] / (m_distances[start] - m_distances[end]);
            m_points.push_back(m_points[start] + part * (m_points[end] - m_points[start]));
        }
        return crossing->second;
    }

    std::vector<Point>& m_points;
    std::vector<double> m_distances; ///< from the plane; exactly 0 for corners on it
    std::map<Edge, Corner> m_crossings;
};

/// The face that closes the only hole between the others; no corners without a hole.
Face FindMissingFace(const std::vector<Face>& faces)
{
    std::set<Edge> edges;
    for (const Face& face : faces)
        for (std::size_t i = 0; i < face.size(); ++i)
            edges.emplace(face[i], face[(i + 1) % face.size()]);
    std::map<Corner, Corner> rim;
    // An edge without its reverse borders the hole. It is stored from end to start, because the
    // new face must run the other way.
    for (const auto& [start, end] : edges)
        if (!edges.contains({end, start}))
            rim.emplace(end, start);

    Face missing;
    // Follows the rim from corner to corner: open edges 1-2, 2-3 and 3-1 give the face 3, 2, 1.
    // Erasing the used edges ends the walk.
    for (auto edge = rim.begin(); edge != rim.end(); edge = rim.find(missing.back()))
    {
        missing.push_back(edge->second);
        rim.erase(edge);
    }
    return missing;
}

} // namespace

ConvexBody::ConvexBody(const vx3dBoundingBox<double>& box) : m_noise(RelativeRounding * GetLength(box.max - box.min))
{
    // The order gives a corner the index x + 2y + 4z, with 0 for min and 1 for max; the faces
    // below rely on it and run counter-clockwise seen from outside.
    for (const double z : {box.min.z, box.max.z})
        for (const double y : {box.min.y, box.max.y})
            for (const double x : {box.min.x, box.max.x})
                m_surface.points.push_back({x, y, z});
    m_surface.faces = {{0, 2, 3, 1}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 6, 7, 3}, {0, 4, 6, 2}, {1, 3, 7, 5}};
}

void ConvexBody::Cut(const vxPlane<double>& plane)
{
    FaceCutter cutter(m_surface.points, plane, m_noise);
    std::vector<Face> faces;
    // A face that only touches the remaining body keeps one or two corners and is dropped.
    for (const Face& face : m_surface.faces)
        if (Face left = cutter.Cut(face); left.size() > 2)
            faces.push_back(std::move(left));
    // If the plane misses the body, every edge still has its partner and no face is added.
    if (Face cut = FindMissingFace(faces); cut.size() > 2)
        faces.push_back(std::move(cut));
    m_surface.faces = std::move(faces);
}

} // namespace cadcam
