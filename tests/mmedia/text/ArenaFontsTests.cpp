/*
 * Checks the size of measured texts, the growth of the fonts with the screen's resolution and the
 * pixels that drawn letters cover. Measuring needs no view, while the drawing tests read their
 * picture back from a small one. Pictures to be compared start with a new frame, as letters would
 * otherwise lie upon earlier ones.
 */
#include <mmedia/text/ArenaFonts.h>
#include <mmedia/text/OutlineFont.h>

#include <tests/mmedia/overlays/OverlayView.h>

#include <gtest/gtest.h>

namespace
{

using namespace mmedia;
using tests::OverlayView;
using Font = ArenaFonts::Font;

constexpr misc::vxColor Black;

TEST(ArenaFonts, MeasuresLines)
{
    const ArenaFonts fonts;
    struct Case
    {
        const char16_t* text;
        const char16_t* longest;
        std::int32_t lineCount;
    };
    // Semicolons part the lines, and the widest line gives the width. Empty lines in front don't
    // count, so ";;Z" is one line high, and an empty text has no height at all.
    const Case cases[] = {{u"", u"", 0}, {u"Bed", u"Bed", 1}, {u"Bed;Spindle;Z", u"Spindle", 3}, {u";;Z", u"Z", 1}};
    // Arial48 takes its width from its own letters but its line height from Fixed12.
    for (const auto& [text, longest, lineCount] : cases)
        for (const auto& [font, lineFont] : {std::pair(Font::FixedScaled, Font::FixedScaled),
                                             {Font::Fixed12, Font::Fixed12},
                                             {Font::Arial48, Font::Fixed12}})
            EXPECT_EQ(fonts.Measure(text, font),
                      (ArenaFonts::TextSize{
                          fonts.GetLineWidth(longest, font), lineCount * fonts.GetLineHeight(lineFont), lineCount}));
}

TEST(ArenaFonts, GrowWithTheScreen)
{
    ArenaFonts fonts;
    const std::int32_t labels = fonts.GetDigitCell(Font::FixedScaled).height;
    const std::int32_t titles = fonts.GetDigitCell(Font::CalibriBold20).height;
    // At 120 the labels grow already while the titles keep their size. At 192, twice the usual 96,
    // both have doubled, give or take a rounded pixel.
    fonts.SetPixelsPerInch(120);
    EXPECT_GT(fonts.GetDigitCell(Font::FixedScaled).height, labels);
    EXPECT_EQ(fonts.GetDigitCell(Font::CalibriBold20).height, titles);
    fonts.SetPixelsPerInch(192);
    EXPECT_NEAR(fonts.GetDigitCell(Font::FixedScaled).height, 2 * labels, 1);
    EXPECT_NEAR(fonts.GetDigitCell(Font::CalibriBold20).height, 2 * titles, 1);
}

TEST(ArenaFonts, WriteFromAPointOfTheScene)
{
    OverlayView view({200, 100});
    view.BeginFrame();
    // The middle is at (100, 50), so the letter stands at 120 and 60, counted from below. Its x
    // may differ a little for the blank beside the strokes.
    view.fonts.Draw(u"H", Font::Arial32, 20, 10, 0, Black, 1); // the scene has its origin in the middle
    const ViewportRectangle letter = view.FindDrawing();
    EXPECT_NEAR(letter.x, 120, 5);
    EXPECT_EQ(letter.y, 60);
    EXPECT_NEAR(letter.height, view.fonts.GetDigitHeight(Font::Arial32), 1);

    view.BeginFrame();
    // Begins at 100 - 110 = -10, ten pixels outside.
    view.fonts.Draw(u"HHHHH", Font::Arial32, -110, 0, 0, Black, 1);
    EXPECT_EQ(view.FindDrawing().x, 0) << "A text that begins beside the view is seen where it enters.";

    view.BeginFrame();
    view.fonts.Draw(u"H", Font::Arial32, 0, 0, 20000, Black, 1);
    EXPECT_EQ(view.FindDrawing(), ViewportRectangle()) << "The point lies behind the eye.";
}

TEST(ArenaFonts, KeepMoreLettersThanOneTextureHolds)
{
    OverlayView view({200, 100});
    const auto draw = [&](const misc::vxstring& text)
    {
        view.BeginFrame();
        view.fonts.Draw(text, Font::Arial48, 0, 0, 0, Black, 1);
        return view.GetPicture().pixels;
    };
    const auto first = draw(u"A");
    // These are 558 letters, up to U+024E. Afterwards "A" must look as before, whether its picture
    // was kept or made anew.
    for (char16_t letter = u'!'; letter < u'ɏ'; ++letter)
        view.fonts.Draw(std::u16string(1, letter), Font::Arial48, 0, 0, 0, Black, 1);
    EXPECT_EQ(draw(u"A"), first);
    EXPECT_NE(draw(u"Ɏ"), first);
    // Letters kept from the old resolution must not be used again.
    view.fonts.SetPixelsPerInch(192);
    EXPECT_NE(draw(u"A"), first);
}

TEST(OutlineFont, WritesInUnitsOfTheScene)
{
    OverlayView view({200, 100});
    view.BeginFrame();
    glColor3f(0, 0, 0);
    // One unit is now 50 pixels, so capitals of 0.73 units are 36.5 pixels high. The advance
    // includes the blank after the last letter, hence the wider tolerance at the right end.
    glScalef(50, 50, 50);
    OutlineFont font;
    font.Draw(u"HH");
    const ViewportRectangle letters = view.FindDrawing();
    EXPECT_NEAR(letters.y, 50, 1);
    EXPECT_NEAR(letters.height, 0.73 * 50, 2);
    EXPECT_NEAR(letters.x + letters.width, 100 + 50 * font.GetAdvance(u"HH"), 6);
}

} // namespace
