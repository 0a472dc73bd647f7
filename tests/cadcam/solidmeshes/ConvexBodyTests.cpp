/*
 * Cuts a unit cube with planes and checks that the remaining surface makes a closed mesh of the
 * expected volume, also where planes only touch the body or leave nothing of it.
 */
#include <cadcam/solidmeshes/ConvexBody.h>

#include <tests/support/Solids.h>

namespace
{

using namespace cadcam;
using Plane = vxPlane<double>;
constexpr auto Metric = measures::vxMeasurable::Units::Metric;

TEST(ConvexBody, IsWhatPlanesLeaveOfTheBox)
{
    // The side to which the normal points is cut away. This plane is x + y + z = 2.5 and takes a
    // corner with legs of 0.5, so 0.5^3 / 6 = 1/48. Cutting at x = 0.75 as well leaves a missing
    // corner with legs of 0.25, which is 1/384.
    const Plane corner({1, 1, 1}, {1, 1, 0.5});
    const struct
    {
        const char* name;
        std::vector<Plane> planes;
        double volume;
    } cases[] = {
        {"nothing cut", {}, 1},
        {"corner", {corner}, 1 - 1.0 / 48},
        {"the same corner twice", {corner, corner}, 1 - 1.0 / 48},
        {"touching a corner", {Plane({1, 1, 1}, {1, 1, 1})}, 1},
        {"touching an edge", {Plane({1, 1, 0}, {1, 1, 0})}, 1},
        {"along a face", {Plane({0, 0, 1}, {0, 0, 1})}, 1},
        {"through two edges", {Plane({1, 1, 0}, {1, 0, 0})}, 0.5},
        {"through three corners", {Plane({1, 1, 1}, {1, 0, 0})}, 1.0 / 6},
        {"through the cut of another plane", {corner, Plane({1, 0, 0}, {0.75, 0, 0})}, 0.75 - 1.0 / 384},
        {"everything", {Plane({0, 0, 1}, {0, 0, -1})}, 0},
        {"everything but a face", {Plane({0, 0, 1}, {0, 0, 0})}, 0},
    };
    for (const auto& [name, planes, volume] : cases)
    {
        ConvexBody body({{0, 0, 0}, {1, 1, 1}});
        for (const Plane& plane : planes)
            body.Cut(plane);
        EXPECT_TRUE(tests::IsSolid(CreateFacetedMesh(body.GetSurface(), Metric), volume, 1e-6)) << name;
    }
}

} // namespace
