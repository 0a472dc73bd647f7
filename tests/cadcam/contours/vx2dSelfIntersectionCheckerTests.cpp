#include <cadcam/contours/vx2dSelfIntersectionChecker.h>
#include <cadcam/curves/vxIsIntersect.h>

#include <tests/support/Exceptions.h>
#include <tests/support/PlaneCurves.h>

#include <gtest/gtest.h>

#include <cstdint>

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

    EXPECT_THAT([] { (void)HasSelfIntersection(PolyLine({{0, 0}, {1, 0}, {1, 0}})); }, tests::Raises(0, lengths));
    EXPECT_THAT([] { (void)HasSelfIntersection(Contour({{0, 0}, {1, 0}, {1, 1e-13}})); }, tests::Raises(0, lengths));
    EXPECT_FALSE(HasSelfIntersection(Contour({{0, 0}, {1, 0}, {1, 1e-12}})));
    EXPECT_FALSE(HasSelfIntersection(PolyLine({{0, 0}, {0, 0}}))); // a single piece has nothing to meet

    Contour nested;
    nested.PushBack(PolyLine({{0, 0}, {1, 0}}));
    EXPECT_THAT([&] { (void)HasSelfIntersection(nested); }, tests::Raises(0, kinds));
}

/// Points with whole coordinates, so that sides and directions come out exact.
class Grid
{
public:
    explicit Grid(std::vector<std::pair<std::int64_t, std::int64_t>> points) : m_points(std::move(points)) {}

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
        return GetSide(a, joint, c) == 0 &&
               (m_points[a].first - x) * (m_points[c].first - x) + (m_points[a].second - y) * (m_points[c].second - y) >
                   0;
    }
    [[nodiscard]] bool IsBetween(std::size_t a, std::size_t b, std::size_t c) const
    {
        const auto isIn = [](auto from, auto to, auto value)
        { return std::min(from, to) <= value && value <= std::max(from, to); };
        return GetSide(a, b, c) == 0 && isIn(m_points[a].first, m_points[b].first, m_points[c].first) &&
               isIn(m_points[a].second, m_points[b].second, m_points[c].second);
    }
    [[nodiscard]] bool DoSegmentsMeet(std::size_t i, std::size_t j) const
    {
        return IsBetween(i, i + 1, j) || IsBetween(i, i + 1, j + 1) || IsBetween(j, j + 1, i) ||
               IsBetween(j, j + 1, i + 1) ||
               (GetSide(i, i + 1, j) * GetSide(i, i + 1, j + 1) < 0 &&
                GetSide(j, j + 1, i) * GetSide(j, j + 1, i + 1) < 0);
    }

    std::vector<std::pair<std::int64_t, std::int64_t>> m_points;
};

TEST(vx2dSelfIntersectionChecker, AgreesWithExactArithmetic)
{
    tests::PlaneCurves curves(1);
    int simple = 0;
    for (const double unit : {0x1p-20, 1.0, 0x1p17})
        for (int round = 0; round < 5000; ++round)
        {
            const std::size_t size = 4 + curves.Choose(20);
            const std::size_t count = 3 + curves.Choose(6);
            std::vector<std::pair<std::int64_t, std::int64_t>> places;
            while (places.size() < count)
            {
                const std::pair place(static_cast<std::int64_t>(curves.Choose(size)),
                                      static_cast<std::int64_t>(curves.Choose(size)));
                if (places.empty() || place != places.back())
                    places.push_back(place);
            }
            if (curves.Choose(2) == 0 && places.front() != places.back())
                places.push_back(places.front());
            Points points;
            for (const auto& [x, y] : places)
                points.push_back({unit * static_cast<double>(x), unit * static_cast<double>(y)});

            const bool expected = Grid(places).HasSelfIntersection();
            simple += expected ? 0 : 1;
            ASSERT_EQ(HasSelfIntersection(PolyLine(points)), expected) << testing::PrintToString(places) << unit;
            ASSERT_EQ(HasSelfIntersection(Contour(points)), expected) << testing::PrintToString(places) << unit;
        }
    EXPECT_GT(simple, 1000);
}

/// Leaves no pair out.
bool HasDistantPiecesThatMeet(const Contour& contour)
{
    const auto& pieces = contour.GetElements();
    const bool isClosed = contour.GetStartPoint() == contour.GetEndPoint();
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
            ASSERT_TRUE(!HasDistantPiecesThatMeet(contour) || HasSelfIntersection(contour)) << scale << " " << round;
        }
    }
}

/// A star with so many rays; every other corner lies near the centre.
Points MakeStar(int rays)
{
    Points points;
    for (int i = 0; i < 2 * rays; ++i)
    {
        const double angle = i * std::numbers::pi / rays;
        const double radius = i % 2 == 0 ? 10 : 2;
        points.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    points.push_back(points.front());
    return points;
}

TEST(vx2dSelfIntersectionChecker, FindsTheOnlyCrossingOfALongOutline)
{
    Points star = MakeStar(1000);
    EXPECT_FALSE(HasSelfIntersection(PolyLine(star)));
    for (const std::size_t corner : {2, 800, 1998})
    {
        Points crossed = star;
        std::swap(crossed[corner], crossed[corner - 2]);
        if (corner == 2)
            crossed.back() = crossed.front();
        EXPECT_TRUE(HasSelfIntersection(PolyLine(crossed))) << corner;
        EXPECT_TRUE(HasSelfIntersection(Contour(crossed))) << corner;
    }
}

} // namespace
