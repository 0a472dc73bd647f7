/*
 * Checks how colour schemes are fitted to the numbers of tools and operations. MakeScheme gives
 * its values rising greens, so the text from Write tells which colour went to which value. The
 * tests set such a scheme, have it fitted and read it back from the settings; colours that are
 * lacking come from the built-in scheme.
 */
#include <rovan/toolpath/numbercolours.h>

#include <gtest/gtest.h>

namespace
{

using tpgraphic::vxToolpathGraphicIniParams;
using Scheme = tpgraphic::vxToolpathColorScheme;

/// Its values and their greens.
std::string Write(const Scheme& scheme)
{
    // Greens become rounded hundredths, so 0.1F is written as 10 in spite of float errors.
    std::string text;
    for (const auto& [value, color] : scheme.GetColorList())
        text += value.ToAscii() + ":" + std::to_string(static_cast<int>(color.GetGreen() * 100 + 0.5F)) + " ";
    return text;
}

Scheme MakeScheme(Scheme::ToolpathDrawModes mode, std::initializer_list<const char16_t*> values)
{
    Scheme scheme;
    scheme.SetDrawMode(mode);
    float green = 0;
    for (misc::vxstring value : values)
        scheme.AddRGB(value, 0, green += 0.1F, 0);
    return scheme;
}

const Scheme& GetScheme(const vxToolpathGraphicIniParams& settings, Scheme::ToolpathDrawModes mode)
{
    return settings.GetColorSchemeTable().GetToolpathColorScheme(mode);
}

TEST(numbercolours, NumbersTakeTheColoursInTheirOrder)
{
    constexpr auto Mode = Scheme::Toolnumber;
    vxToolpathGraphicIniParams settings;
    const Scheme builtIn = settings.GetBaseColorScheme(Mode);
    tpgraphic::SetScheme(settings, MakeScheme(Mode, {u"1", u"2", u"3", u"4"}));
    // The numbers are sorted: 3 gets the first colour and 7 the second. The other two colours are
    // dropped.
    tpgraphic::SetNumbers(settings, Mode, {7, 3});
    EXPECT_EQ(Write(GetScheme(settings, Mode)), "3:10 7:20 ");

    tpgraphic::SetNumbers(settings, Mode, {1, 5, 9});
    const Scheme& fitted = GetScheme(settings, Mode);
    ASSERT_EQ(fitted.Size(), 3U);
    EXPECT_EQ(fitted.GetColorList()[2].first, u"9");
    EXPECT_EQ(fitted.GetColorList()[2].second, builtIn.GetColorList()[2].second) << "there is no third colour left";
}

TEST(numbercolours, EachOperationNumberHasItsColour)
{
    constexpr auto Mode = Scheme::Operationnumber;
    // 10 occurs twice and counts once. The three values are named 1 to 3 by their order, not 10 to
    // 30.
    constexpr std::uint32_t Numbers[] = {10, 20, 10, 30};
    vxToolpathGraphicIniParams settings;
    tpgraphic::SetScheme(settings, MakeScheme(Mode, {u"1", u"2", u"3", u"4", u"5"}));
    tpgraphic::FitToOperations(settings, Numbers);
    EXPECT_EQ(Write(GetScheme(settings, Mode)), "1:10 2:20 3:30 ");

    const Scheme builtIn = settings.GetBaseColorScheme(Mode);
    tpgraphic::SetScheme(settings, MakeScheme(Mode, {u"1", u"2"}));
    tpgraphic::FitToOperations(settings, Numbers);
    const Scheme& fitted = GetScheme(settings, Mode);
    ASSERT_EQ(fitted.Size(), 3U) << "two colours aren't enough";
    // All three colours are the built-in ones, not just the third.
    for (std::size_t index = 0; index < 3; ++index)
        EXPECT_EQ(fitted.GetColorList()[index].second, builtIn.GetColorList()[index].second) << index;
}

} // namespace
