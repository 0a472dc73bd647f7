/*
 * Checks distances, touches and depths of random pairs of bodies against slower references: a
 * Judge, the same question with the bodies swapped, a motion sampled step by step, or thousands of
 * tried pushes. Each round builds its shapes and poses from a generator seeded with the round's
 * own number, so a failing round can be repeated alone, but an added or moved draw changes the
 * whole round. Several tests also count how often the interesting cases came up, because agreement
 * means little if the bodies never meet.
 */
#include "../Judge.h"
#include "../Rounds.h"

#include <engines/collision/core/pairs.h>

#include <gtest/gtest.h>

namespace
{

using collision::Body;
using collision::Pose;
using collision::Screw;

TEST(PairsTests, MeasureLikeAllPairsOfTriangles)
{
    const tests::Rounds rounds(1000);
    unsigned touching = 0;
    unsigned inside = 0;
    for (std::uint64_t seed = rounds.first; seed < rounds.last; ++seed)
    {
        SCOPED_TRACE(seed);
        shapes::Random random(seed);
        const shapes::Mesh first = shapes::MakeRandom(random);
        const shapes::Mesh second = shapes::MakeRandom(random);
        const Pose firstPose = shapes::GetRandomPose(random, 3, 1000);
        // The second pose is relative to the first, so the bodies stay within 2 of each other
        // while both may lie 1000 from the origin. Rounding at such coordinates must not spoil the
        // result.
        const Pose secondPose = Combine(firstPose, shapes::GetRandomPose(random, 3, 2));
        const Body firstBody(first);
        const Body secondBody(second);
        const Judge judge(first, firstPose, second, secondPose);

        double distance = judge.GetSurfaceDistance();
        // Such a round only counts as touching; the distance keeps its tiny value, since the touch
        // test below must tell even that from 0.
        if (distance < 1e-6)
            ++touching;
        else if (judge.IsOneInsideOther())
        {
            // Bodies are solid, surfaces are not: a ball of radius 0.1 in the middle of one of
            // radius 1 has a surface distance of 0.9, but the bodies overlap, so 0 is expected.
            ++inside;
            distance = 0;
        }
        // The last argument, 10, exceeds any distance possible here, as the origins are at most 2
        // apart.
        const double found = GetDistance(firstBody, firstPose, secondBody, secondPose, 10);
        ASSERT_NEAR(found, distance, 1e-9);
        ASSERT_EQ(AreTouching(firstBody, firstPose, secondBody, secondPose), distance == 0);
        // Compared without tolerance: swapping the bodies must not change even the last bit.
        ASSERT_EQ(GetDistance(secondBody, secondPose, firstBody, firstPose, 10), found);
    }
    // With 1000 rounds, more than 100 must touch and more than 3 must have one body inside the
    // other.
    EXPECT_GT(touching, (rounds.last - rounds.first) / 10);
    EXPECT_GT(inside, (rounds.last - rounds.first) / 300);
}

/// Takes triangles out, so that the surface is open.
shapes::Mesh Open(shapes::Random& random, const shapes::Mesh& mesh)
{
    std::vector<shapes::Mesh::Triangle> triangles = mesh.GetTriangles();
    // Takes out one to three. The index is drawn anew from the current size, because the list
    // shrinks with each removal; a random mesh has more than three triangles, so the divisor stays
    // above 0.
    for (auto count = 1 + random() % 3; count > 0; --count)
        triangles.erase(triangles.begin() + static_cast<std::ptrdiff_t>(random() % triangles.size()));
    return {mesh.GetPoints(), std::move(triangles), mesh.GetUnits()};
}

/// Turns some triangles round, gives others a twin, and adds some without area.
shapes::Mesh Spoil(shapes::Random& random, const shapes::Mesh& mesh)
{
    std::vector<shapes::Mesh::Triangle> triangles;
    for (shapes::Mesh::Triangle triangle : mesh.GetTriangles())
    {
        // Swapping two corners reverses the order round the triangle and so the side it faces, but
        // covers the same points.
        if (random() % 4 == 0)
            std::swap(triangle.points[0], triangle.points[1]);
        triangles.push_back(triangle);
        // The twin is copied after the swap, so both face the same way.
        if (random() % 8 == 0)
            triangles.push_back(triangle);
        // Using the first corner twice leaves only an edge the surface already has, so no distance
        // may change.
        if (random() % 8 == 0)
            triangles.push_back({.points = {triangle.points[0], triangle.points[1], triangle.points[0]}, .normal = {}});
    }
    return {mesh.GetPoints(), std::move(triangles), mesh.GetUnits()};
}

TEST(PairsTests, MeasureBadMeshes)
{
    const tests::Rounds rounds(500);
    for (std::uint64_t seed = rounds.first; seed < rounds.last; ++seed)
    {
        SCOPED_TRACE(seed);
        shapes::Random random(seed);
        const shapes::Mesh first = shapes::MakeRandom(random);
        const shapes::Mesh second = shapes::MakeRandom(random);
        const Pose pose = shapes::GetRandomPose(random, 3, 1.5);
        const shapes::Mesh firstOpen = Open(random, first);
        const shapes::Mesh secondOpen = Open(random, second);
        // Only an upper bound: the reference sees just the triangles left, while the bodies may be
        // nearer through a covered hole or because one holds the other.
        ASSERT_LE(GetDistance(Body(firstOpen), {}, Body(secondOpen), pose, 10), // small holes count as covered
                  Judge(firstOpen, {}, secondOpen, pose).GetSurfaceDistance() + 1e-9);
        ASSERT_NEAR(GetDistance(Body(Spoil(random, first)), {}, Body(Spoil(random, second)), pose, 10),
                    GetDistance(Body(first), {}, Body(second), pose, 10),
                    1e-9);
    }
}

/// Turns about a line that doesn't move, and goes along it.
class Turning
{
public:
    // The advance is parallel to the axis: for an angle of 0.5 and a distance of 2, the rotation
    // vector has length 0.5 and is scaled by 4. An angle of 0 gives no axis to scale, so a
    // direction of its own is drawn.
    Turning(shapes::Random& random, const Pose& start, double angle, double distance)
        : m_start(start),
          m_pivot(shapes::GetRandom(random, 0, 3) * shapes::GetRandomDirection(random)),
          m_rotation(angle * shapes::GetRandomDirection(random)),
          m_advance(angle == 0 ? distance * shapes::GetRandomDirection(random) : distance / angle * m_rotation)
    {
    }

    [[nodiscard]] Pose GetPose(double time) const
    {
        Pose turn = shapes::Rotate(time * m_rotation);
        // Turning about the pivot p takes x to R x + p - R p, which leaves p in place; the advance
        // is then added. At time 0 nothing is left but the start pose.
        turn.position = m_pivot - turn.Turn(m_pivot) + time * m_advance;
        return Combine(turn, m_start);
    }
    [[nodiscard]] Screw GetScrew() const { return {GetPose(0), GetPose(1)}; }

private:
    Pose m_start;
    collision::Vector m_pivot;
    collision::Vector m_rotation;
    // Must stay declared after m_rotation, from which it is initialized.
    collision::Vector m_advance;
};

TEST(PairsTests, FindTouchesOnTheWay)
{
    constexpr unsigned Steps = 300;
    const tests::Rounds rounds(500);
    unsigned touching = 0;
    for (std::uint64_t seed = rounds.first; seed < rounds.last; ++seed)
    {
        SCOPED_TRACE(seed);
        shapes::Random random(seed);
        const Body first(shapes::MakeRandom(random));
        const Body second(shapes::MakeRandom(random));
        const double size = std::pow(10, shapes::GetRandom(random, -3, 0)); // of the motion
        // One in three doesn't turn at all. The others stay below pi, so the two end poses that
        // make up the screw leave no doubt which way round the body went.
        const auto getAngle = [&] { return random() % 3 == 0 ? 0 : size * shapes::GetRandom(random, 0, 2.8); };
        const auto getDistance = [&] { return random() % 3 == 0 ? 0 : size * shapes::GetRandom(random, 0, 2); };
        const Turning firstMotion(random, shapes::GetRandomPose(random, 3, 0.1), getAngle(), getDistance());
        const Turning secondMotion(random, shapes::GetRandomPose(random, 3, 2), getAngle(), getDistance());

        double nearest = 1e9;
        // Each step passes the nearest distance so far as the last argument, and a touch ends the
        // search since nothing can be nearer.
        for (unsigned step = 0; step <= Steps && nearest > 0; ++step)
        {
            const double time = 1.0 * step / Steps;
            nearest = std::min(
                nearest, GetDistance(first, firstMotion.GetPose(time), second, secondMotion.GetPose(time), nearest));
        }
        touching += nearest == 0;
        const bool found = AreTouchingOnTheWay(first, firstMotion.GetScrew(), second, secondMotion.GetScrew());
        ASSERT_EQ(found, AreTouchingOnTheWay(second, secondMotion.GetScrew(), first, firstMotion.GetScrew()));
        // A touch seen at a step must be found. Without one, a find is accepted only if the bodies
        // came close enough to meet between steps: within 0.1441 for size 1, within 0.000244 for
        // size 0.001.
        if (nearest == 0)
            ASSERT_TRUE(found);
        else // between two steps the distance shrinks by no more than the bodies move: 3 + 3 + 1 radii, up to 2.8 times
            ASSERT_TRUE(!found || nearest < 0.0001 + size * 2 * (2.8 * 7 + 2) / Steps) << nearest;
    }
    EXPECT_GT(touching, (rounds.last - rounds.first) / 10);
}

/// Tries pushes in so many directions that one is near the best.
bool IsFreedByAnyPush(const Body& first, const Pose& firstPose, const Body& second, Pose secondPose, double length)
{
    // The fixed seed gives the same 20000 directions in each call, so the answer is repeatable.
    // False means that no tried push helped, not that none exists.
    shapes::Random random(1);
    const collision::Vector position = secondPose.position;
    for (int i = 0; i < 20000; ++i)
    {
        // Starts from the saved position each time; otherwise the pushes would add up.
        secondPose.position = position + length * shapes::GetRandomDirection(random);
        if (!AreTouching(first, firstPose, second, secondPose))
            return true;
    }
    return false;
}

TEST(PairsTests, FindTheGreatestDepthOnTheWay)
{
    constexpr unsigned Steps = 100;
    const tests::Rounds rounds(100);
    unsigned deep = 0;
    unsigned shallow = 0;
    unsigned calledDeeper = 0;
    for (std::uint64_t seed = rounds.first; seed < rounds.last; ++seed)
    {
        SCOPED_TRACE(seed);
        shapes::Random random(seed);
        const Body first(shapes::MakeRandom(random));
        const Body second(shapes::MakeRandom(random));
        const double size = std::pow(10, shapes::GetRandom(random, -3, -0.5)); // of the motion
        const Turning firstMotion(random, {}, size * shapes::GetRandom(random, 0, 2), size);
        // With an angle of 0 the second body only slides, while the first turns and slides.
        const Turning secondMotion(random, shapes::GetRandomPose(random, 3, 2), 0, size);
        const std::array<double, 1> depth = {0.02};

        bool isTouching = false;
        bool isDeep = false;
        unsigned deepest = 0;
        // Stops at the first deep step, which deepest then holds for the check below.
        for (unsigned step = 0; step <= Steps && !isDeep; ++step)
        {
            const Pose firstPose = firstMotion.GetPose(1.0 * step / Steps);
            const Pose secondPose = secondMotion.GetPose(1.0 * step / Steps);
            isTouching = isTouching || AreTouching(first, firstPose, second, secondPose);
            isDeep = CountExceededDepths(first, firstPose, second, secondPose, depth) != 0;
            deepest = step;
        }
        const bool found = AreDeeperOnTheWay(first, firstMotion.GetScrew(), second, secondMotion.GetScrew(), depth[0]);
        // A miss is excused only if, at that step, a single push as long as the depth really frees
        // the bodies. The round then no longer counts as deep.
        if (isDeep && !found) // what frees the bodies at one moment may show only at another
        {
            const double time = 1.0 * deepest / Steps;
            ASSERT_TRUE(
                IsFreedByAnyPush(first, firstMotion.GetPose(time), second, secondMotion.GetPose(time), depth[0]));
            isDeep = false;
        }
        deep += isDeep;
        shallow += isTouching && !isDeep;
        // The bodies may be deep only between two steps, so a few such finds are allowed: up to 3
        // in 100 rounds.
        calledDeeper += found && !isDeep;
    }
    EXPECT_GT(deep, (rounds.last - rounds.first) / 10);
    EXPECT_LE(calledDeeper, 1 + (rounds.last - rounds.first) / 50) << "of " << shallow;
}

} // namespace
