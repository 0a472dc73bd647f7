#pragma once

#include <platform/PixelSize.h>

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace platform
{

/// A letter as it is put on the screen.
struct Glyph
{
    PixelSize size;                     ///< none for a blank
    int left = 0;                       ///< from the pen to the first column
    int bottom = 0;                     ///< from the line that the letters stand on to the lowest row, upwards
    std::vector<std::uint8_t> coverage; ///< 0 to 255, the lowest row first, without gaps
};

/// A letter as closed polygons, to be filled by their winding number where it isn't 0 (GLU_TESS_WINDING_NONZERO). One
/// unit is the size of the font's design, in which capitals are about 0.7 high.
struct GlyphOutline
{
    struct Point
    {
        float x = 0;
        float y = 0; ///< upwards from the line that the letters stand on
    };
    std::vector<std::vector<Point>> contours; ///< the first point isn't repeated
};

/// One face in one size. Texts may hold any character that the face has; others appear as a box. platform/text.h cuts a
/// text into its characters.
///
/// Only two faces are used, whatever family is asked for: one with letters of one width ("Fixedsys" and its like), one
/// for all else. Where nothing better is installed, any font takes their place, and without one all letters are blank.
/// Needs no screen and no OpenGL.
class Font
{
public:
    enum class Weight
    {
        Normal,
        Bold
    };

    /// @param height from the highest to the lowest stroke of the letters, in pixels; letters of one width have at
    /// least 15, which is as small as they can be read
    Font(std::u16string_view family, int height, Weight weight = Weight::Normal);
    /// Takes the first of these files that is a font with letters.
    /// @param files system paths
    Font(const std::vector<std::string>& files, int height);
    Font(Font&&) noexcept;
    Font& operator=(Font&&) noexcept;
    ~Font();

    /// The height from the line that the letters stand on to the top of the highest ones.
    [[nodiscard]] int GetAscent() const noexcept;
    /// And to the bottom of the lowest ones: positive.
    [[nodiscard]] int GetDescent() const noexcept;
    [[nodiscard]] bool IsFixedWidth() const noexcept;

    /// How far the pen moves on.
    /// @param next the following character, as some pairs stand closer; 0 for none
    [[nodiscard]] int GetAdvance(char32_t character, char32_t next = 0) const;
    /// The sum of that over a line.
    [[nodiscard]] int GetWidth(std::u16string_view text) const;

    [[nodiscard]] Glyph GetGlyph(char32_t character) const;

    /// The same for a font of any size.
    [[nodiscard]] GlyphOutline GetOutline(char32_t character) const;
    /// The advance has the unit of the outlines.
    [[nodiscard]] float GetOutlineAdvance(char32_t character, char32_t next = 0) const;

private:
    class Face;

    std::unique_ptr<Face> m_face;
};

} // namespace platform
