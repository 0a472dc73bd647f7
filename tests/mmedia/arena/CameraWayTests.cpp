/*
 * Checks with random cameras and points that a camera way starts and ends with the same picture as
 * the cameras it connects.
 */
#include <mmedia/arena/CameraWay.h>

#include <tests/mmedia/arena/SeenView.h>

#include <gtest/gtest.h>

namespace
{

using tests::Point;

TEST(CameraWayTest, LeadsFromWhatOneCameraSeesToWhatTheOtherDoes)
{
    tests::RandomViews random;
    tests::SeenScene scene;
    for (int repetition = 0; repetition < 200; ++repetition)
    {
        const mmedia::vxOpenGLCamera from = random.GetCamera(10);
        const mmedia::vxOpenGLCamera to = random.GetCamera(10);
        const mmedia::CameraWay way(from, to);
        const Point point = random.GetPoint(10);
        const auto getPlace = [&](const mmedia::vxOpenGLCamera& camera)
        {
            scene.camera = camera;
            return GetPlace(scene, point);
        };
        constexpr float Rounding = 0.1F; // pixels
        EXPECT_LE(GetLength(getPlace(way.GetCamera(0)) - getPlace(from)), Rounding);
        // Just before 1 the way must already show what the target shows; asking only at 1, where
        // the target's look-at comes back exactly, would hide a jump.
        EXPECT_LE(GetLength(getPlace(way.GetCamera(0.999999F)) - getPlace(to)), Rounding);
        EXPECT_EQ(way.GetCamera(1).GetLookAt(), to.GetLookAt());
    }
}

} // namespace
