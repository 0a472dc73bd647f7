/*
 * Checks the spot mode of a light, the limits of its numbers and the equality of lights. The
 * cone's direction and width can be reached only in spot mode, and a refused number leaves the old
 * one in place. For equality, a copy of a light is changed in one respect and compared with it.
 */
#include <mmedia/values/vxOpenGLLight.h>

#include <misc/core/vxRangeException.h>

#include <tests/support/Exceptions.h>

#include <functional>

namespace
{

using mmedia::vxOpenGLLight;

TEST(vxOpenGLLightTest, HasAConeInSpotModeOnly)
{
    vxOpenGLLight light;
    const auto needsSpotMode = tests::Raises(0, u"Spot mode is not turned on by SetSpotOn");
    EXPECT_THAT([&] { static_cast<void>(light.GetSpotDirection()); }, needsSpotMode);
    EXPECT_THAT([&] { light.SetSpotDirection({1, 0, 0}); }, needsSpotMode);
    EXPECT_THAT([&] { static_cast<void>(light.GetSpotCutoff()); }, needsSpotMode);
    EXPECT_THAT([&] { light.SetSpotCutoff(30); }, needsSpotMode);

    light.SetSpotOn();
    // The cone starts at its widest, 90. The lower end 0 is accepted, and 90.5 must leave that 0
    // as it is.
    EXPECT_EQ(light.GetSpotCutoff(), 90);
    light.SetSpotCutoff(0);
    EXPECT_THROW(light.SetSpotCutoff(90.5f), misc::vxRangeException<float>);
    EXPECT_EQ(light.GetSpotCutoff(), 0);
    EXPECT_THROW(light.SetSpotExponent(129), misc::vxRangeException<float>);
    EXPECT_EQ(light.GetSpotExponent(), 0);
}

TEST(vxOpenGLLightTest, EqualOnesShineAlike)
{
    // The direction can be set only while the mode is on, so it is turned on first. Turned off
    // again, the light still differs in its hidden cone, which equality has to overlook.
    const auto turnCone = [](vxOpenGLLight& light, bool staysOn)
    {
        light.SetSpotOn();
        light.SetSpotDirection({1, 0, 0});
        light.SetSpotOn(staysOn);
    };
    const struct
    {
        const char* name;
        // The mode of both lights before the change.
        bool isSpot;
        std::function<void(vxOpenGLLight&)> change;
        bool shinesAlike;
    } cases[] = {
        {"colour, hardly", false, [](auto& light) { light.ambient = {0.5f, 0.5f, 0.5f + 1e-7f}; }, true},
        {"ambient", false, [](auto& light) { light.ambient = {1, 0, 0}; }, false},
        {"diffuse", false, [](auto& light) { light.diffuse = {1, 0, 0}; }, false},
        {"specular", false, [](auto& light) { light.specular = {1, 0, 0}; }, false},
        {"place, hardly", false, [](auto& light) { light.position.x = 1e-7f; }, false},
        {"place instead of direction", false, [](auto& light) { light.position.w = 1; }, false},
        {"attenuation", false, [](auto& light) { light.attenuation.quadratic = 0.1f; }, false},
        {"exponent", false, [](auto& light) { light.SetSpotExponent(3); }, false},
        {"following", false, [](auto& light) { light.followsCamera = false; }, true},
        {"spot mode", false, [](auto& light) { light.SetSpotOn(); }, false},
        {"cone that is off", false, [&](auto& light) { turnCone(light, false); }, true},
        {"cone that is on", true, [&](auto& light) { turnCone(light, true); }, false},
        {"width of the cone", true, [](auto& light) { light.SetSpotCutoff(45); }, false},
    };
    for (const auto& one : cases)
    {
        vxOpenGLLight light;
        light.SetSpotOn(one.isSpot);
        vxOpenGLLight changed = light;
        one.change(changed);
        EXPECT_EQ(light == changed, one.shinesAlike) << one.name;
    }
}

} // namespace
