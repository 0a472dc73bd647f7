/*
 * Checks which places of OpenGL lights are taken as lights come and go, and where the head light
 * stands. The lights are applied with a camera before OpenGL is asked which of them are enabled.
 */
#include <mmedia/arena/ArenaLights.h>

#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>

#include <cadcam/errors/codes.h>

#include <tests/support/Exceptions.h>

namespace
{

using mmedia::ArenaLights;
using mmedia::vxOpenGLLight;

struct ArenaLightsTest : testing::Test
{
    /// One letter for each light of OpenGL.
    std::string Apply(const ArenaLights& lights) const
    {
        lights.Apply(camera);
        std::string shining;
        for (GLenum light = GL_LIGHT0; light < GL_LIGHT0 + ArenaLights::Count; ++light)
            shining += glIsEnabled(light) == GL_TRUE ? 'x' : '-';
        return shining;
    }
    static vxOpenGLLight MakeLight(float x)
    {
        vxOpenGLLight light;
        light.position.x = x;
        return light;
    }

    // Members are built in this order: the context has to exist before it is made current, and be
    // current before OpenGL is asked.
    platform::GlContext context = platform::GlContext::Create();
    platform::GlContextScope current{context};
    mmedia::vxOpenGLCamera camera{{{0, 0, 10}, {}, {0, 1, 0}}, -1, 1, -1, 1, -1, 1};
};

TEST_F(ArenaLightsTest, HasAPlaceForEachLight)
{
    ArenaLights lights;
    EXPECT_EQ(Apply(lights), "--------");
    // The second 2 equals a light that is already there and takes no place.
    for (const float x : {1.0f, 2.0f, 3.0f, 2.0f})
        lights.Add(MakeLight(x));
    EXPECT_EQ(Apply(lights), "xxx-----");
    lights.Remove(MakeLight(2)); // has followed the camera meanwhile
    lights.Remove(MakeLight(7));
    EXPECT_EQ(Apply(lights), "x-x-----");
    lights.Remove(MakeLight(1));
    lights.Add(MakeLight(2));
    EXPECT_EQ(Apply(lights), "-xx-----"); // where it was before
    // Ten lights meet six free places; the rest are dropped without an exception.
    for (int x = 10; x < 20; ++x)
        lights.Add(MakeLight(static_cast<float>(x)));
    EXPECT_EQ(Apply(lights), "xxxxxxxx");
}

TEST_F(ArenaLightsTest, ShinesOverTheViewersShoulder)
{
    using Point = vxOpenGLLight::Point;
    // The eye is at (0, 0, 10) with x to its right, so the light stands 2 to the left and 3 above.
    EXPECT_EQ(ArenaLights::GetHeadLightPosition(camera.GetLookAt()), (Point{-2, 3, 10}));

    ArenaLights lights;
    lights.Add({});
    // View and up direction are parallel here, so their cross product is null and gives no side.
    camera.SetLookAt({{0, 10, 0}, {}, {0, 1, 0}});
    EXPECT_THAT([&] { lights.Apply(camera); }, tests::Raises(cadcam::codes::NullVector));
}

} // namespace
