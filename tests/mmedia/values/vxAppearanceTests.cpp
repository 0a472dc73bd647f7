/*
 * Checks when two appearances count as equal and which fractions they accept. Each change is
 * applied to a fresh appearance that is compared with the defaults, then taken back by setting the
 * defaults. Numbers outside 0 to 1 have to be refused without touching the value held before.
 */
#include <mmedia/values/vxAppearance.h>

#include <misc/core/vxRangeException.h>

#include <gtest/gtest.h>

#include <functional>
#include <limits>

namespace
{

using mmedia::vxAppearance;

TEST(vxAppearanceTest, EqualOnesLookAlike)
{
    struct Case
    {
        const char* name;
        std::function<void(vxAppearance&)> change;
        bool looksAlike;
    };
    // The tolerance differs from value to value. A transparency may be off by 5e-7 but not by
    // 2e-6, the texture's intensity even by 5e-6, whereas the same 5e-6 in its rotation counts as
    // a change. The name of the texture's library doesn't matter to equality, but the file of its
    // picture does.
    const Case cases[] = {
        {"colour, hardly", [](auto& a) { a.SetColor({0.8f, 0.8f, 0.8f + 5e-7f}); }, true},
        {"colour", [](auto& a) { a.SetColor({0.8f, 0.8f, 0.9f}); }, false},
        {"second colour", [](auto& a) { a.SetSecondColor({1, 1, 0}); }, false},
        {"unlit colour", [](auto& a) { a.SetUnlitColor({1, 1, 0}); }, false},
        {"transparency, hardly", [](auto& a) { a.SetTransparency(5e-7f); }, true},
        {"transparency", [](auto& a) { a.SetTransparency(2e-6f); }, false},
        {"texture's intensity, hardly", [](auto& a) { a.GetTexture().SetIntensity(5e-6f); }, true},
        {"texture's rotation", [](auto& a) { a.GetTexture().SetPlacement({.rotation = 5e-6f}); }, false},
        {"texture's library", [](auto& a) { a.GetTexture().SetName(u"wood.dll"); }, true},
        {"texture's picture", [](auto& a) { a.SetTextureBitmapFileName({u"wood.bmp", false}); }, false},
        {"reflectivity", [](auto& a) { a.SetReflectivity(0.1f); }, false},
        {"mirrored picture", [](auto& a) { a.SetReflectivityBitmapFileName({u"hall.bmp", false}); }, false},
        {"light", [](auto& a) { a.SetTwoSidedLighting(true); }, false},
        {"points", [](auto& a) { a.SetPointSize(2); }, false},
        {"lines", [](auto& a) { a.SetLineWidth(2); }, false},
        {"dashes", [](auto& a) { a.SetLineStipple(1, 0xF0F0); }, false},
        {"axes", [](auto& a) { a.SetShowAxisTriad(true); }, false},
        {"letters", [](auto& a) { a.SetAxisLetters(u"UVW"); }, false},
    };
    for (const Case& each : cases)
    {
        vxAppearance changed;
        each.change(changed);
        EXPECT_EQ(changed == vxAppearance(), each.looksAlike) << each.name;
        changed.SetDefaults();
        EXPECT_EQ(changed, vxAppearance()) << each.name;
    }
}

TEST(vxAppearanceTest, RefusesWhatIsNoFraction)
{
    vxAppearance appearance;
    // The upper end is still allowed, and it differs from the default, so a refused value that
    // slipped in would show below.
    appearance.SetTransparency(1);
    // NaN compares false with everything, so a mere test for "less than 0 or greater than 1" would
    // let it pass.
    for (const float value : {-0.1f, 1.0001f, std::numeric_limits<float>::quiet_NaN()})
    {
        EXPECT_THROW(appearance.SetTransparency(value), misc::vxRangeException<float>);
        EXPECT_THROW(appearance.SetReflectivity(value), misc::vxRangeException<float>);
    }
    EXPECT_EQ(appearance.GetTransparency(), 1);
    EXPECT_EQ(appearance.GetReflection().GetIntensity(), 0);
}

} // namespace
