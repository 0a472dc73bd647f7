/*
 * Works out by plain exhaustive geometry how far apart two placed triangle meshes are and whether
 * one has a corner inside the other. The constructor moves both meshes into common coordinates,
 * and the later questions read only those triangles. The distance comes from pairs of triangles,
 * measured through their corners, edges and crossings. It concerns surfaces alone, so a body deep
 * inside another still has a positive distance, and IsOneInsideOther has to be asked as well.
 */
#include "Judge.h"

#include <algorithm>
#include <cmath>
#include <numbers>

Judge::Judge(const shapes::Mesh& first, const collision::Pose& firstPose, const shapes::Mesh& second,
             const collision::Pose& secondPose)
    : m_first(Place(first, firstPose)), m_second(Place(second, secondPose))
{
}

// The middle and the radius describe a sphere around the triangle, which lets GetSurfaceDistance
// pass over distant pairs.
Judge::Triangle::Triangle(const Corners& corners) : Corners(corners)
{
    const auto& [a, b, c] = corners;
    middle = {(a.x + b.x + c.x) / 3, (a.y + b.y + c.y) / 3, (a.z + b.z + c.z) / 3};
    for (const Vector& corner : corners)
        radius = std::max(radius, std::sqrt(Dot(corner - middle, corner - middle)));
}

std::vector<Judge::Triangle> Judge::Place(const shapes::Mesh& mesh, const collision::Pose& pose)
{
    // The rotation is stored row by row and is applied before the position is added.
    const auto& r = pose.rotation;
    const auto place = [&](std::uint32_t index)
    {
        const auto& p = mesh.GetPoints()[index];
        // The coordinates are converted first, so that the products and sums are calculated in
        // Number.
        const Number x = p.x;
        const Number y = p.y;
        const Number z = p.z;
        return Vector{r[0] * x + r[1] * y + r[2] * z + pose.position.x,
                      r[3] * x + r[4] * y + r[5] * z + pose.position.y,
                      r[6] * x + r[7] * y + r[8] * z + pose.position.z};
    };
    std::vector<Triangle> triangles;
    for (const auto& triangle : mesh.GetTriangles())
        triangles.push_back(
            Triangle({place(triangle.points[0]), place(triangle.points[1]), place(triangle.points[2])}));
    return triangles;
}

// Gives six times the signed volume of the tetrahedron. The sign tells on which side of the plane
// through a, b and c the point d lies, and 0 means that it lies in the plane. For (1, 0, 0), (0,
// 1, 0), (0, 0, 0) and (0, 0, -1) it is 1.
Judge::Number Judge::GetVolume(const Vector& a, const Vector& b, const Vector& c, const Vector& d)
{
    return Dot(a - d, Cross(b - d, c - d));
}

bool Judge::Pierces(const Vector& from, const Vector& to, const Triangle& t)
{
    const Number start = GetVolume(t[0], t[1], t[2], from);
    const Number end = GetVolume(t[0], t[1], t[2], to);
    // The edge has to change sides of the plane. An end in the plane counts as the negative side,
    // so a mere touch may be missed here, but MeasureTriangles then finds it as a distance of 0.
    if ((start > 0) == (end > 0))
        return false;
    // The line goes through the triangle when it passes the three sides in the same sense,
    // whichever way round the triangle is.
    const bool first = GetVolume(from, to, t[0], t[1]) > 0;
    return first == (GetVolume(from, to, t[1], t[2]) > 0) && first == (GetVolume(from, to, t[2], t[0]) > 0);
}

Judge::Number Judge::MeasurePointToEdge(const Vector& point, const Vector& from, const Vector& to)
{
    const Vector edge = to - from;
    const Number square = Dot(edge, edge);
    // The place is the share of the edge at which the point is nearest, held between the ends. An
    // edge without length would divide by zero and is treated as its starting point.
    const Number place = square > 0 ? std::clamp<Number>(Dot(point - from, edge) / square, 0, 1) : 0;
    const Vector gap = point - Vector{from.x + place * edge.x, from.y + place * edge.y, from.z + place * edge.z};
    return std::sqrt(Dot(gap, gap));
}

Judge::Number Judge::MeasurePointToTriangle(const Vector& point, const Triangle& t)
{
    // The nearest point lies on the border or inside the triangle; the border comes first and is
    // enough unless the foot of the perpendicular falls inside.
    Number distance = std::min({MeasurePointToEdge(point, t[0], t[1]),
                                MeasurePointToEdge(point, t[1], t[2]),
                                MeasurePointToEdge(point, t[2], t[0])});
    const Vector normal = Cross(t[1] - t[0], t[2] - t[0]);
    const Number square = Dot(normal, normal);
    // The foot is inside when the point is on the inner side of the three edges. A triangle
    // without area has no normal and is left with its edges.
    if (square > 0 && Dot(Cross(t[1] - t[0], point - t[0]), normal) >= 0 &&
        Dot(Cross(t[2] - t[1], point - t[1]), normal) >= 0 && Dot(Cross(t[0] - t[2], point - t[2]), normal) >= 0)
        distance = std::min(distance, std::abs(Dot(point - t[0], normal)) / std::sqrt(square));
    return distance;
}

Judge::Number Judge::MeasureEdges(const Vector& a, const Vector& b, const Vector& c, const Vector& d)
{
    // These cover the cases in which the nearest point of at least one edge is an end.
    Number distance = std::min({MeasurePointToEdge(a, c, d),
                                MeasurePointToEdge(b, c, d),
                                MeasurePointToEdge(c, a, b),
                                MeasurePointToEdge(d, a, b)});
    // The lines are nearest within both edges when each edge passes between the planes through the ends of the other.
    const Vector normal = Cross(b - a, d - c);
    const Number square = Dot(normal, normal);
    // Parallel edges have no single nearest pair, and one of their ends always belongs to a
    // nearest pair.
    if (square <= 0)
        return distance;
    // Both values are shares of the edge's length. For the edge from (0, 0, 0) to (2, 0, 0) and
    // the one from (1, -1, 1) to (1, 1, 1) both are 8 / 16 = 0.5, and the distance is 4 / 4 = 1.
    const Number onFirst = Dot(Cross(c - a, d - c), normal) / square;
    const Number onSecond = Dot(Cross(c - a, b - a), normal) / square;
    if (onFirst >= 0 && onFirst <= 1 && onSecond >= 0 && onSecond <= 1)
        distance = std::min(distance, std::abs(Dot(c - a, normal)) / std::sqrt(square));
    return distance;
}

Judge::Number Judge::MeasureTriangles(const Triangle& a, const Triangle& b)
{
    Number distance = 1e30L;
    for (std::size_t i = 0; i < 3; ++i)
    {
        const std::size_t next = (i + 1) % 3;
        // Crossing triangles may have corners and edges well apart, so crossings must be looked
        // for separately. Without one, the shortest distance runs from a corner to a triangle or
        // between two edges.
        if (Pierces(a[i], a[next], b) || Pierces(b[i], b[next], a))
            return 0;
        distance = std::min({distance, MeasurePointToTriangle(a[i], b), MeasurePointToTriangle(b[i], a)});
        for (std::size_t j = 0; j < 3; ++j)
            distance = std::min(distance, MeasureEdges(a[i], a[next], b[j], b[(j + 1) % 3]));
    }
    return distance;
}

double Judge::GetSurfaceDistance() const
{
    // Larger than real distances, so that the first pair is measured; it is also the result when a
    // mesh has no triangles.
    Number distance = 1e30L;
    for (const Triangle& a : m_first)
        for (const Triangle& b : m_second)
        {
            const Vector between = a.middle - b.middle;
            const Number reach = distance + a.radius + b.radius;
            // A pair whose spheres are further apart than the best distance so far cannot improve
            // on it. The comparison uses squares to save a root.
            if (Dot(between, between) <= reach * reach)
                distance = std::min(distance, MeasureTriangles(a, b));
        }
    return static_cast<double>(distance);
}

// Adds up the signed solid angles at which the point sees the triangles. For a closed mesh with
// consistent winding they come to 4 Pi in size from inside and to 0 from outside.
bool Judge::IsInside(const Vector& point, const std::vector<Triangle>& triangles)
{
    Number angle = 0;
    for (const Triangle& triangle : triangles)
    {
        const Vector a = triangle[0] - point;
        const Vector b = triangle[1] - point;
        const Vector c = triangle[2] - point;
        const Number lengthA = std::sqrt(Dot(a, a));
        const Number lengthB = std::sqrt(Dot(b, b));
        const Number lengthC = std::sqrt(Dot(c, c));
        // The quotient of the two arguments is the tangent of half the solid angle. Passing them
        // separately keeps the sign and stays right when the second one is negative, that is for
        // angles above Pi.
        angle += 2 * std::atan2(Dot(a, Cross(b, c)),
                                lengthA * lengthB * lengthC + Dot(a, b) * lengthC + Dot(b, c) * lengthA +
                                    Dot(c, a) * lengthB);
    }
    // The limit lies halfway between 0 and 4 Pi, which leaves room for rounding, and the absolute
    // value makes the direction of the winding irrelevant.
    return std::abs(angle) > 2 * std::numbers::pi_v<Number>;
}

bool Judge::IsOneInsideOther() const
{
    // One corner of each triangle is enough for a body wholly inside the other, since its corners
    // are then all inside. Either body may be the inner one, so both orders are tried.
    const auto hasCornerInside = [](const std::vector<Triangle>& corners, const std::vector<Triangle>& body)
    { return std::ranges::any_of(corners, [&](const Triangle& triangle) { return IsInside(triangle[0], body); }); };
    return hasCornerInside(m_first, m_second) || hasCornerInside(m_second, m_first);
}
