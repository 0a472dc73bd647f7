/*
 * Builds the meshes and random poses that the collision tests work with. Round shapes start as an
 * outline of radius and height, which Revolve turns about z, with Grid numbering the points and
 * joining neighbouring rows. MakeRandom picks one of the basic shapes and dents it. Randomness
 * comes only from the generator passed in, so the order of draws decides what a seed yields.
 */
#include "shapes.h"

#include <tests/support/Meshes.h>

#include <cmath>
#include <numbers>

namespace shapes
{
namespace
{

using Point = cadcam::vxTPoint3d<float>;
using Triangle = Mesh::Triangle;

Mesh Make(std::vector<Point> points, std::vector<Triangle> triangles)
{
    return Mesh(std::move(points), std::move(triangles), measures::vxMeasurable::Units::Metric);
}

/// A grid of points whose rows and columns may close to a ring.
class Grid
{
public:
    Grid(unsigned rows, unsigned columns) : m_rows(rows), m_columns(columns) {}

    [[nodiscard]] std::uint32_t Get(unsigned row, unsigned column) const
    {
        // Row and column wrap separately: with 3 rows of 4 columns, column 4 of row 2 is point 8
        // again, and row 3 is row 0.
        return row % m_rows * m_columns + column % m_columns;
    }
    // The corners run along the row first and then to the next one. With rows going upwards on the
    // outside, this is anticlockwise seen from outside, so both triangles face outwards.
    void AddQuad(std::vector<Triangle>& triangles, unsigned row, unsigned column) const
    {
        const std::uint32_t a = Get(row, column);
        const std::uint32_t b = Get(row, column + 1);
        const std::uint32_t c = Get(row + 1, column + 1);
        const std::uint32_t d = Get(row + 1, column);
        triangles.push_back(tests::Triangle<float>(a, b, c));
        triangles.push_back(tests::Triangle<float>(a, c, d));
    }

private:
    unsigned m_rows;
    unsigned m_columns;
};

/// Turns an outline (radius, height) about z. It runs upwards on the outside.
Mesh Revolve(const std::vector<std::pair<double, double>>& outline, unsigned segments, bool isRing)
{
    const auto rows = static_cast<unsigned>(outline.size());
    const Grid grid(rows, segments);
    std::vector<Point> points;
    for (const auto& [radius, height] : outline)
        for (unsigned i = 0; i < segments; ++i)
        {
            const double angle = 2 * std::numbers::pi * i / segments;
            points.push_back({static_cast<float>(radius * std::cos(angle)),
                              static_cast<float>(radius * std::sin(angle)),
                              static_cast<float>(height)});
        }
    std::vector<Triangle> triangles;
    // A ring also joins its last row to the first, so 4 rows give 4 bands; otherwise 2 rows give
    // only one.
    for (unsigned row = 0; row + (isRing ? 0 : 1) < rows; ++row)
        for (unsigned i = 0; i < segments; ++i)
            grid.AddQuad(triangles, row, i);
    if (!isRing)
    {
        // Taken before the two centres are added, so it is the index of the lower one and the
        // upper one follows. MakeSphere relies on these two being the last points.
        const auto bottom = static_cast<std::uint32_t>(points.size());
        points.push_back({0, 0, static_cast<float>(outline.front().second)});
        points.push_back({0, 0, static_cast<float>(outline.back().second)});
        for (unsigned i = 0; i < segments; ++i)
        {
            // The lower cap runs the other way round than the upper one, so that it faces down.
            triangles.push_back(tests::Triangle<float>(bottom, grid.Get(0, i + 1), grid.Get(0, i)));
            triangles.push_back(tests::Triangle<float>(bottom + 1, grid.Get(rows - 1, i), grid.Get(rows - 1, i + 1)));
        }
    }
    return Make(std::move(points), std::move(triangles));
}

} // namespace

Mesh MakeBox(float x, float y, float z)
{
    std::vector<Point> points;
    // The bits of i choose the signs of x, y and z: corner 5 has x and z positive and y negative.
    for (unsigned i = 0; i < 8; ++i)
        points.push_back({(i & 1 ? x : -x) / 2, (i & 2 ? y : -y) / 2, (i & 4 ? z : -z) / 2});
    std::vector<Triangle> triangles;
    // Each face is listed anticlockwise as seen from outside: 0, 2, 3, 1 goes along y and then x,
    // and so faces down.
    for (const auto& corners : std::initializer_list<std::array<std::uint32_t, 4>>{
             {0, 2, 3, 1}, {4, 5, 7, 6}, {0, 1, 5, 4}, {2, 6, 7, 3}, {0, 4, 6, 2}, {1, 3, 7, 5}})
    {
        triangles.push_back(tests::Triangle<float>(corners[0], corners[1], corners[2]));
        triangles.push_back(tests::Triangle<float>(corners[0], corners[2], corners[3]));
    }
    return Make(std::move(points), std::move(triangles));
}

Mesh MakeSphere(float radius, unsigned segments)
{
    // Fewer than 2 rings would leave the outline empty, and Revolve reads its first and last
    // entry. With 3 segments, one ring at the equator remains.
    const unsigned rings = std::max(2U, segments / 2);
    std::vector<std::pair<double, double>> outline;
    // The poles are left out, since a ring of radius 0 would give triangles without area. The
    // negative cosine lets the height rise, as Revolve needs.
    for (unsigned i = 1; i < rings; ++i)
    {
        const double angle = std::numbers::pi * i / rings;
        outline.emplace_back(radius * std::sin(angle), -radius * std::cos(angle));
    }
    Mesh sphere = Revolve(outline, segments, false);
    std::vector<Point> points = sphere.GetPoints();
    // Revolve put the cap centres level with the outermost rings, which would leave the ends flat.
    // With 16 segments the lower one moves from -0.924 to -1 times the radius.
    points[points.size() - 2].z = -radius;
    points[points.size() - 1].z = radius;
    return Make(std::move(points), sphere.GetTriangles());
}

Mesh MakeCylinder(float radius, float height, unsigned segments)
{
    return Revolve({{radius, -height / 2}, {radius, height / 2}}, segments, false);
}

Mesh MakeTorus(float radius, float thickness, unsigned segments)
{
    std::vector<std::pair<double, double>> outline;
    const unsigned around = std::max(3U, segments / 2);
    for (unsigned i = 0; i < around; ++i)
    {
        // Starts at the outermost point and goes upwards, so the surface faces out of the ring's
        // body. The thickness must stay below the radius.
        const double angle = 2 * std::numbers::pi * i / around;
        outline.emplace_back(radius + thickness * std::cos(angle), thickness * std::sin(angle));
    }
    return Revolve(outline, segments, true);
}

Mesh MakeTube(float innerRadius, float outerRadius, float height, unsigned segments)
{
    // Goes up the outer wall and down the inner one, so the bore faces the axis. Closing the ring
    // adds the bottom.
    return Revolve(
        {{outerRadius, -height / 2}, {outerRadius, height / 2}, {innerRadius, height / 2}, {innerRadius, -height / 2}},
        segments,
        true);
}

Mesh Join(const Mesh& first, const Mesh& second)
{
    Mesh joined = first;
    joined.Append(second);
    return joined;
}

Mesh Move(Mesh mesh, float x, float y, float z)
{
    std::vector<Point> points = mesh.GetPoints();
    for (Point& point : points)
        point = point + Point{x, y, z};
    // A shift changes neither the corner indices nor any direction, so the triangles are taken
    // over as they are.
    return Make(std::move(points), mesh.GetTriangles());
}

Mesh TurnInsideOut(const Mesh& mesh)
{
    std::vector<Triangle> triangles = mesh.GetTriangles();
    for (Triangle& triangle : triangles)
        std::swap(triangle.points[0], triangle.points[1]);
    return Make(mesh.GetPoints(), std::move(triangles));
}

Mesh MakeRandom(Random& random)
{
    const auto size = [&] { return static_cast<float>(GetRandom(random, 0.05, 1)); };
    // Truncated, so 3 to 15 segments.
    const auto segments = static_cast<unsigned>(GetRandom(random, 3, 16));
    // The box is made in any case and stays if no other shape is chosen, so its three sizes are
    // drawn each time.
    Mesh mesh = MakeBox(size(), size(), size());
    switch (random() % 5)
    {
    case 0:
        mesh = MakeSphere(size(), segments);
        break;
    case 1:
        mesh = MakeCylinder(size(), size(), segments);
        break;
    case 2:
        mesh = MakeTorus(0.7F, 0.3F * size(), segments);
        break;
    case 3:
        mesh = MakeTube(0.5F * size(), 0.6F, size(), segments);
        break;
    default:
        break;
    }
    std::vector<Point> points = mesh.GetPoints();
    const double dent = random() % 2 == 0 ? 0 : 0.1;
    // Each point moves along its ray from the origin by up to a tenth. Triangles share points by
    // index, so the surface stays closed.
    for (Point& point : points)
        point = static_cast<float>(GetRandom(random, 1 - dent, 1 + dent)) * point;
    return Make(std::move(points), mesh.GetTriangles());
}

double GetRandom(Random& random, double low, double high)
{
    return std::uniform_real_distribution<double>(low, high)(random);
}

collision::Vector GetRandomDirection(Random& random)
{
    // Three normally distributed numbers favour no direction, whereas evenly distributed ones
    // would favour the corners of a cube.
    std::normal_distribution<double> spread;
    const collision::Vector v = {spread(random), spread(random), spread(random)};
    return 1 / GetLength(v) * v;
}

collision::Pose GetRandomPose(Random& random, double angle, double distance)
{
    // The length is drawn evenly, not the place in the ball, so positions near the origin are more
    // frequent.
    return Rotate(GetRandom(random, 0, angle) * GetRandomDirection(random),
                  GetRandom(random, 0, distance) * GetRandomDirection(random));
}

collision::Pose Rotate(const collision::Vector& rotation, const collision::Vector& position)
{
    collision::Pose pose;
    pose.position = position;
    const double angle = GetLength(rotation);
    // A zero vector has no axis and would be divided by its length of 0.
    if (angle == 0)
        return pose;
    const auto [x, y, z] = 1 / angle * rotation;
    const double c = std::cos(angle);
    const double s = std::sin(angle);
    // The matrix for a turn by the angle about the unit axis (x, y, z). For {0, 0, pi / 2}, c is 0
    // and s is 1, and the numbers read 0 -1 0, 1 0 0, 0 0 1: a quarter turn about z.
    pose.rotation = cadcam::vxMatrix<double, 3, 3>({c + x * x * (1 - c),
                                                    x * y * (1 - c) - z * s,
                                                    x * z * (1 - c) + y * s,
                                                    y * x * (1 - c) + z * s,
                                                    c + y * y * (1 - c),
                                                    y * z * (1 - c) - x * s,
                                                    z * x * (1 - c) - y * s,
                                                    z * y * (1 - c) + x * s,
                                                    c + z * z * (1 - c)});
    return pose;
}

} // namespace shapes
