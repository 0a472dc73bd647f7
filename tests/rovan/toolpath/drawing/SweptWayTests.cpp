/*
 * Checks the skin that a ball leaves when it is swept along the moves of an operation. Operations
 * are made from plain points, their rings are fetched in batches until none are left, and the
 * corners of each ring are rebuilt from its centre and normals. One test compares the enclosed
 * volume with the exact one; the other sends random ways through and checks distance, twist and
 * the number of rings.
 */
#include <rovan/toolpath/drawing/SweptWay.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace
{

using namespace tpgraphic;
using Operation = SweptWay::Operation;
using Point = SweptRing::Point;

// Gives a radius of 1, so the exact volumes below need no factor for it.
constexpr float Diameter = 2;

Operation MakeOperation(const std::vector<Point>& points)
{
    Operation operation;
    *operation.GetPointsPtr() = points;
    return operation;
}

std::vector<SweptRing> GetRings(const Operation& operation, const SweepDetail& detail)
{
    std::vector<SweptRing> all;
    std::vector<SweptRing> rings;
    // GetNext refills the same vector, so each batch is appended before the next call.
    for (SweptWay way(operation, detail, Diameter); way.GetNext(rings);)
        all.insert(all.end(), rings.begin(), rings.end());
    return all;
}

std::vector<Point> GetPoints(const SweptRing& ring, const SweepDetail& detail)
{
    std::vector<Point> points(detail.pointsPerRing);
    // The vector must have its full size beforehand, because the normals are written into it.
    ring.GetNormals(points);
    for (Point& point : points)
        point = ring.center + Diameter / 2 * point;
    return points;
}

/// What the skin encloses, from tetrahedra that have their fourth corner in the origin.
float GetVolume(const std::vector<SweptRing>& rings, const SweepDetail& detail)
{
    // Volumes are signed, so parts outside the skin cancel out. This needs triangles that all turn
    // the same way, and rings at both ends that close up, as no caps are added.
    float volume = 0;
    const auto add = [&](const Point& a, const Point& b, const Point& c) { volume += Dot(a, Cross(b, c)) / 6; };
    // Written as a sum, since size() - 1 would wrap round for an empty list.
    for (std::size_t index = 0; index + 1 < rings.size(); ++index)
    {
        const std::vector<Point> ring = GetPoints(rings[index], detail);
        const std::vector<Point> next = GetPoints(rings[index + 1], detail);
        for (std::size_t i = 0; i < ring.size(); ++i)
        {
            const std::size_t j = (i + 1) % ring.size();
            // Two triangles fill the gap between neighbouring rings; their common edge runs in
            // opposite directions, which keeps the turn consistent.
            add(ring[i], ring[j], next[i]);
            add(ring[j], next[j], next[i]);
        }
    }
    return volume;
}

/// Two beads with a rapid move between them; a way that goes back covers the same once more.
TEST(SweptWay, EnclosesWhatABallSweeps)
{
    const SweepDetail& finest = SweepDetail::Get(SweepDetail::LevelCount - 1);
    const SweepDetail finer{60, 40, 60};
    const float ball = std::numbers::pi_v<float> * 4 / 3;
    // A cylinder of radius 1 and length 10. Each feed move adds one plus two half balls, so both
    // together enclose 2 * (31.42 + 4.19) = 71.2.
    const float bead = std::numbers::pi_v<float> * 10;
    Operation operation = MakeOperation({{0, 0, 5}, {10, 0, 5}, {10, 8, 5}, {10, 8, -5}});
    operation.GetFeedMapPtr()->insert({{0, Operation::FeedType::Feed}, {1, Operation::FeedType::Rapid}});
    operation.GetFeedMapPtr()->insert({2, Operation::FeedType::Feed});
    EXPECT_NEAR(GetVolume(GetRings(operation, finer), finer), 2 * (bead + ball), 0.01F * bead);
    EXPECT_NEAR(GetVolume(GetRings(operation, finest), finest), 2 * (bead + ball), 0.03F * bead);

    operation.GetFeedMapPtr()->clear();
    // One entry at 0 holds for every move, so nothing is swept.
    operation.GetFeedMapPtr()->insert({0, Operation::FeedType::Rapid});
    EXPECT_TRUE(GetRings(operation, finest).empty());
}

float GetDistance(const Point& point, const Point& begin, const Point& end)
{
    const Point way = end - begin;
    const float length = Dot(way, way);
    // The share is held between 0 and 1 so that places beyond an end are measured from that end:
    // for a way from 0 to 10 along x, (12, 1, 0) has share 1.2, cut to 1, and distance √5. A way
    // without length would divide by zero.
    const float share = length > 0 ? std::clamp(Dot(point - begin, way) / length, 0.0F, 1.0F) : 0;
    return GetLength(point - begin - share * way);
}

/// Whatever the way is like, the skin stays as near to it as a ball would, isn't twisted, and has as many rings as were
/// counted.
TEST(SweptWay, KeepsToAnyWay)
{
    std::mt19937 random(11);
    const auto pick = [&](int count) { return static_cast<int>(random() % static_cast<unsigned int>(count)); };
    for (int run = 0; run < 300; ++run)
    {
        std::vector<Point> points;
        for (int i = 0; i < 30; ++i)
        {
            // Half of the steps are tiny beside the radius and the others longer than the
            // diameter. A step may also be zero, which repeats a point.
            const float step = pick(2) == 0 ? 0.05F : 3;
            const Point last = points.empty() ? Point{0, 0, 0} : points.back();
            const auto move = [&] { return step * static_cast<float>(pick(3) - 1); };
            points.push_back(last + Point{move(), move(), move()});
        }
        Operation operation = MakeOperation(points);
        for (std::size_t point = 0; point < points.size(); point += 4)
            operation.GetFeedMapPtr()->insert(
                {point, pick(3) == 0 ? Operation::FeedType::Rapid : Operation::FeedType::Feed});

        const SweepDetail& detail = SweepDetail::Get(static_cast<std::size_t>(pick(5)));
        const std::vector<SweptRing> rings = GetRings(operation, detail);
        ASSERT_EQ(rings.size(), SweptWay::CountRings(operation, detail, Diameter));
        for (std::size_t index = 0; index < rings.size(); ++index)
        {
            const SweptRing& ring = rings[index];
            // The range leaves out its end and must name at least one move, or the distance below
            // would stay at 1000.
            ASSERT_LT(ring.moves.first, ring.moves.end);
            for (const Point& point : GetPoints(ring, detail))
            {
                float distance = 1000;
                // Move n leads from point n to point n + 1.
                for (std::size_t move = ring.moves.first; move < ring.moves.end; ++move)
                    distance = std::min(distance, GetDistance(point, points[move], points[move + 1]));
                ASSERT_LE(distance, 1.35F * Diameter / 2);
            }
            if (index == 0)
                continue;
            const SweptRing& last = rings[index - 1];
            // Rings with the same centre and no height turn on the spot. If their sides have
            // length 1, 0.4 allows about 66 degrees from one to the next.
            const bool isInCorner = ring.center == last.center && ring.height == 0 && last.height == 0;
            ASSERT_TRUE(!isInCorner || Dot(ring.side, last.side) > 0.4F);
        }
    }
}

} // namespace
