/*
 * Checks the regions computed from a depth picture against a scene that can be worked out by hand.
 * MakePicture fills in the depths of a sloped plane by formula, without OpenGL, and GetPlace gives
 * the point in space behind a place in the picture. The first test asks for a grid of pixels which
 * level their points get. The second looks at the order of the batches and at input from which no
 * levels can be derived.
 */
#include <verifierutil/refineregions.h>

#include <gtest/gtest.h>

#include <cmath>

namespace
{

using VerifierUtil::DepthCapture;
using VerifierUtil::RefineRegion;

constexpr int Size = 256; ///< pixels of the picture, each way
constexpr double Near = 1;
constexpr double Far = 100;

/// A sloped plane in the right three quarters of a perspective picture, as a camera at (-1, -2, -3) sees it that looks
/// along -z. So far away it is, and there, at a place across the picture from -1 to 1:
double GetDistance(double x)
{
    // 1 / distance is linear in x, as it is for a flat plane in perspective. The distance grows
    // from 6 / 1.225 = 4.9 at x = -0.5 to 6 / 0.55 = 10.9 at x = 1.
    return 6 / (1 - 0.45 * x);
}

cadcam::vxTPoint3d<double> GetPlace(double x, double y)
{
    // The projection takes a point to 2 * X / distance, so half of x times the distance leads
    // back. Subtracting 1, 2 and 3 undoes the translation in modelView.
    const double distance = GetDistance(x);
    return {0.5 * x * distance - 1, 0.5 * y * distance - 2, -distance - 3};
}

bool IsSeen(double x)
{
    return x > -0.5;
}

DepthCapture MakePicture()
{
    DepthCapture picture;
    // The origin is not 0, 0, so the offset of the viewport has to be heeded. Both matrices are
    // stored column by column, as in OpenGL.
    picture.view.viewport = {7, 9, Size, Size};
    picture.view.modelView = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 1, 2, 3, 1};
    const double range = Far - Near;
    picture.view.projection = {
        2 * Near, 0, 0, 0, 0, 2 * Near, 0, 0, 0, 0, -(Far + Near) / range, -1, 0, 0, -2 * Far * Near / range, 0};
    for (int row = 0; row < Size; ++row)
        for (int column = 0; column < Size; ++column)
        {
            const double x = (2 * column + 1.0) / Size - 1;
            // The depth that the projection above yields: 0 at Near and 1 at Far. Pixels without
            // the plane get 1, like a cleared depth buffer.
            const double depth = Far / range * (1 - Near / GetDistance(x));
            picture.depths.push_back(IsSeen(x) ? static_cast<float>(depth) : 1);
        }
    return picture;
}

TEST(RefineRegions, LeaveCellsThatCoverFivePixelsAtMost)
{
    constexpr float cell = 0.7F;
    const std::vector<RefineRegion> regions = VerifierUtil::ComputeRefineRegions(MakePicture(), cell);
    int finest = 0;
    // The plane begins in column 64, at x = -0.496. Column 63 is among the samples, so a box that
    // reaches out to the point there fails the test.
    for (int row = 3; row < Size; row += 17)
        for (int column = 3; column < Size; column += 5)
        {
            const double x = (2 * column + 1.0) / Size - 1;
            const double y = (2 * row + 1.0) / Size - 1;
            const cadcam::vxTPoint3d<float> place(GetPlace(x, y));
            int level = 1;
            for (const RefineRegion& region : regions)
            {
                // Regions with a negative level are left out. Among the others that hold the
                // point, the finest counts.
                bool isInside = region.level > 0;
                for (const auto axis : cadcam::Axes<cadcam::vxTPoint3d<float>>)
                    isInside &= place.*axis >= region.box.min.*axis && place.*axis <= region.box.max.*axis;
                level = isInside ? std::max(level, region.level) : level;
            }
            finest = std::max(finest, level);
            if (!IsSeen(x))
            {
                EXPECT_EQ(level, 1) << column;
                continue;
            }
            // The picture is as wide as the distance, so a pixel measures distance / Size. At x =
            // 1 a cell covers 0.7 * 256 / 10.9 = 16.4 pixels, and level 4 brings that to 4.1. Near
            // x = -0.5 it covers 36.6 and needs level 8.
            const double pixels = cell / (GetDistance(x) / Size); // of a cell that faces the viewer
            EXPECT_LE(pixels / level, 5) << column;
            EXPECT_TRUE(level == 1 || pixels / level > 2) << column << ": finer than anybody could see";
        }
    EXPECT_EQ(finest, 8);
}

TEST(RefineRegions, ComeInBatchesFromRoughToFine)
{
    const std::vector<RefineRegion> regions = VerifierUtil::ComputeRefineRegions(MakePicture(), 0.7F);
    const std::vector<int> levels = {2, 4, 8, -32, -32};
    std::vector<int> counts(levels.size());
    for (const RefineRegion& region : regions)
    {
        // Ends the test before a batch past the last one is used as an index.
        ASSERT_LT(region.batch, 5);
        EXPECT_EQ(region.level, levels[static_cast<std::size_t>(region.batch)]);
        ++counts[static_cast<std::size_t>(region.batch)];
    }
    EXPECT_GE(counts[0], counts[1]);
    EXPECT_GE(counts[1], counts[2]);
    EXPECT_GE(counts[3], counts[0]);
    EXPECT_EQ(counts[4], 1);

    struct Case
    {
        const char* name;
        DepthCapture picture;
        float cell;
        bool hasPlaces;
    };
    DepthCapture empty = MakePicture();
    empty.depths.assign(empty.depths.size(), 1);
    DepthCapture flat = MakePicture();
    // A matrix of zeros has no inverse, so the depths cannot be turned into places.
    flat.view.projection = {};
    for (const auto& [name, picture, cell, hasPlaces] : {Case{"nothing drawn", empty, 1, false},
                                                         Case{"no picture", {}, 1, false},
                                                         Case{"no projection", flat, 1, false},
                                                         Case{"no cells", MakePicture(), 0, true}})
    {
        const std::vector<RefineRegion> few = VerifierUtil::ComputeRefineRegions(picture, cell);
        EXPECT_EQ(few.size() > 1, hasPlaces) << name;
        EXPECT_TRUE(std::ranges::all_of(few, [](const RefineRegion& region) { return region.level == -32; })) << name;
        // Level -32 is batch 3 above, where levels 2, 4 and 8 come first. Without those it starts
        // at 0.
        EXPECT_EQ(few.front().batch, 0) << name;
    }
}

}
