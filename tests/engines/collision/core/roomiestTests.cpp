/*
 * Checks FindRoomiest on sets of half-spaces whose largest inner ball can be worked out by hand. A
 * half-space holds the points whose product with inwards is at least the offset. Each case
 * compares the radius and then tests the centre against each plane.
 */
#include <engines/collision/core/roomiest.h>

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

namespace
{

using collision::HalfSpace;

// Divides both parts by the length, so that the offset becomes a true distance: {-4, -3, 0} with
// -12 turns into {-0.8, -0.6, 0} with -2.4. The vector must not be zero.
HalfSpace From(const collision::Vector& inwards, double offset)
{
    const double length = GetLength(inwards);
    return {1 / length * inwards, offset / length};
}

TEST(RoomiestTests, FindTheBallThatFits)
{
    // Bounded by z = 0 and z = 1 + 0.1 x. The expected radius, about 1.496, belongs to a centre at
    // x = 20, the limit passed below.
    const std::vector<HalfSpace> wedge = {From({0, 0, 1}, 0), From({0.1, 0, -1}, -1)}; // opens towards greater x
    // The triangle admits a radius of (3 + 4 - 5) / 2 = 1, the height of 9 would allow 4.5, so the
    // triangle decides.
    std::vector<HalfSpace> prism = {// with a triangle whose sides are 3, 4 and 5 long
                                    From({1, 0, 0}, 0),
                                    From({0, 1, 0}, 0),
                                    From({-4, -3, 0}, -12),
                                    From({0, 0, 1}, 0),
                                    From({0, 0, -1}, -9)};
    std::vector<HalfSpace> nothing = prism;
    // In the triangle x + y is at most 4, so asking for 9 leaves no point.
    nothing.push_back(From({1, 1, 0}, 9));
    const struct
    {
        const char* name;
        std::vector<HalfSpace> spaces;
        double mostRadius;
        double radius; ///< below 0 for none
    } cases[] = {
        {"everywhere", {}, 3, 3},
        {"prism", prism, 5, 1},
        {"prism, but no larger one is needed", prism, 0.3, 0.3},
        {"wedge, as far out as it may be", wedge, 50, (1 + 0.1 * 20) / (1 + std::sqrt(1.01))},
        {"between planes", {From({0, 0, 1}, 0), From({0, 0, -1}, -4)}, 50, 2},
        {"nothing", nothing, 5, -1},
    };
    for (const auto& given : cases)
    {
        SCOPED_TRACE(given.name);
        const auto found = FindRoomiest(given.spaces, {{0, 0, 0}, 20}, given.mostRadius);
        if (given.radius < 0)
        {
            // Both no result and a negative radius count as nothing found.
            EXPECT_TRUE(!found || found->radius < 0);
            continue;
        }
        ASSERT_TRUE(found);
        EXPECT_NEAR(found->radius, given.radius, 1e-9);
        // The right radius alone doesn't prove the right place, so the centre must keep that
        // distance from each plane.
        for (const HalfSpace& space : given.spaces)
            EXPECT_GE(Dot(space.inwards, found->centre) - space.offset, found->radius - 1e-9);
    }
}

} // namespace
