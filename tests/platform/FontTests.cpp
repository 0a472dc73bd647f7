/*
 * Checks how Font turns a family name or a list of font files into measured letters: heights,
 * advances, glyph bitmaps and outlines. Each test builds its own Font and compares results of that
 * one object with each other or with loose bounds, since the face behind a name differs between
 * systems. The last test reads folders out of a configuration text and needs no Font.
 */
#include <platform/Font.h>

#include <platform/fontfiles.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <string>

namespace
{

using namespace platform;

TEST(Font, HasTheWantedHeight)
{
    struct Case
    {
        const char16_t* family;
        int height;
        bool isFixedWidth;
        int expectedHeight;
    };
    // The height is a wish: the fixed face gives 15 where 12 is asked for, while an unknown family
    // still gets a face of the wanted height.
    for (const Case& wanted : {Case{u"Arial", 32, false, 32},
                               Case{u"Calibri", 20, false, 20},
                               Case{u"Nobody has this one", 48, false, 48},
                               Case{u"Fixedsys", 19, true, 19},
                               Case{u"FixedSys", 12, true, 15}})
    {
        const Font font(wanted.family, wanted.height);
        EXPECT_EQ(font.IsFixedWidth(), wanted.isFixedWidth) << wanted.height;
        EXPECT_NEAR(font.GetAscent() + font.GetDescent(), wanted.expectedHeight, 1.5) << wanted.height; // both rounded
        // Narrow and wide letters add up to the same width just when their advances are equal.
        EXPECT_EQ(font.GetWidth(u"il.") == font.GetWidth(u"WM0"), wanted.isFixedWidth) << wanted.height;
    }
}

TEST(Font, KnowsOtherLettersThanLatinOnes)
{
    const Font font(u"Arial", 32);
    // U+10FFFD is a private use character, so its bitmap stands for what a letter without a glyph
    // gets.
    const std::vector<std::uint8_t> unknown = font.GetGlyph(U'\U0010FFFD').coverage;
    for (const char32_t letter : {U'\u00C4', U'\u03A9', U'\u00D8', U'\u00B0', U'\u0416'})
        EXPECT_NE(font.GetGlyph(letter).coverage, unknown) << static_cast<std::uint32_t>(letter);
    EXPECT_EQ(font.GetWidth(u"\U0001F600"), font.GetAdvance(U'\U0001F600')); // one character of two units
}

TEST(Font, PutsLettersOnTheirLine)
{
    const Font font(u"Arial", 48);
    const Glyph upright = font.GetGlyph(U'L');
    EXPECT_EQ(upright.bottom, 0);
    EXPECT_LT(font.GetGlyph(U'g').bottom, 0);
    EXPECT_GT(font.GetGlyph(U'"').bottom, 10);
    ASSERT_EQ(upright.coverage.size(), static_cast<std::size_t>(upright.size.width * upright.size.height));
    // Rows run from the bottom up, so this index lies near the right end of the foot of the L, one
    // pixel in from the edge. The last byte is the upper right corner, where an L is blank.
    EXPECT_GT(upright.coverage[static_cast<std::size_t>(upright.size.width) - 2], 200); // its foot is the first row
    EXPECT_EQ(upright.coverage.back(), 0);
    EXPECT_TRUE(font.GetGlyph(U' ').size.IsEmpty());
    EXPECT_GT(font.GetAdvance(U' '), 0);
}

TEST(Font, SetsPairsCloser)
{
    const Font font(u"Arial", 48);
    EXPECT_LT(font.GetAdvance(U'A', U'V'), font.GetAdvance(U'A'));
    // The second letter given to GetAdvance is the one that follows. The V ends the text and keeps
    // its plain advance.
    EXPECT_EQ(font.GetWidth(u"AV"), font.GetAdvance(U'A', U'V') + font.GetAdvance(U'V'));
    EXPECT_LT(font.GetOutlineAdvance(U'A', U'V'), font.GetOutlineAdvance(U'A'));
}

// Sums signed triangles, so the sign tells the direction of the contour. Starting from the last
// point closes it, which needs at least one point. The square (0,0), (1,0), (1,1), (0,1) gives 0 +
// 0 + 0.5 + 0.5 = 1, and -1 when walked the other way.
float GetArea(const std::vector<GlyphOutline::Point>& contour)
{
    float area = 0;
    GlyphOutline::Point last = contour.back();
    for (const auto& point : contour)
    {
        area += (last.x * point.y - point.x * last.y) / 2;
        last = point;
    }
    return area;
}

TEST(Font, HasOutlinesWithHoles)
{
    const Font font(u"Arial", 10);
    const GlyphOutline outline = font.GetOutline(U'O');
    ASSERT_EQ(outline.contours.size(), 2U);
    // A negative product means that the hole runs against the outer contour.
    EXPECT_LT(GetArea(outline.contours[0]) * GetArea(outline.contours[1]), 0);
    EXPECT_LT(outline.contours[0].size(), 100U);
    const auto getTop = [](const auto& contour) { return std::ranges::max(contour, {}, &GlyphOutline::Point::y).y; };
    EXPECT_NEAR(std::max(getTop(outline.contours[0]), getTop(outline.contours[1])), 0.73, 0.03); // of usual faces
    EXPECT_TRUE(font.GetOutline(U' ').contours.empty());
}

TEST(Font, TakesTheFirstFileThatIsAFont)
{
    const std::string good = ListFontFiles({}).front();
    // The first path does not exist and the second can be read but holds a program, so both ways
    // to fail must lead on to the next file.
    const Font font({"/nowhere/Sans.ttf", "/proc/self/exe", good}, 32);
    EXPECT_FALSE(font.GetGlyph(U'A').size.IsEmpty());
    EXPECT_NEAR(font.GetAscent() + font.GetDescent(), 32, 1.5); // both rounded
}

/// Sheets and rulers are laid out by the size of their letters.
TEST(Font, HasBlanksOfSomeSizeWithoutAnyFile)
{
    const Font font(std::vector<std::string>{}, 32);
    EXPECT_TRUE(font.GetGlyph(U'A').size.IsEmpty());
    EXPECT_TRUE(font.GetOutline(U'A').contours.empty());
    EXPECT_EQ(font.GetAscent() + font.GetDescent(), 32);
    EXPECT_EQ(font.GetWidth(u"AB"), 32);
    EXPECT_GT(font.GetOutlineAdvance(U'A', U'B'), 0);
}

TEST(FontFiles, LieInTheFoldersOfTheSystemsConfiguration)
{
    // A leading ~ becomes the given home folder, a blank within the tag does no harm, and a folder
    // with the xdg prefix is left out.
    EXPECT_EQ(ListConfiguredFolders("<fontconfig>\n <dir>/opt/fonts</dir><dir>~/.fonts</dir>\n"
                                    "<dir prefix=\"xdg\">fonts</dir> <dir >/nix/store/sans</dir></fontconfig>",
                                    "/home/anna"),
              (std::vector<std::string>{"/opt/fonts", "/home/anna/.fonts", "/nix/store/sans"}));
    EXPECT_TRUE(ListConfiguredFolders("<dir", "").empty());
}

} // namespace
