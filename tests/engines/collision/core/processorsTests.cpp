/*
 * Feeds the same random input to the box and triangle tests chosen for this machine and to the
 * plain ones, and demands equal results without any tolerance. Seeds are fixed, so each machine is
 * to see the same cases. The box test also counts hits, since two functions that find nothing
 * would agree as well.
 */
#include "../shapes.h"

#include <engines/collision/core/Tree.h>
#include <engines/collision/core/search.h>
#include <engines/collision/core/triangletests.h>

#include <gtest/gtest.h>

/// Machines with newer processors must not see other collisions.
namespace
{

using collision::BoxDistances;
using collision::BoxNode;

TEST(Processors, AgreeOnBoxes)
{
    shapes::Random random(1);
    const collision::BoxTests& fast = collision::GetBoxTests();
    const collision::BoxTests& plain = collision::GetPlainBoxTests();
    unsigned near = 0;
    for (int round = 0; round < 200; ++round)
    {
        const collision::Tree first(shapes::MakeRandom(random));
        const collision::Tree second(shapes::MakeRandom(random));
        const collision::BodyPair pair(first, second, shapes::GetRandomPose(random, 3, 2));
        const auto getNumber = [&] { return static_cast<float>(shapes::GetRandom(random, 0, 0.5)); };
        const collision::Approach approach = {{getNumber(), getNumber(), getNumber()},
                                              {getNumber(), getNumber(), getNumber()},
                                              getNumber(),
                                              getNumber(),
                                              getNumber(),
                                              getNumber(),
                                              getNumber(),
                                              getNumber()};
        for (const BoxNode& node : first.GetNodes())
        {
            // Brings a box of the second tree into the frame of the first, where the nodes it is
            // compared with lie.
            const collision::TurnedBox box = pair.toFirst.Move(second.GetNodes().back(), 0);
            const float limit = getNumber();
            // Both start at zero, so that an entry which a test leaves unwritten can't differ by
            // chance.
            BoxDistances found{};
            BoxDistances expected{};
            const unsigned bits = plain.findNear(node, box, pair.slack, limit, expected);
            ASSERT_EQ(fast.findNear(node, box, pair.slack, limit, found), bits);
            ASSERT_EQ(found.squaredGaps, expected.squaredGaps);
            // Here only the returned bits are compared; the gaps were checked above, before this
            // call may write to them.
            ASSERT_EQ(fast.findNearOnTheWay(node, box, pair.slack, limit, approach, found),
                      plain.findNearOnTheWay(node, box, pair.slack, limit, approach, expected));
            near += bits != 0;
        }
    }
    // Counts the nodes for which at least one bit was set.
    EXPECT_GT(near, 100U);
}

TEST(Processors, AgreeOnTriangles)
{
    shapes::Random random(1);
    for (int round = 0; round < 10000; ++round)
    {
        collision::TrianglePairs pairs;
        // Exact zeros make many coordinates equal, which gives parallel edges, shared corners and
        // triangles without area. In such ties a different order of calculation would show first.
        for (collision::TrianglePairs::Corners* const corners : {&pairs.first, &pairs.second})
            for (auto& corner : *corners)
                for (auto& row : corner)
                    for (double& number : row)
                        number = random() % 4 == 0 ? 0 : shapes::GetRandom(random, -1, 1); // also flat ones
        collision::TriangleGaps found{};
        collision::TriangleGaps expected{};
        collision::GetTriangleTest()(pairs, found);
        collision::GetPlainTriangleTest()(pairs, expected);
        ASSERT_EQ(found.squaredDistance, expected.squaredDistance);
        ASSERT_EQ(found.direction, expected.direction);
    }
}

} // namespace
