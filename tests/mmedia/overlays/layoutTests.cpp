/*
 * Checks the calculations behind the overlays with plain numbers, without a view or a frame
 * buffer: where images, sheets and the coordinate cross go, how far grid lines are apart, and how
 * lengths and titles are written. Several tests run a table of cases through one function.
 * FitColumns() changes the widths passed to it, and ScreenAnchors keeps its reservations until the
 * next Reset(), so the order of calls matters there. Vertical coordinates grow upwards.
 */
#include <mmedia/overlays/crossplacement.h>
#include <mmedia/overlays/gridspacing.h>
#include <mmedia/overlays/imageplacement.h>
#include <mmedia/overlays/lengthtext.h>
#include <mmedia/overlays/sheetlayout.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <limits>

namespace
{

using namespace mmedia;
using enum vxScreenPosition::position;
using Position = vxScreenPosition::position;

TEST(ImagePlacement, FollowsThePosition)
{
    struct Case
    {
        Position position;
        platform::PixelSize image;
        std::optional<ImagePlacement> place; ///< left, bottom, right, top
    };
    // The view is 400 by 400. Fit scales by the smaller ratio, so 100 by 50 grows 4 times to 400
    // by 200 and is centred from 100 to 300; Fill takes the larger ratio, 8, and lets 200 pixels
    // overhang at either side. Tile covers the view and counts the repetitions, 4 across and 2 up
    // for 100 by 200. A position without a rule or an image without width has no place.
    const Case cases[] = {
        {BottomLeft, {100, 50}, ImagePlacement{0, 0, 100, 50}},
        {BottomRight, {100, 50}, ImagePlacement{300, 0, 400, 50}},
        {BottomCenter, {100, 50}, ImagePlacement{150, 0, 250, 50}},
        {TopLeft, {100, 50}, ImagePlacement{0, 350, 100, 400}},
        {TopRight, {100, 50}, ImagePlacement{300, 350, 400, 400}},
        {TopCenter, {500, 50}, ImagePlacement{-50, 350, 450, 400}}, // wider than the view
        {Center, {100, 50}, ImagePlacement{150, 175, 250, 225}},
        {Fit, {100, 50}, ImagePlacement{0, 100, 400, 300}},
        {Fit, {50, 100}, ImagePlacement{100, 0, 300, 400}},
        {Fill, {100, 50}, ImagePlacement{-200, 0, 600, 400}},
        {Fill, {50, 100}, ImagePlacement{0, -200, 400, 600}},
        {Stretch, {100, 50}, ImagePlacement{0, 0, 400, 400}},
        {Tile, {100, 200}, ImagePlacement{0, 0, 400, 400, 4, 2}},
        {static_cast<Position>(11), {100, 50}, {}},
        {Tile, {0, 50}, {}},
    };
    for (const auto& [position, image, place] : cases)
        EXPECT_EQ(PlaceImage(position, image, {400, 400}), place) << position;
    EXPECT_EQ(PlaceImage(Fit, {100, 50}, {400, 0}), std::nullopt);
}

TEST(GridSpacing, LetsFiveSpacingsMakeALengthOfOneDigit)
{
    struct Case
    {
        const char* name;
        double quarter;
        std::uint16_t decimals;
        double fiveSpacings; ///< in the scene
        std::uint16_t shownDecimals;
    };
    // One significant digit is kept: 0.73 becomes 0.7, and 1.5, between 1 and 2, becomes 2. The
    // decimals are at least those asked for and grow so that one more digit follows the leading
    // one: 0.04 needs two decimals and is shown with three.
    const Case cases[] = {
        {"the nearest", 0.73, 2, 0.7, 2},
        {"of two, the greater", 1.5, 1, 2, 1},
        {"few units get another decimal", 0.9, 1, 0.9, 2},
        {"less than a unit of the last decimal", 0.04, 1, 0.04, 3},
        {"far less", 3.2e-9, 1, 3e-9, 10},
        {"a hall", 123456, 1, 100000, 1},
    };
    constexpr double pixelLength = 0.01;
    constexpr double roundingOfDoubles = 1e-9;
    for (const auto& [name, quarter, decimals, fiveSpacings, shownDecimals] : cases)
    {
        const GridSpacing spacing = ChooseGridSpacing(quarter, pixelLength, decimals);
        // Compares a ratio with 1, as the lengths run from 3e-9 to 100000 and no absolute
        // tolerance would suit both. For 0.7 the spacing is 14 pixels: 14 * 5 * 0.01 / 0.7 is 1.
        EXPECT_NEAR(spacing.pixels * 5 * pixelLength / fiveSpacings, 1, roundingOfDoubles) << name;
        EXPECT_EQ(spacing.decimals, shownDecimals) << name;
    }
    constexpr double infinity = std::numeric_limits<double>::infinity();
    // Zero, infinite or negative input gives a default GridSpacing.
    for (const auto& [quarter, pixel] : {std::pair(0.0, 0.1), {1.0, 0.0}, {infinity, 1.0}, {-1.0, 1.0}})
        EXPECT_EQ(ChooseGridSpacing(quarter, pixel, 1), GridSpacing()) << quarter << " " << pixel;
}

TEST(GridSpacing, LeavesOutLengthsThatWouldTouch)
{
    EXPECT_EQ(ChooseLabelStep(40, 30, 1), 1);
    // Three times 18 would already exceed 40, but the steps go from 1 to 5 and double from there.
    // With 18 and 100, step 5 reaches just 90, so 10 is chosen; with 1 and 60 the doubling goes
    // past 40 to 80.
    EXPECT_EQ(ChooseLabelStep(18, 40, 1), 5);
    EXPECT_EQ(ChooseLabelStep(18, 100, 5), 10);
    EXPECT_EQ(ChooseLabelStep(1, 60, 5), 80);
}

TEST(LengthText, HasMoreDecimalsForShortLengths)
{
    struct Case
    {
        float length;
        std::int32_t units;
        const char16_t* text;
    };
    constexpr std::int32_t metric = SceneSettings::Metric;
    constexpr std::int32_t inch = SceneSettings::Inch;
    // Inches follow limits of their own: 0.005 has four decimals in mm and five in inches. Only
    // the metric system changes its unit here, so 25000 becomes 25.0 m but remains 25000.0 in.
    const Case cases[] = {
        {0.005f, metric, u"0.0050 mm"},
        {0.1f, metric, u"0.100 mm"},
        {1, metric, u"1.00 mm"},
        {10000, metric, u"10000.0 mm"},
        {25000, metric, u"25.0 m"},
        {0.005f, inch, u"0.00500 in"},
        {10, inch, u"10.00 in"},
        {12.5f, inch, u"12.5 in"},
        {25000, inch, u"25000.0 in"},
    };
    for (const auto& [length, units, text] : cases)
    {
        // The unit has to be chosen first, as it depends on the length and GetLengthText() writes
        // the length in that unit.
        const LengthUnit unit = ChooseLengthUnit(length, units);
        EXPECT_EQ(GetLengthText(length, unit) + u" " + unit.name, text);
    }
}

TEST(CrossPlacement, LeavesRoomForRulerAndGrid)
{
    struct Case
    {
        const char* name;
        Position cross;
        std::optional<Position> ruler; ///< hidden when there is none
        bool isGridShown;
        double x; ///< before the cross is made smaller for the view
        double y;
        std::uint32_t reservedHeight;
    };
    constexpr std::int32_t width = 1280;
    constexpr std::int32_t height = 800;
    // The ruler moves the cross only when both share a corner: elsewhere it leaves (100, 80), in
    // the same corner it gives (133, 135). With the grid shown too, the cross moves on to (180,
    // 160), while the reserved height remains 170.
    const Case cases[] = {
        {"alone", BottomLeft, {}, false, 100, 80, 130},
        {"ruler elsewhere", BottomLeft, TopLeft, false, 100, 80, 130},
        {"beside the ruler", BottomLeft, BottomLeft, false, 133, 135, 170},
        {"beside the ruler, above sheets", TopRight, TopRight, false, width - 53, height - 60, 250},
        {"beside the grid's disc", BottomLeft, BottomLeft, true, 180, 160, 170},
        {"in a corner of the grid", TopRight, BottomLeft, true, width - 60, height - 45, 250},
        {"in the middle", TopCenter, {}, false, width / 2 + 42, height - 40, 160},
    };
    for (const auto& [name, cross, ruler, isGridShown, x, y, reservedHeight] : cases)
    {
        SceneSettings settings;
        settings.SetCoordinateSystemPosition(cross);
        settings.ShowRuler(ruler.has_value());
        // A hidden ruler still gets the position BottomLeft, the corner of the cross in the first
        // case, which thereby shows that a hidden ruler takes no room.
        settings.SetRulerPosition(ruler.value_or(BottomLeft));
        settings.ShowGrid(isGridShown);
        const CrossPlacement place = PlaceCross(settings, width, height, 96);
        // The cross is drawn towards the origin by a factor that depends on the view: 100 becomes
        // 100 * 1280 / 1360, about 94.1, and 80 becomes 80 * 800 / 880, about 72.7.
        EXPECT_DOUBLE_EQ(place.x, x * width / (width + 80)) << name;
        EXPECT_DOUBLE_EQ(place.y, y * height / (height + 80)) << name;
        EXPECT_EQ(place.reservedHeight, reservedHeight) << name;
    }
}

TEST(CrossPlacement, RefusesAnUnknownPosition)
{
    SceneSettings settings;
    // Center is valid for an image but not for the cross, which answers with an exception instead
    // of choosing a default corner.
    settings.SetCoordinateSystemPosition(Center);
    EXPECT_THAT([&] { (void)PlaceCross(settings, 100, 100, 96); },
                tests::Raises(0, u"Unknown cross position setting!"));
}

// Rows may differ in length; the column count is that of the longest.
SheetTable MakeSheet(std::initializer_list<std::initializer_list<const char16_t*>> rows, Position position = TopLeft)
{
    SheetTable sheet;
    sheet.position = position;
    for (const auto& texts : rows)
    {
        SheetTable::Row& row = sheet.rows.emplace_back();
        for (const char16_t* text : texts)
            row.push_back({text, {}, {}});
        sheet.columnCount = std::max(sheet.columnCount, row.size());
    }
    return sheet;
}

TEST(SheetLayout, FitsColumnsToTheirLongestText)
{
    // Columns are only widened: each needs its longest text plus one character, so Move and 12.5
    // both give 5. The empty third column would need 1 and keeps its 7, and the fourth, which has
    // no entry yet, is appended with 2.
    std::vector<std::int32_t> widths{1, 1, 7};
    const SheetTable sheet = MakeSheet({{u"Move", u"X", u"", u"Y"}, {u"1", u"12.5"}});
    FitColumns(sheet, widths);
    EXPECT_EQ(widths, (std::vector<std::int32_t>{5, 5, 7, 2}));
    EXPECT_EQ(GetRowText(sheet.rows[0], widths), u"Move X           Y ");
    // A short row is padded for its own cells only: 10 characters, not the 19 of the full row.
    EXPECT_EQ(GetRowText(sheet.rows[1], widths), u"1    12.5 ");
}

TEST(SheetLayout, StacksSheetsInwards)
{
    struct Case
    {
        Position position;
        SheetRectangle place; ///< left, top, right, bottom
    };
    const Case cases[] = {
        {BottomLeft, {100, 230, 180, 200}},
        {BottomRight, {20, 230, 100, 200}},
        {BottomCenter, {80, 230, 160, 200}},
        {TopLeft, {100, 200, 180, 170}},
        {TopRight, {20, 200, 100, 170}},
        {TopCenter, {80, 200, 160, 170}},
    };
    // One column of 10 characters at 8 pixels is 80 wide, and two rows of 15 are 30 high. From the
    // anchor (100, 200) a bottom sheet grows up to 230 and a top one down to 170; right-hand
    // sheets end at 100.
    for (const auto& [position, place] : cases)
        EXPECT_EQ(PlaceSheet(MakeSheet({{u"a"}, {u"b"}}, position), std::vector{10}, {8, 15}, {100, 200}, 0), place)
            << position;
}

TEST(SheetLayout, SplitsTitlesWithoutLosingAWord)
{
    using Lines = std::vector<misc::vxstring>;
    // Words are shared out evenly and the extra ones go to the first lines: four words on three
    // lines give 2, 1 and 1. The result has as many lines as asked for, even if one is empty, and
    // outer spaces are dropped.
    EXPECT_EQ(SplitTitle(u"a b c d e", 1), (Lines{u"a b c d e"}));
    EXPECT_EQ(SplitTitle(u"a b c d e", 2), (Lines{u"a b c", u"d e"}));
    EXPECT_EQ(SplitTitle(u"a b c d e", 3), (Lines{u"a b", u"c d", u"e"}));
    EXPECT_EQ(SplitTitle(u"a b c d", 3), (Lines{u"a b", u"c", u"d"}));
    EXPECT_EQ(SplitTitle(u" word ", 2), (Lines{u"word", u""}));
}

TEST(ScreenAnchors, StackOverlaysInwards)
{
    ScreenAnchors anchors;
    anchors.Reset({801, 600}, ArenaFonts(96));
    // The anchor starts 15 pixels below the upper edge, and half of 801 is cut to 400.
    EXPECT_EQ(anchors.Get(TopCenter), (ScreenAnchors::Anchor{400, 585}));
    anchors.ReserveAnchorSpace(BottomLeft, 20, 5);
    anchors.ReserveAnchorSpace(BottomLeft, 30, 5);
    anchors.ReserveAnchorSpace(TopRight, 20, 5);
    // Reservations in one corner add up: 15 + (20 + 5) + (30 + 5) is 75. At the top, space is
    // taken downwards: 585 - 25 is 560.
    EXPECT_EQ(anchors.Get(BottomLeft), (ScreenAnchors::Anchor{15, 75}));
    EXPECT_EQ(anchors.Get(TopRight), (ScreenAnchors::Anchor{786, 560}));
    anchors.Reset({801, 600}, ArenaFonts(192));
    // Reset() drops the reservations, and the margin of 15 doubles together with the argument of
    // ArenaFonts.
    EXPECT_EQ(anchors.Get(BottomLeft), (ScreenAnchors::Anchor{30, 30}));
}

} // namespace
