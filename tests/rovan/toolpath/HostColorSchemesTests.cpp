/*
 * Checks how a host's colour schemes are handed out, replaced and fitted to the operations of a
 * programme. MakeScheme builds a scheme with rising greens, and Write turns one into short text,
 * so that expected colours can be read in the test.
 */
#include <rovan/toolpath/HostColorSchemes.h>

#include <gtest/gtest.h>

namespace
{

using tpgraphic::HostColorSchemes;
using Scheme = tpgraphic::vxToolpathColorScheme;

/// Its values and their greens.
std::string Write(const Scheme& scheme)
{
    std::string text;
    // Adding 0.5 before the cast rounds to whole hundredths, so a green summed up from 0.1F steps
    // still gives 10, 20 and 30.
    for (const auto& [value, color] : scheme.GetColorList())
        text += value.ToAscii() + ":" + std::to_string(static_cast<int>(color.GetGreen() * 100 + 0.5F)) + " ";
    return text;
}

Scheme MakeScheme(std::initializer_list<const char16_t*> values)
{
    Scheme scheme;
    scheme.SetDrawMode(Scheme::Operationnumber);
    float green = 0;
    for (misc::vxstring value : values)
        scheme.AddRGB(value, 0, green += 0.1F, 0);
    return scheme;
}

TEST(HostColorSchemes, HostsGetCopies)
{
    HostColorSchemes schemes{misc::vxstring()};
    EXPECT_FALSE(schemes.Get(Scheme::None));
    EXPECT_FALSE(schemes.Get(static_cast<Scheme::ToolpathDrawModes>(22)));
    const auto copy = schemes.Get(Scheme::Feed);
    const Scheme before = *copy;
    copy->Clear();
    EXPECT_EQ(*schemes.Get(Scheme::Feed), before);
    // Set is told no mode; the scheme itself carries it, which is why MakeScheme sets one.
    schemes.Set(*copy);
    EXPECT_TRUE(schemes.Get(Scheme::Feed)->Empty());
}

TEST(HostColorSchemes, EachOperationNumberHasItsColour)
{
    constexpr std::uint32_t Numbers[] = {10, 20, 10, 30};
    HostColorSchemes schemes{misc::vxstring()};
    schemes.Set(MakeScheme({u"1", u"2", u"3", u"4", u"5"}));
    schemes.FitToOperations(Numbers);
    // The four operations have three different numbers, so the fourth and fifth colours are
    // dropped.
    EXPECT_EQ(Write(*schemes.Get(Scheme::Operationnumber)), "1:10 2:20 3:30 ");

    const Scheme builtIn = tpgraphic::vxToolpathGraphicIniParams().GetBaseColorScheme(Scheme::Operationnumber);
    schemes.Set(MakeScheme({u"1", u"2"}));
    schemes.FitToOperations(Numbers);
    const auto fitted = schemes.Get(Scheme::Operationnumber);
    ASSERT_EQ(fitted->Size(), 3U) << "two colours aren't enough";
    for (std::size_t index = 0; index < 3; ++index)
        EXPECT_EQ(fitted->GetColorList()[index].second, builtIn.GetColorList()[index].second) << index;
}

} // namespace
