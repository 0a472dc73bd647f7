/*
 * Samples depth functions at the eight corners of a unit cube and checks what FitToDepths makes of
 * the samples: a place and a normal for planes and for a large hollow, nothing for edges and thin
 * walls. Depths are positive in material and negative outside it.
 */
#include <engines/verifier/core/Block.h>
#include <engines/verifier/core/depthfit.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <string>

namespace
{

using Point = cadcam::vxTPoint3d<float>;
using GetDepth = std::function<float(const Point&)>;

constexpr float LeastCosine = 0.97F;

std::optional<verifier::DepthFit> Fit(const GetDepth& getDepth)
{
    std::array<float, 8> depths{};
    for (std::size_t corner = 0; corner < depths.size(); ++corner)
    {
        // The bits of the number are the coordinates: corner 5 is (1, 0, 1).
        const Point place = {float(corner & 1), float(corner >> 1 & 1), float(corner >> 2)};
        depths[corner] = std::clamp(getDepth(place), -verifier::Band, verifier::Band);
    }
    return verifier::FitToDepths(depths, LeastCosine);
}

/// Of material below a plane.
GetDepth MakePlane(const Point& on, const Point& normal)
{
    // Scaling the normal to length 1 makes the result a distance: 0.3 above a level plane gives
    // -0.3.
    return [=](const Point& place) { return -Dot(place - on, 1 / GetLength(normal) * normal); };
}

TEST(DepthFit, FindsWhereASmoothSurfaceLiesAndHowItFaces)
{
    struct Case
    {
        std::string name;
        Point on;
        Point normal;
    };
    for (const auto& [name, on, normal] : {Case{"level", {0.5F, 0.5F, 0.3F}, {0, 0, 1}},
                                           Case{"leaning", {0.5F, 0.5F, 0.6F}, {0.3F, -0.4F, 1}},
                                           Case{"with a corner whose depth is cut off", {0.1F, 0.1F, 0.1F}, {1, 1, 1}},
                                           Case{"with several", {0.9F, 0.5F, 0.95F}, {1, 0.1F, 1}}})
    {
        const auto fit = Fit(MakePlane(on, normal));
        ASSERT_TRUE(fit) << name;
        // The fit may choose any place on the plane, so its distance from the plane is checked and
        // not its distance from the given point.
        EXPECT_NEAR(MakePlane(on, normal)(fit->place), 0, 1e-3) << name;
        EXPECT_GT(Dot(fit->normal, 1 / GetLength(normal) * normal), 0.9999F) << name;
    }

    constexpr float radius = 10;
    // The surface passes just above the floor of the cube, at z = 0.11 where y = 0.5, with the
    // material below it.
    const Point centre = {0.5F, 2, radius};
    const auto hollow = Fit([&](const Point& place) { return GetLength(place - centre) - radius; });
    ASSERT_TRUE(hollow);
    EXPECT_NEAR(GetLength(hollow->place - centre), radius, 0.05);
}

TEST(DepthFit, LeavesEdgesAndThinWallsToOthers)
{
    const GetDepth top = MakePlane({0, 0, 0.5F}, {0, 0, 1});
    const GetDepth side = MakePlane({0.5F, 0, 0}, {1, 0, 0});
    const GetDepth bottom = MakePlane({0, 0, 0.1F}, {0, 0, -1});
    // The smaller of two depths is what both materials share, the larger one is that of both
    // joined.
    EXPECT_FALSE(Fit([&](const Point& place) { return std::min(top(place), side(place)); })) << "ridge";
    EXPECT_FALSE(Fit([&](const Point& place) { return std::max(top(place), side(place)); })) << "inner edge";
    EXPECT_FALSE(Fit([&](const Point& place) { return std::min(top(place), bottom(place)); })) << "thin wall";
}

}
