/*
 * Draws a list of texts over a view, in the order of the list. Looking up and removing a text
 * compare whole values, so equal entries can't be told apart, and Remove takes out one of them at
 * a time.
 */
#include <mmedia/overlays/ScreenTexts.h>

#include <mmedia/overlays/PlainOverlay.h>

#include <algorithm>

namespace mmedia
{
namespace
{

constexpr std::int32_t HighlightRadius = 48;
constexpr float HighlightAlpha = 0.8f;

void DrawText(const ScreenText& text, const OverlayTools& tools)
{
    const ArenaFonts::Font font = text.isLarge ? ArenaFonts::Font::Arial48 : ArenaFonts::Font::Fixed12;
    // The disc is drawn before the text, which would otherwise be painted over.
    if (text.isHighlighted)
    {
        SetDrawingColor(HighlightColor, HighlightAlpha);
        DiscShape(static_cast<std::uint32_t>(tools.fonts.Enlarge(HighlightRadius))).DrawFill({text.x, text.y});
    }

    float x = text.x;
    float y = text.y;
    if (text.isCentered)
    {
        x -= static_cast<float>(tools.fonts.GetLineWidth(text.text, font)) / 2;
        y -= static_cast<float>(tools.fonts.GetDigitHeight(font)) / 2;
    }
    tools.fonts.Draw(text.text, font, x, y, 0, text.color, 1);
}

} // namespace

bool ScreenTexts::Contains(const ScreenText& text) const
{
    return std::ranges::find(m_texts, text) != m_texts.end();
}

void ScreenTexts::Remove(const ScreenText& text)
{
    const auto found = std::ranges::find(m_texts, text);
    if (found != m_texts.end())
        m_texts.erase(found);
}

void ScreenTexts::Draw()
{
    if (m_texts.empty())
        return;
    const PlainOverlay overlay(m_tools.scene);
    for (const ScreenText& text : m_texts)
        DrawText(text, m_tools);
}

} // namespace mmedia
