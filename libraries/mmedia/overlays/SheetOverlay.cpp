/*
 * Draws the sheets that the scene's feeders supply, either as tables at a corner or edge, or as
 * titles at the bottom centre. Draw asks the feeders one by one and hands each sheet to DrawTable
 * or DrawTitle. Both read an anchor from the shared ScreenAnchors and reserve the used height
 * afterwards, which stacks the sheets. The anchors must therefore have been reset for the window
 * before Draw runs.
 */
#include <mmedia/overlays/SheetOverlay.h>

#include <mmedia/drawing/ImageTextureCache.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/overlays/PlainOverlay.h>
#include <mmedia/overlays/sheetlayout.h>

#include <algorithm>

namespace mmedia
{
namespace
{

using Font = ArenaFonts::Font;
using Kind = SheetTable::Kind;

// In pixels of an ordinary screen.
constexpr std::int32_t PanelMargin = 7;
constexpr std::int32_t SideShift = 35;
constexpr std::int32_t IconRoom = 60;
constexpr std::int32_t IconSize = 24;
constexpr std::int32_t IconDistance = 36;
constexpr std::int32_t TitleMargin = 60;
constexpr std::int32_t TitleDistance = 5;

constexpr misc::vxColor PanelColor{0.5f, 0.5f, 0.5f};
constexpr misc::vxColor TitleColor{1, 0.1f, 0.1f};

Font GetFont(const SheetTable& sheet)
{
    return sheet.kind == Kind::LargeTable ? Font::Arial32 : Font::Fixed12;
}

/// The rectangle with a margin around it, and without its corners.
void DrawPanel(const SheetRectangle& rectangle, std::int32_t margin)
{
    const auto [left, top, right, bottom] = rectangle;
    SetDrawingColor(PanelColor);
    glBegin(GL_POLYGON);
    glVertex2i(left, bottom - margin);
    glVertex2i(right, bottom - margin);
    glVertex2i(right + margin, bottom);
    glVertex2i(right + margin, top);
    glVertex2i(right, top + margin);
    glVertex2i(left, top + margin);
    glVertex2i(left - margin, top);
    glVertex2i(left - margin, bottom);
    glEnd();
}

// The colour of the second cell counts for the whole row, or that of the first where there is no
// other. The row must not be empty: size() - 1 would wrap around and the index would be 1.
// DrawRows skips empty rows for this reason.
const misc::vxColor& GetRowColor(const SheetTable::Row& row)
{
    return row[std::min<std::size_t>(1, row.size() - 1)].color;
}

} // namespace

void SheetOverlay::Draw()
{
    // A feeder may remove itself or others when it is asked.
    const vxOpenGLScene::SheetFeeders feeders = m_tools.scene.GetSheetFeeders();
    // Backwards, because the sheet that is drawn first reserves the space nearest to the edge.
    for (auto entry = feeders.rbegin(); entry != feeders.rend(); ++entry)
    {
        vxOpenGLSceneSheetFeeder& feeder = *entry->second.feeder;
        if (!feeder.IsSheetVisible())
            continue;
        const SheetTable& sheet = feeder.GetSheet();
        // Looked up anew in the scene after GetSheet, as the feeder may have been removed by then.
        // The entry found here also holds the column widths that DrawTable updates; changes to
        // those in the local copy would be lost after this call.
        const auto kept = m_tools.scene.GetSheetFeeders().find(entry->first);
        if (sheet.rows.empty() || kept == m_tools.scene.GetSheetFeeders().end())
            continue;

        const PlainOverlay overlay(m_tools.scene, OverlayScope::Area::Window, !m_keepsScissor);
        // Titles are drawn even while sheets are switched off. A title has no columns to align, so
        // every column gets the width 0. The check for empty rows above makes front() valid here.
        if (sheet.kind == Kind::Title)
            DrawTitle(GetRowText(sheet.rows.front(), std::vector<std::int32_t>(sheet.columnCount)));
        else if (m_tools.scene.IsShowSheets())
            DrawTable(sheet, kept->second.columnWidths);
    }
}

// Gives the sideways distance that keeps a sheet clear of a ruler at its position or of the grid's
// lengths, and 0 if neither is shown. Sheets on the left move right and those on the right move
// left, so both go inwards. With an unscaled shift of 35, a left anchor at 15 becomes 50. Centred
// sheets stay.
std::int32_t SheetOverlay::GetShift(const SheetTable& sheet) const
{
    const SceneSettings& settings = m_tools.scene;
    const bool isBesideRuler = settings.IsShowRuler() && settings.GetRulerPosition() == sheet.position;
    if (!isBesideRuler && !settings.IsShowGrid())
        return 0;
    // The exception needs all of these conditions: a sheet of the kind Table whose position is
    // shared by the visible compass and the simulation progress. A large table there is still
    // shifted.
    const bool isBelowProgress = sheet.kind == Kind::Table && settings.IsShowCompass() &&
                                 settings.GetCoordinateSystemPosition() == sheet.position &&
                                 settings.IsScreenPositionForSimProgressEnabled() &&
                                 settings.GetScreenPositionForSimProgress() == sheet.position;
    if (isBelowProgress)
        return 0;

    const std::int32_t shift = m_tools.fonts.Enlarge(SideShift);
    switch (sheet.position)
    {
    case vxScreenPosition::BottomLeft:
    case vxScreenPosition::TopLeft:
        return shift;
    case vxScreenPosition::BottomRight:
    case vxScreenPosition::TopRight:
        return -shift;
    default:
        return 0;
    }
}

void SheetOverlay::DrawTable(const SheetTable& sheet, std::vector<std::int32_t>& columnWidths)
{
    // Relies on the order of the enumerators from BottomLeft to TopCenter. Other positions, such
    // as Fit, get no anchor from Reset, and asking for one would add an entry at 0, 0.
    if (sheet.position < vxScreenPosition::BottomLeft || sheet.position > vxScreenPosition::TopCenter)
        return;
    const ArenaFonts::TextSize cell = m_tools.fonts.GetDigitCell(GetFont(sheet));
    // Comes before the placement, since the rectangle and the rows must be based on the same
    // widths.
    FitColumns(sheet, columnWidths);

    // A copy, so that the shift applies to this sheet alone and doesn't add up over several sheets
    // at one position.
    ScreenAnchors::Anchor anchor = m_tools.anchors.Get(sheet.position);
    anchor.x += GetShift(sheet);
    const SheetRectangle rectangle = PlaceSheet(sheet,
                                                columnWidths,
                                                {cell.width, cell.height},
                                                anchor,
                                                sheet.kind == Kind::LargeTable ? m_tools.fonts.Enlarge(IconRoom) : 0);
    if (sheet.isFramed)
        DrawPanel(rectangle, m_tools.fonts.Enlarge(PanelMargin));
    DrawRows(sheet, columnWidths, rectangle);
    if (sheet.kind == Kind::LargeTable)
        DrawIcon(sheet.rows.front(), rectangle);
    // Leaves one line free between two sheets: a sheet 80 high with cells 16 high moves the anchor
    // by 96.
    m_tools.anchors.ReserveAnchorSpace(sheet.position,
                                       static_cast<std::uint32_t>(rectangle.top - rectangle.bottom),
                                       static_cast<std::uint32_t>(cell.height));
}

void SheetOverlay::DrawRows(const SheetTable& sheet, const std::vector<std::int32_t>& columnWidths,
                            const SheetRectangle& rectangle)
{
    const Font font = GetFont(sheet);
    const std::int32_t lineHeight = m_tools.fonts.GetDigitCell(font).height;
    // Centres the digits in their line. With the top at 200, a line height of 16 and digits 10
    // high, the baseline is 200 - 13 = 187, which leaves 3 pixels above and below.
    std::int32_t baseline = rectangle.top - (lineHeight + m_tools.fonts.GetDigitHeight(font)) / 2;
    std::vector<ArenaFonts::TextLine> lines;
    for (const SheetTable::Row& row : sheet.rows)
    {
        if (!row.empty())
            lines.push_back({.text = GetRowText(row, columnWidths),
                             .x = static_cast<float>(rectangle.left),
                             .y = static_cast<float>(baseline),
                             .color = GetRowColor(row)});
        // Empty rows move the baseline too, so they show as blank lines.
        baseline -= lineHeight;
    }
    m_tools.fonts.Draw(lines, font);
}

void SheetOverlay::DrawIcon(const SheetTable::Row& row, const SheetRectangle& rectangle)
{
    // The first cell of the first row carries the icon; without an image the table simply has
    // none.
    if (row.empty() || row.front().image.IsNull())
        return;
    const vxAppearanceTexture& icon = *row.front().image;
    const auto image = ImageTextureCache::Get().GetOrCreate(icon.GetName(), icon.GetBitmapFileName().GetFullName());
    if (!image->Bind())
        return;

    const std::int32_t size = m_tools.fonts.Enlarge(IconSize);
    const std::int32_t lineHeight = m_tools.fonts.GetDigitCell(Font::Arial32).height;
    const std::int32_t x = rectangle.left - m_tools.fonts.Enlarge(IconDistance);
    // Centres the icon on the first line: for a line height of 40 and a size of 24 it begins 32
    // below the top and ends 8 below it.
    const std::int32_t y = rectangle.top - (lineHeight + size) / 2;
    SetDrawingColor(m_tools.scene.GetGraphicsViewTextColor());
    glEnable(GL_TEXTURE_2D);
    // Multiplies the image by the current colour, so that white parts of the icon take on the text
    // colour.
    glTexEnvi(GL_TEXTURE_ENV, GL_TEXTURE_ENV_MODE, GL_MODULATE);
    glBegin(GL_QUADS);
    // The texture's second coordinate runs against the window's y: 1 is at the lower edge and 0 at
    // the upper one, so the first row of the texture is on top.
    glTexCoord2i(0, 1);
    glVertex2i(x, y);
    glTexCoord2i(1, 1);
    glVertex2i(x + size, y);
    glTexCoord2i(1, 0);
    glVertex2i(x + size, y + size);
    glTexCoord2i(0, 0);
    glVertex2i(x, y + size);
    glEnd();
    // Otherwise the shapes that are drawn next would be textured as well.
    glDisable(GL_TEXTURE_2D);
}

// Splits the title into as few lines as fit the window, at most three, and stacks them upwards
// from the bottom centre.
void SheetOverlay::DrawTitle(const misc::vxstring& title)
{
    constexpr std::size_t mostLines = 3;
    const std::int32_t windowWidth = m_tools.scene.GetWindowSize().width;
    const auto getWidth = [this](const misc::vxstring& line)
    { return m_tools.fonts.GetLineWidth(line, Font::CalibriBold20); };
    const auto fits = [&](const misc::vxstring& line)
    { return getWidth(line) < windowWidth - m_tools.fonts.Enlarge(TitleMargin); };

    std::vector<misc::vxstring> lines = SplitTitle(title, 1);
    // A line fits if it is narrower than the window less the margin, so below 740 in a window of
    // 800 with an unscaled margin of 60. If three lines are still too wide, they are drawn
    // nevertheless.
    for (std::size_t count = 2; count <= mostLines && !std::ranges::all_of(lines, fits); ++count)
        lines = SplitTitle(title, count);

    const std::int32_t lineHeight = m_tools.fonts.GetDigitCell(Font::CalibriBold20).height;
    std::int32_t y = m_tools.anchors.Get(vxScreenPosition::BottomCenter).y + m_tools.fonts.Enlarge(TitleDistance);
    // Starts with the last line, because y is the lowest baseline and grows upwards.
    for (auto line = lines.rbegin(); line != lines.rend(); ++line)
    {
        // A line wider than the window starts at its left edge, so that the beginning stays
        // readable.
        const std::int32_t x = std::max(0, (windowWidth - getWidth(*line)) / 2);
        m_tools.fonts.Draw(*line, Font::CalibriBold20, static_cast<float>(x), static_cast<float>(y), 0, TitleColor, 1);
        y += lineHeight;
    }
    // Covers the lines and the distance below them: from an anchor at 15, two lines of 24 stand at
    // 20 and 44, and the anchor moves to 68.
    m_tools.anchors.ReserveAnchorSpace(vxScreenPosition::BottomCenter,
                                       static_cast<std::uint32_t>(lineHeight) *
                                           static_cast<std::uint32_t>(lines.size()),
                                       static_cast<std::uint32_t>(m_tools.fonts.Enlarge(TitleDistance)));
}

} // namespace mmedia
