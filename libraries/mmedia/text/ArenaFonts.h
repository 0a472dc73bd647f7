#pragma once

#include <misc/core/vxColor.h>
#include <misc/core/vxstring.h>

#include <array>
#include <cstdint>
#include <memory>
#include <span>

namespace mmedia
{

class GlyphAtlas;

/// The fonts of a view for texts that keep their size on the screen.
///
/// A text can have several lines, separated by ";". Nothing of OpenGL is made before the first text is drawn.
class ArenaFonts
{
public:
    enum class Font
    {
        FixedScaled, ///< grows with the resolution of the screen; of labels
        Arial32,
        Fixed12,
        CalibriBold20,
        Arial48,
        Ruler,
        Grid
    };
    static constexpr std::size_t FontCount = 7;

    /// The size of a text in pixels.
    struct TextSize
    {
        std::int32_t width = 0;
        std::int32_t height = 0;
        std::int32_t lineCount = 0;

        bool operator==(const TextSize&) const = default;
    };

    explicit ArenaFonts(std::int32_t pixelsPerInch = 96);
    ~ArenaFonts();
    ArenaFonts(const ArenaFonts&) = delete;
    ArenaFonts& operator=(const ArenaFonts&) = delete;

    void SetPixelsPerInch(std::int32_t pixelsPerInch);
    [[nodiscard]] std::int32_t GetPixelsPerInch() const noexcept { return m_pixelsPerInch; }

    /// By how much things are larger than on an ordinary screen that don't grow with each small step of its resolution,
    /// such as most fonts: twice as large from 192 pixels per inch on.
    [[nodiscard]] std::int32_t GetPixelFactor() const noexcept;
    [[nodiscard]] std::int32_t Enlarge(std::int32_t length) const noexcept { return length * GetPixelFactor(); }
    /// As many pixels as are as long as that many of an ordinary screen.
    [[nodiscard]] std::int32_t ScaleLength(std::int32_t length) const noexcept;

    /// The width of a text in one line.
    [[nodiscard]] std::int32_t GetLineWidth(const misc::vxstring& line, Font font) const;
    [[nodiscard]] TextSize Measure(const misc::vxstring& text, Font font) const;
    /// From one line to the next: that of FixedScaled for itself, that of Fixed12 for all others.
    [[nodiscard]] std::int32_t GetLineHeight(Font font) const;
    /// How much room a "0" takes. Sheets are laid out by it.
    [[nodiscard]] TextSize GetDigitCell(Font font) const;
    /// The height from the line that letters stand on to the top of a digit.
    [[nodiscard]] std::int32_t GetDigitHeight(Font font) const;

    /// One line from a point in the current projection, which the beginning of the line that the letters stand on
    /// sticks to.
    struct TextLine
    {
        misc::vxstring text;
        float x = 0;
        float y = 0;
        float z = 0;
        misc::vxColor color;
        float alpha = 1; ///< from 0, invisible, to 1
    };
    /// Many lines are written much faster together.
    void Draw(std::span<const TextLine> lines, Font font);
    void Draw(const misc::vxstring& text, Font font, float x, float y, float z, const misc::vxColor& color,
              float alpha);

private:
    class Face;

    [[nodiscard]] Face& GetFace(Font font) const;

    std::int32_t m_pixelsPerInch;
    mutable std::array<std::unique_ptr<Face>, FontCount> m_faces; ///< each is loaded with its first text
    std::unique_ptr<GlyphAtlas> m_atlas;
};

} // namespace mmedia
