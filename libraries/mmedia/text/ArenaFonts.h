#pragma once

#include <misc/core/vxColor.h>
#include <misc/core/vxstring.h>

#include <cstdint>

namespace mmedia
{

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
        Arial48
    };

    /// In pixels.
    struct TextSize
    {
        std::int32_t width = 0;
        std::int32_t height = 0;
        std::int32_t lineCount = 0;
    };

    explicit ArenaFonts(std::int32_t pixelsPerInch = 96);
    ~ArenaFonts();
    ArenaFonts(const ArenaFonts&) = delete;
    ArenaFonts& operator=(const ArenaFonts&) = delete;

    void SetPixelsPerInch(std::int32_t pixelsPerInch);
    [[nodiscard]] std::int32_t GetPixelsPerInch() const noexcept { return m_pixelsPerInch; }

    [[nodiscard]] TextSize Measure(const misc::vxstring& text, Font font) const;
    /// From one line to the next: that of FixedScaled for itself, that of Fixed12 for all others.
    [[nodiscard]] std::int32_t GetLineHeight(Font font) const;
    /// How much room a "0" takes. Sheets are laid out by it.
    [[nodiscard]] TextSize GetDigitCell(Font font) const;

    /// Writes one line from a point in the current projection, which the text's lower left corner sticks to.
    void Draw(const misc::vxstring& text, Font font, float x, float y, float z, const misc::vxColor& color,
              float alpha);

    /// Deletes what OpenGL keeps of them; the context must be current.
    void Release();

private:
    std::int32_t m_pixelsPerInch;
};

} // namespace mmedia
