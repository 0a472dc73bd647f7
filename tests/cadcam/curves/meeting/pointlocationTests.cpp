/*
 * Checks whether points and polygons are found inside, outside or on the boundary of closed
 * polylines and boxes. Fixed cases cover tolerances, polygons of one point and refused input. For
 * the rest, random polygons with whole-number corners are judged twice: by the tested functions in
 * floating point, and by Locate and HasPartAt in integers, which make no rounding errors.
 * MakePolygon supplies these polygons and ToPolyLine converts and scales them for the tested
 * functions.
 */
#include <cadcam/curves/meeting/pointlocation.h>
#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <numeric>
#include <random>
#include <tuple>

namespace
{

using cadcam::PointLocation;
using enum cadcam::PointLocation;
using cadcam::vxIsIntersect::IsSomePartInside;
using cadcam::vxIsIntersect::IsSomePartOutside;
using Box = cadcam::vx2dBoundingBox<double>;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;

PolyLine MakeSquare(double low, double high)
{
    // The first corner is repeated at the end, which is what closes a polyline here.
    return PolyLine({{low, low}, {high, low}, {high, high}, {low, high}, {low, low}});
}

TEST(GetPointLocation, CountsThePointsNearTheBoundaryAsOnIt)
{
    const PolyLine square = MakeSquare(0, 1);
    // With a tolerance of 1e-9, a point 1e-10 off a side is on the boundary, whether inside or
    // outside, and one 1e-8 off is not.
    const std::pair<Point, PointLocation> cases[] = {
        {{0.5, 0.5}, Inside},
        {{2, 0.5}, Outside},
        {{1, 0.5}, OnBoundary},
        {{0.5, 1 + 1e-10}, OnBoundary},
        {{0.5, 1 + 1e-8}, Outside},
        {{1e-10, 0.5}, OnBoundary},
    };
    for (const auto& [point, expected] : cases)
        EXPECT_EQ(GetPointLocation(point, square, 1e-9), expected) << testing::PrintToString(point);

    // A single point starts where it ends, so it counts as closed, but it has a boundary and no
    // inside.
    const PolyLine single({{3, 4}});
    EXPECT_EQ(GetPointLocation({3, 4}, single, 0.0), OnBoundary);
    EXPECT_EQ(GetPointLocation({3, 5}, single, 0.0), Outside);
}

TEST(GetPointLocation, TakesABox)
{
    // The tolerance of 0.1 makes a band on both sides of the edge: 0.05 and 1.05 are on it, while
    // 1.2 is beyond.
    const std::pair<Point, PointLocation> cases[] = {
        {{0.5, 0.5}, Inside},
        {{0.05, 0.5}, OnBoundary},
        {{0.5, 0.95}, OnBoundary},
        {{1.05, 0.5}, OnBoundary},
        {{1.2, 0.5}, Outside},
        {{0.5, -0.2}, Outside},
    };
    for (const auto& [point, expected] : cases)
        EXPECT_EQ(GetPointLocation(point, Box{{0, 0}, {1, 1}}, 0.1), expected) << testing::PrintToString(point);
}

TEST(GetPointLocation, NeedsAClosedPolyline)
{
    const std::string operation = "`anonymous-namespace'::GetPointLocationCalculate: ";
    EXPECT_THAT([] { std::ignore = GetPointLocation({0, 0}, PolyLine({{0, 0}, {1, 0}}), 0.0); },
                tests::Raises(0, misc::vxstring(operation + "Open polylines not supported")));
    EXPECT_THAT([] { std::ignore = GetPointLocation({0, 0}, PolyLine(), 0.0); },
                tests::Raises(cadcam::codes::EmptyContour));
}

// ---- polygons on a grid, where whole numbers tell the truth --------------------------------------------------------

struct GridPoint
{
    std::int64_t x;
    std::int64_t y;
};
GridPoint operator-(const GridPoint& a, const GridPoint& b)
{
    return {a.x - b.x, a.y - b.y};
}
std::int64_t Cross(const GridPoint& a, const GridPoint& b)
{
    // Positive if b points to the left of a, zero if they are parallel.
    return a.x * b.y - a.y * b.x;
}
std::int64_t Dot(const GridPoint& a, const GridPoint& b)
{
    return a.x * b.x + a.y * b.y;
}

using Polygon = std::vector<GridPoint>; ///< closed

/// With corners in all directions from the origin, so that it never crosses itself. Two of them often touch.
Polygon MakePolygon(std::mt19937& random, int largestFactor)
{
    std::vector<GridPoint> directions;
    for (std::int64_t x = -2; x <= 2; ++x)
        for (std::int64_t y = -2; y <= 2; ++y)
            if (std::gcd(x, y) == 1 && (x * y == 0 || random() % 2 == 0))
                directions.push_back({x, y});
    const auto getAngle = [](const GridPoint& point)
    { return std::atan2(static_cast<double>(point.y), static_cast<double>(point.x)); };
    // Going round by angle is what keeps the sides from crossing, whatever the factors are.
    std::ranges::sort(directions, {}, getAngle);

    Polygon polygon;
    for (const GridPoint& direction : directions)
    {
        // Moves the corner outwards along its direction by 1 to largestFactor steps, so it stays
        // on the grid.
        const std::int64_t factor = 1 + random() % largestFactor;
        polygon.push_back({factor * direction.x, factor * direction.y});
    }
    polygon.push_back(polygon.front());
    return polygon;
}

template <class T>
cadcam::vx2dPolyLine<T> ToPolyLine(const Polygon& polygon, T scale = 1)
{
    cadcam::vx2dPolyLine<T> polyLine;
    for (const GridPoint& point : polygon)
        polyLine.GetPoints().push_back({scale * static_cast<T>(point.x), scale * static_cast<T>(point.y)});
    return polyLine;
}

/// Counts what a ray upwards crosses.
/// @param point in units of 1 / scale
PointLocation Locate(const GridPoint& point, const Polygon& polygon, std::int64_t scale)
{
    bool isInside = false;
    for (std::size_t i = 1; i < polygon.size(); ++i)
    {
        const GridPoint a{polygon[i - 1].x * scale, polygon[i - 1].y * scale};
        const GridPoint b{polygon[i].x * scale, polygon[i].y * scale};
        // Positive if the point is to the left of the side from a to b, and zero on the line
        // through it.
        const std::int64_t side = Cross(b - a, point - a);
        // On that line, the point is between the ends, or at one of them, just if the ways to both
        // don't point the same way.
        if (side == 0 && Dot(a - point, b - point) <= 0)
            return OnBoundary;
        // Counting an end as left of the ray when it is exactly on it makes a shared corner count
        // once, and leaves out upright sides.
        if ((a.x <= point.x) != (b.x <= point.x))
            isInside ^= (side < 0) == (b.x > a.x);
    }
    return isInside ? Inside : Outside;
}

// A share of the way along a line, kept exact so that equal meetings compare as equal.
struct Fraction
{
    std::int64_t numerator;
    std::int64_t denominator; ///< above 0

    bool operator<(const Fraction& other) const
    {
        // Multiplying crosswise keeps the order only because both denominators are above 0.
        return numerator * other.denominator < other.numerator * denominator;
    }
};

/// Whether part of the line from a to b lies there, found between its exact meetings with the polygon.
bool HasPartAt(const GridPoint& a, const GridPoint& b, const Polygon& polygon, PointLocation location)
{
    const GridPoint way = b - a;
    std::vector<Fraction> cuts = {{0, 1}, {1, 1}};
    const auto add = [&cuts](std::int64_t numerator, std::int64_t denominator)
    {
        // Moves the sign to the numerator, as the comparison needs it there.
        const Fraction cut = denominator < 0 ? Fraction{-numerator, -denominator} : Fraction{numerator, denominator};
        // Meetings at the ends or beyond them would split nothing; the ends are in the list
        // already.
        if (cut.numerator > 0 && cut.numerator < cut.denominator)
            cuts.push_back(cut);
    };
    for (std::size_t i = 1; i < polygon.size(); ++i)
    {
        const GridPoint side = polygon[i] - polygon[i - 1];
        if (Cross(way, side) != 0)
            add(Cross(polygon[i] - a, side), Cross(way, side));
        else
            add(Dot(polygon[i] - a, way), Dot(way, way));
    }
    std::sort(cuts.begin(), cuts.end());
    for (std::size_t i = 1; i < cuts.size(); ++i)
    {
        const auto& [n1, d1] = cuts[i - 1];
        const auto& [n2, d2] = cuts[i];
        // Half of n1 / d1 + n2 / d2 is middle / scale. Cuts at 0 / 1 and 1 / 3 give 1 / 6.
        const std::int64_t scale = 2 * d1 * d2;
        const std::int64_t middle = n1 * d2 + n2 * d1;
        // No side is crossed between neighbouring cuts, so the middle speaks for the whole piece.
        // Equal cuts enclose no piece and are skipped.
        if (cuts[i - 1] < cuts[i] &&
            Locate({a.x * scale + way.x * middle, a.y * scale + way.y * middle}, polygon, scale) == location)
            return true;
    }
    return false;
}

bool HasPartAt(const Polygon& polyLine, const Polygon& polygon, PointLocation location)
{
    for (std::size_t i = 1; i < polyLine.size(); ++i)
        if (HasPartAt(polyLine[i - 1], polyLine[i], polygon, location))
            return true;
    return false;
}

TEST(GetPointLocation, IsRightForEveryPointOfAGrid)
{
    std::mt19937 random(1);
    for (int i = 0; i < 200; ++i)
    {
        const Polygon polygon = MakePolygon(random, 3);
        const auto doubles = ToPolyLine<double>(polygon);
        const auto floats = ToPolyLine<float>(polygon);
        // Corners reach at most 6 from the origin on either axis, so the grid includes a row
        // beyond them on each side.
        for (int x = -7; x <= 7; ++x)
            for (int y = -7; y <= 7; ++y)
            {
                const PointLocation expected = Locate({x, y}, polygon, 1);
                // A grid point off the boundary is at least 1 / 17 away from it, so neither
                // tolerance can change the exact answer.
                EXPECT_EQ(GetPointLocation(Point{double(x), double(y)}, doubles, 1e-9), expected) << x << ", " << y;
                EXPECT_EQ(GetPointLocation(cadcam::vxTPoint2d<float>{float(x), float(y)}, floats, 1e-5F), expected)
                    << x << ", " << y;
            }
    }
}

TEST(IsPolygonInsidePolygon, IsRightForPolygonsThatTouchAndCross)
{
    std::mt19937 random(1);
    int insideCount = 0;
    for (int i = 0; i < 20000; ++i)
    {
        const Polygon outer = MakePolygon(random, 3);
        const Polygon inner = MakePolygon(random, 2);
        // The outer polygon has no holes, so looking at the inner boundary is enough to know
        // whether the whole polygon is inside.
        const bool isSomeOutside = HasPartAt(inner, outer, Outside);
        for (const double scale : {1.0, 1e-3 / 7, 4e5 / 7}) // with which lines on one line aren't so any more
        {
            const PolyLine outerLine = ToPolyLine(outer, scale);
            const PolyLine innerLine = ToPolyLine(inner, scale);
            EXPECT_EQ(IsPolygonInsidePolygon(outerLine, innerLine), !isSomeOutside) << i << ", " << scale;
            EXPECT_EQ(IsSomePartOutside(innerLine, outerLine), isSomeOutside) << i << ", " << scale;
            EXPECT_EQ(IsSomePartInside(innerLine, outerLine), HasPartAt(inner, outer, Inside)) << i << ", " << scale;
        }
        insideCount += !isSomeOutside;
    }
    // Makes sure that the random pairs include enough polygons that really are inside.
    EXPECT_GT(insideCount, 100);
}

TEST(IsPolygonInsidePolygon, TakesPolygonsOfOnePoint)
{
    const PolyLine point({{1, 1}});
    EXPECT_TRUE(IsPolygonInsidePolygon(MakeSquare(0, 2), point));
    EXPECT_FALSE(IsPolygonInsidePolygon(MakeSquare(2, 3), point));
    EXPECT_FALSE(IsPolygonInsidePolygon(point, MakeSquare(0, 2)));
    EXPECT_TRUE(IsPolygonInsidePolygon(point, point));
    EXPECT_TRUE(IsSomePartOutside(PolyLine({{0, 1}, {2, 1}}), point)); // though its middle lies on it

    const std::string operation = "`anonymous-namespace'::IsPolygonInsidePolygonCalculate: IsPolygonInsidePolygon: ";
    // Two empty polygons give an answer, but an empty inner one is refused once the outer one has
    // a point.
    EXPECT_FALSE(IsPolygonInsidePolygon(PolyLine(), PolyLine()));
    EXPECT_THAT([&] { std::ignore = IsPolygonInsidePolygon(point, PolyLine()); },
                tests::Raises(0, misc::vxstring(operation + "empty inner polygon isn't supported.")));
    EXPECT_THAT([&] { std::ignore = IsPolygonInsidePolygon(PolyLine({{0, 0}, {1, 0}}), point); },
                tests::Raises(0, misc::vxstring(operation + "provided outer polygon is open.")));
}

TEST(AreClosedPolylinesOverlapping, CountsWhatLiesInsideAndWhatOnlyTouches)
{
    // Touching counts as overlapping: the square from 4 to 5 shares only the corner (4, 4).
    const PolyLine square = MakeSquare(0, 4);
    const std::pair<PolyLine, bool> cases[] = {
        {MakeSquare(1, 2), true},
        {MakeSquare(3, 5), true},
        {MakeSquare(4, 5), true},
        {MakeSquare(5, 6), false},
        {PolyLine(), false},
        {PolyLine({{5, 3.5}, {5, 5}, {3.5, 5}, {5, 3.5}}), false}, // beyond the corner, where the boxes overlap
    };
    for (const auto& [other, expected] : cases)
    {
        EXPECT_EQ(AreClosedPolylinesOverlapping(square, other), expected);
        // The order of the two polylines must not matter.
        EXPECT_EQ(AreClosedPolylinesOverlapping(other, square), expected);
    }
}

} // namespace
