/*
 * Draws sheets from SampleFeeder objects into a view of 600 by 400 pixels and checks where their
 * pixels land. Add() registers a feeder and returns it, so a test can still change its sheet,
 * visibility or callback before Draw() starts a new frame and draws. The place of the result is
 * then read back with FindDrawing() or, where two sheets must be told apart, by colour with
 * FindText().
 */
#include <mmedia/overlays/SheetOverlay.h>

#include <tests/mmedia/overlays/OverlayView.h>
#include <tests/mmedia/overlays/SampleFeeder.h>

#include <gtest/gtest.h>

namespace
{

using namespace mmedia;
using tests::SampleFeeder;
using enum vxScreenPosition::position;

constexpr misc::vxColor Red{1, 0, 0};
constexpr misc::vxColor Blue{0, 0, 1};

class SheetOverlayTest : public testing::Test
{
protected:
    // A shown ruler makes sheets in its corner move aside, so it is hidden unless a test asks for
    // it.
    SheetOverlayTest() { m_view.scene.ShowRuler(false); }

    misc::vxAutoPointer<SampleFeeder> Add(const SampleFeeder::Texts& texts, vxScreenPosition::position position,
                                          const misc::vxColor& color = {})
    {
        auto feeder = SampleFeeder::Make(texts, position);
        for (SheetTable::Row& row : feeder->sheet.rows)
            for (SheetTable::Cell& cell : row)
                cell.color = color;
        // Holds the identifier of the last feeder added; that of an earlier one is overwritten.
        m_identifier = m_view.scene.AddSheetFeeder({feeder, {}});
        return feeder;
    }

    void Draw()
    {
        m_view.BeginFrame();
        m_sheets.Draw();
    }

    /// Letters have soft edges; what is clearly of a colour belongs to them.
    [[nodiscard]] ViewportRectangle FindText(const misc::vxColor& color) const
    {
        return m_view.FindDrawing(
            [&](const misc::vxColor& pixel)
            {
                // In effect red must exceed blue by more than 0.5 for Red, and the reverse for
                // Blue. A white pixel fails for both, and a pale edge such as (1, 0.6, 0.6) is
                // left out because 1 is not above 1.1.
                return pixel.GetRed() + 0.5f < pixel.GetBlue() + color.GetRed() * 2 &&
                       (color == Red) == (pixel.GetRed() > pixel.GetBlue() + 0.5f) &&
                       (color == Blue) == (pixel.GetBlue() > pixel.GetRed() + 0.5f);
            });
    }

    tests::OverlayView m_view{{600, 400}};
    SheetOverlay m_sheets{m_view.tools};
    std::uint64_t m_identifier = 0;
};

TEST_F(SheetOverlayTest, StacksSheetsFromTheCornerInwards)
{
    for (const auto position : {BottomLeft, BottomRight, BottomCenter, TopLeft, TopRight, TopCenter})
    {
        // A separate copy, so that removing feeders does not disturb the loop over them.
        const auto feeders = m_view.scene.GetSheetFeeders();
        for (const auto& [identifier, entry] : feeders)
            m_view.scene.RemoveSheetFeeder(identifier);
        Add({{u"HHH"}, {u"HHH"}, {u"HHH"}}, position, Blue);
        Add({{u"HHHHH"}, {u"HHHHH"}}, position, Red);
        Draw();
        const ViewportRectangle inner = FindText(Blue);
        const ViewportRectangle outer = FindText(Red);
        ASSERT_GT(inner.width, 0) << position;
        ASSERT_GT(outer.width, 0) << position;
        // Relies on the bottom positions having smaller values than TopLeft. In both branches the
        // sheet added last lies at the edge and the earlier one further in.
        if (position < TopLeft)
            EXPECT_GT(inner.y, outer.y + outer.height) << position;
        else
            EXPECT_LT(inner.y + inner.height, outer.y) << position;
    }
}

TEST_F(SheetOverlayTest, AsksOnlyForVisibleSheets)
{
    const auto feeder = Add({{u"Move"}}, TopLeft);
    int askedCount = 0;
    feeder->onAsked = [&] { ++askedCount; };
    feeder->isVisible = false;
    Draw();
    EXPECT_EQ(askedCount, 0);
    feeder->isVisible = true;
    Draw();
    EXPECT_EQ(askedCount, 1);
}

TEST_F(SheetOverlayTest, LetsAFeederRemoveItself)
{
    Add({{u"Move"}}, TopLeft);
    const auto feeder = Add({{u"Done"}}, TopRight);
    // The removal happens inside GetSheet(), while the overlay is still drawing. m_identifier
    // belongs to this feeder because it was added last, and the local pointer keeps it alive while
    // its callback runs.
    feeder->onAsked = [&] { m_view.scene.RemoveSheetFeeder(m_identifier); };
    Draw();
    EXPECT_EQ(m_view.scene.GetSheetFeeders().size(), 1U);
    EXPECT_LT(m_view.FindDrawing().x + m_view.FindDrawing().width, 300) << "Only the other one is drawn.";
}

TEST_F(SheetOverlayTest, AlwaysShowsTitles)
{
    m_view.scene.ShowSheets(false);
    Add({{u"Move"}}, TopLeft);
    Draw();
    EXPECT_EQ(m_view.FindDrawing(), ViewportRectangle());

    const auto title =
        Add({{u"Operation 12: finishing of the outer contour and of all pockets with a ball mill"}}, TopLeft);
    // As a title the sheet is drawn although sheets are hidden, and its TopLeft position does not
    // count: it goes to the lower edge, centred on 300 of 600 pixels.
    title->sheet.kind = SheetTable::Kind::Title;
    Draw();
    const ViewportRectangle lines = m_view.FindDrawing();
    EXPECT_NEAR(lines.x + lines.width / 2, 300, 3) << "It is centred,";
    EXPECT_LT(lines.width, 540) << "in as many lines as it needs,";
    EXPECT_GT(lines.height, m_view.fonts.GetDigitCell(ArenaFonts::Font::CalibriBold20).height);
    EXPECT_LT(lines.y, 25) << "near the lower edge.";
}

TEST_F(SheetOverlayTest, LeavesTheRulerFree)
{
    m_view.scene.ShowRuler(true);
    m_view.scene.SetRulerPosition(TopLeft);
    Add({{u"Move"}}, TopLeft);
    Draw();
    constexpr std::int32_t endOfRuler = 43; // of the ticks at its vertical bar
    EXPECT_GT(m_view.FindDrawing().x, endOfRuler);
}

TEST_F(SheetOverlayTest, DrawsNoIconForACellWithoutImage)
{
    // The first cell has neither text nor image, and the second row has no cells at all. Nothing
    // may appear in the first 60 pixels, where a stray icon would show.
    const auto feeder = Add({{u"", u"45 %"}, {}}, TopLeft);
    feeder->sheet.kind = SheetTable::Kind::LargeTable;
    Draw();
    EXPECT_GT(m_view.FindDrawing().x, 60);
}

} // namespace
