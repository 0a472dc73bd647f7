#include <engines/verifier/core/Skin.h>

#include <engines/collision/core/Tree.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace verifier
{
namespace
{

/// Points of a round edge, from its first normal to its last one.
std::vector<ConvexOutline::Direction> Divide(const ConvexOutline::Arc& arc, double tolerance)
{
    const double first = std::atan2(arc.firstNormal.height, arc.firstNormal.radius);
    double angle = std::atan2(arc.lastNormal.height, arc.lastNormal.radius) - first;
    if (angle < 0)
        angle += 2 * std::numbers::pi;
    const double step = arc.radius > 0 ? 2 * std::acos(std::max(0.5, 1 - tolerance / arc.radius)) : angle + 1;
    const int count = static_cast<int>(std::ceil(angle / step));
    std::vector<ConvexOutline::Direction> points;
    for (int i = 0; i <= count; ++i)
        points.push_back({static_cast<float>(arc.centre.radius + arc.radius * std::cos(first + i * angle / count)),
                          static_cast<float>(arc.centre.height + arc.radius * std::sin(first + i * angle / count))});
    return points;
}

} // namespace

Skin::Skin(const Bodies& bodies, double tolerance) : m_bodies(bodies)
{
    for (const auto& solid : bodies.solids)
        Add(*solid);
    for (const ConvexOutline& shape : bodies.outlines)
        Add(shape, tolerance);
    FindEdges();
    for (const Vector& point : m_points)
        m_reach = std::max(m_reach, GetLength(point));
}

void Skin::Add(const Solid& solid)
{
    std::map<std::array<float, 3>, std::uint32_t> places; // corners are the same when their coordinates are
    for (const collision::Triangle& triangle : solid.GetTree().GetTriangles())
    {
        Corners corners{};
        for (std::size_t i = 0; i < 3; ++i)
        {
            const auto& point = triangle[i];
            const auto [place, isNew] =
                places.try_emplace({point.x, point.y, point.z}, static_cast<std::uint32_t>(m_points.size()));
            if (isNew)
                m_points.emplace_back(point);
            corners[i] = place->second;
        }
        m_faces.push_back(corners);
    }
}

/// Its two sides, and what lies between them when it is thick.
void Skin::Add(const ConvexOutline& shape, double tolerance)
{
    const auto first = static_cast<std::uint32_t>(m_points.size());
    for (const ConvexOutline::Arc& arc : shape.arcs)
        for (const auto& [x, z] : Divide(arc, tolerance))
            for (const double depth : {shape.thickness.from, shape.thickness.to})
                m_points.push_back({x, depth, z});
    const auto count = static_cast<std::uint32_t>(m_points.size()) - first;
    for (std::uint32_t i = 0; i < count; i += 2)
    {
        const std::uint32_t next = (i + 2) % count;
        m_faces.push_back({first, first + i, first + next});
        m_faces.push_back({first + 1, first + next + 1, first + i + 1});
        m_faces.push_back({first + i, first + i + 1, first + next});
        m_faces.push_back({first + next, first + i + 1, first + next + 1});
    }
}

void Skin::FindEdges()
{
    struct Side
    {
        std::array<std::uint32_t, 2> ends;
        std::uint32_t beside;
    };
    std::vector<Side> sides;
    for (const Corners& face : m_faces)
        for (std::size_t i = 0; i < 3; ++i)
        {
            const auto [least, greatest] = std::minmax(face[i], face[(i + 1) % 3]);
            if (least != greatest)
                sides.push_back({{least, greatest}, face[(i + 2) % 3]});
        }
    std::ranges::sort(sides, {}, [](const Side& side) { return std::tuple(side.ends[0], side.ends[1], side.beside); });
    for (auto first = sides.begin(); first != sides.end();)
    {
        const auto last = std::find_if(first, sides.end(), [&](const Side& side) { return side.ends != first->ends; });
        m_edges.push_back({first->ends, {first->beside, last - first == 2 ? (first + 1)->beside : first->beside}});
        first = last;
    }
}

std::vector<Vector> Skin::Place(const Motion& motion, double time) const
{
    const Vector tip = motion.GetPose(time).tip;
    const std::array<Vector, 3> axes = motion.GetAxes(time);
    std::vector<Vector> placed;
    placed.reserve(m_points.size());
    for (const Vector& point : m_points)
        placed.push_back(tip + point.x * axes[0] + point.y * axes[1] + point.z * axes[2]);
    return placed;
}

/// What moves straight is bounded by its faces at both ends of the way, and by what those edges pass of which one face
/// looks ahead and the other back.
std::vector<Skin::Triangle> Skin::Sweep(const Motion& motion, double tolerance) const
{
    const double angle = GetLength(motion.GetTurn());
    const double bulge = angle * angle * m_reach / 8; // of a point's way beyond the chord
    const int count = static_cast<int>(std::ceil(std::max(1.0, std::sqrt(bulge / tolerance))));

    std::vector<Triangle> triangles;
    const auto addFaces = [&](const std::vector<Vector>& points)
    {
        for (const Corners& face : m_faces)
            triangles.push_back({points[face[0]], points[face[1]], points[face[2]]});
    };
    const auto looksBothWays = [&](const Edge& edge, const std::vector<Vector>& points)
    {
        const Vector& start = points[edge.ends[0]];
        const Vector along = points[edge.ends[1]] - start;
        const auto look = [&](std::uint32_t beside)
        { return Dot(Cross(along, points[beside] - start), motion.GetWay()); };
        return look(edge.beside[0]) * look(edge.beside[1]) >= 0;
    };
    std::vector<Vector> points = Place(motion, 0);
    addFaces(points);
    if (angle == 0 && GetLength(motion.GetWay()) == 0)
        return triangles;
    for (int i = 1; i <= count; ++i)
    {
        const std::vector<Vector> next = Place(motion, static_cast<double>(i) / count);
        for (const Edge& edge : m_edges)
        {
            if (angle == 0 && !looksBothWays(edge, points))
                continue;
            const auto [a, b] = edge.ends;
            triangles.push_back({points[a], points[b], next[b]});
            triangles.push_back({points[a], next[b], next[a]});
        }
        addFaces(next);
        points = next;
    }
    return triangles;
}

bool Skin::IsInside(const Motion& motion, const Vector& place) const
{
    const Vector fromTip = place - motion.GetPose(0).tip;
    const std::array<Vector, 3> axes = motion.GetAxes(0);
    const Vector seen = {Dot(fromTip, axes[0]), Dot(fromTip, axes[1]), Dot(fromTip, axes[2])};
    return std::ranges::any_of(m_bodies.solids, [&](const auto& solid) { return solid->IsInside(seen); });
}

}
