/*
 * Draws a grid that spreads from the centre of the view, writes the distances along its four edges
 * and puts the unit into a disc. The constructor of GridDrawing settles everything that the
 * drawing depends on: what a pixel stands for, the unit with its decimals, and the spacing in
 * pixels. DrawLines and DrawLabels count lines by the same multiples of that spacing, which keeps
 * texts and lines together. Both may run only if HasLines agrees, while the disc needs no spacing.
 */
#include <mmedia/overlays/vxDynamicGrid.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/overlays/DiscShape.h>
#include <mmedia/overlays/PlainOverlay.h>
#include <mmedia/overlays/gridspacing.h>
#include <mmedia/overlays/lengthtext.h>

#include <algorithm>
#include <cmath>

namespace mmedia
{
namespace
{

using Font = ArenaFonts::Font;

// Goes into the length of a pixel, so it raises each labelled length by about 0.4 percent and also
// enters the choice of an automatic spacing.
constexpr double LengthCorrection = 1.003967;
constexpr float LineAlpha = 0.2f;
/// Each of them is heavier, and gets a length when the grid chooses its spacing.
constexpr std::int32_t MarkedLine = 5;

// On a screen of 96 pixels per inch.
constexpr std::int32_t DiscRadius = 20;
constexpr std::int32_t DiscOffset = 80;
constexpr std::int32_t TextMargin = 7;
constexpr std::int32_t TextGap = 8; ///< between two texts side by side

/// One frame of a grid.
class GridDrawing
{
public:
    explicit GridDrawing(const OverlayTools& tools);

    void DrawLines() const;
    void DrawLabels();
    void DrawUnitDisc() const;
    // The loops over the lines end only if the spacing is positive, as each step has to come
    // nearer to the edge. The finite check also turns away a spacing that isn't a number.
    [[nodiscard]] bool HasLines() const noexcept { return std::isfinite(m_spacing) && m_spacing >= 1; }

private:
    enum class Side
    {
        Bottom,
        Top,
        Left,
        Right
    };

    void DrawLine(double x, double y, bool isVertical, std::int32_t number) const;
    void AddLabelsAlong(Side side, std::int32_t step);
    void AddLabel(Side side, double distance, const misc::vxstring& text);

    // Held by reference, so the tools must outlive the drawing.
    const OverlayTools& m_tools;
    misc::vxColor m_color;
    // Must stay declared before m_pixelLength, whose initialiser divides by it.
    double m_width;
    double m_height;
    double m_pixelLength; ///< what a pixel stands for in the scene
    double m_spacing = 0;
    LengthUnit m_unit;
    std::vector<ArenaFonts::TextLine> m_labels;
};

GridDrawing::GridDrawing(const OverlayTools& tools)
    : m_tools(tools),
      m_color(tools.scene.GetGraphicsViewTextColor()),
      m_width(tools.scene.GetViewport().width),
      m_height(tools.scene.GetViewport().height),
      m_pixelLength(2 * tools.scene.GetCamera().GetOrthoRight() / m_width * LengthCorrection)
{
    const double shorterSide = std::min(m_width, m_height);
    const double longerSide = std::max(m_width, m_height);
    // The unit suits the distance from the centre to the farther edge, the longest that a label
    // can show, and serves all labels.
    m_unit = ChooseLengthUnit(static_cast<float>(m_pixelLength * longerSide / 2), tools.scene.GetUnits());
    if (!tools.scene.IsShowGridAuto())
    {
        m_spacing = tools.scene.GetDynamicGridSpacing() * shorterSide;
        return;
    }
    // The spacing is chosen from the scene length of a quarter of the shorter side. It brings its
    // own decimals, which replace those of the unit so that the labels suit the steps.
    const GridSpacing spacing = ChooseGridSpacing(m_pixelLength * shorterSide / 4, m_pixelLength, m_unit.decimals);
    m_spacing = spacing.pixels;
    m_unit.decimals = spacing.decimals;
}

void GridDrawing::DrawLine(double x, double y, bool isVertical, std::int32_t number) const
{
    const int weight = number % (2 * MarkedLine) == 0 ? 3 : number % MarkedLine == 0 ? 2 : 1;
    glLineWidth(static_cast<float>(m_tools.fonts.Enlarge(weight)));
    glBegin(GL_LINES);
    glVertex2d(x, y);
    glVertex2d(isVertical ? x : m_width, isVertical ? m_height : y);
    glEnd();
}

void GridDrawing::DrawLines() const
{
    SetDrawingColor(m_color, LineAlpha);
    // The centre lines stand apart from the loops, which draw in pairs and would draw them twice.
    DrawLine(m_width / 2, 0, true, 0);
    DrawLine(0, m_height / 2, false, 0);
    // Multiplying anew for each line keeps rounding errors from adding up towards the edge.
    for (std::int32_t i = 1; i * m_spacing <= m_width / 2; ++i)
    {
        DrawLine(m_width / 2 + i * m_spacing, 0, true, i);
        DrawLine(m_width / 2 - i * m_spacing, 0, true, i);
    }
    for (std::int32_t i = 1; i * m_spacing <= m_height / 2; ++i)
    {
        DrawLine(0, m_height / 2 + i * m_spacing, false, i);
        DrawLine(0, m_height / 2 - i * m_spacing, false, i);
    }
}

void GridDrawing::DrawLabels()
{
    // The text of the longest distance stands for all others when the step is chosen, so that one
    // step serves a whole edge.
    const auto longest = static_cast<float>(std::max(m_width, m_height) / 2 * m_pixelLength);
    const std::int32_t textWidth = m_tools.fonts.GetLineWidth(GetLengthText(longest, m_unit), Font::Grid);
    const std::int32_t textHeight = m_tools.fonts.GetDigitCell(Font::Grid).height;
    // With automatic spacing the choice of a step begins at the heavier fifth lines, with a fixed
    // one at each line.
    const std::int32_t first = m_tools.scene.IsShowGridAuto() ? MarkedLine : 1;
    const std::int32_t horizontalStep =
        ChooseLabelStep(m_spacing, textWidth + m_tools.fonts.ScaleLength(TextGap), first);
    const std::int32_t verticalStep = ChooseLabelStep(m_spacing, textHeight, first);
    AddLabelsAlong(Side::Bottom, horizontalStep);
    AddLabelsAlong(Side::Top, horizontalStep);
    AddLabelsAlong(Side::Left, verticalStep);
    AddLabelsAlong(Side::Right, verticalStep);
    // The texts are gathered first and drawn in one call. The list isn't emptied, so a second call
    // of DrawLabels on the same object would draw them again.
    m_tools.fonts.Draw(m_labels, Font::Grid);
}

void GridDrawing::AddLabelsAlong(Side side, std::int32_t step)
{
    const double reach = (side == Side::Bottom || side == Side::Top ? m_width : m_height) / 2;
    AddLabel(side, 0, u"0");
    // Zero is written once before the loop, since both directions would put it at the same place.
    // Distances carry no sign, so both sides of the centre share a text.
    for (std::int32_t i = step; i * m_spacing <= reach; i += step)
    {
        const double distance = i * m_spacing;
        const misc::vxstring text = GetLengthText(static_cast<float>(distance * m_pixelLength), m_unit);
        AddLabel(side, distance, text);
        AddLabel(side, -distance, text);
    }
}

void GridDrawing::AddLabel(Side side, double distance, const misc::vxstring& text)
{
    const double width = m_tools.fonts.GetLineWidth(text, Font::Grid);
    const double height = m_tools.fonts.GetDigitHeight(Font::Grid);
    const double margin = m_tools.fonts.ScaleLength(TextMargin);
    const bool isBeside = side == Side::Left || side == Side::Right;
    constexpr double aboveLine = 3;

    // Along the bottom and the top a text is centred on its line; at the sides it stands 3 pixels
    // above it, so that the line doesn't run through it.
    double x = m_width / 2 + distance - width / 2;
    double y = side == Side::Bottom ? margin : m_height - height - margin;
    if (isBeside)
    {
        x = side == Side::Left ? margin : m_width - width - margin;
        y = m_height / 2 + distance + aboveLine;
    }
    // Those at the sides leave the corners to the others.
    const double below = isBeside ? height + margin + 2 : 0;
    const double above = isBeside ? height + margin + 2 : 0;
    // A text that doesn't fit as a whole is left out. With a height of 10 and a margin of 7, the
    // texts at the sides also keep 19 pixels away from the bottom and the top.
    if (x >= 0 && x + width <= m_width && y >= below && y + height <= m_height - above)
        m_labels.push_back({.text = text, .x = static_cast<float>(x), .y = static_cast<float>(y), .color = m_color});
}

void GridDrawing::DrawUnitDisc() const
{
    const auto offset = static_cast<float>(m_tools.fonts.ScaleLength(DiscOffset));
    const auto width = static_cast<float>(m_width);
    const auto height = static_cast<float>(m_height);
    DiscShape::Point center;
    // The disc follows the position set for the ruler. With a position that isn't listed, neither
    // the disc nor the unit is drawn.
    switch (m_tools.scene.GetRulerPosition())
    {
    case vxScreenPosition::BottomLeft:
        center = {offset, offset};
        break;
    case vxScreenPosition::BottomRight:
        center = {width - offset, offset};
        break;
    case vxScreenPosition::BottomCenter:
        center = {width / 2, offset};
        break;
    case vxScreenPosition::TopLeft:
        center = {offset, height - offset};
        break;
    case vxScreenPosition::TopRight:
        center = {width - offset, height - offset};
        break;
    case vxScreenPosition::TopCenter:
        center = {width / 2, height - offset};
        break;
    default:
        return;
    }
    DiscShape(static_cast<std::uint32_t>(m_tools.fonts.ScaleLength(DiscRadius))).Draw(center);
    const auto textWidth = static_cast<float>(m_tools.fonts.GetLineWidth(m_unit.name, Font::Grid));
    const auto textHeight = static_cast<float>(m_tools.fonts.GetDigitHeight(Font::Grid));
    m_tools.fonts.Draw(m_unit.name, Font::Grid, center.x - textWidth / 2, center.y - textHeight / 2, 0, m_color, 1);
}

} // namespace

void vxDynamicGrid::Draw()
{
    const ViewportRectangle& view = m_tools.scene.GetViewport();
    // Has to come before the grid is made, as its constructor divides by the width.
    if (view.width <= 0 || view.height <= 0)
        return;
    GridDrawing grid(m_tools);
    const PlainOverlay overlay(m_tools.scene);
    glDisable(GL_MULTISAMPLE); // for sharp lines
    if (grid.HasLines())
    {
        grid.DrawLines();
        grid.DrawLabels();
    }
    grid.DrawUnitDisc();
}

} // namespace mmedia
