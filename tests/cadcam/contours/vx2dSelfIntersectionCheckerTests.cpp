/*
 * Checks HasSelfIntersection on polylines and contours, where neighbours may share their joint but
 * may not run back over each other. Hand-made shapes come first, then inputs that are refused
 * because of their lengths or kinds. After that, random outlines with whole coordinates are judged
 * a second time by Grid in integer arithmetic, and both answers must agree. Random contours with
 * arcs are finally compared with a plain search through all pairs that are not neighbours.
 */
#include <cadcam/contours/vx2dSelfIntersectionChecker.h>
#include <cadcam/curves/meeting/vxIsIntersect.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <utility>
#include <vector>

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Contour = cadcam::vx2dContour<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using Points = std::vector<Point>;
using cadcam::vx2dSelfIntersectionChecker::HasSelfIntersection;

TEST(vx2dSelfIntersectionChecker, TellsWhetherLinesMeetBesideTheirJoints)
{
    // Lying on one straight line is not enough for a meeting: "straight on" continues past its
    // joint, while "folded back" returns over itself. In the last case the closing line from (1,
    // 0) to (0, 0) covers part of the first line, so the joint between last and first needs the
    // same test as the others.
    const struct
    {
        const char* name;
        Points points;
        bool meets;
    } cases[] = {
        {"nothing", {}, false},
        {"point", {{1, 1}}, false},
        {"line there and back", {{0, 0}, {1, 0}, {0, 0}}, true},
        {"square", {{0, 0}, {1, 0}, {1, 1}, {0, 1}, {0, 0}}, false},
        {"open square", {{0, 0}, {1, 0}, {1, 1}, {0, 1}}, false},
        {"figure eight", {{0, 0}, {1, 1}, {1, 0}, {0, 1}, {0, 0}}, true},
        {"folded back", {{0, 0}, {2, 0}, {1, 0}, {1, 1}}, true},
        {"straight on", {{0, 0}, {1, 0}, {2, 0}, {2, 1}}, false},
        {"end on a line", {{0, 0}, {2, 0}, {2, 1}, {1, 0}}, true},
        {"corners in one place", {{0, 0}, {1, 1}, {2, 0}, {2, 2}, {1, 1}, {0, 2}, {0, 0}}, true},
        {"joint of a closed one folded back", {{0, 0}, {2, 0}, {2, 1}, {1, 0}, {0, 0}}, true},
    };
    for (const auto& c : cases)
    {
        EXPECT_EQ(HasSelfIntersection(PolyLine(c.points)), c.meets) << c.name;
        EXPECT_TRUE(c.points.size() == 1 || HasSelfIntersection(Contour(c.points)) == c.meets) << c.name;
    }
}

TEST(vx2dSelfIntersectionChecker, TellsWhetherArcsMeetBesideTheirJoints)
{
    // The arc goes from (1, 0) over (0, 1) to (-1, 0), and the way leads back from there. An empty
    // way leaves the arc on its own, since the loop starts at the second point.
    const auto closeHalfCircle = [](const Points& way)
    {
        Contour contour;
        contour.PushBack(Arc({0, 0}, {1, 0}, {-1, 0}, false));
        for (std::size_t i = 1; i < way.size(); ++i)
            contour.PushBack(Line(way[i - 1], way[i]));
        return contour;
    };
    EXPECT_FALSE(HasSelfIntersection(closeHalfCircle({{-1, 0}, {1, 0}})));
    EXPECT_FALSE(HasSelfIntersection(closeHalfCircle({{-1, 0}, {0, 0.5}, {1, 0}})));
    EXPECT_TRUE(HasSelfIntersection(closeHalfCircle({{-1, 0}, {0, 1.5}, {1, 0}})));
    // The line from (-1, -1) to (0, 1) reaches the arc at its top. It also crosses the full circle
    // at (-0.8, -0.6), but that is below the half that exists.
    EXPECT_TRUE(HasSelfIntersection(closeHalfCircle({{-1, 0}, {-1, -1}, {0, 1}, {1, -1}, {1, 0}}))); // touches
    EXPECT_FALSE(HasSelfIntersection(closeHalfCircle({})));
}

TEST(vx2dSelfIntersectionChecker, RefusesPiecesThatCantBeJudged)
{
    const misc::vxstring lengths(
        u"cadcam::ValidateGeometriesLengths: vx2dSelfIntersectionChecker: Unsupported contour or polyline. "
        u"There are too big and too small geometries together.");
    const misc::vxstring kinds(
        u"vx2dSelfIntersectionChecker: Unsupported contour. Only Arc and Line geometries are supported.");

    // What counts is the proportion between the pieces: next to a length of 1, both 0 and 1e-13
    // are refused, while 1e-12 is still accepted.
    EXPECT_THAT([] { (void)HasSelfIntersection(PolyLine({{0, 0}, {1, 0}, {1, 0}})); }, tests::Raises(0, lengths));
    EXPECT_THAT([] { (void)HasSelfIntersection(Contour({{0, 0}, {1, 0}, {1, 1e-13}})); }, tests::Raises(0, lengths));
    EXPECT_FALSE(HasSelfIntersection(Contour({{0, 0}, {1, 0}, {1, 1e-12}})));
    EXPECT_FALSE(HasSelfIntersection(PolyLine({{0, 0}, {0, 0}}))); // a single piece has nothing to meet

    Contour nested;
    nested.PushBack(PolyLine({{0, 0}, {1, 0}}));
    // A polyline may be judged on its own, but not as an element of a contour.
    EXPECT_THAT([&] { (void)HasSelfIntersection(nested); }, tests::Raises(0, kinds));
}

using Places = std::vector<std::pair<std::int64_t, std::int64_t>>;

/// Points with whole coordinates, so that sides and directions come out exact.
class Grid
{
public:
    explicit Grid(Places points) : m_points(std::move(points)) {}

    // Needs at least one point, as the count of lines is one less. Neighbours share a joint and
    // would count as meeting every time, so they are tested for folding back instead; in a closed
    // outline the last and the first line are neighbours too. All other pairs must not touch at
    // all.
    [[nodiscard]] bool HasSelfIntersection() const
    {
        const std::size_t count = m_points.size() - 1;
        const bool isClosed = m_points.front() == m_points.back();
        for (std::size_t i = 0; i < count; ++i)
            for (std::size_t j = i + 1; j < count; ++j)
                if (j == i + 1                             ? IsFoldedBack(i, i + 1, j + 1)
                    : isClosed && i == 0 && j == count - 1 ? IsFoldedBack(j, 0, 1)
                                                           : DoSegmentsMeet(i, j))
                    return true;
        return false;
    }

private:
    // The sign of the cross product: 1 if c lies left of the way from a to b, -1 if right, 0 if in
    // line. For (0, 0), (2, 0) and (1, 1) it is 2 * 1 - 0 * 1 = 2, so 1. Coordinates of up to
    // about 1000 keep the products far within 64 bits.
    [[nodiscard]] std::int64_t GetSide(std::size_t a, std::size_t b, std::size_t c) const
    {
        const auto [ax, ay] = m_points[a];
        const std::int64_t side =
            (m_points[b].first - ax) * (m_points[c].second - ay) - (m_points[b].second - ay) * (m_points[c].first - ax);
        return (side > 0) - (side < 0);
    }
    [[nodiscard]] bool IsFoldedBack(std::size_t a, std::size_t joint, std::size_t c) const
    {
        const auto [x, y] = m_points[joint];
        // In line, and both neighbours on the same side of the joint. From (0, 0) over (2, 0) to
        // (1, 0) the product is (-2) * (-1) = 2, a fold; going on from (0, 0) over (1, 0) to (2,
        // 0) gives -1.
        return GetSide(a, joint, c) == 0 &&
               (m_points[a].first - x) * (m_points[c].first - x) + (m_points[a].second - y) * (m_points[c].second - y) >
                   0;
    }
    [[nodiscard]] bool IsBetween(std::size_t a, std::size_t b, std::size_t c) const
    {
        const auto isIn = [](auto from, auto to, auto value)
        { return std::min(from, to) <= value && value <= std::max(from, to); };
        // Being in line with a and b is not enough, as c may lie beyond them; the box round both,
        // edges included, settles that.
        return GetSide(a, b, c) == 0 && isIn(m_points[a].first, m_points[b].first, m_points[c].first) &&
               isIn(m_points[a].second, m_points[b].second, m_points[c].second);
    }
    [[nodiscard]] bool DoSegmentsMeet(std::size_t i, std::size_t j) const
    {
        // The first four tests find an end lying on the other line, which includes overlaps. The
        // last finds true crossings, where the ends of each line lie strictly on opposite sides of
        // the other; a side of 0 makes the product 0 and is left to the first four.
        return IsBetween(i, i + 1, j) || IsBetween(i, i + 1, j + 1) || IsBetween(j, j + 1, i) ||
               IsBetween(j, j + 1, i + 1) ||
               (GetSide(i, i + 1, j) * GetSide(i, i + 1, j + 1) < 0 &&
                GetSide(j, j + 1, i) * GetSide(j, j + 1, i + 1) < 0);
    }

    Places m_points;
};

/// A few lines across a small grid, which often touch or overlap.
Places MakeTangle(tests::PlaneCurves& random)
{
    const std::size_t size = 4 + random.Choose(20);
    const std::size_t count = 3 + random.Choose(6);
    Places places;
    while (places.size() < count)
    {
        const std::pair place(static_cast<std::int64_t>(random.Choose(size)),
                              static_cast<std::int64_t>(random.Choose(size)));
        // Equal places in a row would make a line without length, which the checker refuses beside
        // longer ones. The closing step below avoids it for the same reason.
        if (places.empty() || place != places.back())
            places.push_back(place);
    }
    if (random.Choose(2) == 0 && places.front() != places.back())
        places.push_back(places.front());
    return places;
}

/// Many lines round the origin. Often one corner lies elsewhere, so that two lines cross others, near or far.
Places MakeRing(tests::PlaneCurves& random)
{
    const std::size_t count = 20 + random.Choose(50);
    const auto makePlace = [&](double angle)
    {
        const double radius = random.MakeNumber(200, 1000);
        return std::pair(std::llround(radius * std::cos(angle)), std::llround(radius * std::sin(angle)));
    };
    Places places;
    // Angles rise in even steps of at most 18 degrees, so without the moved corner the ring goes
    // once round the origin and cannot cross itself, however much its radii vary.
    for (std::size_t i = 0; i < count; ++i)
        places.push_back(makePlace(static_cast<double>(i) * 2 * std::numbers::pi / static_cast<double>(count)));
    if (random.Choose(2) == 0)
        places[random.Choose(count)] = makePlace(random.MakeNumber(0, 6));
    places.push_back(places.front());
    return places;
}

TEST(vx2dSelfIntersectionChecker, AgreesWithExactArithmetic)
{
    tests::PlaneCurves random(1);
    // The units are powers of two, so scaling whole coordinates is exact in floating point and
    // both checks judge the same shape. Other factors could round a touching corner off its line.
    for (const auto makePlaces : {MakeTangle, MakeRing})
        for (const double unit : {0x1p-20, 1.0, 0x1p17})
        {
            int simple = 0;
            for (int round = 0; round < 3000; ++round)
            {
                const Places places = makePlaces(random);
                Points points;
                for (const auto& [x, y] : places)
                    points.push_back({unit * static_cast<double>(x), unit * static_cast<double>(y)});

                const bool expected = Grid(places).HasSelfIntersection();
                simple += expected ? 0 : 1;
                ASSERT_EQ(HasSelfIntersection(PolyLine(points)), expected) << testing::PrintToString(places) << unit;
                ASSERT_EQ(HasSelfIntersection(Contour(points)), expected) << testing::PrintToString(places) << unit;
            }
            // At least a tenth of the 3000 outlines must give each answer, or a checker that
            // returned a constant would go largely untested.
            EXPECT_GT(simple, 300);
            EXPECT_LT(simple, 2700);
        }
}

/// Leaves no pair out.
bool HasDistantPiecesThatMeet(const Contour& contour)
{
    const auto& pieces = contour.GetElements();
    const bool isClosed = contour.GetStartPoint() == contour.GetEndPoint();
    // Starting at i + 2 skips neighbours, and in a closed contour the first piece also skips the
    // last, as those two share a joint.
    for (std::size_t i = 0; i < pieces.size(); ++i)
        for (std::size_t j = i + 2; j < pieces.size() - (isClosed && i == 0 ? 1 : 0); ++j)
            if (cadcam::vxIsIntersect::IsIntersect(*pieces[i], *pieces[j]))
                return true;
    return false;
}

TEST(vx2dSelfIntersectionChecker, MissesNoPairOfLinesAndArcs)
{
    for (const double scale : {1e-6, 1.0, 1e5})
    {
        tests::PlaneCurves curves(2, scale);
        for (int round = 0; round < 5000; ++round)
        {
            const Contour contour = curves.MakeContour(3 + curves.Choose(3));
            // Holds in one direction only: neighbours that meet again beside their joint are left
            // out by the search but may rightly be reported by the checker.
            ASSERT_TRUE(!HasDistantPiecesThatMeet(contour) || HasSelfIntersection(contour)) << scale << " " << round;
        }
    }
}

} // namespace
