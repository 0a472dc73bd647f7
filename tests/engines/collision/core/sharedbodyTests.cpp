/*
 * Prepares several bodies in one call, one of them from a mesh with invalid coordinates, and
 * checks that the bad one yields null without harming its neighbours. The large bodies are then
 * probed from a thousand random directions.
 */
#include "../shapes.h"

#include <engines/collision/core/pairs.h>
#include <engines/collision/core/sharedbody.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

/// Several threads divide the large ones among them.
TEST(GetSharedBodies, PreparesLargeBodiesBesideBadOnes)
{
    constexpr float Nowhere = std::numeric_limits<float>::quiet_NaN();
    const std::vector<shapes::Mesh> meshes = {shapes::MakeSphere(10, 300),
                                              shapes::Move(shapes::MakeBox(1, 1, 1), Nowhere, 0, 0),
                                              shapes::MakeSphere(20, 400),
                                              shapes::MakeBox(4, 4, 4)};
    const auto bodies = collision::GetSharedBodies(meshes);
    ASSERT_EQ(bodies.size(), meshes.size());
    EXPECT_EQ(bodies[1], nullptr);
    // Compares pointers: asking again for the same mesh must give the very same body while it is
    // still held here.
    EXPECT_EQ(bodies[2], collision::GetSharedBody(meshes[2]));

    // All around, so that each part of the large bodies is the nearest one once.
    shapes::Random random(1);
    for (int i = 0; i < 1000; ++i)
    {
        const collision::Vector direction = shapes::GetRandomDirection(random);
        const collision::Pose away = {{}, 31 * direction};
        // The radii 10 and 20 leave a gap of 1 at 31. Flat triangles lie slightly inside the true
        // spheres, hence the tolerance.
        ASSERT_NEAR(collision::GetDistance(*bodies[0], {}, *bodies[2], away, 10), 1, 0.01);
        // The box is centred on the surface of the larger sphere, so it touches from any side.
        ASSERT_TRUE(collision::AreTouching(*bodies[2], {}, *bodies[3], {{}, 20 * direction}));
    }
}

} // namespace
