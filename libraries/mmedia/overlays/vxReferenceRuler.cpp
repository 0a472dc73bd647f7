/*
 * Draws a ruler of fixed length on the screen and works out which length of the scene it stands
 * for. In a corner two bars start beside a disc that holds the text; at the middle of an edge
 * there is a single bar with the text next to it. GetReading is the base of the rest: the text,
 * GetZoom, the limit on zooming and the check of moves are derived from it. UpdateMaximum stores a
 * limit from the scene, which GetMaximum and through it ClampZoomFactor apply.
 */
#include <mmedia/overlays/vxReferenceRuler.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/overlays/DiscShape.h>
#include <mmedia/overlays/PlainOverlay.h>
#include <mmedia/overlays/lengthtext.h>

#include <algorithm>

namespace mmedia
{
namespace
{

using Font = ArenaFonts::Font;

constexpr float OrdinaryResolution = 96;
constexpr float MillimetresPerInch = 25.4f;

// On a screen of 96 pixels per inch.
constexpr std::int32_t BarLength = 170;
// The reading uses this length, while the bar is drawn with BarLength. Whoever changes one has to
// change the other, or the text no longer fits the bar.
constexpr float ReadingLength = 170.674530f; ///< what the length beside the bar is taken for
constexpr float MaximumReading = 50000;
constexpr std::int32_t EndTick = 6;
constexpr std::int32_t MiddleTick = 3;
constexpr std::int32_t RulerDiscRadius = 32;
constexpr std::int32_t Margin = 5; ///< to the edges of the view, and between disc and bars

// At 144 pixels per inch a length of 170 becomes 255.
float Scale(float length, const ArenaFonts& fonts)
{
    return length / OrdinaryResolution * static_cast<float>(fonts.GetPixelsPerInch());
}

std::int32_t GetBarLength(const ArenaFonts& fonts)
{
    // Fractions are cut off: 212.5 pixels at 120 pixels per inch become 212.
    return static_cast<std::int32_t>(Scale(BarLength, fonts));
}

/// Where the disc has its centre, or where the bar begins, and whether the bars run to the left and down from there.
struct RulerPlace
{
    std::int32_t x = 0;
    std::int32_t y = 0;
    bool isCentered = false;
    bool runsLeft = false;
    bool runsDown = false;
};

RulerPlace PlaceRuler(vxScreenPosition::position position, const ViewportRectangle& view, const ArenaFonts& fonts)
{
    const bool isCentered = position == vxScreenPosition::BottomCenter || position == vxScreenPosition::TopCenter;
    const bool isRight = position == vxScreenPosition::BottomRight || position == vxScreenPosition::TopRight;
    const bool isTop = position == vxScreenPosition::TopLeft || position == vxScreenPosition::TopRight ||
                       position == vxScreenPosition::TopCenter;
    // In a corner the place is the centre of the disc, so its radius is added to the margin: 37
    // before enlarging. A lone bar needs only the margin of 5.
    const std::int32_t edge = fonts.Enlarge(isCentered ? Margin : Margin + RulerDiscRadius);
    RulerPlace place{.isCentered = isCentered, .runsLeft = isRight, .runsDown = isTop};
    // For a centred ruler x is the left end of the bar, not its middle.
    place.x = isCentered ? (view.width - GetBarLength(fonts)) / 2 : isRight ? view.width - edge : edge;
    place.y = isTop ? view.height - edge : edge;
    return place;
}

/// Along x from a start, with its ticks upwards.
void DrawBar(std::int32_t start, std::int32_t length, const ArenaFonts& fonts)
{
    const std::int32_t width = fonts.Enlarge(1);
    const auto drawTick = [&](std::int32_t x, std::int32_t height) { glRecti(x, 0, x + width, fonts.Enlarge(height)); };
    glRecti(start, 0, start + length, width);
    drawTick(start, EndTick);
    drawTick(start + length, EndTick);
    drawTick(start + length / 2, MiddleTick);
}

void DrawBars(const RulerPlace& place, const ArenaFonts& fonts)
{
    const std::int32_t length = GetBarLength(fonts);
    glPushMatrix();
    glTranslatef(static_cast<float>(place.x), static_cast<float>(place.y), 0);
    // Mirroring lets one way of drawing serve every corner. It also turns the ticks, so those of a
    // bar at the top point down into the view.
    glScalef(place.runsLeft ? -1.0f : 1.0f, place.runsDown ? -1.0f : 1.0f, 1);
    // The bars in a corner begin a margin beyond the rim of the disc, as the origin is its centre.
    const std::int32_t start = place.isCentered ? 0 : fonts.Enlarge(RulerDiscRadius + Margin);
    DrawBar(start, length, fonts);
    if (!place.isCentered)
    {
        // Swaps x and y, so the same bar now stands upright. The mirroring set before still
        // applies to it, as this matrix is multiplied on top.
        constexpr std::array<float, 16> exchangeAxes{0, 1, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
        glMultMatrixf(exchangeAxes.data());
        DrawBar(start, length, fonts);
    }
    glPopMatrix();
}

} // namespace

float vxReferenceRuler::GetVisibleWidth() const
{
    return 2 * m_tools.scene.GetCamera().GetOrthoRight();
}

float vxReferenceRuler::GetReading() const
{
    const std::int32_t width = m_tools.scene.GetViewport().width;
    // A view 1000 pixels wide that shows a length of 2000 reads about 341 at 96 pixels per inch.
    // Without a width the reading is 0 instead of a division by zero.
    return width > 0 ? GetVisibleWidth() / static_cast<float>(width) * Scale(ReadingLength, m_tools.fonts) : 0;
}

float vxReferenceRuler::GetMaximum() const
{
    // This limit grows with the resolution just as the reading does; the one from the scene is
    // taken as it is.
    const float maximum = Scale(MaximumReading, m_tools.fonts);
    return m_sceneLimit > 0 ? std::min(m_sceneLimit, maximum) : maximum;
}

void vxReferenceRuler::UpdateMaximum(float placedSize)
{
    const vxOpenGLScene::Box& box = m_tools.scene.GetBoundingBox();
    // A box with a diagonal of 100 limits the reading to 300, unless the placed size is larger.
    if (box.IsInitialized() && box.min != box.max)
        m_sceneLimit = 3 * std::max(GetLength(box.max - box.min), placedSize);
}

float vxReferenceRuler::ClampZoomFactor(float factor) const
{
    const float reading = GetReading();
    // Only parallel views are limited. A reading of 400 with a maximum of 600 turns a factor of 2
    // into 1.5. If the reading is already beyond the maximum, the result is below 1 and leads back
    // to it. A reading of 0 returns here, before the division.
    if (!m_tools.scene.GetCamera().IsOrthographic() || reading * factor <= GetMaximum())
        return factor;
    return GetMaximum() / reading;
}

float vxReferenceRuler::GetZoom() const
{
    // Taken from the bar as drawn, with its pixels cut to a whole number: 170 pixels at 96 per
    // inch are about 1.77 inches or 45 millimetres.
    const float inches =
        static_cast<float>(GetBarLength(m_tools.fonts)) / static_cast<float>(m_tools.fonts.GetPixelsPerInch());
    const bool isInInches = m_tools.scene.GetUnits() == SceneSettings::Inch;
    return GetReading() / (isInInches ? inches : inches * MillimetresPerInch);
}

bool vxReferenceRuler::IsMoveAllowed(const Point& place, const Point& displacement) const
{
    constexpr float farOut = 100000;
    constexpr float farIn = 0.00999f;
    const float reading = GetReading();
    const float distance = GetLength(place - displacement);
    if (reading > farOut)
        return distance < 1;
    // Between the two limits each move is allowed. A reading of 0 counts as far in.
    return reading >= farIn || distance >= 1;
}

void vxReferenceRuler::Draw()
{
    const ArenaFonts& fonts = m_tools.fonts;
    const RulerPlace place = PlaceRuler(m_tools.scene.GetRulerPosition(), m_tools.scene.GetViewport(), fonts);
    const misc::vxColor& color = m_tools.scene.GetGraphicsViewTextColor();

    const PlainOverlay overlay(m_tools.scene);
    if (!place.isCentered)
        DiscShape(static_cast<std::uint32_t>(fonts.Enlarge(RulerDiscRadius)))
            .Draw({static_cast<float>(place.x), static_cast<float>(place.y)});
    SetDrawingColor(color);
    DrawBars(place, fonts);

    const float reading = GetReading();
    const LengthUnit unit = ChooseLengthUnit(reading, m_tools.scene.GetUnits());
    const misc::vxstring value = GetLengthText(reading, unit);
    const std::int32_t height = fonts.GetDigitCell(Font::Ruler).height;
    const auto drawText = [&](const misc::vxstring& text, std::int32_t center, std::int32_t y)
    {
        const std::int32_t x = center - fonts.GetLineWidth(text, Font::Ruler) / 2;
        m_tools.fonts.Draw(text, Font::Ruler, static_cast<float>(x), static_cast<float>(y), 0, color, 1);
    };
    if (place.isCentered)
    {
        const std::int32_t tick = fonts.Enlarge(EndTick);
        // The text keeps clear of the ticks. These point down at the top of the view, so there the
        // text goes below them by most of its height.
        const std::int32_t y = place.runsDown ? place.y - tick - 3 * height / 4 : place.y + tick + height / 4;
        drawText(value + u" " + unit.name, place.x + GetBarLength(fonts) / 2, y);
        return;
    }
    // Value and unit share the disc: with a height of 16 the value starts 4 above the centre and
    // the unit 12 below it, so the two lines meet without overlapping.
    drawText(value, place.x, place.y + height / 4);
    drawText(unit.name, place.x, place.y - 3 * height / 4);
}

} // namespace mmedia
