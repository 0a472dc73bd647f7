/*
 * Checks how colour schemes store, look up, sort and replace their values, how tables and lists
 * hold several schemes, and how schemes are read from text or spread over more entries. Test data
 * goes through MakeScheme, which sets the mode before it adds the values, so what is stored
 * already has the form of that mode. GetValues reads the values back in stored order, which makes
 * the order part of what is compared. Several tests walk a table of cases with the expected result
 * beside the input.
 */
#include <rovan/toolpath/settings/ColorSchemes.h>
#include <rovan/toolpath/settings/vxColorSchemeUtils.h>
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <misc/core/vxRangeException.h>

#include <tests/support/Exceptions.h>

namespace
{

using Scheme = tpgraphic::vxToolpathColorScheme;
using testing::ElementsAre;
using testing::Pair;

constexpr misc::vxColor Red{1, 0, 0};
constexpr misc::vxColor Green{0, 1, 0};
constexpr misc::vxColor Blue{0, 0, 1};

// Colours are either left out, which gives the entries the default colour, or there has to be one
// for each value, since a shorter list would be read past its end. The result of AddRGB is
// dropped, so a repeated value goes missing or gets another number without notice.
Scheme MakeScheme(Scheme::ToolpathDrawModes mode, const std::vector<misc::vxstring>& values = {},
                  const std::vector<misc::vxColor>& colors = {})
{
    Scheme scheme;
    scheme.SetDrawMode(mode);
    for (std::size_t index = 0; index < values.size(); ++index)
    {
        // A copy, because AddRGB rewrites the string it gets: a tool number 7 that is taken comes
        // back as 8.
        misc::vxstring value = values[index];
        const misc::vxColor color = colors.empty() ? misc::vxColor() : colors[index];
        scheme.AddRGB(value, color.GetRed(), color.GetGreen(), color.GetBlue());
    }
    return scheme;
}

std::vector<misc::vxstring> GetValues(const Scheme& scheme)
{
    std::vector<misc::vxstring> values;
    for (const auto& [value, color] : scheme.GetColorList())
        values.push_back(value);
    return values;
}

TEST(vxToolpathColorScheme, AddsValuesInTheFormOfItsMode)
{
    // A taken tool number moves up to the next free one. With 2147483647 and 1 present, another 1
    // becomes 2, so the new number is not the largest plus one, which would overflow an int.
    // Angles are read from the start of the text and written with six decimals, so " 5 degrees"
    // repeats "5.0". Feed values are plain text in which case matters.
    const struct
    {
        Scheme::ToolpathDrawModes mode;
        std::vector<misc::vxstring> before;
        misc::vxstring value;
        bool added;
        misc::vxstring after;
    } cases[] = {
        {Scheme::Toolnumber, {u"3", u"7"}, u"7", true, u"8"},
        {Scheme::Toolnumber, {u"3", u"7"}, u"0005", true, u"5"},
        {Scheme::Toolnumber, {}, u"abc", true, u"1"},
        {Scheme::Toolnumber, {u"2147483647", u"1"}, u"1", true, u"2"},
        {Scheme::None, {u"7"}, u"07", false, u"7"},
        {Scheme::FirstRotaryAxis, {}, u"5", true, u"5.000000"},
        {Scheme::FirstRotaryAxis, {u"5.0"}, u" 5 degrees", false, u"5.000000"},
        {Scheme::Feed, {u"rapid"}, u"rapid", false, u"rapid"},
        {Scheme::Feed, {u"rapid"}, u"Rapid", true, u"Rapid"},
    };
    for (const auto& [mode, before, value, added, after] : cases)
    {
        SCOPED_TRACE(value.ToAscii());
        Scheme scheme = MakeScheme(mode, before);
        misc::vxstring given = value;
        EXPECT_EQ(scheme.AddRGB(given, 0, 0, 0), added);
        // Holds after a refusal too: "07" comes back as "7" although nothing was added.
        EXPECT_EQ(given, after);
        EXPECT_EQ(scheme.Size(), before.size() + (added ? 1 : 0));
    }
}

TEST(vxToolpathColorScheme, FindsChangesAndRemovesValuesHoweverTheyAreWritten)
{
    Scheme scheme = MakeScheme(Scheme::SegmentLength, {u"1", u"2"}, {Red, Green});
    float red = 0;
    float green = 0;
    float blue = 0;
    // The text is brought into the form of the mode before the search, so "02.0" finds the entry
    // made from "2".
    EXPECT_TRUE(scheme.GetRGB(u"02.0", red, green, blue));
    EXPECT_EQ(misc::vxColor(red, green, blue), Green);
    EXPECT_FALSE(scheme.GetRGB(u"3", red, green, blue));

    EXPECT_TRUE(scheme.EditRGB(u"2", 0, 0, 1));
    EXPECT_THROW(scheme.EditRGB(u"1", 0, 1.5F, 0), misc::vxRangeException<float>);

    misc::vxstring renamed = u"9";
    EXPECT_TRUE(scheme.SetRGBProperty(u"2", renamed));
    EXPECT_EQ(renamed, u"9.000000");
    misc::vxstring removed = u"1";
    EXPECT_TRUE(scheme.RemoveRGB(removed));
    EXPECT_FALSE(scheme.RemoveRGB(removed));
    // Entry 2 turned from green to blue, then was renamed to 9 and kept its colour; entry 1 was
    // removed.
    EXPECT_THAT(scheme.GetColorList(), ElementsAre(Pair(u"9.000000", Blue)));
}

TEST(vxToolpathColorScheme, SortsByWhatTheModeCounts)
{
    using Strings = std::vector<misc::vxstring>;
    // Tool numbers and angles are ordered as numbers, so 9 comes before 10 and -20 below 0. Feed
    // is ordered as text with capitals first. Height stays in the order in which it was filled. A
    // single entry needs no comparison, so even a mode without an order passes.
    const struct
    {
        Scheme::ToolpathDrawModes mode;
        Strings before;
        bool ascending;
        Strings after;
    } cases[] = {
        {Scheme::Toolnumber, {u"10", u"9", u"100"}, true, {u"9", u"10", u"100"}},
        {Scheme::FirstRotaryAxis, {u"0", u"-20", u"3"}, false, {u"3.000000", u"0.000000", u"-20.000000"}},
        {Scheme::Feed, {u"b", u"a", u"B"}, true, {u"B", u"a", u"b"}},
        {Scheme::Height, {u"2", u"1"}, true, {u"2", u"1"}},
        {Scheme::RemovedMaterial, {u"1"}, true, {u"1"}},
    };
    for (const auto& [mode, before, ascending, after] : cases)
    {
        Scheme scheme = MakeScheme(mode, before);
        scheme.Sort(ascending, false);
        EXPECT_EQ(GetValues(scheme), after);
    }
    // With two entries the comparer is called, and it raises for a mode that it doesn't know.
    Scheme unordered = MakeScheme(Scheme::RemovedMaterial, {u"1", u"2"});
    EXPECT_THAT([&] { unordered.Sort(true, false); }, tests::Raises(0, u"Wrong toolpath mode passed to comparer!"));

    // With true as second argument only the values move and the colours stay in their places: 1
    // red, 3 green, 2 blue becomes 3 red, 2 green, 1 blue.
    Scheme scheme = MakeScheme(Scheme::Toolnumber, {u"1", u"3", u"2"}, {Red, Green, Blue});
    scheme.Sort(false, true);
    EXPECT_THAT(scheme.GetColorList(), ElementsAre(Pair(u"3", Red), Pair(u"2", Green), Pair(u"1", Blue)));

    // AddRGB takes the 1.5 without complaint, and it is the sort that throws. The scheme must then
    // be as it was, with neither values nor colours moved.
    scheme = MakeScheme(Scheme::Toolnumber, {u"2", u"1"}, {Red, misc::vxColor(0, 1.5F, 0)});
    const Scheme before = scheme;
    EXPECT_THROW(scheme.Sort(true, true), misc::vxRangeException<float>);
    EXPECT_EQ(scheme, before);
}

TEST(ColorSchemes, HoldOneForEachMode)
{
    tpgraphic::vxToolpathColorSchemeTable table;
    EXPECT_TRUE(table.AddColorScheme(MakeScheme(Scheme::Feed, {u"a"})));
    EXPECT_FALSE(table.AddColorScheme(MakeScheme(Scheme::Feed, {u"b"})));
    // Setting replaces a scheme whose mode is present and refuses one whose mode is not; adding
    // does the reverse.
    EXPECT_FALSE(table.SetToolpathColorScheme(MakeScheme(Scheme::Height)));
    EXPECT_TRUE(table.SetToolpathColorScheme(MakeScheme(Scheme::Feed, {u"c"})));
    EXPECT_EQ(GetValues(table.GetToolpathColorScheme(Scheme::Feed)), std::vector<misc::vxstring>{u"c"});

    table = tpgraphic::vxToolpathColorSchemeTable();
    EXPECT_EQ(table.Size(), 1) << "an empty table was assigned";
    // Goes by the mode alone: the scheme passed has no values, while the one held has "c".
    EXPECT_TRUE(table.RemoveColorScheme(MakeScheme(Scheme::Feed)));
    EXPECT_THAT([&] { (void)table.GetToolpathColorScheme(Scheme::Feed); }, tests::Raises(0, u"Mode not found!"));
}

TEST(ColorSchemes, ListsShareTheirSchemes)
{
    const auto scheme = misc::MakeAutoPointer<Scheme>(MakeScheme(Scheme::Feed));
    tpgraphic::vxToolpathColorSchemeList list;
    list.AddColorScheme(scheme);
    // Copies the pointers and not the schemes, so an edit through one list shows in the other.
    const tpgraphic::vxToolpathColorSchemeList copy = list;
    scheme->EditRGB(u"", 0, 0, 0);
    EXPECT_EQ(copy, list);
    EXPECT_EQ(copy.GetToolpathColorScheme(Scheme::Feed), scheme);

    tpgraphic::vxToolpathColorSchemeList equal;
    // Same content at another address, which is enough to make the lists unequal.
    equal.AddColorScheme(misc::MakeAutoPointer<Scheme>(*scheme));
    EXPECT_NE(equal, list);
    EXPECT_THAT([&] { equal.AddColorScheme(nullptr); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
}

TEST(vxColorSchemeUtils, ReadsASchemeFromText)
{
    // Text is read in groups of a value and three colour parts. Blanks and tabs around a part are
    // dropped, quotes protect a comma, and empty parts are skipped. Tool numbers end up sorted,
    // and a second 9 after 9 and 10 becomes 11. An incomplete last group fails the whole text, but
    // empty text is a valid scheme without values.
    const struct
    {
        Scheme::ToolpathDrawModes mode;
        misc::vxstring text;
        bool result;
        std::vector<misc::vxstring> values;
    } cases[] = {
        {Scheme::Toolnumber, u"2,0.5,0.5,0.5,1, 0,1,0", true, {u"1", u"2"}},
        {Scheme::Toolnumber, u"9,0,0,0,10,0,0,0,9,0,0,0", true, {u"9", u"10", u"11"}},
        {Scheme::FirstRotaryAxis, u"-360.000,\t0.220, 0.820, 0.220", true, {u"-360.000000"}},
        {Scheme::Height, u"\"a,b\" ,0,0,0,,A,0,0,0,", true, {u"a,b", u"A"}},
        {Scheme::Feed, u"1,0,0,0,2", false, {}},
        {Scheme::Feed, u"", true, {}},
    };
    for (const auto& [mode, text, result, values] : cases)
    {
        SCOPED_TRACE(text.ToAscii());
        // Starts with an entry that must be gone afterwards, also when reading fails.
        Scheme scheme = MakeScheme(mode, {u"4"});
        EXPECT_EQ(tpgraphic::vxColorSchemeUtils::ConvertFromBuffer(text, scheme), result);
        EXPECT_EQ(GetValues(scheme), values);
    }
}

TEST(vxColorSchemeUtils, SpreadsColorsOverMorePlaces)
{
    // Reds that count the colours: halfway to the next one, again and again.
    const auto spread = [](std::size_t count, std::uint64_t places)
    {
        std::vector<misc::vxColor> input;
        for (std::size_t index = 0; index < count; ++index)
            input.emplace_back(static_cast<float>(index), 0.F, 0.F);
        std::vector<misc::vxColor> result;
        const bool isDone = tpgraphic::vxColorSchemeUtils::Distribute(input, result, places);
        EXPECT_EQ(isDone, !result.empty());
        std::vector<float> reds;
        for (const misc::vxColor& color : result)
            reds.push_back(color.GetRed());
        return reds;
    };
    EXPECT_THAT(spread(2, 3), ElementsAre(0, 0.5F, 1));
    EXPECT_THAT(spread(3, 5), ElementsAre(0, 0.5F, 1, 1.5F, 2));
    // Three places lie between two colours, and each takes half of what remains to the next
    // colour: 0.5, 0.75, 0.875.
    EXPECT_THAT(spread(2, 5), ElementsAre(0, 0.5F, 0.75F, 0.875F, 1));
    EXPECT_THAT(spread(3, 3), ElementsAre(0, 1, 2));
    // Fewer places than colours, or a single colour with no neighbour to move towards, are refused
    // with an empty result.
    EXPECT_THAT(spread(3, 2), ElementsAre());
    EXPECT_THAT(spread(1, 3), ElementsAre());

    // With many places in one gap the halving runs out of float digits and neighbours become
    // equal, which is_sorted allows. The size is asserted first, so that back() is not called on
    // an empty vector.
    for (std::size_t count = 2; count < 30; ++count)
        for (std::uint64_t places = count; places < 300; ++places)
        {
            const std::vector<float> reds = spread(count, places);
            ASSERT_EQ(reds.size(), places);
            ASSERT_EQ(reds.back(), static_cast<float>(count - 1)) << count << " colours over " << places;
            ASSERT_TRUE(std::ranges::is_sorted(reds));
        }

    Scheme result;
    const Scheme input = MakeScheme(Scheme::Toolnumber, {u"5", u"6"}, {Red, Green});
    // The values 5 and 6 are not kept: the four entries are numbered anew, from 4 down to 1.
    EXPECT_TRUE(tpgraphic::vxColorSchemeUtils::Distribute(input, result, 4));
    EXPECT_EQ(GetValues(result), (std::vector<misc::vxstring>{u"4", u"3", u"2", u"1"}));
}

} // namespace
