/*
 * Cuts areas bounded by closed polygons into triangles and checks that these cover the area
 * exactly. Two helpers judge the result together: SumTriangles adds up the areas and rejects
 * triangles that run clockwise, while IsWithoutGaps checks that edges match up. Neither is enough
 * alone, since a wrong cover can have the right area. They are applied to small tables, to grid
 * mazes and to random polygons, where a refusal counts as right only if the polygon meets itself.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/solidmeshes/triangulating.h>

#include <cadcam/contours/vx2dSelfIntersectionChecker.h>
#include <cadcam/polygons/orienting.h>
#include <cadcam/solidmeshes/vxWMException.h>

#include <tests/support/Exceptions.h>
#include <tests/support/GridAreas.h>
#include <tests/support/PlaneCurves.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace
{

using cadcam::PlaneArea;
using Point = cadcam::vxTPoint2d<double>;
using Polygon = cadcam::vx2dPolyLine<double>;
using Polygons = std::vector<Polygon>;

constexpr double Infinity = std::numeric_limits<double>::infinity();

// Runs counterclockwise and repeats its first point, as closed outlines do here. Holes are made
// with it too, so it is the nesting and not the direction that makes a hole.
Polygon Square(const Point& centre, double side)
{
    const double half = side / 2;
    return Polygon({{centre.x - half, centre.y - half},
                    {centre.x + half, centre.y - half},
                    {centre.x + half, centre.y + half},
                    {centre.x - half, centre.y + half},
                    {centre.x - half, centre.y - half}});
}

/// Nothing when a triangle runs clockwise.
std::optional<double> SumTriangles(const PlaneArea& area)
{
    double sum = 0;
    for (const auto& [a, b, c] : area.triangles)
    {
        // An index beyond the points throws here instead of reading past the end.
        const Point& start = area.points.at(a);
        const double doubled = Cross(area.points.at(b) - start, area.points.at(c) - start);
        // Written as a negation so that NaN, which fails every comparison, is rejected too.
        if (!(doubled > -1e-12)) // rounding may turn one that is as good as flat
            return std::nullopt;
        sum += doubled / 2;
    }
    return sum;
}

/// Whether triangles meet at whole edges, and the rest of their edges are the outlines.
bool IsWithoutGaps(const PlaneArea& area)
{
    // An edge inside the area belongs to two triangles that pass it in opposite directions, so
    // both lists get it both ways. An edge on an outline has one triangle and is left unbalanced
    // until the outlines are added.
    std::vector<std::array<std::uint32_t, 2>> forward;
    std::vector<std::array<std::uint32_t, 2>> backward;
    for (const auto& [a, b, c] : area.triangles)
    {
        forward.insert(forward.end(), {{a, b}, {b, c}, {c, a}});
        backward.insert(backward.end(), {{b, a}, {c, b}, {a, c}});
    }
    // The outlines go in the other way round to even this out. For a lone triangle 0, 1, 2 forward
    // holds 01, 12, 20 and then 10, 21, 02, and backward gets the same six in another order. This
    // works only if outline edges run in the direction of their triangle.
    for (const auto& [a, b] : area.edges)
        backward.push_back({a, b});
    for (const auto& [a, b] : area.edges)
        forward.push_back({b, a});
    std::ranges::sort(forward);
    std::ranges::sort(backward);
    // Both steps need the sorted order. The same directed edge twice would mean two triangles on
    // the same side of it, which overlap.
    return forward == backward && std::ranges::adjacent_find(forward) == forward.end();
}

TEST(TriangulatePolygons, FillsOutlinesAndLeavesHoles)
{
    const Polygon clockwise({{0, 0}, {0, 2}, {2, 2}, {2, 0}, {0, 0}});
    // Six different places, as (2, 0) counts once. The points in the middle of sides must stay
    // corners of triangles, so there are 6 - 2 = 4 triangles rather than two.
    const Polygon withPointsOnSides({{0, 0}, {1, 0}, {2, 0}, {2, 0}, {2, 1}, {2, 2}, {0, 2}, {0, 0}});
    const struct
    {
        const char* name;
        Polygons polygons;
        double area;
        // An outline with n points and h holes takes n + 2h - 2 triangles. Two square holes in a
        // square give 12 + 4 - 2 = 14, and an island adds its own two to the 8 around it. Flat
        // outlines add none.
        std::size_t triangles;
    } cases[] = {
        {"nothing", {}, 0, 0},
        {"a square", {Square({}, 2)}, 4, 2},
        {"one that runs clockwise", {clockwise}, 4, 2},
        {"points on its sides", {withPointsOnSides}, 4, 4},
        {"a hole", {Square({}, 4), Square({}, 2)}, 12, 8},
        {"the hole first", {Square({}, 2), Square({}, 4)}, 12, 8},
        {"an island in the hole", {Square({}, 4), Square({}, 2), Square({}, 1)}, 13, 10},
        {"two squares side by side", {Square({}, 1), Square({2, 0}, 1)}, 2, 4},
        {"two holes in a row", {Square({}, 8), Square({-2, 0}, 2), Square({2, 0}, 2)}, 56, 14},
        {"a line there and back", {Polygon({{0, 0}, {3, 1}, {0, 0}})}, 0, 0},
        {"a needle beside a square", {Polygon({{5, 0}, {5, 1}, {5, 3}, {5, 0}}), Square({}, 2)}, 4, 2},
        {"two points", {Polygon({{0, 0}, {1, 1}})}, 0, 0},
    };
    for (const auto& c : cases)
    {
        const PlaneArea area = cadcam::TriangulatePolygons(c.polygons);
        // The coordinates are small multiples of a half, so the sums are exact and need no
        // tolerance. An empty result for a clockwise triangle equals no number and fails as well.
        EXPECT_EQ(SumTriangles(area), c.area) << c.name;
        EXPECT_EQ(area.triangles.size(), c.triangles) << c.name;
        EXPECT_TRUE(IsWithoutGaps(area)) << c.name;
    }
}

TEST(TriangulatePolygons, RefusesOutlinesThatMeet)
{
    const struct
    {
        // Touching is refused like crossing, be it at a corner, along a side or with another
        // outline, and so are coordinates that are not finite.
        const char* name;
        Polygons polygons;
    } cases[] = {
        {"a bow tie", {Polygon({{0, 0}, {1, 1}, {1, 0}, {0, 1}, {0, 0}})}},
        {"a corner on a side", {Polygon({{0, 0}, {4, 0}, {4, 2}, {2, 0}, {0, 2}, {0, 0}})}},
        {"a corner on an upright side", {Polygon({{0, 0}, {2, 2}, {0, 4}, {4, 4}, {2, 3}, {2, 0}, {0, 0}})}},
        {"a corner on another one", {Polygon({{0, 0}, {2, 2}, {4, 0}, {4, 4}, {2, 2}, {0, 4}, {0, 0}})}},
        {"a way there and back", {Polygon({{0, 0}, {2, 0}, {2, 2}, {3, 3}, {2, 2}, {0, 2}, {0, 0}})}},
        {"a hole across its outline", {Square({}, 4), Square({2, 0}, 2)}},
        {"a hole that touches its outline", {Square({}, 4), Square({1, 0}, 2)}},
        {"the same outline twice", {Square({}, 4), Square({}, 4)}},
        {"no place", {Polygon({{0, 0}, {std::nan(""), 0}, {1, 1}, {0, 0}})}},
        {"a place at infinity", {Polygon({{0, 0}, {Infinity, 0}, {1, 1}, {0, 0}})}},
    };
    for (const auto& c : cases)
        EXPECT_THAT([&] { (void)cadcam::TriangulatePolygons(c.polygons); },
                    tests::Raises<vxWMException>(cadcam::codes::CantTriangulate))
            << c.name;
    // Three points that don't return to the start have an error of their own. Two such points
    // count as an empty area in the first test.
    EXPECT_THAT([] { (void)cadcam::TriangulatePolygons(Polygons{Polygon({{0, 0}, {1, 0}, {1, 1}})}); },
                tests::Raises(cadcam::codes::OpenPolyLine));
}

TEST(TriangulatePolygons, FillsMazes)
{
    for (std::uint32_t seed = 0; seed < 2000; ++seed)
    {
        const tests::GridArea maze = tests::MakeGridArea(seed, seed % 3 == 0 ? 0 : seed);
        const PlaneArea area = cadcam::TriangulatePolygons(maze.outlines);
        // A clockwise triangle becomes an area of 0, which is out of reach of a tolerance that is
        // itself a tiny part of the maze's area.
        ASSERT_NEAR(SumTriangles(area).value_or(0), maze.area, 1e-11 * maze.area) << "seed " << seed;
        ASSERT_TRUE(IsWithoutGaps(area)) << "seed " << seed;
    }
}

/// Most of them cross or touch themselves.
TEST(TriangulatePolygons, FillsOrRefusesWhateverComes)
{
    tests::PlaneCurves curves(1);
    int filled = 0;
    for (int i = 0; i < 20000; ++i)
    {
        Polygon polygon = curves.MakePolyLine(2 + curves.Choose(6));
        // An outline left open would be refused for that alone, which tells nothing about
        // crossings.
        polygon.Close();
        try
        {
            const PlaneArea area = cadcam::TriangulatePolygons({&polygon, 1});
            ASSERT_NEAR(SumTriangles(area).value_or(-1), std::abs(GetSignedArea(polygon)), 1e-12) << i;
            ASSERT_TRUE(IsWithoutGaps(area)) << i;
            ++filled;
        }
        catch (const vxWMException&)
        {
            // Refusing is right only for a polygon that meets itself. Errors of another type are
            // not caught and fail the test.
            ASSERT_TRUE(cadcam::vx2dSelfIntersectionChecker::HasSelfIntersection(polygon)) << i;
        }
    }
    // Without this the test would pass even if every polygon were refused.
    EXPECT_GT(filled, 2000);
}

} // namespace
